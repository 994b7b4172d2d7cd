import { showAlert } from '@/app/alert'
import { getNowDateLong } from '@/app/helpers'
import { root } from '@/app/state'
import type { Statement } from '@/platform/database'
import { keepOwnFiles } from '@/platform/ownFiles'
import { isStillSignedIn } from '@/services/auth'
import { measureClock } from '@/services/clock'
import { http, type HttpFailure } from '@/services/http'
import { hideWaitModal, showWaitModal } from '@/services/waitMask'
import { ORDERS, type OrderKind } from './kinds'
import { queryDownLoadTime } from './queries'
import { downloadedAt, initDataBase, loadInto, StoreFailure, timesEmptied } from './store'
import { columnsOf, DOWNLOADED_AS, type Table } from './tables'

export interface DownloadRequest {
  /** Code under which the time of the download is kept. */
  type: string
  acctType?: string
  /** The time of the last one; empty asks for everything. */
  lastUpdated: string
}

interface Download {
  path: string
  table: Table
  /** Said before the server's reason for a refusal. */
  refused: string
  params: (request: DownloadRequest) => Record<string, string | undefined>
  /** Field of the reply that holds the rows. */
  rows?: string
  /** Columns that come from a field of another name, inner ones as a path. */
  from?: Record<string, string>
  /** Columns that are worked out, as SQL over the fields. */
  values?: Record<string, string>
  /** Orders need more than a replacement by `id`. */
  heads?: OrderKind
  lines?: OrderKind
  /** Covers the screen until the server has answered. */
  mask?: true
  done?: string
  /** Leaves the time of the last download alone. */
  timeless?: true
}

const MY = { securityModel: 'my' }

const ofAccounts = { params: ({ acctType, lastUpdated }: DownloadRequest) => ({ acctType, lastUpdated, ...MY }), refused: '客户获取失败:' }
const stockOfAccounts = { ...ofAccounts, params: ({ acctType, lastUpdated }: DownloadRequest) => ({ acctType, lastUpd: lastUpdated, ...MY }) }
const changed = ({ lastUpdated }: DownloadRequest) => ({ lastUpdated, ...MY })
/** The server always sends all sales orders. */
const everything = () => ({ lastUpdated: '', ...MY })

/** Tells what became of a download; `isSilence`: the server could not be reached. */
type Tell = (message: unknown, isSilence?: boolean) => void

/** For downloads that nobody has asked for: that there is no network is no news then. */
export const unlessSilence: Tell = (message, isSilence) => {
  if (!isSilence) showAlert(message)
}

