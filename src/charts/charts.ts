/**
 * The kinds of charts. Each takes names and numbers, and `ChartView` draws it:
 *
 *     <ChartView :chart="ring('网点数量', [{ name: '便利店', value: 12 }, { name: '超市', value: 8 }])" />
 */
export interface Chart {
  /** For the kit that draws it. */
  option: object
  /** What the chart says, for those who can't see it. */
  text: string
  height: number
  /** There is nothing to draw. */
  isEmpty: boolean
}

export interface Slice {
  name: string
  value: number
}

interface Series {
  name: string
  values: number[]
}

/** What a legend says of a slice as a rule. */
export const told = ({ name, value }: Slice): string => `${name}:${value}`

const INK = '#16202b'
const SOFT = '#4b5a69'
const LINE = '#e4e8ed'
const TEXT = { color: INK, fontSize: 14 }
const CALM = { animation: false }

/** Tips are text, never markup, and stay within the chart. */
const TIP = { renderMode: 'richText', confine: true, textStyle: TEXT }
const SHADED = { ...TIP, trigger: 'axis', axisPointer: { type: 'shadow' } }

/** A series shows under the first five characters of its name; nothing can be hidden by a tap on it. */
const legendOf = (series: readonly Series[]) => ({
  top: 0, textStyle: TEXT, selectedMode: false, data: series.map(({ name }) => name), formatter: (name: string) => name.slice(0, 5),
})

const LEGEND_ROW = 28
const RING = 230

interface RingOptions {
  /** What the legend says of a slice; without it there is none. */
  legend?: (slice: Slice) => string
  /** Slices with colours of their own. */
  colours?: readonly string[]
  /** Stands in the middle. */
  centre?: string
  /** A full disc, with the name of each slice beside it, and its share or its value. */
  full?: 'share' | 'value'
}

/** How much of a whole: a ring, with a legend below it. */
export function ring(name: string, given: Slice[], { legend, colours, centre, full }: RingOptions = {}): Chart {
  // Records may lack what they are told apart by.
  const slices = given.map((slice) => ({ ...slice, name: slice.name || '未分类' }))
  const legends = legend ? slices.map(legend) : []
  // Two entries side by side where they are short enough for the narrowest phone.
  const rows = legends.some((text) => text.length > 9) ? legends.length : Math.ceil(legends.length / 2)
  return {
    option: {
      ...CALM,
      ...(colours && { color: colours }),
      tooltip: { ...TIP, trigger: 'item', formatter: (slice: Slice & { percent: number }) => `${name}\n${slice.name}: ${slice.value} (${slice.percent}%)` },
      ...(legend && {
        legend: {
          top: RING, textStyle: TEXT, itemGap: 12, selectedMode: false, data: slices.map((slice) => slice.name),
          formatter: (shown: string) => legends[slices.findIndex((slice) => slice.name === shown)] ?? shown,
        },
      }),
      series: [{
        name, type: 'pie', data: slices, radius: full ? [0, 62] : [64, 100], center: ['50%', RING / 2],
        stillShowZeroSum: false, itemStyle: { borderColor: '#ffffff', borderWidth: 2 },
        label: centre
          ? { show: true, position: 'center', formatter: centre, fontSize: 28, fontWeight: 600, color: INK }
          : {
              show: Boolean(full), formatter: full === 'value' ? '{b}\n{c}' : '{b}\n{d}%', color: INK, fontSize: 12, lineHeight: 15,
              alignTo: 'edge', edgeDistance: 8, overflow: 'break',
            },
        labelLine: { show: Boolean(full), length: 8, length2: 0 },
      }],
    },
    text: all(name, slices),
    height: RING + rows * LEGEND_ROW,
    isEmpty: slices.every(({ value }) => !value),
  }
}

/** Series side by side, day by day. `heads` stands above the figures of a tapped day. */
export function columns(days: string[], series: Series[], heads: string[] = days): Chart {
  return {
    option: {
      ...CALM,
      tooltip: {
        ...SHADED,
        formatter: (shown: { dataIndex: number; marker: string; seriesName: string; value: number }[]) =>
          [heads[shown[0]!.dataIndex], ...shown.map(({ marker, seriesName, value }) => `${marker}${seriesName}:${value}`)].join('\n'),
      },
      legend: legendOf(series),
      grid: { top: 48, left: 8, right: 8, bottom: 88 },
      xAxis: {
        type: 'category', data: days, axisTick: { show: false }, axisLine: { lineStyle: { color: SOFT } },
        // One character below the other, so that each has its place on the narrowest phone.
        axisLabel: { ...TEXT, interval: 0, lineHeight: 18, formatter: (day: string) => [...day].join('\n') },
      },
      yAxis: { type: 'value', minInterval: 1, boundaryGap: [0, '20%'], axisLabel: { show: false }, splitLine: { lineStyle: { color: LINE } } },
      series: series.map(({ name, values }) => ({
        name, type: 'bar', data: values,
        label: { show: true, position: 'top', color: INK, fontSize: 12, formatter: ({ value }: { value: number }) => short(value) },
      })),
    },
    text: days.map((_, at) => `${heads[at]}：${series.map(({ name, values }) => `${name}${values[at]}`).join('，')}`).join('；'),
    height: 380,
    isEmpty: !days.length,
  }
}

