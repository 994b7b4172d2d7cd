import { beforeEach, expect, test, vi } from 'vitest'
import { getDateForNDay, getNowDateShortn } from '@/app/helpers'
import { createStack } from '@/app/stack'
import { root } from '@/app/state'
import { selectInput, press } from '@/components/Keypad'
import { passes } from '@/forms/checks'
import { keypadPickController, type KeypadKind, type KeypadPick, type PickOpener } from '@/goods/keypadPick'
import type { DirectLine } from '@/goods/orderLines'
import { menu } from '@/navigation/container'
import type { MenuItem } from '@/services/auth'
import { ok, open, refused, said, server, settled } from '@/test.kit'
import { directOrderItemController, type StoredDirectOrder, type StoredOrderOpener } from './item.controller'
import { directOrderController, type DirectOrders } from './list.controller'
import { directOrderNewController, type NewDirectOrder, type NewOrderOpener } from './new.controller'
import { SOURCES } from './pickers'
import { isOrdinary, mayEdit, newDirectOrder, shipDateChecks, type DirectOrder, type KaStore } from './rules'

const STORE = { id: 'KS-1', acctType: 'KAStore', acctName: '家和', acctCode: 'K1', address: '珠江路1号', primaryPostnId: 'P9', xattr7: '家和' } as KaStore
const line = (more: Partial<DirectLine> = {}): DirectLine => ({ id: 'L1', prodId: 'M', prodNum: 1, transfer: 12, prodSubNum: 0, subTransfer: 1, price: 0.333, ...more })

beforeEach(() => {
  Object.assign(root.user, { marketingCenterType: 'FreshSalesCenter', marketingCenter: '华东', postnType: 'YWY' })
  root.WORKSPACE_MENU_ITEMS = [{ code: 'directOrder', path: 'html/directOrder/direct.order.html' } as MenuItem]
  menu.setMainPage('html/schedule/schedule')
})

const SOON = '当前营销中心期望发货日期不可超过三天'
const MONTH = '当前营销中心期望发货日期不可超过30天'
test.each([
  ['FreshSalesCenter', '华东', 'Ordinary Order', 0, '期望发货日期不能早于或等于当前日期'],
  ['FreshSalesCenter', '新鲜华中大区', 'Ordinary Order1', 4, SOON],
  ['NormalSalesCenter', '华东', 'Ordinary Order', 3, undefined],
  ['', '新鲜华中大区', 'Ordinary Order', 30, undefined],
  ['', '新鲜华中大区', 'Ordinary Order', 31, MONTH],
  ['FreshSalesCenter', '华东', 'Gift Order', -5, undefined],
])('a user of %s (%s) orders %s for %i days: %s', (marketingCenterType, marketingCenter, orderType, days, text) => {
  Object.assign(root.user, { marketingCenterType, marketingCenter })
  const order = { ...newDirectOrder(STORE, 'O1'), orderType, shipDate: getNowDateShortn(days) }
  passes(order, shipDateChecks(isOrdinary))
  expect(said()).toEqual(text ? [text] : [])
})

test.each<[string, Partial<DirectOrder>, string, string, boolean]>([
  ['its creator', { createdBy: 'U1' }, 'YWY', 'my', true],
  ['whoever looks after the store', { principalId: 'P1' }, 'YWY', 'my', true],
  ['somebody else', {}, 'YWY', 'my', false],
  ['its creator among the orders of others', { createdBy: 'U1' }, 'YWY', 'subOrg', false],
  ['its creator a day later', { createdBy: 'U1', created: `${getDateForNDay(-1)} 23:59:59.0` }, 'YWY', 'my', false],
  ['its creator once it is submitted', { createdBy: 'U1', status: 'Submitted' }, 'YWY', 'my', false],
  ['an approver', { principalId: 'P1', status: 'Approve' }, 'YWY', 'my', true],
  ['a guide who waits for approval', { createdBy: 'U1', status: 'Approve' }, 'DG', 'my', false],
])('%s may edit an order or not', (_who, more, postnType, security, may) => {
  root.user.postnType = postnType
  const order = { ...newDirectOrder(STORE, 'O1'), principalId: 'P9', createdBy: 'U9', created: `${getDateForNDay(0)} 08:00:00.0`, ...more }
  expect(mayEdit(order, security)).toBe(may)
})