const DOWNLOADS = {
  accounts: { ...ofAccounts, path: '/qz/picker/queryAllCustomer', table: 'pxa_accnt' },
  batch: { ...ofAccounts, path: '/qz/batch/queryAll', table: 'pxa_batch' },
  kaBatch: { ...ofAccounts, path: '/qz/kaBatch/queryAll', table: 'pxa_kaBatch' },
  stock: { ...stockOfAccounts, path: '/qz/stockItem/queryAll', table: 'pxa_stock' },
  kaStock: { ...stockOfAccounts, path: '/qz/kaStockItem/queryAll', table: 'pxa_kaStock' },
  psi: { ...ofAccounts, path: '/qz/kaSaleStorage/queryAllSaleStorage', table: 'pxa_psi', rows: 'rows' },
  saleOrders: {
    path: '/mobile/order/queryAll',
    table: 'pxa_sale_order',
    params: everything,
    refused: '销售订单获取失败:',
    heads: 'sales',
  },
  saleOrderLines: {
    path: '/mobile/orderItem/queryAllSaleOrderItem',
    table: 'pxa_sale_order_item',
    params: everything,
    refused: '销售订单行获取失败:',
    lines: 'sales',
  },
  directOrders: {
    path: '/mobile/directOrder/queryAll',
    table: 'pxa_direct_order',
    params: changed,
    refused: '直营订单获取失败:',
    heads: 'direct',
  },
  directOrderLines: {
    path: '/mobile/directOrderItem/queryAllDirectItem',
    table: 'pxa_direct_order_item',
    params: changed,
    refused: '直营订单行获取失败:',
    lines: 'direct',
    mask: true,
    from: {
      prodUnit: 'orderQtyUnit.maxUnitName',
      prodNum: 'orderQtyUnit.maxUnitCount',
      prodSubUnit: 'orderQtyUnit.minUnitName',
      prodSubNum: 'orderQtyUnit.minUnitCount',
      transfer: 'orderQtyUnit.maxUnitTransfer',
      subTransfer: 'orderQtyUnit.minUnitTransfer',
      prodTotalAmount: 'afterAmount',
    },
    values: {
      tempId: `''`,
      tempHeadId: `''`,
      dataOperationType: `''`,
      price: `iif(orderQty = '', '', printf('%.2f', afterAmount * 1.0 / orderQty))`,
    },
  },
  priceLists: { path: '/qz/picker/queryPriceList', table: 'pxa_price_list', params: changed, refused: '价目表头获取失败:' },
  priceListLines: {
    path: '/qz/picker/queryPriceListItem',
    table: 'pxa_price_list_item',
    params: (request) => ({ ...changed(request), appId: root.user.appId }),
    refused: '价目表行获取失败:',
    mask: true,
    done: '离线数据更新成功',
    from: {
      prodUnit: 'unitList.0.unitName',
      prodNum: 'unitList.0.count',
      transfer: 'unitList.0.transferCount',
      prodSubUnit: 'unitList.1.unitName',
      prodSubNum: 'unitList.1.count',
      subTransfer: 'unitList.1.transferCount',
    },
  },
  /** The gift pool: lines of no price list. It comes as a whole, and its time is not that of the price lists. */
  gifts: {
    path: '/mobile/personalProduct/queryAll',
    table: 'pxa_price_list_item',
    params: () => ({ userId: root.user.id }),
    refused: '价目表行获取失败:',
    timeless: true,
    from: { prodSubUnit: 'minUnit' },
    values: { priceListId: `''`, prodUnit: `'箱'`, prodNum: `''`, prodSubNum: `''`, price: `'0'`, subTransfer: `'1'` },
  },
} satisfies Record<string, Download>

let clock: Promise<boolean> | undefined

/** The phone's clock may have been changed since the start. Downloads that begin together ask once. */
const clockMeasured = () => (clock ??= measureClock().finally(() => (clock = undefined)))

let downloads = 0

/** How often heads have come or gone to the server. Lines that were asked for before may lack some of theirs. */
export const headsMoved = { direct: 0, sales: 0 }

/** What the answer to a download builds on. */
const baseOf = ({ lines }: Download): string => `${timesEmptied()} ${lines ? headsMoved[lines] : ''}`

/** Said where the data is there, but not the app itself. */
const NO_PAGES = '，但离线页面下载失败，请在网络良好时重试！'

/** A hundred thousand price lines over a weak line. */
const PATIENCE = 900_000

/**
 * Fetches one kind of data and puts it in the place of the rows with the same ids, all or nothing.
 * Answers false when there was nothing to store; the user has been told why.
 */
async function download(task: Download, request: DownloadRequest, tell: Tell = showAlert): Promise<boolean> {
  const { path, params, rows = 'result', refused, heads, mask, done } = task
  const into = `incoming_${++downloads}`
  const base = baseOf(task)
  let isWanted = true
  const uncover = () => mask && hideWaitModal()
  if (mask) showWaitModal()
  try {
    // Taken before the request: what changes on the server meanwhile comes with the next one.
    const time = (await clockMeasured()) ? getNowDateLong() : undefined
    const take = () => {
      isWanted = baseOf(task) === base && isStillSignedIn()
      if (isWanted && heads) headsMoved[heads]++
      return isWanted ? stored(task, into, request, time) : []
    }
    const exchange = loadInto({ into, rows, fields: fieldsOf(task) }, take, uncover)
    const reply = await http.get(path, params(request), { exchange, limit: PATIENCE })
    if (!reply.success) tell(refused + (reply.message ?? ''))
    else if (done && isWanted) void keepOwnFiles().then((isKept) => tell(isKept ? done : done + NO_PAGES))
    return reply.success
  } catch (failure) {
    uncover()
    const { cause, status } = failure as HttpFailure
    if (cause instanceof StoreFailure) tell(cause.message)
    else tell('系统错误！', status === 0)
    return false
  }
}

const fieldsOf = ({ table, from = {} }: Download): string[] => [
  ...new Set([...columnsOf(table), ...Object.values(from)]),
]

