// @vitest-environment node
import type { FastifyInstance } from 'fastify'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { buildServer } from '../../app.ts'
import { date } from '../../clock.ts'
import type { Row } from '../../store.ts'
import { signIn } from '../../test.client.ts'

let app: FastifyInstance
beforeAll(async () => void (app = await buildServer({ dataDir: ':memory:' })))
afterAll(() => app.close())

const BASE = '/mobile/directForecast'
const day = (offset: number) => date(new Date(Date.now() + offset * 86_400_000))

test('a forecast is kept once, corrected and taken back; one with an order stays; others see nothing of it', async () => {
  const user = await signIn(app, 'WANGFANG')
  const read = async (deliveryDate: string, reader = user) =>
    (await reader.get<Row[]>(`${BASE}/queryDirectProd`, { created: day(0), deliveryDate, submitter: '王芳' })).result
  const forecast = (forecastNum: string, deliveryDate = day(5), prodId = 'PR-1001') =>
    user.post(`${BASE}/batchInsert`, [{ id: '', prodId, deliveryDate, forecastNum, dataOperationType: 'new' }])

  // The second time the phone has missed the answer.
  for (const amount of ['50', '50', '51']) expect(await forecast(amount)).toMatchObject({ success: true })
  expect(await read(day(5))).toMatchObject([{ forecastNumUnit: { maxUnitCount: 2, minUnitCount: 3 } }])
  expect(await read(day(5), await signIn(app, 'ZHANGWEI'))).toEqual([])
  await forecast('0')
  expect(await read(day(5))).toEqual([])

  const locked = (await read(day(1))).find(({ forecastStatus }) => forecastStatus === 'Generated')!
  await forecast('1', day(1), String(locked.prodId))
  expect(await read(day(1))).toContainEqual(locked)
  for (const wrong of [await forecast('5', day(0)), await forecast('-1')]) expect(wrong).toMatchObject({ success: false })
})
