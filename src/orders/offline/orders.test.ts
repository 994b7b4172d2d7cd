import { beforeEach, expect, test, vi } from 'vitest'
import { getDateForNDay, getNowDateShort, getNowDateShortn } from '@/app/helpers'
import { root } from '@/app/state'
import type { OrderLine } from '@/goods/orderLines'
import { menu } from '@/navigation/container'
import type { LineKeys } from '@/offline/kinds'
import * as phone from '@/offline/sqliteService'
import { insertRecord, transact } from '@/offline/store'
import { memoryFiles, MemoryWorker } from '@/platform/database.memory'
import { setItem } from '@/platform/storage'
import type { MenuItem } from '@/services/auth'
import type { Lov } from '@/services/lov'
import { ok, open, said, server, settled } from '@/test.kit'
import type { SalesOrder } from '../sales/order'
import { KINDS } from './all'
import type { OfflineDirectOrder, StoreOpener } from './direct'
import { offlineGoodsController, type OfflineGoods, type Source } from './goods.controller'
import { getSecurity, offlineOrdersController, type OfflineOrders } from './list.controller'
import { newOrderController, storedOrderController, type OfflineOrder, type StoredOpener } from './order.controller'

vi.stubGlobal('Worker', MemoryWorker)
const STORE = { id: 'KS-1', acctType: 'KAStore', acctName: '家和', acctCode: 'K1', acctParentId: 'K9', priceListId: 'PL' }
const TODAY = getDateForNDay(0)
const price = (id: string, more = {}) => ({
  id, prodId: id, prodName: id, prodUnit: 'Case', prodNum: 1, transfer: 12, prodSubUnit: 'Box', prodSubNum: 1, subTransfer: 1, price: '0.333',
  startDate: '2020-01-01', ...more,
})

beforeEach(async () => {
  Object.assign(root.user, { appId: 'corvel', marketingCenterType: 'FreshSalesCenter', marketingCenter: '' })
  setItem('Quor_User_json_string', JSON.stringify(root.user))
  root.WORKSPACE_MENU_ITEMS = ['order', 'directOrder'].map((code) => ({ code, path: `html/${code}/list` }) as MenuItem)
  menu.setMainPage('html/form')
  await phone.initDataBase()
  await phone.clearDataBase()
  await transact([
    insertRecord('pxa_accnt', STORE),
    insertRecord('pxa_price_list_item', price('M', { priceListId: 'PL' })),
    insertRecord('pxa_price_list_item', price('N', { priceListId: 'PL', endDate: getDateForNDay(-1) })),
    insertRecord('pxa_price_list_item', price('G1', { prodId: 'M', price: '0' })),
    insertRecord('pxa_price_list_item', price('G2', { price: '0' })),
  ])
})

type Screen<O> = OfflineOrder & StoredOpener & { orderItem: O }
const openDirect = () =>
  open((screen: Screen<OfflineDirectOrder>) => newOrderController(screen, KINDS.direct), { selectOrderDot: STORE } as Partial<StoreOpener> as object)
async function openStored<O = OfflineDirectOrder>(kind: keyof typeof KINDS, order: object, security = 'my') {
  const screen = open((screen: Screen<O>) => storedOrderController(screen, KINDS[kind]), { orderItem: order, security } as object)
  await vi.waitFor(() => expect(Object.values(screen.orderItem as object).find(Array.isArray)).not.toHaveLength(0))
  return screen
}
async function openGoods(above: object, source: Source) {
  const screen = open((screen: OfflineGoods) => offlineGoodsController(screen, source), {}, above)
  await vi.waitFor(() => expect(screen.orderProdPageInfo.endMessage).not.toBe(''))
  return screen
}
/** What the phone has of today's orders of KA stores. */
async function kept() {
  const [head] = await phone.queryDirectOrderData()
  return { head: head!, lines: head ? await phone.queryDirectOrderItemData(head) : [] }
}
async function saveDirect(prodNum: string | number = 1, prodSubNum: string | number = 15) {
  const goods = await openGoods(openDirect(), 'goods')
  Object.assign(goods.orderProdPageInfo.list[0]!, { prodNum, prodSubNum })
  goods.saveProd()
  await vi.waitFor(() => expect(menu.path).toBe('html/directOrder/list'))
  menu.setMainPage('html/form')
  return kept()
}

test('goods that get a count are kept with their order at once, in as many big units as they fill', async () => {
  const { head, lines } = await saveDirect()
  expect(head).toMatchObject({
    acctId: 'KS-1', parentAcctId: 'K9', shipDate: getNowDateShortn(1), status: 'New', upd_status: 'N', submitter: '张伟', tempId: head.id,
  })
  expect(head.created.slice(0, 10)).toBe(TODAY)
  expect(lines).toMatchObject([{
    id: '', prodId: 'M', prodNum: '2', prodSubNum: '3', orderQty: '27', shipQty: '27', prodTotalAmount: '8.99', headId: head.id, tempHeadId: head.id,
    minUnit: 'Box', orderStatus: 'New', dataOperationType: 'new',
  }])
  expect(Number(lines[0]!.afterAmount)).toBeCloseTo(8.991)
  expect([said(), await phone.countUnsentOrders()]).toEqual([['操作成功'], 1])
})

