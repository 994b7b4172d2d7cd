import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createStack } from '@/app/stack'
import { closeApp } from '@/platform/backButton'
import { ask, createPopover, dialogs, toastText } from '@/platform/dialogs'
import { runAction } from '@/services/action'
import { http } from '@/services/http'
import { hideWaitModal, waitMask } from '@/services/waitMask'
import { goBack } from './back'
import { menu } from './container'
import { openContent } from './menus'

vi.mock('@/platform/backButton', () => ({ closeApp: vi.fn(), onBackButton: vi.fn() }))
beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

test('the back button takes away what lies on top, then the page, then the module', () => {
  openContent('html/dot/dot.html')
  const stack = createStack()
  stack.pushPath('html/dot/dot.item.html')
  const popover = createPopover({})
  popover.show()
  void ask({ buttons: ['确定'] })
  const state = () => [dialogs.length, popover.visible, stack.pages.length, menu.path]
  const states = Array.from({ length: 4 }, () => (goBack(), state()))
  expect(states).toEqual([
    [0, true, 1, 'html/dot/dot.html'],
    [0, false, 1, 'html/dot/dot.html'],
    [0, false, 0, 'html/dot/dot.html'],
    [0, false, 0, 'html/main/main.html'],
  ])
})

test('a form that no list lies below goes back as it wants', () => {
  openContent('html/clue/clue.item.html')
  const back = vi.fn()
  menu.page.back = back
  goBack()
  expect([back.mock.calls.length, menu.path]).toEqual([1, 'html/clue/clue.item.html'])
  openContent('html/clue/clue.html')
  goBack()
  expect([back.mock.calls.length, menu.path]).toEqual([1, 'html/main/main.html'])
})

test('a question that wants an answer stays', () => {
  void ask({ buttons: ['放弃', '继续'], cancelable: false })
  goBack()
  expect(dialogs).toHaveLength(1)
  dialogs[0]!.close(0)
})

test.each(['POST', 'GET'] as const)('a page stays while it is being saved by %s', async (method) => {
  const stack = createStack()
  stack.pushPath('html/dot/dot.item.html')
  const post = vi.spyOn(http, method === 'GET' ? 'get' : 'post').mockImplementation(() =>
    new Promise((resolve) => setTimeout(() => resolve({ success: true, result: null }), 900)))
  const saved = runAction({ method, path: '/save', about: 'form', refused: '', failed: '' })
  goBack()
  await vi.advanceTimersByTimeAsync(500)
  // As any other request does that ends meanwhile.
  hideWaitModal()
  goBack()
  expect([stack.pages.length, waitMask.visible]).toEqual([1, true])
  await vi.advanceTimersByTimeAsync(400)
  await saved
  expect(waitMask.visible).toBe(false)
  goBack()
  expect(stack.pages).toHaveLength(0)
  post.mockRestore()
})

test('on the home screen a second press within two seconds closes the app', () => {
  goBack()
  expect(toastText.value).toBe('请再点击一次退出!')
  vi.advanceTimersByTime(2000)
  goBack()
  expect(closeApp).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1999)
  goBack()
  expect(closeApp).toHaveBeenCalledOnce()
})