/** What makes the arrived rows part of the store. */
function stored(task: Download, into: string, { type, lastUpdated }: DownloadRequest, time: string | undefined): Statement[] {
  const { table, from = {}, values = {}, heads, lines, timeless } = task
  const columns = columnsOf(table)
  const worked: Record<string, string> = heads
    ? { ...values, upd_status: `iif(${ORDERS[heads].status} = 'New', 'N', upd_status)` }
    : values
  const sources = columns.map((column) => worked[column] ?? `"${from[column] ?? column}"`)
  return [
    ...(heads ? headsReplaced(heads, into, lastUpdated) : []),
    ...(lines ? linesReplaced(lines, into) : []),
    { sql: `DELETE FROM ${table} WHERE id IN (SELECT id FROM ${into})` },
    {
      // Of rows with the same id the last one counts.
      sql: `INSERT INTO ${table} (${columns.join()}) SELECT ${sources.join()} FROM ${into}
        WHERE rowid IN (SELECT max(rowid) FROM ${into} GROUP BY id) ORDER BY rowid`,
    },
    // By a wrong clock the next download would miss something; without a time it brings more than it need.
    ...(timeless || !time ? [] : downloadedAt(type, time)),
  ]
}

/** Takes lines away for the server's, and notes which of them this phone has made. */
const giveWay = (line: Table, where: string): Statement[] => [
  { sql: `INSERT INTO pxa_replaced SELECT tempId FROM ${line} WHERE id = '' AND (${where})` },
  { sql: `DELETE FROM ${line} WHERE ${where}` },
]

/**
 * All lines of an order whose head has changed give way together, and only now that the new ones are here. Those made on
 * this phone do so for any of their order: the server has them all.
 */
function linesReplaced(kind: OrderKind, into: string): Statement[] {
  const { head, line, lineHead, lineTempHead } = ORDERS[kind]
  const due = `(SELECT id FROM pxa_lines_due WHERE id NOT IN (SELECT id FROM pxa_unsent))`
  return [
    // Lines of an order with changes that have not been sent yet stay with it.
    { sql: `DELETE FROM ${into} WHERE ${lineHead} IN (SELECT id FROM pxa_unsent)` },
    ...giveWay(line, `${lineHead} IN ${due} OR (id = '' AND ${lineHead} IN (SELECT ${lineHead} FROM ${into}))`),
    { sql: `DELETE FROM pxa_lines_due WHERE id IN (SELECT id FROM ${head})` },
    // Left by an uploaded order whose copy never came back.
    {
      sql: `DELETE FROM ${line} WHERE ${lineTempHead} <> '' AND ${lineHead} NOT IN (SELECT id FROM ${head})
        AND ${lineTempHead} NOT IN (SELECT tempId FROM ${head})`,
    },
  ]
}

/** A head takes the place of the order on this phone that it was uploaded from, whose lines serve until its own are here. */
function headsReplaced(kind: OrderKind, into: string, since: string): Statement[] {
  const { head, line, lineHead, lineTempHead } = ORDERS[kind]
  const uploaded = `(SELECT tempId FROM ${into} WHERE tempId <> '')`
  return [
    {
      sql: `DELETE FROM ${into} WHERE id IN (SELECT id FROM pxa_unsent)
        OR tempId IN (SELECT id FROM pxa_unsent WHERE onServer = 'older')`,
    },
    { sql: `DELETE FROM pxa_unsent WHERE id IN (SELECT id FROM ${head} WHERE tempId IN ${uploaded})` },
    // Its lines may have come before it.
    ...giveWay(line, `${lineHead} IN (SELECT tempId FROM ${into} WHERE tempId <> '' AND id IN (SELECT ${lineHead} FROM ${line}))`),
    {
      sql: `UPDATE ${line} SET ${lineHead} = (SELECT id FROM ${into} WHERE tempId = ${line}.${lineTempHead}) WHERE ${lineTempHead} IN ${uploaded}`,
    },
    { sql: `INSERT INTO pxa_lines_due SELECT id FROM ${into} WHERE id NOT IN (SELECT id FROM pxa_lines_due)` },
    { sql: `INSERT INTO pxa_replaced SELECT tempId FROM ${head} WHERE id = tempId AND tempId IN ${uploaded}` },
    { sql: `DELETE FROM ${head} WHERE tempId IN ${uploaded}` },
    // The next download of lines must reach back as far as this one of heads, or theirs would not all come.
    ...DOWNLOADED_AS[line].map((type) => ({
      sql: 'UPDATE pxa_downLoad_date SET download = min(download, ?) WHERE type = ?',
      bind: [since, type],
    })),
  ]
}

