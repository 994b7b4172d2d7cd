/*
 * Runs the ledger controllers against a test server whose answers are set by the last part of a
 * path. The tests follow what a user does, then compare the messages shown, the requests sent and
 * whether the page was left. Where no answer is set, the tests count on the request failing, and
 * use that for the cases of a lost connection. Answers for what a controller loads on opening have
 * to be set before it is opened.
 */
import { expect, test, vi } from 'vitest'
import { emit } from '@/app/events'
import type { PageStack } from '@/app/stack'
import { ok, open, refused, said, server, settled } from '@/test.kit'
import { addProductsController, type AddProducts } from './addProducts.controller'
import { historyController, type History } from './history.controller'
import { ledgers, type LedgerLine, type LedgerName } from './ledgers'
import { outletReportController, type OutletReport } from './outletReport.controller'
import { psiStepController, type PsiStep } from './psiStep.controller'
import { reportController, STOCK, type Report } from './report.controller'

const accntItem = { acctId: 'A1', acctName: '家和超市', orgId: 'ORG' }
const line: LedgerLine = { id: 'L1', acctId: 'A1', acctName: '家和超市', prodId: 'P1', prodName: '纯牛奶', orgId: 'ORG' }

/**
 * addBack is a spy, so a test can tell that a page was left once and with which argument.
 */
const opener = () => ({
  security: 'my',
  currentItemNavigator: {} as PageStack,
  addBack: vi.fn(),
  goProductList: () => {},
})

/**
 * Without a loaded line no answer is set here, and the report's first query fails.
 */
async function openReport(loaded?: object) {
  if (loaded) server.answers.querySaleStorage = ok(null, { rows: [loaded] })
  const above = opener()
  const screen = open<Report>((screen) => reportController(screen, ledgers.products), { ...above, pageData: { accntItem, record: line } })
  await settled()
  const type = async (counts: Partial<Report['reportPsi']>) => {
    Object.assign(screen.reportPsi, counts)
    // The stock is recounted by watchers that don't run at once, so it is read after they have
    // settled.
    await settled()
    return screen.reportPsi.todayStockNew
  }
  return { screen, above, type }
}

test.each<[LedgerName, string, object, string[], string]>([
  ['products', 'queryByProdPage', { dotId: 'A1', userId: 'U1', inventoryType: 'QZ Product Inventory' }, ['P2', 'P3'], '网络错误，请返回上一界面并重新添加产品！'],
  ['promotions', 'queryPromotionProd', { dotId: 'A1', userId: 'U1', orgId: 'ORG', inventoryType: 'Promotian Inventory' }, ['P2', 'P3'], '提交失败停用'],
])('a ledger of %s takes valid products that it does not hold, and keeps them chosen until the server has them', async (name, path, params, free, text) => {
  const valid = { status: 'Active', useStatus: 'Effective', isEffective: 'Y', pageSize: 2 }
  // The server gives two products a page: a currentCount of 0, 2 or 4 picks the first, second or
  // empty last page. P4 lacks the fields that make a product valid.
  const pages = [[{ id: 'P1', ...valid }, { id: 'P2', ...valid }], [{ id: 'P3', ...valid }, { id: 'P4', pageSize: 2 }], []]
  server.answers[path] = ({ currentCount }) => ok(pages[Number(currentCount) / 2])
  // Its second page has a line too; a product may not be offered before that is known.
  server.answers.queryByExamplePage = ({ currentCount }) => ok(
    ['P9', 'P1'].slice(Number(currentCount), Number(currentCount) + 1).map((prodId) => ({ ...line, prodId, pageSize: 1 }))
  )
  const above = opener()
  const screen = open<AddProducts>((screen) => addProductsController(screen, ledgers[name]), { ...above, pageData: { accntItem } })
  await settled()
  expect(server.sentTo(path)[0]).toMatchObject(params)
  const offered = screen.products.list.filter(screen.canAdd)
  // P1 drops out because the second page of lines holds it, and P4 because it isn't valid. That
  // leaves P2 and P3.
  expect(offered.map(({ id }) => id)).toEqual(free)

  // Nothing is chosen yet, so this gives a message and sends no request.
  await screen.add()
  screen.choose(offered[0]!)
  // The search fetches the products again as new objects; the first choice must still be
  // recognised by its id.
  emit('runsearch', { model: 'prodListPage', searchText: '奶' })
  await settled()
  expect(screen.products.list.filter((product) => screen.isChosen(product)).map(({ id }) => id)).toEqual([free[0]])
  screen.choose(offered[1]!)
  server.answers.batchInsert = refused('停用')
  await screen.add()
  server.answers.batchInsert = ok()
  await screen.add()
  expect(said()).toEqual(['请选择商品', text, '提交成功'])
  const [first, second] = server.sentTo('batchInsert') as unknown as object[][]
  // The refused request and the accepted one carry the same lines, so the refusal cost the user
  // nothing.
  expect(second).toEqual(first)
  expect(first).toMatchObject(free.map((prodId) => ({ prodId, selectedFlag: true, yesStock: 0, quantityStock: 0, acctId: 'A1', orgId: 'ORG', postnId: 'P1' })))
  expect(first!.some((product) => 'id' in product)).toBe(false)
  expect(above.addBack.mock.calls).toEqual([['psi']])
})

