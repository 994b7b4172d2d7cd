import { beforeEach, expect, test, vi } from 'vitest'
import { emit } from '@/app/events'
import { createStack } from '@/app/stack'
import { root } from '@/app/state'
import { takeLaunch } from '@/pickers/protocol'
import { asked, ok, open, refused, reply, said, server, settled } from '@/test.kit'
import { CASES, displayNegativeNumber, isOverCredit } from './amounts'
import { dmsPurchaseOrderDetailController, type OrderDetail } from './detail.controller'
import type { PurchaseLine, PurchaseOrder, Settlement } from './records'
import { dmsPurchaseOrderNewController, type PurchaseWizard } from './wizard.controller'

const gotoMenu = vi.hoisted(() => vi.fn())
vi.mock('@/navigation/menus', async (actual) => ({ ...(await actual<object>()), gotoMenu }))

const line = (qty: number, more = {}): PurchaseLine => ({
  prodId: 'P1', prodName: '纯牛奶', qty, minQty: 0, transfer: 10, minUnit: 'Box', prodUnit: 'Case', basePrice: 2, discount: 1.5,
  beforeAmount: qty * 20, afterAmount: qty * 15, itemType: '1', ...more,
})
const settlement = { id: 'S1', orderType: '2', payAmount: 100 } as Settlement

/** The business server in few words: what is sent is stored. */
const stored = (order: Record<string, unknown>) => ok({ id: 'O1', ...order, attr1: undefined })
const wizard = async (order: PurchaseOrder = {}, selectedCostList: Settlement[] = []) => {
  const screen = open<PurchaseWizard>(dmsPurchaseOrderNewController, { purchaseOrderItem: order, selectedCostList, pushTopNavigator: createStack() })
  await settled()
  return screen
}

beforeEach(() => {
  gotoMenu.mockClear()
  Object.assign(root.user, { acctId: 'D1', addrId: 'A1', priceListId: 'L1' })
  root.acctCreditBalance = {}
  Object.assign(server.answers, {
    queryAddrById: ok({ id: 'A1', addr: '建宁路58号', addressName: '中心仓' }), queryOrderLimitTime: ok('无限制'),
    queryUserBalance: ok(null, { checkFlag: 'Y', creditMode: 1, accoutBalance: 200 }),
    upsert: stored, settleOfActiveOrderInsert: ok(), queryAll: ok([line(3)]), querySettleByOrderId: ok([settlement]), normalOrderToSiebel: stored,
  })
})

test.each([['012', '12'], ['12a3', '123'], ['', '0'], ['123456', '99999']])('a count typed as "%s" is %s', (typed, count) => {
  expect(CASES.clean(typed)).toBe(count)
})
test('counts are stepped between 0 and five digits', () => {
  expect([CASES.step(99_999, 1), CASES.step('0', -1), CASES.step('7', 1)]).toEqual([99_999, 0, 8])
})

test.each([
  [{ checkFlag: 'Y', creditMode: 1, accoutBalance: '20' }, '1', false],
  [{ checkFlag: 'Y', creditMode: 1, accoutBalance: 19.99 }, '1', true],
  [{ checkFlag: 'Y', creditMode: 0, accoutBalance: 15 }, '1', false],
  [{ checkFlag: 'Y', creditMode: 0, accoutBalance: 14 }, '1', true],
  [{ checkFlag: 'N', creditMode: 1, accoutBalance: 1 }, '1', false],
  [{ checkFlag: 'Y', creditMode: 1, accoutBalance: 1 }, '2', false],
] as const)('under %o an order of type %s over 20, or 15 after discount, is over the credit: %s', (credit, orderType, isOver) => {
  expect(isOverCredit({ orderType, beforeAmount: 20, afterAmount: 15 }, credit)).toBe(isOver)
})

test('returns and credit memos have a minus, but nothing is not less than nothing', () => {
  const shown = (orderMainType: string, value: unknown) => displayNegativeNumber({ orderMainType }, value)
  expect([shown('JDX', 120), shown('Back Order', 0), shown('Back Order', undefined), shown('Standard Order', 5)]).toEqual(['-120', '0', '', '5'])
})

