/*
 * Pins down the rules that batches must meet before they are saved, and how their freshness is
 * judged. Small makers build one new or stored batch, and the tests hand these to the rule
 * functions and compare the answered text, where undefined means that nothing keeps the batches
 * back. `settleNumbered` also writes into the batches it is given, so its first test reads the
 * same objects again after the call.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { faultOfNew, faultOfStored, freshness, settleNumbered, type Batch } from './batches'

// The freshness cases fake the clock, and real timers must come back before another test runs.
afterEach(() => void vi.useRealTimers())

/**
 * Number and day start empty because `settleNumbered` fills them from the three parts, here to
 * 20190520 A05. It does so on the object itself, so each test needs a fresh one.
 */
const begun = (more: Partial<Batch> = {}): Batch => ({
  id: 'new', batchNum: '', productDate: '', dataOperationType: 'new', minUnitCount: '0', batchNum1: '20190520', batchNum2: 'A', batchNum3: '5', ...more,
})
/**
 * Without a `dataOperationType` of 'new' the batch counts as stored, and its mark depends on
 * whether the count still equals the 5 in `tempMinUnitCount`.
 */
const stored = (minUnitCount: Batch['minUnitCount'], more: Partial<Batch> = {}): Batch => ({
  id: 'old', batchNum: '20190520 A06', productDate: '2019-05-20', minUnitCount, tempMinUnitCount: 5, ...more,
})
const settle = (batches: Batch[], countsRequired = true) => settleNumbered(batches, '请补全批次号', countsRequired)

test('new batches get their number and day, stored ones their mark by the value of their count', () => {
  // '5' is padded to 05 while '07' stays. '5' and '5.0' both equal 5 as numbers and get no mark; 6
  // differs and becomes an update.
  const batches = [begun(), begun({ batchNum3: '07' }), stored('5'), stored(6, { batchNum: 'x' }), stored('5.0', { batchNum: 'y' })]
  expect(settle(batches)).toBeUndefined()
  expect(batches.map(({ batchNum, productDate, dataOperationType }) => [batchNum, productDate, dataOperationType])).toEqual([
    ['20190520 A05', '2019-05-20', 'new'],
    ['20190520 A07', '2019-05-20', 'new'],
    ['20190520 A06', '2019-05-20', ''],
    ['x', '2019-05-20', 'update'],
    ['y', '2019-05-20', ''],
  ])
})

// Numbers are compared whole and in upper case, so a06 clashes with A06 but A05 does not clash
// with 20190520 A05, and empty numbers are passed over. The text names the first of the equal
// batches. Parts '5' and '05' clash because padding comes before the comparison.
test.each<[why: string, batches: Batch[], text: string | undefined]>([
  ['a part is missing', [stored(5), begun({ batchNum3: '' })], '请补全批次号'],
  ['two new ones are the same', [begun(), begun({ batchNum3: '05' })], '批次号：20190520 A05重复'],
  ['it is there already', [begun({ batchNum3: '6' }), stored(5, { batchNum: '20190520 a06' })], '批次号：20190520 A06重复'],
  ['a number is a part of another, and some have none', [begun(), stored(5, { batchNum: 'A05' }), stored(5, { batchNum: '' }), stored(5, { batchNum: '' })], undefined],
  ['a count was emptied', [stored('')], '20190520 A06数据输入错误'],
  ['a count is a mere sign', [stored('-')], '20190520 A06数据输入错误'],
])('what keeps numbered batches back: %s', (_why, batches, text) => expect(settle(batches)).toBe(text))

test('the count of a batch just recorded may be missing, but not be nonsense', () => {
  // A blank count passes when counts aren't required, but '.' is not blank and still fails. The
  // number is made before the count is looked at, so the text can name A05.
  expect([settle([begun({ minUnitCount: '' })], false), settle([begun({ minUnitCount: '.' })], false)]).toEqual([undefined, '20190520 A05数据输入错误'])
})

test('at outlets a batch has whole counts; 0 is one, but not in both units of what was there', () => {
  const counted = (unit1Count: Batch['unit1Count'], unit2Count: Batch['unit2Count'], more = {}) =>
    [stored(0, { unit1Name: 'Case', unit2Name: 'Box', unit1Count, unit2Count, ...more })]
  expect([faultOfStored(counted(0, '3')), faultOfStored(counted(0, 0)), faultOfStored(counted('1.5', 1))]).toEqual([
    undefined, '20190520 A06数据输入错误', '20190520 A06数据输入错误',
  ])
  // New batches are asked for filled counts, and a zero is filled. Counts come before the day
  // within a batch, so a missing day shows once both counts are there.
  expect([faultOfNew(counted(0, '0')), faultOfNew(counted('', '0')), faultOfNew(counted(1, 1, { productDate: '' }))]).toEqual([
    undefined, '请输入产品数量', '请输入生产日期',
  ])
  // A unit without a name needs no count.
  expect(faultOfStored(counted(2, undefined, { unit2Name: undefined }))).toBeUndefined()
})

// The limits are compared as age * 3 against the whole time and twice that, so no third is
// rounded. With 30 days, age 10 gives 30 <= 30, good; 20 gives 60 <= 60, warn; 21 gives 63, bad.
// With 10 days, age 3 gives 9, good, and 4 gives 12, warn. An age of -1 is a day of production
// still to come.
test.each([
  [30, 10, 20, 'good'], [30, 11, 19, 'warn'], [30, 20, 10, 'warn'], [30, 21, 9, 'bad'], [30, 35, -5, 'bad'],
  [10, 3, 7, 'good'], [10, 4, 6, 'warn'], [10, 6, 4, 'warn'], [10, 7, 3, 'bad'], [30, -1, 31, 'good'],
])('goods that keep %i days have, %i days after production, %i left: %s', (aliveDays, age, days, tone) => {
  // Half an hour before midnight, a count of elapsed hours would differ from a count of calendar
  // days. Month 4 is May.
  vi.useFakeTimers({ now: new Date(2024, 4, 20, 23, 30) })
  // A day below 1 rolls back into earlier months: age 35 asks for May -15, which is April 15.
  const made = new Date(2024, 4, 20 - age, 12)
  // Put together from local parts, since an ISO string would give the day in UTC.
  const productDate = `${made.getFullYear()}-${String(made.getMonth() + 1).padStart(2, '0')}-${String(made.getDate()).padStart(2, '0')}`
  expect(freshness(stored(1, { productDate, aliveDays }))).toEqual({ days, tone })
  expect(freshness(stored(1, { productDate }))).toBeUndefined()
})
