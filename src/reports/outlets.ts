/*
 * Defines three reports on the outlets of an organisation, as descriptions that openReport runs.
 * Two of them are built by one factory, which turns each row into a slice and feeds both the total
 * and the ring from those slices. The third is a table with one row per day, narrowed by a month.
 * The organisation reaches sent as the one chosen last, at first the user's own.
 */
import { displayFlag } from '@/filters'
import { getNowDateShortNd } from '@/app/helpers'
import { ring, told, type Slice } from '@/charts/charts'
import { getlov } from '@/services/lov'
import { monthRow, type Month } from './filters'
import type { Report } from './report'

/**
 * Slices must already hold real numbers: with text, + would join digits instead of adding. No
 * slices give 0.
 */
const total = (slices: readonly Slice[]) => slices.reduce((sum, { value }) => sum + value, 0)

/** How the outlets of an organisation are spread over something. */
function spread<Row extends object>(
  title: string, path: string, series: string, slice: (row: Row) => Slice, rows?: Report<object, Row>['rows'],
): Report<object, Row> {
  return {
    title, path, needs: 'org', choosesOrg: true, rows,
    sent: (_query, { id }) => ({ securityModel: 'subOrg', queryOrgId: id }),
    // Rows of '12' and 8 become slices of 12 and 8, so the figure reads 20.
    figures: (found) => [['有效网点总数:', total(found.map(slice))]],
    chart: (found) => ring(series, found.map(slice), { legend: told }),
  }
}

export const byType = spread<{ accntType: string; accntNum: number | string }>(
  '网点类型分布', '/mobile/QzReport/queryAccntTypeNum', '网点数量',
  ({ accntType, accntNum }) => ({ name: String(getlov(accntType, 'QZ_ACC_CHANNELE') ?? ''), value: Number(accntNum) }),
)

interface Province {
  privince: string
  privinceNum: number | string
}
/**
 * These rows stand beside the reply's result, in privinceResult, so rows fetches them from there;
 * a reply without that field counts as empty.
 */
export const byProvince = spread<Province>(
  '网点地区分布', '/mobile/QzReport/queryAccntTypeNum2', '省市区数量',
  ({ privince, privinceNum }) => ({ name: privince, value: Number(privinceNum) }),
  (reply) => (reply as unknown as { privinceResult?: Province[] }).privinceResult ?? [],
)

interface Day {
  dateTime?: string
  activeAccntNum: number
  addressAccntNum: number
  accntRate: string
  visitNum: number
  visitRate: string
}

/** Day by day, how many outlets have a position and how many were visited in the month. */
export const coverage: Report<Month, Day> = {
  title: '网点定位率/拜访覆盖率', path: '/mobile/QzReport/queryVisitNum', needs: 'org', choosesOrg: true,
  query: () => ({ monthName: getNowDateShortNd(), monthId: '' }),
  // The month goes by its name as shown, so the first request needs no pick. levelNum belongs to
  // the chosen organisation and changes with it.
  sent: ({ monthName }, { id, levelNum }) => ({ queryOrgId: id, queryDate: monthName, orgLevelNum: levelNum }),
  filters: ({ stack }) => [monthRow(stack)],
  // Rows without a date and days after today are dropped before the table sees them.
  rows: ({ result }) => (result as Day[]).filter(({ dateTime }) => displayFlag(dateTime)),
  columns: () => [
    { title: '日期', width: 7, value: ({ dateTime }) => dateTime },
    { title: '有效网点总数', number: true, value: ({ activeAccntNum }) => activeAccntNum },
    { title: '定位网点总数', number: true, value: ({ addressAccntNum }) => addressAccntNum },
    { title: '定位率', number: true, value: ({ accntRate }) => accntRate },
    { title: '当月拜访网点', number: true, value: ({ visitNum }) => visitNum },
    { title: '当月拜访覆盖率', number: true, value: ({ visitRate }) => visitRate },
  ],
}
