import { expect, test } from 'vitest'
import { nextTick } from 'vue'
import { createStack } from '@/app/stack'
import { ok, open, refused, said, server, settled } from '@/test.kit'
import { quickRecordProdListController, type QuickGoods } from './goods.controller'
import { quickRecordOrderNewController, type QuickOrder } from './order.controller'
import { quickRecordStoreListController, type QuickStores } from './stores.controller'

const units = [{ unitName: 'Case', transferCount: 12 }, { unitName: 'Box', transferCount: 1 }]
const product = (id: string, descTypeBill: string) => ({
  id, prodId: id, prodName: id, basePrice: 1.333, unitList: units, descLogisBill: '常温', descTypeBill, pageSize: 20,
})

async function openGoods() {
  const store = { id: 'K1', acctName: '一店', acctType: 'KAStore', distributorErpAddrId: 'E1' }
  Object.assign(server.answers, {
    queryDirectAll: ok([store]), queryLogisticsLine: ok([]), queryById: ok({ ...store, acctDiretOrederCount: 2 }),
    queryByProdPage: ok([product('A', '纯奶'), product('B', '乳饮料'), product('C', '纯奶')]),
    queryGiftProdPage: ok([{ ...product('G', '纯奶'), minUnit: 'Box', transfer: 12 }]),
    queryOrderProductData: ok({}), fastInsert: ok(),
  })
  const stores = open<QuickStores>(quickRecordStoreListController)
  await settled()
  stores.recordDate = stores.shipDates[2]!
  await stores.gotoItemPage(createStack(), stores.dotPageInfo.list[0]!)
  const order = open<QuickOrder & QuickStores>(quickRecordOrderNewController, {}, stores)
  const goods = open<QuickGoods & QuickOrder>(quickRecordProdListController, {}, order)
  await settled()
  const line = (id: string) => goods.lines().find(({ prodId }) => prodId === id)!
  const choose = async (orderType: string, orderMainType = orderType) => {
    Object.assign(order.orderItem, { orderType, orderMainType })
    await nextTick()
    await settled()
  }
  return { stores, order, goods, line, choose }
}

interface Sent { id: string; shipDate: string; fastList: { orderType: string; totalPrice: string; orderItemList: Record<string, unknown>[] }[] }
const sent = () => server.sentTo('fastInsert') as unknown as Sent[]

test('every type keeps its own counts, and all are sent at once', async () => {
  const { stores, goods, line, choose } = await openGoods()
  line('A').prodSubNum = '30'
  goods.selectProdItem(line('A'))
  goods.selectProdItem(line('B'))
  expect(line('A')).toMatchObject({ prodNum: 2, prodSubNum: 6 })
  line('B').prodSubNum = '3'
  line('C').prodNum = '0'
  expect(goods.orderProdCount()).toBe('2/3')
  Object.assign(goods.prodTypeInfo, { descLogisBill: '常温', descTypeBill: '纯奶' })
  expect(goods.orderProdCount()).toBe('1/2')

  await choose('Gift Order')
  line('G').prodNum = '1'
  await choose('Ordinary Order1')
  goods.saveProd()
  await settled()
  const [{ id, shipDate, fastList }] = sent() as [Sent]
  // The lines tell the server which order they belong to.
  const headIds = fastList.map(({ orderItemList }) => new Set(orderItemList.map(({ headId }) => headId)))
  expect([headIds.map(({ size }) => size), new Set(headIds.flatMap((ids) => [...ids])).size]).toEqual([[1, 1], 2])
  expect([id, shipDate]).toEqual(['', stores.shipDates[2]])
  expect(fastList.map(({ orderType, totalPrice, orderItemList }) => [orderType, totalPrice, orderItemList.map(({ prodId, orderQty }) => [prodId, orderQty])])).toEqual([
    ['Ordinary Order1', '43.99', [['A', 30], ['B', 3]]],
    ['Gift Order', '16.00', [['G', 12]]],
  ])
  expect(said()).toEqual(['保存成功'])
  expect([stores.quickRecordNavigator.pages, stores.dotPageInfo.list[0]!.acctDiretOrederCount]).toEqual([[], 2])
})

test('a refused save loses nothing, and repeated it makes no further order', async () => {
  const { goods, line } = await openGoods()
  goods.saveProd()
  line('A').prodNum = '1'
  server.answers.fastInsert = refused('忙')
  goods.saveProd()
  await settled()
  // Nothing is there to be deleted.
  line('A').prodNum = '0'
  goods.saveProd()
  expect(said()).toEqual(['请添加产品', '保存失败：忙', '请添加产品'])
  line('A').prodNum = '1'
  server.answers.fastInsert = ok()
  goods.saveProd()
  await settled()
  expect(sent()[1]).toEqual(sent()[0])
})

test('goods set to 0 after a save without an answer are named, so that they go', async () => {
  const { goods, line } = await openGoods()
  const save = async (...counts: [string, string][]) => {
    for (const [id, count] of counts) line(id).prodNum = count
    goods.saveProd()
    await settled()
  }
  delete server.answers.fastInsert
  await save(['B', '1'], ['C', '2'])
  server.answers.fastInsert = refused('忙')
  await save(['B', '0'], ['A', '3'])
  await save(['A', '0'], ['C', '0'])
  expect(sent().map(({ fastList }) => fastList[0]!.orderItemList.map(({ prodId, orderQty, dataOperationType }) => [prodId, orderQty, dataOperationType]))).toEqual([
    [['B', 12, 'new'], ['C', 24, 'new']],
    [['A', 36, 'new'], ['B', 0, 'delete'], ['C', 24, 'new']],
    [['B', 0, 'delete'], ['C', 0, 'delete']],
  ])
})

test('a store that was served stays as it is where it can not be fetched again', async () => {
  const { stores } = await openGoods()
  const [store] = stores.dotPageInfo.list
  for (const answer of [refused('忙'), undefined]) {
    server.answers.queryById = answer
    await stores.back(store!)
  }
  expect([said(), stores.dotPageInfo.list]).toEqual([['系统错误!'], [expect.objectContaining({ id: 'K1', acctName: '一店' })]])
})
