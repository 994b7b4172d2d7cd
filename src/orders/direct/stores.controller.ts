import { createStack, type PageStack } from '@/app/stack'
import { BasicListController, type ListScreen } from '@/lists/basic'
import { pageInfo, type PageInfo } from '@/services/page'
import { hasLogisticsLine, type KaStore } from './rules'

/** The KA stores that the user can take an order for; its form lies on its stack. */
export interface DirectStores extends ListScreen {
  dotPageInfo: PageInfo<KaStore>
  selectOrderDot: KaStore | undefined
  directStoreListNavigator: PageStack
  /** Where the way to the order began: back from its form leads there. */
  currentNavigator: PageStack
}

/** `below` is the stack that the list itself lies on; none where it was opened from the menu. */
export function directStoreListController(screen: DirectStores, below?: PageStack): void {
  const stack = (screen.directStoreListNavigator = createStack())
  screen.currentNavigator = below ?? stack
  screen.dotPageInfo = pageInfo('/qz/kaAccounts/queryDirectByExamplePage', { acctType: 'KAStore', acctStatus: 'N' })
  BasicListController(screen, {
    currentDataVar: 'dotPageInfo', currentItemDataVar: 'selectOrderDot', currentsearchModel: 'dotPickController',
    ItemPagePath: 'html/directOrder/direct.order.new',
    views: [{ value: '网点列表', security: 'my', orderNum: '1' }],
  })
  const open = screen.gotoItemPage
  screen.gotoItemPage = async (_stack, store) => {
    if (await hasLogisticsLine(store as KaStore)) open(stack, store)
  }
  screen.initData()
}
