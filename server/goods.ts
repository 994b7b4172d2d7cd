import { isBlank } from './body.ts'
import type { Call } from './call.ts'
import type { DocumentOptions } from './saving.ts'
import type { Row } from './store.ts'

/** Amounts have two decimals. They are rounded as on the phones: half up, also where the machine holds a little less than the half. */
export const cents = (amount: number): number =>
  (Math.sign(amount) * Math.round(Number((Math.abs(amount) * 100).toPrecision(15)))) / 100 + 0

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

export const isReturn = ({ orderType }: Row): boolean => String(orderType).startsWith('Return')

/** It was really ordered: sent, and not called off since. */
export const isPlaced = ({ orderStatus }: Row): boolean => !['New', 'Canceled'].includes(String(orderStatus))

/** Goods that come back count below 0, and so does their money, whatever sign a page shows them with. */
const signed = (value: unknown, order: Row): number => (isReturn(order) ? -Math.abs(Number(value) || 0) : Number(value) || 0) + 0

/** What the smallest unit costs: what was agreed on, or else the list price. */
export const agreedPrice = ({ promoPrice, price }: Row): number => Number(isBlank(promoPrice) ? price : promoPrice) || 0

/** What a line of a sales order comes to follows from its goods and prices. */
function priced(line: Row, order: Row): void {
  const qty = signed(line.qty, order)
  Object.assign(line, { qty, prodTotalAmount: cents((Number(line.price) || 0) * qty), promoTotalAmount: cents(agreedPrice(line) * qty) })
}

/** What the head of a sales order owes to its lines: list amount, amount to be paid, what the buyer saves. */
export function salesTotal(lines: readonly Row[]) {
  const orderTotalAmount = sum(lines, 'prodTotalAmount')
  const actualAmount = sum(lines, 'promoTotalAmount')
  return { orderTotalAmount, actualAmount, afterAmount: actualAmount, rebateMoney: cents(orderTotalAmount - actualAmount), orderTotalQty: sum(lines, 'qty') }
}

/** What the lines of a van's order have of its type. */
export const vanLine = (line: Row, order: Row): Row =>
  Object.assign(line, {
    qty: signed(line.qty, order), prodTotalAmount: signed(line.prodTotalAmount, order).toFixed(2), promoTotalAmount: signed(line.promoTotalAmount, order).toFixed(2),
  })

/** The same of a van's order. What is really paid the driver decides; until he does, it is what the goods come to. */
export function vanTotal(lines: readonly Row[], order: Row) {
  const { orderTotalAmount, actualAmount, rebateMoney } = salesTotal(lines)
  const afterAmount = isBlank(order.afterAmount) ? actualAmount : signed(order.afterAmount, order)
  return {
    orderTotalAmount: orderTotalAmount.toFixed(2), actualAmount: actualAmount.toFixed(2), rebateMoney: rebateMoney.toFixed(2),
    afterAmount: afterAmount.toFixed(2),
  }
}

/** The lines with what was really paid for each: what a driver lets go he lets go of all of them alike. */
export function paidLines(lines: readonly Row[], order: Row): Row[] {
  const share = Number(order.afterAmount) / sum(lines, 'promoTotalAmount')
  let left = Number(order.afterAmount)
  return lines.map((line, at) => {
    const promoTotalAmount = at < lines.length - 1 && Number.isFinite(share) ? cents(Number(line.promoTotalAmount) * share) : cents(left)
    left -= promoTotalAmount
    return { ...line, promoTotalAmount }
  })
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
  lines: { kind: 'orderItem', field: 'salesOrderItem', head: 'orderId', check: priced },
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
