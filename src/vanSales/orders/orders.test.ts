/*
 * Runs the controllers of new and stored van orders, and the count and money rules they use,
 * against a test server. Most tests open a screen, change its order or the server's answers, save,
 * and compare what was sent with what the screen still shows. An order and its receipt are told
 * apart by the last part of the path: a stored order goes to update, while a new order and any
 * receipt go to insert, in that order. Amounts are recomputed after a tick, so tests wait before
 * they read them.
 */
import { beforeEach, expect, test } from 'vitest'
import { nextTick } from 'vue'
import { createStack } from '@/app/stack'
import { root } from '@/app/state'
import { ok, open, refused, said, server, settled } from '@/test.kit'
import { EDITIONS } from '../editions'
import { takeGoods } from '../goods'
import { newVanOrderController, type NewVanOrder } from './newOrder.controller'
import { countsOnBoard, yuan } from './order.controller'
import type { VanLine, VanOrder } from '../records'
import { storedVanOrderController, type StoredVanOrder } from './storedOrder.controller'

/**
 * `qty` is the total in smallest units and has to agree with the counts, here 0 × 12 + qty × 1.
 * With the price of 2, six of them make 12.00.
 */
const goods = (itemType: VanLine['itemType'], qty: number, more = {}): VanLine =>
  ({ id: itemType, prodId: 'P', itemType, transfer: 12, subTransfer: 1, prodNum: 0, prodSubNum: qty, price: 2, minUnitprice: '2.00', stockNum: 10, qty, ...more })
/**
 * The 2.00 between the two amounts is what the driver let off.
 */
const stored = {
  id: 'O', orderNo: 'CX1', orderStatus: 'New', orderType: 'Car Order', payMethod: 'Cash', repertoryId: 'V', carNumber: '苏A·1', dotId: 'S',
  actualAmount: '12.00', afterAmount: '10.00',
} as VanOrder

beforeEach(() => {
  root.lov = {}
  // One path name serves two questions: with an orderId it gives the lines of that order, without
  // one the stock on the van. insert and update have no answer here, which a save reports as a
  // system error.
  server.answers.queryAll = ({ orderId }) => ok(orderId ? [goods('Sales Products', 6)] : [{ prodId: 'P', totalNum: 10 }])
})

const reloads: string[] = []
const above = (more = {}) => ({
  carPinNavigator: createStack(), vanEdition: EDITIONS.driver, currentSelectCarInfo: { id: 'V', warehouseName: '1号仓', acctId: 'D' },
  queryCarPin: () => reloads.push('overview'), queryCarSalesList: () => reloads.push('orders'), ...more,
})
const newOrder = (more: Partial<VanOrder> = {}) => {
  const screen = open<NewVanOrder>(newVanOrderController, {}, above())
  // The outlet is written straight into the order; together with the van from `above` it passes
  // the checks for van and outlet.
  Object.assign(screen.orderItem, { dotId: 'S', dotName: '便民', ...more })
  return screen
}

test('what is sold and given along of a product together stops at what is on board', () => {
  const lines = [goods('Sales Products', 6), goods('Gift Products', 3)]
  const plus = (line: VanLine, typed: 'limited' | 'free' = 'limited') => (countsOnBoard(() => lines, typed)[1]!.rule as (of: VanLine) => ReturnType<typeof yuan>)(line)
  // Ten are on board: 7 sold with 3 given along fit exactly, and so do 4 given along with 6 sold.
  expect([plus(lines[0]!).step(6, 1), plus(lines[1]!).step(3, 1)]).toEqual([7, 4])
  lines[1]!.qty = 4
  // Now 7 + 4 = 11 is too much: the step stays at 6 and the typed count falls to 0. The free one
  // keeps 7 and says nothing, hence two alerts.
  expect([plus(lines[0]!).step(6, 1), plus(lines[0]!).clean('7'), plus(lines[0]!, 'free').clean('7')]).toEqual([6, '0', '7'])
  expect(said()).toEqual(Array(2).fill('超出当前库存数量，请谨慎添加'))
  // Without a known stock there is no limit.
  expect(plus({ ...lines[0]!, stockNum: undefined }).step(6, 1)).toBe(7)
})

