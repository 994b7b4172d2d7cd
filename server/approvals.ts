import type { Call } from './call.ts'
import { bare, refuse, type Answer } from './envelope.ts'
import type { Kind } from './kinds.ts'
import { accept } from './purchases.ts'
import { newId } from './saving.ts'
import type { Employee, Position } from './scope.ts'
import type { Row, Store } from './store.ts'
import { change } from './versions.ts'

/** What becomes of a record: the fields that change. */
type Outcome = (record: Row, flow: Row, call: Call) => object
type Verdict = 'agreed' | 'refused'

interface Approval extends Record<Verdict, Outcome> {
  kind: Kind
  /** The page that shows the record, below `html/approval`. */
  page: string
  /** Who decides, one after the other. */
  stations: string[]
  /** Whoever agrees says who decides next, as whoever submitted it did. */
  asks?: true
}

const becomes = (changes: object): Outcome => () => changes
const NO_PLACE = { tempLng: '', tempLat: '', tempLocateAddr: '' }
/** The proposed position, where there is one, becomes that of the account. */
const takePlace = ({ tempLng: lng, tempLat: lat, tempLocateAddr: locateAddr }: Row) => (lng ? { lng, lat, locateAddr, ...NO_PLACE } : {})
const DISTRICT = ['区域主管审批', '大区经理审批']

/** What can be put to approval, who decides, and what agreeing and refusing does to the record. */
export const APPROVALS = {
  newOutlet: {
    kind: 'account', page: 'store', stations: ['区域主管审批'],
    // A position that was proposed by itself is decided on by itself.
    agreed: (outlet, _, { store }) => ({ acctStatus: 'Y', ...(!runningFlow(store, outlet.id, 'place') && takePlace(outlet)) }),
    refused: becomes({ acctStatus: 'NEW' }),
  },
  /** The flow holds what was asked for, and the status that the account had. */
  store: {
    kind: 'account', page: 'store', stations: DISTRICT,
    agreed: (_, { changes }) => changes as object, refused: (_, { changes }) => ({ acctStatus: (changes as Row).acctStatus }),
  },
  closing: { kind: 'account', page: 'store', stations: DISTRICT, agreed: becomes({ acctStatus: 'N' }), refused: becomes({ acctStatus: 'Y' }) },
  place: {
    kind: 'account', page: 'address', stations: ['区域主管审批'], agreed: takePlace, refused: becomes(NO_PLACE),
  },
  dealer: { kind: 'account', page: 'dealer', stations: ['大区经理审批'], agreed: becomes({ acctStatus: 'NORMAL' }), refused: becomes({ acctStatus: 'Prospect' }) },
  partnerStore: { kind: 'account', page: 'shop', stations: ['大区经理审批'], agreed: becomes({ acctStatus: 'NORMAL' }), refused: becomes({ acctStatus: 'Application' }) },
  organisation: {
    kind: 'org', page: 'org', stations: ['上级审批'],
    agreed: ({ orgTempLng: orgLng, orgTempLat: orgLat }) => ({ orgLng, orgLat, orgPstAppStatus: 'Approvaled' }), refused: becomes({ orgPstAppStatus: 'Reject' }),
  },
  leave: { kind: 'attendance', page: 'leave', stations: ['上级审批'], agreed: becomes({ status: 'Approved' }), refused: becomes({ status: 'Refused' }) },
  visitPlan: {
    kind: 'visitPlan', page: 'plan', stations: ['上级审批'],
    agreed(plan, _, { store }) {
      for (const visit of plan.visits as Row[]) store.put('visit', visit)
      return { planStatus: 'Approved' }
    },
    refused: becomes({ planStatus: 'Refused' }),
  },
  cost: { kind: 'costApply', page: 'cost', stations: ['区域主管审批'], agreed: becomes({ status: '通过' }), refused: becomes({ status: '已拒绝' }) },
  credit: { kind: 'creditApply', page: 'credit', stations: ['上级审批'], agreed: becomes({ isApply: '已通过' }), refused: becomes({ isApply: '未通过' }) },

  order: {
    kind: 'order', page: 'order', stations: ['业务代表审批'],
    // Its dealer may have taken it on meanwhile.
    agreed: ({ orderStatus, submitDate }, _, { clock }) =>
      ({ flowStatus: 'End', ...(orderStatus === 'New' && { orderStatus: 'Submitted', submitDate: submitDate || clock.text() }) }),
    refused: becomes({ flowStatus: 'End' }),
  },
  directOrder: {
    kind: 'directOrder', page: 'direct', stations: ['门店负责人审批'],
    agreed: (_order, _flow, { clock }) => ({ status: 'Submitted', confirmTime: clock.text() }), refused: becomes({ status: 'New', submitTime: '' }),
  },
  purchase: {
    kind: 'purchaseOrder', page: 'purchase', stations: ['业务代表审批'],
    // Made smaller meanwhile, it may have gone through without anybody's word.
    agreed: (order, _, call) => (order.orderCode ? {} : accept(order, call)), refused: ({ orderCode }) => (orderCode ? {} : { status: 'To Be Submitted' }),
  },
  opty: { kind: 'opty', page: 'opty', stations: ['上级审批', '复核'], asks: true, agreed: becomes({ status: 'Committed' }), refused: becomes({ status: '已拒绝' }) },
  quote: { kind: 'quote', page: 'quote', stations: ['上级审批'], agreed: becomes({ quoteStatus: '已批准' }), refused: becomes({ quoteStatus: '已拒绝' }) },
  agreement: {
    kind: 'agreement', page: 'agreement', stations: ['上级审批', '复核'], asks: true, agreed: becomes({ status: 'Signed' }),
    refused: becomes({ status: 'New' }),
  },
  service: { kind: 'serviceReg', page: 'service', stations: ['上级审批'], asks: true, agreed: becomes({ status: 'Process' }), refused: becomes({ status: 'Discuss' }) },
} satisfies Record<string, Approval>