test('the server names a new order; a step on comes only after it', async () => {
  const screen = await wizard()
  expect(screen).toMatchObject({ title: '新建订单', purchaseOrderItem: { receiveAddrId: 'A1', receiveAddr: '建宁路58号', receiveAddrName: '中心仓' } })
  delete server.answers.upsert
  await screen.next()
  expect([screen.currentStepIndex, screen.purchaseOrderItem.dataOperationType, said()]).toEqual([1, 'new', ['保存订单头出错：出现网络异常，请检查网络或者重新登录！']])
  server.answers.upsert = stored
  await screen.next()
  expect([server.sentTo('upsert').map(({ id }) => id), screen.purchaseOrderItem.id, screen.currentStepIndex]).toEqual([[undefined, undefined], 'O1', 2])
})

test('an activity order goes on only once its settlements are attached', async () => {
  const screen = await wizard({}, [settlement])
  expect(screen).toMatchObject({ costTotalAmount: 100, purchaseOrderItem: { orderType: '2' } })
  server.answers.settleOfActiveOrderInsert = refused('忙')
  await screen.next()
  expect([screen.currentStepIndex, said()]).toEqual([1, ['费用与订单进行关联操作出错：忙']])
  server.answers.settleOfActiveOrderInsert = ok()
  server.answers.queryAll = ok([])
  await screen.next()
  expect([screen.currentStepIndex, server.sentTo('settleOfActiveOrderInsert').length]).toEqual([2, 2])
  screen.purchaseOrderItem.normalOrderItems = [line(6, { beforeAmount: 120 }), line(0)]
  await screen.next()
  expect([said().at(-1), screen.purchaseOrderItem.normalOrderItems.length]).toEqual(['活动订单合计金额应小于可下单金额，请调整！', 1])
})

test('a changed order keeps its address, whose cut-off and credit count, and shows its lines before they can be replaced', async () => {
  const screen = await wizard({ id: 'O1', orderType: '1', receiveAddrId: 'A2', receiveAddr: '浦口', dataOperationType: 'update' })
  expect([screen.title, screen.purchaseOrderItem.receiveAddr, server.sentTo('queryAddrById')]).toEqual(['修改订单', '浦口', []])
  expect([server.sentTo('queryOrderLimitTime'), server.sentTo('queryUserBalance')]).toEqual([[{ attr1: 'A2' }], [{ addressId: 'A2' }]])
  server.answers.queryAll = refused('忙')
  await screen.next()
  expect([screen.currentStepIndex, said()]).toEqual([1, ['查找订单行出错：忙']])
  server.answers.queryAll = ok([line(3)])
  await screen.next()
  expect(screen).toMatchObject({ currentStepIndex: 2, purchaseOrderItem: { beforeAmount: 60, afterAmount: 45 } })
})

test('another address brings its price list, and none empties the field', async () => {
  const screen = await wizard()
  const choose = async (address: object | null) => {
    const chosen = screen.selectAddress()
    takeLaunch().answer(address)
    await chosen
  }
  await choose({ id: 'A1', detailAddress: '别处' })
  expect([screen.purchaseOrderItem.receiveAddr, server.sentTo('queryOrderLimitTime').length]).toEqual(['建宁路58号', 1])
  await choose({ id: 'A2', addressName: '前置仓', detailAddress: '浦口', priceListId: 'L2' })
  expect(screen.purchaseOrderItem).toMatchObject({ receiveAddrId: 'A2', receiveAddr: '浦口', priceListId: 'L2' })
  await choose(null)
  await screen.next()
  expect([said(), server.sentTo('upsert')]).toEqual([['请选择收货地址'], []])
})

const atGoods = async (...lines: PurchaseLine[]) => {
  const screen = await wizard()
  await screen.next()
  Object.assign(screen.purchaseOrderItem, { normalOrderItems: lines, beforeAmount: lines.reduce((sum, { beforeAmount }) => sum + beforeAmount, 0) })
  return screen
}

test.each([
  [[], '请添加产品', 0],
  [[line(0), line(0)], '请添加产品数量', 2],
  [[line(11), line(0)], '订单合计金额应小于可用信控余额，请调整！', 1],
])('goods %# are refused', async (lines, text, left) => {
  const screen = await atGoods(...lines)
  await screen.next()
  expect([screen.currentStepIndex, said(), screen.purchaseOrderItem.normalOrderItems!.length, server.sentTo('normalOrderToSiebel')]).toEqual([2, [text], left, []])
})

test('after the cut-off by the phone’s clock there is nothing to do but to go back to the list', async () => {
  vi.useFakeTimers({ now: new Date('2024-05-20T17:00:01'), toFake: ['Date'] })
  try {
    server.answers.queryOrderLimitTime = ok('17:00:00')
    const screen = await atGoods(line(1))
    await screen.next()
    expect([said(), gotoMenu.mock.calls]).toEqual([['当前时间已经超过今日截至下单时间：17:00:00 ，不可以添加产品'], [['dmsPurchaseOrder']]])
    vi.setSystemTime(new Date('2024-05-20T16:59:59'))
    await screen.next()
    expect(screen.currentStepIndex).toBe(3)
  } finally {
    vi.useRealTimers()
  }
})

