import { createApp } from 'vue'
import { afterEach, expect, test, vi } from 'vitest'
import { ROOT } from '@/app/config'
import LiveClock from './LiveClock.vue'

afterEach(() => {
  vi.useRealTimers()
  ROOT.DATEMIDDLE = 0
})

test.each([
  ['line', '2024年3月5日 08:04:09', '2024年3月5日 08:05:10'],
  ['dateAndTime', '2024年3月5日  星期二08:04:09', '2024年3月5日  星期二08:05:10'],
])('%s ticks on the corrected clock until its screen is gone', async (form, first, next) => {
  vi.useFakeTimers()
  vi.setSystemTime(new Date(2024, 2, 5, 8, 4, 9))
  const place = document.createElement('div')
  const app = createApp(LiveClock, { form })
  app.mount(place)
  expect(place.textContent).toBe(first)

  ROOT.DATEMIDDLE = 60_000
  await vi.advanceTimersByTimeAsync(1000)
  expect(place.textContent).toBe(next)

  app.unmount()
  // A clock still running would be armed again; the framework's own timers end here.
  vi.runOnlyPendingTimers()
  expect(vi.getTimerCount()).toBe(0)
})
