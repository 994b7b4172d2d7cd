import { setTimeout as wait } from 'node:timers/promises'
import type { FastifyInstance, FastifyRequest } from 'fastify'
import type { Clock } from './clock.ts'
import type { Kind } from './kinds.ts'
import type { Sessions } from './session.ts'
import type { Row, Store } from './store.ts'

/** A disturbance of the replies to one path. */
interface Fault {
  path: string
  /** For how many requests; without it, until cleared. */
  times?: number
  /** Milliseconds to wait before the reply, or before it fails as told below. */
  delay?: number
  status?: number
  /** Ends the connection without a reply. */
  cut?: boolean
  /** Does what was asked, and then ends the connection: only the answer is lost. */
  lost?: boolean
  /** Sent in place of the reply. */
  text?: string
}

declare module 'fastify' {
  interface FastifyRequest {
    isLost?: boolean
  }
}

interface Seen {
  method: string
  path: string
  query: unknown
  body: unknown
}

const pathOf = (request: FastifyRequest) => request.url.split('?')[0]!

/** What a request said, without passwords and without pictures, which would fill the memory. */
const withoutPasswords = (body: unknown): unknown =>
  body && typeof body === 'object' && !Array.isArray(body) && !Buffer.isBuffer(body)
    ? Object.fromEntries(Object.entries(body).filter(([name]) => !/password/i.test(name)))
    : Buffer.isBuffer(body)
      ? `${body.length} bytes`
      : body

/** Switches below `/test` by which tests make the server misbehave, and see what it was asked. */
export function testSwitches(app: FastifyInstance, server: { clock: Clock; sessions: Sessions; store: Store; reset(): void }): void {
  const { clock, sessions } = server
  let faults: Fault[] = []
  let requests: Seen[] = []

  app.addHook('preHandler', async (request, reply) => {
    const path = pathOf(request)
    if (path.startsWith('/test/')) return
    requests.push({ method: request.method, path, query: request.query, body: withoutPasswords(request.body) })

    const fault = faults.find((one) => path.endsWith(one.path))
    if (!fault) return
    if (fault.times && --fault.times === 0) faults = faults.filter((one) => one !== fault)
    if (fault.delay) await wait(fault.delay)
    if (fault.lost) request.isLost = true
    else if (fault.cut) {
      reply.hijack()
      request.raw.socket.destroy()
    } else if (fault.status || fault.text !== undefined) {
      return reply.code(fault.status ?? 200).type('text/html').send(fault.text ?? '')
    }
  })

  app.addHook('onSend', async (request, _reply, payload) => {
    if (request.isLost) request.raw.socket.destroy()
    return payload
  })

  const on = <Body = Record<string, unknown>>(path: string, action: (body: Body) => unknown) =>
    app.post(`/test/${path}`, async (request) => {
      await action((request.body ?? {}) as Body)
      return { success: true }
    })

  /** {status}: 220 or 204, the sign of an ended session from now on. */
  on('expire', ({ status }) => sessions.expireAll(status === 204 ? 204 : 220))
  on<Fault>('fault', (fault) => faults.push(fault))
  on('clear', () => void ((faults = []), (requests = [])))
  /** {kind, id, …}: what somebody in the office changes. */
  on<Row & { kind: Kind }>('change', ({ kind, id, ...fields }) => server.store.update(kind, id, fields))
  /** {now}: a date-time, from which the clock runs on; without it the real time. */
  on('clock', ({ now }) => void (clock.offset = now ? new Date(String(now)).getTime() - Date.now() : 0))
  on('reset', () => {
    faults = []
    requests = []
    clock.offset = 0
    sessions.expiredStatus = 220
    server.reset()
  })
  app.get('/test/requests', () => requests)
}
