/*
 * Sets up a list screen for one type of account, fed either by the server page by page or by what
 * the phone has stored. The entry point gives the screen a page stack, type and title, and the
 * branch chosen then adds the page info and the list controller. Loading comes last, because it
 * needs what the branch has put on the screen. Both branches keep that same stack, so pages opened
 * from the list are pushed on it and popped from it.
 */
import { createStack, type PageStack } from '@/app/stack'
import { root } from '@/app/state'
import { BasicListController } from '@/lists/basic'
import { filterByArea, type AreaFilter } from '@/pickers/areaFilter'
import { nearbyQuery } from '@/pickers/nearbyQuery'
import { accountListController, type AccountListScreen } from '@/records/accounts'
import type { Account, AccountFamily } from '@/services/account'
import { pageInfo, type PageInfo } from '@/services/page'
import type { AccountList } from './lists'

/** A list of outlets or KA stores. */
export interface DotList extends AccountListScreen, AreaFilter {
  dotPageInfo: PageInfo<Account>
  /** The record opened last. */
  dotItem: Account | undefined
}

export function dotController(screen: DotList, list: AccountList): void {
  screen.currentNavigator = createStack()
  screen.currentType = list.acctType
  screen.currentvalue = list.title
  if (list.server) serverList(screen, list, list.server)
  else storedList(screen, list)
  screen.initData()
}

function serverList(screen: DotList, list: AccountList, server: AccountFamily): void {
  const stack = screen.currentNavigator
  screen.security = 'my'
  // For a list that isn't ofDealer the spread adds nothing, so the query has no acctParentId key
  // at all.
  screen.dotPageInfo = pageInfo(`${server}/queryAllAcctPage`, {
    acctType: list.acctType,
    ...(list.ofDealer && { acctParentId: root.user.acctId }),
  })
  accountListController(screen, server, {
    currentDataVar: 'dotPageInfo',
    currentItemDataVar: 'dotItem',
    currentsearchModel: 'dotList',
    ItemPagePath: list.item,
  })
  screen.newItemPage = () => (list.creates === 'nearby' ? openNearby(stack) : stack.pushPage('html/dot/dot.item.new'))
  if (!list.byArea) return
  // The area is laid over the present params: acctType stays, and a second choice replaces the
  // keys of the first.
  filterByArea(screen, (area) => {
    const now = screen.dotPageInfo
    now.params = { ...now.params, ...area }
    screen.initData()
  })
}

/** New outlets are looked for around the phone. */
async function openNearby(stack: PageStack): Promise<void> {
  const query = await nearbyQuery('my', root.user.appId === 'qz' ? 'Store' : 'KAStore')
  if (!query) return
  // Set before the page is pushed, so that the query is there when the map opens.
  root.queryDotParams = query
  stack.pushPage('html/dot/dot.baidu.map')
}

/** The accounts that the phone keeps for work without a network: all at once, to be looked at only. */
function storedList(screen: DotList, list: AccountList): void {
  const stack = screen.currentNavigator
  screen.dotPageInfo = pageInfo('')
  BasicListController(screen, {
    title: list.title,
    currentDataVar: 'dotPageInfo',
    currentItemDataVar: 'dotItem',
    currentsearchModel: '',
    ItemPagePath: list.item,
    stored: async () => (await import('@/offline/queries')).queryAccntData(list),
  })
  screen.backToList = () => {
    stack.popPage()
    // Outlets may have come from the server meanwhile.
    if (list.acctType === 'Store') screen.initData()
  }
}