/** Long amounts would run into each other above their columns. */
function short(value: number): string {
  const size = Math.abs(value)
  return size >= 10_000 ? `${Math.round(value / 1000) / 10}万` : String(size >= 100 ? Math.round(value) : value)
}

interface RankedOptions {
  /** What stands on a bar; its name by default. */
  label?: (slice: Slice) => string
  colour?: string
  /** Where the scale ends; by default behind the longest bar. */
  end?: number
  /** The labels say enough. */
  plain?: true
}

const BAR = 44

/** Who has most: bars below each other with their names on them, in the given order from the top down. */
export function ranked(name: string, slices: Slice[], { label = (slice) => slice.name, colour = '#9ccbea', end, plain }: RankedOptions = {}): Chart {
  return {
    option: {
      ...CALM,
      tooltip: { ...SHADED, formatter: ([bar]: { name: string; value: number }[]) => `${bar!.name}\n${name}: ${bar!.value}` },
      legend: { ...legendOf([{ name, values: [] }]), show: !plain },
      grid: { top: plain ? 12 : 40, left: 16, right: 24, bottom: 28 },
      xAxis: {
        type: 'value', position: 'bottom', minInterval: 1, max: end ?? null, boundaryGap: [0, '1%'], splitLine: { show: false },
        axisLabel: { color: SOFT, hideOverlap: true, formatter: short },
      },
      yAxis: { type: 'category', inverse: true, data: slices.map((slice) => slice.name), axisLabel: { show: false }, axisTick: { show: false } },
      series: [{
        name, type: 'bar', data: slices.map(({ value }) => value), barWidth: 32, itemStyle: { color: colour },
        label: {
          show: true, position: 'insideLeft', color: INK, fontSize: 14, overflow: 'none',
          formatter: ({ dataIndex }: { dataIndex: number }) => label(slices[dataIndex]!),
        },
      }],
    },
    text: all(name, slices),
    height: 68 + Math.max(3, slices.length) * BAR,
    isEmpty: !slices.length,
  }
}

interface LineOptions {
  end?: number
  /** The ground below the line has its colour too. */
  filled?: true
}

/** How something went on: a line through points. */
export function line(name: string, points: Slice[], { end, filled }: LineOptions = {}): Chart {
  return {
    option: {
      ...CALM,
      tooltip: { ...TIP, trigger: 'axis', axisPointer: { type: 'line', lineStyle: { color: '#62bce9' } } },
      grid: { top: 24, left: 44, right: 20, bottom: 32 },
      xAxis: { type: 'category', boundaryGap: false, data: points.map((point) => point.name), axisLabel: { color: INK, fontSize: 12 } },
      yAxis: { type: 'value', max: end ?? null, axisLabel: { color: SOFT }, splitLine: { lineStyle: { color: LINE } } },
      series: [{
        name, type: 'line', data: points.map(({ value }) => value), symbol: 'circle', symbolSize: 10, lineStyle: { width: 2 }, itemStyle: { color: '#0d8ecf' },
        ...(filled && { areaStyle: { opacity: 0.2 } }),
      }],
    },
    text: all(name, points),
    height: 245,
    isEmpty: !points.length,
  }
}

/** What months are expected to bring. */
export function forecast(name: string, months: Slice[]): Chart {
  return {
    option: {
      ...CALM,
      grid: { top: 32, left: 8, right: 8, bottom: 32 },
      xAxis: { type: 'category', data: months.map(({ name }) => name), axisTick: { show: false }, axisLabel: { color: INK, fontSize: 12 } },
      yAxis: { type: 'value', min: 0, axisLabel: { show: false }, splitLine: { lineStyle: { color: LINE } } },
      series: [{
        type: 'bar', data: months.map(({ value }) => value), barMaxWidth: 44, itemStyle: { color: '#B3D9D9', borderColor: '#4b8f8f' },
        label: { show: true, position: 'top', color: INK, fontSize: 12 },
      }],
    },
    text: all(name, months),
    height: 240,
    isEmpty: !months.length,
  }
}

const all = (name: string, slices: readonly Slice[]): string => `${name}：${slices.map((slice) => `${slice.name} ${slice.value}`).join('，')}`
