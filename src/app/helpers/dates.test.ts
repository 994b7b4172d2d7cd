import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ROOT } from '@/app/config'
import * as helpers from '.'

const { format, Format } = helpers

/** Sets the phone clock; by default to a Tuesday. */
const phoneClock = (...time: [number, number, number, number?, number?, number?, number?]) =>
  vi.setSystemTime(new Date(...time))

beforeEach(() => {
  vi.useFakeTimers()
  phoneClock(2024, 2, 5, 8, 4, 9, 7)
})

afterEach(() => {
  vi.useRealTimers()
  ROOT.DATEMIDDLE = 0
})

test.each([
  [() => helpers.getNowDateShort(), '2024-03-05'],
  [() => helpers.getNowDateShortc(), '2024年03月05日'],
  [() => helpers.getNowDateShortNd(), '2024年03月'],
  [() => helpers.getNowDateShortn(30), '2024-04-04'],
  [() => helpers.getNowDateShortNm(-3), '2024-03-02'],
  [() => helpers.getNowDateLong(), '2024-03-05 08:04:09'],
  [() => helpers.getNowDateLongNoSS(), '2024-03-05 08:04'],
  [() => helpers.getDateForNDaySS(1), '2024-03-06 08:00'],
  [() => helpers.getMonthWeek(), '2024年03月02周'],
  [() => helpers.getWeek(), '星期二'],
  [() => helpers.getWeek('2024-3-3'), '星期日'],
  [() => helpers.systemDate(), '2024-3-5  8:4:9'],
  [() => [5, '7', 0, 12, -3].map(helpers.NumbertoLen2String), ['05', '07', '00', 12, -3]],
])('%s', (text, expected) => {
  expect(text()).toEqual(expected)
})

test('business dates go by the corrected clock, the others by the phone', () => {
  ROOT.DATEMIDDLE = 180_000
  phoneClock(2024, 2, 31, 23, 58)
  expect(helpers.getNowDateShort()).toBe('2024-04-01')
  expect(helpers.getNowDateShortc()).toBe('2024年04月01日')
  expect(helpers.getMonthWeek()).toBe('2024年04月01周')
  expect(helpers.getNowDateShortNd()).toBe('2024年03月')
  expect(helpers.getDateForNDaySS(0)).toBe('2024-03-31 08:00')
  expect(helpers.getNowDateLong1()).toBe('2024-03-31 23:58:00')
})

test.each([[1, 1], [2, 1], [3, 2], [9, 2], [31, 6]])('2024-03-%i lies in week %i', (day, week) => {
  expect(helpers.weekOfMonth(new Date(2024, 2, day))).toBe(week)
})

test.each([
  [format, 'yyyy/MM/dd hh:mm:ss', '2024/03/05 20:04:09'],
  [format, 'yy-M-d h:m:s.S q', '24-3-5 20:4:9.7 1'],
  [format, 'dd dd', '05 dd'],
  [Format, 'yyyyMM', '202403'],
  [Format, 'hh:mm HH', '08:04 20'],
  [Format, 'E', '二'],
  [Format, 'EE', '周二'],
  [Format, 'EEE', '星期二'],
])('%o of %s gives %s', (formatter, pattern, text) => {
  expect(formatter(new Date(2024, 2, 5, 20, 4, 9, 7), pattern)).toBe(text)
})

test('the hour after midnight is 00, or 12 on the 12-hour clock', () => {
  const date = new Date(2024, 2, 5, 0, 5)
  expect([format(date, 'hh'), Format(date, 'hh'), Format(date, 'HH')]).toEqual(['00', '12', '00'])
})

test('readDate reads local dates and refuses days that do not exist', () => {
  expect(helpers.readDate('2024-03-05')).toEqual(new Date(2024, 2, 5))
  expect(helpers.readDate('2024/3/5T8:04')).toEqual(new Date(2024, 2, 5, 8, 4))
  expect(['2024-02-30', '2024-13-01', '2024-03-05 24:00', '2024-03', '', null].map(helpers.readDate)).toEqual(
    Array(6).fill(undefined),
  )
})

test('formatDate drops the seconds and falls back to now', () => {
  expect(helpers.formatDate('2024-01-02 03:04:05')).toEqual(new Date(2024, 0, 2, 3, 4))
  expect(helpers.formatDate('2024-01-02')).toEqual(new Date(2024, 0, 2))
  expect(['2024-01', '', null, 'a long other text'].map(helpers.formatDate)).toEqual(Array(4).fill(new Date()))
})

test('only a later date is after another', () => {
  const pairs = [['2024-03-05', '2024-03-04'], ['2024-03-05', '2024-03-05'], ['2024-03-04', '2024-03-05'], ['', '2024-03-05']]
  expect(pairs.map(([a, b]) => helpers.compDateEqual(a, b))).toEqual([true, false, false, undefined])
})

test('rows are headed by the days on which they are planned', () => {
  const rows = ['2024-03-05 09:00', '2024-03-04 10:00', '2024-03-05'].map((planStartDt) => ({ planStartDt }))
  expect(helpers.dealTotalDate(rows)).toEqual([{ dd: '2024-03-05' }, { dd: '2024-03-04' }])
})
