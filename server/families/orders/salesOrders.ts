import { renewFlow, submitForApproval, withdrawFlow } from '../../approvals.ts'
import { recordsIn } from '../../body.ts'
import type { Call } from '../../call.ts'
import { refuse, refuseChanged } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import { agreedPrice, isPlaced, SALES_ORDER, salesTotal } from '../../goods.ts'
import { mayChange, mayOrderFor } from '../../rights.ts'
import { linesOf, newId, nextNumber, saveWhole } from '../../saving.ts'
import { page, reaches, select } from '../../selection.ts'
import { positionsOf } from '../../session.ts'
import type { Row } from '../../store.ts'
import { change, isFromBefore, trace } from '../../versions.ts'

// Sales orders of outlets. The firm's staff and dealers enter them alike; on their further way it is the dealer's turn.

const isDealer = ({ user }: Call) => user.emp_type === 'OUTER_EMP'
const isGuide = ({ user }: Call) => user.positionType === 'Shopping Guide'

/** The user's own orders; a dealer's are all that he supplies. */
const own = (row: Row, call: Call) => reaches(true, call, 'my')(row)

const FINAL = ['Closed', 'Canceled']

/**
 * Whether the order can still be changed by the user. What he has sent himself he may send again until somebody has
 * worked on it: the answer may have been lost on the way.
 */
function isOpen(order: Row, call: Call): boolean {
  if (isDealer(call)) return !FINAL.includes(String(order.orderStatus))
  const isNew = order.orderStatus === 'New' && order.flowStatus !== 'Running'
  return isNew || (order.lastUpdatedBy === call.user.id && ['New', 'Submitted'].includes(String(order.orderStatus)))
}

/** The outlet of an order, or of its goods, as far as the user may deal with it. */
function outletOf(id: unknown, call: Call): Row {
  const outlet = call.store.get('account', id)
  return outlet && mayOrderFor(outlet, call) ? outlet : refuse('该网点不存在或无权下单')
}

/** When an order reached its stages. */
function stamp(order: Row, { clock }: Call): void {
  const stages = { New: '', Submitted: 'submitDate', Approval: 'comfirmDate', Shipment: 'loadingDate' }
  const reached = Object.keys(stages).indexOf(String(order.orderStatus))
  Object.values(stages).forEach((field, at) => {
    if (field && at <= reached) order[field] ||= clock.text()
  })
}

function saveOrder(order: Row, call: Call): Row {
  if (!recordsIn(order[SALES_ORDER.lines.field]).length) refuse('请添加产品')
  // The sums may be the same with other goods.
  const goods = () => JSON.stringify(linesOf(call.store, SALES_ORDER.lines, order.id).map((line) => [line.prodId, Number(line.qty), agreedPrice(line)]))
  const before = goods()
  return saveWhole(order, { ...SALES_ORDER, scope: own, after: (row, _, old) => renewFlow(row, call, goods() === before ? old : undefined) }, call)
}

/** A shopping guide's order waits until whoever looks after the outlet has agreed to it. */
function askApproval(order: Row, call: Call): void {
  const approver = call.store.find('emp', (emp) => positionsOf(emp).includes(String(order.primaryPostnId)))
  submitForApproval('order', `订单审批：${String(order.orderNo)}`, order.id, call, { approverId: approver?.id })
}

/** Saves or submits an order, new or not yet taken on. */
function enter(sent: Row, call: Call): Row {
  const { store, user } = call
  const isTheForm = (row: Row) => row.createdBy === user.id && Boolean(row.newOrderDate) && row.newOrderDate === sent.newOrderDate
  // Without an id the time at which its form was opened tells an order that arrives again.
  const old = sent.id ? store.get('order', sent.id) : store.find('order', isTheForm)
  if (old && !mayChange(old, own, call)) refuse('无权修改该订单')
  if (old && !isOpen(old, call)) refuse(`订单${String(old.orderNo)}已被受理，不能再修改`)
  outletOf(sent.dotId, call)
  // A guide's new order looks the same saved or submitted, and goes to approval either way. A stored one names itself for it.
  const asksApproval = isGuide(call) && (!sent.id || sent.recordId === sent.id)
  // Submitted on one of the user's phones, it stays so when another saves the copy that it had before.
  const isKept = old && isFromBefore('order', { ...sent, id: old.id }, call)
  const order: Row = {
    ...sent,
    id: old?.id ?? newId(),
    orderNo: old?.orderNo ?? nextNumber('XS', 'order', 'orderNo', call),
    createdByName: old?.createdByName ?? user.name,
    orderStatus: isKept ? old.orderStatus : sent.orderStatus === 'Submitted' && !isGuide(call) ? 'Submitted' : 'New',
    // Asked once: a later save does not ask again.
    recordId: '',
    flowStatus: asksApproval ? 'Running' : old?.flowStatus,
  }
  stamp(order, call)
  return store.transaction(() => {
    const saved = saveOrder(order, call)
    if (saved.orderStatus === 'Submitted') trace('order', saved, call, true)
    if (asksApproval && old?.flowStatus !== 'Running') askApproval(saved, call)
    return saved
  })
}

/** The dealer's steps: the statuses that each begins from, and where it leads; one without that only saves. */
const STEPS: Record<string, [from: string[], to?: string]> = {
  submitSaveOrder: [['New', 'Submitted']],
  confirmOrder: [['New', 'Submitted', 'Approval'], 'Approval'],
  deliveryOrder: [['Approval', 'Shipment'], 'Shipment'],
  closeOrder: [['Shipment'], 'Closed'],
  cancelOrder: [['Submitted', 'Approval', 'Shipment'], 'Canceled'],
}

