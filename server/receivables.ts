import type { Call } from './call.ts'
import { cents } from './goods.ts'
import { grouped } from './selection.ts'
import type { Row, Store } from './store.ts'

// What outlets have bought from their dealer, from his vans and by order, and what of it is still to be paid.

const amountOf = (row: Row, field: string) => Number(row[field]) || 0
const sum = (rows: readonly Row[], field: string) => cents(rows.reduce((total, row) => total + amountOf(row, field), 0))

const byTime = (one: Row, other: Row) => (String(one.created) < String(other.created) ? -1 : 1)

/** All that was sold and paid, by outlet: to be asked for many of them. */
export function accountsOf({ store }: { store: Store }) {
  const sold = (kind: 'order' | 'vanOrder') => store.list(kind).filter(({ orderStatus }) => orderStatus === 'Closed')
  const orders = grouped([...sold('vanOrder'), ...sold('order')], 'dotId')
  const receipts = grouped(store.list('receipt'), 'storeId')
  return (outletId: string) => ({ orders: orders.get(outletId) ?? [], receipts: receipts.get(outletId) ?? [] })
}

/** The closed orders of an outlet, each with what of it is still open. Money that belongs to no order pays the oldest ones. */
export function openAmounts(call: Pick<Call, 'store'>, outletId: string): Row[] {
  const { orders, receipts } = accountsOf(call)(outletId)
  const ofOrder = grouped(receipts, 'orderId')
  const known = new Set(orders.map(({ id }) => id))
  let free = sum(receipts.filter(({ orderId }) => !known.has(String(orderId))), 'receiptAmount')
  return [...orders].sort(byTime).map((order) => {
    const open = cents(amountOf(order, 'afterAmount') - sum(ofOrder.get(order.id) ?? [], 'receiptAmount'))
    const paid = Math.max(0, Math.min(open, free))
    free = cents(free - paid)
    return { ...order, uncheckedCash: cents(open - paid) }
  })
}

/** What an outlet comes to. */
export function receivable(outlet: Row, accounts: ReturnType<typeof accountsOf>) {
  const { orders, receipts } = accounts(outlet.id)
  const [receivabelAmount, receivedAmount] = [sum(orders, 'afterAmount'), sum(receipts, 'receiptAmount')]
  const { id, acctCode: storeCode, acctName: storeName, address: storeAddr, acctParentId: parentAcctId, acctParentName: parentAcctName } = outlet
  return {
    id, storeId: id, storeCode, storeName, storeAddr, parentAcctId, parentAcctName, receivabelAmount, receivedAmount,
    oweAmount: cents(receivabelAmount - receivedAmount),
  }
}

/** Whether a record was made in the month, the quarter or the year that is asked for. */
export function inPeriod({ created }: Row, { params }: Pick<Call, 'params'>): boolean {
  const { filterType, filterParm1: from = '', filterParm2: to = '' } = params
  if (!['monthFilter', 'quarterFilter', 'yearFilter'].includes(filterType ?? '')) return true
  const month = String(created).slice(0, 7)
  return filterType === 'quarterFilter' ? month >= from && month <= to : month.startsWith(from)
}
