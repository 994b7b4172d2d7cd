/*
 * Defines the reports on the signed-in user's own position: three rates drawn as rings, the orders
 * of the last days, the best outlets, and two tables of counts. Each request reads postn_id from
 * root.user when it is sent, and needs: 'postn' makes openReport show an alert instead of asking
 * when there is none. The rates share one factory, the two monthly reports share their month
 * filter, and the tables share a column builder that adds percentages.
 */
import { columns, ranked, ring, told } from '@/charts/charts'
import { ACHIEVED_FIRST } from '@/charts/colours'
import type { Column } from '@/components/columns'
import { getNowDateShortn, getNowDateShortNd, getWeek } from '@/app/helpers'
import type { PageStack } from '@/app/stack'
import { root } from '@/app/state'
import { monthRow, type Month } from './filters'
import type { Report } from './report'

/**
 * Counts can arrive as text, so arithmetic on them goes through Number first: '7' + '4' would
 * otherwise be '74'.
 */
type Figure = number | string

/** How much the signed-in user's position has achieved: one row of figures and a ring of two parts. */
function rate<Row extends object>(
  title: string, path: string, figures: (row: Partial<Row>) => [string, unknown][], series: string,
  parts: (row: Row) => [name: string, value: number][], colours?: readonly string[],
): Report<object, Row> {
  return {
    title, path, needs: 'postn',
    sent: () => ({ primaryPostnId: root.user.postn_id }),
    // Before an answer, or with an empty one, the row defaults to an empty object: the labels stay
    // and their values are undefined.
    figures: ([row = {} as Partial<Row>]) => figures(row),
    // Without a row the ring gets no parts, because parts would compute NaN from missing counts.
    // The colours key is left out entirely when no colours were given.
    chart: ([row]) => ring(series, row ? parts(row).map(([name, value]) => ({ name, value })) : [], { legend: told, ...(colours && { colours }) }),
  }
}

/**
 * The text is kept as it came, so '77.780' shows as 77.780%. A missing rate gets no percent sign,
 * while 0 still shows as 0%.
 */
const percent = (value: Figure | undefined) => (value === undefined ? '' : `${value}%`)

/**
 * The second part is the remainder: 10 outlets of which 7 are located give parts of 7 and 3. The
 * achieved part must stay first, since ACHIEVED_FIRST assigns colours by position.
 */
export const located = rate<{ accountCount: Figure; locateCount: Figure; locateRate: Figure }>(
  '网点定位率', '/mobile/QzReport/queryAcctLocatePer',
  ({ accountCount, locateCount, locateRate }) => [['有效网点数：', accountCount], ['定位网点数：', locateCount], ['定位率：', percent(locateRate)]],
  '网点定位数量',
  ({ accountCount, locateCount }) => [['网点定位数', Number(locateCount)], ['网点未定位数', Number(accountCount) - Number(locateCount)]],
  ACHIEVED_FIRST,
)

/**
 * Here the part not yet covered stands first and no colours are passed, so the order differs from
 * the located ring.
 */
export const covered = rate<{ effectCount: Figure; visitCount: Figure; visitRate: Figure }>(
  '网点月拜访覆盖率', '/mobile/QzReport/queryAcctVisitPer',
  ({ effectCount, visitCount, visitRate }) => [['有效网点总数：', effectCount], ['月拜访覆盖数：', visitCount], ['月拜访覆盖率：', percent(visitRate)]],
  ' 网点月拜访覆盖率',
  ({ effectCount, visitCount }) => [['月拜访未覆盖数', Number(effectCount) - Number(visitCount)], ['月拜访覆盖数', Number(visitCount)]],
)

/**
 * The total is the one figure computed here: 7 made and 4 temporary visits give 11. It is added up
 * only when actualCount is there, otherwise it would show NaN.
 */
export const achieved = rate<{ planCount: Figure; actualCount: Figure; visitRate: Figure; temporaryCount: Figure }>(
  '月拜访达成率', '/mobile/QzReport/queryMonthVisitPer',
  ({ planCount, actualCount, visitRate, temporaryCount }) => [
    ['计划拜访数：', planCount], ['实际拜访数：', actualCount], ['达成率：', percent(visitRate)], ['临时拜访数量：', temporaryCount],
    ['拜访总数：', actualCount === undefined ? '' : Number(actualCount) + Number(temporaryCount)],
  ],
  ' 月拜访达成率',
  ({ planCount, actualCount }) => [['未拜访数', Number(planCount) - Number(actualCount)], ['实际拜访数', Number(actualCount)]],
)

interface OrderDay {
  created: string
  submitNum: Figure
  approvalNum: Figure
  shipmentNum: Figure
}

