import { showAlert } from '@/app/alert'
import { root, type PageData } from '@/app/state'
import { gotoMenu } from '@/navigation/menus'
import { photosArrived } from '@/photos/unsent'
import { NONE } from '@/pickers/pick.controller'
import { runAction } from '@/services/action'
import { runQuery } from '@/services/query'
import { choose } from './choose'
import { minus, newReasons, wrongToReject, type Reason } from './finance'
import type { FinanceStatements } from './finance.controller'
import { awaitsDealer } from './statements'

export interface FinanceError extends PageData<{ pageFrom: 'reason' } | undefined>, Pick<FinanceStatements, 'financeItem' | 'currentNextNavigator'> {
  ItemPageIsReadOnly: boolean
  /** What the dealer agrees to owe, as he types it. */
  shouleLoad: string
  differenceAmount: number | string
  reasonList: Reason[]
  getReason(id: string): Promise<void>
  chooseReason(row: Reason): void
  Calculation(): void
  submittedConfirmed(): Promise<void>
}

/** Tells the firm what the dealer agrees to owe instead, and why. */
export function financeErrorController(screen: FinanceError): void {
  const { financeItem: statement, pageData } = screen
  Object.assign(screen, { shouleLoad: '', differenceAmount: '', reasonList: newReasons() })
  screen.ItemPageIsReadOnly = pageData?.pageFrom === 'reason' && !awaitsDealer(statement)

  screen.getReason = async (headId) => {
    const reply = await runQuery<Reason[]>({ path: '/dms/accountStatementReason/queryAll', params: { headId }, refused: '操作失败：', failed: '操作异常' })
    if (!reply) return
    screen.reasonList = reply.result ?? []
    screen.differenceAmount = statement.differenceAmount ?? ''
    screen.shouleLoad = String(minus(statement.loanDenomination, statement.differenceAmount))
  }
  screen.chooseReason = (row) => {
    // Whoever takes an amount back must be able to take its reason back too.
    const none = row.reason ? [{ val: '', name: NONE }] : []
    choose([...none, ...(root.lov.QZ_ACC_WRONG_REASON ?? [])], row.reason, (code) => (row.reason = code))
  }
  screen.Calculation = () => {
    const isNumber = screen.shouleLoad.trim() !== '' && !Number.isNaN(Number(screen.shouleLoad))
    screen.differenceAmount = isNumber ? minus(statement.loanDenomination, screen.shouleLoad) : ''
  }
  screen.submittedConfirmed = async () => {
    const { shouleLoad, differenceAmount } = screen
    const wrong = wrongToReject(shouleLoad, differenceAmount, screen.reasonList)
    if (wrong) return showAlert(wrong)
    if (!photosArrived(statement.id)) return
    const reasonList = screen.reasonList.map((row) => ({ ...row, headId: statement.id }))
    // A copy: refused, the statement still waits for the dealer.
    const body = { ...statement, status: 'Rejected', differenceAmount, shouleLoad, reasonList }
    const saved = await runAction({ path: '/dms/accountStatement/Confirmed', body, done: '操作成功', refused: '请求失败', failed: '请求异常' })
    if (saved) gotoMenu('financeReconciliation')
  }
  if (screen.ItemPageIsReadOnly) void screen.getReason(statement.id)
}
