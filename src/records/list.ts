import { on } from '@/app/events'
import type { PageFor } from '@/app/pages'
import { createStack } from '@/app/stack'
import type { PageData } from '@/app/state'
import type { Line } from '@/components/rowLines'
import { foundNothing, pageInfo, queryNextPageInfo, queryPageInfo, type PageInfo } from '@/services/page'
import type { AtAccount, CollectingOpener, OfRecord } from './collecting'

/** What was recorded at an account: the list of one kind, to which the user can add. `RecordListPage` shows it. */
export interface RecordListKind<R extends object> {
  title: string
  path: string
  /** Beside the account. */
  params?: object
  add: { text: string; page: PageFor<AtAccount> }
  /** The page of a row, where rows have one. */
  item?: PageFor<OfRecord>
  lines(row: R): Line[]
  /** The records can be changed in whatever data scope the account was opened. */
  isAlwaysOwn?: true
  /** The name under which the list is searched, where it can be. */
  searchModel?: string
}

export interface RecordList<R> extends CollectingOpener {
  records: PageInfo<R>
  reload(): void
  searchMore(): void
  addRecord(): void
  openRecord(record: R): void
}

export function recordListController<R extends object>(screen: RecordList<R> & PageData<AtAccount>, kind: RecordListKind<R>): void {
  const { accntItem } = screen.pageData
  const stack = createStack()
  const records = pageInfo<R>(kind.path, { ...kind.params, acctId: accntItem.acctId })
  const load = () => void (screen.records = queryPageInfo(screen.records))
  Object.assign(screen, {
    records,
    currentItemNavigator: stack,
    reload() {
      if (foundNothing(screen.records)) delete screen.records.params.searchText
      load()
    },
    searchMore: () => void (screen.records = queryNextPageInfo(screen.records)),
    addRecord: () => stack.pushPage(kind.add.page, { accntItem }),
    openRecord: (record) => kind.item && stack.pushPage(kind.item, { accntItem, record }),
    addBack() {
      // What was added may not hold the text.
      if (stack.pages.at(-1)?.path === kind.add.page) delete screen.records.params.searchText
      load()
      stack.popPage()
    },
    ...(kind.isAlwaysOwn && { security: 'my' }),
  } satisfies Partial<RecordList<R>>)
  on('runsearch', ({ model, searchText }) => {
    if (model !== kind.searchModel) return
    screen.records.params = { ...screen.records.params, searchText, security: screen.security }
    load()
  })
  load()
}
