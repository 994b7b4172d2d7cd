/**
 * Whether a value counts as "nothing entered": absent, blank text, 0, false, an empty list.
 * A record without fields, the text "0" and NaN are something.
 * Templates ask this for every row they show, so it builds nothing along the way.
 */
export function isEmpty(value: unknown): boolean {
  if (value == null) return true
  switch (typeof value) {
    case 'string':
      return value.trim() === ''
    case 'number':
      return value === 0
    case 'boolean':
      return !value
    case 'object':
      return Array.isArray(value) ? isEmptyList(value) : (value as { length?: unknown }).length === 0
    default:
      return false
  }
}

export const isNotEmpty = (value: unknown): boolean => !isEmpty(value)

/** A list that holds only a missing value or another empty list counts as empty too. */
function isEmptyList(list: readonly unknown[]): boolean {
  if (list.length > 1) return false
  const only = list[0]
  return only == null || only === '' || (Array.isArray(only) && isEmptyList(only))
}

/** Whether every field of the record, or every element of the list, is empty. */
export const isEmptyObject = (value: object | null | undefined): boolean =>
  value == null || Object.values(value).every(isEmpty)

/** An independent copy of plain data. */
export function deepCopy<T>(value: T): T {
  const json: string | undefined = JSON.stringify(value)
  return json === undefined ? (undefined as T) : JSON.parse(json)
}

/** Turns the objects among the query parameters into JSON text, in the record itself. */
export function formatRequest<T extends object>(query: T): T {
  const fields = query as Record<string, unknown>
  for (const name of Object.keys(fields)) {
    if (typeof fields[name] === 'object') fields[name] = JSON.stringify(fields[name])
  }
  return query
}
