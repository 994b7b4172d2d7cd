import { createStack, type PageStack } from '@/app/stack'
import { pageInfo, queryNextPageInfo, queryInto, queryPageInfo, queryRest, type PageInfo } from '@/services/page'
import type { FinanceLine, FinanceStatement } from './finance'
import type { FinanceStatements } from './finance.controller'

/** Of what a statement has a sum each. */
export type Sum = 'deliveryAmount' | 'receiptAmount' | 'discountAmount'

export interface FinanceDetail extends FinanceStatements {
  financeItemNavigator: PageStack
  financeItemInfo: PageInfo<FinanceLine>
  /** The sums whose lines are unfolded. */
  unfolded: Sum[]
  load(): void
  more(): void
  /** Loads what the lists lack to be whole. */
  loadRest(): void
  /** Unfolds or folds the lines of a sum. */
  toggle(sum: Sum): void
  goToFinanceError(): void
}

export function financeItemController(screen: FinanceDetail): void {
  const { financeItem: statement } = screen
  const params = { headId: statement.id }
  const stack = (screen.financeItemNavigator = createStack())
  const show = (lines: PageInfo<FinanceLine>) => (screen.financeItemInfo = lines)
  screen.unfolded = []

  screen.load = () => queryInto(screen, 'financeItemInfo', pageInfo('/dms/accountStatementItem/queryAccountWithAmount', params), () =>
    void (screen.unfolded.length && screen.loadRest()))
  screen.more = () => show(queryNextPageInfo(screen.financeItemInfo))
  screen.loadRest = () => queryRest(screen.financeItemInfo, show)
  screen.toggle = (sum) => {
    const { unfolded } = screen
    screen.unfolded = unfolded.includes(sum) ? unfolded.filter((one) => one !== sum) : [...unfolded, sum]
    // A list below its sum has to come to that sum.
    if (screen.unfolded.length) screen.loadRest()
  }
  screen.goToFinanceError = () => {
    screen.currentNextNavigator = stack
    stack.pushPage('html/DMS/financeReconciliation/finance.error', { pageFrom: 'reason' })
  }

  screen.load()
  // Asked for like a list, though the answer is a single record.
  queryPageInfo(pageInfo('/dms/accountStatementItem/queryAccountWithAmounts', params), ({ list }) => {
    const { deliveryAmount, discountAmount, receiptAmount } = list as unknown as Pick<FinanceStatement, Sum>
    Object.assign(statement, { deliveryAmount, discountAmount, receiptAmount })
  })
}
