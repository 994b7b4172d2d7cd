/*
 * Serves the approval pages: lists of flows, the decisions of an approver, and the records that
 * flows are about. Agreeing, refusing, ending and handing over all pass through decide, which
 * loads the flow, makes sure that it still waits for the signed-in user, and only then runs the
 * deed with the comment. When agree answers 'asks', the reply asks for an approver for the next
 * station, so a flow at station 2 asks for station 3. Reading a flow's record doesn't need the
 * user's turn, only that the flow concerns him.
 */
import { agree, askApprover, conclude, concernsUser, handOver, hasDecided, isRunning, isUnderReview, recordOf } from '../../approvals.ts'
import { isBlank } from '../../body.ts'
import type { Call } from '../../call.ts'
import { refuse, refuseChanged, type Answer } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import { SALES_ORDER } from '../../goods.ts'
import { linesOf, type DocumentOptions } from '../../saving.ts'
import { page } from '../../selection.ts'
import type { Row } from '../../store.ts'
import { notify } from './notices.ts'

/** Flows, those that moved last first, without such whose record is gone. */
const flowsWhere = (test: (flow: Row, call: Call) => boolean) => (call: Call) => {
  // The record is looked up before the test runs, so a test may take for granted that the flow
  // still has one.
  const flows = call.store.list('approvalFlow').filter((flow) => !flow.isWithdrawn && recordOf(flow, call.store) && test(flow, call))
  // filter has made a new array, so sorting in place leaves the store's own list as it was.
  // Swapping one and other in the comparison puts the latest flowNodeStart first.
  return page(flows.sort((one, other) => String(other.flowNodeStart).localeCompare(String(one.flowNodeStart))), {}, call)
}

/**
 * Both the pending list and decide use this test, so what a user sees as pending is what he can
 * decide. A flow that has ended waits for nobody, even if approverId still names him.
 */
const waitsFor = (flow: Row, { user }: Call) => isRunning(flow) && flow.approverId === user.id

/** Decides in a flow that waits for the user. */
const decide = (deed: (flow: Row, view: unknown, call: Call) => unknown) => (call: Call) => {
  const { store, params, body } = call
  // The parameters win over the body, and the body counts only where flowId is null or missing
  // there. That lets one handler serve GET and POST.
  const flow = store.get('approvalFlow', params.flowId ?? body.flowId)
  if (!flow || flow.isWithdrawn) return refuseChanged('该申请已被修改，请返回列表重新打开后再审批')
  // Someone who presses twice lands here, because after the first decision the flow has ended or
  // names another approver. hasDecided only picks the wording; the decision is refused either way.
  if (!waitsFor(flow, call)) refuse(hasDecided(flow, call) ? '您已处理过该流程' : '该流程已由他人处理')
  // Flows without a record are missing from the lists, but a page opened earlier can still send
  // their id, so it is checked again before anything is decided.
  if (!recordOf(flow, store)) refuseChanged('所审批的记录已被删除')
  return deed(flow, params.comments ?? body.comments, call)
}

/** Agrees, and asks who decides next where that has to be said. */
const agreed = decide((flow, view, call): Answer | undefined =>
  agree(flow, view, call, call.body.userId) === 'asks' ? askApprover(String(flow.approval), Number(flow.station) + 1, call) : undefined)

/**
 * Ends the flow as agreed at the present station, without asking for a further approver as agreed
 * may do.
 */
function end(flow: Row, view: unknown, call: Call): void {
  if (flow.allowEnd !== 'Y') refuse('当前审批不允许终止')
  conclude(flow, 'agreed', view, call, '批准并终止')
  // otherFlowInfo is optional; the empty object keeps the destructuring from failing, and then no
  // notice goes out.
  const { attr1 } = (call.body.otherFlowInfo ?? {}) as Row
  // Comes after conclude, so that nobody is told of an approval that failed to be concluded.
  if (attr1 === 'Y') notify(flow.createdBy, `您提交的“${String(flow.flowName)}”已批准。`, call)
}

/**
 * Keyed by the flow's approval. A kind without an entry has its record sent without a lines field.
 */
