import { expect, test } from 'vitest'
import { lastWeek, optyTop5, thisWeek } from './cards'
import { columnsOf } from './forecast'
import { corners, funnelRows } from './funnel'
import { RANKED, type RankedReports } from './ranked'

const STAGES = ['初步接洽', '需求确定', '方案/报价', '谈判/合同', '成交']
const stages = (...rates: [name: string, rate: number][]) => rates.map(([stageType, rate]) => ({ stageType, num: 7, rate }))

test.each([
  ['all five', stages(...[40, 30, 15, 10, 5].map((rate, at) => [STAGES[at]!, rate] as [string, number])), ['40%', '30%', '15%', '10%', '5%']],
  ['three with fractions', stages([STAGES[0]!, 33.3], [STAGES[1]!, 33.3], [STAGES[2]!, 33.4]), ['33.3%', '33.3%', '34%', '0%', '0%']],
  ['the widest last', stages(['成交', 5.5], ['失单', 20.5], [STAGES[0]!, 74]), ['75%', '0%', '0%', '0%', '5.5%']],
  ['one alone', stages(['成交', 12]), ['0%', '0%', '0%', '0%', '100%']],
  ['none', [], Array(5).fill('0%')],
])('shares of the funnel: %s', (_, rows, percents) => {
  expect(funnelRows(rows).map(({ percent }) => percent)).toEqual(percents)
})

test.each([
  [0, 1, [25, 20], [179, 54]], [1, 1, [42, 55], [162, 89]], [3, 1, [76, 125], [128, 159]], [4, 1, [93, 160], [127, 194]],
  [0, 2, [25, 20], [333, 88]], [4, 2, [157, 296], [233, 364]],
])('row %s of the funnel on a screen of %s dots lies between %j and %j', (row, ratio, first, third) => {
  const [topLeft, , bottomRight] = corners(row, ratio)
  expect([topLeft, bottomRight]).toEqual([first, third])
})

interface Axes {
  xAxis: { max?: number | null }
  yAxis: { max?: number | null }
}

test.each([[123_456, 50], [56_000, 10], [15_000, 5], [10_500, null], [900, null]])('bars up to %s yuan stand on a scale that ends at %s', (amount, end) => {
  const chart = optyTop5.chart([amount, ...Array<number>(9).fill(500)].map((amount, at) => ({ optyName: `商机${at + 1}`, amount })))
  expect((chart.option as Axes).xAxis.max).toBe(end)
  expect(chart.text.split('，')).toHaveLength(5)
})

test('a week has seven days; what came last for a day counts, and other rows only stretch the scale', () => {
  const row = (type: string, dt: string, amount: number) => ({ type, dt, amount })
  const rows = [row('L', '星期一', 12_345), row('L', '星期三', 1), row('L', '星期三', 678_900), row('L', '节日', 720_000), row('T', '星期一', 9_000_000)]
  const chart = lastWeek.chart(rows)
  expect([chart.text, (chart.option as Axes).yAxis.max]).toEqual(['销售金额：周一 1.23，周二 0，周三 67.89，周四 0，周五 0，周六 0，周日 0', 100])
  expect([lastWeek, thisWeek].map((card) => card.chart(undefined).isEmpty)).toEqual([false, true])
})

test('months come in their order, in units of 10,000 yuan', () => {
  const months = [['2027-03', 49_999], ['2026-12', '1234567'], ['2027-01', 0]] as const
  expect(columnsOf(months.map(([month, amount]) => ({ month, amount })))).toEqual([
    { name: '2026-12', value: 123.5 }, { name: '2027-01', value: 0 }, { name: '2027-03', value: 5 },
  ])
})

test('ten opportunities are ranked as they came', () => {
  const optyTop10Data = Array.from({ length: 15 }, (_, at) => ({ optyName: `商机${at + 1}`, amount: at * 10_000 }))
  const drawn = RANKED.opportunities.chart({ optyTop10Data } as RankedReports)!.text.split('：')[1]!.split('，')
  expect([drawn.length, drawn[0], drawn[9]]).toEqual([10, '商机1 0', '商机10 9'])
})