export const lastOrders: Report<object, OrderDay> = {
  title: '最近七天订单数量统计', path: '/mobile/QzReport/countLatelyOrderNum', needs: 'postn',
  sent: () => ({ postnId: root.user.postn_id }),
  // The newest day comes first.
  rows: ({ result }) => [...(result as OrderDay[])].reverse(),
  // Runs on the rows already put in order, so it reads from the oldest day to the newest. It needs
  // at least one day.
  caption: (days) => `${days[0]!.created} ~ ${days.at(-1)!.created}`,
  // Labels, series and the dated texts are all mapped from the same days, so one index means one
  // day throughout.
  chart: (days) => columns(
    days.map(({ created }) => getWeek(created)),
    [
      { name: '已提交订单统计数量', values: days.map(({ submitNum }) => Number(submitNum)) },
      { name: '已审批订单统计数量', values: days.map(({ approvalNum }) => Number(approvalNum)) },
      { name: '已发运订单统计数量', values: days.map(({ shipmentNum }) => Number(shipmentNum)) },
    ],
    days.map(({ created }) => `${getWeek(created)}(${created})`),
  ),
}

/**
 * Spread into the two monthly reports. query is a function, so each opening gets its own object
 * and reads the month at that moment.
 */
const month = {
  query: (): Month => ({ monthName: getNowDateShortNd(), monthId: '' }),
  filters: ({ stack }: { stack: PageStack }) => [monthRow(stack)],
}
/** yyyy年MM月 as yyyy-MM. */
const monthOf = ({ monthName }: Month) => monthName.slice(0, -1).replaceAll('年', '-')

export const bestOutlets: Report<Month, { accntName: string; orderNum: Figure }> = {
  title: '网点TOP10订单', path: '/mobile/QzReport/queryAccntTop10', needs: 'postn', ...month,
  // The month goes as digits: 2024年05月 loses its last character and is sent as 2024-05.
  sent: (query) => ({ postnId: root.user.postn_id, month: monthOf(query) }),
  // The first row stands at the foot.
  chart: (rows) => ranked('已发运订单数量', [...rows].reverse().map(({ accntName, orderNum }) => ({ name: accntName, value: Number(orderNum) })), {
    label: ({ name, value }) => `${name}: ${value}`,
  }),
}

/**
 * 3 of 8 gives 3(37.5%). A base that is zero or no number gives 0% instead of dividing by it.
 */
const shared = (count: Figure, base: Figure) => `${count}(${Number(base) ? ((Number(count) / Number(base)) * 100).toFixed(1) : '0'}%)`

/** Counts of one day or month, with their share of the last column given. */
const counted = <Row extends object>(...all: [title: string, count: keyof Row, base?: keyof Row][]) => (): Column<Row>[] =>
  all.map(([title, count, base]) => ({ title, number: true, value: (row) => (base ? shared(row[count] as Figure, row[base] as Figure) : row[count]) }))

/**
 * orderTotal has no column of its own; it is the base for the shares of submitted and shipped
 * orders.
 */
interface OrderCounts {
  accntTotal: Figure
  subminttedOrderNum: Figure
  shipmentOrderNum: Figure
  orderTotal: Figure
  prodCount: Figure
}

export const ordersOfDay: Report<{ currentDate: string }, OrderCounts> = {
  title: '订单统计', path: '/mobile/QzReport/countSaleOrderNum', needs: 'postn',
  query: () => ({ currentDate: getNowDateShortn(0) }),
  // The chosen day is sent unchanged, and changing it in the filter makes openReport ask again.
  sent: ({ currentDate }) => ({ postnId: root.user.postn_id, currentDate }),
  filters: () => [{ kind: 'date', name: 'currentDate', label: '日期', placeholder: '请选择日期' }],
  columns: counted<OrderCounts>(
    ['有效网点总数', 'accntTotal'], ['已提交订单数量', 'subminttedOrderNum', 'orderTotal'], ['已发运订单数量', 'shipmentOrderNum', 'orderTotal'],
    ['产品总数', 'prodCount'],
  ),
}

/**
 * effectiveAcctNum is both a plain column and the base of the other two: 10 active of 40 shows as
 * 10(25.0%).
 */
interface ActiveCounts {
  effectiveAcctNum: Figure
  activeAcctNum: Figure
  visitAcctNum: Figure
}

export const activeOutlets: Report<Month, ActiveCounts> = {
  title: '活跃网点统计', path: '/mobile/QzReport/countActiveAcctNum', needs: 'postn', ...month,
  // The same converted month as for the best outlets, but this request names it currentMonth.
  sent: (query) => ({ postnId: root.user.postn_id, currentMonth: monthOf(query) }),
  columns: counted<ActiveCounts>(['有效网点数', 'effectiveAcctNum'], ['活跃网点数', 'activeAcctNum', 'effectiveAcctNum'], [
    '拜访活跃网点数', 'visitAcctNum', 'effectiveAcctNum',
  ]),
}