const takeStep = ([from, to]: [string[], string?]) => (call: Call) => {
  const { body: sent, store } = call
  const old = store.get('order', sent.id)
  if (!old || !isDealer(call) || !own(old, call)) return refuse('订单不存在或无权处理')
  const status = String(old.orderStatus)
  if (!from.includes(status)) refuseChanged('订单状态已变化，请返回列表重新打开')
  const order: Row = { ...sent, orderStatus: to ?? status }
  stamp(order, call)
  return store.transaction(() => {
    if (to && old.flowStatus === 'Running') {
      // Taken on by its dealer, it needs nobody else's word.
      withdrawFlow(store, old.id)
      order.flowStatus = 'End'
    }
    return saveOrder(order, call)
  })
}

function removeLine(call: Call): void {
  const { store, params } = call
  const { lines } = SALES_ORDER
  const line = store.get(lines.kind, params.id)
  const order = line && store.get('order', line[lines.head])
  if (!line || !order) return
  if (!mayChange(order, own, call) || !isOpen(order, call)) refuse('该订单不能再修改')
  store.transaction(() => {
    store.remove(lines.kind, line.id)
    change('order', order.id, salesTotal(linesOf(store, lines, order.id)), call)
    renewFlow(order, call)
  })
}

const GOODS = { search: ['prodName', 'prodCode', 'abbreviation'], sort: 'prodCode' }

/** What an outlet can buy, at its prices. */
const offered = (outlet: Row, call: Call): Row[] =>
  select({ ...GOODS, kind: 'priceItem', where: ({ priceListId }) => priceListId === outlet.priceListId }, call)
    .map(({ prodId, price }) => ({ ...call.store.get('product', prodId)!, salePrice: price }))

/** What an outlet usually orders of a product; of one that has ordered nothing yet, what others of its dealer do. */
function suggestions(call: Call): Row[] {
  const { store } = call
  const outlet = outletOf(call.params.dotId, call)
  const orders = store.list('order').filter((row) => row.acctId === outlet.acctParentId && row.orderType === 'Sales Order' && isPlaced(row))
  const ofOutlet = orders.filter(({ dotId }) => dotId === outlet.id)
  const heads = new Set((ofOutlet.length ? ofOutlet : orders).map(({ id }) => id))
  const ordered = new Map<unknown, number[]>()
  for (const line of store.list('orderItem')) {
    if (heads.has(String(line.orderId))) ordered.set(line.prodId, [...(ordered.get(line.prodId) ?? []), Number(line.qty)])
  }
  return offered(outlet, call).flatMap(({ id, prodCode, prodName, salePrice: price, prodUnit, transfer, prodSubUnit, subTransfer }) => {
    const quantities = ordered.get(id)
    if (!quantities) return []
    const usual = Math.round(quantities.reduce((sum, quantity) => sum + quantity, 0) / quantities.length)
    const maxUnitCount = Math.trunc(usual / Number(transfer))
    const intelligentOrderUnit = {
      maxUnitName: prodUnit, maxUnitCount, maxUnitTransfer: transfer,
      minUnitName: prodSubUnit, minUnitCount: Math.trunc((usual - maxUnitCount * Number(transfer)) / Number(subTransfer)), minUnitTransfer: subTransfer,
    }
    return [{ id, prodId: id, prodCode, prodName, price, intelligentOrderUnit }]
  })
}

export const salesOrders: Family = (api) => {
  api.list('/mobile/order/queryByExamplePage', {
    ...SALES_ORDER, match: ['dotId', 'acctId', 'orderStatus', 'requiredDate'], search: ['orderNo', 'dotName'], sort: '-created',
  })
  // For whoever only looks at it, a discussion's screens above all: they have names of their own.
  api.one('/mobile/order/queryById', {
    ...SALES_ORDER,
    map: (order, { store }) => ({
      ...order, expectDate: order.requiredDate, newOrderDate: order.newOrderDate || order.created, addr: order.address, contact: order.contactName,
      owner: order.createdByName,
      orderTotalAmount: order.actualAmount,
      prodList: linesOf(store, SALES_ORDER.lines, order.id).map((line) => {
        const { id, prodName, qty } = line
        return { id, prodName, qty, proPrice: agreedPrice(line), promotionPrice: agreedPrice(line) }
      }),
    }),
  })
  api.post(['/mobile/order/insert', '/mobile/order/upsert'], (call) => enter(call.body, call))
  for (const [name, step] of Object.entries(STEPS)) api.post(`/dms/saleorder/${name}`, takeStep(step))

  api.lines('/mobile/orderItem/queryAll', SALES_ORDER)
  api.get('/mobile/orderItem/deleteById', removeLine)
  api.get('/mobile/orderItem/queryIntelligentOrderPage', (call) => page(suggestions(call), {}, call))
  api.get('/qz/product/queryByExamplePage', (call) => {
    const { dotId } = call.params
    const outlet = dotId ? outletOf(dotId, call) : undefined
    // A dealer may have any of the firm's goods, and so may customers without a price list.
    return page(outlet?.priceListId && outlet.acctType !== 'Dealer' ? offered(outlet, call) : select({ ...GOODS, kind: 'product' }, call), {}, call)
  })
}
