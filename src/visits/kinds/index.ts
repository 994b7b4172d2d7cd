import { auditVisit } from './audit'
import { coachingVisit } from './coaching'
import { guideVisit } from './guide'
import type { ListedKind, VisitKind } from './kind'
import { dealerVisit, storeVisit } from './store'

/** Kinds with a list of their own, by the name that a page's route gives. */
export const listed = { store: storeVisit, dealer: dealerVisit, guide: guideVisit, audit: auditVisit } satisfies Record<string, ListedKind>
export type ListedName = keyof typeof listed

export type KindName = ListedName | 'coaching'
export const kinds: Record<KindName, VisitKind> = { ...listed, coaching: coachingVisit }
