import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ROOT } from '@/app/config'
import { hideToast, toastText } from '@/platform/dialogs'
import { myScan, ngListen } from './inputs'

beforeEach(() => {
  ROOT.CLIENT_TYPE = 'android'
  hideToast()
})
afterEach(() => void vi.unstubAllGlobals())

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
