import { BarChart, LineChart, PieChart } from 'echarts/charts'
import { GridComponent, LegendComponent, TooltipComponent } from 'echarts/components'
import { init, use, type EChartsCoreOption } from 'echarts/core'
import { SVGRenderer } from 'echarts/renderers'
import type { Chart } from './charts'

use([BarChart, LineChart, PieChart, GridComponent, LegendComponent, TooltipComponent, SVGRenderer])

interface DrawnChart {
  draw(chart: Chart): void
  resize(): void
  remove(): void
}

/** Draws charts into the element, one in place of the other. */
export function openChart(element: HTMLElement, onTap: (name: string) => void): DrawnChart {
  // The kit measures its texts, so it must know the font by name.
  const drawn = init(element, { textStyle: { fontFamily: getComputedStyle(element).fontFamily } })
  // Low columns are hard to hit: what lies above and below one means it too.
  drawn.getZr().on('click', ({ offsetX }) => {
    const { xAxis: [axis] = [] } = drawn.getOption() as { xAxis?: { data?: string[] }[] }
    const name = axis?.data?.[Number(drawn.convertFromPixel({ xAxisIndex: 0 }, offsetX))]
    if (name) onTap(name)
  })
  return {
    draw: ({ option }) => drawn.setOption(option as EChartsCoreOption, true),
    resize: () => drawn.resize(),
    remove: () => drawn.dispose(),
  }
}
