/*
 * Defines sales reports as objects that fetch nothing themselves. In each, query gives the
 * starting filter values, filters the rows that change them, and sent turns them into the request,
 * with the organisation's id where it is used; chart, figures or columns then turn the answered
 * rows into what is shown. The rankings come from the factory top, and the two volume tables share
 * volume. Amounts may arrive as numbers or strings, so they are converted before being added or
 * drawn.
 */
import { columns, ranked, type Slice } from '@/charts/charts'
import { getNowDateShort, getWeek } from '@/app/helpers'
import { root } from '@/app/state'
import { periodRows, statusRow, thisMonth, type Period } from './filters'
import type { Report } from './report'

interface Counted extends Period {
  status: string
}
type Amount = number | string
/**
 * The keys are the field names handed to top, which differ from ranking to ranking. A field may be
 * absent, so the chart has to supply a fallback.
 */
type Ranked = Record<string, Amount | undefined>

/** Who sold most of a period. The server lists the highest last. */
function top(title: string, path: string, name: string, amount: string, label?: (slice: Slice) => string): Report<Counted, Ranked> {
  return {
    title, path: `/mobile/SaleOrderReport/${path}`, needs: 'org', choosesOrg: true,
    // Called without 'today', thisMonth runs to the last day of the month.
    query: () => ({ ...thisMonth(), status: 'Shipment' }),
    filters: () => [statusRow('QZ_FORM_TOP_STATUS'), ...periodRows],
    sent: ({ startTime, endTime, status }, { id }) => ({ securityModel: 'subOrg', OrgId: id, startTime, endTime, status }),
    // The cut comes before the turn: of 25 rows 16 to 25 are kept and then drawn from 25 down,
    // whereas turning first would keep the ten lowest. As slice copies, reverse leaves the
    // answered rows in their order. A missing name becomes empty text, and a missing or empty
    // amount 0.
    chart: (rows) => ranked('订单金额', rows.slice(-10).reverse().map((row) => ({ name: String(row[name] ?? ''), value: Number(row[amount] || 0) })), { label }),
  }
}
/**
 * Rankings that don't pass this leave label undefined.
 */
const withAmount = ({ name, value }: Slice) => `${name}: ${value}`

export const topProducts = top('产品TOP10', 'queryProdTop', 'prodName', 'orderProdAmount')
export const topOrgs = top('组织TOP10', 'queryOrgTop', 'orgName', 'orderOrgAmount')
export const topPeople = top('业务员TOP10', 'queryPostnTop', 'fstName', 'orderPostnAmount', withAmount)
export const topDealers = top('经销商TOP10', 'queryDealerTop', 'acctAgencyName', 'orderDealerAmount', withAmount)
export const topStores = top('门店TOP10', 'queryStoreTop', 'storeName', 'orderStoreAmount', withAmount)

/** Always with two decimals. */
const sum = <Row extends object>(rows: readonly Row[], field: keyof Row) =>
  (Math.round(rows.reduce((all, row) => all + (parseFloat(String(row[field])) || 0), 0) * 100) / 100).toFixed(2)

/**
 * Spread into both volume reports. Because of as const, needs keeps the literal type 'org' instead
 * of widening to string.
 */
const volume = {
  needs: 'org',
  // The period ends today here, not at the end of the month as in the rankings.
  query: (): Counted => ({ ...thisMonth('today'), status: 'Submitted' }),
  filters: () => [statusRow('QZ_FORM_DOT_STATUS'), ...periodRows],
} as const

interface StoreVolume {
  acctCode: string
  storeName: string
  orderCount: Amount
  orderStoreAmount: Amount
  avgAmount: Amount
}

