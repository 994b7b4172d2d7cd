import type { PageStack } from '@/app/stack'
import type { BasicScreen } from '@/lists/basic'
import type { VisitKind } from './kinds'

// The records of a visit, of whatever kind. All of them are the server's; ids of new ones come from the phone.

export type Flag = 'Y' | 'N' | ''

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
  /** Which stock the ledger lines entered in this visit belong to. */
  inventoryType?: string
}

export interface Step {
  id: string
  /** The step of the pool that its details belong to. */
  stepId: string
  stepName: string
  requiredFlag?: Flag
  dataFlag?: Flag
  imageFlag?: Flag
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

export type SignStatus = 'Inrange' | 'Outrange'

/** Joins a visit to the attendance record of a sign-in or sign-out. */
export interface VisitSign {
  id: string
  signId: string
}

/** The state of an open visit, as its screens share it. */
export interface OpenVisit extends BasicScreen {
  kind: VisitKind
  visitData: Visit
  visitStepList: RequirementSet | undefined
  /** Whether the visit is planned for today; a screen left open past midnight keeps its day. */
  todayVisitFlag: boolean
  currentItemNavigator: PageStack
}

declare module '@/app/events' {
  interface AppEvents {
    /** Something of a visit was saved or may have been: whoever shows it asks the server anew. */
    stepDataSubmit: undefined
    createTempVisitSuccess: undefined
  }
}
