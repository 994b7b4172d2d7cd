import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { dialogs } from '@/platform/dialogs'
import { checkLimitFunction, guard, ngClickDt, ngConfirmClick, ngPromptClick } from './guard'

beforeEach(() => {
  vi.useFakeTimers()
  ngClickDt.clear()
  dialogs.length = 0
})
afterEach(() => vi.useRealTimers())

/** How many of the taps, given in milliseconds, do something. */
function taps(name: string, times: number[]): number {
  let runs = 0
  for (const time of times) {
    vi.setSystemTime(time)
    guard(name, () => runs++)
  }
  return runs
}

test.each([
  [[100, 500, 900], 1],
  [[100, 500, 900, 1000], 2],
  // The limit is the clock's second, not the time between two taps.
  [[900, 1050], 2],
])('of taps at %j, %i do something', (times, runs) => expect(taps('submit', times)).toBe(runs))

test('buttons of the same action share its limit, others have their own', () => {
  expect(taps('addProduct()', [100]) + taps('addProduct()', [200]) + taps('addGift()', [300])).toBe(2)
})

test.each([["saveOrder('New')", false], ['selectShippingAddress()', false], ['dotNavigator.popPage()', false], ['showMapApp()', true], ['SAVE()', true]])(
  'a second tap on the described button %s may follow at once: %s',
  (expression, may) => expect(checkLimitFunction(expression)).toBe(may),
)

test('a disabled control says so and does not count as a tap', () => {
  const run = vi.fn()
  guard('save()', run, true)
  expect(dialogs.at(-1)!.message).toBe('当前不允许执行该操作！')
  guard('save()', run)
  expect(run).toHaveBeenCalledOnce()
})

test.each([
  ['放弃', 0, 0],
  ['继续操作', 1, 1],
  ['a tap outside', -1, 0],
])('a question answered by %s', async (_answer, button, runs) => {
  const run = vi.fn()
  const done = ngConfirmClick('你确定要删除该记录吗？', run)
  expect(dialogs.at(-1)).toMatchObject({ title: '操作提示', buttons: ['放弃', '继续操作'], cancelable: true })
  dialogs.at(-1)!.close(button)
  await done
  expect(run).toHaveBeenCalledTimes(runs)
})

test.each([
  ['确定', 0, ['不合格']],
  ['a tap outside', -1, []],
])('a text asked for and closed by %s', async (_answer, button, texts) => {
  const got: string[] = []
  const done = ngPromptClick('请输入原因', (text) => got.push(text))
  dialogs.at(-1)!.input!.value = '不合格'
  dialogs.at(-1)!.close(button)
  await done
  expect(got).toEqual(texts)
})
