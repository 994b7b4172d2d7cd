/*
 * Saves what is sold from vans, moves the goods in the vans' stock, and adds up a day's sales and
 * cash. saveOrder stores an order as New or Closed, and closing it is the step that changes stock
 * and brings it into the day's figures. A Closed order can't be saved again, so its goods don't
 * leave the van twice. daySums and dailyReport both start from soldOn, while checkCash notes that
 * the money of a van and day was checked, which a later check of the same day is measured against.
 */
import type { Call } from '../../call.ts'
import { beside, refuse } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import { cents, paidLines, sum, vanLine, vanTotal } from '../../goods.ts'
import { mayChange, mayUsePriceList } from '../../rights.ts'
import { linesOf, newId, nextNumber, saveWhole, type DocumentOptions } from '../../saving.ts'
import { reaches } from '../../selection.ts'
import type { Row } from '../../store.ts'
import { numberIn, onVan, takeOut, warehouseOf } from '../../vanStock.ts'
import { change } from '../../versions.ts'

// What a driver sells from his van, and the money of his day.

export const VAN_ORDER = {
  kind: 'vanOrder',
  scope: { postn: 'postId', dealer: ['acctId'] },
  lines: { kind: 'vanOrderItem', field: 'orderItemList', head: 'orderId', check: vanLine },
  total: vanTotal,
} satisfies DocumentOptions

/** The products on board, at the prices of the outlet they are for. */
function stock(call: Call): Row[] {
  const { store, params } = call
  const isHere = onVan(params.headId, call)
  // If no price list is found, or the user may not use it, the price map stays empty and rows fall
  // back to the salePrice of their product.
  const list = store.get('priceList', store.get('account', params.dotId)?.priceListId)
  const prices = new Map(
    list && mayUsePriceList(list, call) ? store.list('priceItem').filter(({ priceListId }) => priceListId === list.id).map((row) => [row.prodId, row.price]) : []
  )
  const text = params.searchText?.trim() ?? ''
  // An empty search text lets every row on board through, because any string includes ''.
  return store.list('carStock')
    .filter((row) => isHere(row.headId) && `${String(row.prodName)} ${String(row.prodCode)}`.includes(text))
    .map((row) => ({ ...row, salePrice: prices.get(row.prodId) ?? store.get('product', row.prodId)?.salePrice }))
}

/** The stock of several vans together, a row for each product. */
function stockSum(call: Call): Row[] {
  const sums = new Map<unknown, Row>()
  for (const row of stock(call)) {
    const sum = sums.get(row.prodId)
    // Two vans with 5 and 7 of a product give 5 + 0 = 5 and then 7 + 5 = 12. The other fields come
    // from the row read last.
    sums.set(row.prodId, { ...row, totalNum: Number(row.totalNum) + Number(sum?.totalNum ?? 0) })
  }
  return [...sums.values()]
}

/** Goods leave the van when an order is closed; those of a return come back to it. */
function close(order: Row, call: Call): void {
  for (const line of linesOf(call.store, VAN_ORDER.lines, order.id)) {
    // The lines are read back from the store, so this must run after saveWhole has written them. A
    // quantity that is missing or no number moves 0.
    takeOut(call.store, String(order.repertoryId), String(line.prodId), Number(line.qty) || 0)
  }
}

/**
 * Serves insert and update alike: whether an order with the sent id is stored decides which it is.
 * All refusals come before the first write.
 */
function saveOrder(call: Call): Row {
  const { body: sent, store, user, clock } = call
  const old = store.get('vanOrder', sent.id)
  // Rights and status are judged on the stored order, not on the sent one, so a caller can't get
  // past them by sending other values.
  if (old && !mayChange(old, VAN_ORDER.scope, call)) refuse('无权修改该订单')
  if (old?.orderStatus === 'Closed') refuse('订单已提交，不能再修改')
  const van = warehouseOf(sent.repertoryId, call)
  const isClosed = sent.orderStatus === 'Closed'
  // What follows the spread wins over what the client sent: number, status, account, van and
  // names. An existing order keeps its number and its creator, a new one draws the next CX number,
  // and any status but Closed is stored as New.
  const order = {
    ...sent,
    orderNo: old?.orderNo ?? nextNumber('CX', 'vanOrder', 'orderNo', call),
    orderStatus: isClosed ? 'Closed' : 'New',
    acctId: van.acctId, acctCode: store.get('account', van.acctId)?.acctCode, acctName: van.acctName,
    carNumber: van.carNumber, submiter: user.name, createdByName: old?.createdByName ?? user.name,
    ...(isClosed && { submitDate: clock.text() }),
  }
  // Order and stock change in one transaction, so that an order isn't left Closed when moving its
  // goods fails.
  return store.transaction(() => {
    const saved = saveWhole(order, VAN_ORDER, call)
    if (isClosed) close(saved, call)
    return saved
  })
}

