import { watch } from 'vue'
import { on } from '@/app/events'
import { isEmpty } from '@/app/helpers'
import type { Count } from '@/goods/counts'
import { pageInfo, queryNextPageInfo, queryInto, type PageInfo } from '@/services/page'
import type { DotList } from '../dot.controller'

/** What a count has changed, in big and small units. */
export interface StockTrade {
  changeDate?: string
  prodName?: string
  collectPostnName?: string
  maxUnit?: string
  minUnit?: string
  bigUnitBeforeCount?: Count
  bigUnitTransactionNum?: Count
  minUnitBeforeCount?: Count
  minUnitTransactionNum?: Count
}

export interface StockHistory extends Pick<DotList, 'dotItem' | 'security'> {
  stockHistoryPageInfo: PageInfo<StockTrade>
  period: { startDate: string; endDate: string }
  load(params?: object): void
  searchMore(): void
}

export const STOCK_HISTORY = 'stockHistory'

export function stockHistoryController(screen: StockHistory): void {
  const period = { startDate: '', endDate: '' }
  Object.assign(screen, {
    period,
    stockHistoryPageInfo: pageInfo('/qz/stockTrade/queryByExamplePage', { acctId: screen.dotItem?.id, ...period }),
    load(params = {}) {
      const { stockHistoryPageInfo: now } = screen
      queryInto(screen, 'stockHistoryPageInfo', { ...now, params: { ...now.params, ...params } })
    },
    searchMore: () => void (screen.stockHistoryPageInfo = queryNextPageInfo(screen.stockHistoryPageInfo)),
  } satisfies Partial<StockHistory>)
  on('runsearch', ({ model, searchText }) => {
    if (model === STOCK_HISTORY) screen.load({ searchText, security: screen.security })
  })
  // Half a period says nothing yet.
  watch(() => ({ ...screen.period }), (dates) => Object.values(dates).some(isEmpty) || screen.load(dates))
  screen.load()
}
