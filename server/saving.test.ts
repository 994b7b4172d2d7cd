// @vitest-environment node
import Fastify from 'fastify'
import { beforeEach, expect, test } from 'vitest'
import type { Call } from './call.ts'
import { Clock } from './clock.ts'
import { Api } from './family.ts'
import { SALES_ORDER } from './goods.ts'
import { linesOf, nextNumber, saveDocument } from './saving.ts'
import type { User } from './scope.ts'
import { Store, type Row } from './store.ts'

const line = (id: string, amount: number, dataOperationType = 'new') =>
  ({ id, price: amount, qty: 1, dataOperationType })

let call: Call
const save = (head: object, ...salesOrderItem: object[]) => saveDocument({ ...head, salesOrderItem } as unknown as Row, SALES_ORDER, call)
const ids = () => call.store.list('orderItem').map(({ id }) => id)

beforeEach(() => {
  const user = { id: 'U1', postn_id: 'P1', org_id: 'O1', systemrole: 'SalesMan' } as User
  call = { store: new Store(':memory:'), clock: new Clock(), user } as Call
})

test('lines are added, changed and removed in their order, and the head keeps their sum', () => {
  save({ id: 'A' }, line('1', 1), line('2', 2.5), line('3', 4))
  const saved = save({ id: 'A', comments: '加急' }, line('4', 8), line('2', 3, 'update'), line('1', 1, 'delete'), line('none', 1, 'del'))
  expect(ids()).toEqual(['2', '3', '4'])
  expect(saved).toMatchObject({ comments: '加急', orderTotalAmount: 15, orderTotalQty: 3, salesOrderItem: [{ id: '2', orderId: 'A' }, { id: '3' }, { id: '4' }] })
  expect(call.store.get('order', 'A')).not.toHaveProperty('salesOrderItem')
  expect(JSON.stringify(call.store.list('orderItem'))).not.toContain('dataOperationType')
})

test('what is sent again under the same ids is stored once; a head sent alone keeps its lines', () => {
  for (let time = 0; time < 2; time++) save({ id: 'A' }, line('1', 1), line('2', 2))
  saveDocument({ id: 'A', comments: '改' }, SALES_ORDER, call)
  expect(ids()).toEqual(['1', '2'])
  expect(call.store.list('order')).toMatchObject([{ comments: '改', orderTotalAmount: 3 }])
})

test.each(['update', 'delete'])('a line of another head cannot be taken by %s, and nothing of the attempt remains', (how) => {
  save({ id: 'A' }, line('1', 1))
  expect(() => save({ id: 'B' }, line('2', 2), line('1', 9, how))).toThrow('明细行属于其他单据')
  expect(call.store.get('order', 'B')).toBeUndefined()
  expect(linesOf(call.store, SALES_ORDER.lines, 'A')).toMatchObject([{ id: '1', prodTotalAmount: 1 }])
  expect(ids()).toEqual(['1'])
})

test("another's document stays as it is", () => {
  save({ id: 'A' }, line('1', 1))
  call.user = { ...call.user, id: 'U2', postn_id: 'P2' }
  expect(() => save({ id: 'A' }, line('1', 9))).toThrow('无权修改该记录')
  expect(linesOf(call.store, SALES_ORDER.lines, 'A')).toMatchObject([{ prodTotalAmount: 1 }])
})

test('numbers are not given twice, even when a document has gone', () => {
  const next = () => nextNumber('XS', 'order', 'orderNo', call)
  const number = (id: string) => call.store.put('order', { id, orderNo: next() }).orderNo
  expect([number('A'), number('B'), number('C')].map((text) => String(text).slice(-4))).toEqual(['0001', '0002', '0003'])
  call.store.remove('order', 'A')
  expect(next()).toMatch(/^XS\d{8}0004$/)
})

test('a document is read and removed with its lines, by those who may see it', async () => {
  const app = Fastify()
  const api = new Api(app, (request) => ({ ...call, request, params: request.query, body: request.body ?? {} }) as Call)
  api.lines('/lines', SALES_ORDER)
  api.remove('/remove', SALES_ORDER)
  const get = async (path: string) => (await app.inject(path)).json<{ result: Row[] }>().result
  save({ id: 'A' }, line('2', 1), line('1', 2))
  save({ id: 'B' }, line('3', 1))
  expect(await get('/lines?orderId=A')).toMatchObject([{ id: '2' }, { id: '1' }])
  await get('/remove?id=A')
  expect(ids()).toEqual(['3'])
  call.user = { ...call.user, id: 'U2', postn_id: 'P2' }
  expect(await get('/lines?orderId=B')).toEqual([])
})
