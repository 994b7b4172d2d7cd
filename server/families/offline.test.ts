// @vitest-environment node
import type { FastifyInstance } from 'fastify'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { buildServer } from '../app.ts'
import type { Row } from '../store.ts'

let app: FastifyInstance
let cookie: string

const call = async (method: 'GET' | 'POST', url: string, payload?: object) =>
  (await app.inject({ method, url: `/action${url}`, headers: { cookie }, ...(payload && { payload }) })).json<{ success: boolean; result: Row[] }>()

// One server and one login serve all tests here, so orders stored by one test are still there for
// the next; counts are therefore compared with an earlier count.
beforeAll(async () => {
  app = await buildServer({ dataDir: ':memory:', testSwitches: true })
  const reply = await app.inject({ method: 'POST', url: '/action/mobile/user/login', payload: { j_username: 'WANGFANG', j_password: 'demo123' } })
  // Only the `name=value` part before the first semicolon goes back as a cookie; the attributes
  // after it are for browsers.
  cookie = String(reply.headers['set-cookie']).split(';')[0]!
})
afterAll(() => app.close())

const since = (path: string, time: string) => call('GET', `${path}?${new URLSearchParams({ lastUpdated: time, securityModel: 'my' })}`)
const heads = async (time = '') => (await since('/mobile/directOrder/queryAll', time)).result
const lines = async (time = '') => (await since('/mobile/directOrderItem/queryAllDirectItem', time)).result

// The server gives the order an id of its own, so the second sending is recognised by `tempId`,
// not by the id that the phone made up.
test('an order that a phone sends twice exists once, and comes back with all its lines', async () => {
  const line = (tempId: string, more = {}) => ({ id: '', tempId, headId: '1716170400000', orderQty: '27', transfer: '12', subTransfer: '1', ...more })
  const order = { id: '1716170400000', tempId: '1716170400000', status: 'New', acctId: 'KS-001', orderItemList: [line('a'), line('b')] }
  const before = (await heads()).length
  await call('POST', '/mobile/directOrder/offlineInsert', [order])
  await call('POST', '/mobile/directOrder/offlineInsert', [order])
  expect(await heads()).toHaveLength(before + 1)

  const stored = (await heads()).find(({ tempId }) => tempId === order.tempId)!
  expect(stored.id).not.toBe(order.id)
  // Times compare with `>=`, so asking from the exact moment of the last change still brings the
  // order's lines.
  const mine = async () => (await lines(String(stored.lastUpdated))).filter(({ headId }) => headId === stored.id)
  // 27 at 12 to the big unit makes 2 big ones; the remaining 3, at 1 each, make 3 small ones.
  expect(await mine()).toMatchObject([{ tempId: 'a', orderQtyUnit: { maxUnitCount: 2, minUnitCount: 3 } }, { tempId: 'b' }])

  const [first] = await mine()
  // Line a is found and removed, c was never stored so its deletion does nothing, and b stays
  // because lines left out of a request are not touched.
  await call('POST', '/mobile/directOrder/offlineInsert', [{ ...stored, orderItemList: [{ ...first, dataOperationType: 'del' }, line('c', { dataOperationType: 'del' })] }])
  expect(await mine()).toMatchObject([{ tempId: 'b' }])
})

test('a download brings what has changed since the given time', async () => {
  expect((await heads()).length).toBeGreaterThan(10)
  expect(await heads('2999-01-01 00:00:00')).toEqual([])
  expect(await lines('2999-01-01 00:00:00')).toEqual([])
})
