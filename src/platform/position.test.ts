/*
 * Reads a position against stubbed browser globals and a faked clock.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { readFix } from './position'

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('a receiver that never answers has no position', async () => {
  vi.useFakeTimers()
  vi.stubGlobal('isSecureContext', true)
  vi.stubGlobal('navigator', { geolocation: { getCurrentPosition: () => undefined } })
  const fix = readFix()
  // The stub ignores the timeout option, so only readFix's own timer, due at 61,000 ms, settles
  // the promise.
  await vi.advanceTimersByTimeAsync(61_000)
  expect(await fix).toEqual({ state: 'unavailable' })
})
