import { getNowDateShortn } from '@/app/helpers'
import { createStack, type PageStack } from '@/app/stack'
import { BasicListController, type ListScreen } from '@/lists/basic'
import { fetchAccount } from '@/services/account'
import { pageInfo, type PageInfo } from '@/services/page'
import { hasLogisticsLine, type KaStore } from '../direct/rules'

/** The stores that one goes through entering their orders for a day; the order of the store tapped lies on its stack. */
export interface QuickStores extends ListScreen {
  dotPageInfo: PageInfo<KaStore>
  selectOrderDot: KaStore | undefined
  quickRecordNavigator: PageStack
  /** The days that can be chosen, and the one that is. */
  shipDates: string[]
  recordDate: string
  /** Takes the order away; that of a store which has now been served shows in its row. */
  back(store: KaStore): Promise<void>
}

export function quickRecordStoreListController(screen: QuickStores): void {
  const stack = (screen.quickRecordNavigator = createStack())
  screen.shipDates = [1, 2, 3].map(getNowDateShortn)
  screen.recordDate = screen.shipDates[0]!
  screen.dotPageInfo = pageInfo('/qz/kaAccounts/queryDirectAll', { acctType: 'KAStore', acctStatus: 'N' })
  screen.dotPageInfo.totalFlag = true
  BasicListController(screen, {
    currentDataVar: 'dotPageInfo',
    currentItemDataVar: 'selectOrderDot',
    currentsearchModel: 'dotPickController',
    ItemPagePath: 'html/quickRecord/quick.record.order.new',
    views: [{ value: '快速录单', security: 'my', orderNum: '1' }],
  })
  const open = screen.gotoItemPage
  screen.gotoItemPage = async (_stack, store) => {
    if (await hasLogisticsLine(store as KaStore)) open(stack, store)
  }
  screen.back = async ({ id }) => {
    stack.popPage()
    const store = await fetchAccount('/qz/kaAccounts', id)
    const row = store && screen.dotPageInfo.list.find((one) => one.id === id)
    if (row) Object.assign(row, store)
  }
  screen.initData()
}
