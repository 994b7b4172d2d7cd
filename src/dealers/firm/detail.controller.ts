import { createStack, type PageStack } from '@/app/stack'
import { root } from '@/app/state'
import type { DetailTab } from '@/components/tabs/DetailTabs.vue'
import { filteredList, type Filtered } from '@/records/filtered'
import { fetchAccount } from '@/services/account'
import { openAccountMap } from '@/services/position'
import type { Dealer } from './dealer'
import type { DealerList } from './list.controller'
import type { DealerTab } from './tabs'
import type { DealerVariant } from './variants'

export interface DealerDetail extends Partial<Pick<DealerList, 'backToList'>> {
  security?: string
  variant: DealerVariant
  /** The list's own record, as it was read whole when the row was tapped. */
  dealer1Item: Dealer | undefined
  currentItemNavigator: PageStack
  ItemPageIsReadOnly: boolean
  PxaItemTabInfo: DetailTab[]
  /** What the tabs list, by their pages. */
  lists: Record<string, Filtered<object, object>>
  goToDetailPage(tab: DealerTab, record: object): void
  getLocation(): void
}

/** A dealer or a KA customer, to be looked at. */
export function dealerDetailController(screen: DealerDetail, variant: DealerVariant): void {
  const { folder, item, server, isOwn, tabs } = variant
  const stack = createStack()
  const lists = Object.fromEntries(
    tabs.map(({ page, path, params }) => [
      page,
      filteredList<object, object>({ path, defaults: () => ({}), params: () => params(screen.dealer1Item!.id), waits: true }),
    ]),
  )

  async function showOwn() {
    const account = await fetchAccount(server, root.user.acctId!)
    if (account) screen.dealer1Item = account
  }

  Object.assign(screen, {
    variant,
    currentItemNavigator: stack,
    ItemPageIsReadOnly: screen.security !== 'my',
    lists,
    PxaItemTabInfo: [
      { name: '基本信息', iconValue: 'home', url: item.replace('.main', ''), ...(isOwn && { initFunction: showOwn }) },
      ...tabs.map(({ name, iconValue, page }) => ({
        name, iconValue, url: `${folder}/${page}`, initFunction: () => screen.dealer1Item && lists[page]!.find(),
      })),
    ],
    goToDetailPage: ({ item: page }, record) => page && folder !== 'html/kaDealer' && stack.pushPage(`${folder}/${page}`, { record }),
    getLocation: () => screen.dealer1Item && openAccountMap(screen.dealer1Item, stack),
  } satisfies Partial<DealerDetail>)
}
