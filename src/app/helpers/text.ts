export const isNumber = (text: unknown): boolean => /^\d+$/.test(String(text))

export const isNumberPoint = (text: unknown): boolean => /^\d+(\.\d+)?$/.test(String(text))

/** True when the text is NOT a mobile number: callers show their refusal on true. */
export const isPhoneNumber = (text: unknown): boolean => !/^0?1[3458]\d{9}$/.test(String(text))

export const isTelephoneNumber = (text: unknown): boolean => /^0\d+-\d+$/.test(String(text))

/** A text for the user: what is not known leaves its place empty, where a plain template would print "undefined". */
export const words = (texts: TemplateStringsArray, ...values: (string | number | null | undefined)[]): string =>
  String.raw({ raw: texts }, ...values.map((value) => value ?? ''))

/** Replaces every match. A search text is read as a pattern; a regular expression keeps its own flags. */
export function replaceAll(text: string, search: string | RegExp, replacement: string, ignoreCase = false): string {
  const pattern = typeof search === 'string' ? new RegExp(search, ignoreCase ? 'gi' : 'g') : search
  // As a function, so that a "$" in the replacement stays a "$".
  return text.replace(pattern, () => replacement)
}

export const GetNum = (text: string): string => text.replace(/\D/g, '')

/** What is known of a failure: shells and plugins also reject with plain texts. */
export const reasonOf = (error: unknown): string => (error instanceof Error ? error.message : String(error))
