import { readNumber } from '@/app/helpers'
import { cents } from '@/goods/amounts'
import type { CountRule } from '@/goods/counts'
import { NUMBERS } from '@/goods/quantities'
import type { CreditBalance } from '@/services/credit'
import type { PurchaseLine, PurchaseOrder, Settlement } from './records'

const MOST = 99_999
const limited = (value: unknown) => Math.min(Number(value), MOST)

/** Cases of a product: whole, and no more than five digits. */
export const CASES: CountRule = {
  clean: (text) => String(limited(NUMBERS.clean(text))),
  step(value, by) {
    const next = NUMBERS.step(value, by)
    return Number.isNaN(Number(next)) ? next : limited(next)
  },
}

export const isNormal = ({ orderType }: PurchaseOrder): boolean => orderType === '1'

/** What a line holds in smallest units. */
export const pieces = ({ qty, minQty, transfer }: PurchaseLine): number => readNumber(minQty || 0) + Number(qty) * Number(transfer)

export const discounted = ({ qty, transfer, discount }: PurchaseLine): number => Number(qty) * Number(transfer || 1) * Number(discount)

/** After its count has changed. */
export function countRowAmount(line: PurchaseLine): void {
  line.transfer ||= 1
  line.qty = Number(line.qty)
  line.beforeAmount = line.qty * line.transfer * line.basePrice
  line.afterAmount = discounted(line)
}

export function countOrderAmount(order: PurchaseOrder): void {
  const sum = (amount: (line: PurchaseLine) => number) => (order.normalOrderItems ?? []).reduce((total, line) => total + amount(line), 0)
  order.beforeAmount = sum(({ beforeAmount }) => Number(beforeAmount) || 0)
  order.afterAmount = sum(discounted)
}

export const payable = (settlements: readonly Settlement[]): number => settlements.reduce((total, { payAmount }) => total + (Number(payAmount) || 0), 0)

/** What the machine adds to a sum in its last digits does not count. */
export const exceeds = (amount: unknown, limit: unknown): boolean => cents(amount) > cents(limit)

/** Whether a normal order comes to more than the dealer's credit; its mode tells which amount counts. */
export function isOverCredit(order: PurchaseOrder, { checkFlag, creditMode, accoutBalance }: CreditBalance): boolean {
  if (checkFlag !== 'Y' || !isNormal(order)) return false
  return (creditMode === 1 && exceeds(order.beforeAmount, accoutBalance)) || (creditMode === 0 && exceeds(order.afterAmount, accoutBalance))
}

/** Credit memos and returns count against the dealer: their figures are shown with a minus. */
export function displayNegativeNumber(record: { orderMainType?: string }, value: unknown, shown: unknown = value): string {
  const isNegative = ['JDX', 'Back Order'].includes(record.orderMainType ?? '') && Boolean(Number(value))
  return `${isNegative ? '-' : ''}${String(shown ?? '')}`
}
