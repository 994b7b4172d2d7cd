import { date } from '../clock.ts'
import { beside } from '../envelope.ts'
import { newId, select, type Call, type Family, type Selection } from '../family.ts'
import { claim, inScope } from '../scope.ts'
import type { Row } from '../store.ts'

// What phones keep for work without a network: they fetch each kind of data as far as it has changed,
// and send the orders taken meanwhile in one request.

const changedSince = (row: Row, time: string) => String(row.lastUpdated ?? row.created ?? '') >= time

/** The offline tables have names of their own for the times and people of a change. */
const forPhone = (row: Row) => ({ ...row, last_upd: row.lastUpdated ?? row.created, last_upd_by: row.lastUpdatedBy })

const copy = (kind: string, options: Partial<Selection> = {}): Selection => ({
  kind,
  scope: true,
  match: ['acctId', 'prodId'],
  map: forPhone,
  ...options,
  filters: { lastUpdated: changedSince, lastUpd: changedSince, ...options.filters },
})

interface OrderShape {
  head: string
  line: string
  /** Field of a line that holds the id of its order. */
  pointer: string
  /** Fields of the sent order: its lines and its status. */
  lines: string
  status: string
  number: string
  /** What the server works out for a line. */
  complete: (line: Row) => object
}

const DIRECT: OrderShape = {
  head: 'directOrder',
  line: 'directOrderItem',
  pointer: 'headId',
  lines: 'orderItemList',
  status: 'status',
  number: 'ZY',
  complete: inUnits,
}

const SALES: OrderShape = {
  head: 'order',
  line: 'orderItem',
  pointer: 'orderId',
  lines: 'salesOrderItem',
  status: 'orderStatus',
  number: 'XS',
  complete: () => ({}),
}

/** A quantity in minimum units, as counts of the big and the small unit. */
function inUnits({ orderQty, transfer, subTransfer, prodUnit, prodSubUnit }: Row): object {
  const big = Number(transfer) || 1
  const small = Number(subTransfer) || 1
  const maxUnitCount = Math.trunc(Number(orderQty) / big)
  return {
    orderQtyUnit: {
      maxUnitName: prodUnit, maxUnitCount, maxUnitTransfer: big,
      minUnitName: prodSubUnit, minUnitCount: (Number(orderQty) - maxUnitCount * big) / small, minUnitTransfer: small,
    },
  }
}

/** The lines of the user's orders; those of a changed order come all, since the phone has dropped them with its old copy. */
const linesOf =
  ({ head, line, pointer }: OrderShape) =>
  (call: Call) => {
    const heads = new Set(select(copy(head), call).map(({ id }) => id))
    return call.store.list(line).filter((row) => heads.has(String(row[pointer]))).map(forPhone)
  }

/** Stores orders from phones. One that arrives a second time is known by its phone's `tempId` and stored once. */
const received = (shape: OrderShape) => (call: Call) => {
  const orders = Array.isArray(call.body) ? (call.body as Row[]) : []
  call.store.transaction(() => orders.forEach((order) => receive(shape, order, call)))
}

function receive(shape: OrderShape, order: Row, { store, user, clock }: Call): void {
  const { head, line, pointer, status, complete } = shape
  const { [shape.lines]: sent = [], upd_status: _, ...fields } = order
  const isMine = inScope(store, user, 'my')
  const sameOrder = (row: Row) => row.id === order.id || (Boolean(order.tempId) && row.tempId === order.tempId)
  const old = store.find(head, (row) => sameOrder(row) && isMine(row))
  const now = clock.text()
  if (old && old[status] !== 'New') {
    // The office is already working on it. The phone gets the office's state with its next download.
    store.update(head, old.id, { lastUpdated: now })
    return
  }

  const id = old?.id ?? newId()
  const orderNo = `${shape.number}${date(clock.now()).replaceAll('-', '')}${String(store.list(head).length + 1).padStart(4, '0')}`
  store.put(head, {
    ...old,
    ...fields,
    ...claim(user),
    id,
    orderNo: old?.orderNo ?? orderNo,
    [status]: 'New',
    created: old?.created ?? now,
    createdBy: user.id,
    lastUpdated: now,
    lastUpdatedBy: user.id,
  })

  for (const { dataOperationType, ...row } of sent as Row[]) {
    const stored = store.find(line, (one) => one[pointer] === id && (one.id === row.id || (Boolean(row.tempId) && one.tempId === row.tempId)))
    if (dataOperationType === 'del' || dataOperationType === 'delete') {
      if (stored) store.remove(line, stored.id)
      continue
    }
    store.put(line, { ...stored, ...row, ...complete(row), id: stored?.id ?? newId(), [pointer]: id, created: stored?.created ?? now, lastUpdated: now })
  }
}

export const offline: Family = (api) => {
  api.all('/qz/picker/queryAllCustomer', copy('account', { match: ['acctType'] }))
  api.all('/qz/batch/queryAll', copy('batch'))
  api.all('/qz/kaBatch/queryAll', copy('kaBatch'))
  api.all('/qz/stockItem/queryAll', copy('stockItem'))
  api.all('/qz/kaStockItem/queryAll', copy('kaStockItem'))
  api.get('/qz/kaSaleStorage/queryAllSaleStorage', (call) => beside({ rows: select(copy('kaSaleStorage'), call).map(forPhone) }))

  const prices = { scope: undefined, match: [] }
  api.all('/qz/picker/queryPriceList', copy('priceList', prices))
  api.all('/qz/picker/queryPriceListItem', copy('priceItem', { ...prices, match: ['priceListId'] }))
  // Everybody may give away the same few products.
  api.all('/mobile/personalProduct/queryAll', {
    kind: 'product',
    where: ({ prodBigCategory }) => prodBigCategory === 'Drink',
    map: (product) => ({ ...product, id: `GIFT-${product.id}` }),
  })

  api.all('/mobile/order/queryAll', copy(SALES.head, { match: [] }))
  api.get('/mobile/orderItem/queryAllSaleOrderItem', linesOf(SALES))
  api.post('/mobile/order/offlineOrderInsert', received(SALES))
  api.all('/mobile/directOrder/queryAll', copy(DIRECT.head, { match: [] }))
  api.get('/mobile/directOrderItem/queryAllDirectItem', linesOf(DIRECT))
  api.post('/mobile/directOrder/offlineInsert', received(DIRECT))
}
