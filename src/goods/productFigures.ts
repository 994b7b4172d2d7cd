import { shallowReactive } from 'vue'
import { root } from '@/app/state'
import { runQuery } from '@/services/query'
import { unitText } from './lines'

interface InUnits {
  maxUnitName?: string
  maxUnitCount?: number | string
  minUnitName?: string
  minUnitCount?: number | string
}

/** How a product goes at a store. */
export interface ProductFigures {
  todayStock?: number | string
  yesterdaySalesUnit?: InUnits
  lastWeekSalesUnit?: InUnits
  weekAvgUnit?: InUnits
}

const inUnits = ({ maxUnitCount = '', maxUnitName, minUnitCount = '', minUnitName }: InUnits = {}) =>
  `${maxUnitCount}${unitText(maxUnitName)}${minUnitCount}${unitText(minUnitName)}`

export const figureTexts = ({ todayStock, yesterdaySalesUnit, lastWeekSalesUnit, weekAvgUnit }: ProductFigures): [label: string, text: string][] => [
  ['今日库存：', todayStock == null || todayStock === '' ? '' : `${todayStock}提`],
  ['昨日销量：', inUnits(yesterdaySalesUnit)],
  ['上周同期：', inUnits(lastWeekSalesUnit)],
  ['周平均：', inUnits(weekAvgUnit)],
]

/** The figures of the product that the user works on, at one store. */
export function productFigures(acctId: string) {
  const shown = shallowReactive<{ of: ProductFigures }>({ of: {} })
  return {
    shown,
    async ask(prodId: string): Promise<void> {
      shown.of = {}
      // Nobody waits for it, and of several products the last one counts.
      const reply = await runQuery<ProductFigures | null>({
        path: '/mobile/directOrderItem/queryOrderProductData',
        params: { prodId, acctId, marketCenter: root.user.marketingCenterType },
        mask: false,
        refused: '操作失败',
        failed: '操作异常',
      })
      shown.of = reply?.result ?? shown.of
    },
  }
}