test('a changed policy is agreed to each time: who declined is asked again', async () => {
  const screen = await atGoods(line(1))
  await screen.next()
  server.answers.normalOrderToSiebel = (order) => ok({ ...order, attr4: '政策已变', attr5: order.attr2 === 'Y' ? 'N' : 'Y' })
  for (const answer of ['取消', '确认']) {
    const submitted = screen.submitOrder()
    await settled()
    expect(asked()).toEqual(['政策已变'])
    reply(answer)
    await submitted
  }
  const sent = server.sentTo('normalOrderToSiebel').slice(1).map(({ attr1, attr2, status }) => [attr1, attr2, status])
  expect(sent).toEqual([['Submit', 'N', 'To Be Submitted'], ['Submit', 'N', 'To Be Submitted'], ['Submit', 'Y', 'To Be Approved']])
  expect([said(), gotoMenu.mock.calls.length]).toEqual([['订单提交成功'], 1])
})

test('gifts of the last reply are not sent back from the goods', async () => {
  server.answers.normalOrderToSiebel = (order) => ok({ ...order, giftOrder: [{ normalOrderItems: [line(1)] }] })
  const screen = await atGoods(line(1))
  await screen.next()
  expect(screen.purchaseOrderItem.giftItems).toHaveLength(1)
  await screen.previous()
  await screen.next()
  expect(server.sentTo('normalOrderToSiebel')[1]).not.toHaveProperty('giftOrder')
})

test('the order below the wizard takes the news of it without touching its goods', async () => {
  server.answers.queryOrderWithItem = ok([line(3), line(1, { itemType: '2' })], { giftOrder: null })
  const order: PurchaseOrder = { id: 'O1', orderType: '1', receiveAddrId: 'A2', receiveAddr: '浦口' }
  const detail = open<OrderDetail>(dmsPurchaseOrderDetailController, { purchaseOrderItem: order })
  await settled()
  expect([detail.purchaseOrderItem.normalOrderItems, detail.purchaseOrderItem.giftItems]).toEqual([[line(3)], [line(1, { itemType: '2' })]])
  await detail.gotoModifyOrderPage()
  const screen = open<PurchaseWizard>(dmsPurchaseOrderNewController, {}, detail)
  await settled()
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  await screen.next()
  screen.purchaseOrderItem.normalOrderItems = [line(7)]
  vi.advanceTimersByTime(1000)
  vi.useRealTimers()
  await settled()
  expect([screen.purchaseOrderItem.normalOrderItems, server.sentTo('queryOrderWithItem').length]).toEqual([[line(7)], 2])
})

test('what was typed into a change that is given up shows nowhere', async () => {
  const standing = { id: 'O1', orderType: '1', receiveAddrId: 'A2', receiveAddr: '浦口', comments: '早上送' }
  server.answers.queryOrderWithItem = ok([line(3)], { giftOrder: null })
  server.answers.upsert = ok(standing)
  const detail = open<OrderDetail>(dmsPurchaseOrderDetailController, { purchaseOrderItem: standing })
  await detail.gotoModifyOrderPage()
  const screen = open<PurchaseWizard>(dmsPurchaseOrderNewController, {}, detail)
  screen.purchaseOrderItem.comments = '晚上送'
  await screen.goBack()
  expect(detail.purchaseOrderItem.comments).toBe('早上送')
  await screen.next()
  const left = screen.goBack()
  reply('确认')
  await left
  await settled()
  expect([screen.purchaseOrderItem.comments, detail.purchaseOrderItem]).toMatchObject(['晚上送', { comments: '早上送', beforeAmount: 60 }])
})

test('an order whose wizard was left with unsent counts shows the sums of the lines that it has', async () => {
  server.answers.queryOrderWithItem = ok([line(3)], { giftOrder: null })
  const detail = open<OrderDetail>(dmsPurchaseOrderDetailController, { purchaseOrderItem: { id: 'O1' } })
  await settled()
  emit('dmsPurchaseOrderUpdate', { id: 'O1', normalOrderItems: [line(50)], beforeAmount: 1000, afterAmount: 750 })
  await settled()
  expect(detail.purchaseOrderItem).toMatchObject({ beforeAmount: 60, afterAmount: 45 })
})
