import { showAlert } from '@/app/alert'
import { isEmpty, isNumber, isNumberPoint } from '@/app/helpers'
import type { PhotoOwner } from '@/photos/outbox'
import { getlov, getlovName } from '@/services/lov'

/** One thing to record at the outlet, as the server asks for it. */
export interface StepDetail {
  id: string
  /** A code of `QZ_VIS_CONTENT`, whose text names the kind. */
  content: string
  prompt: string
}

interface Kind {
  /** The field of the saved record that holds the value. */
  field: 'selected' | 'judge' | 'mark' | 'amount' | 'text' | 'photoFlag'
  start: string | number
}

/** The kinds of input by the text of their code, in the order in which a step shows them. */
const KINDS = {
  勾选: { field: 'selected', start: 'N' },
  判断: { field: 'judge', start: 'N' },
  打分: { field: 'mark', start: '' },
  数量: { field: 'amount', start: 0 },
  小数: { field: 'amount', start: 0 },
  文本: { field: 'text', start: '' },
  大文本: { field: 'text', start: '' },
  拍照: { field: 'photoFlag', start: '' },
} satisfies Record<string, Kind>

type InputKind = keyof typeof KINDS
const ORDER = Object.keys(KINDS) as InputKind[]

/** How the saved record of a value names its detail and its kind. */
export interface ValueNames {
  detail: string
  type: string
  /** The field that holds the value of whatever kind. Without it each kind has its own. */
  value?: string
}
const OF_VISIT: ValueNames = { detail: 'visitStepDetailId', type: 'stepType' }

/** A value that was saved before. */
export type SavedValue = { id: string } & Record<string, unknown>

export interface Input {
  /** Id of the saved value. Photos hang on it, so a value keeps its id for good. */
  id: string
  stepDetailId: string
  kind: InputKind
  prompt: string
  value: string | number
  dataOperationType: 'new' | 'old'
  /** A new one that was on the screen before: photos may hang on it already. */
  wasShown?: true
  /** When what was typed was no number and became 0. */
  clearedAt?: number
  /** Stores a new one with its first photo, which belongs to the step from the moment it is taken. */
  owner?: PhotoOwner
}

const CONTENT = 'QZ_VIS_CONTENT'
const kindOf = (code: string) => getlov(code, CONTENT)

/** The inputs of a step with what was saved in them. Details of unknown kinds have none. */
export function inputsOf(details: StepDetail[], saved: SavedValue[], newId: () => string, names = OF_VISIT): Input[] {
  return ORDER.flatMap((kind) =>
    details.filter(({ content }) => kindOf(content) === kind).map(({ id: stepDetailId, prompt }): Input => {
      const { field, start } = KINDS[kind]
      const old = saved.filter((value) => value[names.detail] === stepDetailId && kindOf(String(value[names.type])) === kind).at(-1)
      const common = { stepDetailId, kind, prompt }
      if (!old) return { ...common, id: newId(), value: start, dataOperationType: 'new' }
      const value = (old[names.value ?? field] ?? '') as string | number
      return { ...common, id: old.id, value: kind === '小数' ? Number(value) : value, dataOperationType: 'old' }
    }),
  )
}

/** Nothing was entered here, and nothing was before. */
const isLeftOut = ({ value, kind, dataOperationType }: Input): boolean =>
  dataOperationType === 'new' && (isEmpty(value) || (KINDS[kind].field === 'amount' && Number(value) === 0))

/** What there is to save of the inputs, in the fields of the saved record. */
export const enteredValues = (inputs: Input[], names = OF_VISIT) =>
  inputs.filter((input) => !isLeftOut(input)).map(({ id, stepDetailId, kind, value, dataOperationType }) => ({
    id,
    [names.detail]: stepDetailId,
    [names.value ?? KINDS[kind].field]: kind === '小数' ? Number(value) : value,
    [names.type]: getlovName(kind, CONTENT),
    dataOperationType,
  }))

const WRONG = '数字输入错误'

/** Minus and plus of a count, which never falls below 0. */
export function stepCount(input: Input, by: 1 | -1): void {
  const value = isEmpty(input.value) ? 0 : input.value
  if (!isNumber(Math.trunc(Number(value)))) return showAlert(WRONG)
  input.value = Math.max(0, Math.trunc(Number(value)) + by)
}

const round = (value: number) => Math.round(value * 100) / 100

/** Two decimals at most. What is no such number becomes 0, and the user is told; false then. */
export function settleDecimal(input: Input): boolean {
  const value = Number(input.value)
  const isValid = isNumberPoint(value)
  if (!isValid) showAlert(WRONG)
  input.value = isValid ? round(value) : 0
  input.clearedAt = isValid ? undefined : performance.now()
  return isValid
}

/** A warning has to stand that long to be seen. */
const SEEN = 1000

/** The tap on 提交 may be the one that has left a field: then nobody has seen that a 0 stands there now. */
export const wasJustCleared = ({ clearedAt = -SEEN }: Input): boolean => performance.now() - clearedAt < SEEN

export function stepDecimal(input: Input, by: 1 | -1): void {
  if (settleDecimal(input)) input.value = Math.max(0, round(Number(input.value) + by))
}

/** A score's label and the choices behind it. */
export function scoreOf(prompt: string): { label: string; choices: string[] } {
  const [label = '', ...choices] = prompt.split(',')
  return { label, choices }
}
