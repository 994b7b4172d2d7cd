import { login, ROOT } from '@/app/config'
import { isEmpty } from '@/app/helpers'
import { addLogToArray } from '@/app/log'
import { gotoLoginPage } from '@/app/navigate'
import { getItem, removeItem } from '@/platform/storage'
import { doubtSession, isStillSignedIn } from './auth'
import { EXPIRED, http, HttpFailure, isExpired, pause, transport, UnsentFailure, within, type HttpReply, type HttpRequest, type Send } from './http'
import { FORM_HEADER, formBody, LOGIN_PATH } from './loginForm'
import { hideWaitModal } from './waitMask'

const HOLD = 2000
/** Shorter than the patience of the request that waits for the new sign-in. */
const PATIENCE = 30_000

/** True while the silent re-login runs; requests wait while it is set. */
let isLogining = false

/**
 * Stands between the main page and the server: refuses requests without a network, signs in again
 * when the session has expired, and writes every failure to the log. The screen that asked gets the
 * answer to its own question and learns nothing of all this.
 */
export const sessionRecoverer: Send = async (request) => {
  try {
    return await attempt(request, false)
  } catch (failure) {
    if (failure instanceof HttpFailure && !isExpired(failure.status)) logFailure(failure)
    throw failure
  }
}

async function attempt(request: HttpRequest, renewed: boolean): Promise<HttpReply> {
  const reply = await held(request, unlessInDoubt)
  if (!isExpired(reply.status)) return reply

  const refuse = () => {
    gotoLoginPage()
    return new HttpFailure(request, reply.status, 'session expired', reply.data)
  }
  if (isEmpty(login.Quor_User_name) || isEmpty(await login.password)) throw refuse()
  if (isLogining) {
    await pause(HOLD)
    return attempt(request, renewed)
  }
  // A server that still says "expired" after a good sign-in would be asked for ever.
  const outcome = renewed ? 'refused' : await renewSession()
  if (outcome === 'refused') throw refuse()
  // The page stays, with whatever the user has typed: its request fails with its own text.
  if (outcome === 'unanswered') throw new UnsentFailure(request, 0, 'new sign-in without an answer')
  return attempt(request, true)
}

/** A session that may be somebody else's is as good as ended. Without a network nobody can be asked for another. */
const unlessInDoubt: Send = async (request) => {
  if (!getItem('Quor_session_in_doubt')) return transport(request)
  if (!navigator.onLine) throw new UnsentFailure(request, 0, 'offline')
  return { status: EXPIRED, data: undefined }
}

async function held(request: HttpRequest, send = transport): Promise<HttpReply> {
  if (!isStillSignedIn()) throw new UnsentFailure(request, 0, 'another user has signed in')
  const toServer = request.url.includes('http://')
  if (toServer && !ROOT.__ONLINE__) throw new UnsentFailure(request, 0, 'offline')
  if (toServer && isLogining) await pause(HOLD)
  return send(request)
}

async function renewSession(): Promise<'renewed' | 'refused' | 'unanswered'> {
  isLogining = true
  try {
    const body = formBody({
      j_username: login.Quor_User_name,
      j_password: await login.password,
      j_postnid: login.Quor_User_postnId,
      j_appid: ROOT.APP_ID,
    })
    const request = { method: 'POST', url: ROOT.__URL__ + LOGIN_PATH, headers: FORM_HEADER, body } as const
    const { data } = await within(PATIENCE, (signal) => held({ ...request, signal }))
    if ((data as { success?: boolean } | undefined)?.success !== true) return 'refused'
    removeItem('Quor_session_in_doubt')
    return 'renewed'
  } catch (failure) {
    logFailure(failure as HttpFailure)
    const { status } = failure as HttpFailure
    return status >= 400 && status < 500 ? 'refused' : 'unanswered'
  } finally {
    isLogining = false
    // Whoever has signed in meanwhile would work in the session that has just been opened.
    if (!isStillSignedIn()) doubtSession()
  }
}

function logFailure({ status, statusText, data, request }: HttpFailure): void {
  const { method, url, params, headers } = request
  addLogToArray('出现返回异常')
  addLogToArray({ status, statusText, data, config: { method, url, params, headers } })
  hideWaitModal()
}

/** Ends the server's session. Callers leave the page at once, so the request must outlive it. */
export function logout(): void {
  http.get('/mobile/j_spring_security_logout', undefined, { keepalive: true }).then(
    () => console.info('成功退出'),
    () => console.info('退出失败'),
  )
}
