import { ROOT } from '@/app/config'
import { emit } from '@/app/events'
import type { Exchange, ExchangeReply } from '@/platform/exchange'

/** What the business server answers to every call. */
export interface Envelope<T = unknown> {
  success: boolean
  /** The reason, for the user, when `success` is false. */
  message?: string
  /** It was refused because what the user saw has changed meanwhile: the reason says what to do. */
  outdated?: boolean
  /** What the request builds on has been deleted. */
  gone?: boolean
  result: T
  /** All rows that match; only in replies to list queries that asked for it. */
  count?: number
}

export interface HttpRequest {
  method: 'GET' | 'POST'
  url: string
  params?: Record<string, unknown>
  /** Sent as JSON, a `URLSearchParams` as a form, a `FormData` in parts. */
  body?: unknown
  headers?: Record<string, string>
  signal?: AbortSignal
  /** Finish the request even when the page is left at once. */
  keepalive?: boolean
  /** Milliseconds after which the request ends as unanswered; as long as the wait mask holds by default. */
  limit?: number
  /** Takes the place of the page's own exchange, for a reply that is not to pass through the page. */
  exchange?: Exchange
}

export interface HttpReply {
  status: number
  data: unknown
}

/** A request without a usable reply. Screens say so in their own words. */
export class HttpFailure extends Error {
  constructor(
    readonly request: HttpRequest,
    readonly status = 0,
    readonly statusText = '',
    /** The body of the reply, where there was one. */
    readonly data: unknown = undefined,
    readonly aborted = false,
  ) {
    // The server's own words, if it had any; callers have a text for silence.
    super(messageOf(data))
  }
}

/** Nothing of the request has left the phone, so it can't have changed anything. */
export class UnsentFailure extends HttpFailure {}

const messageOf = (data: unknown): string => {
  const message = (data as { message?: unknown } | null | undefined)?.message
  return typeof message === 'string' ? message : ''
}

/** What the server said of a failure, as far as a user can read it: a whole error page he can't. */
export const wordsOf = ({ message, data }: HttpFailure): string =>
  message || (typeof data === 'string' && data.length <= 100 && !/[<{]/.test(data) ? data : '')

export type Send = (request: HttpRequest) => Promise<HttpReply>

/** One request and its reply, with nothing between. */
export const transport: Send = async (request) => {
  const { method, params, body, headers, signal, keepalive } = request
  const init: RequestInit = { method, headers: { ...headers }, cache: 'no-store', credentials: 'include' }
  if (signal) init.signal = signal
  if (keepalive) init.keepalive = true
  if (body instanceof URLSearchParams || body instanceof FormData || typeof body === 'string') init.body = body
  else if (body !== undefined) {
    init.body = JSON.stringify(body)
    init.headers = { 'Content-Type': 'application/json', ...headers }
  }
  const Failure = navigator.onLine ? HttpFailure : UnsentFailure
  let reply: ExchangeReply
  try {
    reply = await (request.exchange ?? exchange)(withParams(request.url, params), init)
  } catch (error) {
    throw Object.assign(new Failure(request, 0, String(error), undefined, signal?.aborted), { cause: error })
  }
  const { data, text = '' } = reply
  if (!reply.ok) throw new HttpFailure(request, reply.status, reply.statusText, data ?? text)
  // An expired session is told by its status; what else is no JSON is no answer.
  if (data === undefined && !isExpired(reply.status)) {
    throw new HttpFailure(request, reply.status, 'unreadable reply', text.slice(0, 500))
  }
  return { status: reply.status, data }
}

const exchange: Exchange = async (url, init) => {
  const reply = await fetch(url, init)
  const text = await reply.text()
  return { ok: reply.ok, status: reply.status, statusText: reply.statusText, data: parse(text), text }
}

export const EXPIRED = 220

/** The statuses by which the server says that it no longer knows the session. */
export const isExpired = (status: number): boolean => status === EXPIRED || status === 204

function parse(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}

export function withParams(url: string, params: Record<string, unknown> = {}): string {
  const query = new URLSearchParams()
  for (const [name, value] of Object.entries(params)) {
    // A list goes as a repeated parameter.
    for (const each of [value].flat()) {
      if (each !== undefined) query.append(name, each !== null && typeof each === 'object' ? JSON.stringify(each) : String(each))
    }
  }
  const text = query.toString()
  return text ? `${url}${url.includes('?') ? '&' : '?'}${text}` : url
}

let send: Send = transport

/** Puts the page's own handling between its requests and the network. */
export function installSend(handler: Send): void {
  send = handler
}

/** An endpoint's path below the API base; whole addresses stay as they are. */
export const apiUrl = (path: string): string => (path.startsWith('/') ? ROOT.__URL__ + path : path)

/** Every request ends: a connection that hangs must not leave a button dead. */
async function call<R>({ signal, ...given }: HttpRequest): Promise<R> {
  const ending = new AbortController()
  const request = { ...given, url: apiUrl(given.url), signal: ending.signal }
  const cancel = () => ending.abort()
  if (signal?.aborted) cancel()
  signal?.addEventListener('abort', cancel)
  let timer: ReturnType<typeof setTimeout> | undefined
  const unanswered = new Promise<never>((_, reject) => {
    timer = setTimeout(() => {
      // Before the abort, which would count as the user's.
      reject(new HttpFailure(request, 0, 'no answer'))
      ending.abort()
    }, given.limit ?? (ROOT.EXECUTE_WAIT_MAX_TIME + 1) * 1000)
  })
  try {
    const { data } = await Promise.race([send(request), unanswered])
    emit('answered')
    // An empty reply is nothing that a screen could read, and no success.
    return (data ?? { success: false }) as R
  } finally {
    clearTimeout(timer)
    signal?.removeEventListener('abort', cancel)
  }
}

type Options = Pick<HttpRequest, 'headers' | 'signal' | 'keepalive' | 'limit' | 'exchange'>

/**
 * Calls of the business server. They answer the reply's body whatever its `success` says, and throw
 * an `HttpFailure` when there is none.
 */
export const http = {
  get: <T, R = Envelope<T>>(url: string, params?: Record<string, unknown>, options?: Options) =>
    call<R>({ method: 'GET', url, ...(params && { params }), ...options }),
  post: <T, R = Envelope<T>>(url: string, body?: unknown, options?: Options) =>
    call<R>({ method: 'POST', url, body, ...options }),
}

export const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

/** Runs what may hang for ever; after the time its signal ends it. */
export async function within<T>(milliseconds: number, run: (giveUp: AbortSignal) => Promise<T>): Promise<T> {
  const patience = new AbortController()
  const timer = setTimeout(() => patience.abort(), milliseconds)
  try {
    return await run(patience.signal)
  } finally {
    clearTimeout(timer)
  }
}
