// @vitest-environment node
import type { FastifyInstance } from 'fastify'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { buildServer } from '../app.ts'
import { DEMO_PASSWORD } from '../seed/people.ts'
import type { Row } from '../store.ts'

let app: FastifyInstance
let cookie: string
const get = async (url: string, query: Record<string, string>) =>
  (await app.inject({ url: `/action${url}`, query, headers: { cookie } })).json()

beforeAll(async () => {
  app = await buildServer({ dataDir: ':memory:' })
  const reply = await app.inject({
    method: 'POST',
    url: '/action/mobile/user/login',
    headers: { 'content-type': 'application/x-www-form-urlencoded' },
    payload: `j_username=ZHANGWEI&j_password=${DEMO_PASSWORD}`,
  })
  // Only the name and value go back to the server: 'sid=abc; Path=/' becomes 'sid=abc'. Every
  // later request sends this cookie, so one login serves all tests.
  cookie = String(reply.headers['set-cookie']).split(';')[0]!
})
afterAll(() => app.close())

test('outlets are found within the radius, the nearest first', async () => {
  const near = async (distance: string) => {
    const query = { acctType: 'Store', myLongitude: '118.7764', myLatitude: '32.0723', distance, pageSize: '500' }
    return (await get('/qz/acctAddr/queryNearbyAccountsPage', query)).result as Row[]
  }
  const [few, many] = [await near('0.8'), await near('4')]
  expect(few.length).toBeGreaterThan(0)
  // The wider radius has to add outlets, or the comparison below would only set a list against
  // itself.
  expect(many.length).toBeGreaterThan(few.length)
  // The smaller result must be the start of the larger one, which holds only if both are ordered
  // by distance. The page size of 500 leaves room for the full lists.
  expect(many.slice(0, few.length)).toEqual(few)
  expect(many.every((row) => row.acctType === 'Store' && row.lng)).toBe(true)
})

test('a district has a place, and the place lies in the district', async () => {
  const { lng, lat } = (await get('/geocoder/v2/', { address: '南京市浦口区' })).result.location
  // The location is written latitude first, the reverse of the order in which the fields are read
  // above.
  const { result } = await get('/geocoder/v2/', { location: `${lat},${lng}`, pois: '1' })
  expect(result.addressComponent).toMatchObject({ province: '江苏省', city: '南京市', district: '浦口区' })
  expect(await get('/geocoder/v2/', { location: '48.85,2.35' })).toMatchObject({ status: 1 })
})
