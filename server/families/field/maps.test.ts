// @vitest-environment node
import type { FastifyInstance } from 'fastify'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { buildServer } from '../../app.ts'
import type { Row } from '../../store.ts'
import { signIn } from '../../test.client.ts'

/**
 * Checks proposing a new position for an outlet and turning a map place into one. The data is
 * reset before each test, because a proposal left waiting would make the server refuse the next
 * for that outlet whatever its content.
 */
let app: FastifyInstance
beforeAll(async () => void (app = await buildServer({ dataDir: ':memory:', testSwitches: true })))
beforeEach(async () => void (await app.inject({ method: 'POST', url: '/test/reset' })))
afterAll(() => app.close())

/** In ZHANGWEI's district, below LIMING, of CHENJIE's dealer. */
const OUTLET = 'ST-00006'
/**
 * Carries the position twice, yet only the temp fields may change the outlet before approval.
 */
const PLACE = { tempLng: 118.7, tempLat: 32.1, tempLocateAddr: '中央路1号', lng: 118.7, lat: 32.1, acctId: OUTLET }

test('a proposed position waits beside the approved one, and there is one at a time', async () => {
  const { get, post } = await signIn(app, 'ZHANGWEI')
  const { lng, lat } = (await get('/qz/accounts/queryById', { id: OUTLET })).result
  expect((await post('/qz/acctAddr/updatePosition', PLACE)).success).toBe(true)
  expect((await get('/qz/accounts/queryById', { id: OUTLET })).result).toMatchObject({ lng, lat, tempLng: 118.7, tempLocateAddr: '中央路1号' })
  expect(await post('/qz/acctAddr/updatePosition', PLACE)).toMatchObject({ success: false, message: '定位正在审批中！' })
})

// The first two cases fail by the user, with a place that ZHANGWEI may propose. The last two fail
// by the coordinates, one empty and one beyond the 90 degrees of a latitude.
test.each([
  ['CHENJIE', PLACE],
  ['ZHENGHAO', PLACE],
  ['ZHANGWEI', { ...PLACE, tempLng: '' }],
  ['ZHANGWEI', { ...PLACE, tempLat: 320 }],
])('%s cannot propose %o', async (login, place) => {
  const { post } = await signIn(app, login)
  expect((await post('/qz/acctAddr/updatePosition', place)).success).toBe(false)
})

test('a place that has become an outlet is no longer offered as a new one', async () => {
  const { get, post } = await signIn(app, 'ZHANGWEI')
  const near = async () => (await get<Row[]>('/qz/accounts/queryBaiDuAccount', { myLongitude: '118.7764', myLatitude: '32.0723', distance: '2' })).result
  const [place, ...others] = await near()
  await post('/qz/accounts/insertDot', { id: 'NEW-1', acctName: place!.acctName, acctParentId: 'DL-01', dotBaiDuId: place!.id })
  // Only the first five are compared, which leaves the end of the page, where a further place may
  // move up, out of it.
  expect((await near()).map(({ id }) => id).slice(0, 5)).toEqual(others.map(({ id }) => id).slice(0, 5))
})
