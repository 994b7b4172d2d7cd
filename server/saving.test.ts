// @vitest-environment node
import { beforeEach, expect, test } from 'vitest'
import { Clock } from './clock.ts'
import type { Call } from './family.ts'
import { salesTotal } from './goods.ts'
import { linesOf, nextNumber, saveDocument, type DocumentOptions } from './saving.ts'
import type { User } from './scope.ts'
import { Store, type Row } from './store.ts'

const ORDER: DocumentOptions = {
  kind: 'order',
  scope: true,
  lines: { kind: 'orderItem', field: 'salesOrderItem', head: 'orderId' },
  total: salesTotal,
}
const line = (id: string, amount: number, dataOperationType = 'new') =>
  ({ id, prodTotalAmount: amount, promoTotalAmount: amount, qty: 1, dataOperationType })

let call: Call
const save = (head: object, ...salesOrderItem: object[]) => saveDocument({ ...head, salesOrderItem } as unknown as Row, ORDER, call)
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
  saveDocument({ id: 'A', comments: '改' }, ORDER, call)
  expect(ids()).toEqual(['1', '2'])
  expect(call.store.list('order')).toMatchObject([{ comments: '改', orderTotalAmount: 3 }])
})

test.each(['update', 'delete'])('a line of another head cannot be taken by %s, and nothing of the attempt remains', (how) => {
  save({ id: 'A' }, line('1', 1))
  expect(() => save({ id: 'B' }, line('2', 2), line('1', 9, how))).toThrow('明细行属于其他单据')
  expect(call.store.get('order', 'B')).toBeUndefined()
  expect(linesOf(call.store, ORDER.lines, 'A')).toMatchObject([{ id: '1', prodTotalAmount: 1 }])
  expect(ids()).toEqual(['1'])
})

test("another's document stays as it is", () => {
  save({ id: 'A' }, line('1', 1))
  call.user = { ...call.user, id: 'U2', postn_id: 'P2' }
  expect(() => save({ id: 'A' }, line('1', 9))).toThrow('无权修改该记录')
  expect(linesOf(call.store, ORDER.lines, 'A')).toMatchObject([{ prodTotalAmount: 1 }])
})

test('numbers are not given twice, even when a document has gone', () => {
  const next = () => nextNumber('XS', 'order', 'orderNo', call)
  const number = (id: string) => call.store.put('order', { id, orderNo: next() }).orderNo
  expect([number('A'), number('B'), number('C')].map((text) => String(text).slice(-4))).toEqual(['0001', '0002', '0003'])
  call.store.remove('order', 'A')
  expect(next()).toMatch(/^XS\d{8}0004$/)
})