function removeLine(call: Call): void {
  const line = call.store.get('vanOrderItem', call.params.id)
  const order = line && call.store.get('vanOrder', line.orderId)
  // An unknown line, or one whose order is gone, ends here without an error, so deleting twice
  // does no harm.
  if (!order) return
  if (!mayChange(order, VAN_ORDER.scope, call) || order.orderStatus !== 'New') refuse('该订单不能再修改')
  call.store.remove('vanOrderItem', line.id)
  // The order still adds up if the driver leaves it at that.
  const left = linesOf(call.store, VAN_ORDER.lines, order.id)
  // The remaining lines are totalled anew. afterAmount is blanked first so that the amount worked
  // out with the removed line isn't handed on.
  change('vanOrder', order.id, vanTotal(left, { ...order, afterAmount: '' }), call)
}

/** Closed orders of a van on a day. */
function soldOn(day: string | undefined, van: string | undefined, call: Call): Row[] {
  // submitDate is compared by its beginning, so '2024-05-01' finds '2024-05-01 09:30'. Without a
  // day, closed orders of all days match.
  const isHere = onVan(van, call)
  return call.store.list('vanOrder').filter((row) =>
    row.orderStatus === 'Closed' && isHere(row.repertoryId) && String(row.submitDate).startsWith(day ?? ''))
}


/** What was sold on a day: orders and amount, and each product with its quantity. */
function daySums(call: Call) {
  const { body, store } = call
  const van = String(body.repertoryId ?? '')
  const isHere = onVan(van, call)
  const orders = soldOn(String(body.filterParm1), van, call).filter(({ orderType }) => orderType === body.orderType)
  const byProduct = new Map<unknown, Row>()
  for (const line of orders.flatMap((order) => paidLines(linesOf(store, VAN_ORDER.lines, order.id), order))) {
    const { id, prodId, prodName, transfer, prodUnit, subTransfer, prodSubUnit } = line
    const before = byProduct.get(prodId)
    // Lines of one product with 12 and 6 pieces give qty 18. The amount is rounded to cents at
    // each step, which keeps floating-point remainders from piling up. stockNum is added up from
    // the van's stock at the first line and then carried along.
    byProduct.set(prodId, {
      id, prodId, prodName, transfer, prodUnit, subTransfer, prodSubUnit,
      qty: Number(before?.qty ?? 0) + Number(line.qty),
      promoTotalAmount: cents(Number(before?.promoTotalAmount ?? 0) + Number(line.promoTotalAmount)),
      stockNum: before?.stockNum ?? store.list('carStock').reduce((all, row) => all + (row.prodId === prodId && isHere(row.headId) ? Number(row.totalNum) : 0), 0),
    })
  }
  return { result1: { orderTotalNum: orders.length, orderTotalAmount: sum(orders, 'afterAmount') }, result2: [...byProduct.values()] }
}