/** The form over the list of stores, or over a visit. */
function openNew(accntItem?: KaStore) {
  const currentNavigator = createStack()
  currentNavigator.pushPath('html/directOrder/direct.store.list')
  const given = { currentNavigator, ...(accntItem ? { pageData: { accntItem } } : { selectOrderDot: STORE }) }
  return open<NewDirectOrder & NewOrderOpener>(directOrderNewController, given)
}

test('a refused order keeps its status and what was entered; saved once, it leads to a fresh list', async () => {
  const screen = openNew()
  await screen.saveOrder('New')
  screen.orderItem.orderItemList = [line(), line({ id: 'L2', prodId: 'N', prodNum: '', prodSubNum: '' })]
  await screen.saveOrder('New')
  screen.orderItem.orderItemList[1]!.prodSubNum = '12'
  server.answers.insert = refused('额度不足')
  await screen.saveOrder('Submitted')
  expect([said(), screen.orderItem.status, menu.path]).toEqual([['请添加产品', '产品单位数量不能同时为0', '提交失败：额度不足'], 'New', 'html/schedule/schedule'])
  server.answers.insert = ok()
  await Promise.all([screen.saveOrder('Submitted'), screen.saveOrder('Submitted')])
  const [first, second, ...more] = server.sentTo('insert')
  expect(more).toEqual([])
  expect(second).toEqual(first)
  expect(second).toMatchObject({
    status: 'Submitted', acctNo: 'K1', principalId: 'P9', orderType: 'Ordinary Order1', totalPrice: '8.00',
    orderItemList: [{ orderStatus: 'Submitted', orgId: 'O1', orderQty: 12, afterAmount: 0.333 * 12, prodTotalAmount: '4.00' }, { prodNum: 0, prodSubNum: 12 }],
  })
  expect([menu.path, said().at(-1)]).toEqual(['html/directOrder/direct.order.html', '提交成功'])
})

test('from a visit the order leads back to the visit', async () => {
  const screen = openNew({ ...STORE, id: 'KS-2' })
  screen.orderItem.orderItemList = [line()]
  server.answers.insert = ok()
  await screen.saveOrder('New')
  expect([server.sentTo('insert')[0]!.acctId, screen.currentNavigator.pages, menu.path]).toEqual(['KS-2', [], 'html/schedule/schedule'])
})

test('the remark goes with the number of the order, and only goods of one kind stay', async () => {
  const { orderItem: order } = openNew()
  let answer!: (reply: ReturnType<typeof ok>) => void
  server.answers.queryLastContent = () => new Promise((resolve) => (answer = resolve))
  order.comments = '走侧门'
  order.orderNum = '02'
  await settled()
  order.orderNum = '01'
  answer(ok({ comments: '晚到的' }))
  await settled()
  expect(order.comments).toBe('')
  server.answers.queryLastContent = ok({ comments: '上午送' })
  order.orderNum = '03'
  await settled()
  expect(order.comments).toBe('上午送')

  order.orderItemList = [line()]
  Object.assign(order, { orderType: 'Compensation Loss1', orderMainType: 'Ordinary Order' })
  expect(order.orderItemList).toHaveLength(1)
  order.orderMainType = 'Gift Order'
  expect(order.orderItemList).toEqual([])
})

test('the list ends with its first page, and a day holds until the next tab', async () => {
  root.lov = { DIRECT_ORDER_STATUS: [{ type: 'DIRECT_ORDER_STATUS', val: 'New', name: '新建' }] }
  server.answers.queryByExamplePage = ok([{ id: 'O1', pageSize: 1 }])
  const screen = open<DirectOrders>(directOrderController, {})
  await settled()
  screen.searchMore()
  screen.narrowToDay('2026-12-28')
  screen.PxaHeaderTabSelectOne(1)
  const asked = server.sentTo('queryByExamplePage').map(({ status, shipDate, currentCount }) => [status, shipDate, currentCount])
  expect(asked).toEqual([['', '', 0], ['', '2026-12-28', 0], ['New', '', 0]])
})

