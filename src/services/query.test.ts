/*
 * Two questions share a path, hence a name, and get their replies in reverse order through
 * promises that the test resolves by hand. The earlier one must end with undefined.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { runQuery } from './query'
import { waitMask } from './waitMask'

const { showAlert, get } = vi.hoisted(() => ({ showAlert: vi.fn(), get: vi.fn() }))
vi.mock('@/app/alert', () => ({ showAlert }))
vi.mock('./http', () => ({ http: { get } }))

beforeEach(() => void vi.resetAllMocks())

test('of two questions the later one is answered, whichever reply comes first', async () => {
  const answers: ((reply: object) => void)[] = []
  get.mockImplementation(() => new Promise((resolve) => answers.push(resolve)))
  const ask = (id: string) => runQuery({ path: '/record', params: { id }, refused: '查询失败:' })
  const [first, second] = [ask('1'), ask('2')]
  answers[1]!({ success: true, result: 2 })
  answers[0]!({ success: false, message: '无权' })
  expect(await Promise.all([first, second])).toEqual([undefined, { success: true, result: 2 }])
  expect(get.mock.calls.map(([, params]) => params)).toEqual([{ id: '1' }, { id: '2' }])
  // The refusal belongs to the superseded question, so the user hears nothing of it.
  expect(showAlert).not.toHaveBeenCalled()
  // The later question alone hides the mask.
  expect(waitMask.visible).toBe(false)
})
