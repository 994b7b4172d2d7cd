type Row = Record<string, unknown>

/** The fields by which lists mark what the user has ticked. */
const TICKS = ['selectedFlag', 'checkStatus']

/**
 * For a list that is loaded anew: the function that it returns ticks by id, in the rows that have come, what is ticked now. True
 * while some of that may stand on a further page, which was there before.
 */
export function keepTicks(rows: readonly object[]): (fresh: readonly object[]) => boolean {
  const ticked = new Map((rows as Row[]).map((row) => [row.id, TICKS.filter((name) => row[name] === true)] as const).filter(([, names]) => names.length))
  return (fresh) => {
    for (const row of fresh as Row[]) {
      for (const name of ticked.get(row.id) ?? []) row[name] = true
      ticked.delete(row.id)
    }
    return ticked.size > 0 && fresh.length < rows.length
  }
}
