import { beforeEach, expect, test, vi } from 'vitest'
import { ROOT } from '@/app/config'
import type { MessengerKit } from '@/platform/messenger'
import { setUpMessenger } from './messengerSetup'

const server = vi.hoisted(() => ({ get: vi.fn() }))
vi.mock('./http', () => ({ http: server }))
const showAlert = vi.hoisted(() => vi.fn())
vi.mock('@/app/alert', () => ({ showAlert }))
const kit = vi.hoisted(() => ({ config: vi.fn(), ready: vi.fn(), error: vi.fn(), hideOptionMenu: vi.fn() }) satisfies MessengerKit)
vi.mock('@/platform/messenger', () => ({ loadMessengerKit: async () => kit }))

const messenger = { appId: 'account', timestamp: 1700000000, nonceStr: 'abcdefghijklmnop', sdk: 'https://kit.example' }

beforeEach(() => {
  vi.clearAllMocks()
  ROOT.SETTINGS = { messenger }
  location.href = 'http://app.example/index.html?a=1#b#c'
})

test('the page is signed and the kit set up with the signature', async () => {
  server.get.mockResolvedValue({ success: true, signature: 'signed' })
  setUpMessenger(vi.fn())
  await vi.waitFor(() => expect(kit.config).toHaveBeenCalled())
  expect(server.get).toHaveBeenCalledWith('/mobile/user/getSignature', { wx_og_id: '', jsUrl: 'http://app.example/index.html?a=1' })
  expect(kit.config.mock.calls[0]![0]).toMatchObject({ debug: false, appId: 'account', timestamp: 1700000000, signature: 'signed' })
  kit.error.mock.calls[0]![0]()
  expect(showAlert).toHaveBeenCalledWith('微信签名失败.')
})

test('the back button works the menu and never leaves the page', () => {
  vi.useFakeTimers()
  const toggle = vi.fn()
  const pushed = vi.spyOn(history, 'pushState')
  ROOT.SETTINGS = {}
  setUpMessenger(toggle)
  dispatchEvent(new Event('popstate'))
  expect(toggle).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1000)
  dispatchEvent(new Event('popstate'))
  expect(toggle).toHaveBeenCalledOnce()
  expect(pushed).toHaveBeenCalledTimes(2)
  vi.useRealTimers()
})
