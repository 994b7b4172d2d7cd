import { inScope, type User } from './scope.ts'
import { signs } from './signs.ts'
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

/** A coaching is about the visits that the coached person makes on its day. */
export const accompanies = (coaching: Row, { visitType, schedule, postnId }: Row): boolean =>
  visitType === 'Visit' && coaching.schedule === schedule && coaching.assisterPostnId === postnId

/** Where on a day the user is coaching somebody at this moment. */
export function coachingNow(store: Store, user: User, day: unknown): Row[] {
  const own = new Set(store.list('coaching').filter((row) => isCoach(row, user) && row.schedule === day).map(({ id }) => id))
  const begun = store.list('visitSign').filter(({ signType, assistId }) => signType === 'signIn' && own.has(String(assistId)))
  return begun.filter(({ visitId, assistId }) => !signs(store, visitId, assistId).signOut)
}
