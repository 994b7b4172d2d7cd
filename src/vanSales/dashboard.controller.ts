/*
 * Runs the van sales dashboard: it loads the vans, chooses one, and fills the tabs with that van's
 * stock and sales, stock documents, orders and, for drivers, the daily report. The edition
 * supplies the folder, the stock path and the dealer parameters. The tabs take their van from
 * `currentSelectCarInfo`, and replies that arrive after it has changed are dropped. The tabs are
 * handed out only after the van list has been answered, since their queries need a van.
 */
import { showAlert } from '@/app/alert'
import { getNowDateLong1, getNowDateShort, isEmpty } from '@/app/helpers'
import { createStack, type PageStack } from '@/app/stack'
import type { DetailTab } from '@/components/tabs/DetailTabs.vue'
import { cents } from '@/goods/amounts'
import type { TwoUnits } from '@/goods/quantities'
import { pick } from '@/pickers/protocol'
import type { CarRow } from '@/pickers/rows'
import type { Envelope } from '@/services/http'
import { loaded, LOADING, pageInfo, queryNextPageInfo, queryInto, type LoadState, type PageInfo } from '@/services/page'
import { runQuery } from '@/services/query'
import type { StockDocument } from './stock/documents'
import { EDITIONS, type EditionName, type VanEdition } from './editions'
import type { StockRow, VanOrder } from './records'
import { reportController, type DailyReport } from './report.controller'

/** A van; the dealer's warehouses are records of the same kind. Without an id it stands for all vans. */
export interface Van extends CarRow {
  carCode?: string
  ownerName?: string
}

/** A product on board, and what was sold of it today. */
export interface OverviewRow extends Pick<TwoUnits, 'transfer' | 'subTransfer'> {
  prodId: string
  prodName: string
  prodUnit: string
  prodSubUnit: string
  /** In smallest units, both. */
  stockNum: number
  qty: number
  promoTotalAmount: number
}

export interface Dashboard extends DailyReport {
  vanEdition: VanEdition
  /**
   * Undefined until the vans have come, and also when there are none.
   */
  currentSelectCarInfo: Van | undefined
  /** Whether there are any vans is not known. */
  hasFailed: boolean
  /** The tab whose query ran last. */
  currentTitle: string
  PxaItemTabInfo: DetailTab[]
  carPinInfo: LoadState & { documentNum: number; orderTotalAmount: number; list: OverviewRow[] }
  stockHistoryPageInfo: PageInfo<StockDocument>
  carOrderPageInfo: PageInfo<VanOrder>
  /** What is being opened; nothing for a new document. */
  applyItem: StockDocument | undefined
  orderItem: VanOrder | undefined
  carPinNavigator: PageStack

  getCarList(): Promise<void>
  selectCar(): Promise<void>
  queryCarPin(): Promise<void>
  queryInventory(): void
  queryCarSalesList(date?: string): void
  searchMore(name: 'stockHistoryPageInfo' | 'carOrderPageInfo'): void
  gotoOrderDetail(order: VanOrder): void
  goNewOrder(): void
  goToApplyItem(row: StockDocument | undefined, type?: string): void
  goNewStock(): void
}

const NO_VAN = '没有车辆'

/** The page of each kind of document, below the edition's folder. */
const DOCUMENT_PAGES: Partial<Record<string, string>> = {
  CHECK: 'inventory.transaction.item', TRANSFER: 'inventory.transaction.item', 'CAR TAKE': 'car.take', 'CAR OUT': 'car.out',
}

/**
 * Sales start at 0, so that `withSales` can add to them.
 */
const onBoard = (row: StockRow): OverviewRow => ({
  prodId: row.prodId, prodName: row.prodName, stockNum: row.totalNum, transfer: row.maxTransferCount, prodUnit: row.maxUnit,
  subTransfer: row.minTransferCount, prodSubUnit: row.minUnit, qty: 0, promoTotalAmount: 0,
})

