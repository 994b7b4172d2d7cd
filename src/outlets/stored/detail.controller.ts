import { createStack } from '@/app/stack'
import { pageInfo, queryStored } from '@/services/page'
import type { AccountDetail } from '../details/detail.controller'
import type { ListTab } from '../details/tabs'
import { storedAccounts, type StoredName, type StoredTab } from './accounts'

interface Row {
  prodCode?: string
  prodId?: string
}

/** One row for each product: the first stands for the others. */
function oneEach(rows: Row[], key: 'prodCode' | 'prodId'): Row[] {
  const seen = new Set<unknown>()
  return rows.filter((row) => !seen.has(row[key]) && seen.add(row[key]))
}

/** An account on this phone, tab by tab. It looks like one that the server shows, and offers nothing to change. */
export function storedDetailController(screen: AccountDetail, name: StoredName): void {
  const account = screen.dotItem
  const { folder, form, tabs } = storedAccounts[name]
  const stack = createStack()
  /** All rows of each tab, by the page that shows those of one product. */
  const all = new Map<string | undefined, Row[]>()

  function queryTab(given: ListTab) {
    const { list, query, product, item } = given as StoredTab
    screen[list] = pageInfo('')
    void queryStored(screen[list], async () => {
      const rows = (await (await import('@/offline/queries'))[query]({ acctId: account.id })) as Row[]
      all.set(item, rows)
      return product ? oneEach(rows, product) : rows
    })
  }

  Object.assign(screen, {
    variant: { tabs },
    currentItemNavigator: stack,
    ItemPageIsReadOnly: true,
    PxaItemTabInfo: [
      { name: '基本信息', iconValue: 'home', url: form },
      ...tabs.map((tab) => ({ name: tab.name, iconValue: tab.iconValue, url: `${folder}/${tab.page}`, initFunction: () => queryTab(tab) })),
    ],
    ...Object.fromEntries(tabs.map(({ list }) => [list, pageInfo('')])),
    queryTab,
    searchMore: () => undefined,
    goItemPage(page: string, record: Row) {
      const rows = all.get(page)?.filter(({ prodCode }) => prodCode === record.prodCode) ?? []
      stack.pushPath(page, { accntItem: { acctId: account.id }, record: { dotNo: account.acctCode, ...record }, rows })
    },
  } satisfies Partial<Record<keyof AccountDetail, unknown>>)
}
