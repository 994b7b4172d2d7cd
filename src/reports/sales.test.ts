/*
 * Checks report definitions and the month filter in two ways. Pure parts such as chart and figures
 * are called directly with made-up rows, while tests of requests or loaded rows open the report
 * through openAs. Opening a report already sends a request, so its answer has to be in
 * server.answers before that. Tests that depend on the day fake the clock.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { createStack } from '@/app/stack'
import { ok, open, server, settled } from '@/test.kit'
import { thisMonth } from './filters'
import { activeOutlets, bestOutlets, lastOrders } from './own'
import { audits, visitsOfOrg } from './rates'
import { openReport, type Report, type ReportState } from './report'
import { lastSales, storeVolume, topProducts, topStores } from './sales'

// Runs after each test, so a faked date can't leak into the next one.
afterEach(() => vi.useRealTimers())

/**
 * Waits until the answer has arrived, so that callers find the rows filled.
 */
async function openAs<Q extends object, R extends object>(report: Report<Q, R>): Promise<ReportState<Q, R>> {
  const screen = open<{ report: ReportState<Q, R> }>((screen) => (screen.report = openReport(report, createStack(), undefined)))
  await settled()
  return screen.report
}

// Of 25 rows numbered upwards, 16 to 25 remain and are turned round, so 25 comes first and 16
// last. With 3 rows all are drawn, from 3 down to 1.
test.each([[25, [25, 16]], [10, [10, 1]], [3, [3, 1]]])('of %s ranked rows the ten last are drawn, the highest on top', (count, [first, last]) => {
  const rows = Array.from({ length: count }, (_, at) => ({ storeName: `店${at + 1}`, orderStoreAmount: String(at + 1) }))
  // The text puts a full-width colon after the series name and full-width commas between entries.
  const drawn = topStores.chart!(rows).text.split('：')[1]!.split('，')
  expect([drawn.length, drawn[0], drawn.at(-1)]).toEqual([Math.min(count, 10), `店${first} ${first}`, `店${last} ${last}`])
})

test('a product without an amount has sold nothing', () => {
  expect(topProducts.chart!([{ prodName: '纯牛奶', orderProdAmount: '' }]).text).toBe('订单金额：纯牛奶 0')
})

// 1.234 and 2 make 3.234, written 3.23. Without rows the sum is still 0.00.
test.each([[[12.5, '7.25'], '19.75'], [['1.234', 2], '3.23'], [[], '0.00']])('amounts of %j add up to %s', (amounts, sum) => {
  const rows = amounts.map((orderStoreAmount) => ({ acctCode: '', storeName: '', orderCount: 1, orderStoreAmount, avgAmount: 0 }))
  expect(storeVolume.figures!(rows)).toEqual([['订单总金额（元）:', sum], ['网点数量:', amounts.length]])
})

// 12 / 34 is 0.3529, hence 35.3%. A zero divisor has to give 0%, not Infinity.
test.each([[12, 34, '12(35.3%)'], ['1', '3', '1(33.3%)'], [5, 0, '5(0%)']])('%s of %s is written %s', async (activeAcctNum, effectiveAcctNum, text) => {
  server.answers.countActiveAcctNum = ok([{ effectiveAcctNum, activeAcctNum, visitAcctNum: 0 }])
  const state = await openAs(activeOutlets)
  expect(activeOutlets.columns!(state)[1]!.value(state.rows[0]!)).toBe(text)
})

test.each([
  ['2024-02-10', '2024-02-29'], ['2026-02-01', '2026-02-28'], ['2026-04-30', '2026-04-30'], ['2026-12-25', '2026-12-31'],
])('on %s the month ends on %s', (today, end) => {
  // Only Date is faked, so real timers go on running. A time without a zone is read as local,
  // which keeps the day from shifting.
  vi.useFakeTimers({ now: new Date(`${today}T09:00`), toFake: ['Date'] })
  const startTime = `${today.slice(0, 8)}01`
  expect([thisMonth(), thisMonth('today')]).toEqual([{ startTime, endTime: end }, { startTime, endTime: today }])
})

// With nothing planned both rates are 0%; the second doesn't become 100%. The '2' is added as a
// number, so 1 gives 3 and not '12'.
test.each([['3', 1, '33.33', ['33.33%', '66.67%']], [4, 2, '50.00', ['50%', '50%']], [0, 0, '', ['0%', '0%']]])(
  'of %s planned audits %s were made', (planAuditNum, actualAuditNum, auditRate, rates) => {
    const figures = audits.figures!([{ planAuditNum, actualAuditNum, auditRate, temAuditNum: '2' }]).map(([, value]) => value)
    expect([figures.slice(2, 4), figures[5]]).toEqual([rates, actualAuditNum + 2])
  })

test('days stand in their order, each under its own date, also where a weekday comes twice', async () => {
  // The later day is given first, yet the caption must run from the earlier one.
  server.answers.countLatelyOrderNum = ok(['2026-12-21', '2026-12-20'].map((created) => ({ created, submitNum: '1', approvalNum: 0, shipmentNum: 0 })))
  const { rows } = await openAs(lastOrders)
  expect(lastOrders.caption!(rows)).toBe('2026-12-20 ~ 2026-12-21')
  const twice = ['2026-12-13', '2026-12-20'].map((created, at) => ({ created, orderCount: at, orderDateAmount: '9.5' }))
  expect(lastSales.chart!(twice).text).toBe('星期日(2026-12-13)：订单数量0，订单金额9.5；星期日(2026-12-20)：订单数量1，订单金额9.5')
})

test('what is chosen anew is asked with the rest as it was, and the same again asks nothing', async () => {
  vi.useFakeTimers({ now: new Date('2026-04-05T09:00'), toFake: ['Date'] })
  Object.assign(server.answers, { queryOrgVisitPer: ok([]), queryAccntTop10: ok([]) })
  const { query } = await openAs(visitsOfOrg)
  // Opening has asked once already. The first 'All' and the second 'Y' change nothing, so three
  // requests are expected.
  for (const staff of ['All', 'Y', 'Y', 'All']) {
    query.staff = staff
    await settled()
  }
  const first = { oauthFlag: false, attr1: '2026-04-01', attr2: '2026-04-05', attr7: '', orgId: 'O1' }
  expect(server.sentTo('queryOrgVisitPer')).toEqual([first, { ...first, attr7: 'Y' }, first])

  const month = (await openAs(bestOutlets)).query
  month.monthName = '2026年3月'
  await settled()
  // The starting month has a leading zero, the chosen one doesn't.
  expect(server.sentTo('queryAccntTop10').map((sent) => sent.month)).toEqual(['2026-04', '2026-3'])
})
