/*
 * Drives the stock, sales and batch controllers from opening to saving against a test server. A
 * test sets the server's answers, opens a screen through `collecting`, adds products by emitting
 * `addProduct`, and saves. It then compares the messages said, the requests sent and the kinds of
 * record reported back to the opener. Answers and edition have to be set before a screen opens,
 * because the stock and KA batch screens query while opening.
 */
import { expect, test } from 'vitest'
import { emit } from '@/app/events'
import { createStack } from '@/app/stack'
import { layer, root, type PageData } from '@/app/state'
import type { Product } from '@/goods/products'
import type { CollectingOpener } from '@/records/collecting'
import { ok, open, refused, said, server, settled } from '@/test.kit'
import { batchController, type BatchPlace, type BatchScreen, type BatchTask } from './batch.controller'
import { newSalesController, storedSalesController, type NewSales, type StoredSales } from './sales.controller'
import { stockCountController, type StockCount, type StockTask } from './stock.controller'
import type { Visited } from './productPick.controller'

const accntItem = { acctId: 'A1', acctName: '鼓楼店', acctParentId: 'D1', acctParentName: '金穗' }
const product = (id: string, more: Partial<Product> = {}): Product => {
  // A Case holds 24 and a Box 1. The '.0' at the end of `created` is there to be cut: the sales
  // test expects the time without it.
  const units = [['Case', 24], ['Box', 1]].map(([unitName, transferCount], at) => ({
    id: `${id}-${at}`, unitName: String(unitName), transferCount: transferCount!, created: '2024-05-20 10:00:00.0',
  }))
  // `saleUnits` and `unitList` share one array, and `more` can replace either of them.
  return { id, prodId: id, prodCode: id, prodName: `产品${id}`, saleUnits: units, unitList: units, ...more }
}

/** A screen that collects at an account, over the one that opened it. */
function collecting<S extends object>(controller: (screen: S) => void, record?: object) {
  const left: string[] = []
  const opener: CollectingOpener & PageData<object> = {
    pageData: { accntItem, record },
    security: 'my',
    currentItemNavigator: createStack(),
    // Notes the kind of record that a screen reports when it is done. The tests expect one entry
    // even after several refused saves.
    addBack: (kind) => void left.push(kind),
    goProductList: () => undefined,
  }
  const screen = open<S>(controller, {}, Object.assign(layer<object>(root), opener))
  return { screen, left }
}

async function countStock(edition: string, task: StockTask = 'count', visited: Visited = 'store', record?: object) {
  // The edition decides how stock is counted, so it must be set before the controller runs.
  root.user.appId = edition
  const opened = collecting<StockCount>((screen) => stockCountController(screen, task, visited), record)
  await settled()
  return opened
}

test('stock at an outlet begins with what was counted last, and new products stand before it', async () => {
  server.answers.queryAll = ok([{ prodId: 'P1', prodCode: 'P1', maxUnitName: 'Case', minUnitName: 'Box', beforeStockBigUnit: 2, beforeStockMinUnit: 5 }])
  server.answers.insertStockInfo = refused('库存已锁定')
  const { screen, left } = await countStock('qz')
  // P1 is in the list already and is not added again, so its counts 2 and 5 survive. P3 is cut
  // down to its Case to cover a product with a single unit.
  emit('addProduct', [product('P2'), product('P1'), product('P3', { saleUnits: product('P3').saleUnits!.slice(0, 1) })])
  const lines = screen.depotItem.prodList
  expect(lines.map((line) => [line.prodId, line.maxUnitCount, line.minUnitCount])).toEqual([['P2', 0, 0], ['P3', 0, 0], ['P1', 2, 5]])

  // Index 2 is P1, behind the two new products. An emptied count stops the save before anything is
  // sent, so the first request below already carries '7'.
  lines[2]!.minUnitCount = ''
  await screen.addSave()
  lines[2]!.minUnitCount = '7'
  await screen.addSave()
  server.answers.insertStockInfo = ok()
  await screen.addSave()
  expect(said()).toEqual(['P1数据输入错误', '新建失败:库存已锁定', '新建成功!'])
  // The refused save and the one after it must send the same, which shows that building a request
  // leaves the lines on the screen as they were.
  const [first, second] = server.sentTo('insertStockInfo')
  expect(second).toEqual(first)
  expect([first, left]).toMatchObject([{ acctId: 'A1', dataOperationType: 'new', prodList: [{ bigTransferCount: 24 }, {}, { minUnitCount: '7' }] }, ['depot']])
})

