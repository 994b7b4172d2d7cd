import { gotoLoginPage } from '@/app/navigate'
import { HttpFailure, type HttpReply, type HttpRequest, type Send } from './http'

interface Traced {
  requesturl: string
  /** When the counting began anew. */
  startdt: number
  lastdt: number
  count: number
}

/** Every address asked for since the page was loaded. */
export const URL_REQUEST: Traced[] = []

const SIGN_IN = 'j_spring_security_check'

export const UrlTraceService = {
  /** False for a sign-in that goes round in circles. */
  trace({ url }: Pick<HttpRequest, 'url'>): boolean {
    const now = Date.now()
    const known = URL_REQUEST.find(({ requesturl }) => requesturl === url)
    if (!known) {
      URL_REQUEST.push({ requesturl: url, startdt: now, lastdt: now, count: 1 })
      return true
    }
    known.count++
    if (url.includes(SIGN_IN)) {
      if (known.count > 30) {
        gotoLoginPage()
        console.info(`弹出----数据请求陷入多次循环:${url}`)
        return false
      }
      if (known.count > 2 && known.count < 30) {
        if (now - known.startdt < 1000) {
          console.info(`数据请求陷入多次循环:${url}`)
          return false
        }
        Object.assign(known, { count: 0, startdt: now })
      }
    }
    known.lastdt = now
    return true
  },
}

type Stamped<T, K extends string> = T & { [key in K]?: number }

/**
 * Notes when requests leave and answers come, and keeps back those that the trace refuses. To watch a page:
 * `installSend(timestampMarker(sessionRecoverer))`.
 */
export const timestampMarker =
  (send: Send): Send =>
  async (request) => {
    const marked: Stamped<HttpRequest, 'requestTimestamp'> = { ...request }
    if (request.url.includes('http://')) {
      marked.requestTimestamp = Date.now()
      if (!UrlTraceService.trace(request)) throw new HttpFailure(request, 0, 'too many requests')
    }
    const reply: Stamped<HttpReply, 'responseTimestamp'> = { ...(await send(marked)), responseTimestamp: Date.now() }
    return reply
  }
