// @vitest-environment node
import './test.page'
import type { FastifyInstance } from 'fastify'
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { getNowDateShortn } from '@/app/helpers'
import { localLog } from '@/app/log'
import { createStack } from '@/app/stack'
import { root } from '@/app/state'
import { keypadPickController, type KeypadPick, type PickOpener } from '@/goods/keypadPick'
import type { SalesLine } from '@/goods/orderLines'
import * as phone from '@/offline/sqliteService'
import { MemoryWorker } from '@/platform/database.memory'
import { setItem } from '@/platform/storage'
import type { Account } from '@/services/account'
import type { MenuItem, User } from '@/services/auth'
import { http, installSend, transport } from '@/services/http'
import { open, said } from '@/test.kit'
import { buildServer } from '../server/app'
import { signIn } from '../server/test.client'
import { directOrderNewController, type NewDirectOrder, type NewOrderOpener } from './orders/direct/new.controller'
import { SOURCES } from './orders/direct/pickers'
import type { DirectOrder, KaStore } from './orders/direct/rules'
import { KINDS } from './orders/offline/all'
import { offlineGoodsController, type OfflineGoods } from './orders/offline/goods.controller'
import { storedOrderController as offlineOrderController, type OfflineOrder, type StoredOpener } from './orders/offline/order.controller'
import { storedOrderController, type StoredOrder } from './orders/sales/item.controller'
import { newOrderController, type NewSalesOrder } from './orders/sales/new.controller'
import { ofOutlet, type SalesOrder } from './orders/sales/order'
import { EDITIONS } from './vanSales/editions'
import { newVanOrderController, type NewVanOrder } from './vanSales/orders/newOrder.controller'
import type { VanLine, VanOrder } from './vanSales/records'

// The screens of everybody who handles an order, over the demo server: all of them must see the same amount.

const OUTLET = 'ST-00007'
type Rec = Record<string, unknown>

/**
 * One server and one store in memory serve all tests of the file. Orders pile up in it, which is
 * why the tests compare figures before and after instead of expecting totals.
 */
let app: FastifyInstance
/**
 * The cookie of whoever holds the phone. The stubbed `fetch` reads it at each request, so `be`
 * takes effect at once.
 */
let headers = {}
const people: Record<string, Awaited<ReturnType<typeof signIn>>> = {}

beforeAll(async () => {
  app = await buildServer({ dataDir: ':memory:' })
  for (const login of ['ZHANGWEI', 'CHENJIE', 'WANGFANG']) people[login] = await signIn(app, login)
})
afterAll(() => app.close())

beforeEach(() => {
  vi.stubGlobal('Worker', MemoryWorker)
  // Requests of the screens go straight into the server in this process. Paths without `/action`
  // get it in front, and the cookie of the present user is spread last, so it wins over a header
  // of the same name.
  vi.stubGlobal('fetch', async (address: string, { method = 'GET', body, headers: sent }: RequestInit = {}) => {
    const { pathname, search } = new URL(address, 'http://server')
    const url = pathname.startsWith('/action') ? pathname + search : `/action${pathname}${search}`
    const reply = await app.inject({ method: method as 'GET', url, headers: { ...(sent as object), ...headers }, ...(body ? { payload: String(body) } : {}) })
    return new Response(reply.body, { status: reply.statusCode })
  })
  installSend(transport)
  root.WORKSPACE_MENU_ITEMS = ['order', 'dmsOrder', 'directOrder'].map((code) => ({ code, path: `html/${code}` }) as MenuItem)
})

/** From now on this one holds the phone. */
function be(login: string): void {
  // Cookie, `root.user` and the stored user have to change together; otherwise the screens would
  // act for one person while the server answers another.
  headers = people[login]!.headers
  root.user = { list: [], ...people[login]!.reply.result } as unknown as User
  setItem('Quor_User_json_string', JSON.stringify(root.user))
}
/**
 * The large page keeps a new order from falling onto a second page; a `pageSize` among the
 * parameters would replace it.
 */
