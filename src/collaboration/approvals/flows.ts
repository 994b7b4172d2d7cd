import type { PageStack } from '@/app/stack'

/** Something that was put to approval, and how it stands. */
export interface ApprovalFlow {
  id: string
  approvalId: string
  /** The record under approval. */
  flowObjId: string
  flowName?: string
  flowStartPsnName?: string
  /** 'End' once it is decided. */
  flowStatus?: string
  /** When it came to the station where it is. */
  flowNodeStart?: string
  /** The page of its record. */
  appShowUrl?: string
  /** Names a switch that belongs to agreeing and ending. */
  appOperateUrl?: string | null
  allowTransfer?: 'Y' | 'N'
  allowEnd?: 'Y' | 'N'
}

/** A station on the way of a flow. */
export interface ApprovalNode {
  id: string
  approvalNodeDesc?: string
  approvalPsnName?: string
}

/** What was decided in a flow, by whom and when. */
export interface ApprovalRecord {
  id?: string
  approvalNodeId?: string
  approvalEnd?: string
  approvalPsnName?: string
  approvalOpera?: string
  approvalView?: string
}

/** What the pages over the inbox read of it. */
export interface InboxOpener {
  approvalNavigator: PageStack
  /** The flow that was opened last, and its stations. */
  approvalFlow: ApprovalFlow
  approvalNodes: ApprovalNode[]
  /** It was opened from those that wait for the user: he may decide. */
  isPending: boolean
  /** Shows what waits for the user, loaded afresh. */
  initApprovalFLowPend(): void
}

declare module '@/app/pages' {
  interface Pages {
    'html/approval/approval.item': undefined
  }
}
