const WEEK = 7

/** Six weeks that hold the month, each from Sunday on, or from Monday with `firstDay` 1. */
export function monthCells(month: Date, firstDay: 0 | 1 = 0): Date[] {
  const first = new Date(month.getFullYear(), month.getMonth(), 1)
  const before = (first.getDay() - firstDay + WEEK) % WEEK
  return Array.from({ length: 6 * WEEK }, (_, i) => new Date(first.getFullYear(), first.getMonth(), 1 + i - before))
}
