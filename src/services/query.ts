import { told, type Answers } from './action'
import { http, type Envelope } from './http'
import { hideWaitModal, showWaitModal } from './waitMask'

/** A question to the server that is no list. */
export interface ServerQuery extends Answers {
  path: string
  params?: object
  /** Some questions travel by POST. */
  body?: object
  /** Text of the wait mask; false for a question that is asked behind the screen. */
  mask?: string | false
  /** Of the questions with the same name the latest one counts; the path by default. */
  name?: string
}

const latest = new Map<string, object>()

/**
 * Asks, and answers the server's reply; nothing where there is none, and the user has been told so. It is
 * never dropped: asked again, for another record or with another filter, the earlier question is the one
 * that gets no answer, and says nothing.
 */
export async function runQuery<T = unknown, R extends Envelope = Envelope<T>>(query: ServerQuery): Promise<R | undefined> {
  const { path, params, body, mask, name = path } = query
  const mine = {}
  const isLatest = () => latest.get(name) === mine
  latest.set(name, mine)
  if (mask !== false) showWaitModal(mask)
  return told(
    () => (body ? http.post<T, R>(path, body) : http.get<T, R>(path, { ...params })),
    query,
    // The mask is that of the later question by now.
    () => mask !== false && isLatest() && hideWaitModal(),
    isLatest,
  )
}
