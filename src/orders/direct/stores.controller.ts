import type { PageFor } from '@/app/pages'
import { createStack, type PageStack } from '@/app/stack'
import { BasicListController, type ListScreen } from '@/lists/basic'
import { pageInfo, type PageInfo } from '@/services/page'
import { hasLogisticsLine, type KaStore } from './rules'

/** The KA stores that the user can take an order for. */
export interface StoreList extends ListScreen {
  dotPageInfo: PageInfo<KaStore>
  selectOrderDot: KaStore | undefined
}

/** A tap on a store begins its order on `stack`. */
export function storeListController(screen: StoreList, stack: PageStack, title: string, path: string, ItemPagePath: PageFor): void {
  screen.dotPageInfo = pageInfo(path, { acctType: 'KAStore', acctStatus: 'N' })
  BasicListController(screen, {
    currentDataVar: 'dotPageInfo', currentItemDataVar: 'selectOrderDot', currentsearchModel: 'dotPickController', ItemPagePath,
    views: [{ value: title, security: 'my', orderNum: '1' }],
  })
  const open = screen.gotoItemPage
  screen.gotoItemPage = async (_stack, store) => {
    if (await hasLogisticsLine(store as KaStore)) open(stack, store)
  }
}

/** The form of the order lies on the list's stack. */
export interface DirectStores extends StoreList {
  directStoreListNavigator: PageStack
  /** Where the way to the order began: back from its form leads there. */
  currentNavigator: PageStack
}

/** `below` is the stack that the list itself lies on; none where it was opened from the menu. */
export function directStoreListController(screen: DirectStores, below?: PageStack): void {
  const stack = (screen.directStoreListNavigator = createStack())
  screen.currentNavigator = below ?? stack
  storeListController(screen, stack, '网点列表', '/qz/kaAccounts/queryDirectByExamplePage', 'html/directOrder/direct.order.new')
  screen.initData()
}
