/*
 * Tries the log upload against a mocked `post`, first singly, then in its ten-minute cycle. Each
 * test starts online with two entries in `localLog`; what is left there shows what the upload took
 * out or added.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ROOT } from '@/app/config'
import { addLogToArray, localLog } from '@/app/log'
import { readJson } from '@/platform/storage'
import { recyleUpdate, upload } from './errorLog'
import { HttpFailure } from './http'

const server = vi.hoisted(() => ({ post: vi.fn<(path: string, body: unknown) => Promise<unknown>>() }))
// The real module stays apart from `http`, because the tests build genuine `HttpFailure` objects.
vi.mock('./http', async (load) => ({ ...(await load<object>()), http: server }))

/**
 * Cuts off the 20 characters of time stamp in front of each text.
 */
const texts = () => localLog.map(({ log }) => log.slice('2025-01-01 00:00:00:'.length))

beforeEach(() => {
  vi.clearAllMocks()
  ROOT.__ONLINE__ = true
  localLog.length = 0
  for (const text of ['一', '二']) addLogToArray(text)
})
afterEach(() => vi.useRealTimers())

test('what is logged during the upload waits for the next one', async () => {
  const before = localLog.map(({ log }) => `${log}\n`).join('')
  // Logs a third entry while the request is under way: two were counted as sent, so the two at the
  // front go and this one stays.
  server.post.mockImplementation(async () => (addLogToArray('三'), { success: true }))
  await upload()
  expect(server.post).toHaveBeenCalledWith('/mobile/log/insert', { localLogInfo: before })
  expect(texts()).toEqual(['三'])
  expect(readJson('PXA_ERROR_LOG_TEMP', Array.isArray)).toEqual(localLog)
})

// The reply's token must not show up in the noted text.
test.each([
  ['a refusal', async () => ({ success: false, message: '满', token: 'secret' }), ['提交失败!', '{\n  "success": false,\n  "message": "满"\n}']],
  ['no answer', async () => Promise.reject(new HttpFailure({ method: 'POST', url: '' }, 502, '', 'Bad Gateway')), ['系统错误!', 'Bad Gateway']],
])('%s removes nothing and is noted', async (_name, answer, notes) => {
  server.post.mockImplementation(answer)
  await upload()
  expect(texts()).toEqual(['一', '二', ...notes])
})

test('it goes on every ten minutes, through failures and without a network', async () => {
  vi.useFakeTimers()
  server.post.mockRejectedValueOnce(new HttpFailure({ method: 'POST', url: '' })).mockResolvedValue({ success: true })
  recyleUpdate()
  await vi.advanceTimersByTimeAsync(599_000)
  expect(server.post).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1000)
  expect(server.post).toHaveBeenCalledTimes(1)
  // The offline turn posts nothing but still sets up the next, and that one also sends what the
  // first failure noted.
  ROOT.__ONLINE__ = false
  await vi.advanceTimersByTimeAsync(600_000)
  expect(server.post).toHaveBeenCalledTimes(1)
  ROOT.__ONLINE__ = true
  await vi.advanceTimersByTimeAsync(600_000)
  expect(server.post).toHaveBeenCalledTimes(2)
  expect(localLog).toEqual([])
})
