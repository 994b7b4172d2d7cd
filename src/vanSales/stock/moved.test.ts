import { expect, test } from 'vitest'
import { said } from '@/test.kit'
import type { DocumentLine } from './documents'
import { DOCUMENT_COUNTS } from './moved'

const line = (bigNum: number | string, smallNum: number | string, stockNum?: number) =>
  ({ id: 'L', headId: 'D', prodId: 'P', bigTransfer: 12, smallTransfer: 1, bigNum, smallNum, stockNum }) as DocumentLine
const rule = (of: DocumentLine, at: 0 | 1) => (DOCUMENT_COUNTS[at]!.rule as (line: DocumentLine) => import('@/goods/counts').CountRule)(of)

// Counts before, what is done to the small count, counts after; 100 there are unless told.
test.each([
  ['plus fills a big unit', [0, 11], (l: DocumentLine) => rule(l, 1).step(l.smallNum, 1), [1, 0]],
  ['minus borrows nothing', [1, 0], (l: DocumentLine) => rule(l, 1).step(l.smallNum, -1), [1, 0]],
  ['more than a big unit is typed', [0, 1], (l: DocumentLine) => Number(rule(l, 1).clean('13')), [1, 1]],
  ['just as much is typed', [0, 1], (l: DocumentLine) => Number(rule(l, 1).clean('12')), [0, 12]],
  ['an empty count steps to 1', [0, ''], (l: DocumentLine) => rule(l, 1).step(l.smallNum, 1), [0, 1]],
])('%s', (_, [big, small], act, after) => {
  const moved = line(big as number, small!, 100)
  moved.smallNum = act(moved)
  expect([moved.bigNum, moved.smallNum]).toEqual(after)
})

test('no more is moved than there is: a step does nothing, a typed digit is taken back', () => {
  const moved = line(0, 9, 10)
  expect([rule(moved, 1).step(9, 1), rule(moved, 1).step(10, 1), rule(moved, 1).clean('95'), rule(moved, 0).step(0, 1)]).toEqual([10, 10, '10', 0])
  expect(said()).toEqual(Array(3).fill('超出当前库存数量，请谨慎添加'))
  expect(rule(line(0, 0), 0).step(0, 1)).toBe(1)
})
