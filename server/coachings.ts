import { inScope, type User } from './scope.ts'
import type { Row, Store } from './store.ts'

// A coaching is a day on which somebody accompanies a colleague on his visits. Others may take part.

export const participantsOf = (store: Store, coaching: Row): Row[] =>
  store.list('coachingParticipant').filter(({ assistedId }) => assistedId === coaching.assistedId)

export const isCoach = (coaching: Row, user: User): boolean => coaching.createdBy === user.id
export const isCoached = (coaching: Row, user: User): boolean => coaching.assisterPostnId === user.postn_id
export const takesPart = (store: Store, coaching: Row, user: User): boolean =>
  participantsOf(store, coaching).some(({ postnId }) => postnId === user.postn_id)

/** Everybody concerned may look at it, and whoever leads the coach. */
export const seesCoaching = (store: Store, coaching: Row, user: User): boolean =>
  isCoached(coaching, user) || takesPart(store, coaching, user) || inScope(store, user, '')(coaching)
