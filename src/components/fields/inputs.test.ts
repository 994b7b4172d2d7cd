import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createApp, h, ref, type Component } from 'vue'
import { ROOT } from '@/app/config'
import { hideToast, popovers, toastText } from '@/platform/dialogs'
import AdaptedField from './AdaptedField.vue'
import Calculator from './Calculator.vue'
import { formatNumber, myScan, ngListen, ngScrollMore, num, numberToMonth, type Adapter } from './inputs'

beforeEach(() => {
  ROOT.CLIENT_TYPE = 'android'
  hideToast()
})
afterEach(() => void vi.unstubAllGlobals())

function mount(component: Component): HTMLElement {
  const element = document.createElement('div')
  createApp(component).mount(element)
  return element
}

test.each<[Adapter, stored: unknown, shown: string, typed: string, then: unknown]>([
  [formatNumber, '12.50', '12.5', '3.', 3],
  [formatNumber, '', '', '-', ''],
  [numberToMonth, '7.9', '7个月', '12个月', '12'],
  [numberToMonth, '3个月', '3个月', '', ''],
])('an adapted field %#', async (by, stored, shown, typed, then) => {
  const value = ref(stored)
  const input = mount(() => h(AdaptedField, { by, modelValue: value.value, 'onUpdate:modelValue': (now: unknown) => (value.value = now) })).querySelector('input')!
  expect(input.value).toBe(shown)
  input.value = typed
  input.dispatchEvent(new Event('input'))
  await Promise.resolve()
  expect([value.value, input.value]).toEqual([then, typed])
})

test('a typed text is cut back to the number at its start', () => {
  expect(['12a3', '1.5.2', 'x'].map(num)).toEqual(['12', '1.5', ''])
})

test('what was said is added to the text, also when the user ends the recording', async () => {
  const heard: ((text: string) => void)[] = []
  const stopListening = vi.fn()
  vi.stubGlobal('phone', { listen: () => new Promise((resolve) => heard.push(resolve)), stopListening })
  const text = { value: undefined }
  const listen = ngListen(text)
  const first = listen()
  expect(toastText.value).toBe('开始录音...')
  await listen()
  expect([stopListening.mock.calls.length, toastText.value]).toEqual([1, '录音结束...'])
  const second = listen()
  heard[0]!('你')
  await first
  // The first recording's text does not end the second.
  expect(toastText.value).toBe('开始录音...')
  heard[1]!('好')
  await second
  expect([text.value, toastText.value]).toEqual(['你好', '录音结束...'])
})

test.each([
  ['https://example.com/a', undefined],
  ['javascript://alert(1)', '扫面结果为：javascript://alert(1)'],
  ['690123', '扫面结果为：690123'],
])('scanned: %s', async (code, told) => {
  const open = vi.fn()
  vi.stubGlobal('open', open)
  vi.stubGlobal('phone', { scanCode: async () => code })
  await myScan()
  expect([open.mock.calls[0]?.[0], toastText.value || undefined]).toEqual([told ? undefined : code, told])
})

test('the end of a list is told once in three seconds', () => {
  vi.useFakeTimers()
  const run = vi.fn()
  const scroll = ngScrollMore(run)
  const at = (scrollTop: number) => scroll({ currentTarget: { scrollTop, clientHeight: 100, scrollHeight: 300 } } as unknown as Event)
  at(150)
  expect(run).not.toHaveBeenCalled()
  at(199.5)
  at(200)
  expect(run).toHaveBeenCalledOnce()
  vi.advanceTimersByTime(3000)
  at(200)
  expect(run).toHaveBeenCalledTimes(2)
  vi.useRealTimers()
})

test('the calculator writes its text when confirmed, and nothing when left', () => {
  const value = ref('8')
  const callback = vi.fn()
  const input = mount(() => h(Calculator, { modelValue: value.value, 'onUpdate:modelValue': (now: string) => (value.value = now), onCallback: callback })).querySelector('input')!
  const press = (...keys: string[]) => {
    input.dispatchEvent(new Event('focus'))
    expect(popovers).toHaveLength(1)
    const buttons = [...mount(popovers[0]!.content).querySelectorAll('button')]
    for (const key of keys) buttons.find((button) => (button.textContent || button.getAttribute('aria-label')) === key)!.click()
  }
  press('9', '关闭')
  expect([value.value, callback.mock.calls.length]).toEqual(['8', 1])
  press('7', '清空', '1', '.', '5', '6', '退格', '确定')
  expect([value.value, callback.mock.calls.length, popovers.length]).toEqual(['1.5', 2, 0])
})
