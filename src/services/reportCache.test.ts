/*
 * Follows replies into the cache and out of it, counting the server calls to tell a kept reply
 * from a fetched one. The web client uses the platform's storage and the iphone a Map behind the
 * replaced database functions. Fake time moves the replies past their expiry.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ROOT } from '@/app/config'
import { root } from '@/app/state'
import type { User } from './auth'
import { get } from './reportCache'

const server = vi.hoisted(() => ({ get: vi.fn<(path: string, params: object) => Promise<unknown>>() }))
vi.mock('./http', () => ({ http: server }))
const table = vi.hoisted(() => new Map<string, string>())
vi.mock('@/platform/storedItems', () => ({
  dbGetItem: async (key: string) => table.get(key),
  dbSetItem: async (key: string, value: string) => void table.set(key, value),
  dbRemoveItem: async (key: string) => void table.delete(key),
}))

const MINUTE = 60_000
const reply = (result: unknown) => ({ success: true, result })

beforeEach(() => {
  vi.clearAllMocks()
  // The clock stands still during a read, so the Map answers before the limit of 500 ms.
  vi.useFakeTimers()
  table.clear()
  root.user = { postn_id: 'POS-1' } as User
  server.get.mockResolvedValue(reply(['first']))
})
afterEach(() => vi.useRealTimers())

test.each(['web', 'iphone'] as const)('on %s a reply serves for fifteen minutes, then once more while it is renewed', async (client) => {
  ROOT.CLIENT_TYPE = client
  await get('addressBook')
  server.get.mockResolvedValue(reply(['second']))
  vi.advanceTimersByTime(14 * MINUTE)
  expect(await get('addressBook')).toEqual(reply(['first']))
  expect(server.get).toHaveBeenCalledTimes(1)

  // Sixteen minutes have passed: the old reply is still given, and the renewal runs behind it.
  vi.advanceTimersByTime(2 * MINUTE)
  expect(await get('addressBook')).toEqual(reply(['first']))
  // Lets the renewal finish and be written before the next read.
  await vi.advanceTimersByTimeAsync(0)
  expect(await get('addressBook')).toEqual(reply(['second']))
  expect(server.get).toHaveBeenCalledTimes(2)
})

test('a reply answers its own question alone', async () => {
  ROOT.CLIENT_TYPE = 'web'
  await get('accntType', 'my')
  await get('accntType', 'all')
  expect(server.get).toHaveBeenLastCalledWith('/mobile/report/queryAccntTypeReport', { security: 'all' })
  await get('myTop5', 'my')
  await get('myTop10', 'my')
  // Two scopes and two names make four. The top lists share a path but are kept under their own
  // names.
  expect(server.get).toHaveBeenCalledTimes(4)
  root.user = { postn_id: 'POS-2' } as User
  await get('myTop10', 'my')
  expect(server.get).toHaveBeenCalledTimes(5)
})

// The second answer is a success without a result, which is not kept either.
test.each([{ success: false, message: '无权' }, reply(null)])('%o is passed on and not kept', async (answer) => {
  ROOT.CLIENT_TYPE = 'web'
  server.get.mockResolvedValue(answer)
  expect(await get('appInfo')).toEqual(answer)
  await get('appInfo')
  expect(server.get).toHaveBeenCalledTimes(2)
})
