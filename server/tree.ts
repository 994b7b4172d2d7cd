import type { Call } from './call.ts'
import { beside, refuse } from './envelope.ts'
import type { Kind } from './kinds.ts'
import { grouped, reaches } from './selection.ts'
import type { Ownership } from './scope.ts'
import type { Row } from './store.ts'

interface TreeOptions {
  kind: Kind
  scope: true | Ownership
  /** The field that names the record above. */
  above: string
  /** What is told of each. */
  shows: string[]
}

/** Firms have fewer levels. Records that name each other by mistake or on purpose could have any number. */
const LEVELS = 50

/** Everything above and below a record, as far as the user may see it. */
export function treeOf(id: string | undefined, { kind, scope, above, shows }: TreeOptions, call: Call) {
  const seen = new Map<string, Row>(call.store.list(kind).filter(reaches(scope, call)).map((row) => [row.id, row]))
  const below = grouped(seen.values(), above)
  let top = seen.get(String(id)) ?? refuse('记录不存在或无权查看')
  let height = 0
  // What lies above itself by some detour ends the way.
  const passed = new Set([top.id])
  for (let next = seen.get(String(top[above])); next && !passed.has(next.id) && height < LEVELS; next = seen.get(String(next[above]))) {
    passed.add(next.id)
    top = next
    height++
  }
  const shown = new Set<string>()
  const node = (row: Row, depth: number): object => {
    shown.add(row.id)
    const rows = depth < height + LEVELS ? (below.get(row.id) ?? []).filter((other) => !shown.has(other.id)) : []
    return { id: row.id, ...Object.fromEntries(shows.map((field) => [field, row[field]])), children: rows.map((other) => node(other, depth + 1)) }
  }
  return beside({ list: node(top, 0) })
}
