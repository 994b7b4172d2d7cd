import { agreed, showAlert } from '@/app/alert'
import { deepCopy } from '@/app/helpers'
import { createStack, type PageStack } from '@/app/stack'
import { root } from '@/app/state'
import { runAction } from '@/services/action'
import { pageInfo, type PageInfo } from '@/services/page'
import { wrongToDecide, wrongToSign, type CostStatement } from './cost'
import { ASKED, signingAddress, StatementsController, type Signing, type Statements } from './statements'

export interface CostStatements extends Statements {
  costConfirmationInfo: PageInfo<CostStatement>
  costConfirmationItem: CostStatement
  costConfirmationNavigator: PageStack
  /** Fresh goods are settled item by item: several statements a month, signed together. */
  isFresh: boolean
  changeSheckStatus(row: CostStatement): void
  /** Without a statement these two work on the ticked one. */
  savaStatusRejected(statement?: CostStatement): void
  savaStatusConfirmed(statement?: CostStatement): Promise<boolean>
  savaSignStatusConfirmed(): Promise<void>
}

const CORRECT = '已确认该月费用小结金额核对无误'

export function costConfirmationController(screen: CostStatements): void {
  const stack = (screen.costConfirmationNavigator = createStack())
  screen.isFresh = root.user.marketingCenter === 'FreshSalesCenter'
  screen.currentvalue = '费用确认书'
  screen.costConfirmationInfo = pageInfo('/dmsapp/costSummary/queryByExamplePage', { status: '', accountMonth: '' })
  StatementsController(screen, {
    currentDataVar: 'costConfirmationInfo', currentItemDataVar: 'costConfirmationItem', currentsearchModel: 'costConfirmationList',
    ItemPagePath: 'html/DMS/costReconciliation/cost.confirmation.item', lovType: 'QZ_OFFLINE_C_STATUS', searchKeepsDay: true,
  })
  const chosen = () => screen.costConfirmationInfo.list.filter(({ checkStatus }) => checkStatus)

  /** The statement to be decided on, unless something stands against it. */
  function toDecide(statement?: CostStatement): CostStatement | undefined {
    const rows = statement ? [statement] : chosen()
    const wrong = wrongToDecide(rows)
    if (!wrong) return rows[0]
    showAlert(wrong)
    return undefined
  }

  screen.changeSheckStatus = (row) => {
    if (!screen.isFresh) for (const other of chosen()) if (other !== row) other.checkStatus = false
    row.checkStatus = !row.checkStatus
  }
  screen.savaStatusRejected = (given) => {
    const statement = toDecide(given)
    if (!statement) return
    screen.currentNextNavigator = stack
    stack.pushPage('html/DMS/costReconciliation/cost.confirmation.error', deepCopy(statement))
  }
  screen.savaStatusConfirmed = async (given) => {
    const statement = toDecide(given)
    if (!statement || !(await agreed(CORRECT, '操作提示', ['取消确认', '继续确认']))) return false
    const saved = await runAction({ path: '/dmsapp/costSummary/Confirmed', body: { ...statement, status: 'Confirmed' }, done: CORRECT, ...ASKED })
    if (saved) screen.refresh()
    return Boolean(saved)
  }
  screen.savaSignStatusConfirmed = async () => {
    const rows = chosen()
    const wrong = wrongToSign(rows, screen.isFresh)
    if (wrong) return showAlert(wrong)
    const reply = await runAction<Signing | null>({
      path: `/dmsapp/costSummary/${screen.isFresh ? 'freshSign' : 'normalSign'}`, about: rows.map(({ id }) => id).join(),
      body: screen.isFresh ? rows : rows[0]!, done: '请求成功', ...ASKED,
    })
    if (!reply) return
    screen.refresh()
    const address = signingAddress(reply.result)
    if (!address) return
    screen.currentNextNavigator = stack
    stack.pushPage('html/DMS/costReconciliation/cost.sign', address)
  }
}
