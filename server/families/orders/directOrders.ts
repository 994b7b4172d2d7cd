import { concludeElsewhere, renewFlow, submitForApproval } from '../../approvals.ts'
import { entry, recordsIn } from '../../body.ts'
import type { Call } from '../../call.ts'
import { refuse } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import { directTotal, DIRECT_ORDER } from '../../goods.ts'
import { linesOf, nextNumber, saveWhole } from '../../saving.ts'
import { claim } from '../../scope.ts'
import { page } from '../../selection.ts'
import type { Row } from '../../store.ts'
import { figuresOf, gifts, kaStoreOf, suggestions } from '../../storeGoods.ts'
import { change } from '../../versions.ts'

// Direct orders: the firm's staff enter them for KA stores. Those of guides wait for whoever looks after the store.

const ENTERED = ['New', 'Submitted', 'Approve']
/** What can become of an order, by its status. */
const NEXT: Record<string, string[]> = { New: ENTERED, Approve: ['Y', 'N'] }
const VERDICTS: Record<string, string> = { Y: 'Submitted', N: 'New' }

const isTaken = ({ orderNo }: Row) => refuse(`订单${String(orderNo)}已被受理，不能再修改`)

const isGuide = ({ user }: Call) => user.postnType === 'DG'

/** Whoever entered an order, and whoever looks after its store. */
const isTheirs = (order: Row, { user }: Call) => order.createdBy === user.id || order.principalId === user.postn_id

/** Saves an order, submits it, or gives the verdict on it. */
export function enterDirectOrder(sent: Row, call: Call): Row {
  const { store, user, clock } = call
  const old = store.get('directOrder', sent.id)
  const status = entry(VERDICTS, sent.status) ?? String(sent.status)
  if (old && !isTheirs(old, call)) refuse('无权修改该订单')
  if (!(old ? (entry(NEXT, old.status) ?? []) : ENTERED).includes(String(sent.status))) {
    return old ? isTaken(old) : refuse('订单状态不正确')
  }
  const isVerdict = Object.hasOwn(VERDICTS, String(sent.status))
  if (isGuide(call) && (isVerdict || status === 'Submitted')) refuse('该订单需要审批')
  if (!old && !recordsIn(sent.orderItemList).length) refuse('请添加产品')
  const place = kaStoreOf(old?.acctId ?? sent.acctId, call)
  const now = clock.text()
  const owner = old ? { postnId: old.postnId, orgId: old.orgId } : claim(user)
  const saved = saveWhole({
    ...sent, ...owner, status,
    orderNo: old?.orderNo ?? nextNumber('ZY', 'directOrder', 'orderNo', call),
    submitter: old?.submitter ?? user.name,
    acctId: place.id,
    submitTime: status === 'New' ? '' : isVerdict ? old?.submitTime : now,
    confirmTime: isVerdict && status === 'Submitted' ? now : '',
  }, { ...DIRECT_ORDER, scope: isTheirs }, call)
  const approver = store.find('emp', ({ postns }) => postns.includes(String(saved.principalId)))
  if (isVerdict) concludeElsewhere(saved.id, status === 'Submitted' ? 'agreed' : 'refused', call)
  else if (status === 'Approve') submitForApproval('directOrder', `直营订单审批：${String(saved.orderNo)}`, saved.id, call, { approverId: approver?.id })
  return saved
}

/** Everything that the user has entered and not submitted yet. */
function submitAll(call: Call): void {
  const { store, user, clock } = call
  if (isGuide(call)) refuse('该订单需要审批')
  store.transaction(() => {
    for (const order of store.list('directOrder')) {
      const lines = linesOf(store, DIRECT_ORDER.lines, order.id)
      if (order.createdBy !== user.id || order.status !== 'New' || !lines.length) continue
      for (const line of lines) store.update('directOrderItem', line.id, { orderStatus: 'Submitted' })
      change('directOrder', order.id, { status: 'Submitted', submitTime: clock.text() }, call)
    }
  })
}

function removeLine(call: Call): void {
  const { store, params } = call
  const line = store.get('directOrderItem', params.id)
  const order = line && store.get('directOrder', line.headId)
  if (!order) return
  if (!isTheirs(order, call)) refuse('无权修改该订单')
  if (!entry(NEXT, order.status)) isTaken(order)
  store.transaction(() => {
    store.remove('directOrderItem', line.id)
    change('directOrder', order.id, directTotal(linesOf(store, DIRECT_ORDER.lines, order.id)), call)
    renewFlow(order, call)
  })
}

/** The last remark for a store and a day. */
const lastComments = ({ store, params }: Call): object | null => {
  const { acctId, shipDate } = params
  const orders = store.list('directOrder').filter((row) => row.acctId === acctId && row.shipDate === shipDate && row.comments)
  return orders.length ? { comments: orders.at(-1)!.comments } : null
}

export const directOrders: Family = (api) => {
  // Screens show one page, and cut a fraction off the time.
  api.list('/mobile/directOrder/queryByExamplePage', {
    ...DIRECT_ORDER, match: ['acctId', 'status', 'shipDate', 'orderType'], search: ['orderNo', 'acctName'], sort: '-created', pageSize: 100,
    map: (order) => ({ ...order, created: `${String(order.created)}.0` }),
  })
  api.lines('/mobile/directOrderItem/queryAll', DIRECT_ORDER)
  api.post(['/mobile/directOrder/insert', '/mobile/directOrder/update'], (call) => enterDirectOrder(call.body, call))
  api.post('/mobile/directOrder/upsert', submitAll)
  api.get('/mobile/directOrderItem/deleteById', removeLine)
  api.get('/mobile/directOrder/queryLastContent', (call) => (kaStoreOf(call.params.acctId, call), lastComments(call)))

  // As many as a large store has: its people look through them by class, not page by page.
  const whole = { pageSize: 1000 }
  api.get('/qz/product/queryGiftProdPage', (call) => page(gifts(call), whole, call))
  api.get('/mobile/directOrderItem/queryIntelligentDirectOrderPage', (call) => page(suggestions(call) as Row[], whole, call))
  api.get('/mobile/directOrderItem/queryOrderProductData', figuresOf)
}
