import { showAlert } from '@/app/alert'
import { isEmpty, readDate, readNumber } from '@/app/helpers'
import type { OpenVisit, RequirementSet, SignStatus, VisitStatus } from './records'

export const isSigned = ({ visitStepList }: OpenVisit): boolean => !isEmpty(visitStepList?.signInTime)

/** A finished visit can be read and no longer edited. */
export const isFinished = (visit: OpenVisit): boolean => visit.kind.status(visit) === 'visited'

export const ENDS: Record<SignStatus, VisitStatus> = { Inrange: 'visited', Outrange: 'visitFail' }

/** How far a visit has come by what the server has recorded. */
export function recorded({ signInTime, signOutTime, signOutStatus }: RequirementSet): VisitStatus {
  if (isEmpty(signInTime)) return 'notVisit'
  return signOutTime && signOutStatus ? ENDS[signOutStatus] : 'visitting'
}

const CONDITIONS = {
  signed: isSigned,
  today: ({ todayVisitFlag }) => todayVisitFlag,
  unfinished: (visit) => !isFinished(visit),
  todayOrFinished: (visit) => visit.todayVisitFlag || isFinished(visit),
  setLoaded: ({ visitStepList }) => visitStepList !== undefined,
  placed: ({ visitData }) => !isEmpty(visitData.longitude) && !isEmpty(visitData.latitude),
} satisfies Record<string, (visit: OpenVisit) => boolean>

/** A condition of an action, and what the user is told where it doesn't hold; with an empty text nothing. */
export type Gate = readonly [condition: keyof typeof CONDITIONS, text: string]

/** True when all gates are open; the first closed one tells why. */
export function passes(visit: OpenVisit, gates: readonly Gate[]): boolean {
  const closed = gates.find(([condition]) => !CONDITIONS[condition](visit))
  if (closed?.[1]) showAlert(closed[1])
  return !closed
}

/** Whole minutes until a visit may be signed out. Without a number of seconds there is no minimum. */
export function minutesLeft(signInTime: string | undefined, seconds: unknown, now: Date): number {
  const least = Math.trunc(readNumber(seconds))
  const from = readDate(signInTime)?.getTime()
  if (from === undefined || Number.isNaN(least)) return 0
  return Math.max(0, Math.ceil((from + least * 1000 - now.getTime()) / 60_000))
}
