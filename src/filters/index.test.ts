/*
 * Checks the display filters mostly by tables of a value and the text expected for it. The clock
 * stands two minutes before midnight, and `ROOT.DATEMIDDLE` can move the server's time into the
 * next day while the phone's stays, which shows whose day a filter goes by. Value lists are
 * replaced by a stub, so no list has to be loaded.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ROOT } from '@/app/config'
import { root } from '@/app/state'
import * as filters from '.'

// Vitest lifts this above the imports, so the filters already get the stub. Its answer shows both
// arguments and would betray a swap.
vi.mock('@/services/lov', () => ({ getlov: (code: string, type: string) => `${type}/${code}` }))

beforeEach(() => {
  vi.useFakeTimers()
  // Months count from 0, so this is 5 March, 23:58 local time. A shift of 180,000 ms brings the
  // server to 00:01 on 6 March.
  vi.setSystemTime(new Date(2024, 2, 5, 23, 58))
})

// The shift is shared state; left in place, it would move the day for the tests that follow.
afterEach(() => {
  vi.useRealTimers()
  ROOT.DATEMIDDLE = 0
})

const { cny, xcny, wcny, discnt, zeroAbove, autoSubnum, MathABS } = filters

// The number 0 counts as empty and gives '￥0', but the text '0' is an amount and gets its
// decimals. -0.001 rounds to -0, which must not show a minus. 1.005 is stored slightly below its
// written value and goes down to 1.00, while 0.125 is exact and goes up to 0.13. For `discnt`,
// 0.999 becomes 100 / 10 = 10 tenths, the full price, and 1.25 becomes 12.5 tenths, shown as 1.3倍.
test.each<[(value: unknown) => unknown, unknown, unknown]>([
  [cny, 0, '￥0'],
  [cny, null, '￥0'],
  [cny, '0', '￥0.00'],
  [cny, 1234567.891, '￥1,234,567.89'],
  [cny, -1234.5, '￥-1,234.50'],
  [cny, -0.001, '￥0.00'],
  [cny, ' 999.995 ', '￥1,000.00'],
  [cny, 1.005, '￥1.00'],
  [cny, '12abc', '无效的金额'],
  [xcny, 1234.5, '￥1,234.5'],
  [xcny, '12.00', '￥12'],
  [xcny, 0.125, '￥0.13'],
  [xcny, 0.001, '￥0'],
  [wcny, 12345678, '￥1,234.57'],
  [discnt, 0.85, '8.5折'],
  [discnt, 0.8, '8折'],
  [discnt, 0.57, '5.7折'],
  [discnt, 0.999, '原价'],
  [discnt, '1', '原价'],
  [discnt, 1.25, '1.3倍'],
  [discnt, 2, '2.0倍'],
  [discnt, 0, '赠送'],
  [discnt, 'x', '赠送'],
  [MathABS, '-5', 5],
  [MathABS, undefined, undefined],
  [zeroAbove, -3, 0],
  [zeroAbove, '2', '2'],
  [zeroAbove, '', ''],
  [zeroAbove, 'x', 'x'],
  [autoSubnum, undefined, '0'],
  [autoSubnum, 99, '99'],
  [autoSubnum, '100', '99+'],
])('%o of %j is %j', (filter, value, text) => {
  // `toBe` doesn't convert: `zeroAbove` has to return the text '2' as text, and `MathABS` the
  // number 5.
  expect(filter(value)).toBe(text)
})

test('price is hidden from users who may not see it', () => {
  const before = root.user
  root.user = { hidePriceFlag: 'Y' } as typeof root.user
  expect(filters.price(1234.5)).toBe('***')
  root.user = { hidePriceFlag: 'N' } as typeof root.user
  expect(filters.price(1234.5)).toBe('￥1,234.5')
  root.user = before
})

// The columns are the results for a full date-time, a date alone and a text that is no date.
// Slices are taken only from texts longer than 15 signs, and the slice from position 10 keeps the
// space before the time. A date alone is parsed where there is a fallback, hence 00:00, and gives
// '' where there is none.
test.each([
  ['fourmdate', '06-20 14:05', '06-20 00:00', 'soon'],
  ['xdate', '06-20 14:05', '06-20 00:00', 'soon'],
  ['sdate', '06-20', '06-20', 'soon'],
  ['sdate2', '06-20', '06-20', 'soon'],
  ['sdate1', '2019', '2019', 'soon'],
  ['pndate', ' 14:05:33', '', ''],
  ['pndate2', '2019-06-20', '', ''],
  ['pxatime', ' 14:05', '', ''],
  ['sunday', '2019-06-20 14:05:33 星期四', '2019-06-20 星期四', '无日期'],
] as const)('%s', (name, full, dateOnly, noDate) => {
  const filter = filters[name]
  expect([filter('2019-06-20 14:05:33'), filter('2019-06-20'), filter('soon')]).toEqual([full, dateOnly, noDate])
  expect(filter(null)).toBe(name === 'sunday' ? '无日期' : '')
})

// The time is cut off first, so 23:59:59 of the day before is simply yesterday. 28 February is 6
// days back because 2024 has a 29th.
test.each([
  ['2024-03-05 00:00:00', '今天'], ['2024-03-04 23:59:59', '昨天'], ['2024-03-03', '前天'], ['2024-03-06', '明天'],
  ['2024/03/07', '后天'], ['2024-02-28', '6天前'], ['2024-03-15', '10天后'], ['', '日期为空!'], ['soon', ''],
])('xday of "%s" is "%s"', (date, text) => {
  // The phone's day counts, though the server has the next one already.
  ROOT.DATEMIDDLE = 180_000
  expect(filters.xday(date)).toBe(text)
})

// Calendar days count, not hours. 2 March is three days back and has no word, so month and day are
// shown; another year shows only the year. 23:59 today is still to come at 23:58 and stays as
// written.
test.each([
  ['2024-03-05 00:00:00', '今天'], ['2024-03-04 23:59', '昨天'], ['2024-03-03', '前天'], ['2024-03-02 23:59', '3-2'], ['2024-01-05', '1-5'],
  ['2023-12-31 23:59', '2023年'], ['2024-03-05 23:59', '2024-03-05 23:59'], ['soon', 'soon'],
])('relativeDayFilter of "%s" is "%s"', (time, text) => {
  expect(filters.relativeDayFilter(time)).toBe(text)
})

test('displayFlag goes by the server\'s day', () => {
  const dates = ['2024-03-05', '2024-03-06', '']
  expect(dates.map(filters.displayFlag)).toEqual([true, false, false])
  ROOT.DATEMIDDLE = 180_000
  expect(dates.map(filters.displayFlag)).toEqual([true, true, false])
})

// 28 February to 5 March is 6 days apart, so 7 with both ends. Times of day don't count, and a
// missing date gives back the first argument.
test('datePoor counts both ends', () => {
  const days = (later: string, earlier: string) => filters.datePoor('-', later, earlier)
  expect(days('2024-03-05 01:00', '2024-03-05 23:00')).toBe(1)
  expect(days('2024-03-05', '2024-02-28')).toBe(7)
  expect(days('2024-03-04', '2024-03-05')).toBe(0)
  expect(days('', '2024-03-05')).toBe('-')
})

test('texts', () => {
  expect([filters.autoSubstr('12345', 5), filters.autoSubstr('123456', 5), filters.autoSubstr(null, 5)]).toEqual([
    '12345', '12345...', '',
  ])
  // The length is measured with the tags: 8 signs exceed 5, so the dots appear although all four
  // letters fit.
  expect(filters.autoSubHtmlStr('<br>abcd', 5)).toBe('abcd...')
  expect(filters.autoSubHtmlStr('<b>a', 5)).toBe('<b>a')
  expect(filters.ConvertedToArray('a,b', ',')).toEqual(['a', 'b'])
  expect([filters.ConvertedToArray(null, ','), filters.ConvertedToArray('ab', '')]).toEqual([[], []])
  expect(filters.replaceString('2024-03-05', '-', '/')).toBe('2024/03/05')
  expect(filters.replaceBlank(' 杭州\u3000 西湖 ')).toBe('杭州西湖')
  expect(filters.replaceBlank(5)).toBe(5)
})

// Callers may hold on to the array, so the same one must come back, shortened; both limits belong
// to the range.
test('PartialStatusFilter removes from the list itself', () => {
  const list = [1, 2, 3, 4, 5].map((order_BY) => ({ order_BY }))
  expect(filters.PartialStatusFilter(list, 2, 4)).toBe(list)
  expect(list.map(({ order_BY }) => order_BY)).toEqual([2, 3, 4])
})

// Codes and Chinese names share an icon, and unknown types, even 'DEALER' without its digit, get
// the default.
test('lookups', () => {
  expect([filters.lov('New', 'QZ_SOI_STATUS'), filters.lov('New')]).toEqual(['QZ_SOI_STATUS/New', 'New'])
  expect(['DEALER1', '大客户', 'DEALER', null].map(filters.accountTypeImg)).toEqual([
    'img/account/jxs', 'img/account/dkh', 'img/account/ptkh', 'img/account/ptkh',
  ])
  expect(['Big Home', ''].map(filters.storeTypeImg)).toEqual(['img/store/bigHome', 'img/store/thanOneSite'])
})
