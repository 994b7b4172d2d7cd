/*
 * Checks the minutes left before a sign-out and the gates of an action, with the alert replaced by
 * a mock that records its text.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { kinds } from './kinds'
import type { OpenVisit, VisitStatus } from './records'
import { minutesLeft, passes, type Gate } from './rules'

/**
 * Must be hoisted: `vi.mock` is moved above the imports, and its factory needs this function by
 * then.
 */
const showAlert = vi.hoisted(() => vi.fn())
vi.mock('@/app/alert', () => ({ showAlert }))
beforeEach(() => showAlert.mockClear())

// Sign-in is at 10:00:00, so 600 seconds end at 10:10:00. At 10:08:59 there are 61 seconds left,
// which round up to 2 minutes.
test.each<[seconds: unknown, now: [number, number, number], minutes: number]>([
  [600, [10, 8, 59], 2],
  [600, [10, 9, 0], 1],
  ['600', [10, 9, 30], 1],
  [600, [10, 10, 0], 0],
  ['', [10, 0, 0], 0],
  [undefined, [10, 0, 0], 0],
  ['none', [10, 0, 0], 0],
])('after %s seconds at %s: %d minutes left', (seconds, now, minutes) => {
  expect(minutesLeft('2024-03-05 10:00', seconds, new Date(2024, 2, 5, ...now))).toBe(minutes)
})

// In the first case both gates are closed, and only the first one's text may appear. A finished
// visit passes on another day, a failed one doesn't.
test.each<[signed: boolean, today: boolean, status: VisitStatus, text?: string]>([
  [false, false, 'notVisit', 'sign'],
  [true, false, 'visitFail', 'day'],
  [true, false, 'visited'],
  [true, true, 'visitFail'],
])('signed %s, today %s, %s: %s', (signed, todayVisitFlag, status, text) => {
  const gates: Gate[] = [['signed', 'sign'], ['todayOrFinished', 'day']]
  const visit = { kind: kinds.store, todayVisitFlag, visitData: { status }, visitStepList: { id: '1', signInTime: signed ? '2024-03-05 10:00' : '' } } as OpenVisit
  expect(passes(visit, gates)).toBe(!text)
  // Without an alert there is no last call, so an absent text matches `undefined`.
  expect(showAlert.mock.lastCall?.[0]).toBe(text)
})
