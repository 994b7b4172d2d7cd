import { ROOT } from '@/app/config'
import { HttpFailure, transport, within, type HttpReply, type HttpRequest, type Send } from '@/services/http'

const TIME_OUT = 15_000

/** The gateway before the server expects these from the login page. */
const HEADERS = { 'Access-Control-Allow-Origin': '*', 'X-Frame-Options': 'ALLOW-FROM' }

/** The login page's requests get 15 seconds, and one more try when they fail. */
export const retryInterceptor: Send = async (request) => {
  try {
    return await inTime(request)
  } catch (failure) {
    if (!ROOT.__ONLINE__ && request.url.includes('http://')) throw failure
    return inTime(request)
  }
}

const inTime = (request: HttpRequest): Promise<HttpReply> =>
  within(TIME_OUT, async (signal) => {
    try {
      return await transport({ ...request, headers: { ...HEADERS, ...request.headers }, signal })
    } catch (failure) {
      throw signal.aborted ? new HttpFailure(request, 0, 'time-out') : failure
    }
  })
