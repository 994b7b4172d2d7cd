import type { Call } from './call.ts'
import type { DocumentOptions } from './saving.ts'
import type { Row } from './store.ts'

/** Amounts have two decimals. */
export const cents = (amount: number): number => Math.round(amount * 100) / 100

/** The amounts in a field of some records together. */
export const sum = (lines: readonly Row[], field: string): number => cents(lines.reduce((total, line) => total + (Number(line[field]) || 0), 0))

/** A quantity in minimum units, as counts of the big and the small unit. */
export function inUnits({ orderQty, transfer, subTransfer, prodUnit, prodSubUnit }: Row) {
  const quantity = Number(orderQty) || 0
  const big = Number(transfer) || 1
  const small = Number(subTransfer) || 1
  const maxUnitCount = Math.trunc(quantity / big)
  return {
    orderQtyUnit: {
      maxUnitName: prodUnit, maxUnitCount, maxUnitTransfer: big,
      minUnitName: prodSubUnit, minUnitCount: (quantity - maxUnitCount * big) / small, minUnitTransfer: small,
    },
  }
}

/** What the head of a direct order owes to its lines. */
export const directTotal = (lines: readonly Row[]) => ({ totalPrice: sum(lines, 'afterAmount').toFixed(2) })

/** What the head of a sales order owes to its lines: list amount, amount to be paid, what the buyer saves. */
export function salesTotal(lines: readonly Row[]) {
  const orderTotalAmount = sum(lines, 'prodTotalAmount')
  const actualAmount = sum(lines, 'promoTotalAmount')
  return { orderTotalAmount, actualAmount, afterAmount: actualAmount, rebateMoney: cents(orderTotalAmount - actualAmount), orderTotalQty: sum(lines, 'qty') }
}

/** Who supplies an order is settled by its outlet, until it is submitted. */
function supplied(order: Row, { store }: Call, old?: Row): void {
  const outlet = store.get('account', order.dotId)
  if (old && old.orderStatus !== 'New') order.acctId = old.acctId
  else if (outlet) Object.assign(order, { acctId: outlet.acctParentId ?? '', primaryPostnId: outlet.postnId })
}

/** Sales orders of outlets. */
export const SALES_ORDER = {
  kind: 'order',
  scope: true,
  check: supplied,
  lines: { kind: 'orderItem', field: 'salesOrderItem', head: 'orderId' },
  total: salesTotal,
} satisfies DocumentOptions

/** Who may approve an order is not the phone's to say. */
function principal(order: Row, { store }: Call, old?: Row): void {
  const place = store.get('account', order.acctId)
  const principalId = place ? place.primaryPostnId : old?.principalId
  Object.assign(order, { principalId, primaryPostnId: principalId, parentAcctId: place ? place.acctParentId : old?.parentAcctId })
}

/** Direct orders of KA stores. Their lines are read back with the quantity in two units and the price by another name. */
export const DIRECT_ORDER = {
  kind: 'directOrder',
  // Whoever looks after the store has to do with its orders, also with those that others take there.
  scope: { otherPostn: 'principalId' },
  check: principal,
  lines: {
    kind: 'directOrderItem', field: 'orderItemList', head: 'headId',
    check: (line: Row) => Object.assign(line, inUnits(line), { basePrice: Number(line.price) || 0 }),
  },
  total: directTotal,
} satisfies DocumentOptions