const STORED = {
  id: 'L1', prodId: 'M', basePrice: 2, prodNum: 0, prodSubNum: 15,
  orderQtyUnit: { maxUnitName: 'Case', maxUnitCount: 1, maxUnitTransfer: 12, minUnitName: 'Box', minUnitCount: 3, minUnitTransfer: 1 },
}
async function openStored(status = 'New') {
  const row: DirectOrder = { ...newDirectOrder(STORE, 'O1'), status, createdBy: 'U1', created: `${getDateForNDay(0)} 08:00:00.0`, comments: '原来的' }
  const screen = open<StoredDirectOrder & StoredOrderOpener>(directOrderItemController, { orderItem: row, security: 'my' })
  await settled()
  return { screen, row }
}

test('a stored order is read-only until its lines are there', async () => {
  server.answers.queryAll = refused('超时')
  const { screen } = await openStored()
  expect([said(), screen.ItemPageIsReadOnly]).toEqual([['查找订单行出错超时'], true])
  server.answers.queryAll = ok([STORED])
  await screen.actions()[0]!.run()
  expect(screen.ItemPageIsReadOnly).toBe(false)
  expect(screen.orderItem.orderItemList).toMatchObject([{ prodNum: 1, prodSubNum: 3, shipQty: 15, orderQty: 15, prodTotalAmount: '30.00' }])
})

test.each([['同意', 'Y', 'Submitted'], ['驳回', 'N', 'New']])('"%s" is sent as %s; refused, it leaves the order as it was', async (text, status, lineStatus) => {
  server.answers.queryAll = ok([STORED])
  const { screen, row } = await openStored('Approve')
  screen.orderItem.comments = '改过'
  server.answers.update = refused('已处理')
  await screen.actions().find((action) => action.text === text)!.run()
  expect(server.sentTo('update')).toMatchObject([{ status, comments: '改过', orderItemList: [{ orderStatus: lineStatus }] }])
  expect([screen.orderItem.status, row.comments, said()]).toEqual(['Approve', '原来的', ['操作失败：已处理']])
})

test('a line is deleted on the server, a new one only here, and a refusal keeps it', async () => {
  server.answers.queryAll = ok([STORED])
  const { screen } = await openStored()
  screen.orderItem.orderItemList.push(line({ id: 'L2', prodId: 'N', dataOperationType: 'new' }))
  const [stored, fresh] = screen.orderItem.orderItemList
  await screen.deleteOneOrder(fresh!)
  server.answers.deleteById = refused('订单已发货')
  await screen.deleteOneOrder(stored!)
  expect([screen.orderItem.orderItemList, said()]).toMatchObject([[{ id: 'L1' }], ['删除失败：订单已发货']])
  server.answers.deleteById = ok()
  await screen.deleteOneOrder(stored!)
  expect([screen.orderItem.orderItemList, server.sentTo('deleteById')]).toEqual([[], [{ id: 'L1' }, { id: 'L1' }]])
})

const UNITS = [{ unitName: 'Case', transferCount: 24 }, { unitName: 'Box', transferCount: 1 }]
const product = (id: string, more = {}) => ({ id, prodId: `${id}-own`, prodName: id, basePrice: 1.5, unitList: UNITS, pageSize: 3, ...more })

async function openPicker(source: keyof typeof SOURCES, lines: DirectLine[] = [], status = 'New') {
  const saveOrder = vi.fn()
  const stack = createStack()
  stack.pushPath('html/directOrder/direct.order.add.product')
  const orderItem = { ...newDirectOrder(STORE, 'O1'), status, orderItemList: lines }
  const screen = open<KeypadPick & PickOpener<DirectOrder>>(
    (screen) => keypadPickController(screen, SOURCES[source] as KeypadKind<DirectOrder, object>),
    { orderItem, currentNextNavigator: stack, saveOrder },
  )
  await settled()
  const rows = () => screen.orderProdPageInfo.list
  const counts = () => rows().map(({ prodNum, prodSubNum }) => [prodNum, prodSubNum])
  const type = (at: number, field: string, keys: string) => {
    selectInput(rows()[at]!, field)
    screen.selectProdItem(rows()[at]!)
    for (const key of keys) press(key as '1')
  }
  return { screen, stack, saveOrder, rows, counts, type }
}

