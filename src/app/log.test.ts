/*
 * Checks that secrets are gone before an entry reaches localStorage, and how the list in memory
 * and its stored copy behave when writing fails or an old text is restored.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { addLogToArray, localLog, restoreLog } from './log'

const KEY = 'PXA_ERROR_LOG_TEMP'
// Emptied in place, since log.ts holds the same array; the stored text stays until the next write.
beforeEach(() => void (localLog.length = 0))

// Records lose secret fields by name; secrets inside strings, even in JSON that broke off, are
// left to the text pattern.
test.each([
  [{ data: { newPassword: 'S3CRET', token: 'S3CRET', kept: 1 } }, 'kept'],
  [{ headers: { Authorization: 'S3CRET', 'Set-Cookie': 'S3CRET' }, url: '/kept' }, 'kept'],
  [{ data: '{"success":true,"token":"S3CRET","resu' }, 'success'],
  [{ url: '/kept?id=1&signature=S3CRET&a=2' }, 'a=2'],
  [{ data: '{"kept":1,"newPassword":"S3CRET, S3CRET}' }, 'kept'],
  ['kept\nCookie: a=b; JSESSIONID=S3CRET', 'kept'],
  ['/kept;jsessionid=S3CRET?a=2', 'a=2'],
  ['j_username=ZHANGWEI&j_password=S3CRET%20&j_postnid=1', 'j_postnid=1'],
])('no secret gets into the log: %j', (message, kept) => {
  addLogToArray(message)
  expect(localStorage.getItem(KEY)).not.toContain('S3CRET')
  expect(localStorage.getItem(KEY)).toContain(kept)
})

test('a log that no longer fits lives on in memory and leaves no old copy', () => {
  addLogToArray('first')
  const storage = localStorage
  const setItem = () => {
    throw new Error('QuotaExceededError')
  }
  vi.stubGlobal('localStorage', { setItem, removeItem: (key: string) => storage.removeItem(key) })
  addLogToArray('second')
  vi.unstubAllGlobals()
  expect(localStorage.getItem(KEY)).toBeNull()
  // A write stores the whole list, so 'second' reaches storage together with 'third'.
  addLogToArray('third')
  expect(JSON.parse(localStorage.getItem(KEY)!)).toHaveLength(3)
})

// A null entry becomes an empty log, and fields other than log are dropped.
test.each([
  ['[{"log":"one","more":1},null]', ['one', '']],
  ['[{"log', []],
  ['{}', []],
])('restores %s', (text, logs) => {
  localStorage.setItem(KEY, text)
  restoreLog()
  expect(localLog).toEqual(logs.map((log) => ({ log })))
})
