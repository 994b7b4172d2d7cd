/*
 * Sets the phone's time with fake timers, lets a mocked server answer with a shifted one, and
 * checks the stored offset and the alerts.
 */
import { expect, test, vi } from 'vitest'
import { ROOT } from '@/app/config'
import { getSystemDate } from '@/app/helpers'
import { getServiceTime } from './clock'

const { showAlert, get } = vi.hoisted(() => ({ showAlert: vi.fn(), get: vi.fn() }))
vi.mock('@/app/alert', () => ({ showAlert }))
vi.mock('./http', () => ({ http: { get } }))

// 300,000 ms is still tolerated; one more, in either direction, brings the alert.
test.each([
  [300_000, 0],
  [300_001, 1],
  [-300_001, 1],
])('a phone clock that is %d ms off', async (offset, warnings) => {
  showAlert.mockClear()
  vi.useFakeTimers({ now: new Date('2024-03-05T08:00:00Z') })
  get.mockResolvedValueOnce({ success: true, result: new Date(Date.now() + offset).toISOString() })
  await getServiceTime()
  expect(ROOT.DATEMIDDLE).toBe(offset)
  expect(getSystemDate().getTime()).toBe(Date.now() + offset)
  expect(showAlert).toHaveBeenCalledTimes(warnings)
  // A refusal has no result to read and 'soon' parses to NaN; both must leave the measured offset
  // in place.
  for (const reply of [{ success: false }, { success: true, result: 'soon' }]) {
    get.mockResolvedValueOnce(reply)
    await getServiceTime()
  }
  expect(ROOT.DATEMIDDLE).toBe(offset)
  vi.useRealTimers()
})
