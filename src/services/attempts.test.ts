import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import { on } from '@/app/events'
import { createStack, type PageStack } from '@/app/stack'
import { runAction } from './action'
import { forgetAttempts } from './attempts'
import { HttpFailure, installSend, type HttpRequest } from './http'

vi.mock('@/app/alert', () => ({ showAlert: vi.fn() }))

let stack: PageStack
let answers: (boolean | undefined)[]
let tries: string[]
const save = (path: string, body = { id: '1' }) => runAction({ path, body })
const act = (about: string | object) => runAction({ path: '/act', about })
/** Which tries the server takes for the same attempt: a letter for each, and their number. */
const seen = () => {
  const keys = [...new Set(tries.map((text) => text.split('/')[0]))]
  return tries.map((text) => 'ABCDE'[keys.indexOf(text.split('/')[0]!)]! + text.split('/')[1]!).join(' ')
}

beforeEach(() => {
  forgetAttempts()
  ;[answers, tries] = [[], []]
  installSend(async (request: HttpRequest) => {
    tries.push(request.headers?.['x-attempt'] ?? 'none/')
    const success = answers.shift()
    if (success === undefined) throw new HttpFailure(request)
    return { status: 200, data: { success } }
  })
  stack = createStack()
  stack.pushPath('form')
})
afterEach(() => stack.resetToPage())

test.each<[string, (boolean | undefined)[], string]>([
  ['without an answer it stays the same attempt until it is accepted', [undefined, undefined, true, true], 'A1 A2 A3 B1'],
  ['a refusal leaves what may have been stored before it', [undefined, false, true, true], 'A1 A2 A3 B1'],
  ['a refusal by itself has stored nothing', [false, true], 'A1 B1'],
])('%s', async (_what, given, expected) => {
  answers = given
  for (let count = expected.split(' ').length; count; count--) await save('/save')
  expect(seen()).toBe(expected)
})

test('another record, another action, another page: another attempt', async () => {
  await save('/save')
  await save('/save', { id: '2' })
  await act('R1')
  await act('R2')
  stack.pushPath('form')
  await save('/save')
  expect(seen()).toBe('A1 B1 C1 D1 E1')
})

test('where no id is sent, the same day or the same row makes the same attempt; a row that was loaded anew makes another', async () => {
  const row = { isLiked: false }
  for (const about of ['06-01', '06-02', '06-01', row, reactive(row), { ...row }]) await act(about)
  // The row may be shown on the next page, too.
  stack.pushPath('item')
  await act(row)
  expect(seen()).toBe('A1 B1 A2 C1 C2 D1 C3')
})

test('a foreign server hears of no attempt', async () => {
  await save('https://crm.example/save')
  expect(tries).toEqual(['none/'])
})

test('the lists below hear of what got no answer, or was refused, when the page is left, unless it was accepted in the end', async () => {
  const lost = vi.fn()
  const off = on('outdated', lost)
  await save('/save')
  expect(lost).not.toHaveBeenCalled()
  stack.popPage()
  expect(lost).toHaveBeenCalledOnce()

  stack.pushPath('form')
  answers = [undefined, true]
  await save('/save')
  await save('/save')
  stack.popPage()
  expect(lost).toHaveBeenCalledOnce()

  stack.pushPath('form')
  answers = [false]
  await save('/save')
  stack.popPage()
  expect(lost).toHaveBeenCalledTimes(2)
  off()
})
