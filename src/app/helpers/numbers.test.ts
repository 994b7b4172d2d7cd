/*
 * Checks the axis maximum for five steps and the strict reading of numbers.
 */
import { expect, test } from 'vitest'
import { getMaxValueForReport, readNumber } from '.'

// 0.0456 is 4.56e-2: 4.56 goes up to 5, the next multiple of five, and 5 / 100 gives 0.05.
test.each([
  [0, 10], [37, 50], [10, 50], [120, 150], ['7.3', 10], [2, 5], [1.2, 5],
  [0.0456, 0.05], [0.3, 0.5], [0.6, 1], [0.001, 0.005],
  [1, undefined], [1.1, undefined], ['x', undefined],
])('the axis for a largest value of %s ends at %s', (max, end) => {
  expect(getMaxValueForReport(max, 5)).toBe(end)
})

test('readNumber takes whole texts only', () => {
  expect(['12.5', ' 3 ', -1, '', ' ', '12abc', null, true, []].map(readNumber)).toEqual([
    12.5, 3, -1, NaN, NaN, NaN, NaN, NaN, NaN,
  ])
})