/** The day outlet by outlet; the last row has its totals too. */
function dailyReport(call: Call): Row[] {
  const { store, params } = call
  const orders = soldOn(params.datePicker, params.repertoryId, call)
  /** Amounts of some orders: sold, taken back, paid in cash, still owed. */
  const amounts = (some: Row[]) => {
    const of = (type: string) => sum(some.filter(({ orderType }) => orderType === type), 'afterAmount')
    // Whatever isn't marked 'Acount', spelled just so, counts as cash, also an order without a
    // payMethod. With 100 in cash and 40 on 'Acount', all is 140, cash 100 and owed 140 - 100 =
    // 40.
    const cash = sum(some.filter(({ payMethod }) => payMethod !== 'Acount'), 'afterAmount')
    const all = sum(some, 'afterAmount')
    return { all, sold: of('Car Order'), returned: of('Return Car Order'), cash, owed: cents(all - cash) }
  }
  const rows = [...new Set(orders.map(({ dotId }) => dotId))].map((id): Row => {
    const outlet = store.get('account', id)
    const { all, sold, returned, cash, owed } = amounts(orders.filter(({ dotId }) => dotId === id))
    return {
      id: String(id), storeName: outlet?.acctName, province: outlet?.province, city: outlet?.city, district: outlet?.district, storeAddress: outlet?.address,
      orderAmount: all, carOrderAmount: sold, returnOrderAmount: returned, cashReceipts: cash, otherReceipts: owed,
    }
  })
  const { all, sold, returned, cash, owed } = amounts(orders)
  // Of three rows, 0 and 1 pass unchanged and row 2 gets the totals. A day without orders gives an
  // empty list, so no totals either.
  return rows.map((row, at) => at < rows.length - 1 ? row : {
    ...row, orderTotalAmount: all, carOrderTotalAmount: sold, returnOrderTotalAmount: returned, totalCashReceipts: cash, totalOtherReceipts: owed,
  })
}

/** The checks of a van's money on a day: one at the most. Everybody checks all his vans for himself. */
const checks = (day: unknown, van: unknown, { store, user }: Call) =>
  store.list('cashCheck').filter((row) => row.dateCheck === day && row.repertoryId === van && (van || row.createdBy === user.id))

function checkCash(call: Call): void {
  const { body, store, user, clock } = call
  // A missing van is stored as '', and checks looks for the same '', in that case among the user's
  // own checks.
  const van = String(body.repertoryId ?? '')
  if (van) warehouseOf(van, call)
  if (checks(body.dateCheck, van, call).length) refuse('当日款项已核对')
  // The fields after the spread override the body, so id, time and user can't be set by the
  // client.
  store.put('cashCheck', { ...body, id: newId(), repertoryId: van, created: clock.text(), createdBy: user.id })
}

export const vanSales: Family = (api) => {
  api.get('/qz/carStock/queryAll', stock)
  api.get('/qz/carStock/queryCarStockSum', stockSum)

  api.list('/qz/carSalesOrder/queryByExamplePage', {
    kind: 'vanOrder', scope: VAN_ORDER.scope, match: ['orderStatus', 'repertoryId'], search: ['orderNo', 'dotName'],
    filters: { submitDate: (row, day) => String(row.submitDate ?? '').startsWith(day) },
  })
  api.post(['/qz/carSalesOrder/insert', '/qz/carSalesOrder/update'], saveOrder)
  api.post('/qz/carSalesOrder/querySumData', (call) => beside(daySums(call)))
  api.post('/qz/carSalesOrder/printingTimesUpdate', (call) => {
    const order = call.store.get('vanOrder', call.body.id)
    // An order out of the user's reach is passed over without an error. An order never printed
    // before starts from 0 and gets 1.
    if (order && reaches(VAN_ORDER.scope, call)(order)) call.store.update('vanOrder', order.id, { printingTimes: (Number(order.printingTimes) || 0) + 1 })
  })
  api.lines('/qz/carSalesOrderItem/queryAll', {
    ...VAN_ORDER,
    // stockNum is added if a stockId was sent; otherwise the spread adds nothing and the line
    // stays as it is.
    map: (line, call) => ({ ...line, ...(call.params.stockId && { stockNum: numberIn(call.params.stockId, line.prodId, call) }) }),
  })
  api.get('/qz/carSalesOrderItem/deleteById', removeLine)

  api.get('/qz/CarSalesDaily/queryCarSalesDaily', dailyReport)
  // The default '' has to match what checkCash stores when no van is given, or such checks
  // wouldn't be found.
  api.get('/qz/CarSalesDaily/countByDaily', (call) => beside({ total: checks(call.params.dateCheck, call.params.repertoryId ?? '', call).length }))
  api.post('/qz/CarSalesDaily/insert', checkCash)
}
