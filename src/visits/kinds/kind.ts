import type { PageFor } from '@/app/pages'
import type { FeedbackOpener } from '@/onsite/costs'
import type { StepSource } from '@/onsite/step.controller'
import type { Account } from '@/services/account'
import type { Answers } from '@/services/action'
import type { OpenVisit, RequirementSet, SignStatus, Visit, VisitStatus } from '../records'
import type { Gate } from '../rules'
import type { TempVisitAt } from '../temp.controller'
import type { DayShown } from '../track.controller'

type ByStatus = Record<SignStatus, string>

/** One text for every way in which a request can go wrong. */
export const always = (text: string): Answers => ({ refused: () => text, failed: text })

/** A kind of account that a visit can be made at on the spot, and the data scope in which it is listed. */
export interface AccountKind {
  name: string
  type: Account['acctType']
  security: string
}

/**
 * What tells one kind of visit from another. The screens know the course of a visit: list, header, sign-in,
 * steps, sign-out. Conditions, texts, pages and requests that differ stand here.
 */
export interface VisitKind {
  /** Code of the visits in `QZ_VIS_TYPE`. */
  visitType: string
  /** Title of the visit's own screen. */
  title: string
  /** The menu item that a visit without requirement set leads back to. */
  menu: string
  /** Visits made on the spot. */
  temp: {
    /** Their description and tag. */
    text: string
  }
  pages: Record<'sign' | 'step', PageFor> & {
    /** Where products are chosen for the outlet data that the visit collects. */
    products?: PageFor
  }

  /** By what the server finds the requirement set, beside the visit and the type of its account. */
  setQuery: (visit: OpenVisit) => object
  /** How far the visit has come. A coaching goes its own way beside the visit that it accompanies. */
  status: (visit: OpenVisit) => VisitStatus
  /** Notes in the visit's header what became of it by a sign. */
  move: (visit: OpenVisit, to: VisitStatus) => void

  /** For what may be made on any day: the day to which the visit is moved by that, or nothing on the one planned. */
  newDay?: (visit: OpenVisit) => string

  signIn: readonly Gate[]
  /** Whether nothing else keeps the user from signing in; tells him what does. */
  isFree: (visit: OpenVisit) => Promise<boolean>
  signOut: readonly Gate[]
  /** The least length of the visit, in seconds. */
  minSeconds: (set: RequirementSet) => unknown
  openStep: readonly Gate[]
  openContent: readonly Gate[]

  sign: {
    titles: { signIn: string; signOut: string }
    comments: { signIn: string; signOut: string }
    attendance: Answers
    signIn: Answers & { done: string }
    firstSignOut: Answers & { done: ByStatus }
    repeatedSignOut: Answers & { done: ByStatus }
    /** What the kind notes with a sign, and what it changes when a sign-out is repeated. */
    row: (visit: OpenVisit) => object
    /** What it has to ask the server for that. */
    asked?: (visit: OpenVisit, type: 'signIn' | 'signOut') => Promise<object>
    update: (visit: OpenVisit, status: SignStatus, signDate: string) => object
  }
  /** Whose data the steps hold, where it isn't the visitor's own: the id of the coaching. */
  assistId: (visit: OpenVisit) => string
  step: Pick<StepSource, 'question' | 'noPhoto'> & {
    /** What else there is to do once the values are stored. False when it failed, and the user was told. */
    stored?: (visit: OpenVisit) => Promise<boolean>
  }

  /** The screens on which outlet data are collected. */
  contents: readonly Content[]
  /** Reports on what the firm pays for at the outlet. */
  costs: Costs | undefined
  takesOrders: boolean
}

/** A kind with a list of its own, by day. */
export interface ListedKind extends VisitKind {
  list: {
    /** The name under which header views are chosen. */
    searchModel: string
    findsNearby: boolean
    showsMemberTrack: boolean
    /** Rows count up on every tab; else the first visit made has the number 1. */
    countsUp?: true
    /** Tells dealers from the outlets among the rows. */
    marksDealers?: true
    /** Also on a day of leave a visit can be made on the spot. */
    ignoresLeave?: true
    /** Going back to it from a visit or another of its pages loads it anew. */
    reloads?: true
    /** Title of the track map while the map shows plans and what was visited; else the title is that of its button. */
    titledTracks: boolean
    /** What the server is asked for when the map shows the day as planned, or as it went. */
    tracks: { planned: '' | 'notVisit'; made: 'visitFailed' | 'visited' }
    /** Said, before the server's reason, when it can't be found out whether the user is on leave. */
    leaveFailed?: string
  }
  temp: VisitKind['temp'] & {
    title: string
    /** At what kinds of account; a choice nearby is one of the first kind. Without kinds all outlets are listed. */
    accounts: (() => AccountKind[]) | undefined
    insert: Answers
    /** Every choice of an account makes a visit; else the account's visit of today is opened. */
    anew?: true
    /** Sent when one has been made. */
    created: 'createTempVisitSuccess' | 'createTempInspectionSuccess'
    searchModel: string
    /** Accounts can be narrowed to a province, city or district. */
    byArea?: true
    /** The button that offers accounts around the user. */
    nearby?: string
  }
  pages: VisitKind['pages'] & {
    header: PageFor<Visit>
    /** A member's visits, for kinds whose team views count the visits of each. */
    members?: PageFor
    temp: PageFor<TempVisitAt | undefined>
    track: PageFor<DayShown>
  }
}

interface Costs {
  mode: FeedbackOpener['feedbackMode']
  /** When a report can be begun. */
  begin: readonly Gate[]
  /** The field that names the visit in it. */
  visitField: 'visitId' | 'inspectId'
  type: () => 'Daily' | 'Audit'
  search: Answers
}

export interface Content {
  text: string
  page: PageFor<{ accntItem: Visit }>
  inventoryType?: string
}

export const SIGN_FIRST: Gate = ['signed', '请先签到再执行此操作!']