const approvalOf = ({ approval }: Row): Approval => APPROVALS[approval as keyof typeof APPROVALS]
const nodeOf = ({ approvalId, station }: Row) => `${String(approvalId)}-${Number(station) + 1}`

/** The record that a flow is about, unless it has been deleted since. */
export const recordOf = (flow: Row, store: Store): Row | undefined => store.get(approvalOf(flow).kind, flow.flowObjId)

interface Start {
  approval: keyof typeof APPROVALS
  title: string
  /** Id of the record under approval. */
  record: string
  by: { id: string; name: string; postnId: string }
  at: string
  /** Who decides first; without him, whoever stands above. */
  approverId?: string | undefined
  /** What is asked for, where the record doesn't say so itself. */
  changes?: object
}

export const isRunning = ({ flowStatus }: Row): boolean => flowStatus === 'Running'
/** The flow that a record is in, of any approval or of one. */
export const runningFlow = (store: Store, record: unknown, approval?: string): Row | undefined =>
  store.find('approvalFlow', (flow) => flow.flowObjId === record && isRunning(flow) && (!approval || flow.approval === approval))

/** Ends the flow of a record that is no longer what was put to approval. Whoever has it open is told when he decides. */
export function withdrawFlow(store: Store, record: unknown, approval?: string): void {
  const flow = runningFlow(store, record, approval)
  if (flow) store.update('approvalFlow', flow.id, { flowStatus: 'End', isWithdrawn: true })
}

/**
 * Files a flow, by one call wherever something is submitted. It waits for its approver until it has ended; `APPROVALS` says
 * what happens then. A record that is submitted again while its flow runs begins a new one.
 */
export function startFlow(store: Store, id: string, { approval, title, record, by, at, approverId, changes }: Start): Row {
  const { page, stations } = APPROVALS[approval]
  withdrawFlow(store, record, approval)
  return store.put('approvalFlow', {
    id, approval, approvalId: `AP-${approval}`, station: 0,
    flowObjId: record, flowName: title, flowStatus: 'Running', flowStartPsnName: by.name, flowNodeStart: at,
    appShowUrl: `html/approval/approval.${page}.detail`, allowTransfer: 'Y',
    ...(stations.length > 1 ? { allowEnd: 'Y', appOperateUrl: 'html/approval/approval.end.operate' } : { allowEnd: 'N', appOperateUrl: '' }),
    // Nobody stands above the head of the firm.
    approverId: approverId ?? approversAbove(store, by.postnId)[0]?.emp.id ?? by.id,
    postnId: by.postnId, createdBy: by.id, created: at, ...(changes && { changes }),
  })
}

/** Fields that each save sets by itself. */
const STAMPS = ['lastUpdated', 'lastUpdatedBy', 'submitDt', 'optyTotalAmount']
const contentOf = (row: Row) => JSON.stringify(Object.entries(row).filter(([name, value]) => !STAMPS.includes(name) && (value ?? '') !== '').sort())

/**
 * For records that can be changed while they wait: nobody agrees to what he hasn't seen. Their flow goes on as another one,
 * which begins again with whoever has agreed first. Without `old` the record counts as changed.
 */
export function renewFlow(row: Row, { store, user, clock }: Call, old?: Row, approval?: string): void {
  const former = runningFlow(store, row.id, approval)
  if (!former || former.approverId === user.id || (old && contentOf(old) === contentOf(row))) return
  withdrawFlow(store, row.id, String(former.approval))
  const steps = store.list('approvalFlowRecord').filter(({ flowId }) => flowId === former.id)
  const first = steps.find(({ approvalNodeId }) => approvalNodeId === nodeOf({ ...former, station: 0 }))
  const again = first && { station: 0, approverId: first.approvalPsnId, flowNodeStart: clock.text() }
  const { id: flowId } = store.put('approvalFlow', { ...former, ...again, id: newId() })
  // What was agreed to was something else: it is still told, and finishes no station any more.
  for (const { id } of steps) store.update('approvalFlowRecord', id, { flowId, ...(first && { approvalNodeId: '' }) })
}