const ask = async (path: string, params: Rec = {}) => (await http.get<Rec[]>(path, { pageSize: 500, ...params })).result
const by = (rows: Rec[], field: string, value: unknown) => rows.find((row) => row[field] === value)
/** What the user was told since the last time. */
function told(...texts: string[]): void {
  expect(said()).toEqual(texts)
  // Emptied in place, because other modules hold the same array. It happens only after the check
  // has passed, so a failed check can be repeated on the same messages.
  localLog.length = 0
}

/** 25 pieces at 2 yuan each. */
const goods = (): SalesLine => ({
  id: '', prodId: 'PR-1001', prodCode: '1001', prodName: '纯牛奶', prodNum: 1, transfer: 24, prodSubNum: 1, subTransfer: 1, price: 2,
  dataOperationType: 'new',
})

const outlet = async () => (await http.get<Account>('/qz/accounts/queryById', { id: OUTLET })).result
const salesOrders = () => ask('/mobile/order/queryByExamplePage', { dotId: OUTLET }) as unknown as Promise<SalesOrder[]>

/**
 * Counts across the tests of the file, so that the five forms of the table below get the seconds
 * 01 to 05.
 */
let forms = 0
async function enter(orderType = 'Sales Order', status: 'New' | 'Submitted' = 'Submitted') {
  be('ZHANGWEI')
  // The ids known beforehand are kept, since the new order is recognised at the end as the one
  // that is not among them.
  const before = new Set((await salesOrders()).map(({ id }) => id))
  const screen = open((each: NewSalesOrder) => newOrderController(each, 'staff'))
  // Of forms opened in the same second the server would take one for the other.
  Object.assign(screen.orderItem, ofOutlet(await outlet()), { orderType, newOrderDate: `2024-05-20 08:00:0${++forms}` })
  screen.salesOrderItem = [goods()]
  await screen.saveOrder(status)
  told(status === 'New' ? '保存成功' : '提交成功')
  return (await salesOrders()).find(({ id }) => !before.has(id))!.id
}

/** An order of 25 pieces that somebody has agreed on at a price. */
async function agree(promoPrice: string) {
  be('ZHANGWEI')
  // With 25 pieces a `promoPrice` of 1.55 makes 38.75, and one of 0 makes the whole order a gift.
  // The normal price of 2 stays beside it.
  const opportunity = { id: `OP-${promoPrice}`, optyName: '早餐奶', accntId: OUTLET, prodList: [{ prodId: 'PR-1001', price: 2, promoPrice, qty: 25 }] }
  await http.post('/mobile/opty/upsert', opportunity)
  return (await http.post<SalesOrder>('/mobile/opty/optyGenerateOrder', opportunity)).result.id
}

async function openStored(id: string, edition: 'staff' | 'dealer') {
  // The list is asked for as the present user, so `be` has to come first, and the order must be
  // visible to that person.
  const orderItem = (await salesOrders()).find((order) => order.id === id)!
  const screen = open((each: StoredOrder) => storedOrderController(each, edition), { orderItem, security: 'my' } as Partial<StoredOrder>)
  // The page starts out locked or becomes editable only after some loading; changing or saving it
  // earlier would not test what a user can do.
  await vi.waitFor(() => expect(screen.ItemPageIsReadOnly).toBe(false))
  return screen
}

/** The dealer asks for 1.50 in place of 2 yuan, without taking the order on. */
async function lower(id: string) {
  be('CHENJIE')
  const screen = await openStored(id, 'dealer')
  // 25 pieces at 1.50 make 37.50 from here on. The price is text, as typed into a field.
  screen.orderItem.salesOrderItem[0]!.minUnitprice = '1.50'
  await screen.saveOrder('New')
  told('操作成功！')
  return id
}