test('products that were added before the last stock arrives keep their counts', async () => {
  // A placeholder until the query runs and puts its `resolve` here. This holds the last stock back
  // while the product is added and counted.
  let answer = (_: ReturnType<typeof ok>) => {}
  server.answers.queryAll = () => new Promise((resolve) => (answer = resolve))
  const { screen } = await countStock('qz')
  emit('addProduct', [product('P1')])
  screen.depotItem.prodList[0]!.maxUnitCount = 9
  // The late answer has 1 for P1, but the 9 typed meanwhile stays. P2 is not in the list yet, so
  // it joins with its 3.
  answer(ok([{ prodId: 'P1', beforeStockBigUnit: 1 }, { prodId: 'P2', beforeStockBigUnit: 3 }]))
  await settled()
  expect(screen.depotItem.prodList.map(({ maxUnitCount }) => maxUnitCount)).toEqual([9, 3])
})

test('goods offered on a visit to a dealer have their units in every edition', async () => {
  server.answers.queryAll = ok([])
  // In this edition a store counts in a single number, while a dealer still counts in units.
  const { screen } = await countStock('corvel', 'count', 'dealer')
  const offered = product('P1')
  // With `unitList` gone, the unit names have to come from `saleUnits`.
  delete offered.unitList
  emit('addProduct', [offered])
  // At a dealer the counts go by the `afterStock` names instead of `maxUnitCount` and
  // `minUnitCount`.
  expect(screen.depotItem.prodList).toMatchObject([{ maxUnitName: 'Case', afterStockBigUnit: 0, minUnitName: 'Box', afterStockMinUnit: 0 }])
})

test('stock at a KA store begins with the books, and travels as text', async () => {
  server.answers.queryAll = ok([{ prodId: 'P1', prodCode: 'P1', minimumUnitNum: 4 }, { prodId: 'P2', prodCode: 'P2', minimumUnitNum: 3 }])
  // The books know P1 alone, so its 12 replaces the 4 counted last, while P2 falls back on its own
  // 3.
  server.answers.querySaleStorage = ok(null, { rows: [{ prodId: 'P1', todayStock: 12 }] })
  server.answers.insertStockInfo = ok()
  const { screen } = await countStock('corvel')
  expect(server.sentTo('querySaleStorage')).toEqual([{ acctId: 'A1', prodIdLists: ['P1', 'P2'] }])
  const counts = () => screen.depotItem.prodList.map(({ minimumUnitNum }) => minimumUnitNum)
  expect(counts()).toEqual([12, 3])
  // An empty count and a mere sign are refused, but 0 is a count. The single request expected
  // below shows that the first two saves sent nothing, and that numbers go out as text.
  for (const count of ['', '-', 0]) {
    screen.depotItem.prodList[1]!.minimumUnitNum = count
    await screen.addSave()
  }
  expect(said()).toEqual(['P2数据不能为空', 'P2数据不能为空', '新建成功!'])
  expect(server.sentTo('insertStockInfo')).toMatchObject([{ prodList: [{ minimumUnitNum: '12' }, { minimumUnitNum: '0' }] }])
})

