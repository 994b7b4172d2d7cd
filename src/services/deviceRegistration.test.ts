/*
 * Registers the phone twice, before and after the push service has given its number, and compares
 * the record posted to the server. The number travels through storage: `watchPush` puts it there
 * and `register` reads it.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { ROOT } from '@/app/config'
import { root } from '@/app/state'
import { getItem } from '@/platform/storage'
import type { User } from './auth'
import { register, watchPush } from './deviceRegistration'

const server = vi.hoisted(() => ({ post: vi.fn(async (_path: string, _body: object) => ({ success: true })) }))
vi.mock('./http', () => ({ http: server }))

beforeEach(() => {
  vi.clearAllMocks()
  // 'ipad' goes out as 'IOS', as does whatever is not 'android', and the differing `APP_ID2` shows
  // that `APP_ID` is the one sent.
  Object.assign(ROOT, { __ONLINE__: true, CLIENT_TYPE: 'ipad', VERSION: '2.1', MINI_VERSION: '5', APP_ID: 'app', APP_ID2: 'other' })
  root.user = { id: 'EMP-01', name: '张伟' } as User
  vi.stubGlobal('device', { uuid: 'DEVICE', model: 'SM-A125F' })
})

const record = {
  id: '', userId: 'EMP-01', userName: '张伟', version: 'SM-A125F', platform: 'IOS', appVersion: '2.1.5',
  token: null, uuid: 'DEVICE', imei: '', appId: 'app',
}

test('the number of the push service is told once it is there', async () => {
  await register()
  expect(server.post).toHaveBeenLastCalledWith('/mobile/mobileInfo/collectMobile', record)

  vi.useFakeTimers()
  const answers = ['', '', 'PUSH']
  vi.stubGlobal('phone', { pushId: async () => answers.shift() })
  // Not awaited: it ends only once the fake clock has moved on, so waiting here would hang the
  // test.
  void watchPush()
  await vi.advanceTimersByTimeAsync(2000)
  expect(getItem('registrationID')).toBe('')
  await vi.advanceTimersByTimeAsync(1000)
  vi.useRealTimers()
  await register()
  expect(server.post).toHaveBeenLastCalledWith('/mobile/mobileInfo/collectMobile', { ...record, token: 'PUSH' })
})
