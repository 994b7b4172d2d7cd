export const isNumber = (text: unknown): boolean => /^\d+$/.test(String(text))

export const isNumberPoint = (text: unknown): boolean => /^\d+(\.\d+)?$/.test(String(text))

/** True when the text is NOT a mobile number: callers show their refusal on true. */
export const isPhoneNumber = (text: unknown): boolean => !/^0?1[3458]\d{9}$/.test(String(text))

export const isTelephoneNumber = (text: unknown): boolean => /^0\d+-\d+$/.test(String(text))

export const trim = (text: string): string => text.trim()

/** A text for the user: what is not known leaves its place empty, where a plain template would print "undefined". */
export const words = (texts: TemplateStringsArray, ...values: (string | number | null | undefined)[]): string =>
  String.raw({ raw: texts }, ...values.map((value) => value ?? ''))

/** Replaces every match. A search text is read as a pattern; a regular expression keeps its own flags. */
export function replaceAll(text: string, search: string | RegExp, replacement: string, ignoreCase = false): string {
  const pattern = typeof search === 'string' ? new RegExp(search, ignoreCase ? 'gi' : 'g') : search
  // As a function, so that a "$" in the replacement stays a "$".
  return text.replace(pattern, () => replacement)
}

/** The whole number at the start of the text, or else the text itself. */
export function ToInt(text: string): number | string {
  const number = parseInt(text, 10)
  return Number.isNaN(number) ? text : number
}

export const ResetBlank = (text: string): string => text.replace(/\s+/g, ' ')

export const GetNum = (text: string): string => text.replace(/\D/g, '')

export const GetCN = (text: string): string => text.replace(/[^\u4E00-\u9FA5\uF900-\uFA2D]/g, '')

/** Length in half-width columns: Chinese characters count as two. */
export const GetLen = (text: string): number => text.length + (text.match(/[\u0100-\uFFFF]/g)?.length ?? 0)

export const GetFileName = (text: string): string =>
  text.includes('/') ? text.slice(text.lastIndexOf('/') + 1).replace(/\?.*$/s, '') : text

export const GetExtensionName = (text: string): string =>
  (text.includes('/') && GetFileName(text).match(/\.[^.]+$/)?.[0]) || text

export const startWith = (text: string, pattern: string): boolean => new RegExp(`^(?:${pattern})`).test(text)

export const endWith = (text: string, pattern: string): boolean => new RegExp(`(?:${pattern})$`).test(text)

export const clearZero = (text: string): string => text.replace(/\b0+/g, '')

/** Puts the values in the places {0}, {1} … of the pattern. */
export const FormatText = (pattern = '', ...values: unknown[]): string =>
  pattern.replace(/\{(\d+)\}/g, (place, index) => (index in values ? String(values[index]) : place))

/** What is known of a failure: shells and plugins also reject with plain texts. */
export const reasonOf = (error: unknown): string => (error instanceof Error ? error.message : String(error))