/** Ten pieces more, on a phone without a network, that go to the server later. */
async function addOffline(id: string) {
  be('ZHANGWEI')
  await phone.initDataBase()
  // The phone's database may still hold the orders of the previous case, so it is emptied before
  // the download.
  await phone.clearDataBase()
  await phone.downSaleOrderData({ type: 'order', lastUpdated: '' })
  await phone.downSaleOrderItemData({ type: 'orderItem', lastUpdated: '' })
  // Read from the phone and not from the server, so this also checks that the lowered price came
  // along with the download.
  const orderItem = (await phone.querySaleOrderData({ acctId: OUTLET })).find((order) => order.id === id)!
  type Screen = OfflineOrder & StoredOpener & { orderItem: { salesOrderItem: SalesLine[] } }
  const screen = open((each: Screen) => offlineOrderController(each, KINDS.sales), { orderItem, security: 'my' } as object)
  await vi.waitFor(() => expect(screen.ItemPageIsReadOnly).toBe(false))
  // The line has one big unit of 24 and now 11 single pieces, 35 in place of 25. At 1.50 each that
  // makes 52.50.
  screen.orderItem.salesOrderItem[0]!.prodSubNum = 11
  await screen.saveOrder('New')
  const [line] = await phone.querySaleOrderItemData(orderItem)
  // Sale and return both pass here, so only the size is compared; the sign is checked later on the
  // server's list.
  expect(Math.abs(Number(line!.promoTotalAmount))).toBeCloseTo(52.5)
  await phone.uploadOrders('sales', () => {})
  // Two messages are expected, because nothing was checked between saving on the phone and
  // uploading.
  told('操作成功', '上传成功!')
  return id
}

/** What everybody sees of the outlet's money, before and after an order of it. */
async function standing() {
  // Receivables and statement are asked for as the dealer, the reports as the salesman. The
  // salesman stays signed in afterwards, and the van test builds on that.
  be('CHENJIE')
  const [receivable, sold] = [
    by(await ask('/qz/Receivable/queryByExamplePage', { acctType: 'dot' }), 'storeId', OUTLET)!,
    await ask('/qz/carSalesOrder/queryAll', { dotId: OUTLET }),
  ]
  be('ZHANGWEI')
  // The reports are asked for closed orders only, so an order shows up in them after its last step
  // and not before.
  const closed = { status: 'Closed' }
  // The reports know the outlet by its code, not by its id, so the code is taken from the
  // receivable.
  const report = by(await ask('/mobile/SaleAndCarOrder/queryStoreSalesVolume', closed), 'acctCode', receivable.storeCode)
  const products = by(await ask('/mobile/SaleAndCarOrder/queryProductSalesVolume', closed), 'prodCode', '1001')
  // The last row stands for today, so the days have to come in ascending order.
  const today = (await ask('/mobile/SaleAndCarOrder/queryDateSalesVolume', closed)).at(-1)!
  const sum = (field: string) => sold.reduce((all, row) => all + Number(row[field]), 0)
  // An outlet or product without closed orders may have no row yet, which counts as 0. Otherwise
  // the first order would have nothing to be compared with.
  return {
    receivable: receivable.receivabelAmount, debt: receivable.oweAmount, statement: sum('afterAmount'), open: sum('uncheckedCash'),
    storeReport: report?.orderStoreAmount ?? 0, productReport: products?.orderProdAmount ?? 0, dayReport: today.orderDateAmount,
  } as Rec as Record<string, number>
}

async function hasMoved(before: Record<string, number>, amount: number): Promise<void> {
  const after = await standing()
  // Differences are compared as text with two decimals, so that the remainders of floating-point
  // subtraction don't matter.
  const moved = Object.entries(after).map(([where, now]) => [where, (now - before[where]!).toFixed(2)])
  // Each figure must have moved by the same amount, and a failure names those that did not.
  expect(moved).toEqual(Object.keys(before).map((where) => [where, amount.toFixed(2)]))
}

