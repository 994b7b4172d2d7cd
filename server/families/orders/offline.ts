import { createHash } from 'node:crypto'
import { renewFlow } from '../../approvals.ts'
import { recordsIn } from '../../body.ts'
import type { Call } from '../../call.ts'
import { beside, refuse } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import { DIRECT_ORDER, SALES_ORDER } from '../../goods.ts'
import type { Kind } from '../../kinds.ts'
import { mayUsePriceList } from '../../rights.ts'
import { linesOf, newId, nextNumber, saveDocument, type DocumentOptions } from '../../saving.ts'
import { claim, inScope } from '../../scope.ts'
import { select, type Selection } from '../../selection.ts'
import { positionsOf, userRecord } from '../../session.ts'
import type { Row } from '../../store.ts'
import { isOutdated } from '../../versions.ts'

// What phones keep for work without a network: they fetch each kind of data as far as it has changed,
// and send the orders taken meanwhile in one request.

const changedSince = (row: Row, time: string) => String(row.lastUpdated ?? row.created ?? '') >= time

/** The offline tables have names of their own for the times and people of a change. */
const forPhone = (row: Row) => ({ ...row, last_upd: row.lastUpdated ?? row.created, last_upd_by: row.lastUpdatedBy })

const copy = (kind: Kind, options: Partial<Selection> = {}): Selection => ({
  kind,
  scope: true,
  match: ['acctId', 'prodId'],
  map: forPhone,
  ...options,
  filters: { lastUpdated: changedSince, lastUpd: changedSince, ...options.filters },
})

/** An order that is also taken without a network. */
interface OfflineOrder extends DocumentOptions {
  status: string
  number: string
}

const DIRECT: OfflineOrder = { ...DIRECT_ORDER, status: 'status', number: 'ZY' }
const SALES: OfflineOrder = { ...SALES_ORDER, status: 'orderStatus', number: 'XS' }

/** The lines of the user's orders; those of a changed order come all, since the phone has dropped them with its old copy. */
const changedLines =
  ({ kind, lines }: OfflineOrder) =>
  (call: Call) => {
    const heads = new Set(select(copy(kind), call).map(({ id }) => id))
    return call.store.list(lines.kind).filter((row) => heads.has(String(row[lines.head]))).map(forPhone)
  }

const digest = (order: Row) => createHash('sha256').update(JSON.stringify(order)).digest('hex')

/** The phone that took the order sends it under an id of its own, others under the server's. */
const sentAs = (sent: Row, stored: Row) => `${stored.id} ${sent.id}`

const same = (sent: Row) => (row: Row) => row.id === sent.id || (Boolean(sent.tempId) && row.tempId === sent.tempId)

/** An order belongs to the position in which it was taken, with its outlets; the user may have gone on to another of his. */
function whereTaken(order: Row, call: Call): Call {
  const { store, user } = call
  const postnId = positionsOf(store.get('emp', user.id)).find((id) => id === order.postnId && id !== user.postn_id)
  return postnId ? { ...call, user: userRecord(store, user.id, postnId) } : call
}

/** Stores an order from a phone. One that arrives a second time is known by its phone's `tempId` and stored once. */
function receive(shape: OfflineOrder, order: Row, sender: Call): void {
  const call = whereTaken(order, sender)
  const { store, user } = call
  const { kind, lines, status, number } = shape
  const { [lines.field]: sent, upd_status: _, ...fields } = order
  const ofPosition = inScope(store, user, 'my')
  const isMine = (row: Row) => row.createdBy === user.id || ofPosition(row)
  const old = store.find(kind, (row) => same(order)(row) && isMine(row))
  // A phone that missed the answer sends again what has arrived: whatever has changed here since is newer.
  if (old && store.get('phoneOrder', sentAs(order, old))?.sent === digest(order)) return
  if (old && old[status] !== 'New') refuse(`订单${String(old.orderNo ?? '')}已被受理，不能再修改`)
  if (old && isOutdated(kind, { id: old.id, lastUpdated: order.last_upd }, call)) refuse(`订单${String(old.orderNo ?? '')}已被他人修改，请删除本机的修改后重新下载`)
  const known = old ? linesOf(store, lines, old.id) : []
  const saved = saveDocument({
    ...fields,
    lastUpdated: '',
    ...(old ? { postnId: old.postnId, orgId: old.orgId } : claim(user)),
    id: old?.id ?? newId(),
    orderNo: old?.orderNo ?? nextNumber(number, kind, 'orderNo', call),
    [status]: 'New',
    // The phone's ids of new lines are its own.
    [lines.field]: recordsIn(sent).map((line) => ({ ...line, id: known.find(same(line))?.id ?? '' })),
  }, {
    ...shape, scope: isMine,
    // Its goods may have changed where its sums have not.
    after: (row) => renewFlow(row, call),
  }, call)
  store.put('phoneOrder', { id: sentAs(order, saved), sent: digest(order) })
}

export const offline: Family = (api) => {
  api.all('/qz/picker/queryAllCustomer', copy('account', { match: ['acctType'] }))
  api.all('/qz/batch/queryAll', copy('batch'))
  api.all('/qz/kaBatch/queryAll', copy('kaBatch'))
  api.all('/qz/stockItem/queryAll', copy('stockItem'))
  api.all('/qz/kaStockItem/queryAll', copy('kaStockItem'))
  api.get('/qz/kaSaleStorage/queryAllSaleStorage', (call) => beside({ rows: select(copy('kaSaleStorage'), call).map(forPhone) }))

  const prices = { scope: undefined, match: [] }
  api.all('/qz/picker/queryPriceList', copy('priceList', { ...prices, where: mayUsePriceList }))
  api.all('/qz/picker/queryPriceListItem', copy('priceItem', {
    ...prices, match: ['priceListId'], where: ({ priceListId }, call) => mayUsePriceList(call.store.get('priceList', priceListId)!, call),
  }))

  api.all('/mobile/order/queryAll', copy(SALES.kind, { match: [] }))
  api.get('/mobile/orderItem/queryAllSaleOrderItem', changedLines(SALES))
  api.each('/mobile/order/offlineOrderInsert', (order, call) => receive(SALES, order, call))
  api.all('/mobile/directOrder/queryAll', copy(DIRECT.kind, { match: [] }))
  api.get('/mobile/directOrderItem/queryAllDirectItem', changedLines(DIRECT))
  api.each('/mobile/directOrder/offlineInsert', (order, call) => receive(DIRECT, order, call))
}