/** Adds what was sold today. Of products that are sold out there was no row. */
export function withSales(stock: OverviewRow[], sold: readonly OverviewRow[]): OverviewRow[] {
  // A Map keeps the order of insertion: stock rows stay where they were, and products that are
  // sold out follow them.
  const rows = new Map(stock.map((row) => [row.prodId, row]))
  for (const sale of sold) {
    const row = rows.get(sale.prodId)
    // The stock number is taken from the sale, while quantities add up. A row with `qty` 0 and
    // sales of '2' and 3 ends at 5; without `Number` the '2' would be joined on as text. The row
    // is copied, so the caller's list stays as it was.
    rows.set(sale.prodId, row ? {
      ...row, stockNum: sale.stockNum, qty: row.qty + Number(sale.qty), promoTotalAmount: cents(cents(row.promoTotalAmount) + cents(sale.promoTotalAmount)),
    } : sale)
  }
  return [...rows.values()]
}

export function dashboardController(screen: Dashboard, name: EditionName): void {
  const edition = (screen.vanEdition = EDITIONS[name])
  // One stack serves the dashboard's own pages and the van picker.
  const stack = createStack()
  // A function, because the queries write into what it returns: each use needs an object and a
  // list of its own.
  const noFigures = () => ({ documentNum: 0, orderTotalAmount: 0, list: [], ...loaded(false) })
  Object.assign(screen, {
    currentSelectCarInfo: undefined, hasFailed: false, currentTitle: '车销概况', PxaItemTabInfo: [], carPinInfo: noFigures(), carPinNavigator: stack,
    stockHistoryPageInfo: pageInfo(''), carOrderPageInfo: pageInfo(''), applyItem: undefined, orderItem: undefined,
  })
  const page = (path: string) => stack.pushPath(`${edition.folder}/${path}`)

  /** The van that a tab is about; without one the user is told. */
  function vanFor(title: string): Van | undefined {
    // Noted even when there is no van, so that `selectCar` can run this tab's query once one is
    // picked.
    screen.currentTitle = title
    if (!screen.currentSelectCarInfo) showAlert(NO_VAN)
    return screen.currentSelectCarInfo
  }
  /** A reply for another van comes too late. */
  const isChosen = ({ id }: Van) => screen.currentSelectCarInfo?.id === id

  screen.queryCarPin = async () => {
    const van = vanFor('车销概况')
    if (!van) return
    screen.carPinInfo = { ...screen.carPinInfo, ...LOADING }
    // Read back from the screen, so that on a reactive one the later assignment is noticed. If
    // another query has put a new object in its place by then, a failure is marked on the old one
    // and doesn't show.
    const asked = screen.carPinInfo
    const stock = await runQuery<StockRow[]>({ path: edition.stock, params: { headId: van.id, ...edition.dealer() }, name: 'van stock' })
    // Without an answer only the last question has failed; the others are superseded.
    if (!stock) return void Object.assign(asked, loaded(true))
    // The user may have changed vans during the wait. The same check follows the second request.
    if (!isChosen(van)) return
    // The stock is shown before the sums are asked for. If those fail, the list stays, with
    // nothing sold.
    screen.carPinInfo = { ...screen.carPinInfo, ...loaded(false), list: stock.result.map(onBoard) }
    const sums = await runQuery<unknown, Envelope & { result1?: { orderTotalNum: number; orderTotalAmount: number }; result2?: OverviewRow[] }>({
      path: '/qz/carSalesOrder/querySumData',
      body: {
        repertoryId: van.id, filterType: 'dayFilter', filterParm1: getNowDateLong1().slice(0, 10), isArrearsFlag: false, orderType: 'Car Order', orderStatus: 'Closed',
        ...edition.dealer(),
      },
      refused: '请求失败:',
      failed: '系统错误！',
    })
    if (!sums || !isChosen(van)) return
    const { result1, result2 = [] } = sums
    screen.carPinInfo = {
      ...screen.carPinInfo, documentNum: result1?.orderTotalNum ?? 0, orderTotalAmount: result1?.orderTotalAmount ?? 0, list: withSales(screen.carPinInfo.list, result2),
    }
  }

  screen.queryInventory = () => {
    const van = vanFor('库存单据')
    // The whole slot is replaced; `searchMore` later goes on from what stands in it.
    if (van) queryInto(screen, 'stockHistoryPageInfo', pageInfo('/qz/invTransfer/queryByExamplePage', { carId: van.id, ...edition.dealer() }))
  }

  screen.queryCarSalesList = (date = '') => {
    const van = vanFor('车销订单')
    if (!van) return
    const params = { orderStatus: '', orderType: 'Car Order', repertoryId: van.id, submitDate: date, ...edition.scope() }
    queryInto(screen, 'carOrderPageInfo', pageInfo('/qz/carSalesOrder/queryByExamplePage', params))
  }
  screen.searchMore = (list) => void Object.assign(screen, { [list]: queryNextPageInfo<unknown>(screen[list]) })

  // Has to come before the tabs are built: they take `screen.queryDaliyReport` as it is at that
  // moment, and it isn't assigned here.
  reportController(screen, vanFor, isChosen)
  const tab = (name: string, iconValue: string, url: string, initFunction: () => unknown): DetailTab => ({
    name, iconValue, url: `${edition.folder}/${url}`, initFunction,
  })
  // The orders are wrapped in a function so that the tab opens them without a date, whatever it is
  // called with.
  const tabs = [
    tab('车销概况', 'truck', 'car.pin.general', screen.queryCarPin),
    tab('库存单据', 'inbox', 'Inventory.documents', screen.queryInventory),
    tab('车销订单', 'file', 'car.sales.order', () => screen.queryCarSalesList()),
    ...(edition.isDriver ? [tab('销售日报', 'wallet', 'daliy.sales.report', screen.queryDaliyReport)] : []),
  ]

  screen.getCarList = async () => {
    const params = { currentCount: 0, searchText: '', status: 'In Use', inventoryType: 'Dealer Car Werehouse', totalFlag: false, ...edition.scope() }
    const reply = await runQuery<Van[]>({ path: '/qz/carInfo/queryByExamplePage', params, refused: '获取车辆失败:', failed: '系统错误！', name: 'vans' })
    // Keeps a failed request apart from an empty answer, which also leaves no van chosen. After a
    // failure the van and the tabs stay as they were.
    screen.hasFailed = !reply
    if (!reply) return
    const [first] = reply.result ?? []
    // A driver with vans A and B gets A; other editions start with the entry for all vans. An
    // empty list gives undefined, and the tabs then tell the user that there is no van.
    screen.currentSelectCarInfo = first && (edition.isDriver ? first : { id: '', carNumber: '', warehouseName: '全部', acctName: '' })
    // The first tab asks at once: by now it is known for which van.
    screen.PxaItemTabInfo = tabs
  }
  void screen.getCarList()

  screen.selectCar = async () => {
    const van = (await pick('car.pick', stack, { currentSelectCar: screen.currentSelectCarInfo?.id })) as Van | undefined
    // Nothing picked, or the same van again: what is shown stays, and nothing is asked anew.
    if (!van || screen.currentSelectCarInfo?.id === van.id) return
    // Set before the tab's query runs, because `vanFor` reads it. From here on `isChosen` turns
    // away replies for the former van.
    screen.currentSelectCarInfo = van
    // Those of the van before would stand there if the new ones can't be had.
    screen.carPinInfo = noFigures()
    screen.forgetReport(screen.currentTitle === '销售日报' ? getNowDateShort() : screen.currentDate.data)
    // Only the tab whose query ran last is asked again.
    tabs.find((one) => one.name === screen.currentTitle)?.initFunction?.()
  }

  screen.gotoOrderDetail = (order) => {
    // Set before the page is pushed, so that it is there when the page opens.
    screen.orderItem = order
    page('car.order.item')
  }
  screen.goNewOrder = () => (screen.currentSelectCarInfo ? page('car.order.new') : showAlert(NO_VAN))
  // An existing row opens by its `storageType`: 'CAR OUT' leads to `car.out` in the edition's
  // folder. For a new document the caller gives the type and no row. A type without a page does
  // nothing.
  screen.goToApplyItem = (row, type = row?.storageType ?? '') => {
    const path = DOCUMENT_PAGES[type]
    if (!path) return
    // Goods can't be moved to or from all vans at once.
    if (!row && isEmpty(screen.currentSelectCarInfo?.id)) return showAlert(NO_VAN)
    screen.applyItem = row
    page(path)
  }
  // Stricter than `goNewOrder`, which is content with the entry for all vans: this one needs a
  // particular van.
  screen.goNewStock = () => (isEmpty(screen.currentSelectCarInfo?.id) ? showAlert(NO_VAN) : page('car.pin.item'))
}
