import { showAlert } from '@/app/alert'
import { ROOT } from '@/app/config'
import { beginTry, nameOf } from './attempts'
import { http, UnsentFailure, type Envelope, type HttpFailure } from './http'
import { hideWaitModal, holdMask, showWaitModal, waitMask } from './waitMask'

/** What the user is told of a request. What is left out is not said. */
export interface Answers {
  /** Said before the server's own reason, or made from it. */
  refused?: string | ((reason: string, reply: Envelope) => string | undefined | void)
  /** Said when there was no answer. */
  failed?: string | ((failure: HttpFailure) => string | undefined)
}

/**
 * For the records whose reply gives the reason as its result. Where that says nothing its message does:
 *
 *     refused: because('修改失败')
 */
export const because = (text: string) => (message: string, { result }: Envelope): string | undefined =>
  text + (typeof result === 'string' && result ? result : message) || undefined

/** A request that changes something, before it says what it is about. */
export interface ActionRequest extends Answers {
  /** Some deletions and decisions travel by GET. */
  method?: 'GET' | 'POST'
  path: string
  /**
   * What the user acts on, where no id is sent: its name, such as a day, or the row or form itself. Tries about the same are
   * one attempt, and the last one counts. So never an object that is made for the request.
   */
  about?: string | object
  /** The body of a POST, the parameters of a GET. Pass a copy where a refusal must leave the record as it was. */
  body?: object
  /** Text of the wait mask; false for an action that goes on behind the screen. */
  mask?: string | false
  /** Milliseconds for an action that may take longer than the wait mask holds. */
  limit?: number
  /** Said when the server has accepted it. Leave it out where something must happen before. */
  done?: string
  /** Runs when there was no answer: it may have been done all the same. */
  unsure?: () => void
}

/** A save, a deletion, a submission. */
export type ServerAction = ActionRequest & ({ about: string | object } | { body: { id: string | undefined } })

/** What is under way, and the moment until which the user has to wait for it: as long as the wait mask holds. */
const running = new Map<string, number>()

/** While something is being saved its page must stay: a refusal gives the user his input back. The mask comes too late to tell. */
const isSaving = (): boolean => [...running.values()].some((until) => until > Date.now())
holdMask(isSaving)

/** Asked on the way back and by every menu: whether a save holds the page. The user sees why nothing happens. */
export function holdsPage(): boolean {
  if (isSaving() && !waitMask.visible) showWaitModal()
  return isSaving()
}

/**
 * Runs the action and answers the server's reply, or nothing when it was not accepted. While one is
 * under way, the same one again does nothing: a second tap must not save twice. For questions there is
 * `runQuery`.
 */
export async function runAction<T = unknown, R extends Envelope = Envelope<T>>(action: ServerAction): Promise<R | undefined> {
  const { method = 'POST', path, about, body, mask, limit, done, unsure } = action
  const name = path + nameOf(about)
  if (running.has(name)) return undefined
  running.set(name, mask === false ? 0 : Date.now() + (ROOT.EXECUTE_WAIT_MAX_TIME + 1) * 1000)
  if (mask !== false) showWaitModal(mask)
  const { headers, ended } = beginTry(action)
  const options = { ...(headers && { headers }), ...(limit && { limit }) }
  const request = async () => {
    let reply: R | undefined
    try {
      return (reply = await (method === 'GET' ? http.get<T, R>(path, { ...body }, options) : http.post<T, R>(path, body, options)))
    } catch (failure) {
      if (!(failure instanceof UnsentFailure)) unsure?.()
      throw failure
    } finally {
      ended(reply)
    }
  }
  const reply = await told(request, action, () => {
    running.delete(name)
    if (mask !== false) hideWaitModal()
  })
  if (reply && done) showAlert(done)
  return reply
}

/** The accepted reply; otherwise the user has been told why there is none. `ended` runs before anything is said. */
export async function told<R extends Envelope>(
  request: () => Promise<R>,
  { refused, failed }: Answers,
  ended: () => void,
  isWanted: () => boolean = () => true,
): Promise<R | undefined> {
  const say = (text: string | undefined | void) => text !== undefined && isWanted() && showAlert(text)
  let reply: R
  try {
    reply = await request()
  } catch (failure) {
    ended()
    say(typeof failed === 'function' ? failed(failure as HttpFailure) : failed)
    return undefined
  }
  ended()
  if (reply.success) return isWanted() ? reply : undefined
  const reason = reply.message ?? ''
  const text = typeof refused === 'function' ? refused(reason, reply) : refused && refused + reason
  say(text && reply.outdated ? reason : text)
  return undefined
}
