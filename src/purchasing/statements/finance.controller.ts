import { agreed, showAlert } from '@/app/alert'
import { createStack, type PageStack } from '@/app/stack'
import { runAction } from '@/services/action'
import { pageInfo, type PageInfo } from '@/services/page'
import { minus, type FinanceStatement } from './finance'
import { ASKED, awaitsDealer, signingAddress, StatementsController, type Signing, type Statements } from './statements'

export interface FinanceStatements extends Statements {
  financePageInfo: PageInfo<FinanceStatement>
  /** The statement on show. */
  financeItem: FinanceStatement
  financeNavigator: PageStack
  changeCheckStatus(row: FinanceStatement): void
  /** These work on the ticked statement. */
  savaStatusRejected(): void
  savaSignStatusConfirmed(): Promise<void>
  /** Without a statement, on the ticked one. */
  savaStatusConfirmed(statement?: FinanceStatement): Promise<void>
}

const CORRECT = '已确认该月对账函核对无误'

export function financeController(screen: FinanceStatements): void {
  const stack = (screen.financeNavigator = createStack())
  screen.currentvalue = ''
  screen.financePageInfo = pageInfo('/dms/accountStatement/queryByExamplePage', { status: '', accountMonth: '' })
  StatementsController(screen, {
    currentDataVar: 'financePageInfo', currentItemDataVar: 'financeItem', currentsearchModel: 'financeList',
    ItemPagePath: 'html/DMS/financeReconciliation/finance.item', lovType: 'QZ_ACCOUNT_A_STATUS',
  })

  /** The ticked statement, unless something stands against what is to be done with it. */
  function chosen(problem: (statement: FinanceStatement) => string | false | undefined): FinanceStatement | undefined {
    const statement = screen.financePageInfo.list.find(({ selectedFlag }) => selectedFlag)
    const wrong = statement ? problem(statement) : '请先选择财务对账函！'
    if (!wrong) return statement
    showAlert(wrong)
    return undefined
  }
  const toDecide = () => chosen((statement) => !awaitsDealer(statement) && '该财务对账函已被确认！')

  screen.changeCheckStatus = (row) => {
    for (const other of screen.financePageInfo.list) other.selectedFlag = other === row
  }
  screen.savaStatusRejected = () => {
    const statement = toDecide()
    if (!statement) return
    screen.financeItem = statement
    screen.currentNextNavigator = stack
    stack.pushPage('html/DMS/financeReconciliation/finance.error')
  }
  screen.savaStatusConfirmed = async (given) => {
    const statement = given ?? toDecide()
    if (!statement || !(await agreed(CORRECT, '操作警告', ['放弃', '继续操作']))) return
    const saved = await runAction({ path: '/dms/accountStatement/Confirmed', body: { ...statement, status: 'Confirmed' }, done: CORRECT, ...ASKED })
    if (!saved) return
    // It may still be on show.
    statement.status = 'Confirmed'
    screen.refresh()
  }
  screen.savaSignStatusConfirmed = async () => {
    const statement = chosen((row) => (awaitsDealer(row) ? '该财务对账函还未确认！' : row.signStatus === 'Confirmed' && '该财务对账函已被签署！'))
    if (!statement) return
    const body = { ...statement, shouleLoad: minus(statement.loanDenomination, statement.differenceAmount) }
    const reply = await runAction<Signing | null>({ path: '/dms/accountStatement/sign', body, ...ASKED })
    if (!reply) return
    screen.refresh()
    const address = signingAddress(reply.result)
    if (!address) return
    screen.currentNextNavigator = stack
    stack.pushPage('html/DMS/financeReconciliation/finance.item.sign', address)
  }
}
