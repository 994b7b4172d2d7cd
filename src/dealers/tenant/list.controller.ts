import { createStack, type PageStack } from '@/app/stack'
import { BasicListController, type ListScreen } from '@/lists/basic'
import { pageInfo, queryPageInfo, type PageInfo } from '@/services/page'
import { runQuery } from '@/services/query'
import type { Envelope } from '@/services/http'
import { freshDeposit, type Deposit, type TenantDealer } from './dealer'

/** The dealers of the tenant edition. The pages of a dealer, which lie on its stack, work on the row itself. */
export interface TenantDealers extends ListScreen {
  dealerPageInfo: PageInfo<TenantDealer>
  dealerItem: TenantDealer
  dealerCashDepositItem: Deposit
  dealerNavigator: PageStack
}

export function tenantDealersController(screen: TenantDealers): void {
  const stack = createStack()
  Object.assign(screen, {
    dealerNavigator: stack,
    security: 'my',
    dealerPageInfo: pageInfo<TenantDealer>('/mobile/account/queryDealerList', { security: 'my', pageSize: 20 }),
  } satisfies Partial<TenantDealers>)
  BasicListController(screen, {
    currentDataVar: 'dealerPageInfo',
    currentItemDataVar: 'dealerItem',
    currentsearchModel: 'dealerList',
    ItemPagePath: 'html/dealer/dealer.item.main',
  })

  const { gotoItemPage: show, newItemPage: showNew } = screen
  let deposits = pageInfo<Deposit>('/mobile/dealerAccount/queryByExamplePage')
  let latest: object | undefined
  screen.gotoItemPage = (_stack, row) => {
    const dealer = row as TenantDealer
    const mine = (latest = {})
    deposits.params = { accntId: dealer.id, type: 'Deposit Account' }
    deposits = queryPageInfo(deposits, async ({ list: [deposit] }) => {
      const count = await runQuery<unknown, Envelope & { total?: number }>({
        path: '/mobile/account/querySubAccntCount', params: { acctParentId: dealer.id, acctStatus: 'Application' }, mask: false,
      })
      // A second tap has opened it, or another one.
      if (mine !== latest) return
      if (count?.total !== undefined) dealer.subNum = count.total
      screen.dealerCashDepositItem = deposit ?? { payableAmount: 0, paidAmount: 0, unpaidAmount: 0, ...freshDeposit() }
      show(stack, dealer)
    })
  }
  screen.newItemPage = () => {
    latest = undefined
    screen.dealerCashDepositItem = freshDeposit()
    showNew(stack)
  }
  screen.initData()
}
