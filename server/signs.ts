import type { Store } from './store.ts'

// How far a visit has come follows from its signs and their attendance records. A coach signs too: his signs
// stand beside those of the visitor, under the id of the coaching, and move the coaching alone.

/** The signs of a visit, or those of a coaching at it. */
export function signs(store: Store, visitId: unknown, assistId: unknown = '') {
  const rows = store.list('visitSign').filter((row) => row.visitId === visitId && (row.assistId ?? '') === assistId)
  const record = (signType: string) => store.get('attendance', rows.find((row) => row.signType === signType)?.signId)
  return { signIn: record('signIn'), signOut: record('signOut'), setId: rows.find((row) => row.signType === 'signIn')?.setId ?? '' }
}

/** Brings what was signed up to date with its signs: the visit, or the coaching. */
export function settle(store: Store, { visitId, assistId }: Record<string, unknown>): void {
  if (assistId) return settleCoaching(store, String(assistId))
  const { signIn, signOut, setId } = signs(store, visitId)
  const ended = signOut && (signOut.status === 'Inrange' ? 'visited' : 'visitFail')
  store.update('visit', String(visitId), { status: ended ?? (signIn ? 'visitting' : 'notVisit'), setId, signInTime: signIn?.signDate ?? '' })
}

/** A coaching lasts from the coach's first sign-in to his last sign-out. */
function settleCoaching(store: Store, id: string): void {
  const rows = store.list('visitSign').filter(({ assistId }) => assistId === id)
  const times = (type: string) =>
    rows.filter(({ signType }) => signType === type).map(({ signId }) => `${String(store.get('attendance', signId)?.signDate)}:00`).sort()
  const [begun, ended] = [times('signIn'), times('signOut')]
  const status = begun.length > ended.length ? 'visitting' : begun.length ? 'visited' : 'notVisit'
  store.update('coaching', id, { status, startDt: begun[0] ?? '', endDt: ended.at(-1) ?? '' })
}