const LINES: Record<string, DocumentOptions['lines']> = {
  purchase: { kind: 'purchaseOrderItem', field: '', head: 'headId' },
  directOrder: { kind: 'directOrderItem', field: '', head: 'headId' },
  order: SALES_ORDER.lines,
}

/** What a flow is about, with its lines, for everybody concerned in it. */
function recordOfFlow(call: Call): object {
  // An unknown flow, one that doesn't concern the user and one whose record is gone all get the
  // same refusal, so the answer doesn't tell which ids exist.
  const flow = call.store.get('approvalFlow', call.params.flowId)
  const record = flow && concernsUser(flow, call) ? recordOf(flow, call.store) : undefined
  if (!flow || !record) return refuse('记录不存在或无权查看')
  // A flow with approval 'purchase' gets the purchaseOrderItem rows whose headId is the record's
  // id.
  const lines = LINES[String(flow.approval)]
  return lines ? { ...record, lines: linesOf(call.store, lines, record.id) } : record
}

/** The address of an account, with the position that waits for approval. */
function addressUnderReview(call: Call): object {
  const { store, params: { id } } = call
  // Without the check of id, a request that names none would match the first account that has no
  // mainAddrId, since undefined equals undefined.
  const account = store.find('account', ({ mainAddrId }) => Boolean(id) && mainAddrId === id)
  if (!account || !isUnderReview(account.id, call)) return refuse('记录不存在或无权查看')
  const { province, city, district, lng, lat, locateAddr, tempLng, tempLat, tempLocateAddr } = account
  // The order matters: the account's fields come after the address and replace those of the same
  // name. If the address row is missing, the account's fields are still sent.
  return { ...store.get('acctAddress', id), province, city, district, lng, lat, locateAddr, tempLng, tempLat, tempLocateAddr }
}

/** Who has to agree to what, and what came of it. The user is that of the session, whoever the request names. */
export const approvals: Family = (api) => {
  const flow = (name: string) => `/mobile/approvalFlow/${name}`
  api.get(flow('queryApprovalFlowPendList'), flowsWhere(waitsFor))
  api.get(flow('queryApprovalFlowYetList'), flowsWhere(hasDecided))
  api.get(flow('queryApprovalFlowMyList'), flowsWhere(({ createdBy }, { user }) => createdBy === user.id))
  api.all(flow('queryNodeByApprovalId'), { kind: 'approvalNode', where: ({ approvalId }, { params }) => approvalId === params.approvalId, sort: 'seq' })
  api.list('/mobile/approvalFlowRecord/queryByExamplePage', {
    kind: 'approvalFlowRecord', sort: 'approvalEnd',
    // Comparing flowId first means that concernsUser is asked only about the flow in the request.
    where: ({ flowId }, call) => flowId === call.params.flowId && concernsUser(call.store.get('approvalFlow', flowId)!, call),
  })

  api.get(flow('agreeApproval'), agreed)
  api.post(flow('agreeApproval'), agreed)
  // A refusal needs a comment, and the check comes before conclude so that a blank one leaves the
  // flow waiting. Agreeing makes no such demand here.
  api.get(flow('refuseApproval'), decide((row, view, call) => {
    if (isBlank(view)) refuse('请填写审批意见')
    conclude(row, 'refused', view, call)
  }))
  api.post(flow('endApproval'), decide(end))
  // The flow itself must permit the transfer with 'Y'; a missing flag counts as no. The new
  // approver is the userId in the body.
  api.post(flow('goApproval'), decide((row, view, call) => {
    if (row.allowTransfer !== 'Y') refuse('：当前审批不允许转发')
    handOver(row, call.body.userId, view, call)
  }))

  // What the pages of records under approval show.
  api.get(flow('queryRecordByFlowId'), recordOfFlow)
  api.one('/mobile/attendance/queryById', { kind: 'attendance', scope: true })
  api.one('/qz/visitRecords/queryVisitPlanById', { kind: 'visitPlan', scope: true })
  api.get(['/qz/acctAddr/queryById', '/qz/kaAcctAddr/queryById'], addressUnderReview)
}
