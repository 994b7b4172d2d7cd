import { randomBytes } from 'node:crypto'
import { recordsIn } from './body.ts'
import type { Call } from './call.ts'
import { date } from './clock.ts'
import { refuse } from './envelope.ts'
import type { Kind } from './kinds.ts'
import { refuseForeign, type Choices } from './names.ts'
import { mayChange, type Rights } from './rights.ts'
import { claim } from './scope.ts'
import type { Row, Store } from './store.ts'
import { isFromBefore, refuseOutdated, trace } from './versions.ts'

export interface SaveOptions extends Choices {
  kind: Kind
  scope?: Rights
  /** The field that an approval settles, where phones may set it otherwise. */
  status?: string
  /** Refuses or completes the record before it is stored; `old` is missing for a new one. What it names beyond the user's reach is the server's own word. */
  check?: (row: Row, call: Call, old?: Row) => void
  after?: (row: Row, call: Call, old?: Row) => void
}

/** A head with lines, such as an order: saved, read and removed together. */
export interface DocumentOptions extends SaveOptions {
  lines: {
    kind: Kind
    /** Field of the sent head that holds its lines. */
    field: string
    /** Field of a line that holds the id of its head. */
    head: string
    /** Refuses or completes a line before it is stored. */
    check?: (line: Row, head: Row, call: Call) => void
  }
  /** What the head owes to its lines: its sums. It sees them all, those not sent this time too. */
  total?: (lines: Row[], head: Row, call: Call) => object
}

export const newId = () => randomBytes(8).toString('hex')

/** The next number of a document, counted by day: XS202405200001. */
export function nextNumber(prefix: string, kind: Kind, field: string, { store, clock }: Pick<Call, 'store' | 'clock'>): string {
  const start = prefix + date(clock.now()).replaceAll('-', '')
  const last = store.list(kind).reduce((highest, row) => {
    const number = String(row[field] ?? '')
    return number.startsWith(start) ? Math.max(highest, Number(number.slice(start.length)) || 0) : highest
  }, 0)
  return start + String(last + 1).padStart(4, '0')
}

/** Photos, notes and approvals tell what they are about by its id alone. So no record gets the id of one that somebody else has, of whatever kind. */
export function refuseTaken(id: unknown, { store, user }: Call): void {
  if (store.withId(id).some(([, row]) => row.createdBy !== user.id)) refuse('无权使用该编号')
}

/** What clients send beside a record's own fields. */
const TRANSIENT = ['dataOperationType', 'isNew', 'pageSize']

/** The record to be stored: what the server itself knows is never taken from the client. */
function stamped(sent: Row, old: Row | undefined, call: Call): Row {
  const { user, clock } = call
  if (!old && sent.id) refuseTaken(sent.id, call)
  const row: Row = {
    ...old,
    ...sent,
    id: sent.id ? String(sent.id) : newId(),
    created: old ? old.created : clock.text(),
    createdBy: old ? old.createdBy : user.id,
    lastUpdated: clock.text(),
    lastUpdatedBy: user.id,
  }
  for (const field of TRANSIENT) delete row[field]
  return row
}

/** Inserts a record or updates the one with its id. */
export function save(given: Row, options: SaveOptions, call: Call): Row {
  const { store, user } = call
  const { kind, status } = options
  const old = store.get(kind, given.id)
  if (old && !mayChange(old, options.scope, call)) refuse('无权修改该记录')
  refuseOutdated(kind, given, old, call)
  const sent = old && status && isFromBefore(kind, given, call) ? { ...given, [status]: old[status] } : given
  refuseForeign(kind, sent, old, call, options)
  const row = stamped({ ...(!old && claim(user, typeof options.scope === 'object' ? options.scope : {})), ...sent }, old, call)
  const holder = options.isHandedOn && store.get('postn', row.postnId)
  if (holder && !options.choosesOrg) row.orgId = holder.orgId
  options.check?.(row, call, old)
  if (!mayChange(holder ? { ...row, postnId: user.postn_id } : row, options.scope, call)) refuse('无权为他人保存该记录')
  store.put(kind, row)
  trace(kind, row, call)
  options.after?.(row, call, old)
  return row
}

/** The lines of a head, in the order in which they were entered. */
export const linesOf = (store: Store, { kind, head }: DocumentOptions['lines'], id: string): Row[] =>
  store.list(kind).filter((line) => line[head] === id)

/**
 * Saves a head with its lines, all or nothing, and answers it with all of them. Each sent line says by `dataOperationType`
 * what becomes of it: 'delete' (or 'del') removes it, anything else inserts or updates it. Lines that were not sent stay,
 * and what is sent again under the same ids is stored once.
 */
export function saveDocument(sent: Row, options: DocumentOptions, call: Call): Row {
  const { store } = call
  const { lines, total, after, ...headOptions } = options
  const { [lines.field]: sentLines, ...fields } = sent
  return store.transaction(() => {
    const old = store.get(options.kind, sent.id)
    const head = save(fields as Row, headOptions, call)
    for (const line of recordsIn(sentLines)) saveLine(line, head, lines, call)
    const stored = linesOf(store, lines, head.id)
    const complete = total ? store.put(options.kind, { ...head, ...total(stored, head, call) }) : head
    after?.(complete, call, old)
    return { ...complete, [lines.field]: stored }
  })
}

/** Saves a document as it was sent, whole: lines that it no longer has are gone. */
export function saveWhole(sent: Row, options: DocumentOptions, call: Call): Row {
  const { store } = call
  const { lines } = options
  const kept = new Set(recordsIn(sent[lines.field]).map(({ id }) => id))
  return store.transaction(() => {
    for (const { id } of linesOf(store, lines, sent.id)) if (!kept.has(id)) store.remove(lines.kind, id)
    return saveDocument(sent, options, call)
  })
}

function saveLine(sent: Row, head: Row, lines: DocumentOptions['lines'], call: Call): void {
  const { store } = call
  const old = store.get(lines.kind, sent.id)
  if (old && old[lines.head] !== head.id) refuse('明细行属于其他单据')
  if (sent.dataOperationType === 'delete' || sent.dataOperationType === 'del') {
    if (old) store.remove(lines.kind, old.id)
    return
  }
  if (old) refuseOutdated(lines.kind, sent, old, call)
  refuseForeign(lines.kind, sent, old, call)
  const line = stamped({ ...sent, [lines.head]: head.id }, old, call)
  lines.check?.(line, head, call)
  store.put(lines.kind, line)
  trace(lines.kind, line, call)
}
