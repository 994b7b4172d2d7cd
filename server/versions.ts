import type { Call } from './call.ts'
import { refuseChanged } from './envelope.ts'
import type { Kind } from './kinds.ts'
import type { Row } from './store.ts'

// Phones save the copy of a record that they show, which may be hours old. They send back when that was changed last, so
// that nothing is written over what has been done since.

/** When each user has changed a record last, and when its status was settled. */
export interface Trace extends Row {
  by: Record<string, string>
  decided?: string
}

const traceOf = (kind: Kind, id: unknown, { store }: Call) => store.get('trace', `${kind} ${String(id)}`)

/** Notes that the user has changed a record, or settled its status. A moment later than the record itself says would make each copy of it an old one. */
export function trace(kind: Kind, { id, lastUpdated }: Row, call: Call, isDecided = false): void {
  const { store, user } = call
  const at = String(lastUpdated)
  const before = traceOf(kind, id, call)
  store.put('trace', { id: `${kind} ${id}`, ...before, by: { ...before?.by, [user.id]: at }, ...(isDecided && { decided: at }) })
}

/** A change that doesn't come from a form. */
export function change(kind: Kind, id: string, changes: object, call: Call, isDecided = false): Row | undefined {
  const { store, user, clock } = call
  const row = store.update(kind, id, { ...changes, lastUpdated: clock.text(), lastUpdatedBy: user.id })
  if (row) trace(kind, row, call, isDecided)
  return row
}

/** Whether somebody else has changed the record since the copy was made. The user himself may have it open in two places. */
export const isOutdated = (kind: Kind, { id, lastUpdated }: Row, call: Call): boolean =>
  Boolean(lastUpdated) && Object.entries(traceOf(kind, id, call)?.by ?? {}).some(([user, at]) => user !== call.user.id && at > String(lastUpdated))

export function refuseOutdated(kind: Kind, copy: Row, old: Row | undefined, call: Call): void {
  // A new record made of another one has no past of its own.
  if (copy.lastUpdated && !old && traceOf(kind, copy.id, call)) refuseChanged('该记录已被删除，本次修改未保存，请返回列表')
  if (isOutdated(kind, copy, call)) refuseChanged('该记录已被他人修改，本次修改未保存，请返回列表重新打开后再修改')
}

/** Whether the copy was made before the record was submitted or decided on: then it says nothing about the status. */
export const isFromBefore = (kind: Kind, { id, lastUpdated }: Row, call: Call): boolean =>
  Boolean(lastUpdated) && (traceOf(kind, id, call)?.decided ?? '') > String(lastUpdated)