test.each([[12.35, -1, '11.35'], [1, -1, 0], ['1.01', -1, '0.01'], [0.5, 1, '1.50']] as const)('%s yuan and %s', (value, by, after) => {
  // From 1 yuan or less a step down ends at 0, so 1.01 still gives 0.01.
  expect(yuan().step(value, by)).toBe(after)
  expect(yuan(true).step('0.50', -1)).toBe('-0.50')
})

test('what the outlet pays follows the goods; what the driver let off lasts until they change', async () => {
  const screen = open<StoredVanOrder>(storedVanOrderController, { orderItem: stored }, above())
  await settled()
  // The loaded lines sum to the same 12.00 as before, so the reduced amount survives. Seven pieces
  // make 14.00 and replace it.
  expect([screen.orderItem.actualAmount, screen.orderItem.afterAmount]).toEqual(['12.00', '10.00'])
  screen.salesOrderItem[0]!.prodSubNum = 7
  await nextTick()
  expect([screen.orderItem.actualAmount, screen.orderItem.afterAmount]).toEqual(['14.00', '14.00'])
})

test('a refused order stays as it is; a closed one whose payment got lost sends only that again, under the same number', async () => {
  server.answers.update = refused('库存不足')
  const screen = open<StoredVanOrder>(storedVanOrderController, { orderItem: stored }, above())
  await settled()
  await screen.saveOrder('Closed')
  expect([said(), screen.orderItem.orderStatus, screen.isEditable()]).toEqual([['提交失败：库存不足'], 'New', true])
  server.answers.update = ok({ submitDate: '2026-12-25 10:00:00' })
  await screen.saveOrder('Closed')
  // update went through but insert has no answer: the order is closed and can't be edited, and its
  // payment is still due.
  expect([said().at(-1), screen.isUnpaid, screen.isEditable()]).toEqual(['系统错误!', true, false])
  server.answers.insert = ok({ id: 'R' })
  await screen.saveOrder('Closed')
  const [first, second] = server.sentTo('insert')
  // The two updates are the refused and the accepted one; the third save went straight to the
  // payment. Equal bodies mean that the receipt kept its id.
  expect([server.sentTo('update').length, second, screen.isUnpaid]).toEqual([2, first, false])
  expect(second).toMatchObject({ receiptAmount: '10.00', payAmount: '10.00', orderId: 'O', payMethod: 'Cash' })
  // The answer tells only what the submission has changed.
  expect(screen.orderStack.pages.at(-1)).toMatchObject({
    path: 'html/carPin/car.order.look', data: { orderItem: { orderNo: 'CX1', carNumber: '苏A·1', submitDate: '2026-12-25 10:00:00' } },
  })
})

test('a closed order whose payment never arrived still takes it when it is opened again', async () => {
  const receipts: object[] = []
  // Lines are asked for with both ids; other queries get `receipts`, read at the time of the call,
  // so what is pushed later shows at the next opening.
  server.answers = { ...server.answers, insert: ok({ id: 'R' }), queryAll: ({ orderId, stockId }) => ok(orderId && stockId ? [goods('Sales Products', 6)] : receipts) }
  const openClosed = async () => {
    const screen = open<StoredVanOrder>(storedVanOrderController, { orderItem: { ...stored, orderStatus: 'Closed' } }, above())
    await settled()
    return screen
  }
  const screen = await openClosed()
  expect(screen.isUnpaid).toBe(true)
  await screen.saveOrder('Closed')
  expect([server.sentTo('update'), server.sentTo('insert')]).toMatchObject([[], [{ orderId: 'O', payAmount: '10.00' }]])
  receipts.push({ receiptNo: 'SK1', payMethod: 'Cash' })
  expect((await openClosed()).isUnpaid).toBe(false)
})

test('a submission whose answer got lost is sent again although its goods have left the van by now', async () => {
  const screen = open<StoredVanOrder>(storedVanOrderController, { orderItem: { ...stored, payMethod: 'Acount' } }, above())
  await settled()
  await screen.saveOrder('Closed')
  // Only 4 are left for an order of 6. After a submission to close without an answer the stock
  // check is passed over, or this save would stop there.
  server.answers = { ...server.answers, queryAll: ok([{ prodId: 'P', totalNum: 4 }]), update: ok({}) }
  await screen.saveOrder('Closed')
  expect(said()).toEqual(['系统错误!', '提交成功!'])
})

