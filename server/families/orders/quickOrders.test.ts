// @vitest-environment node
import type { FastifyInstance } from 'fastify'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { buildServer } from '../../app.ts'
import type { Row } from '../../store.ts'
import { signIn } from '../../test.client.ts'

let app: FastifyInstance
beforeAll(async () => void (app = await buildServer({ dataDir: ':memory:' })))
afterAll(() => app.close())

test('each type becomes an order of its own, once however often it is sent, with the counts of the last time', async () => {
  const user = await signIn(app, 'WANGFANG')
  const store = (await user.get<Row[]>('/qz/kaAccounts/queryDirectAll', { security: 'my' })).result[0]!
  const shipDate = '2030-01-01'
  // The line names its order through headId, which is how the server finds what arrived before. At
  // a price of 2, the amount is twice the count.
  const typed = (headId: string, orderType: string, orderQty: number) => ({
    orderType,
    orderItemList: [
      { id: '', headId, prodId: 'PR-4001', prodUnit: 'Case', transfer: 20, prodSubUnit: 'Box', subTransfer: 1, price: 2, orderQty, afterAmount: 2 * orderQty },
    ],
  })
  // The common head has no id, since each entry of the list is an order by itself.
  const insert = (...fastList: object[]) => user.post('/mobile/directOrder/fastInsert', { id: '', acctId: store.id, shipDate, orderNum: '01', fastList })
  const orders = async () =>
    (await user.get<Row[]>('/mobile/directOrder/queryByExamplePage', { security: 'my', shipDate })).result
      .map(({ id, status, orderType, orderMainType, totalPrice }) => [id, status, orderType, orderMainType, totalPrice]).sort()

  // The second 5 stands for a repeat after a lost answer, the 7 for one with a changed count.
  for (const amount of [5, 5, 7]) {
    expect(await insert(typed('Q1', 'Ordinary Order', amount), typed('Q2', 'Gift Order', 3))).toMatchObject({ success: true })
  }
  // The last count replaces the earlier ones: 7 × 2 = 14.00, not 34.00 for all three. The gifts
  // stay at 3 × 2 = 6.00.
  const stored = [['Q1', 'New', 'Ordinary Order', 'Ordinary Order', '14.00'], ['Q2', 'New', 'Gift Order', 'Gift Order', '6.00']]
  expect(await orders()).toEqual(stored)
  // All or nothing.
  expect(await insert(typed('Q1', 'Ordinary Order', 1), typed('Q3', 'Unheard of', 1))).toMatchObject({ success: false })
  // Q1 was valid and came before the unknown type, so its new total of 2.00 must have been rolled
  // back.
  expect(await orders()).toEqual(stored)
})
