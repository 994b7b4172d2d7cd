import { showAlert } from '@/app/alert'
import { readNumber } from '@/app/helpers'
import { root, type PageData } from '@/app/state'
import { cents } from '@/goods/amounts'
import { gotoMenu } from '@/navigation/menus'
import { photosArrived } from '@/photos/unsent'
import { runAction } from '@/services/action'
import { pageInfo, queryWholeList, type PageInfo } from '@/services/page'
import { choose } from './choose'
import { LINES, type CostLine, type CostStatement } from './cost'
import type { CostStatements } from './cost.controller'
import { awaitsDealer } from './statements'

export interface CostError extends PageData<CostStatement>, Pick<CostStatements, 'isFresh' | 'currentNextNavigator'> {
  ItemPageIsReadOnly: boolean
  costSummaryItemList: PageInfo<CostLine>
  /** The lines are there: without them the rejection would say nothing of them. */
  isComplete: boolean
  load(): void
  gerIsWrongStatus(index: number): void
  checkOnlyDecimal(record: Difference): void
  savaStatusConfirmed(): Promise<void>
}

type Difference = Pick<CostLine, 'differenceAmount'>

const isWrong = ({ iswrong }: CostLine) => iswrong === 'Rejected'

/** Tells the firm what is wrong with a statement: as a whole, or line by line. */
export function costConfirmationErrorController(screen: CostError): void {
  const { pageData: statement, isFresh } = screen
  screen.ItemPageIsReadOnly = !awaitsDealer(statement)
  statement.differenceAmount = cents(statement.differenceAmount)
  screen.costSummaryItemList = pageInfo(LINES, { headId: statement.id, pageSize: 1000 })
  screen.isComplete = isFresh
  const lines = () => screen.costSummaryItemList.list

  screen.load = () => {
    const show = (now: PageInfo<CostLine>) => (screen.costSummaryItemList = now)
    queryWholeList(screen.costSummaryItemList, show, ({ list }) => {
      for (const line of list) Object.assign(line, { iswrong: line.iswrong || 'Confirmed', differenceAmount: cents(line.differenceAmount) })
      screen.isComplete = true
    })
  }

  screen.gerIsWrongStatus = (index) => {
    const line = lines()[index]!
    const verdicts = (root.lov.QZ_BILL_YESNO ?? []).filter(({ val }) => val === 'Rejected' || val === 'Confirmed')
    choose(verdicts, line.iswrong || 'Confirmed', (iswrong) => {
      Object.assign(line, { iswrong, ...(iswrong !== 'Rejected' && { differenceAmount: 0, differenceReason: '' }) })
    })
  }
  screen.checkOnlyDecimal = (record) => {
    const typed = String(record.differenceAmount ?? '').trim()
    const amount = typed ? readNumber(typed) : 0
    if (Number.isNaN(amount)) showAlert('数字输入错误')
    record.differenceAmount = cents(amount)
  }

  /** What is still to be filled in. */
  function missing(): string | undefined {
    if (!isFresh) {
      lines().forEach(screen.checkOnlyDecimal)
      if (lines().some((line) => isWrong(line) && !line.differenceAmount)) return '请填写差异金额'
      if (lines().some(isWrong)) return undefined
    }
    screen.checkOnlyDecimal(statement)
    return statement.differenceAmount ? undefined : '请填写其他差异金额'
  }
  screen.savaStatusConfirmed = async () => {
    const wrong = missing()
    if (wrong) return showAlert(wrong)
    if (!photosArrived(statement.id)) return
    const body = { ...statement, status: 'Rejected', ...(!isFresh && { costSummaryItemList: lines() }) }
    const saved = await runAction({ path: '/dmsapp/costSummary/Confirmed', body, done: '提交成功', refused: '提交失败：', failed: '系统错误!' })
    if (saved) gotoMenu('costReconciliation')
  }
  if (!isFresh) screen.load()
}
