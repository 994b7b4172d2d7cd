import type { Call } from './family.ts'
import type { Employee, Position } from './scope.ts'
import type { Row, Store } from './store.ts'

/** What can be put to approval: the page that shows the record, and the stations on the way. */
export const APPROVALS = {
  store: { page: 'html/approval/approval.store.detail', stations: ['区域主管审批', '大区经理审批'] },
  leave: { page: 'html/approval/approval.leave.detail', stations: ['上级审批'] },
  order: { page: 'html/approval/approval.order.detail', stations: ['业务代表审批'] },
}

interface Start {
  approval: keyof typeof APPROVALS
  title: string
  /** Id of the record under approval. */
  record: string
  by: { id: string; name: string; postnId: string }
  at: string
  /** Who decides first; without him, whoever stands above. */
  approverId?: string
  /** What the record becomes when it is agreed to, and when not. */
  agreed?: object
  refused?: object
}

/** Files a flow. It waits for `approverId` until its `flowStatus` is 'End'. */
export function startFlow(store: Store, id: string, { approval, title, record, by, at, approverId, ...outcome }: Start): Row {
  return store.put('approvalFlow', {
    id, approvalId: `AP-${approval}`, flowObjId: record, flowName: title, flowStatus: 'Running', flowStartPsnName: by.name, flowNodeStart: at,
    appShowUrl: APPROVALS[approval].page, appOperateUrl: '', allowTransfer: 'Y', allowEnd: APPROVALS[approval].stations.length > 1 ? 'Y' : 'N',
    approverId: approverId ?? approversAbove(store, by.postnId)[0]?.emp.id ?? '',
    postnId: by.postnId, createdBy: by.id, created: at, ...outcome,
  })
}

/** Whether the user decides on a record, has done so or has put it to approval: then he may look at it, whoever it belongs to. */
export const isUnderReview = (recordId: string, { store, user }: Pick<Call, 'store' | 'user'>): boolean =>
  store.list('approvalFlow').some((flow) => flow.flowObjId === recordId && (
    [flow.approverId, flow.createdBy].includes(user.id) ||
    Boolean(store.find('approvalFlowRecord', (step) => step.flowId === flow.id && step.approvalPsnId === user.id))
  ))

/** The people above a position, the nearest first. */
export function approversAbove(store: Store, postnId: string): { postn: Position; emp: Employee }[] {
  const found = []
  for (let postn = store.get('postn', store.get('postn', postnId)?.parentId); postn; postn = store.get('postn', postn.parentId)) {
    const { id } = postn
    const emp = store.find('emp', ({ postns }) => postns.includes(id))
    if (emp) found.push({ postn, emp })
  }
  return found
}
