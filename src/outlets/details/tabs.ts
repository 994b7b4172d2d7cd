import type { PageFor } from '@/app/pages'
import { openPeriod, type Line } from '@/components/rowLines'
import { applyLines, feedbackLines, type CostApply, type CostFeedback } from '@/onsite/costs'
import type { AtAccount, Collected, OfRecord } from '@/records/collecting'
import { salesOrderLines, statusText, type Order } from '@/records/orders'
import { getlov } from '@/services/lov'
import { infoPath, productName, type CollectInfo } from '../collected/info'
import { counted, labelled, lines, noted, type Noted } from '../collected/lines'
import { batchPath } from '../counts/batch.controller'

/** The fields in which the screen keeps its lists. */
export type ListName =
  | `${'stock' | 'sales' | 'batch' | 'product' | 'activity' | 'order' | 'cost' | 'costFeedback' | 'device' | 'SOS' | 'distribution' | 'psi' | 'psiCx'}PageInfo`
  | 'visitInfo'

/** A tab that lists what belongs to an account. The screen keeps the list, `TabList` shows it. */
export interface ListTab<Row extends object = object> {
  name: string
  iconValue: string
  /** The tab's own page, in the folder of its variant. */
  page: string
  list: ListName
  path: string
  /** The parameter that names the account. */
  idName?: 'dotId' | 'linkStoreId' | 'storeId'
  params?: Record<string, string>
  lines(row: Row): Line[]
  /** The first page is shown from its end. */
  isReversed?: true

  /** What the pages that record something call the list. */
  kind?: Collected
  add?: { text: string; page: PageFor<AtAccount> }
  /** The page of a row, or the pages behind its buttons. */
  item?: PageFor<OfRecord<Row>>
  buttons?: { text: string; page: PageFor<OfRecord<Row>> }[]
  /** What the button at the foot opens. */
  history?: { text: string; page: PageFor }
}

const tab = <Row extends object>(given: ListTab<Row>): ListTab => given as ListTab

/** Where the pages of a variant are, and what kind of place it is. */
interface At {
  folder: 'html/dot' | 'html/DMS/dot' | 'html/kaStore'
  place: 'outlet' | 'kaStore'
}
const KA_STORE: At = { folder: 'html/kaStore', place: 'kaStore' }

type OutletFolder = 'html/dot' | 'html/DMS/dot'

interface Goods {
  prodCode?: string
  prodName?: string
  abbreviation?: string
}

type Count = number | string


/** HH:mm of a time, whether or not its day stands before it. */
const minuteOf = (time = '') => /\d\d:\d\d/.exec(time)?.[0]

// What is recorded at outlets and KA stores alike.

export const batches = (at: At) =>
  tab<Goods & { recordNameName?: string; created?: string }>({
    name: '批次管理', iconValue: 'calendar', page: 'batch.list', list: 'batchPageInfo', path: `${batchPath(at.place)}/querybyProd`, isReversed: true,
    lines: (row) => [{ text: row.prodCode }, { text: productName(row, at.place), name: true }, { text: row.recordNameName, end: [row.created ?? ''] }],
    kind: 'batch', add: { text: '添加批次', page: 'html/visit/add.batch' }, item: `${at.folder}/batch.item`,
  })

const collected = (at: At, type: CollectInfo['type'], given: Omit<ListTab<CollectInfo>, 'path'>) =>
  tab<CollectInfo>({ ...given, path: `${infoPath(at.place)}/queryByExamplePage`, params: { type } })

const competing = (at: At) =>
  collected(at, 'VIE', {
    name: '竞品信息', iconValue: 'flag', page: 'product.list', list: 'productPageInfo',
    lines: lines.competing,
    kind: 'competingGoods', add: { text: '添加竞品产品', page: 'html/visit/add.competing.goods' }, item: `${at.folder}/product.item`,
  })

const devices = (at: At) =>
  collected(at, 'DEVICCE', {
    name: '设备管理', iconValue: 'wallet', page: 'device.list', list: 'devicePageInfo',
    lines: lines.device,
    kind: 'device', add: { text: '添加设备', page: 'html/visit/add.device' }, item: `${at.folder}/device.item`,
  })

const shelfShares = (at: At) =>
  collected(at, 'SOS', {
    name: 'SOS信息', iconValue: 'percent', page: 'SOS.list', list: 'SOSPageInfo',
    lines: (row) => lines.shelfShare(row, at.place),
    kind: 'SOS', add: { text: '添加SOS信息', page: 'html/visit/add.sos' }, item: `${at.folder}/SOS.item`,
  })

const pavings = (at: At) =>
  collected(at, 'ITEM', {
    name: '品项铺货', iconValue: 'folder', page: 'distribution.list', list: 'distributionPageInfo',
    lines: (row) => lines.paving(row, at.place),
    kind: 'paving', add: { text: '添加品项铺货', page: 'html/visit/add.paving' }, item: `${at.folder}/distribution.item`,
  })

const visits = tab<{ startDt?: string; endDt?: string; ownerName?: string; status?: string }>({
  name: '拜访信息', iconValue: 'clock', page: 'activity.list', list: 'activityPageInfo', path: '/qz/visitRecords/queryByExamplePage',
  lines: (row) => [
    { text: row.ownerName, name: true, tags: [getlov(row.status, 'QZ_VIS_STATUS')] },
    { text: labelled('开始 ', row.startDt) },
    { text: labelled('结束 ', row.endDt) },
  ],
})

// Outlets only.

