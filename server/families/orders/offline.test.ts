// @vitest-environment node
import type { FastifyInstance } from 'fastify'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { buildServer } from '../../app.ts'
import type { Row } from '../../store.ts'
import { signIn } from '../../test.client.ts'

let app: FastifyInstance
let get: Awaited<ReturnType<typeof signIn>>['get']
let post: Awaited<ReturnType<typeof signIn>>['post']

beforeAll(async () => {
  app = await buildServer({ dataDir: ':memory:', testSwitches: true })
  ;({ get, post } = await signIn(app, 'WANGFANG'))
})
afterAll(() => app.close())

const since = (path: string, time: string) => get<Row[]>(path, { lastUpdated: time, securityModel: 'my' })
const heads = async (time = '') => (await since('/mobile/directOrder/queryAll', time)).result
const lines = async (time = '') => (await since('/mobile/directOrderItem/queryAllDirectItem', time)).result

test('an order that a phone sends twice exists once, and comes back with all its lines', async () => {
  const line = (tempId: string, more = {}) => ({ id: '', tempId, headId: '1716170400000', orderQty: '27', transfer: '12', subTransfer: '1', ...more })
  const order = { id: '1716170400000', tempId: '1716170400000', status: 'New', acctId: 'KS-001', orderItemList: [line('a'), line('b')] }
  const before = (await heads()).length
  await post('/mobile/directOrder/offlineInsert', [order])
  await post('/mobile/directOrder/offlineInsert', [order])
  expect(await heads()).toHaveLength(before + 1)

  const stored = (await heads()).find(({ tempId }) => tempId === order.tempId)!
  expect(stored.id).not.toBe(order.id)
  const mine = async () => (await lines(String(stored.lastUpdated))).filter(({ headId }) => headId === stored.id)
  expect(await mine()).toMatchObject([{ tempId: 'a', orderQtyUnit: { maxUnitCount: 2, minUnitCount: 3 } }, { tempId: 'b' }])

  const [first] = await mine()
  await post('/mobile/directOrder/offlineInsert', [{ ...stored, orderItemList: [{ ...first, dataOperationType: 'del' }, line('c', { dataOperationType: 'del' })] }])
  expect(await mine()).toMatchObject([{ tempId: 'b' }])
})

test('a download brings what has changed since the given time', async () => {
  expect((await heads()).length).toBeGreaterThan(10)
  expect(await heads('2999-01-01 00:00:00')).toEqual([])
  expect(await lines('2999-01-01 00:00:00')).toEqual([])
})

test('what the office has taken on can be sent again as it was, but not changed', async () => {
  const order = { id: '1716170500000', tempId: '1716170500000', status: 'New', acctId: 'KS-001', comments: '', orderItemList: [] }
  const send = (more = {}) => post('/mobile/directOrder/offlineInsert', [{ ...order, ...more }])
  await send()
  const { id, orderNo } = (await heads()).find(({ tempId }) => tempId === order.tempId)!
  await app.inject({ method: 'POST', url: '/test/change', payload: { kind: 'directOrder', id, status: 'Submitted' } })
  expect(await send()).toMatchObject({ success: true })
  expect(await send({ comments: '改过' })).toMatchObject({ success: false, message: `订单${String(orderNo)}已被受理，不能再修改` })
})

test('an order sent again from another position of the user exists once, where it was taken', async () => {
  const [one, other] = [await signIn(app, 'ZHANGWEI'), await signIn(app, 'ZHANGWEI')]
  await other.post('/mobile/postn/changeLoginPostn', { postnId: 'POS-NJ-12' })
  const tempId = '1716170700000'
  const send = ({ post }: typeof one, comments: string) =>
    post('/mobile/order/offlineOrderInsert', [{ id: tempId, tempId, postnId: 'POS-NJ-11', comments, salesOrderItem: [{ tempId: 'a' }] }])
  const stored = async ({ get }: typeof one) =>
    (await get<Row[]>('/mobile/order/queryAll', { securityModel: 'my' })).result.filter((row) => row.tempId === tempId)
  await send(one, '')
  expect(await send(other, '改过')).toMatchObject({ success: true })
  expect(await stored(one)).toMatchObject([{ comments: '改过' }])
  expect(await stored(other)).toEqual([])
})

test('an order may arrive first from another position of the user, with an outlet of the one in which it was taken', async () => {
  const phone = await signIn(app, 'ZHANGWEI')
  const workAs = (postnId: string) => phone.post('/mobile/postn/changeLoginPostn', { postnId })
  await workAs('POS-NJ-12')
  const outlets = (await phone.get<Row[]>('/qz/accounts/queryAllAcctPage', { acctType: 'Store', security: 'my' })).result
  const dotId = outlets.find(({ createdBy }) => createdBy !== 'EMP-01')!.id
  await workAs('POS-NJ-11')
  const send = (tempId: string, postnId: string) => phone.post('/mobile/order/offlineOrderInsert', [
    { id: tempId, tempId, postnId, dotId, salesOrderItem: [{ tempId: 'a' }] },
  ])
  expect((await send('1716170900000', 'POS-NJ-12')).success).toBe(true)
  // No position of his.
  expect((await send('1716170900001', 'POS-NJ')).success).toBe(false)
})

test('what arrives again unchanged does not undo what was changed meanwhile', async () => {
  const order = { id: '1716170800000', tempId: '1716170800000', status: 'New', acctId: 'KS-001', comments: '', orderItemList: [] }
  const stored = async () => (await heads()).find(({ tempId }) => tempId === order.tempId)!
  await post('/mobile/directOrder/offlineInsert', [order])
  await post('/mobile/directOrder/offlineInsert', [{ ...(await stored()), comments: '另一部手机' }])
  await app.inject({ method: 'POST', url: '/test/change', payload: { kind: 'directOrder', id: (await stored()).id, comments: '办公室' } })
  await post('/mobile/directOrder/offlineInsert', [order])
  expect((await stored()).comments).toBe('办公室')
})

test('times are those of China, wherever the server runs', async () => {
  const tempId = '1716170600000'
  await post('/mobile/directOrder/offlineInsert', [{ id: tempId, tempId, status: 'New', acctId: 'KS-001', orderItemList: [] }])
  const stored = (await heads()).find((order) => order.tempId === tempId)!
  const inChina = new Date(`${String(stored.lastUpdated).replace(' ', 'T')}+08:00`)
  expect(Math.abs(inChina.getTime() - Date.now())).toBeLessThan(60_000)
})
