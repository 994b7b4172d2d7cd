// @vitest-environment node
import type { FastifyInstance } from 'fastify'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { buildServer } from '../../app.ts'
import type { Row } from '../../store.ts'
import { signIn } from '../../test.client.ts'

/**
 * Follows a stock ledger line through opening, daily reports and a change of day, then through two
 * users reporting at once. The tests share one server and must run in order: the second reads a
 * line of the store where the first opened one, and sets the clock on from where that left it. The
 * last checks that a user without rights to a store neither sees nor opens its ledger.
 */
let app: FastifyInstance
beforeAll(async () => void (app = await buildServer({ dataDir: ':memory:', testSwitches: true })))
afterAll(() => app.close())

const BASE = '/qz/kaSaleStorage'
const line = { acctId: 'KS-001', inventoryType: 'Promotian Inventory', prodId: 'PR-Z105' }

test('a line is opened once, reported on day by day, and begins each with the stock of the one before', async () => {
  const user = await signIn(app, 'WANGFANG')
  const read = async () => (await user.get(`${BASE}/querySaleStorage`, { ...line, prodIdLists: line.prodId })).rows as Row[]
  const days = async () => (await user.get(`${BASE}/querySaleStorageHistory`, line)).rows as Row[]
  // Reads the line afresh before each report, so every report starts from what is stored at that
  // moment.
  const report = async (todayIn: string, todayOut: string) => user.post(`${BASE}/insertOrUpdateSaleStorage`, { ...(await read())[0], todayIn, todayOut })

  // The second time the phone has missed the answer.
  for (let time = 0; time < 2; time++) expect(await user.post(`${BASE}/batchInsert`, [line])).toMatchObject({ success: true })
  expect(await read()).toMatchObject([{ prodName: '青竹卡通文具套装', minUnit: 'Box', todayStock: 0 }])

  await report('10', '1')
  // A second report on the same day replaces the first: 0 + 10.2 − 0.1 gives 10.1, not 19.1, and
  // the history keeps one entry for the day.
  await report('10.2', '0.1')
  expect(await days()).toMatchObject([{ quantityIn: 10.2, quantityOut: 0.1, quantityStock: 10.1 }])
  // One day on, in milliseconds. The line is not rewritten at midnight; reading it on a later date
  // moves the stock to yesStock and clears the day's figures.
  await app.inject({ method: 'POST', url: '/test/clock', payload: { now: new Date(Date.now() + 86_400_000) } })
  expect(await read()).toMatchObject([{ yesStock: 10.1, todayIn: 0, todayOut: 0, todayStock: 10.1 }])
  await report('0', '0.1')
  expect((await days()).map(({ quantityStock }) => quantityStock)).toEqual([10, 10.1])
  // Number makes NaN of 1-2, which is refused, while an empty text would pass as 0.
  expect(await report('1-2', '')).toMatchObject({ success: false })
})

test('two people who report on the same product at the same time overwrite nothing', async () => {
  const [user, colleague] = [await signIn(app, 'WANGFANG'), await signIn(app, 'LIMING')]
  const read = async () => ((await user.get(`${BASE}/querySaleStorage`, { acctId: 'KS-001' })).rows as Row[])[0]!
  // Sends lastUpdated cut to its day and the full time in lastUpdated2, the one that the server
  // compares.
  const report = (who: typeof user, { lastUpdated, ...loaded }: Row, todayIn: string) =>
    who.post(`${BASE}/insertOrUpdateSaleStorage`, { ...loaded, lastUpdated: String(lastUpdated).slice(0, 10), lastUpdated2: lastUpdated, todayIn, todayOut: '0' })

  const loaded = await read()
  // A minute after the test above, which has gone on to the next day.
  await app.inject({ method: 'POST', url: '/test/clock', payload: { now: new Date(Date.now() + 86_460_000) } })
  expect(await report(colleague, loaded, '10')).toMatchObject({ success: true })
  // The colleague's report has changed the line since it was loaded, so this one is refused, and
  // the 10 stays.
  expect(await report(user, loaded, '3')).toMatchObject({ success: false, outdated: true })
  expect(await read()).toMatchObject({ todayIn: 10 })
  // Reading again before each report brings the current time along, so the same user can report
  // repeatedly.
  for (const todayIn of ['13', '14']) expect(await report(user, await read(), todayIn)).toMatchObject({ success: true })
})

test('a ledger is shown and opened only to those who may see the store', async () => {
  const user = await signIn(app, 'CHENJIE')
  // Reading gives an empty list where opening a line is refused.
  expect((await user.get(`${BASE}/queryAll`, { acctId: 'KS-001' })).result).toEqual([])
  expect(await user.post(`${BASE}/batchInsert`, [{ ...line, acctId: 'KS-002' }])).toMatchObject({ success: false })
})
