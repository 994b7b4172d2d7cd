/*
 * Signs a demo user in through `app.inject`, so no port is opened, and hands back helpers that
 * send the session cookie with every request.
 */
import type { FastifyInstance } from 'fastify'
import { DEMO_PASSWORD } from './seed/people.ts'
import type { Row } from './store.ts'

export interface Reply<T = Row> {
  success: boolean
  message?: string
  result: T
  /** Some paths answer with further fields. */
  [field: string]: unknown
}

/** A demo user for tests: signs in and keeps the cookie. */
export async function signIn(app: FastifyInstance, login: string, password = DEMO_PASSWORD) {
  const reply = await app.inject({ method: 'POST', url: '/action/mobile/user/login', payload: { j_username: login, j_password: password } })
  // Only the `name=value` part before the first semicolon goes back to the server; attributes such
  // as the path stay out.
  const headers = { cookie: String(reply.headers['set-cookie']).split(';')[0]! }
  return {
    headers,
    reply: reply.json<Reply>(),
    // Gives the whole response, for tests that look at status, headers or bytes.
    raw: (path: string) => app.inject({ url: `/action${path}`, headers }),
    get: async <T = Row>(path: string, query: Record<string, string> = {}) =>
      (await app.inject({ url: `/action${path}`, query, headers })).json<Reply<T>>(),
    post: async <T = Row>(path: string, payload: object) =>
      (await app.inject({ method: 'POST', url: `/action${path}`, payload, headers })).json<Reply<T>>(),
  }
}
