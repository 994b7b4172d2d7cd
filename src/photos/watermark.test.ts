import { expect, test } from 'vitest'
import { markLines, targetSize } from './watermark'

test.each([
  ['keeps what fits', 1500, 1500, {}, 1500, 1500],
  ['fits a wide photo', 1501, 1000, {}, 1500, 999],
  ['fits a high photo', 1500, 1600, {}, 1406, 1500],
  ['fits into a smaller box', 4032, 3024, { box: { width: 800, height: 700 } }, 800, 600],
  ['shrinks by a rate, whatever the box', 4000, 3000, { compressRate: 30 }, 2800, 2100],
])('%s', (_, width, height, marks, newWidth, newHeight) => {
  expect(targetSize({ width, height }, marks)).toEqual({ width: newWidth, height: newHeight })
})

test('stamps store, user and time below each other, without a gap for a store that has no name', () => {
  const size = { width: 800, height: 750 }
  const time = new Date(2026, 4, 3, 0, 7, 9)
  expect(markLines(size, { waterMark: '苏果', isWaterMark: true }, '张伟', time)).toEqual([
    { text: '苏果', x: 8, y: 50, fontSize: 32 },
    { text: '张伟', x: 8, y: 100, fontSize: 40 },
    { text: '2026/05/03 00:07:09', x: 8, y: 150, fontSize: 40 },
  ])
  expect(markLines(size, { waterMark: ' ', isWaterMark: true }, '张伟', time).map(({ text, y }) => [text, y])).toEqual([
    ['张伟', 50],
    ['2026/05/03 00:07:09', 100],
  ])
  expect(markLines(size, {}, '张伟', time)).toEqual([])
})