export const stock = (folder: OutletFolder) =>
  tab<Goods & Noted & { beforeStockBigUnit?: Count; maxUnitName?: string; beforeStockMinUnit?: Count; minUnitName?: string }>({
    name: '库存信息', iconValue: 'inbox', page: 'stock.list', list: 'stockPageInfo', path: '/qz/stockItem/queryByExamplePage',
    lines: (row) => [
      { text: row.prodCode, end: [counted(row.beforeStockBigUnit, row.maxUnitName)] },
      { text: row.prodName, name: true, end: [counted(row.beforeStockMinUnit, row.minUnitName)] },
      noted(row),
    ],
    kind: 'depot', add: { text: '添加库存', page: 'html/visit/add.depot' }, item: `${folder}/stock.item`,
    history: { text: '库存历史', page: `${folder}/stock.history` },
  })

const sales = (folder: OutletFolder) =>
  tab<{ startDate?: string; endDate?: string; submitterName?: string }>({
    name: '销量信息', iconValue: 'sort', page: 'sales.list', list: 'salesPageInfo', path: '/qz/saleVolume/saleVolumeGroup',
    lines: (row) => [{ text: row.submitterName, name: true }, labelled('开始 ', row.startDate), labelled('结束 ', row.endDate)],
    kind: 'sales', add: { text: '添加销量信息', page: 'html/visit/add.sales' }, item: `${folder}/sales.item`,
  })

export const orders = (folder: OutletFolder) =>
  tab<Order>({
    name: '订单信息', iconValue: 'cart', page: 'order.list', list: 'orderPageInfo', path: '/mobile/order/queryByExamplePage', idName: 'dotId',
    lines: salesOrderLines,
    item: `${folder}/order.item`,
  })

const costs = (folder: OutletFolder) =>
  tab<CostApply>({
    name: '费用申请', iconValue: 'file', page: 'cost.list', list: 'costPageInfo', path: '/qz/costApply/queryByExamplePage', idName: 'linkStoreId',
    // Only those that have not ended.
    params: { activityEndDate: 'null' },
    lines: (row) => applyLines(row, openPeriod),
    history: { text: '申请历史', page: `${folder}/cost.history` },
  })

const costReports = tab<CostFeedback>({
  name: '费用反馈', iconValue: 'edit', page: 'cost.feedback.list', list: 'costFeedbackPageInfo', path: '/qz/costFeedback/queryByExamplePage', idName: 'storeId',
  lines: feedbackLines,
})

// Of the visits at a dealer's outlets his people see what was photographed.

export interface PhotographedVisit {
  ownerName?: string
  postnName?: string
  schedule?: string
  startTime?: string
  endTime?: string
  acctCode?: string
  acctName?: string
  visitType?: string
  visitImagesList?: { url: string }[]
}

const photographedVisits = tab<PhotographedVisit>({
  name: '拜访信息', iconValue: 'camera', page: 'visit.cj.result', list: 'visitInfo', path: '/mobile/QzReport/queryVisitImagePage',
  lines: (row) => [
    { text: row.ownerName, name: true, tags: [getlov(row.visitType, 'QZ_VIS_TYPE')], end: [row.postnName ?? ''] },
    { text: row.schedule?.slice(0, 10), end: [openPeriod(minuteOf(row.startTime), minuteOf(row.endTime))] },
    { text: [row.acctCode, row.acctName].filter(Boolean).join(' ') },
  ],
})

// KA stores only.

/** The ledger of what a store buys, sells and has: of the firm's products, or of what it gives away. */
const ledger = (name: string, inventoryType: string, key: 'psi' | 'psi.cx', list: 'psiPageInfo' | 'psiCxPageInfo') =>
  tab<Goods>({
    name, iconValue: 'inbox', page: `${key}.list`, list, path: '/qz/kaSaleStorage/queryAll', params: { inventoryType },
    lines: (row) => [{ text: row.prodCode }, { text: productName(row, 'kaStore'), name: true }],
    kind: 'psi', add: { text: '添加产品', page: `html/kaStore/add.product.list.${key}` },
    buttons: [{ text: '上报', page: `html/kaStore/${key}.report` }, { text: '查询', page: `html/kaStore/${key}.history` }],
  })

const directOrders = tab<Order>({
  name: '订单信息', iconValue: 'cart', page: 'order.list', list: 'orderPageInfo', path: '/mobile/directOrder/queryByExamplePage',
  lines: (row) => [
    { text: row.orderNo },
    { text: row.orderTypeVal, tags: [statusText(row.status)] },
    { text: row.submitter, end: [row.submitTime ?? ''] },
  ],
  item: 'html/kaStore/order.item',
})

const outletTabs = (folder: OutletFolder, visited: ListTab): ListTab[] => {
  const at: At = { folder, place: 'outlet' }
  return [
    stock(folder), sales(folder), batches(at), competing(at), visited, orders(folder), costs(folder), costReports,
    devices(at), shelfShares(at), pavings(at),
  ]
}

/** In their order, behind the account's own form. */
export const tabs = {
  sales: outletTabs('html/dot', visits),
  dealer: outletTabs('html/DMS/dot', photographedVisits),
  ka: [
    ledger('产品进销存', 'QZ Product Inventory', 'psi', 'psiPageInfo'),
    ledger('促销品进销存', 'Promotian Inventory', 'psi.cx', 'psiCxPageInfo'),
    batches(KA_STORE), competing(KA_STORE), visits, directOrders, devices(KA_STORE), shelfShares(KA_STORE), pavings(KA_STORE),
  ],
}
