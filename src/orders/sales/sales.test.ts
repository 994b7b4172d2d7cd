/*
 * Checks how sales orders are built, saved and changed by running the screen controllers directly.
 * A test opens a controller, puts the reply to a request into server.answers under its name, acts,
 * and then compares what server.sentTo recorded and which messages said or asked returns. Pickers
 * are answered either by a payload handed to the launch or by running the real goods picker next
 * to the order. The menu and the user are shared state outside the screens, so the menu is set up
 * anew before each test.
 */
import { beforeEach, expect, test } from 'vitest'
import { emit, on } from '@/app/events'
import { getNowDateShort, getNowDateShortn } from '@/app/helpers'
import { root } from '@/app/state'
import type { SalesLine } from '@/goods/orderLines'
import type { CartLine } from '@/goods/products'
import { tickPickController, type GoodsQuestion, type TickPick, type TickRow } from '@/goods/tickPick'
import { menu } from '@/navigation/container'
import { takeLaunch } from '@/pickers/protocol'
import type { MenuItem } from '@/services/auth'
import { asked, ok, open, refused, said, server, settled } from '@/test.kit'
import { goodsKinds } from './goods'
import { storedOrderController, type StoredOrder } from './item.controller'
import { newOrderController, type NewSalesOrder } from './new.controller'
import type { Outlet, SalesOrder } from './order'

/**
 * An order takes its dotId from id but its acctId from acctParentId, so DL-1 is the account that
 * the orders below carry. The address on the order is province, city, district and address joined
 * without separators.
 */
const OUTLET = {
  id: 'ST-1', acctType: 'Store', acctName: '福满超市', acctCode: 'W1', acctParentId: 'DL-1', acctParentName: '金穗', province: '江苏省', city: '南京市',
  district: '玄武区', address: '珠江路1号', fstContactName: '李', primaryPostnId: 'P9',
} as Outlet
/**
 * Two units of 12 and one of 1 make 2 × 12 + 1 × 1 = 25 pieces, worth 50 at a price of 2. Many
 * expectations below rest on these figures.
 */
const line = (more = {}): SalesLine => ({ id: '', prodId: 'M', prodNum: 2, transfer: 12, prodSubNum: 1, subTransfer: 1, price: 2, ...more })

beforeEach(() => {
  // Both list paths are needed here: an accepted dealer order is expected to move on to the one
  // under html/DMS, while a refused order must stay on the main page set below.
  const items = [['order', 'html/order/order.html'], ['dmsOrder', 'html/DMS/order/order.html']]
  root.WORKSPACE_MENU_ITEMS = items.map(([code, path]) => ({ code, path }) as MenuItem)
  menu.setMainPage('html/order/order.new')
})

/** Answers the picker that was opened last. */
async function answer(payload: unknown) {
  let launch!: ReturnType<typeof takeLaunch>
  // The launch is taken in the function given to open, which has to run it at once, because the
  // next line already uses the variable.
  open(() => (launch = takeLaunch()))
  launch.answer(payload)
  await settled()
}

const openNew = (edition: 'staff' | 'dealer' = 'staff') => open((screen: NewSalesOrder) => newOrderController(screen, edition))
async function chooseOutlet(screen: NewSalesOrder, outlet = OUTLET) {
  // Not awaited, because the picker is answered only on the next line; waiting here would keep the
  // test from ever getting there.
  void screen.orderSelectDot()
  await answer(outlet)
}

test('a new order says what it lacks, one thing after the other, and goes out tomorrow at the earliest', async () => {
  const screen = openNew()
  // Saves first and supplies what was complained about afterwards, so the five calls give five
  // messages in the order of the checks. No save follows the last step, hence no insert at the
  // end.
  const next = async (step: () => unknown) => (await screen.saveOrder('New'), step())
  await next(() => chooseOutlet(screen))
  // An empty count is treated like 0, so this line has no quantity at all; a count of 3 in the
  // smaller unit alone is then enough.
  await next(() => (screen.salesOrderItem = [line({ prodNum: '', prodSubNum: 0 })]))
  await next(() => (screen.salesOrderItem[0]!.prodSubNum = '3'))
  // Emptied between two saves, so that the fourth save meets a missing date and the fifth meets
  // today's, which is still too early.
  screen.orderItem.requiredDate = ''
  await next(() => (screen.orderItem.requiredDate = getNowDateShort()))
  await next(() => (screen.orderItem.requiredDate = getNowDateShortn(1)))
  expect(said()).toEqual(['请选择网点信息', '请添加产品', '产品单位数量不能同时为0', '请选择期望发货日期', '期望发货日期不能早于或等于当前日期'])
  expect(server.sentTo('insert')).toEqual([])
})

