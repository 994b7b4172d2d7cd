import type { Statement } from './statements'

/** What the firm pays a dealer for the activities of a month. */
export interface CostStatement extends Statement {
  costConfirmCode?: string
  /** A code of `QZ_EXPENSE_SUBJ`, for fresh goods alone. */
  costSubject?: string
  payAmount?: number | string
  confirmDate?: string
  /** What the dealer misses beside the differences of single lines, and why. */
  differenceAmount?: number | string
  otherReason?: string
  /** Ticked in the list. */
  checkStatus?: boolean
}

/** What was spent on one item of an activity. */
export interface CostLine {
  id?: string
  activityName?: string
  brand?: string
  prodName?: string
  subjectName?: string
  cashWay?: string
  briefOrigionAmount?: number | string
  remarks?: string
  /** The dealer's verdict, a code of `QZ_BILL_YESNO`. */
  iswrong?: string
  differenceAmount?: number | string
  differenceReason?: string
}

export const LINES = '/dmsapp/costSummaryItem/queryItemGroupByCodePage'

/** Why the dealer can't say yes or no to these. */
export function wrongToDecide([row, ...more]: CostStatement[]): string | undefined {
  if (!row) return '请先选择费用确认书'
  if (more.length) return '只能选择一条费用确认书'
  return row.status === 'To Confirm' ? undefined : '该费用确认书已被确认'
}

const AGREED = ['Confirmed', 'System Confirm']

/** Why the chosen ones can't be signed together: the first fault in their order. */
export function wrongToSign(rows: CostStatement[], isFresh: boolean): string | undefined {
  if (!rows.length) return '请先选择费用确认书'
  for (const { status = '', signStatus, accountMonth } of rows) {
    if (isFresh && status === 'Rejected') return '不能签署确认有误的费用确认书'
    if (!AGREED.includes(status) && status !== 'Rejected') return '请先确认费用确认书'
    if (signStatus !== 'New') return '该费用确认书已被签署'
    if (accountMonth !== rows[0]!.accountMonth) return '请选择相同月份的费用确认书'
  }
  return undefined
}