const downloader = (task: Download) => (request: DownloadRequest, tell?: Tell) => download(task, request, tell)

export const downAccntData = downloader(DOWNLOADS.accounts)
export const downPxaBatch = downloader(DOWNLOADS.batch)
export const downPxaKaBatch = downloader(DOWNLOADS.kaBatch)
export const downPxaStock = downloader(DOWNLOADS.stock)
export const downPxaKaStock = downloader(DOWNLOADS.kaStock)
export const downPxaPsi = downloader(DOWNLOADS.psi)
export const downSaleOrderData = downloader(DOWNLOADS.saleOrders)
export const downSaleOrderItemData = downloader(DOWNLOADS.saleOrderLines)
export const downDirectOrderData = downloader(DOWNLOADS.directOrders)
export const downDirectOrderItemData = downloader(DOWNLOADS.directOrderLines)
export const downPriceListData = downloader(DOWNLOADS.priceLists)

/** In edition `corvel` the gift pool comes along. */
export async function downPriceListItemData(request: DownloadRequest, tell?: Tell): Promise<boolean> {
  const lines = download(DOWNLOADS.priceListLines, request, tell)
  const gifts = root.user.appId === 'corvel' ? download(DOWNLOADS.gifts, request, tell) : true
  return (await lines) && (await gifts)
}

interface Kind {
  run: typeof downAccntData
  acctType?: string
  /** The kind that can only follow when this one is stored. */
  next?: string
}

/** What can be downloaded by itself. */
const KINDS: Record<string, Kind> = {
  Store: { run: downAccntData, acctType: 'Store' },
  KAStore: { run: downAccntData, acctType: 'KAStore' },
  Dealer: { run: downAccntData, acctType: 'Dealer' },
  KA: { run: downAccntData, acctType: 'KA' },
  Batch: { run: downPxaBatch, acctType: 'Store' },
  KABatch: { run: downPxaKaBatch, acctType: 'KAStore' },
  Stock: { run: downPxaStock, acctType: 'Store' },
  KAStock: { run: downPxaKaStock, acctType: 'KAStore' },
  psi: { run: downPxaPsi, acctType: 'KAStore' },
  order: { run: downSaleOrderData, next: 'orderItem' },
  orderItem: { run: downSaleOrderItemData },
  directOrder: { run: downDirectOrderData, next: 'directOrderItem' },
  directOrderItem: { run: downDirectOrderItemData, next: 'KAPriceItem' },
  price: { run: downPriceListData },
  KAPrice: { run: downPriceListData },
  priceItem: { run: downPriceListItemData },
  KAPriceItem: { run: downPriceListItemData },
}

/** Brings one kind of data up to date, and what depends on it. */
export async function update(type: string, tell?: Tell): Promise<void> {
  const kind = KINDS[type]
  if (!kind) return
  void initDataBase()
  let lastUpdated: string
  try {
    lastUpdated = await queryDownLoadTime(type)
  } catch {
    return
  }
  const { run, acctType, next } = kind
  if ((await run({ type, lastUpdated, ...(acctType && { acctType }) }, tell)) && next) await update(next, tell)
}

const FULL: Record<string, string[]> = {
  qz: ['Store', 'Batch', 'Stock', 'order', 'price', 'priceItem'],
  corvel: ['KAStore', 'psi', 'KABatch', 'KAStock', 'directOrder', 'KAPrice'],
}

/** Brings all data of the user's edition up to date. */
export async function downAllData(say: Tell = showAlert): Promise<void> {
  // Without a network all of them fail alike; once is enough.
  const told = new Set<unknown>()
  const tell: Tell = (message, isSilence) => {
    if (told.has(message)) return
    told.add(message)
    say(message, isSilence)
  }
  const kinds = FULL[root.user.appId === 'qz' ? 'qz' : 'corvel']!
  await Promise.all(kinds.map((type) => update(type, tell)))
}