test('an order takes over its outlet, and another outlet empties it', async () => {
  const screen = openNew()
  // Without an outlet the goods page must not open: there is a message and the navigator stays
  // empty.
  await screen.addProduct()
  expect([said(), screen.orderNewNavigator.pages]).toEqual([['请先选择下单网点信息'], []])
  await chooseOutlet(screen)
  expect(screen.orderItem).toMatchObject({ dotId: 'ST-1', dotNo: 'W1', acctId: 'DL-1', contactName: '李', address: '江苏省南京市玄武区珠江路1号', selectUserId: 'P9' })
  screen.salesOrderItem = [line()]
  // Choosing the same outlet again keeps the lines; only a different id, ST-2 below, throws them
  // away.
  await chooseOutlet(screen)
  expect(screen.salesOrderItem).toHaveLength(1)
  await chooseOutlet(screen, { ...OUTLET, id: 'ST-2' })
  expect(screen.salesOrderItem).toEqual([])
})

// A shopping guide's order goes out as New even when it is submitted, with the flag, the approval
// path and no submit date. Other positions submit directly, with status and date filled in. The
// message follows what the user asked for, not the status that was sent.
test.each([
  ['业务员', 'New', { orderStatus: 'New', isGuideFlag: 'N', submitDate: '' }, '保存成功'],
  ['业务员', 'Submitted', { orderStatus: 'Submitted', submitDate: expect.stringMatching(/^20/) as string }, '提交成功'],
  ['Shopping Guide', 'Submitted', { orderStatus: 'New', isGuideFlag: 'Y', submitDate: '', subStrUrl: 'common/orderCommit' }, '提交成功'],
  ['Shopping Guide', 'New', { orderStatus: 'New', isGuideFlag: 'Y', subStrUrl: 'common/orderCommit' }, '保存成功'],
] as const)('what a %s sends as %s', async (positionType, status, sent, text) => {
  root.user.positionType = positionType
  const screen = openNew('dealer')
  await chooseOutlet(screen)
  screen.salesOrderItem = [line()]
  screen.orderItem.orderType = 'Return Sales Order'
  server.answers.insert = refused('额度不足')
  await screen.saveOrder(status)
  // Status and date are changed for the request only; after a refusal the screen has to show New
  // and no date again, so that the second try starts from the same state.
  expect([menu.path, screen.orderItem.orderStatus, screen.orderItem.submitDate]).toEqual(['html/order/order.new', 'New', ''])
  server.answers.insert = ok()
  await screen.saveOrder(status)
  // For a return, quantity and amount turn negative: 25 pieces become -25 and 25 × 2 becomes -50,
  // while the order total is sent as 0.
  const goods = { qty: -25, prodTotalAmount: -50, acctId: 'DL-1' }
  // Index 1 is the second try; the refused one was recorded at index 0.
  expect(server.sentTo('insert')[1]).toMatchObject({ id: '', orderTotalAmount: 0, ...sent, salesOrderItem: [goods] })
  // The first two characters of the success text are the verb, so the failure message is built
  // from the same table entry.
  expect([menu.path, said()]).toEqual(['html/DMS/order/order.html', [`${text.slice(0, 2)}失败：额度不足`, text]])
})

test('whoever leaves a new order without an answer is told that it may be there, unless a later try was accepted', async () => {
  // An undefined answer stands for a request without a reply. The first two sequences leave the
  // question open, since a later refusal says nothing about the lost try; an accepted try settles
  // it, and a plain refusal never raises it. That makes two warnings.
  for (const answers of [[undefined], [undefined, refused('忙')], [undefined, ok()], [refused('忙')]]) {
    const screen = openNew()
    await chooseOutlet(screen)
    screen.salesOrderItem = [line()]
    for (const answer of answers) {
      server.answers.insert = answer
      await screen.saveOrder('New')
    }
    screen.close()
  }
  const told = '未收到答复，订单可能已保存。请先到订单列表查看，不要重复下单！'
  expect(asked()).toEqual([told, told])
})

