/*
 * Lists the kinds of data that can be downloaded for offline use and lets the user refresh one of
 * them, or all at once. Each kind is a row of a table that names its download, its account type
 * and where its rows are kept. The controller picks the table by the user's appId, and after a
 * download it reads the times again so that the screen shows them.
 */
import { createStack, type PageStack } from '@/app/stack'
import { root } from '@/app/state'
import type { DownloadRequest } from '@/offline/downloads'
import type { Table } from '@/offline/tables'
import { downloadAll, store, upload } from './offlineData'

type Store = Awaited<ReturnType<typeof store>>
/**
 * The names of those store functions that take a DownloadRequest and promise a boolean. A misspelt
 * `run` in the tables below is therefore a type error, and offline[run] can be called without a
 * cast.
 */
type Download = { [K in keyof Store]: Store[K] extends (request: DownloadRequest) => Promise<boolean> ? K : never }[keyof Store]

/** A kind of offline data. `type` is the code under which the time of its last download is kept. */
export interface DataKind {
  name: string
  type: string
  run: Download
  acctType: string
  /** Where it is stored, and the two columns that tell a row from others. */
  table: Table
  shows: [string, string]
}

type Line = [name: string, type: string, run: Download, table: Table, ...shows: [string, string]]

/**
 * Spreads one acctType over a group of rows. The last two elements of a row are gathered into
 * `shows`.
 */
const kinds = (acctType: string, rows: Line[]): DataKind[] =>
  rows.map(([name, type, run, table, ...shows]) => ({ name, type, run, acctType, table, shows }))

const ACCOUNT = ['acctName', 'address'] as const
const BATCH = ['prodName', 'productDate'] as const
const LINE = ['prodName', 'price'] as const

/**
 * The first two kinds share a download and a table, so acctType and type are what tell them apart.
 * Store rows come in two groups to put the dealers second.
 */
const QZ = [
  ...kinds('Store', [['网点', 'Store', 'downAccntData', 'pxa_accnt', ...ACCOUNT]]),
  ...kinds('Dealer', [['客户', 'Dealer', 'downAccntData', 'pxa_accnt', ...ACCOUNT]]),
  ...kinds('Store', [
    ['批次数据表', 'batch', 'downPxaBatch', 'pxa_batch', ...BATCH],
    ['库存数据表', 'stock', 'downPxaStock', 'pxa_stock', 'prodName', 'collectDate'],
    ['订单头表', 'order', 'downSaleOrderData', 'pxa_sale_order', 'orderNo', 'dotName'],
    ['订单行表', 'orderItem', 'downSaleOrderItemData', 'pxa_sale_order_item', ...LINE],
    ['价目头表', 'price', 'downPriceListData', 'pxa_price_list', 'priceListName', 'startDate'],
    ['价目行表', 'priceItem', 'downPriceListItemData', 'pxa_price_list_item', ...LINE],
  ]),
]

const OTHERS = kinds('KAStore', [
  ['KA网点', 'kaStore', 'downAccntData', 'pxa_accnt', ...ACCOUNT],
  ['批次数据表', 'kaBatch', 'downPxaKaBatch', 'pxa_kaBatch', ...BATCH],
  ['库存数据表', 'kaStock', 'downPxaKaStock', 'pxa_kaStock', 'prodName', 'collectDate'],
  ['经销存数据表', 'psi', 'downPxaPsi', 'pxa_psi', 'prodName', 'quantityStock'],
  ['订单头表', 'kaOrder', 'downDirectOrderData', 'pxa_direct_order', 'orderNo', 'acctName'],
  ['订单行表', 'kaOrderItem', 'downDirectOrderItemData', 'pxa_direct_order_item', ...LINE],
  ['价目头表', 'kaPrice', 'downPriceListData', 'pxa_price_list', 'priceListName', 'startDate'],
  ['价目行表', 'kaPriceItem', 'downPriceListItemData', 'pxa_price_list_item', ...LINE],
])

/** The codes under which the full download keeps its times, where they are others. */
const FULL: Record<string, string> = {
  batch: 'Batch', stock: 'Stock', kaStore: 'KAStore', kaBatch: 'KABatch', kaStock: 'KAStock', kaOrder: 'directOrder',
  kaOrderItem: 'directOrderItem', kaPrice: 'KAPrice', kaPriceItem: 'KAPriceItem',
}

export interface OfflineData {
  offLineNavigator: PageStack
  offLineDataList: DataKind[]
  /** When each kind was last downloaded, by itself or with all others. */
  times: Record<string, string>
  update(kind: DataKind): Promise<void>
  updateMore(): Promise<void>
  saveData(): Promise<void>
  goOffLineDataDetail(kind: DataKind): void
}

export function offLineController(screen: OfflineData): void {
  screen.offLineNavigator = createStack()
  screen.offLineDataList = root.user.appId === 'qz' ? QZ : OTHERS
  screen.times = {}

  async function readTimes(): Promise<void> {
    const { queryDownLoadTime } = await store()
    // A time that can't be read becomes '', which sorts before every other string and so loses to
    // a time that is there.
    const timeOf = (type: string) => queryDownLoadTime(type).catch(() => '')
    for (const { type } of screen.offLineDataList) {
      // A kind missing from FULL keeps one code for both: 'batch' is read as 'batch' and 'Batch',
      // but 'psi' twice as 'psi'.
      const [alone, withAll] = await Promise.all([timeOf(type), timeOf(FULL[type] ?? type)])
      // This compares strings, so it relies on times whose text order is their order in time. With
      // '' for both, '' is shown.
      screen.times[type] = alone > withAll ? alone : withAll
    }
  }
  screen.update = async ({ type, acctType, run }) => {
    const offline = await store()
    // The tables may have been dropped in the settings.
    await offline.initDataBase()
    const lastUpdated = await offline.queryDownLoadTime(type).catch(() => undefined)
    // Only a failed read gives undefined here and stops the update. An empty time is not a failure
    // and goes into the request as it is.
    if (lastUpdated === undefined) return
    await offline[run]({ type, acctType, lastUpdated })
    await readTimes()
  }
  screen.updateMore = () => downloadAll().then(readTimes)
  screen.saveData = () => upload('direct', readTimes)
  screen.goOffLineDataDetail = (kind) => screen.offLineNavigator.pushPage('html/system/offLine.data.detail', kind)
  // Not awaited: the screen opens at once and its times fill in one by one.
  void readTimes()
}
