import { showAlert } from '@/app/alert'
import { http, type Envelope, type HttpFailure } from './http'
import { hideWaitModal, showWaitModal } from './waitMask'

/** A save, a deletion, a submission: one request and what the user is told of it. */
export interface ServerAction {
  method?: 'GET' | 'POST'
  path: string
  /** The body of a POST, the parameters of a GET. Pass a copy where a refusal must leave the record as it was. */
  body?: object
  /** Text of the wait mask; false for an action that goes on behind the screen. */
  mask?: string | false
  /** Said when the server has accepted it. Leave it out where something must happen before. */
  done?: string
  /** Said before the server's own reason, or made from it. */
  refused: string | ((reason: string) => string)
  /** Said when there was no answer. */
  failed: string | ((failure: HttpFailure) => string | undefined)
}

/** What is under way, and whether the user has to wait for it. */
const running = new Map<string, boolean>()

/** While a form is being saved its page must stay: a refusal gives the user his input back. */
export const isSaving = (): boolean => [...running.values()].some(Boolean)

/**
 * Runs the action and answers the server's reply, or nothing when it was not accepted. While one is
 * under way, the same one again does nothing: a second tap must not save twice.
 */
export async function runAction<T = unknown, R extends Envelope = Envelope<T>>(action: ServerAction): Promise<R | undefined> {
  const { method = 'POST', path, body, mask, done, refused, failed } = action
  if (running.has(path)) return undefined
  running.set(path, method === 'POST' && mask !== false)
  if (mask !== false) showWaitModal(mask)
  let reply: R
  try {
    reply = method === 'GET' ? await http.get<T, R>(path, { ...body }) : await http.post<T, R>(path, body)
  } catch (failure) {
    showAlert(typeof failed === 'string' ? failed : failed(failure as HttpFailure))
    return undefined
  } finally {
    running.delete(path)
    if (mask !== false) hideWaitModal()
  }
  if (!reply.success) {
    const reason = reply.message ?? ''
    showAlert(typeof refused === 'string' ? refused + reason : refused(reason))
    return undefined
  }
  if (done) showAlert(done)
  return reply
}