test('counts fill big units when the next product has its turn, and a further page leaves them alone', async () => {
  server.answers.queryByProdPage = ({ currentCount }) => ok(currentCount ? [product('D')] : [product('A'), product('B'), product('C', { unitList: [UNITS[0]] })])
  const { screen, saveOrder, stack, counts, type } = await openPicker('goods', [line({ prodId: 'B', prodNum: 2, prodSubNum: 1 })])
  expect([counts(), screen.orderProdCount()]).toEqual([[['', ''], [2, 1], ['', '']], '1/3'])
  type(0, 'prodSubNum', '30')
  type(1, 'prodNum', '0')
  type(1, 'prodSubNum', '0')
  screen.searchMore()
  await settled()
  expect([counts(), screen.orderProdCount()]).toEqual([[[1, 6], ['0', '0'], ['', ''], ['', '']], '1/4'])

  screen.saveProd()
  expect(stack.pages).toEqual([])
  expect(saveOrder).toHaveBeenCalledExactlyOnceWith('New')
  expect(screen.orderItem.orderItemList).toMatchObject([
    { prodId: 'B', prodNum: 2 },
    {
      prodId: 'A', prodNum: 1, prodSubNum: 6, shipQty: 30, price: 1.5, prodUnit: 'Case', headId: 'O1', acctId: 'KS-1', dataOperationType: 'new',
      id: expect.stringMatching(/^ID-/) as string,
    },
  ])
})

test('suggestions are added to what the order has; what awaits approval is not saved with them', async () => {
  const unit = { maxUnitName: 'Case', maxUnitCount: 2, maxUnitTransfer: 6, minUnitName: 'Box', minUnitCount: 5, minUnitTransfer: 1 }
  server.answers.queryIntelligentDirectOrderPage = ok([
    { prodId: 'M', price: 3, intelligentOrderUnit: unit },
    { prodId: 'N', price: 1, intelligentOrderUnit: { ...unit, maxUnitCount: 0, minUnitCount: 8 } },
  ])
  const { screen, saveOrder } = await openPicker('suggestions', [line({ prodNum: 1, prodSubNum: 2, transfer: 6 })], 'Approve')
  screen.saveProd()
  expect(saveOrder).not.toHaveBeenCalled()
  expect(screen.orderItem.orderItemList).toMatchObject([
    { id: 'L1', prodNum: 3, prodSubNum: 7, shipQty: 25, price: 3 },
    { prodId: 'N', prodNum: 1, prodSubNum: 2, shipQty: 8 },
  ])
})

test('gifts come by the case, and without its size nothing of them can be counted', async () => {
  server.answers.queryGiftProdPage = ok([product('A', { transfer: 12, minUnit: 'Cup' }), product('B', { prodUnit: 'Case' })])
  const { screen, rows, type } = await openPicker('gifts')
  expect(rows().map(({ prodUnit, prodSubUnit }) => [prodUnit, prodSubUnit])).toEqual([['箱', 'Cup'], [undefined, undefined]])
  screen.saveProd()
  type(0, 'prodSubNum', '26')
  screen.saveProd()
  expect(screen.orderItem.orderItemList).toMatchObject([{ prodId: 'A', prodNum: 2, prodSubNum: 2 }])
  expect(said().filter((text) => text !== '操作异常')).toEqual(['请至少选择一条产品信息'])
})

test('the figures are those of the product tapped last, however late the others come', async () => {
  server.answers.queryByProdPage = ok([product('A'), product('B')])
  const answers: Record<string, () => void> = {}
  server.answers.queryOrderProductData = ({ prodId }) =>
    new Promise((resolve) => (answers[String(prodId)] = () => resolve(ok({ todayStock: prodId === 'A-own' ? 1 : 0 }))))
  const { screen, rows } = await openPicker('goods')
  for (const row of rows()) screen.selectProdItem(row)
  await settled()
  answers['B-own']!()
  answers['A-own']!()
  await settled()
  expect(screen.prodItemInfo()[0]).toEqual(['今日库存：', '0提'])
})