test('the lines of the cart become an order for the outlet that is chosen then, and the cart hears of it', async () => {
  const heard: unknown[] = []
  // Listens from a screen of its own, as the cart would, so that the test sees what the order
  // screen announces.
  open(() => on('shopCartGenerateOrdersSuccess', (ordered) => heard.push(ordered)))
  const screen = openNew()
  const unitList = [{ id: '1', unitName: 'Case', transferCount: 12 }, { id: '2', unitName: 'Box', transferCount: 1 }]
  const milk = { id: 'M', prodId: 'M', prodCode: '1', prodName: '牛奶', unitList, qty: 5, proPrice: 2 }
  // The second product has no units and its price is text. It still has to become a line: the unit
  // falls back to 件 and 5 × 1.5 gives 7.5.
  emit('shopCartTurnNewOrder', [milk, { ...milk, id: 'N', unitList: undefined, proPrice: '1.5' } as unknown as CartLine])
  // Chosen after the cart's lines have arrived: a first outlet keeps them and gives them its
  // dealer as acctId, unlike a later change of outlet.
  await chooseOutlet(screen)
  server.answers.insert = refused()
  await screen.saveOrder('New')
  // A refused order must not be announced, otherwise the cart would drop goods that were never
  // ordered.
  expect(heard).toEqual([])
  server.answers.insert = ok()
  await screen.saveOrder('New')
  expect(heard).toEqual([['M', 'N']])
  const common = { id: '', acctId: 'DL-1', dataOperationType: 'new', qty: 5 }
  expect(server.sentTo('insert')[1]!.salesOrderItem).toMatchObject([
    { ...common, prodId: 'M', prodSubUnit: 'Box', prodTotalAmount: 10 }, { ...common, prodId: 'N', prodSubUnit: '件', prodTotalAmount: 7.5 },
  ])
})

// The cart is told only of goods that came from it and are still on the order when it is accepted.
// Changing the outlet empties the order, so the list is empty; deleting M leaves N.
test.each([
  ['with its first outlet', (screen: NewSalesOrder) => chooseOutlet(screen, { ...OUTLET, id: 'ST-2' }), []],
  ['alone', (screen: NewSalesOrder) => screen.deleteOneOrder(screen.salesOrderItem[0]!), ['N']],
] as const)('the cart keeps goods that left the order %s', async (_how, drop, ordered) => {
  const heard: unknown[] = []
  open(() => on('shopCartGenerateOrdersSuccess', (each) => heard.push(each)))
  const screen = openNew()
  emit('shopCartTurnNewOrder', ['M', 'N'].map((id) => ({ id, qty: 5, proPrice: 2 }) as unknown as CartLine))
  await chooseOutlet(screen)
  await drop(screen)
  // This line was not in the cart, so X must be missing from the announcement although it is
  // ordered too.
  screen.salesOrderItem.push(line({ prodId: 'X' }))
  server.answers.insert = ok()
  await screen.saveOrder('New')
  expect(heard).toEqual([ordered])
})

const STORED = { id: 'O1', dotId: 'ST-1', dotName: '福满超市', orderType: 'Sales Order', orderStatus: 'New', created: '2024-05-20 08:00:00' } as SalesOrder
/**
 * The view defaults to my because in other views a staff order cannot be changed, as the table
 * further down shows.
 */
function openStored(order: SalesOrder, edition: 'staff' | 'dealer', security = 'my') {
  return open((screen: StoredOrder) => storedOrderController(screen, edition), { orderItem: order, security } as Partial<StoredOrder>)
}

test('an order that the server has made is opened with its lines, and saved as the one it is', async () => {
  const screen = openNew()
  server.answers.queryAll = ok([line({ id: 'L1' })])
  server.answers.upsert = ok()
  // A copy is sent, since STORED is shared by the tests and the screen may write to what it
  // receives.
  emit('optyGenerateOrderSuccess', { ...STORED })
  expect([screen.isGenerated, screen.orderItem.id]).toEqual([true, 'O1'])
  // The item controller is given no order of its own; it has to find the generated one through the
  // new order screen passed as third argument.
  const stored = open((item: StoredOrder) => storedOrderController(item, 'staff'), {}, screen)
  await settled()
  await stored.saveOrder('New')
  // The order goes to upsert and keeps its own id and the line's id, so the server changes the
  // existing records instead of adding others.
  expect(server.sentTo('upsert')).toMatchObject([{ id: 'O1', salesOrderItem: [{ id: 'L1', qty: 25 }] }])
})