// Nothing is edited before saving, so what is sent shows where the counts began: 'correct' takes
// the `before` counts 2 and 5, 'correctAsStored' the record's own 1 and 0. The third case also
// shows that a fraction may be sent.
test.each<[edition: string, task: StockTask, visited: Visited, sent: object]>([
  ['qz', 'correct', 'store', { prodList: [{ maxUnitCount: 2, minUnitCount: 5 }] }],
  ['qz', 'correctAsStored', 'store', { prodList: [{ maxUnitCount: 1, minUnitCount: 0 }] }],
  ['corvel', 'correct', 'store', { org_id: 'O1', prodList: [{ prodId: 'P1', prodCode: 'P1', minimumUnitNum: '7.5' }] }],
])('a count is corrected (%s, %s)', async (edition, task, visited, sent) => {
  server.answers.insertStockInfo = ok()
  // The two sets of counts differ on purpose; with equal numbers the tasks could not be told
  // apart.
  const counted = { prodId: 'P1', prodCode: 'P1', maxUnitName: 'Case', minUnitName: 'Box', maxUnitCount: 1, minUnitCount: 0, minimumUnitNum: 7.5 }
  const { screen, left } = await countStock(edition, task, visited, { ...counted, beforeStockBigUnit: 2, beforeStockMinUnit: 5 })
  await screen.addSave()
  expect([server.sentTo('insertStockInfo'), said(), left]).toMatchObject([[sent], ['操作成功!'], ['depot']])
})

test('sales name their products once, count each unit, and need a period that runs forwards', async () => {
  server.answers.insert = ok()
  const { screen, left } = collecting<NewSales>(newSalesController)
  await screen.addSave()
  emit('addProduct', [product('P1')])
  const [line] = screen.prodList
  // A line just added can't be saved until its units are counted.
  await screen.addSave()
  // Zero in both units is refused too, be it text or number; 3 and 0 will pass.
  Object.assign(line!, { unit1Count: '0', unit2Count: 0 })
  await screen.addSave()
  line!.unit1Count = 3
  emit('addProduct', [product('P1'), product('P2')])
  // P1 was not added twice and P2 went behind it, so index 1 is P2, and P1 is left with its 3.
  screen.deleteProd(screen.prodList[1]!)
  // This puts the start after the end. The next step sets both to the same day, which is allowed.
  screen.saleVolume.startDate = '2099-01-01'
  await screen.addSave()
  screen.saleVolume.endDate = '2099-01-01'
  await screen.addSave()
  expect(said()).toEqual(['请添加产品!', 'P1数据输入错误', 'P1数据输入错误', '开始时间不能大于结束时间', '提交成功'])
  const saleUnits = [{ unitName: 'Case', unitCount: 3, created: '2024-05-20 10:00:00' }, { unitName: 'Box', unitCount: 0 }]
  expect([server.sentTo('insert'), left]).toMatchObject([[{ acctParentName: '金穗', prodList: [{ prodId: 'P1', saleUnits }] }], ['sales']])
})

test('stored sales are saved with all their lines, and not before those are there', async () => {
  // Three lines at a page size of 2 need two pages, so a save after the first page would lose P3.
  const lines = [1, 2, 3].map((id) => ({ id, prodCode: `P${id}`, unit1Name: 'Case', unit1Count: id, pageSize: 2 }))
  // The first load fails, and the save that follows must not go ahead without the lines.
  server.answers.queryByExamplePage = () => refused('稍后再试')
  const sales = { uniqueVolumeId: 'S1', startDate: '2024-05-01', endDate: '2024-05-07', remark: '' }
  const { screen, left } = collecting<StoredSales>(storedSalesController, sales)
  await settled()
  await screen.save()
  server.answers.queryByExamplePage = ({ currentCount }) => ok(lines.slice(Number(currentCount), Number(currentCount) + 2))
  server.answers.batchUpdate = ok()
  screen.load()
  await settled()
  screen.salesItemPageInfo.remark = '雨天'
  await screen.save()
  expect(said()).toEqual(['稍后再试', '系统错误！', '修改成功!'])
  // The lines are the values of the request object, and the one remark of the sale is copied onto
  // each of them.
  expect([Object.values(server.sentTo('batchUpdate')[0]!), left]).toMatchObject([lines.map(({ id }) => ({ id, remark: '雨天' })), ['sales']])
})

