import { isEmpty, readNumber } from '@/app/helpers'
import { cents } from '@/goods/amounts'
import type { Statement } from './statements'

/** What a dealer has received, paid and owes after a month. */
export interface FinanceStatement extends Statement {
  customerStatementCode?: string
  /** Owed before the month and after it; below 0 it was paid in advance. */
  beginningBalance?: number | string
  loanDenomination?: number | string
  /** Sums of the month. */
  deliveryAmount?: number | string
  receiptAmount?: number | string
  discountAmount?: number | string
  comments?: string
  /** What the dealer agrees to owe, and how far that is from the firm's amount. */
  shouleLoad?: number | string
  differenceAmount?: number | string
  reasonList?: Reason[]
  /** Ticked in the list. */
  selectedFlag?: boolean
}

/** A delivery, a payment or a discount. */
export interface FinanceLine {
  id?: string
  deliveryOrderandReceiptNumber?: string
  glDate?: string
  /** Who received a delivery. */
  shipTo?: string
  /** How a payment was made. */
  receiptMethod?: string
  deliveryAmount?: number | string
  receiptAmount?: number | string
  discountAmount?: number | string
  finalBalance?: number | string
  comments?: string
}

/** A part of the difference. */
export interface Reason {
  serialNumber: string
  headId: string
  /** A code of `QZ_ACC_WRONG_REASON`. */
  reason: string
  explain: string
  differenceAmount: string
  /** As it was typed; missing until something was. */
  money?: string
}

export const newReasons = (): Reason[] =>
  ['1', '2', '3', '4', '5'].map((serialNumber) => ({ serialNumber, headId: '', reason: '', explain: '', differenceAmount: '' }))

/** Two amounts, one taken from the other: a whole result is a number, any other a text with two decimals. */
export function minus(amount: unknown, other: unknown): number | string {
  const left = cents((readNumber(amount) || 0) - (readNumber(other) || 0))
  return Number.isInteger(left) ? left : left.toFixed(2)
}

const AMOUNT = /^-?(0|[1-9]\d*)(\.\d{1,2})?$/

/** Why a rejection can't be sent with this amount and these reasons. */
export function wrongToReject(agreed: string, difference: unknown, reasons: readonly Reason[]): string | undefined {
  if (isEmpty(agreed)) return '请输入差异金额，输入完成后再提交！'
  if (!AMOUNT.test(agreed)) return '请输入正确的数字格式，最多精确至小数点后二位！'
  const touched = reasons.filter(({ money }) => money !== undefined)
  if (touched.some(({ reason, money }) => isEmpty(reason) !== isEmpty(money))) return '差异原因和差异金额未一一对应或原因、金额为空，请检查修改'
  const sum = touched.reduce((total, { money }) => total + (isEmpty(money) ? 0 : readNumber(money)), 0)
  return Number.isNaN(sum) || cents(sum) !== cents(difference) ? '差异金额数值不对，请重新输入' : undefined
}
