import { showAlert } from '@/app/alert'
import { digits, isEmpty } from '@/app/helpers'

/** A typed count: a text as it was typed, or a number once a button has changed it. */
export type Count = number | string | undefined

/** How a count is typed and stepped. */
export interface CountRule {
  clean(text: string): string
  /** The next count; the same where there is none. */
  step(value: Count, by: 1 | -1): Count
}

/** Keeps the number in a typed text, with at most so many decimals. */
function decimal(text: string, places: number): string {
  const [whole = '', ...rest] = text.split('.')
  if (rest.length === 0) return whole.replace(/^(-?)0+(?=\d)/, '$1')
  const decimals = rest.join('')
  // Before the point stands something, or nothing is cut while it is being typed.
  return `${whole}.${/\d/.test(whole) ? decimals.slice(0, places) : decimals}`
}

/** A length, an area, an amount: up to two decimals. */
export const amount = (text: string): string => decimal(text.replace(/[^\d.]/g, ''), 2)

/** What an amount looks like once its field is left: 5 is 5.00, and .5 is 0.5. */
export function completed(text: Count): Count {
  if (isEmpty(text)) return text
  const [whole = '', decimals = ''] = String(text).split('.')
  return whole === '' ? `0.${decimals || '00'}` : `${whole}.${decimals.padEnd(2, '0')}`
}

/** Whole pieces, never below 0; an emptied field counts as 0. */
export const WHOLE: CountRule = {
  clean: digits,
  step(value, by) {
    const count = Math.trunc(Number(value ?? 0))
    if (!Number.isNaN(count)) return Math.max(0, count + by)
    showAlert('数字输入错误')
    return value
  },
}

/** Stock as the books have it: up to three decimals, and below 0 where more has left than had come. */
export const SIGNED: CountRule = {
  clean: (text) => decimal(text.replace(/[^\d.-]/g, '').replace(/(?!^)-/g, ''), 3),
  step: (value, by) => thousandths((Number(value) || 0) + by),
}

/** Decimals that a sum of such counts really has. */
export const thousandths = (value: number): number => Math.round(value * 1000) / 1000

export const isWhole = (value: unknown): boolean => /^\d+$/.test(String(value ?? ''))

/** Reads as a number, also one below 0. */
export const isCount = (value: unknown): boolean => !isEmpty(String(value ?? '')) && Number.isFinite(Number(value))

const hundredths = (value: Count) => Math.round(Number(value || 0) * 100)

/** How much of the total something takes: 1 of 3 is 33.33%, cut and not rounded. Nothing without a total. */
export function share(own: Count, total: Count): string {
  const [part, all] = [hundredths(own), hundredths(total)]
  return all > 0 && part >= 0 ? `${Math.trunc((part * 10000) / all) / 100}%` : ''
}