async function batches(edition: string, task: BatchTask, place: BatchPlace, record?: object) {
  root.user.appId = edition
  const opened = collecting<BatchScreen>((screen) => batchController(screen, task, place), record)
  await settled()
  return opened
}

test('batches of a product are recorded together with those that were there', async () => {
  const { screen, left } = await batches('qz', 'new', 'visit')
  // Without a product there is nothing to begin a batch of, and nothing to save.
  screen.addBatch()
  await screen.save()
  // Where its batches can't be had, the product is not taken over.
  emit('addProduct', [product('P1')])
  await settled()
  await screen.save()
  // B1 has no mark and is not edited below, yet it is sent as an update.
  server.answers.queryAll = ok([{ id: 'B1', productDate: '2024-05-01', unit1Name: 'Case', unit1Count: 1 }])
  server.answers.insert = ok()
  emit('addProduct', [product('P1')])
  await settled()
  screen.addBatch()
  // Changing to P2 fails, so P1 must stay with both of its batches, and the save sends those.
  server.answers.queryAll = refused()
  emit('addProduct', [product('P2')])
  await settled()
  await screen.save()
  expect(said()).toEqual(['请选择产品;', '请添加产品!', '系统错误!', '请添加产品!', '系统错误!', '新建成功!'])
  expect([server.sentTo('insert'), left]).toMatchObject([
    [{ prodId: 'P1', batchList: [{ id: 'B1', dataOperationType: 'update' }, { prodId: 'P1', dataOperationType: 'new', unit2Name: 'Box', unit2Count: '0' }] }],
    ['batch'],
  ])
})

test('the batches of a KA store are edited beside the books, and a refusal keeps them', async () => {
  server.answers.querySaleStorage = ok(null, { rows: [{ todayStock: 30 }] })
  // One count is a number and the other text, so the total has to convert them. A plain 1.1 + 2.2
  // gives 3.3000000000000004 or a near neighbour, so the expected 3.3 also needs rounding.
  server.answers.queryAll = ok([{ id: 'B1', batchNum: '20240501 A01', minUnitCount: 1.1 }, { id: 'B2', batchNum: '20240501 A02', minUnitCount: '2.2' }])
  server.answers.batchUpdate = { success: false, result: '批次已冻结' }
  const { screen } = await batches('qz', 'edit', 'kaStore', { prodId: 'P1', prodName: '酸奶', dataDealer: 'D1' })
  expect([screen.stockNum, screen.totalNum()]).toEqual([30, 3.3])
  screen.addBatch()
  // The letter is not set here, so the A in 20240520 A07 comes from the batch as it was begun.
  Object.assign(screen.added[0]!, { batchNum1: '20240520', batchNum3: '7' })
  // 1.5 differs from the 1.1 that was loaded, which marks B1 as an update. B2 is untouched and
  // goes along with an empty mark.
  screen.stored[0]!.minUnitCount = '1.5'
  await screen.save()
  // Saving again numbers and marks the same objects anew. That must change nothing: 07 is not
  // padded further, and B1 is still compared with its loaded count.
  await screen.save()
  expect(said()).toEqual(['修改失败批次已冻结', '修改失败批次已冻结'])
  const [first, second] = server.sentTo('batchUpdate').map((sent) => Object.values(sent))
  expect(second).toEqual(first)
  expect(first).toMatchObject([
    { batchNum: '20240520 A07', productDate: '2024-05-20', dataOperationType: 'new', dataDealer: 'D1', dataSource: 'App' },
    { id: 'B1', dataOperationType: 'update' },
    { id: 'B2', dataOperationType: '' },
  ])
})
