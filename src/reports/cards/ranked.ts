import type { Chart } from '@/charts/charts'
import { rankedAmounts, type Opportunity } from './bars'

/** What a product brought: last month or this one. */
export interface Sales {
  type: 'L' | 'T'
  product: string
  salesamount: number | string
}

/** What the list of these reports has loaded; undefined until it is there. */
export interface RankedReports {
  productSalesDataL: Sales[] | undefined
  productSalesDataT: Sales[] | undefined
  optyTop10Data: Opportunity[] | undefined
  hasFailed: boolean
  load(): void
}

interface RankedReport {
  title: string
  chart(loaded: RankedReports): Chart | undefined
}

const sales = (title: string, field: 'productSalesDataL' | 'productSalesDataT'): RankedReport =>
  ({ title, chart: ({ [field]: rows }) => rows && rankedAmounts(rows, 'product', 'salesamount') })

export const RANKED = {
  lastMonth: sales('上月产品销售情况', 'productSalesDataL'),
  thisMonth: sales('本月产品销售情况', 'productSalesDataT'),
  opportunities: { title: '商机Top 10', chart: ({ optyTop10Data: rows }) => rows && rankedAmounts(rows.slice(0, 10), 'optyName', 'amount') },
} satisfies Record<string, RankedReport>