/** Puts a record of the user's to approval. */
export function submitForApproval(
  approval: Start['approval'], title: string, record: string, { store, user, clock }: Call, more: Pick<Start, 'approverId' | 'changes'> = {},
): Row {
  const by = { id: user.id, name: user.name, postnId: user.postn_id }
  return startFlow(store, newId(), { approval, title, record, by, at: clock.text(), ...more })
}

/** Asks the phone to let the user say who decides. */
export const askApprover = (type: string, station: number, { user }: Call): Answer =>
  bare({ success: false, mustSelectUser: true, type, userId: user.id, nodeId: `AP-${type}-${station + 1}`, message: '请选择审批人员' })

/** Saves a record and puts it to the approver whom the user has chosen; until he has, the answer asks him. */
export function submitToChosen(approval: 'opty' | 'agreement' | 'service', call: Call, title: (row: Row) => string, save: (sent: Row) => Row): Row | Answer {
  const { userId: approverId, ...sent } = call.body
  const chosen = approversAbove(call.store, call.user.postn_id).find(({ emp }) => emp.id === approverId)
  if (!chosen) return askApprover(approval, 0, call)
  return call.store.transaction(() => {
    const row = save(sent as Row)
    submitForApproval(approval, title(row), row.id, call, { approverId: chosen.emp.id })
    return change(APPROVALS[approval].kind, row.id, {}, call, true)!
  })
}

/** Files what somebody did in a flow. What finishes no station stands for none. */
function note(flow: Row, approvalOpera: string, approvalView: unknown, { store, user, clock }: Call, approvalNodeId = nodeOf(flow)): void {
  const now = clock.text()
  store.put('approvalFlowRecord', {
    id: newId(), flowId: flow.id, approvalNodeId, approvalEnd: now, approvalPsnId: user.id, approvalPsnName: user.name,
    approvalOpera, approvalView: String(approvalView ?? ''), created: now,
  })
}

/** Ends a flow, and does to its record what was decided. */
export function conclude(flow: Row, verdict: Verdict, view: unknown, call: Call, operation = verdict === 'agreed' ? '同意' : '拒绝'): void {
  const { store } = call
  store.transaction(() => {
    const record = recordOf(flow, store)!
    const changes = approvalOf(flow)[verdict](record, flow, call)
    const before = Object.fromEntries(Object.keys(changes).map((field) => [field, record[field]]))
    change(approvalOf(flow).kind, record.id, changes, call, true)
    note(flow, operation, view, call)
    store.update('approvalFlow', flow.id, { flowStatus: 'End', before })
  })
}

/** Ends the flow of a record that was decided on in its own module. */
export function concludeElsewhere(recordId: string, verdict: Verdict, call: Call): void {
  const flow = runningFlow(call.store, recordId)
  if (flow) conclude(flow, verdict, '', call)
}

/** Agrees at one station, and hands on to the next. Answers who could decide there when it has to be said and `nextId` doesn't. */
export function agree(flow: Row, view: unknown, call: Call, nextId?: unknown): 'asks' | undefined {
  const { store, user, clock } = call
  const { stations, asks } = approvalOf(flow)
  const station = Number(flow.station) + 1
  const people = asks ? approversAbove(store, user.postn_id) : approversAbove(store, String(flow.postnId)).slice(station, station + 1)
  const others = people.filter(({ emp }) => ![user.id, flow.createdBy].includes(emp.id))
  if (station >= stations.length || !others.length) return void conclude(flow, 'agreed', view, call)
  const next = asks ? others.find(({ emp }) => emp.id === nextId) : others[0]
  if (!next) return 'asks'
  store.transaction(() => {
    note(flow, '同意', view, call)
    store.update('approvalFlow', flow.id, { station, approverId: next.emp.id, flowNodeStart: clock.text() })
  })
}

/** Lets somebody else decide in the user's place. */
export function handOver(flow: Row, toId: unknown, view: unknown, call: Call): void {
  const { store, user, clock } = call
  const to = store.get('emp', toId)
  if (!to || to.emp_type !== 'INNER_EMP') return refuse('：请选择公司员工')
  if ([user.id, flow.createdBy].includes(to.id)) refuse(to.id === user.id ? '：不能转送给自己' : '：不能转送给申请人')
  store.transaction(() => {
    note(flow, `转送${to.name}`, view, call, '')
    store.update('approvalFlow', flow.id, { approverId: to.id, flowNodeStart: clock.text() })
  })
}

/** Whether the user has decided in a flow. */
export const hasDecided = (flow: Row, { store, user }: Pick<Call, 'store' | 'user'>): boolean =>
  Boolean(store.find('approvalFlowRecord', (step) => step.flowId === flow.id && step.approvalPsnId === user.id))

/** A flow is for whoever decides in it, has done so, or has started it. */
export const concernsUser = (flow: Row, call: Pick<Call, 'store' | 'user'>): boolean =>
  [flow.approverId, flow.createdBy].includes(call.user.id) || hasDecided(flow, call)

/** Whether such a flow is about the record: then the user may look at it, whoever it belongs to. */
export const isUnderReview = (recordId: string, call: Pick<Call, 'store' | 'user'>): boolean =>
  call.store.list('approvalFlow').some((flow) => flow.flowObjId === recordId && concernsUser(flow, call))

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
