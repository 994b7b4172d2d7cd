/*
 * Checks what a stock count sends to the books, through the controller and a made-up server.
 * `openCount` opens the screen and waits for the stock, `find` plays the product picker, and the
 * tests then compare the messages shown and the bodies sent to `insert`. The cases are a normal
 * count, one whose answer got lost, and one begun before the stock could be loaded.
 */
import { expect, test } from 'vitest'
import { createStack } from '@/app/stack'
import { takeLaunch } from '@/pickers/protocol'
import { ok, open, refused, said, server, settled } from '@/test.kit'
import { stockCountController, type StockCount } from './count.controller'

/**
 * A Case holds 24 Boxes, so 1 Case and 0 Boxes are 24 in smallest units.
 */
const stock = (prodId: string, big: number, small: number) =>
  ({ id: `row ${prodId}`, prodId, prodName: prodId, maxUnit: 'Case', minUnit: 'Box', maxTransferCount: 24, minTransferCount: 1, maxUnitNum: big, minUnitNum: small })

const openCount = async () => {
  const screen = open<StockCount>(stockCountController, {}, {
    carPinNavigator: createStack(), currentSelectCarInfo: { id: 'V', carNumber: '苏A·1', acctId: 'D' }, queryInventory: () => {},
  })
  await settled()
  return screen
}
/**
 * The picker has to be answered before `addProduct` is awaited, because that call waits for the
 * answer.
 */
const find = async (screen: StockCount, prodId: string, prodSubNum: number) => {
  const added = screen.addProduct()
  takeLaunch().answer([{ id: prodId, prodId, prodName: prodId, prodUnit: 'Case', prodSubUnit: 'Box', transfer: 24, subTransfer: 1, prodNum: 0, prodSubNum }])
  await added
}

test('only what differs is a line, but the books are set for everything; what is gone is 0 there', async () => {
  server.answers = { ...server.answers, queryAll: ok([stock('same', 1, 0), stock('gone', 0, 10)]), insert: refused('重复') }
  const screen = await openCount()
  const [same, gone] = screen.shownLines()
  // 24 Boxes instead of 1 Case is the same total, so nothing counts as changed.
  Object.assign(same!, { adjustBigNum: 0, adjustSmallNum: 24 })
  await screen.submit()
  // Whole numbers are checked before the totals are compared, hence the second message.
  same!.adjustSmallNum = '1.5'
  await screen.submit()
  same!.adjustSmallNum = 24
  screen.remove(gone!)
  await find(screen, 'found', 5)
  // Added with a count of 0, this product is neither a changed line nor an entry for the books.
  await find(screen, 'none', 0)
  await screen.submit()
  expect(said()).toEqual(['没有修改数据！', '实际数量输入错误!', '新建失败:重复'])
  const [sent] = server.sentTo('insert')
  expect(sent!.invTransferItem).toMatchObject([
    { prodId: 'gone', minNum: 10, adjustMinNum: 0, transferMinNum: -10, dataOperationType: 'del' }, { prodId: 'found', minNum: 0, adjustMinNum: 5, transferMinNum: 5 },
  ])
  expect(sent!.carStock).toMatchObject([
    { id: 'row same', totalNum: 24, dataOperationType: 'old' }, { id: 'row gone', totalNum: 0, dataOperationType: 'update' },
    { prodId: 'found', totalNum: 5, dataOperationType: 'new' },
  ])
})

test('what a count without an answer has corrected is put right by the next one', async () => {
  server.answers.queryAll = ok([{ ...stock('P', 1, 0), countId: 'C1' }])
  const screen = await openCount()
  const [line] = screen.shownLines()
  line!.adjustBigNum = 2
  await find(screen, 'found', 5)
  // No answer comes back, so both products are remembered as possibly corrected already.
  await screen.submit()
  // Back at the recorded 24, the line would normally be left out; it is sent with a difference of
  // 0, in case the books now say 48.
  line!.adjustBigNum = 1
  // For the same reason the added product is marked 'del' with a count of 0 instead of being
  // dropped.
  screen.remove(screen.shownLines()[1]!)
  server.answers.insert = ok()
  await screen.submit()
  expect(server.sentTo('insert')[1]).toMatchObject({
    invTransferItem: [{ prodId: 'P', transferMinNum: 0 }, { prodId: 'found', transferMinNum: 0 }],
    carStock: [{ id: 'row P', countId: 'C1', totalNum: 24, dataOperationType: 'old' }, { prodId: 'found', totalNum: 0, dataOperationType: 'update' }],
  })
})

test('what was found before the books could be had stays on the count, without a second row in them', async () => {
  server.answers.queryAll = refused('忙')
  const screen = await openCount()
  await find(screen, 'P', 3)
  await find(screen, 'Q', 4)
  await screen.submit()
  expect([said().at(-1), screen.hasStock]).toEqual(['库存加载失败，请重新加载后再提交', false])
  server.answers.queryAll = ok([stock('P', 1, 0)])
  // Asking again works because `hasStock` is still false. P takes over its row and recorded Case
  // but keeps the 3 Boxes counted; Q, which the books don't have, stays an added line.
  screen.loadStock()
  await settled()
  expect(screen.shownLines()).toMatchObject([
    { prodId: 'P', stock: { id: 'row P' }, bigNum: 1, adjustBigNum: 0, adjustSmallNum: 3 }, { prodId: 'Q', addFlag: true, adjustSmallNum: 4 },
  ])
})
