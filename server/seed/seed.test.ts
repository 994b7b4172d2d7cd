// @vitest-environment node
import { expect, test } from 'vitest'
import { APPROVALS } from '../approvals.ts'
import { Clock, date, dateTime } from '../clock.ts'
import type { Kind } from '../kinds.ts'
import { Store, type Row } from '../store.ts'
import { seed } from './index.ts'
import { valueLists } from './valueLists.ts'

/** Times that may lie ahead: plans, terms and expected dates. */
const PLANNED = new Set([
  'schedule', 'planStartDt', 'startDt', 'endDt', 'startDate', 'endDate', 'startTime', 'endTime', 'activityStartDate', 'activityEndDate',
  'requiredDate', 'shipDate', 'deliveryDate', 'orderDay', 'expTradingTime', 'minDate', 'deadLine', 'leaseEnddate', 'validDate', 'approachDt',
  'completedDt', 'deliveryDt', 'begin_time', 'warmDt',
])
/** Times that are written otherwise: signs and follow-ups have no seconds, units have a fraction. */
const SIGNED = /^[\d-]{10} \d\d:\d\d$/
/**
 * Keyed by the path inside a record, without its kind, so an entry holds for every kind that has
 * this path. A created inside unitList is thus treated apart from the created of the record
 * itself.
 */
const SHAPES: Record<string, RegExp> = {
  signDate: SIGNED, signInTime: SIGNED, dt: SIGNED, planStartDt: SIGNED, actlStartDt: SIGNED, warmDt: SIGNED, 'unitList.created': /\.0$/,
  'saleUnits.created': /\.0$/,
}

/** Fields that name another record. */
const REFERENCES: Record<string, Kind | Kind[]> = {
  acctId: 'account', accntId: ['account', 'freezerCheck'], acctParentId: 'account', parentAcctId: 'account', dotId: 'account', linkStoreId: 'account',
  postnId: 'postn', primaryPostnId: 'postn', principalId: 'postn', ownerPostnId: 'postn', teamPostnIds: 'postn', postns: 'postn',
  orgId: 'org', primaryOrgId: 'org', ownerOrgId: 'org', createdBy: 'emp', empId: 'emp', userId: 'emp', approverId: 'emp', approvalPsnId: 'emp',
  prodId: ['product', 'promotionItem', 'priceItem'], priceListId: 'priceList', salePriceListId: 'priceList', mainAddrId: 'acctAddress',
  addrId: 'acctAddress', contactId: 'contact', clueId: 'clue',
  applyId: 'costApply', feedbackId: 'costFeedback', ruleId: 'costRule', storeId: 'account',
  agrId: 'agreement', optyId: 'opty',
  orderId: ['order', 'vanOrder', 'orderNotice'], flowId: 'approvalFlow', approvalNodeId: 'approvalNode', flowObjId: Object.values(APPROVALS).map(({ kind }) => kind),
  visitId: 'visit', signId: 'attendance', setId: 'visitSet', visitSetId: 'visitSet', visitStepDetailId: 'visitStepDetail', projId: 'serviceProject',
}