// The first row is 10 + 2.5 - 1.25 = 11.25. In the second, plain floating point would give
// 0.30000000000000004. The last two differ in what sets off a recount: a loaded todayIn of 5
// changes the count, and 10 + 5 - 2 = 13 replaces the 99, whereas zeros change nothing and the
// loaded 99 stays.
test.each([
  [{ yesStock: 10, todayIn: 2.5, todayOut: 1.25 }, '11.25'],
  [{ yesStock: 0.1, todayIn: 0.2, todayOut: 0 }, '0.3'],
  [{ yesStock: 0, todayIn: 0.1, todayOut: 0.3 }, '-0.2'],
  [{ yesStock: 10, todayIn: 5, todayOut: 2, todayStock: 99 }, '13'],
  [{ yesStock: 10, todayIn: 0, todayOut: 0, todayStock: 99 }, '99'],
])('%o leaves %s', async (loaded, stock) => {
  expect(String((await openReport(loaded)).screen.reportPsi.todayStockNew)).toBe(stock)
})

test('today\'s stock follows what is typed, and waits while a count is unfinished', async () => {
  const { screen, above, type } = await openReport({ yesStock: 10, todayIn: 5, lastUpdated: '2024-03-05 10:00:00', minUnit: 'Box' })
  // An empty count is skipped and a lone minus is no number, so both leave 10 + 5 = 15 standing.
  // With -1 the stock becomes 10 - 1 = 9.
  expect([await type({ todayIn: '' }), await type({ todayIn: '-' }), await type({ todayIn: '-1' })]).toEqual(['15', '15', '9'])
  await type({ todayOut: '-' })
  // Stopped by the check for numbers, so this one never reaches the server.
  await screen.submit()
  // Unfinished but readable: the empty count is sent as 0 and "2." as 2, which makes the stock 10
  // + 0 - 2 = 8.
  await type({ todayIn: '', todayOut: '2.' })
  await screen.submit()
  server.answers.insertOrUpdateSaleStorage = ok()
  await screen.submit()
  expect(said()).toEqual(['填写数据错误！', '系统错误', '提交成功'])
  const [first, second] = server.sentTo('insertOrUpdateSaleStorage')
  // The first submit has already turned the counts into plain number strings, and doing so again
  // changes nothing.
  expect(second).toEqual(first)
  expect(first).toMatchObject({
    id: 'L1', dataDealer: 'A1', postnId: 'P1', lastUpdated: '2024-03-05', lastUpdated2: '2024-03-05 10:00:00',
    todayIn: '0', todayOut: '2', yesStock: '10', todayStockNew: '8', inventoryType: 'QZ Product Inventory',
  })
  expect(above.addBack.mock.calls).toEqual([['psi']])
})