test('goods taken back are sent below 0, and their money as a refund; the screen keeps its amounts', async () => {
  server.answers.insert = ok({})
  const screen = newOrder({ orderType: 'Return Car Order' })
  // The change of type empties the goods on the next tick; goods taken before that would be lost.
  await nextTick()
  // 1 × 12 + 50 = 62 pieces at 2 make 124.00. The van holds 10, which doesn't limit a return.
  takeGoods(screen.orderItem, screen.salesOrderItem, [{ id: 'P', prodId: 'P', prodNum: 1, prodSubNum: 50, transfer: 12, subTransfer: 1, price: 2 }])
  await nextTick()
  await screen.saveOrder('Closed')
  const [order, receipt] = server.sentTo('insert')
  expect(order).toMatchObject({ actualAmount: '-124.00', afterAmount: '-124.00', isEffective: 'Y', orderItemList: [{ qty: -62, promoTotalAmount: '124.00' }] })
  expect(receipt).toMatchObject({ payMethod: 'Refund', receiptAmount: '-124.00', payAmount: '-124.00' })
  // The minus signs are put on the copies that are sent, not on the order itself.
  expect(screen.orderItem.actualAmount).toBe('124.00')
})

test('a return that was saved is edited above 0 and sent below it, whatever there is on the van', async () => {
  server.answers = {
    ...server.answers, update: ok({}), insert: ok({}),
    // Saved returns come with a quantity below 0 and no stock, and the van itself is empty.
    queryAll: ({ orderId }) => ok(orderId ? [goods('Sales Products', 6, { qty: -6, stockNum: undefined })] : []),
  }
  const screen = open<StoredVanOrder>(
    storedVanOrderController, { orderItem: { ...stored, orderType: 'Return Car Order', actualAmount: '-12.00', afterAmount: '-10.00' } }, above()
  )
  await settled()
  // Opening drops the signs, and saving puts them back.
  expect([screen.orderItem.actualAmount, screen.orderItem.afterAmount]).toEqual(['12.00', '10.00'])
  await screen.saveOrder('Closed')
  expect(server.sentTo('update')[0]).toMatchObject({ actualAmount: '-12.00', afterAmount: '-10.00', orderItemList: [{ qty: -6, promoTotalAmount: '12.00' }] })
  expect(server.sentTo('insert')[0]).toMatchObject({ receiptAmount: '-10.00', payAmount: '-10.00', payMethod: 'Cash' })
})

test('a new order is sold only as far as there are goods, and on account without a receipt', async () => {
  server.answers.insert = ok({})
  const screen = newOrder()
  const pickMilk = (count: number) => takeGoods(screen.orderItem, screen.salesOrderItem, [
    { id: 'P', prodId: 'P', prodNum: 0, prodSubNum: count, transfer: 12, subTransfer: 1, price: 2, stockNum: 10 },
  ])
  pickMilk(6)
  screen.orderItem.prodType = 'Gift Products'
  pickMilk(5)
  // The first goods of an order get their price at whole cents, hence '2.00'; what is given along
  // costs 0.
  expect(screen.salesOrderItem.map(({ itemType, price }) => [itemType, price])).toEqual([['Sales Products', '2.00'], ['Gift Products', 0]])
  await screen.saveOrder('New')
  // The type is still the gift, so this sets the 5 to 4 and leaves the 6 sold: 10 in all, where 11
  // was refused.
  pickMilk(4)
  screen.selectPay('Acount')
  await screen.saveOrder('Closed')
  // A single insert: the first save stopped before sending, and an order on account sends no
  // receipt. Gifts add nothing to the 12.00.
  expect([said(), server.sentTo('insert')]).toMatchObject([
    ['超出当前库存数量，请谨慎添加', '提交成功!'], [{ payMethod: 'Acount', checkStatus: 'Uncheck', afterAmount: '12.00' }],
  ])
})
