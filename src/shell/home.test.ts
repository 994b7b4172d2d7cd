/*
 * Tests the home screen's banner and balance, the create menu and the navigation menus against the
 * real controller, menu and events; just the http object and the alert are mocked. Fake timers
 * drive the banner's turns and the delay before a new page is told where it was opened from. Note
 * that `root` and `menu` are module state and outlive a single test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createApp, effectScope, h, reactive } from 'vue'
import { on } from '@/app/events'
import { root } from '@/app/state'
import { contentReady, menu } from '@/navigation/container'
import HomeButton from '@/navigation/HomeButton.vue'
import { runAction } from '@/services/action'
import { mainController, type Home } from './home.controller'
import { clickItem } from './quickCreate'
import SideMenu from './SideMenu.vue'

/**
 * `vi.mock` is hoisted above the imports, so the mocks that its factories use have to be made in
 * `vi.hoisted`.
 */
const { post, showAlert } = vi.hoisted(() => ({ post: vi.fn(), showAlert: vi.fn() }))
vi.mock('@/services/http', async (load) => ({ ...(await load<object>()), http: { post } }))
vi.mock('@/app/alert', () => ({ showAlert }))

beforeEach(() => {
  vi.resetAllMocks()
  vi.useFakeTimers()
  root.user = { acctId: 'DL-01' } as typeof root.user
})
afterEach(() => vi.useRealTimers())

function openHome(pictures = 0) {
  root.indexImageList = Array.from({ length: pictures }, (_, i) => ({ url: `${i}.jpg` }))
  const home = reactive({} as Home)
  const scope = effectScope()
  // The scope takes the place of a component: stopping it runs the cleanup that the controller has
  // registered.
  scope.run(() => mainController(home))
  return { home, scope }
}

test.each([
  [3, '12101'],
  [2, '10101'],
  [1, '00000'],
  [0, '00000'],
])('a banner of %d pictures sweeps to and fro', (pictures, expected) => {
  const { home, scope } = openHome(pictures)
  // With 3 pictures, five turns of 3 seconds read 1, 2, 1, 0, 1: the banner turns back at either
  // end. With one picture or none it stays at 0.
  const shown = Array.from({ length: 5 }, () => (vi.advanceTimersByTime(3000), home.currentItem)).join('')
  scope.stop()
  expect(shown).toBe(expected)
  expect(vi.getTimerCount()).toBe(0)
})

test.each([
  [{ success: true, accoutBalance: 200000, calcBalance: '143679.5' }, '信控余额：￥200000.00\n可用余额：￥143679.50'],
  [{ success: true, accoutBalance: '无需信控校验', calcBalance: '' }, '信控余额：无需信控校验'],
  [{ success: false, message: '无权查看' }, '操作失败：无权查看'],
  [undefined, '操作异常'],
])('the balance %j', async (reply, text) => {
  // A row without a reply is a request that fails altogether, unlike `success: false`, which is an
  // answer.
  if (reply) post.mockResolvedValue(reply)
  else post.mockRejectedValue(new Error('no answer'))
  const { home, scope } = openHome()
  await home.queryBalance()
  scope.stop()
  expect(post).toHaveBeenCalledExactlyOnceWith('/dms/pick/queryUserBalance', { id: 'DL-01' }, expect.anything())
  expect(showAlert.mock.calls).toEqual([[text]])
})

test('a new record\'s page learns where it was opened from once it listens, however slowly it came', async () => {
  const told = vi.fn()
  const off = on('rightplusmenuNewClue', told)
  await clickItem('crmNewClue')
  expect(menu.path).toBe('html/clue/clue.item.html')
  vi.advanceTimersByTime(3000)
  expect(told).not.toHaveBeenCalled()
  contentReady()
  vi.advanceTimersByTime(100)
  expect(told).toHaveBeenCalledOnce()

  await clickItem('crmNewClue')
  contentReady()
  // 99 ms and then 1 more pin the delay at 100 ms, counted from `contentReady`.
  vi.advanceTimersByTime(99)
  expect(told).toHaveBeenCalledOnce()
  vi.advanceTimersByTime(1)
  expect(told).toHaveBeenCalledTimes(2)
  off()

  await clickItem('bankNewOpty')
  expect(showAlert.mock.calls).toEqual([['功能尚未开放，敬请期待！']])
  expect(menu.path).toBe('html/clue/clue.item.html')
})

test('no menu leaves a page that is being saved', async () => {
  Object.assign(root, { user: { name: '张伟' }, WORKSPACE_MENU_ITEMS: [] })
  menu.setMainPage('html/clue/clue.item.html')
  const place = document.createElement('div')
  const app = createApp(() => [h(HomeButton), h(SideMenu)])
  app.mount(place)
  const tapAll = () => place.querySelectorAll('button').forEach((button) => button.textContent !== '退出登陆' && button.click())
  let refuse = (_reply: object) => {}
  // The save stays pending until `refuse` is called. The executor runs at once, so `refuse` is the
  // real resolver before any button is tapped.
  post.mockReturnValue(new Promise((resolve) => (refuse = resolve)))
  const saved = runAction({ path: '/save', about: 'form' })
  tapAll()
  expect(menu.path).toBe('html/clue/clue.item.html')
  refuse({ success: false })
  await saved
  // The same taps now get through: a refused save lets go of the page too.
  tapAll()
  expect(menu.path).not.toBe('html/clue/clue.item.html')
  app.unmount()
})
