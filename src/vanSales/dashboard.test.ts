/*
 * Drives the controller of the van screen against a test server and reads back what the screen
 * holds, what was said to the user and what was sent. Default answers are laid down before each
 * test, which then swaps single ones ahead of the call it is about. Calls that wait for a picker,
 * a question or a held answer are started first, answered next and awaited last; awaiting them at
 * once would hang the test.
 */
import { beforeEach, expect, test } from 'vitest'
import { ok, open, refused, reply, said, server, settled } from '@/test.kit'
import { takeLaunch } from '@/pickers/protocol'
import { dashboardController, withSales, type Dashboard, type OverviewRow } from './dashboard.controller'

const vans = [{ id: 'V1', carNumber: '苏A·1', warehouseName: '1号仓', acctId: 'D' }, { id: 'V2', carNumber: '苏A·2', warehouseName: '2号仓', acctId: 'D' }]
/**
 * The row takes its ids from the van asked for, so stock of V1 can't pass for stock of V2.
 */
const stock = (headId: unknown) => [
  { id: `${headId}`, prodId: `${headId}`, prodName: '牛奶', totalNum: 30, maxTransferCount: 12, minTransferCount: 1, maxUnit: 'Case', minUnit: 'Box' },
]

beforeEach(() => {
  Object.assign(server.answers, {
    queryByExamplePage: () => ok(vans), queryAll: ({ headId }: { headId: string }) => ok(stock(headId)),
    querySumData: ok(null, { result1: { orderTotalNum: 2, orderTotalAmount: 50 }, result2: [] }),
    queryCarSalesDaily: ok([{ storeName: '便民', orderAmount: 12.5, returnOrderAmount: -3, orderTotalAmount: 12.5, totalCashReceipts: 0 }]),
    countByDaily: ok(null, { total: 0 }),
  })
})
const dashboard = async (edition: 'driver' | 'administrator' = 'driver') => {
  const screen = open<Dashboard>((it) => dashboardController(it, edition))
  await settled()
  return screen
}

test('the administrator begins with all vans, the driver with his first; without one he is told so', async () => {
  expect((await dashboard('administrator')).currentSelectCarInfo).toMatchObject({ id: '', warehouseName: '全部' })
  const screen = await dashboard()
  expect([screen.currentSelectCarInfo?.id, screen.PxaItemTabInfo.length]).toEqual(['V1', 4])
  server.answers.queryByExamplePage = ok([])
  // Without a van each of the three calls below says the same sentence once. The list is exact, so
  // opening a screen says nothing by itself.
  const none = await dashboard()
  none.goNewOrder()
  none.goToApplyItem(undefined, 'CAR TAKE')
  await none.queryCarPin()
  expect(said()).toEqual(Array(3).fill('没有车辆'))
})

test('figures of another van that come late are not shown', async () => {
  const screen = await dashboard()
  let answer = () => {}
  server.answers.queryAll = ({ headId }) => new Promise((resolve) => (answer = () => resolve(ok(stock(headId)))))
  const late = screen.queryCarPin()
  // Lets the request go out. Until then `answer` is still the empty function, and `late` would not
  // end.
  await settled()
  screen.currentSelectCarInfo = vans[1] as never
  answer()
  await late
  expect(screen.carPinInfo.list).toEqual([])
})

test('figures that could not be had are not told as none; another van keeps the day of the report that is not on show', async () => {
  const screen = await dashboard()
  server.answers.queryAll = refused()
  await screen.queryCarPin()
  expect(screen.carPinInfo).toMatchObject({ list: [], hasFailed: true, isLoadingFlag: false })
  screen.showDay('2020-01-01')
  await settled()
  // Brings another page to the front, so that the van changes while the daily report is hidden.
  screen.currentTitle = '车销概况'
  const chosen = screen.selectCar()
  takeLaunch().answer(vans[1])
  await chosen
  expect(screen.currentDate.data).toBe('2020-01-01')
})

test('what was sold today joins the stock, also of products that are sold out', () => {
  const row = (prodId: string, more: Partial<OverviewRow>) => ({ prodId, qty: 0, promoTotalAmount: 0, stockNum: 30, ...more }) as OverviewRow
  // P is on both sides and takes the 3 sold and the stock of 27 from the sales; Q has no stock row
  // and is added behind it.
  expect(withSales([row('P', {})], [row('P', { qty: 3, promoTotalAmount: 0.1, stockNum: 27 }), row('Q', { qty: 1 })])).toMatchObject([
    { prodId: 'P', qty: 3, promoTotalAmount: 0.1, stockNum: 27 }, { prodId: 'Q', qty: 1 },
  ])
})

test('the money of a day is confirmed once, with the sums of that day', async () => {
  const screen = await dashboard()
  await screen.queryDaliyReport()
  expect(screen.dailySalesReportPageInfo).toMatchObject({ orderTotalAmount: '12.50', list: [{ orderAmount: '12.50', returnOrderAmount: '3.00' }] })
  expect(screen.daliyReprotIsChecked).toBe(false)
  server.answers.insert = refused()
  const check = async () => {
    // Not awaited yet: goCheck goes on once the question has its reply.
    const asked = screen.goCheck()
    await settled()
    reply('是')
    await asked
  }
  await check()
  // The screen shows '12.50', while the body carries the plain 12.5.
  expect([said(), server.sentTo('insert')[0]]).toMatchObject([['核对失败'], { repertoryId: 'V1', orderTotalAmount: 12.5, totalCashReceipts: '0' }])
  // Refused because it was done before, though the answer got lost.
  server.answers.countByDaily = ok(null, { total: 1 })
  await check()
  // insert is still refused here; the count of 1 for that day is what makes this a success.
  expect([said().at(-1), screen.daliyReprotIsChecked]).toEqual(['核对成功', true])
  // The figures of another day can't be had: those of this one must not be confirmed for it.
  server.answers.queryCarSalesDaily = refused()
  screen.showDay('2020-01-01')
  await settled()
  expect([screen.daliyReprotIsChecked, screen.dailySalesReportPageInfo.list]).toEqual([true, []])
  await check()
  screen.showDay('2999-01-01')
  // Awaited without a reply, since a day to come is turned down before any question.
  await screen.goCheck()
  expect(said().slice(-2)).toEqual(['当前日期无核对金额', '只能核检当天及以前的金额'])
})
