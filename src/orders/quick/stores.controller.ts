import { getNowDateShortn } from '@/app/helpers'
import { createStack, type PageStack } from '@/app/stack'
import { runQuery } from '@/services/query'
import type { KaStore } from '../direct/rules'
import { storeListController, type StoreList } from '../direct/stores.controller'

/** The stores that one goes through entering their orders for a day; the order of the store tapped lies on its stack. */
export interface QuickStores extends StoreList {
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
  storeListController(screen, stack, '快速录单', '/qz/kaAccounts/queryDirectAll', 'html/quickRecord/quick.record.order.new')
  screen.dotPageInfo.totalFlag = true
  screen.back = async ({ id }) => {
    stack.popPage()
    const reply = await runQuery<KaStore | null>({ path: '/qz/kaAccounts/queryById', params: { id }, failed: '系统错误!' })
    const row = screen.dotPageInfo.list.find((one) => one.id === id)
    if (row) Object.assign(row, reply?.result)
  }
  screen.initData()
}
