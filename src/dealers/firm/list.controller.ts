import { createStack } from '@/app/stack'
import { accountListController, type AccountListScreen } from '@/records/accounts'
import { pageInfo, type PageInfo } from '@/services/page'
import type { Dealer } from './dealer'
import type { DealerVariant } from './variants'

export interface DealerList extends AccountListScreen {
  dealer1PageInfo: PageInfo<Dealer>
  /** The record opened last. */
  dealer1Item: Dealer | undefined
}

export function dealerListController(screen: DealerList, { title, acctType, server, item }: DealerVariant): void {
  Object.assign(screen, {
    currentNavigator: createStack(),
    currentType: acctType,
    currentvalue: title,
    security: 'my',
    dealer1PageInfo: pageInfo<Dealer>(`${server}/queryAllAcctPage`, { acctType }),
  } satisfies Partial<DealerList>)
  accountListController(screen, server, {
    currentDataVar: 'dealer1PageInfo',
    currentItemDataVar: 'dealer1Item',
    currentsearchModel: 'dealer1List',
    ItemPagePath: item,
  })
  screen.initData()
}
