import type { FastifyReply, FastifyRequest } from 'fastify'
import type { Clock } from './clock.ts'
import type { Passwords } from './passwords.ts'
import type { User } from './scope.ts'
import type { Sessions } from './session.ts'
import type { Row, Store } from './store.ts'

/** One request, as the rules of a family see it. */
export interface Call {
  store: Store
  clock: Clock
  sessions: Sessions
  passwords: Passwords
  user: User
  /** Query parameters as texts; a repeated one is joined by commas. */
  params: Record<string, string>
  body: Row
  request: FastifyRequest
  reply: FastifyReply
}