test('gifts are the whole pool, at the prices of the store where it has them', async () => {
  const goods = await openGoods(openDirect(), 'gifts')
  expect(goods.orderProdPageInfo.list.map(({ prodId, price }) => [prodId, price]).sort()).toEqual([['G2', '0'], ['M', '0.333']])
  goods.saveProd()
  expect(said()).toEqual(['请至少选择一条产品信息'])
})

test('every order of a KA store is bound to a day, whatever its type', async () => {
  const screen = openDirect()
  Object.assign(screen.orderItem, { orderType: 'Gift Order', orderItemList: [price('M')], shipDate: getNowDateShort() })
  await screen.saveOrder('New')
  screen.orderItem.shipDate = getNowDateShortn(4)
  await screen.saveOrder('New')
  expect(said()).toEqual(['期望发货日期不能早于或等于当前日期', '当前营销中心期望发货日期不可超过三天'])
  expect(await phone.countUnsentOrders()).toBe(0)
})

test('two taps and a second save leave one order, with the lines it had', async () => {
  const { head } = await saveDirect()
  const screen = await openStored('direct', head)
  screen.orderItem.orderItemList[0]!.prodNum = '5'
  await Promise.all([screen.saveOrder('New'), screen.saveOrder('New')])
  expect(await phone.countUnsentOrders()).toBe(1)
  const { head: now, lines } = await kept()
  expect([now.created, lines.map(({ orderQty }) => orderQty)]).toEqual([head.created, ['63']])
})

test('a line that is taken off a direct order stays marked for the server, and the others keep true amounts', async () => {
  const { head, lines: [line] } = await saveDirect()
  await phone.saveDirectOrderItemData([{ ...line, tempId: 'second', prodId: 'Z' } as LineKeys])
  const screen = await openStored('direct', head)
  const [first, second] = screen.orderItem.orderItemList
  first!.prodNum = 10
  const stuck = `CREATE TRIGGER stuck BEFORE INSERT ON pxa_direct_order_item BEGIN SELECT raise(ABORT, 'stuck'); END`
  memoryFiles.get('qzapp.db')!.exec(stuck)
  await screen.deleteOneOrder(second!)
  expect(screen.orderItem.orderItemList.map(({ dataOperationType }) => dataOperationType)).toEqual(['new', 'new'])
  memoryFiles.get('qzapp.db')!.exec('DROP TRIGGER stuck')
  await screen.deleteOneOrder(second!)
  expect(screen.orderItem.orderItemList).toHaveLength(1)
  const { lines } = await kept()
  expect(lines.map(({ prodId, orderQty, dataOperationType }) => [prodId, orderQty, dataOperationType])).toEqual([['M', '123', 'new'], ['Z', '27', 'del']])
  expect(Number(lines[0]!.afterAmount)).toBeCloseTo(123 * 0.333)
  expect(said().at(-1)).toBe('删除成功')
})

const YESTERDAY = `${getDateForNDay(-1)} 23:59:59`
test.each([
  ['direct', 'sent', {}, 'my', true],
  ['direct', 'sent', {}, '', false],
  ['direct', 'sent', { status: 'Submitted' }, 'my', false],
  ['direct', 'sent', { created: YESTERDAY }, 'my', false],
  ['direct', 'unsent', { created: YESTERDAY }, 'my', true],
  ['sales', 'sent', { created: YESTERDAY }, 'my', true],
  ['sales', 'unsent', {}, 'subOrg', false],
  ['sales', 'sent', { orderStatus: 'Submitted' }, 'my', false],
] as const)('an order of the kind %s, %s, %o, in the view "%s" can be changed: %s', async (kind, way, more, security, may) => {
  const order = { id: 'O1', tempId: '', status: 'New', orderStatus: 'New', created: `${TODAY} 08:00:00`, ...more }
  await phone.saveOrder(kind, order, [{ id: 'L1', headId: 'O1', orderId: 'O1' }])
  if (way === 'sent') await transact([{ sql: 'DELETE FROM pxa_unsent' }])
  const screen = await openStored(kind, order, security)
  expect(screen.ItemPageIsReadOnly).toBe(!may)
  // What only this phone has can be given up all the same.
  expect(screen.actions().some(({ always }) => always)).toBe(way === 'unsent')
})

