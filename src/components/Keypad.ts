import { shallowReactive, toRaw } from 'vue'
import { root } from '@/app/state'

declare module '@/app/state' {
  interface Shared {
    /** Height in pixels of the open keypad; 0 while it is closed. */
    keyBoardBoxHeight: number
  }
}
root.keyBoardBoxHeight = 0

const HEIGHT = 150
const DIGITS = 4

type Line = Record<string, unknown>

/** The count being typed. */
const target: { line?: Line; field: string; isFresh: boolean } = { field: '', isFresh: true }

/** The same by its line: of a thousand counts on a page only the one left and the one entered are drawn anew. */
const typed = shallowReactive(new Map<object, string>())

export const isTyped = (line: object, field: string): boolean => typed.get(toRaw(line)) === field

/** Opens the keypad for a count of an order line. */
export function selectInput(line: object, field: string): void {
  if (target.line) typed.delete(toRaw(target.line))
  Object.assign(target, { line, field, isFresh: true })
  typed.set(toRaw(line), field)
  root.keyBoardBoxHeight = HEIGHT
}

export function closeKeypad(): void {
  root.keyBoardBoxHeight = 0
  if (target.line) typed.delete(toRaw(target.line))
  target.line = undefined
}

export const KEYS = ['1', '2', '3', '4', '5', '6', '7', '8', '9', '0', 'Del', 'Ok'] as const

/** The line gets the new count, as text without leading zeros, with every key. */
export function press(key: (typeof KEYS)[number]): void {
  const { line, field } = target
  if (!line) return
  let text = String(line[field] ?? '')
  if (key === 'Del') text = text.slice(0, -1)
  else if (key !== 'Ok') {
    // The first digit replaces the old count.
    if (target.isFresh) text = ''
    target.isFresh = false
    if (text.length < DIGITS) text += key
  }
  line[field] = text && String(Number(text))
  if (key === 'Ok') closeKeypad()
}
