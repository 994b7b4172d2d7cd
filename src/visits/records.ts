import type { PageStack } from '@/app/stack'
import type { BasicScreen } from '@/lists/basic'
import type { Flag, SignStatus, Step } from '@/onsite/steps'
import type { VisitKind } from './kinds/kind'

// The records of a visit, of whatever kind. All of them are the server's; ids of new ones come from the phone.

export type { Flag, SignStatus, Step }

/** Signed out outside the radius, a visit has failed until it is signed out again inside. */
export type VisitStatus = 'notVisit' | 'visitting' | 'visited' | 'visitFail'

/** The header of a planned or temporary visit. One record is shared by the list's row and all screens of the visit. */
export interface Visit {
  id: string
  visitType: string
  status: VisitStatus
  /** The day, yyyy-MM-dd. */
  schedule: string
  startDt?: string
  endDt?: string
  isTemp?: Flag
  visitDec?: string
  /** The requirement set, fixed at sign-in. */
  setId?: string

  acctId: string
  acctType: string
  dotName: string
  acctName?: string
  terminalType?: string
  acctLevel?: string
  dataDealer?: string
  acctParentId?: string
  acctParentName?: string
  orgId?: string
  province?: string
  city?: string
  address?: string
  longitude?: number | string
  latitude?: number | string
  /** How far the coach has come with it since it was listed. */
  coachedStatus?: VisitStatus
  /** Which stock the ledger lines entered in this visit belong to. */
  inventoryType?: string
}

/** What the server asks for in a visit, and how far the visit has come. */
export interface RequirementSet {
  id: string
  steps?: Step[]
  /** yyyy-MM-dd HH:mm */
  signInTime?: string
  signOutTime?: string
  signOutStatus?: SignStatus | ''
  salesCenter?: string
  /** The least time between sign-in and sign-out, in seconds. */
  limitTimeLength?: number | string
}

/** Joins a visit to the attendance record of a sign-in or sign-out. */
export interface VisitSign {
  id: string
  signId: string
}

/** A coaching: somebody accompanies another's store visits of one day. */
export interface VisitAssist {
  id: string
  visitDec?: string
  status: VisitStatus
  /** `Assistance` */
  visitType: string
  /** The day, yyyy-MM-dd. */
  schedule: string
  isTemp?: Flag
  acctId?: string
  /** Who is coached. */
  assisterId: string
  assisterName: string
  assisterPostnId: string
  assisterPostnName: string
  assisterOrgId: string
  assisterOrgName: string
  /** The key of its participants. */
  assistedId: string
  /** The coach. */
  ownerName?: string
  ownerOrgName?: string
  startDt?: string
  endDt?: string
}

/** The state of an open visit, as its screens share it. */
export interface OpenVisit extends BasicScreen {
  kind: VisitKind
  visitData: Visit
  visitStepList: RequirementSet | undefined
  /** Whether the visit is planned for today; a screen left open past midnight keeps its day. */
  todayVisitFlag: boolean
  currentItemNavigator: PageStack
  /** The coaching under which the visit is accompanied. */
  beAssister?: VisitAssist
}

declare module '@/app/events' {
  interface AppEvents {
    createTempVisitSuccess: undefined
    createTempInspectionSuccess: undefined
  }
}