/** Fields that hold a code of a value list. */
const CODES: Record<string, string> = {
  'org.type': 'ORG_TYPE', 'visit.visitType': 'QZ_VIS_TYPE', 'visitSet.visitType': 'QZ_VIS_TYPE', 'visit.status': 'QZ_VIS_STATUS',
  'attendance.type': 'QZ_ATTENDANCE_TYPE', 'attendance.status': 'QZ_ATTENDANCE_STATUS', 'visitStepDetail.content': 'QZ_VIS_CONTENT',
  'order.orderStatus': 'QZ_ORDER_STATUS', 'order.orderType': 'QZ_SALES_ORDER_TYPE', 'directOrder.status': 'DIRECT_ORDER_STATUS',
  'vanOrder.orderStatus': 'QZ_ORDER_STATUS', 'vanOrder.orderType': 'QZ_SALES_ORDER_TYPE', 'vanOrder.payMethod': 'QZ_PAYMENT_METHOD',
  'purchaseOrder.status': 'QZ_SO_STATUS', 'purchaseOrder.orderType': 'QZ_ORDER_LINE_TYPE_HD', 'purchaseOrderItem.status': 'QZ_SOI_STATUS',
  'plan.status': 'QZ_AGOODS_PLAN_STATUS', 'plan.busType': 'QZ_GP_BUS_TYPE_DMS', 'planItem.reportPeriod': 'QZ_PLAN_PERIOD_TYPE',
  'shippingOrder.arrivalStatus': 'QZ_GOODS_CONFIRM_STATUS',
  'costStatement.status': 'QZ_OFFLINE_C_STATUS', 'costStatement.costSubject': 'QZ_EXPENSE_SUBJ', 'costStatement.signStatus': 'SIGN_STATUS',
  'costStatementItem.iswrong': 'QZ_BILL_YESNO',
  'financeStatement.status': 'QZ_ACCOUNT_A_STATUS', 'financeStatement.signStatus': 'SIGN_STATUS',
  'stockDocument.storageType': 'QZ_WH_DEAL_TYPE', 'stockDocument.storageStatus': 'QZ_OUT_STATUS',
  'orderItem.prodUnit': 'QZ_FORC_UNIT_TYPE', 'orderItem.prodSubUnit': 'QZ_FORC_UNIT_TYPE', 'product.prodBigCategory': 'QZ_BIG_PRO',
  'costApply.status': 'QZ_EXPENSE_STATUS', 'costFeedback.status': 'QZ_FEEDBACK_STATUS', 'costData.dataType': 'QZ_VIS_CONTENT',
  'service.type': 'SERVICE_TYPE', 'service.status': 'SERVICE_STATUS', 'opty.stage': 'OPTY_STAGE', 'opty.status': 'OPTY_STATUS',
  'opty.source': 'OPTY_SOURCE', 'clue.followStatus': 'CLUE_FOLLOW_STATUS', 'clue.source': 'CLUE_SOURCE', 'activity.type': 'TUDO_CD',
  'activity.status': 'EVT_STAT_CD', 'approvalFlow.flowStatus': 'FLOW_STATUS',
  'agreement.status': 'AGR_STATUS', 'agreement.entity': 'AGR_BUS_ENTITY', 'agreement.audSituation': 'AGR_AUD_SITUATION',
  'agreement.busType': 'AGR_BUSTYPE', 'agreement.agrType': 'AGR_TYPE', 'agreement.prodProperties': 'AGR_PRODPRO',
  'agreementItem.paymentType': 'AGR_PAYTYPE', 'agreementItem.demandItem': 'AGR_DEMAND_ITEM',
}
/**
 * Type and value are joined into one key, so a value counts only under its own list and not
 * because another list happens to have it.
 */
const codes = new Set(valueLists.map(({ type, val }) => `${type} ${val}`))

function seededAt(time: string, bulk = false): { store: Store; now: string } {
  const clock = new Clock()
  // Moves the clock to the given time of the current day. The text has no zone and is read as
  // local time, and the offset is its distance from the real time.
  clock.offset = new Date(`${date(new Date())}T${time}`).getTime() - Date.now()
  const store = new Store(':memory:')
  seed(store, clock, bulk)
  // Read after seeding, so that a time taken from the clock during seeding does not seem to lie
  // ahead.
  return { store, now: clock.text() }
}

/** All faults of a store's records, with the place of each. */
function faults({ store, now }: { store: Store; now: string }): string[] {
  // A set, because the messages name kind and field but no record: the same fault in a hundred
  // rows is reported once.
  const found = new Set<string>()
  // Goes down through nested values and carries the path of field names along. Arrays and objects
  // only pass their content on; the checks apply to the single values at the end.
  function walk(kind: Kind, path: string, value: unknown): void {
    const at = `${kind}.${path}`
    const field = path.split('.').at(-1)!
    // Items keep the path of their array, without an index, so each id in teamPostnIds is checked
    // under that name.
    if (Array.isArray(value)) return value.forEach((item) => walk(kind, path, item))
    // The row itself has an empty path, so its fields get no leading dot and match keys such as
    // visit.status. null is let through to the next line, although its type is object.
    if (value && typeof value === 'object') return Object.entries(value).forEach(([name, item]) => walk(kind, path ? `${path}.${name}` : name, item))
    // The pattern also finds gaps that were built into a text: an address without a province would
    // begin with undefined, and a Chinese character after it counts as a word boundary. It follows
    // that seeded texts must not use these words on their own.
    if (value === undefined || value === null || Number.isNaN(value) || /\b(undefined|null|NaN)\b/.test(String(value))) found.add(`${at}: ${value}`)
    if (typeof value !== 'string') return
    const shape = SHAPES[path]
    if (/^\d{4}-\d\d-\d\d/.test(value)) {
      // Without a shape of its own, a time is either a bare date or a date with hours, minutes and
      // seconds.
      if (!(shape ?? /^[\d-]{10}( \d\d:\d\d:\d\d)?$/).test(value)) found.add(`${at}: ${value} is no time`)
      // Comparing as text works because the parts run from year to second with fixed widths. A
      // bare date of today is the beginning of now and therefore counts as smaller.
      if (!PLANNED.has(field) && value > now) found.add(`${at}: ${value} lies ahead`)
    }
    // Looked up by the last name alone, so a field called prodId is checked wherever it occurs, in
    // nested lines too.
    const kinds = REFERENCES[field]
    // One kind and a list of kinds are brought to the same form, and it is enough that one of them
    // has the id. Empty references pass, as with a price list that has no account.
    if (value && kinds && ![kinds].flat().some((one) => store.get(one, value))) found.add(`${at}: ${value} does not exist`)
    // Unlike references, codes are looked up by kind and full path, since a name such as status
    // has different lists in different kinds.
    if (value && CODES[at] && !codes.has(`${CODES[at]} ${value}`)) found.add(`${at}: ${value} is no code`)
  }
  for (const kind of store.kindsInUse()) for (const row of store.list(kind)) walk(kind, '', row)
  return [...found]
}

