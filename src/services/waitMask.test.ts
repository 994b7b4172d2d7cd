import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { on } from '@/app/events'
import { hideWaitModal, rootCancelExec, showWaitModal, waitMask } from './waitMask'

beforeEach(() => vi.useFakeTimers())
afterEach(() => {
  hideWaitModal()
  vi.useRealTimers()
})

test.each([
  [99, true, false, false],
  [100, true, true, false],
  [15_999, true, true, false],
  [16_000, true, true, true],
  [16_000, false, true, false],
  [60_999, true, true, true],
  [61_000, true, false, false],
])('after %d ms (list query: %s) it is shown: %s, and can be cancelled: %s', (ms, isListQuery, visible, rootCanCancelExec) => {
  showWaitModal('', isListQuery)
  vi.advanceTimersByTime(ms)
  expect(waitMask).toEqual({ visible, rootCanCancelExec, modalTip: '请求中...' })
})

test('a quick request never shows it, a second one starts its clock anew', () => {
  showWaitModal()
  vi.advanceTimersByTime(50)
  hideWaitModal()
  vi.advanceTimersByTime(1000)
  expect(waitMask.visible).toBe(false)

  showWaitModal(undefined, true)
  vi.advanceTimersByTime(15_000)
  showWaitModal('保存中', true)
  vi.advanceTimersByTime(15_000)
  expect(waitMask).toEqual({ visible: true, rootCanCancelExec: false, modalTip: '保存中' })
})

test('its cancel control tells the lists and takes it away', () => {
  const told = vi.fn()
  const off = on('cancelAllExec', told)
  showWaitModal(undefined, true)
  vi.advanceTimersByTime(20_000)
  rootCancelExec()
  off()
  expect(told).toHaveBeenCalledExactlyOnceWith('')
  expect(waitMask.visible).toBe(false)
})
