import { on } from '@/app/events'
import { createStack, type PageStack } from '@/app/stack'
import { BasicListController, type ListScreen } from '@/lists/basic'
import { pick } from '@/pickers/protocol'
import { pageInfo, type PageInfo } from '@/services/page'
import { runQuery } from '@/services/query'
import type { Receipt, Receivable, SoldOrder } from './records'

declare module '@/app/events' {
  interface AppEvents {
    /** A receipt was saved: what outlets owe has changed. */
    initFundManageFlag: true
  }
}

/** The dealer whose outlets are listed, and what they come to together. */
interface Head extends Partial<Pick<Receivable, 'receivabelAmount' | 'receivedAmount' | 'oweAmount'>> {
  acctId: string
  acctCode: string
  acctName: string
}

export interface Receivables extends ListScreen {
  fundManageInfo: PageInfo<Receivable>
  fundManageHeadInfo: Head
  fundManageNavigator: PageStack
  /** What the pages over the list are about: an outlet, one of its orders, one of its receipts. */
  fundManageItem: Receivable
  customerReconciliationItemPageInfo: SoldOrder
  registrationReceipts: Receipt
  chooseDealer(): Promise<void>
  openEntry(outlet: Receivable): void
  openOrder(order: SoldOrder): void
  openVoucher(receipt: Receipt): void
}

/** What the dealer's outlets owe him. */
export function fundManageController(screen: Receivables): void {
  const stack = (screen.fundManageNavigator = createStack())
  screen.fundManageHeadInfo = { acctId: '', acctCode: '', acctName: '', receivabelAmount: 0, receivedAmount: 0, oweAmount: 0 }
  // The scope where no menu item gives one.
  screen.security = 'team'
  screen.fundManageInfo = pageInfo('/qz/Receivable/queryByExamplePage', { parentAcctId: '', acctType: 'dot' })
  BasicListController(screen, {
    currentDataVar: 'fundManageInfo', currentItemDataVar: 'fundManageItem', currentsearchModel: 'fundManage',
    ItemPagePath: 'html/fundManage/customer.reconciliation',
  })

  /** Sums over all that the list could show, not over its first page. */
  async function loadSums() {
    // Those before may be another dealer's.
    Object.assign(screen.fundManageHeadInfo, { receivabelAmount: undefined, receivedAmount: undefined, oweAmount: undefined })
    const { parentAcctId, acctType, security: securityModel, searchText } = screen.fundManageInfo.params
    const reply = await runQuery<Head>({
      path: '/qz/Receivable/countAmountOfStore', params: { parentAcctId, acctType, securityModel, searchText },
      refused: '获取头部数据失败:', failed: '系统错误！',
    })
    if (!reply) return
    const { receivabelAmount, receivedAmount, oweAmount } = reply.result
    Object.assign(screen.fundManageHeadInfo, { receivabelAmount, receivedAmount, oweAmount })
  }
  // Everything that loads the list comes by one of these.
  const { searchFor, reload } = screen
  screen.searchFor = (text) => {
    searchFor(text)
    void loadSums()
  }
  screen.reload = () => {
    reload()
    void loadSums()
  }
  on('initFundManageFlag', () => screen.initData())

  screen.chooseDealer = async () => {
    const { acctId: currentSelectDealer } = screen.fundManageHeadInfo
    const dealer = await pick('dealer.pick', stack, { pickDealerListName: '经销商', currentSelectDealer }, { acctType: 'Dealer' })
    if (!dealer) return
    const { acctId, acctCode, acctName } = dealer
    Object.assign(screen.fundManageHeadInfo, { acctId, acctCode, acctName })
    screen.fundManageInfo.params.parentAcctId = acctId
    screen.initData()
  }
  screen.openEntry = (outlet) => {
    screen.fundManageItem = outlet
    stack.pushPage('html/fundManage/registration.receipts')
  }
  screen.openOrder = (order) => {
    screen.customerReconciliationItemPageInfo = order
    stack.pushPage('html/fundManage/customer.reconciliation.item')
  }
  screen.openVoucher = (receipt) => {
    screen.registrationReceipts = receipt
    stack.pushPage('html/fundManage/receipt.voucher')
  }
  screen.initData()
}