// The times just after midnight and just before it are the hard ones. Purchasing, for example,
// asks for 16:05 of the current day, which would lie ahead at 00:00:20.
test.each(['00:00:20', '08:10:00', '23:59:30'])('records seeded at %s are complete, refer to each other and lie in the past', (time) => {
  expect(faults(seededAt(time))).toEqual([])
})

test('orders agree with their lines', () => {
  const { store } = seededAt('12:00:00')
  // Heads and lines name their fields differently in each kind, so the names are passed in: the
  // line's pointer to its head, the amount of a line, the total of the head and the quantity of a
  // line.
  const check = (head: Kind, line: Kind, pointer: string, amount: string, total: string, quantity: string) => {
    for (const order of store.list(head)) {
      const lines = store.list(line).filter((row) => row[pointer] === order.id)
      // Needed because the sum over no lines is 0 and would agree with an order whose total is 0.
      expect(lines).not.toHaveLength(0)
      // Signs are kept in this sum, so negative lines reduce the total; the difference must stay
      // below half a cent.
      expect(lines.reduce((sum, row) => sum + Number(row[amount]), 0)).toBeCloseTo(Number(order[total]), 2)
      for (const row of lines) {
        const { prodNum, transfer, prodSubNum, subTransfer, price } = row as Row & Record<string, number>
        // Both units are converted to pieces: 2 cases of 24 and 3 single boxes make 51. The price
        // is per piece as well, so it can be multiplied directly.
        const count = prodNum! * transfer! + prodSubNum! * subTransfer!
        // Compared without sign, because quantity and amount of a line may be negative while the
        // count is not.
        expect(Math.abs(Number(row[quantity]))).toBe(count)
        expect(Math.abs(Number(row[amount]))).toBeCloseTo(count * price!, 2)
      }
    }
  }
  check('order', 'orderItem', 'orderId', 'promoTotalAmount', 'actualAmount', 'qty')
  check('vanOrder', 'vanOrderItem', 'orderId', 'promoTotalAmount', 'afterAmount', 'qty')
  check('directOrder', 'directOrderItem', 'headId', 'prodTotalAmount', 'totalPrice', 'orderQty')
})

test.each(['ZHANGWEI', 'LIMING', 'WANGFANG', 'CHENJIE', 'ZHAOLEI', 'LINHUI'])('%s has customers, contacts and approvals', (login) => {
  const { store } = seededAt('12:00:00')
  const emp = store.find('emp', (row) => row.login === login)!
  // Someone who belongs to an account owns that account and those below it; everybody else owns
  // what hangs on their first position.
  const own = (row: Row) => (emp.acctId ? [row.acctId, row.acctParentId].includes(emp.acctId) : row.postnId === emp.postns[0])
  expect(store.list('account').filter(own)).not.toHaveLength(0)
  expect(store.list('contact').filter(own)).not.toHaveLength(0)
  // A flow counts for the person who has to decide it as well as for the one who started it.
  const flows = store.list('approvalFlow').filter((flow) => [flow.approverId, flow.createdBy].includes(emp.id))
  // Sets are compared as a whole, so both statuses must occur and no third one may.
  expect(new Set(flows.map(({ flowStatus }) => flowStatus))).toEqual(new Set(['Running', 'End']))
})

test('a data file of an older version is seeded anew, one of this version is left alone', () => {
  const store = new Store(':memory:')
  const clock = new Clock()
  // This marker holds nothing but an id and a time, and the product after it has a price of null,
  // which the current seeding does not write.
  store.put('seeded', { id: 'products', created: dateTime(new Date()) })
  store.put('product', { id: 'OLD', basePrice: null })
  seed(store, clock)
  // Seeding has to remove the stale product, not just add new ones beside it.
  expect(store.get('product', 'OLD')).toBeUndefined()
  const products = store.list('product').length
  expect(products).toBeGreaterThan(0)
  store.put('product', { id: 'MINE' })
  seed(store, clock)
  // One more than before proves two things: the added product was not wiped, and the second run
  // put in nothing of its own.
  expect(store.list('product')).toHaveLength(products + 1)
})
