import { format, formatDate, isEmpty, readDate } from '@/app/helpers'

/** The kinds of date fields. All store text; they differ in what it holds. */
export type DateType = 'date' | 'datetime' | 'datetime2' | 'date2' | 'time'

interface Kind {
  /** The stored text. */
  pattern: string
  /** The browser's own input for it, and the text that one works with. */
  input: 'date' | 'datetime-local' | 'time'
  inputPattern: string
}

const KINDS: Record<DateType, Kind> = {
  date: { pattern: 'yyyy-MM-dd', input: 'date', inputPattern: 'yyyy-MM-dd' },
  datetime: { pattern: 'yyyy-MM-dd hh:mm', input: 'datetime-local', inputPattern: 'yyyy-MM-ddThh:mm' },
  datetime2: { pattern: 'yyyy-MM-dd hh:mm:ss', input: 'datetime-local', inputPattern: 'yyyy-MM-ddThh:mm:ss' },
  date2: { pattern: 'yyyyMMdd', input: 'date', inputPattern: 'yyyy-MM-dd' },
  time: { pattern: 'hh:mm', input: 'time', inputPattern: 'hh:mm' },
}

export const inputType = (type: DateType) => KINDS[type].input

const withHyphens = (text: string) => text.replace(/^(\d{4})(\d\d)(\d\d)$/, '$1-$2-$3')

export const writeDate = (type: DateType, date: Date): string => format(date, KINDS[type].pattern)

/** Where a picker opens: at the stored minute, or now when the field holds no whole date. */
export const startDate = (text: string): Date => formatDate(withHyphens(text))

/** A picker's bounds hold only for a field that has a value. `true` is the moment of the tap. */
export function bounds(text: string, min?: string | true, max?: string): { min?: Date; max?: Date } {
  if (isEmpty(text)) return {}
  return { min: min ? formatDate(String(min)) : undefined, max: max ? formatDate(max) : undefined }
}

/** The stored text as the browser's input takes it. */
export function toInput(type: DateType, text: string): string {
  if (type === 'time') return text.slice(0, 5)
  const date = readDate(withHyphens(text))
  return date ? format(date, KINDS[type].inputPattern) : ''
}

export function fromInput(type: DateType, value: string): string {
  if (type === 'time') return value.slice(0, 5)
  const date = readDate(value)
  return date ? writeDate(type, date) : ''
}
