import { createStack, type PageStack } from '@/app/stack'
import { pageInfo, type PageInfo } from '@/services/page'
import { BasicListController, type ListScreen } from '@/shell/basic'
import type { Account } from './account'

export interface DotList extends ListScreen {
  dotPageInfo: PageInfo<Account>
  dotItem: Account | undefined
  dotNavigator: PageStack
}

export function dotController(screen: DotList): void {
  screen.dotNavigator = createStack()
  screen.dotPageInfo = pageInfo('/qz/accounts/queryAllAcctPage', { acctType: 'Store' })
  BasicListController(screen, {
    currentDataVar: 'dotPageInfo',
    currentItemDataVar: 'dotItem',
    currentsearchModel: 'dotList',
    ItemPagePath: 'html/dot/dot.item.html',
  })
  screen.initData()
}
