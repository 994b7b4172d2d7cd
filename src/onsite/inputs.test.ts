import { beforeEach, expect, test, vi } from 'vitest'
import { root } from '@/app/state'
import { enteredValues, inputsOf, scoreOf, settleDecimal, stepCount, stepDecimal, wasJustCleared, type Input, type SavedValue } from './inputs'

const showAlert = vi.hoisted(() => vi.fn())
vi.mock('@/app/alert', () => ({ showAlert }))
beforeEach(() => showAlert.mockClear())

const CODES = ['勾选', '判断', '打分', '数量', '小数', '文本', '大文本', '拍照', '签名'].map((name, i) => ({ type: 'QZ_VIS_CONTENT', val: `K${i}`, name }))
const codeOf = (name: string) => CODES.find((code) => code.name === name)!.val
const detail = (kind: string) => ({ id: `D-${kind}`, content: codeOf(kind), prompt: kind })
const build = (kinds: string[], saved: SavedValue[] = []) => {
  root.lov = { QZ_VIS_CONTENT: CODES }
  let ids = 0
  return inputsOf(kinds.map(detail), saved, () => `N${++ids}`)
}
const value = (kind: string, fields: object): SavedValue => ({ id: `S-${kind}`, stepType: codeOf(kind), visitStepDetailId: `D-${kind}`, ...fields })

test('untouched inputs: boxes and switches are an answer, the others none', () => {
  const inputs = build(['拍照', '签名', '大文本', '文本', '小数', '数量', '打分', '判断', '勾选'])
  expect(inputs.map(({ kind }) => kind)).toEqual(['勾选', '判断', '打分', '数量', '小数', '文本', '大文本', '拍照'])
  expect(enteredValues(inputs)).toEqual([
    { id: 'N1', visitStepDetailId: 'D-勾选', selected: 'N', stepType: 'K0', dataOperationType: 'new' },
    { id: 'N2', visitStepDetailId: 'D-判断', judge: 'N', stepType: 'K1', dataOperationType: 'new' },
  ])
  inputs.find(({ kind }) => kind === '数量')!.value = '0'
  expect(enteredValues(inputs)).toHaveLength(2)
})

test('saved values keep their ids and are sent again, also emptied; one of another kind is not shown', () => {
  const saved = [
    value('小数', { amount: '3.50' }), value('文本', { text: '店主' }), value('拍照', { photoFlag: 'Y' }),
    { ...value('数量', { amount: 4 }), stepType: codeOf('文本') },
  ]
  const inputs = build(['数量', '小数', '文本', '拍照'], saved)
  expect(inputs.map((input) => [input.id, input.value])).toEqual([['N1', 0], ['S-小数', 3.5], ['S-文本', '店主'], ['S-拍照', 'Y']])
  for (const input of inputs) input.value = ''
  expect(enteredValues(inputs)).toMatchObject([{ amount: 0, dataOperationType: 'old' }, { text: '' }, { photoFlag: '' }])
})

const input = (kind: '数量' | '小数', value: string | number): Input => ({ id: '', stepDetailId: '', prompt: '', dataOperationType: 'new', kind, value })

test.each<[typeof stepCount, '数量' | '小数', string | number, 1 | -1, string | number, wrong?: true]>([
  [stepCount, '数量', 1, -1, 0],
  [stepCount, '数量', 0, -1, 0],
  [stepCount, '数量', '7', 1, 8],
  [stepCount, '数量', '', 1, 1],
  [stepCount, '数量', 'x', 1, 'x', true],
  [stepDecimal, '小数', 0.5, -1, 0],
  [stepDecimal, '小数', 2.25, -1, 1.25],
  [stepDecimal, '小数', '1.234', 1, 2.23],
  [stepDecimal, '小数', '-3', 1, 0, true],
])('%o of %s %s by %d gives %s', (step, kind, from, by, to, wrong) => {
  const field = input(kind, from)
  step(field, by)
  expect([field.value, showAlert.mock.calls.length > 0]).toEqual([to, Boolean(wrong)])
})

test('a decimal that is left with nonsense becomes 0, which the user has to see first', () => {
  vi.useFakeTimers({ toFake: ['performance'] })
  const field = input('小数', '12,5')
  expect([settleDecimal(field), field.value, wasJustCleared(field)]).toEqual([false, 0, true])
  expect(showAlert).toHaveBeenCalledWith('数字输入错误')
  vi.advanceTimersByTime(1000)
  expect(wasJustCleared(field)).toBe(false)
  for (const value of ['x', '12.5']) settleDecimal(Object.assign(field, { value }))
  expect([field.value, wasJustCleared(field)]).toEqual([12.5, false])
  vi.useRealTimers()
})

test('a score names its choices behind commas', () => {
  expect(scoreOf('整洁度,1,2')).toEqual({ label: '整洁度', choices: ['1', '2'] })
  expect(scoreOf('整洁度').choices).toEqual([])
})