test('a stored order of a shopping guide names itself and its approver when it is submitted', async () => {
  root.user.positionType = 'Shopping Guide'
  server.answers.queryAll = ok([line({ id: 'L1' })])
  const screen = openStored({ ...STORED, recordId: '', primaryPostnId: 'P9' }, 'staff')
  await settled()
  await screen.saveOrder('New')
  await screen.saveOrder('Submitted')
  // The approval fields are filled in only on submitting: recordId is the order's own id and
  // selectUserId comes from primaryPostnId. The plain save before it sends recordId as empty as it
  // was stored.
  const approval = { subStrUrl: 'common/orderCommit', recordId: 'O1', postnId: 'P1', selectUserId: 'P9' }
  expect(server.sentTo('upsert')).toMatchObject([{ isGuideFlag: 'Y', recordId: '' }, { orderStatus: 'New', ...approval }])
})

// In the last column undefined means that the page stays locked after loading. For staff, another
// view, a running flow or a submitted order locks it; a dealer may still change an approved order,
// and ships it instead of submitting it.
test.each([
  ['staff', { orderStatus: 'New' }, 'my', ['保存', '添加产品', '提交']],
  ['staff', { orderStatus: 'New' }, 'subOrg', undefined],
  ['staff', { orderStatus: 'New', flowStatus: 'Running' }, 'my', undefined],
  ['staff', { orderStatus: 'Submitted' }, 'my', undefined],
  ['dealer', { orderStatus: 'New' }, 'my', ['保存', '添加产品', '提交']],
  ['dealer', { orderStatus: 'Approval' }, 'all', ['保存', '添加产品', '发运订单']],
  ['dealer', { orderStatus: 'Y' }, 'my', ['添加产品']],
  ['dealer', { orderStatus: 'Closed' }, 'my', undefined],
] as const)('%s can do with an order %o in the view %s: %o', async (edition, order, security, actions) => {
  server.answers.queryAll = ok([line({ id: 'L1' })])
  const screen = openStored({ ...STORED, ...order }, edition, security)
  // Locked until the lines have arrived, whatever the status, so an order cannot be saved without
  // them.
  expect(screen.ItemPageIsReadOnly).toBe(true)
  await settled()
  expect(screen.ItemPageIsReadOnly ? undefined : screen.actions().map(({ text }) => text)).toEqual(actions)
})

test('an order whose lines could not be had is neither changed nor saved until they are there', async () => {
  // No reply for queryAll is set beforehand, so loading the lines fails and reloading is the only
  // action left.
  const screen = openStored({ ...STORED }, 'dealer')
  await settled()
  expect([said(), screen.ItemPageIsReadOnly, screen.actions().map(({ text }) => text)]).toEqual([['查找订单行出错'], true, ['重新加载']])
  server.answers.queryAll = ok([line({ id: 'L1' })])
  await screen.actions()[0]!.run()
  expect([screen.ItemPageIsReadOnly, screen.orderItem.actualAmount]).toEqual([false, '50.00'])
})

test('a refused step leaves the order as it was, on the screen and in the list', async () => {
  server.answers.queryAll = ok([line({ id: 'L1' }), line({ id: 'L2' })])
  // The object that the list would hold. The screen must work on a copy: the contact and the
  // status change below may not show up in it.
  const listed = { ...STORED, orderStatus: 'Submitted' }
  const screen = openStored(listed, 'dealer')
  await settled()
  screen.orderItem.contactName = '王'
  server.answers.confirmOrder = refused()
  await screen.saveOrder('Approval')
  // The request carries the new status and the edited contact, and the amount adds up both lines:
  // 2 × 50.00.
  expect(server.sentTo('confirmOrder')).toMatchObject([{ orderStatus: 'Approval', contactName: '王', actualAmount: '100.00' }])
  expect([screen.orderItem.orderStatus, listed]).toEqual(['Submitted', { ...STORED, orderStatus: 'Submitted' }])

  server.answers.deleteById = refused('已发货')
  // The line is removed from the screen only after the server has agreed, so the refusal leaves
  // both lines in place.
  await screen.deleteOneOrder(screen.orderItem.salesOrderItem[0]!)
  expect(screen.orderItem.salesOrderItem).toHaveLength(2)
  server.answers.deleteById = ok()
  await screen.deleteOneOrder(screen.orderItem.salesOrderItem[0]!)
  expect(screen.orderItem.salesOrderItem).toMatchObject([{ id: 'L2' }])
  expect(said()).toEqual(['操作失败！请检查是否网络错误', '删除失败：已发货'])
})

/**
 * The smaller unit holds 6 pieces at 2.50 each, which is where the unit price of 15.00 on a new
 * line comes from.
 */
const units = (prodCode: string) => ({
  id: prodCode, prodCode, salePrice: 2.5, pageSize: 2, unitList: [{ unitName: 'Case', transferCount: 12 }, { unitName: 'Box', transferCount: 6 }],
})
/**
 * The cast gives both kinds one type, so that a single call of the controller takes either source.
 */