// Each case makes an order and returns its id. 25 pieces at 2 make 50, at 1.55 they make 38.75 and
// at 1.50 they make 37.50; 35 pieces at 1.50 make 52.50. Returns come to the same with a minus.
test.each([
  ['a sale', () => enter(), 50],
  ['a return', () => enter('Return Sales Order'), -50],
  ['an agreed price', () => agree('1.55'), 38.75],
  ['a gift', () => agree('0'), 0],
  ['a price lowered by the dealer', async () => lower(await enter('Sales Order', 'New')), 37.5],
  ['the same, changed without a network', async () => addOffline(await lower(await enter('Sales Order', 'New'))), 52.5],
  ['a return, changed without a network', async () => addOffline(await lower(await enter('Return Sales Order', 'New'))), -52.5],
])('%s comes to the same for salesman, dealer, receivables, statement and reports', async (_kind, make, amount) => {
  // Has to be taken before the order is made, as the figures of the store carry over from case to
  // case.
  const before = await standing()
  const id = await make()
  // Asks anew at each call and as the present user, so the same function serves both people below.
  const listed = async () => (await salesOrders()).find((order) => order.id === id)
  expect(await listed()).toMatchObject({ afterAmount: amount })
  be('CHENJIE')
  for (const status of ['Approval', 'Shipment', 'Closed']) {
    // The order is opened afresh for each step, so every status starts from what the server has
    // stored and not from what the last screen still holds.
    const screen = await openStored(id, 'dealer')
    // His page shows what it comes to, without a sign.
    expect(Number(screen.orderItem.actualAmount)).toBe(Math.abs(amount))
    await screen.saveOrder(status)
    told('操作成功！')
  }
  for (const login of ['CHENJIE', 'ZHANGWEI']) {
    be(login)
    // Unlike the dealer's page, the list gives both amounts with their sign.
    expect(await listed()).toMatchObject({ afterAmount: amount, actualAmount: amount })
    // Matching against an array of one also makes sure that the changes have not left a second
    // line behind.
    expect(await ask('/mobile/orderItem/queryAll', { orderId: id })).toMatchObject([{ promoTotalAmount: amount }])
  }
  await hasMoved(before, amount)
})

const VAN = { id: 'CAR-DL-01-1', warehouseName: '1号车', acctId: 'DL-01' }
// What is paid, the driver decides.
test.each(
  [['Car Order', 10], ['Car Order', 8.01], ['Return Car Order', -10]] as const
)('%s of %s comes to the same for driver, dealer, receivables, statement and reports', async (orderType, amount) => {
  // Leaves ZHANGWEI signed in, who is the driver in what follows.
  const before = await standing()
  const above = { carPinNavigator: createStack(), vanEdition: EDITIONS.driver, currentSelectCarInfo: VAN, queryCarPin: () => undefined }
  const screen = open<NewVanOrder>(newVanOrderController, {}, above)
  const { acctName: dotName } = await outlet()
  Object.assign(screen.orderItem, { orderType, dotId: OUTLET, dotName, payMethod: 'Acount' } satisfies Partial<VanOrder>)
  await Promise.resolve()
  // Overrides the 25 pieces of `goods` with five single ones. The id is built from the case and
  // the item type, so that lines of different cases don't collide in the shared store.
  const line = (itemType: VanLine['itemType'], price: number): VanLine => ({
    ...goods(), id: `${orderType}-${amount}-${itemType}`, itemType, price, prodNum: 0, prodSubNum: 5,
  })
  // Five pieces at 2 and five for nothing make 10.
  screen.salesOrderItem = [line('Sales Products', 2), line('Gift Products', 0)]
  // The screen works out the amount by itself after the lines are set. Waiting for it keeps that
  // result from replacing the amount entered next.
  await vi.waitFor(() => expect(screen.orderItem.afterAmount).toBe('10.00'))
  // The driver enters the amount without a sign, so a return of -10 is typed as 10.00; the order
  // type makes it negative.
  screen.orderItem.afterAmount = Math.abs(amount).toFixed(2)
  await screen.saveOrder('Closed')
  told('提交成功!')
  for (const login of ['CHENJIE', 'ZHANGWEI']) {
    be(login)
    const order = by(await ask('/qz/carSalesOrder/queryByExamplePage'), 'id', screen.orderItem.id)
    // The total keeps the value of the goods while the other is what was paid: 8.01 and 10 in the
    // second case, -10 and -10 for the return.
    expect([order!.afterAmount, order!.orderTotalAmount].map(Number)).toEqual([amount, Math.sign(amount) * 10])
  }
  // What counts everywhere is the amount paid, so the second case moves the figures by 8.01 and
  // not by 10.
  await hasMoved(before, amount)
})

