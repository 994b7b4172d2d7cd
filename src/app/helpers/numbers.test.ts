import { expect, test } from 'vitest'
import { arrUniq, GET_DISTANCE, GET_RROUND_LAT, getMaxValueForReport, GetMax, GetMin, Max2Min, readNumber, remove } from '.'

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

test('remove drops a record, or what stands at a position', () => {
  const [a, b, c] = [{ id: 'a' }, { id: 'b' }, { id: 'c' }]
  const list = [a, b, c]
  for (const value of [{ id: 'a' }, -1, 3, '', b, '1']) remove(list, value as typeof a)
  expect(list).toEqual([a])
})

test('arrUniq keeps the first of each in the list itself', () => {
  const list = [1, 2, '1', 1, 3, 2]
  expect(arrUniq(list)).toBe(list)
  expect(list).toEqual([1, 2, '1', 3])
  const first = { id: 1 }
  expect(arrUniq([first, { id: 1 }, { id: 2 }])[0]).toBe(first)
  expect(arrUniq([[1, 1], [1, 1], NaN, NaN])).toEqual([[1], [1], NaN])
})

test('lists of numbers', () => {
  expect(Max2Min([9, 10, 1])).toEqual([10, 9, 1])
  expect([GetMax([-2, -1]), GetMax([3, 7]), GetMin([1, 2]), GetMin([-3, 7])]).toEqual([0, 7, 0, -3])
})

test('distances in metres', () => {
  // A degree along a meridian of the sphere.
  expect(GET_DISTANCE('30', 120, 31, '120')).toBe(111319)
  expect(GET_DISTANCE(60, 120, 60, 121)).toBe(55659)
  expect(GET_DISTANCE(0, 0, 0, 180)).toBe(20037508)
  expect(GET_DISTANCE('', 120, 31, 120)).toBe(0)
})

test('the box around a circle is wider in degrees away from the equator', () => {
  const box = GET_RROUND_LAT(60, 120, 111293.636)
  expect(box.MinLat).toBeCloseTo(59, 5)
  expect(box.MaxLat).toBeCloseTo(61, 5)
  expect(box.MinLng).toBeCloseTo(118, 5)
  expect(box.MaxLng).toBeCloseTo(122, 5)
  expect(GET_RROUND_LAT(60, null, 1000)).toEqual({})
})
