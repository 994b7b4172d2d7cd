import { getMaxValueForReport } from '@/app/helpers'
import { root } from '@/app/state'
import { line, ring, type Chart } from '@/charts/charts'
import { aPieChartColor } from '@/charts/colours'
import type { Envelope } from '@/services/http'
import { get } from '@/services/reportCache'
import { rankedAmounts, type Opportunity } from './bars'

/** A chart on the home screen. */
export interface Card {
  title: string
  note?: string
  ask(): Promise<Envelope> | undefined
  chart(result: unknown): Chart
}

/** The scale of amounts in units of 10,000 ends at a round number above the highest. */
const endOf = (values: readonly number[]) => getMaxValueForReport(Math.max(1, ...values.filter((value) => !Number.isNaN(value))), 5)

export const optyTop5: Card = {
  title: '我的商机Top 5',
  ask: () => get('myTop5', 'my'),
  chart(result) {
    const rows = ((result as Opportunity[] | undefined) ?? []).slice(0, 5)
    return rankedAmounts(rows, 'optyName', 'amount', endOf(rows.map(({ amount }) => Number(amount) / 10_000)))
  },
}

export const accntType: Card = {
  title: '客户分类统计',
  ask: () => get('accntType', root.reportSecurity),
  chart(result) {
    const rows = (result as { accntType: string; num: number | string }[] | undefined) ?? []
    if (!rows.length) return ring('客户分类统计', [{ name: '全部客户', value: 1 }], { full: 'share', colours: ['#9d4a4a'] })
    return ring('客户分类统计', rows.map((row) => ({ name: row.accntType, value: Number(row.num) })), { full: 'value', colours: aPieChartColor })
  },
}

/** A sample of what the card is to show once visits are counted for it. */
export const visitRate: Card = {
  title: '今日拜访达成',
  ask: () => Promise.resolve({ success: true, result: undefined }),
  chart: () => ring('今日拜访达成', [{ name: '已完成', value: 80 }, { name: '未完成', value: 20 }], {
    centre: '80%', colours: ['#fbc701', '#e0e0e0'], legend: ({ name }) => name,
  }),
}

const DAYS = ['一', '二', '三', '四', '五', '六', '日']

/** What was sold from Monday to Sunday. */
const week = (title: string, name: 'salesAmountL' | 'salesAmount', type: 'L' | 'T'): Card => ({
  title, note: '已成交订单 (单位：万)',
  ask: () => get(name),
  chart(result) {
    const rows = result as { type: string; dt: string; amount: number | string }[] | undefined
    if (!rows && type === 'T') return line('销售金额', [])
    const days = (rows ?? []).filter((row) => row.type === type).map(({ dt, amount }) => ({ dt, amount: Number((Number(amount) / 10_000).toFixed(2)) }))
    const points = DAYS.map((day) => ({ name: `周${day}`, value: days.filter(({ dt }) => dt === `星期${day}`).at(-1)?.amount ?? 0 }))
    return line('销售金额', points, { end: endOf(days.map(({ amount }) => amount)) })
  },
})
export const lastWeek = week('上周签约情况', 'salesAmountL', 'L')
export const thisWeek = week('本周签约情况', 'salesAmount', 'T')
