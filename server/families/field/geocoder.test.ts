// @vitest-environment node
import type { FastifyInstance } from 'fastify'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { buildServer } from '../../app.ts'
import type { Row } from '../../store.ts'
import { signIn } from '../../test.client.ts'

/**
 * Checks the outlet search and the geocoder route as one signed-in user, whose get both tests
 * share. They only read, so neither depends on the other.
 */
let app: FastifyInstance
let get: Awaited<ReturnType<typeof signIn>>['get']

beforeAll(async () => {
  app = await buildServer({ dataDir: ':memory:' })
  get = (await signIn(app, 'ZHANGWEI')).get
})
afterAll(() => app.close())

test('outlets are found within the radius, the nearest first', async () => {
  const near = async (distance: string) => {
    const query = { acctType: 'Store', myLongitude: '118.7764', myLatitude: '32.0723', distance, pageSize: '500' }
    return (await get<Row[]>('/qz/acctAddr/queryNearbyAccountsPage', query)).result
  }
  // The page size of 500 keeps paging from cutting the lists, so the wider search must begin with
  // exactly the rows of the narrower.
  const [few, many] = [await near('0.8'), await near('4')]
  expect(few.length).toBeGreaterThan(0)
  expect(many.length).toBeGreaterThan(few.length)
  expect(many.slice(0, few.length)).toEqual(few)
  expect(many.every((row) => row.acctType === 'Store' && row.lng)).toBe(true)
})

test('a district has a place, and the place lies in the district', async () => {
  const { lng, lat } = (await get<{ location: { lng: number; lat: number } }>('/geocoder/v2/', { address: '南京市浦口区' })).result.location
  // The place found is the middle of the district's outlets, and it goes back latitude first, as
  // the route splits it.
  const { result } = await get('/geocoder/v2/', { location: `${lat},${lng}`, pois: '1' })
  expect(result.addressComponent).toMatchObject({ province: '江苏省', city: '南京市', district: '浦口区' })
  expect(await get('/geocoder/v2/', { location: '48.85,2.35' })).toMatchObject({ status: 1 })
})
