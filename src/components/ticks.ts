type Row = Record<string, unknown>

/** The fields by which lists mark what the user has ticked. */
const TICKS = ['selectedFlag', 'checkStatus']

/** Takes note of what is ticked in a list. The answer ticks it again, as far as it is still there, in rows that were loaded anew. */
export function keepTicks(rows: readonly object[]): (fresh: readonly object[]) => void {
  const ticked = new Map((rows as Row[]).map((row) => [row.id, TICKS.filter((name) => row[name] === true)]))
  return (fresh) => {
    for (const row of fresh as Row[]) for (const name of ticked.get(row.id) ?? []) row[name] = true
  }
}
