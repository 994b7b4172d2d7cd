import { afterEach, expect, test, vi } from 'vitest'
import { bounds, fromInput, startDate, toInput, writeDate, type DateType } from './dateText'

afterEach(() => void vi.useRealTimers())

const chosen = new Date(2019, 5, 3, 9, 5, 0)

test.each<[DateType, string, string, string]>([
  ['date', '2019-05-21', '2019-05-21', '2019-06-03'],
  ['datetime', '2019-05-21 10:30', '2019-05-21T10:30', '2019-06-03 09:05'],
  ['datetime2', '2019-05-21 10:30:15', '2019-05-21T10:30:15', '2019-06-03 09:05:00'],
  ['date2', '20190521', '2019-05-21', '20190603'],
  ['time', '08:30', '08:30', '09:05'],
])('%s keeps its own text in the wheels and in the browser', (type, stored, input, next) => {
  expect(toInput(type, stored)).toBe(input)
  expect(fromInput(type, input)).toBe(stored)
  expect(fromInput(type, '')).toBe('')
  expect(writeDate(type, chosen)).toBe(next)
})

test('wheels open at the stored minute, or now', () => {
  vi.useFakeTimers({ now: new Date(2024, 0, 2, 3, 4) })
  expect(startDate('20190521')).toEqual(new Date(2019, 4, 21))
  expect(startDate('2019-05-21 10:30:15')).toEqual(new Date(2019, 4, 21, 10, 30))
  for (const text of ['', '08:30']) expect(startDate(text)).toEqual(new Date())
})

test('bounds hold for a filled field only', () => {
  vi.useFakeTimers({ now: new Date(2024, 0, 2, 3, 4) })
  expect(bounds('', true, '2024-02-01')).toEqual({})
  expect(bounds('2024-01-01', true, '2024-02-01')).toEqual({ min: new Date(), max: new Date(2024, 1, 1) })
})
