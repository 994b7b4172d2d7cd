/*
 * Checks how a request ends without a reply: by its own time limit or by its caller's signal.
 * `aborted` tells the two apart, and fake timers cover the minutes in between.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { http, HttpFailure, installSend, transport } from './http'

beforeEach(() => {
  vi.useFakeTimers()
  installSend(transport)
  // A connection that is open and silent.
  vi.stubGlobal('fetch', (_: string, { signal }: RequestInit) => new Promise((_resolve, reject) => signal?.addEventListener('abort', () => reject(signal.reason))))
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('a request without an answer ends when the wait mask gives up, and not as the user\'s doing', async () => {
  const failure = http.post('/save', {}).catch((reason: HttpFailure) => reason)
  const late = http.get('/list', {}, { limit: 120_000 }).catch((reason: HttpFailure) => reason)
  await vi.advanceTimersByTimeAsync(60_000)
  // The ready promise stands last, so 'none' wins only while both requests are still open.
  const early = await Promise.race([failure, late, Promise.resolve('none')])
  await vi.advanceTimersByTimeAsync(1000)
  expect([early, await failure]).toMatchObject(['none', { status: 0, aborted: false }])
  // 61 seconds have passed; 60 more go beyond the 120 of the longer limit.
  await vi.advanceTimersByTimeAsync(60_000)
  expect(await late).toMatchObject({ aborted: false })
})

test('a request that its screen gives up tells so', async () => {
  const giveUp = new AbortController()
  const failure = http.get('/list', {}, { signal: giveUp.signal }).catch((reason: HttpFailure) => reason)
  giveUp.abort()
  expect(await failure).toMatchObject({ aborted: true })
  // The limit's timer must go too, or it would run on after the request.
  expect(vi.getTimerCount()).toBe(0)
})