const openGoods = (question: GoodsQuestion, source: keyof typeof goodsKinds) =>
  open((screen: TickPick) => tickPickController(screen, goodsKinds[source] as (typeof goodsKinds)['offered']), { pageData: question } as Partial<TickPick>)

test('goods on the order come ticked with its counts, and a further page keeps what was entered', async () => {
  const screen = openNew('dealer')
  await chooseOutlet(screen)
  screen.salesOrderItem = [line({ id: 'L1', prodId: 'A', prodNum: 2, prodSubNum: 3, minUnitprice: '9.00' })]
  // A count of 0 asks for the first page with A and B, anything else gets C, so the picker grows
  // from two rows to three.
  server.answers.queryByExamplePage = ({ currentCount }) => ok(Number(currentCount) ? [{ id: 'C', pageSize: 2 }] : [units('A'), units('B')])
  // Kept as a promise, because it is fulfilled only when the picker confirms further down.
  const chosen = screen.addProduct()
  const picker = openGoods({ dotId: 'ST-1', lines: screen.salesOrderItem }, 'offered')
  await settled()
  const [a, b] = picker.rows() as TickRow[]
  expect([a, b]).toMatchObject([{ click: true, prodNum: 2, prodSubNum: 3 }, { click: false, prodNum: 0, prodSubNum: 0 }])
  Object.assign(a!, { prodNum: 1, prodSubNum: 0 })
  // The empty count must arrive on the order as the number 0, not as an empty text.
  Object.assign(b!, { prodNum: '', prodSubNum: 4 })
  picker.tap(b!)
  picker.searchMore()
  await settled()
  expect(picker.rows()).toHaveLength(3)
  picker.confirm()
  await chosen
  // A keeps its id and its 9.00 but takes the new counts and the picker's price. B is new: no id,
  // the dealer of the outlet, and 6 × 2.50 = 15.00.
  expect(screen.salesOrderItem).toMatchObject([
    { id: 'L1', prodNum: 1, prodSubNum: 0, minUnitprice: '9.00', price: 2.5 },
    { id: '', prodId: 'B', prodNum: 0, prodSubNum: 4, minUnitprice: '15.00', acctId: 'DL-1', dataOperationType: 'new' },
  ])
  expect(screen.salesOrderItem[1]).not.toHaveProperty('pageSize')
})

test('what is counted gets ordered without a tap on its tick; what is counted back to nothing only where it was ordered', async () => {
  server.answers.queryByExamplePage = ok([units('A'), units('B'), units('C')])
  const picker = openGoods({ dotId: 'ST-1', lines: [line({ prodId: 'A', prodNum: 2, prodSubNum: 3 })] }, 'offered')
  await settled()
  // Enters a count in each row, reports it to the picker and returns the ticks as they are at that
  // moment.
  const counted = (prodSubNum: string, prodNum = 0) => picker.rows().map((row) => {
    picker.counted(Object.assign(row, { prodNum, prodSubNum }))
    return row.click
  })
  // The second call builds on the first. Back at 0, A stays ticked because the order already has
  // it, so the zero can be carried over; B and C lose their ticks.
  expect([counted('4'), counted('0')]).toEqual([[true, true, true], [true, false, false]])
})

test('suggested counts are added to what the order has', async () => {
  const screen = openNew()
  await chooseOutlet(screen)
  screen.salesOrderItem = [line({ prodId: 'A', prodNum: 2, prodSubNum: 3 })]
  const unit = { maxUnitName: 'Case', maxUnitCount: 1, maxUnitTransfer: 12, minUnitName: 'Box', minUnitCount: 4, minUnitTransfer: 1 }
  server.answers.queryIntelligentOrderPage = ok([{ id: 'A', prodId: 'A', price: 3, intelligentOrderUnit: unit }])
  const chosen = screen.goAutoCreate()
  const picker = openGoods({ dotId: 'ST-1', lines: screen.salesOrderItem }, 'suggested')
  await settled()
  // Unlike offered goods, a suggestion is not ticked beforehand even if the order has the product,
  // so confirming without a tap is refused.
  picker.confirm()
  expect(said()).toEqual(['请至少选择一条产品信息'])
  picker.tap(picker.rows()[0]!)
  picker.confirm()
  await chosen
  // Counts are added unit by unit, 2 + 1 and 3 + 4, while the suggested price of 3 replaces the
  // old 2.
  expect(screen.salesOrderItem).toMatchObject([{ prodNum: 3, prodSubNum: 7, price: 3 }])
})
