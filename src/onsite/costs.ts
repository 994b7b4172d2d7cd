import type { PageStack } from '@/app/stack'
import { period, type Line } from '@/components/rowLines'
import { runAction } from '@/services/action'
import { getId } from '@/services/ids'
import { getlov } from '@/services/lov'

// What the firm pays for at an outlet, and the reports on it. Cost menu, visits and outlets meet here.

/** An application for a cost at an outlet. It comes from another system and is never changed here. */
export interface CostApply {
  id: string
  activityName?: string
  activityType?: string
  activitySubType?: string
  status?: string
  activityStartDate?: string
  activityEndDate?: string
  subjectName?: string
  salesCenter?: string
  linkStoreId?: string
  acctAgencyName?: string
  acctParentId?: string
  acctClass?: string
  lng?: number | string
  lat?: number | string
}

/** A report on what became of an application at the outlet. */
export interface CostFeedback {
  id: string
  applyId: string
  /** After a sign-out away from the outlet it has failed, and can be signed out again. */
  status: 'New' | 'Feedbacking' | 'FeedbackOver' | 'FeedbackFailure'
  feedbackType?: 'Daily' | 'Audit'
  visitId?: string
  inspectId?: string
  /** The rule it runs under, from its beginning on. */
  ruleId?: string
  startDate?: string
  endDate?: string
  created?: string
  /** The position that answers for it. */
  postnId?: string
  empName?: string
  applyName?: string
  acctAgencyName?: string
}

/** What the page of a report reads from the screen that opened it. */
export interface FeedbackOpener {
  costItem: CostApply
  feedbackItem: CostFeedback
  /** The stack that the page lies on. */
  currentItemNavigator: PageStack
  /** Signed in and out on a map, or begun and ended by a button within a visit or an audit that is signed itself. */
  feedbackMode: 'map' | 'visit' | 'audit'
  /** Shows what has changed, once the page is left. */
  initChangeStatus?(): void
}

declare module '@/app/pages' {
  interface Pages {
    /** Its opener is a `FeedbackOpener`. */
    'html/cost/add.cost': undefined
  }
}

type Begun = Required<Pick<CostFeedback, 'feedbackType'>> & Pick<CostFeedback, 'visitId' | 'inspectId'>

/** Makes new reports for a screen. One whose answer got lost is sent again under its first id. */
export function feedbackMaker(): (apply: CostApply, begun: Begun) => Promise<CostFeedback | undefined> {
  const ids = new Map<string, string>()
  return async (apply, { feedbackType, ...within }) => {
    const id = ids.get(apply.id) ?? getId()
    ids.set(apply.id, id)
    const created = await runAction<CostFeedback>({
      path: '/qz/costFeedback/insert',
      body: {
        id,
        applyId: apply.id,
        storeId: apply.linkStoreId,
        feedbackType,
        status: 'New',
        ...within,
        dataDealer: apply.acctParentId,
        acctType: apply.acctClass,
      },
      refused: () => '创建费用反馈失败',
      failed: '创建费用反馈出现系统错误',
    })
    if (created) ids.delete(apply.id)
    return created?.result
  }
}

export const applyLines = (row: CostApply, dates = period): Line[] => [
  { text: row.id, tags: [row.activityType, row.activitySubType, getlov(row.status, 'QZ_EXPENSE_STATUS')] },
  { text: row.activityName, name: true },
  { text: row.acctAgencyName },
  { text: dates(row.activityStartDate, row.activityEndDate) },
]

/** Among the reports on one application its name would say nothing. */
export const feedbackLines = (row: CostFeedback, isOfOne = false): Line[] => [
  { text: row.id, tags: [row.inspectId && '稽核反馈', row.visitId && '拜访反馈', getlov(row.status, 'QZ_FEEDBACK_STATUS')] },
  isOfOne ? { text: row.empName, name: true } : { text: row.applyName, name: true, end: [row.empName ?? ''] },
  { text: getlov(row.feedbackType, 'QZ_FEEDBACK_TYPE'), end: [row.created ?? ''] },
  { text: period(row.startDate, row.endDate) },
]
