import { createHash } from 'node:crypto'
import type { Call } from './call.ts'
import { envelope, refuse, refuseChanged } from './envelope.ts'
import type { Change, Row } from './store.ts'

/**
 * An action whose answer gets lost comes again, perhaps with corrected content. The phone marks all tries of one attempt
 * with the same key and counts them.
 */
export interface Attempt extends Row {
  userId: string
  tries: number
  /** A digest of what was sent. */
  sent: string
  answer: unknown
  changes: Change[]
}

/** What is kept of each user's: a phone tries again within minutes. */
const KEPT = 50

const SUPERSEDED = '该操作已被之后的提交取代'
const WORKED_ON = '上次提交已保存并已有后续处理，本次修改未保存，请返回列表查看'

/** What a request is about, where it says so. */
const aboutOf = (sent: Partial<Row> | undefined) => sent?.flowId ?? sent?.id ?? sent?.tempId

/** The tries of an attempt are about the same record: what was done to another one stays done. */
const idOf = ({ user, request, body }: Call, key: string) => [user.id, request.url.split('?')[0], aboutOf(body), key].join(' ')

/** Done on top of what has been done already, a request is still done once if it names its records. */
const namesAll = ({ request, params, body }: Call) =>
  (request.method === 'GET' ? [params] : [body].flat()).every((sent) => aboutOf(sent) !== undefined)

/**
 * Runs the rule of an action, once for each attempt: what comes again is answered as before, and other content takes the
 * place of what was done first. Where the user himself has gone on with that, it is done on top. Where somebody else has,
 * the user is told instead.
 */
export function attempt(call: Call, rule: (call: Call) => unknown): unknown {
  const { store, user, request, params, body } = call
  const [key, count] = String(request.headers['x-attempt'] ?? '').split('/')
  if (!key) return envelope(store.record(user.id, () => rule(call))[0])
  const id = idOf(call, key)
  const tries = Number(count) || 0
  const sent = createHash('sha256').update(JSON.stringify([request.url, params, body])).digest('base64')
  const before = store.get('attempt', id)
  if (before?.sent === sent && before.changes.length) {
    store.put('attempt', { ...before, tries: Math.max(tries, before.tries) })
    return before.answer
  }
  // It was on its way for longer than the one after it.
  if (before && tries < before.tries) refuse(SUPERSEDED)
  return store.transaction(() => {
    if (before && !store.takeBack(before.changes) && !(namesAll(call) && store.isLeftTo(user.id, before.changes))) refuseChanged(WORKED_ON)
    const [value, changes] = store.record(user.id, () => rule(call))
    const answer = envelope(value)
    // What has changed nothing can be done again, and its answer may be a long list.
    store.put('attempt', { id, userId: user.id, tries, sent, changes, answer: changes.length ? answer : undefined })
    const others = store.list('attempt').filter((other) => other.userId === user.id && other.id !== id)
    if (others.length >= KEPT) store.remove('attempt', others[0]!.id)
    return answer
  })
}
