import { on } from '@/app/events'
import { getNowDateShort } from '@/app/helpers'
import { createStack, type PageStack } from '@/app/stack'
import { onViewChosen, type BasicScreen } from '@/lists/basic'
import { pageInfo, queryNextPageInfo, queryPageInfo, type PageInfo } from '@/services/page'
import type { SellVolume, Storage, Transaction } from './records'
import { scopesOf, VIEWS, type StockView } from './views'

export interface Stock extends BasicScreen {
  seeInventoryNavigator: PageStack
  view: StockView
  storagePageInfo: PageInfo<Storage>
  transactionPageInfo: PageInfo<Transaction>
  sellVolumePageInfo: PageInfo<SellVolume>
  /** The rows that the pages over the lists are about. */
  seeInventoryDetail: Storage
  transDetailItem: Transaction
  salesVolumeItem: SellVolume
  /** Shows a view from its beginning, with the user's own records. */
  choose(view: StockView): void
  /** Loads the first page of a list, which a search may have narrowed. */
  load(view: StockView, searchText?: string, security?: string): void
  more(view: StockView): void
  openStorage(row: Storage): void
  openTransaction(row: Transaction): void
  openVolume(row?: SellVolume): void
}

const listOf = (view: StockView) => `${view}PageInfo` as const

export function seeInventoryController(screen: Stock): void {
  const stack = (screen.seeInventoryNavigator = createStack())
  for (const view of Object.keys(VIEWS) as StockView[]) {
    const { path, model } = VIEWS[view]
    Object.assign(screen, { [listOf(view)]: pageInfo(path) })
    onViewChosen(screen, () => model, () => screen.load(view))
    on('runsearch', ({ model: searched, searchText }) => void (searched === model && screen.view === view && screen.load(view, searchText)))
  }
  screen.load = (view, searchText = '', security = screen.security) => {
    const { path, scoped } = VIEWS[view]
    const params = { searchText, ...(scoped && { security }) }
    Object.assign(screen, { [listOf(view)]: queryPageInfo(pageInfo(path, params)) })
  }
  screen.more = (view) => void Object.assign(screen, { [listOf(view)]: queryNextPageInfo<unknown>(screen[listOf(view)]) })
  screen.choose = (view) => {
    const { title, scoped } = VIEWS[view]
    Object.assign(screen, { view, currentvalue: title, security: 'my', ...(scoped && { CURRENT_TOP_SHOW: scopesOf(view) }) })
    screen.load(view)
  }

  screen.openStorage = (row) => {
    screen.seeInventoryDetail = row
    stack.pushPage('html/stockSellStorage/seeInventoryDetail')
  }
  screen.openTransaction = (row) => {
    screen.transDetailItem = row
    stack.pushPage('html/stockSellStorage/transactionDetailItem')
  }
  screen.openVolume = (row = { dataOperationType: 'new', tradeDate: getNowDateShort(), status: 'New' }) => {
    screen.salesVolumeItem = row
    stack.pushPage('html/stockSellStorage/salesVolumeUpload')
  }
  screen.choose('storage')
}