test('gifts of a KA store cost the same with a network and without, and so they stand in the report', async () => {
  be('WANGFANG')
  const store = by(await ask('/qz/accounts/queryAllAcctPage', { acctType: 'KAStore', security: 'my' }), 'priceListId', 'PL-KA-01') as unknown as KaStore
  // A store without a row in the report counts as 0.
  const amounts = async () => Number(by(await ask('/mobile/QzReport/queryStoreDirectCount'), 'acctId', store.id)?.orderStoreAmount ?? 0)
  const before = await amounts()
  const form = open<NewDirectOrder & NewOrderOpener>(directOrderNewController, { currentNavigator: createStack(), selectOrderDot: store })
  Object.assign(form.orderItem, { orderType: 'Gift Order', orderTypeVal: '赠品订单', orderMainType: 'Gift Order', shipDate: getNowDateShortn(1) })
  type Picker = KeypadPick & PickOpener<DirectOrder>
  const picker = open((each: Picker) => keypadPickController(each, SOURCES.gifts), {}, form)
  picker.initData()
  await vi.waitFor(() => expect(picker.orderProdPageInfo.list).not.toHaveLength(0))

  await phone.initDataBase()
  await phone.clearDataBase()
  await http.post('/mobile/personalProduct/insertProduct', {})
  await phone.downAccntData({ type: 'KAStore', acctType: 'KAStore', lastUpdated: '' })
  await phone.downPriceListItemData({ type: 'KAPriceItem', lastUpdated: '' })
  // Works on the same order as the picker above, so both lists are priced for the same store.
  const offline = open((each: OfflineGoods) => offlineGoodsController(each, 'gifts'), { orderItem: form.orderItem } as object)
  await vi.waitFor(() => expect(offline.orderProdPageInfo.list).not.toHaveLength(0))
  // Sorted and turned into numbers, because the two sources may differ in order and in the type of
  // the price, but not in products or values.
  const prices = (rows: { prodId: string; price?: unknown }[]) => rows.map(({ prodId, price }) => [prodId, Number(price)]).sort()
  expect(prices(picker.orderProdPageInfo.list)).toEqual(prices(offline.orderProdPageInfo.list))

  // Gifts that the store's price list lacks cost 0, and five of those would come to 0 whatever was
  // calculated. So one with a price is taken.
  const gift = picker.orderProdPageInfo.list.find(({ price }) => Number(price) > 0)!
  gift.prodSubNum = 5
  picker.saveProd()
  // `saveProd` is not awaited, so the check is repeated until both messages are there; `told`
  // leaves the log alone as long as it fails.
  await vi.waitFor(() => told('离线数据更新成功', '保存成功'))
  const order = by(await ask('/mobile/directOrder/queryByExamplePage', { security: 'my' }), 'id', form.orderItem.id)!
  expect(Number(order.totalPrice)).toBeCloseTo(5 * Number(gift.price))
  // The report must have grown by just this order, whatever the store had ordered before.
  expect((await amounts()) - before).toBeCloseTo(Number(order.totalPrice))
})