test('an order that was left over stays in the list until it is given up', async () => {
  await phone.saveOrder('direct', { id: '1', tempId: '1', status: 'New', created: YESTERDAY, shipDate: TODAY } as object, [{ tempId: '11', headId: '1' }])
  const list = open((screen: OfflineOrders) => offlineOrdersController(screen, KINDS.direct))
  await vi.waitFor(() => expect(list.saleOrderPageInfo.list).toHaveLength(1))
  list.security = 'my'
  list.gotoItemPage(list.orderNavigator, list.saleOrderPageInfo.list[0]!)
  const screen = open((screen: Screen<OfflineDirectOrder>) => storedOrderController(screen, KINDS.direct), {}, list)
  await vi.waitFor(() => expect(screen.actions()[0]).toMatchObject({ text: '删除', question: expect.stringContaining('无法恢复') }))
  screen.orderItem.comments = '改过'
  expect(list.saleOrderPageInfo.list).toMatchObject([{ comments: '' }])
  await screen.actions()[0]!.run()
  await vi.waitFor(() => expect(list.saleOrderPageInfo.list).toEqual([]))
  expect([list.orderNavigator.pages.length, await phone.countUnsentOrders(), said()]).toEqual([0, 0, []])
})

test('a return of goods counts below zero; saved again an older order belongs to today', async () => {
  const order = { id: 'O1', tempId: '', orderStatus: 'New', orderType: 'Return Sales Order', dotId: 'ST-1', created: YESTERDAY }
  // The phone keeps a price of 0 that was agreed on as nothing.
  const agreed = { qty: '-24', prodTotalAmount: '-7.992', promoTotalAmount: '' }
  const line = (id: string, tempId: string) => ({ ...price('M'), ...agreed, id, tempId, orderId: 'O1', prodNum: '2', prodSubNum: '0', dataOperationType: '' })
  await phone.saveOrder('sales', order, [line('L1', ''), line('', 't1'), line('L3', '')])
  const screen = await openStored<SalesOrder & { salesOrderItem: OrderLine[] }>('sales', order)
  await screen.deleteOneOrder(screen.orderItem.salesOrderItem[0]!)
  await screen.deleteOneOrder(screen.orderItem.salesOrderItem[0]!)
  expect(await phone.querySaleOrderData()).toEqual([])
  await screen.saveOrder('New')
  await settled()
  const [head] = await phone.querySaleOrderData()
  expect(head!.created.slice(0, 10)).toBe(TODAY)
  // The server knows the first line; the second might have reached it with an upload that nobody answered.
  const lines = await phone.querySaleOrderItemData(head!)
  expect(lines.map(({ id, qty, dataOperationType }) => [id, qty, dataOperationType])).toContainEqual(['L3', '-24', ''])
  expect(lines.filter(({ dataOperationType }) => dataOperationType !== 'delete')).toMatchObject([{ promoTotalAmount: '0' }])
  expect([said(), menu.path]).toEqual([['操作成功'], 'html/order/list'])
})

test('an order of an outlet reaches the server with what its lines come to, also when it was changed before', async () => {
  const form = open((screen: Screen<SalesOrder & { salesOrderItem: OrderLine[] }>) => newOrderController(screen, KINDS.sales))
  // What the form of an outlet's order has chosen by then.
  Object.assign(form.orderItem, { dotId: 'ST-1', orderType: 'Sales Order' })
  const { id: _, ...goods } = price('M', { price: '0.5' })
  form.orderItem.salesOrderItem.push({ ...goods, id: '', tempId: 't1', orderId: form.orderItem.id, tempOrderId: form.orderItem.id, dataOperationType: 'new' } as OrderLine)
  await settled()
  await form.saveOrder('New')
  const [head] = await phone.querySaleOrderData()
  expect(await phone.querySaleOrderItemData(head!)).toMatchObject([{ qty: '13', promoTotalAmount: '6.5' }])

  const stored = await openStored<SalesOrder & { salesOrderItem: OrderLine[] }>('sales', head!)
  stored.orderItem.salesOrderItem[0]!.prodNum = 2
  await settled()
  await stored.saveOrder('New')
  server.answers.offlineOrderInsert = ok()
  await phone.uploadOrders('sales', () => {})
  expect(server.sent.at(-1)![1]).toMatchObject([{ salesOrderItem: [{ qty: '25', prodTotalAmount: '12.5', promoTotalAmount: '12.5' }] }])
})

test('the data scope is the first in their order of precedence that the menu offers', () => {
  root.lov = { APP_MENU_OAUTH: ['my', 'team', 'all'].map((val) => ({ val }) as Lov) }
  const views = (...modes: string[]) => modes.map((securityMode) => ({ securityMode })) as MenuItem['securityMenuList']
  root.user.list = [{ code: 'order', securityMenuList: views('all', 'my') }, { code: 'directOrder', securityMenuList: views('x') }] as MenuItem[]
  expect(['order', 'directOrder', 'else'].map(getSecurity)).toEqual(['my', undefined, undefined])
})
