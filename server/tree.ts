import type { Call } from './call.ts'
import { beside, refuse } from './envelope.ts'
import type { Kind } from './kinds.ts'
import { reaches } from './selection.ts'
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

/** Everything above and below a record, as far as the user may see it. */
export function treeOf(id: string | undefined, { kind, scope, above, shows }: TreeOptions, call: Call) {
  const rows = call.store.list(kind) as Row[]
  const isSeen = reaches(scope, call)
  const find = (wanted: unknown) => rows.find((row) => row.id === wanted && isSeen(row))
  let top = find(id) ?? refuse('记录不存在或无权查看')
  // What lies above itself by some detour ends the way.
  const seen = new Set([top.id])
  for (let next = find(top[above]); next && !seen.has(next.id); next = find(next[above])) {
    seen.add(next.id)
    top = next
  }
  const shown = new Set<string>()
  const node = (row: Row): object => {
    shown.add(row.id)
    const below = rows.filter((other) => other[above] === row.id && !shown.has(other.id) && isSeen(other))
    return { id: row.id, ...Object.fromEntries(shows.map((field) => [field, row[field]])), children: below.map(node) }
  }
  return beside({ list: node(top) })
}