test('figures that could not be loaded are not overwritten; a line without any starts at 0', async () => {
  const { screen } = await openReport()
  expect([said(), screen.state]).toEqual([['操作异常'], 'failed'])
  // An accepted reply without rows is no failure: the line is ready and its figures stay at 0.
  server.answers.querySaleStorage = ok(null, { rows: [] })
  await screen.load()
  expect([screen.state, screen.reportPsi.todayStockNew]).toEqual(['ready', '0'])
})

// Decimals are cut after the third place, not rounded: 1.23456 gives 1.234.
test.each([['.', '0.'], ['1.23456', '1.234'], ['--3.14159', '-3.141'], ['1..2', '1.2'], ['007', '7'], ['1-2', '1-2']])('%s is kept as %s', (typed, kept) => {
  expect(STOCK.clean(typed)).toBe(kept)
})

test('a history that is refused or lost says so', async () => {
  // No rows are handed over, so the controller queries on opening and meets the first failure
  // there.
  const screen = open<History>((screen) => historyController(screen as never, ledgers.products), { pageData: { record: line } } as object)
  await settled()
  server.answers.querySaleStorageHistory = refused('停用')
  await screen.load()
  expect([said(), screen.days.hasFailed]).toEqual([['操作异常', '操作失败：停用'], true])
})

test('the step of a visit keeps to its outlet while it is searched, and shows what was added', async () => {
  server.answers.queryByExamplePage = ok([line])
  const screen = open<PsiStep>(psiStepController, { pageData: { accntItem } })
  emit('runsearch', { model: 'psiList', searchText: '酸奶' })
  await settled()
  screen.psiAddPro()
  screen.addBack('psi')
  const query = { acctId: 'A1', inventoryType: 'QZ Product Inventory' }
  // What was added may not hold the text.
  const search = { ...query, searchText: '酸奶', security: 'my' }
  // The three requests are the one on opening, the search, and the reload after products were
  // added.
  expect(server.sentTo('queryByExamplePage')).toMatchObject([query, search, query])
  expect(server.sentTo('queryByExamplePage')[2]).not.toHaveProperty('searchText')
  expect(screen.currentItemNavigator.pages).toHaveLength(0)
})

test('an outlet reports in two units, and sells no more than it has', async () => {
  const unit = { maxUnitTransfer: 12, minUnitTransfer: 1 }
  server.answers.querySaleStorage = ok(null, { rows: [{ id: 'L1', todayStockUnit: { ...unit, maxUnitCount: 1, minUnitCount: 6 } }] })
  const screen = open<OutletReport>(outletReportController, { ...opener(), pageData: { accntItem, record: line } })
  await settled()
  const { reportPsi: day } = screen
  // With 12 to the big unit, 2 and 1 come in as 2 × 12 + 1 = 25, and 1 and 6 go out as 18, which
  // is just the stock of the day.
  Object.assign(day, { maxInCount: '2', minInCount: 1, maxOutCount: '1', minOutCount: '6' })
  expect([day.todayIn, day.todayOut]).toEqual([25, 18])
  const { step } = screen.outRule('minOutCount')
  // A step up from 6 would make 19 of 18, so the count stays; from 5 it reaches 18, which is
  // allowed. Stepping down is free.
  expect([step('6', 1), step('5', 1), step('6', -1)]).toEqual([6, 6, 5])
  await screen.submit()
  day.minOutCount = '7'
  await screen.submit()
  // Sending out exactly 18 passes the check and fails only for want of an answer. With 7 small
  // units the total is 19, and no second request is sent.
  expect([said(), server.sentTo('insertOrUpdateSaleStorage')]).toMatchObject([['系统错误', '今日出库数量不能大于今日库存数量'], [{ id: 'L1', todayIn: 25 }]])
})
