import { readNumber } from './numbers'

/** Removes an element in place: a number or numeric text names its position, anything else the element. */
export function remove<T>(list: T[], value: T | number | string): void {
  const position = readNumber(value)
  const index = Number.isNaN(position) ? list.indexOf(value as T) : position
  if (index in list) list.splice(index, 1)
}

/** Removes duplicates in place, keeping the first of each. Records are equal when their JSON texts are. */
export function arrUniq<T>(list: T[]): T[] {
  const seen = new Set<unknown>()
  let kept = 0
  for (const item of list) {
    const form = comparisonForm(item)
    if (seen.has(form)) continue
    seen.add(form)
    list[kept++] = item
  }
  list.length = kept
  return list
}

function comparisonForm(item: unknown): unknown {
  if (Array.isArray(item)) return arrUniq(item)
  if (typeof item === 'function') return String(item).replace(/[\r\n]/g, '')
  return typeof item === 'object' && item ? JSON.stringify(item) : item
}

const ascending = (a: number | string, b: number | string) => (a < b ? -1 : a > b ? 1 : 0)

export const Min2Max = <T extends number | string>(list: T[]): T[] => list.sort(ascending)

export const Max2Min = <T extends number | string>(list: T[]): T[] => list.sort((a, b) => ascending(b, a))

/** The largest element, but at least 0. */
export const GetMax = (list: readonly number[]): number => list.reduce((a, b) => Math.max(a, b), 0)

/** The smallest element, but at most 0. */
export const GetMin = (list: readonly number[]): number => list.reduce((a, b) => Math.min(a, b), 0)
