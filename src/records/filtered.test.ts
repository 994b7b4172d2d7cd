import { expect, test } from 'vitest'
import { ok, server, settled } from '@/test.kit'
import { filteredList } from './filtered'

interface Order { id: string; isMarked?: boolean }
const rows = (...ids: string[]) => ok(ids.map((id) => ({ id, pageSize: 2 })))
const orders = (waits?: true) => filteredList<Order, { code: string }>({
  path: '/orders', defaults: () => ({ code: '' }), params: () => ({ security: 'my' }),
  arrived: (some) => some.forEach((row) => (row.isMarked = true)), ...(waits && { waits }),
})

test('the filters go with the question; a further page leaves the rows before it alone', async () => {
  server.answers.orders = rows('A', 'B')
  const list = orders()
  list.query.code = 'X'
  await settled()
  list.list.list[0]!.isMarked = false
  server.answers.orders = rows('C')
  list.more()
  await settled()
  expect(list.list.list.map(({ isMarked }) => isMarked)).toEqual([false, true, true])
  list.find()
  await settled()
  list.reset()
  await settled()
  expect(server.sentTo('orders').map(({ code, security, currentCount }) => [code, security, currentCount])).toEqual([
    ['', 'my', 0], ['', 'my', 2], ['X', 'my', 0], ['', 'my', 0],
  ])
})

test('one that waits asks only when told, and goes back to its filters as they were', async () => {
  server.answers.orders = rows('A')
  const list = orders(true)
  list.query.code = 'X'
  expect([list.isOpen, list.back(), server.sent]).toEqual([false, false, []])
  list.find()
  await settled()
  expect([list.isOpen, list.back(), list.isOpen, list.query.code, list.list.list.length]).toEqual([true, true, false, 'X', 1])
})