export const storeVolume: Report<Counted, StoreVolume> = {
  ...volume, title: '网点销量统计', path: '/mobile/SaleAndCarOrder/queryStoreSalesVolume',
  // The position is read from root when the request is built, not when the module loads. The
  // organisation isn't sent.
  sent: ({ status, startTime, endTime }) => ({ status, postnId: root.user.postn_id, startTime, endTime }),
  // sum counts what can't be parsed as 0 and rounds once, after adding: '1.234' and 2 give '3.23'.
  // The second figure is the number of rows answered.
  figures: (rows) => [['订单总金额（元）:', sum(rows, 'orderStoreAmount')], ['网点数量:', rows.length]],
  columns: () => [
    { title: '网点编码', value: ({ acctCode }) => acctCode },
    { title: '网点名称', width: 9, value: ({ storeName }) => storeName },
    { title: '订单数', number: true, value: ({ orderCount }) => orderCount },
    { title: '订单金额（元）', number: true, value: ({ orderStoreAmount }) => orderStoreAmount },
    { title: '单平均金额（元）', number: true, value: ({ avgAmount }) => avgAmount },
  ],
}

/** A quantity in cases and pieces. */
export interface TwoUnits {
  maxUnitCount: Amount
  maxUnitName: string
  minUnitCount: Amount
  minUnitName: string
}

interface ProductVolume {
  prodCode: string
  prodName: string
  orderCount: Amount
  acctCount: Amount
  orderProdAmount: Amount
  /**
   * Shown in one cell, its four parts joined by spaces: 3, 箱, 2 and 瓶 become '3 箱 2 瓶'.
   */
  minQtyCountUnit: TwoUnits
  avgAmount: Amount
}

export const productVolume: Report<Counted, ProductVolume> = {
  ...volume, title: '产品销量统计', path: '/mobile/SaleAndCarOrder/queryProductSalesVolume', choosesOrg: true,
  sent: ({ status, startTime, endTime }, { id }) => ({ status, postnId: root.user.postn_id, startTime, endTime, OrgId: id }),
  figures: (rows) => [['订单总金额（元）:', sum(rows, 'orderProdAmount')], ['SKU数量:', rows.length]],
  columns: () => [
    { title: '产品编码', value: ({ prodCode }) => prodCode },
    { title: '产品名称', width: 9, value: ({ prodName }) => prodName },
    { title: '订单数', number: true, value: ({ orderCount }) => orderCount },
    { title: '网点数量', number: true, value: ({ acctCount }) => acctCount },
    { title: '订单金额（元）', number: true, value: ({ orderProdAmount }) => orderProdAmount },
    { title: '数量', number: true, value: ({ minQtyCountUnit: qty }) => [qty.maxUnitCount, qty.maxUnitName, qty.minUnitCount, qty.minUnitName].join(' ') },
    { title: '单平均金额（元）', number: true, value: ({ avgAmount }) => avgAmount },
  ],
}

interface SalesDay {
  created: string
  orderCount: Amount
  orderDateAmount: Amount
}

/**
 * Asks with one date instead of a period. Which days come back, and in what order, is up to the
 * server; the chart draws them as they come.
 */
export const lastSales: Report<{ status: string; created: string }, SalesDay> = {
  title: '最近七天订单统计', path: '/mobile/SaleAndCarOrder/queryDateSalesVolume', needs: 'org', choosesOrg: true,
  query: () => ({ status: 'Submitted', created: getNowDateShort() }),
  filters: () => [statusRow('QZ_FORM_DOT_STATUS'), { kind: 'date', name: 'created', label: '日期', placeholder: '请选择开始时间' }],
  sent: ({ status, created }, { id }) => ({ status, postnId: root.user.postn_id, created, OrgId: id }),
  // The labels, both series and the long names are all mapped from the same days, so equal
  // positions belong to the same day. The long names add the date, since two Sundays would
  // otherwise read alike.
  chart: (days) => columns(
    days.map(({ created }) => getWeek(created)),
    [
      { name: '订单数量', values: days.map(({ orderCount }) => Number(orderCount)) },
      { name: '订单金额', values: days.map(({ orderDateAmount }) => Number(orderDateAmount)) },
    ],
    days.map(({ created }) => `${getWeek(created)}(${created})`),
  ),
}
