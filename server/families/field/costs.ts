/*
 * Serves applications for what is paid at outlets, the rules for reporting on them, and the
 * reports with their data. Reading mostly depends on reaching the outlet; writing depends on the
 * position that began the report. A report is made from an application, begun with a rule, filled
 * with data for the steps of that rule, and ended once the required steps hold something.
 * Beginning must therefore come before data and before the end. Repeated inserts and starts answer
 * with the stored report, so a client can send them again.
 */
import type { Call } from '../../call.ts'
import { date, dateTime } from '../../clock.ts'
import { refuse } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import { hasPhotos } from '../../photos.ts'
import { follows } from '../../rights.ts'
import { refuseTaken } from '../../saving.ts'
import { accountOwner, inScope } from '../../scope.ts'
import { reaches, type Selection } from '../../selection.ts'
import type { Row } from '../../store.ts'
import { ofOwnVisit } from './visits.ts'

/** Whoever may see an outlet sees what the firm pays for there, and what was reported of it. */
const atOutlet = (field: string) => (row: Row, call: Call): boolean => {
  // A row whose outlet is not in the store is visible to nobody. The security parameter of the
  // request goes into the decision too.
  const outlet = call.store.get('account', row[field])
  return Boolean(outlet) && reaches(accountOwner, call, call.params.security)(outlet!)
}

/** Not ended yet; clients ask for it by an empty date. */
const isRunning = (row: Row, { clock }: Call) => String(row.activityEndDate) >= date(clock.now())

/** An application lies where its outlet does, also when that was located later. */
const placed = (row: Row, { store }: Call) => {
  // The position is looked up at each listing and not kept in the application; without an outlet
  // both values are undefined.
  const outlet = store.get('account', row.linkStoreId)
  return { ...row, lng: outlet?.lng, lat: outlet?.lat }
}

const applications: Selection = {
  kind: 'costApply',
  match: ['linkStoreId', 'province', 'city', 'district'],
  where: atOutlet('linkStoreId'),
  filters: {
    // An empty date arrives as the text 'null'. For either filter it then keeps what ends today or
    // later, so the start date is not looked at; another value must equal the date exactly.
    activityStartDate: (row, day, call) => (day === 'null' ? isRunning(row, call) : row.activityStartDate === day),
    activityEndDate: (row, day, call) => (day === 'null' ? isRunning(row, call) : row.activityEndDate === day),
  },
  search: ['activityName', 'id', 'acctAgencyName'],
  sort: '-activityStartDate',
  map: placed,
}

/** The position that began a report answers for it. */
const isOwn = (row: Row, { store, user }: Call) => inScope(store, user, 'my')(row)
/**
 * Data rows carry no owner that counts here; their feedbackId leads to the report, which is judged
 * by position for writing and, in the next line, by outlet for reading.
 */
export const ofOwnFeedback = follows('costFeedback', 'feedbackId', isOwn)
export const ofSeenFeedback = follows('costFeedback', 'feedbackId', atOutlet('storeId'))

/**
 * A report that is missing and one of another position give the same message, so the answer does
 * not reveal which ids exist.
 */
function ownFeedback(call: Call, id: unknown): Row {
  const feedback = call.store.get('costFeedback', id)
  return feedback && isOwn(feedback, call) ? feedback : refuse('反馈不存在或不属于当前用户')
}

/** Reports are made on the day itself; only within an audit there is time. */
function mustBeOfToday({ created, inspectId }: Row, { clock }: Call): void {
  // '2024-03-05 10:00:00' is cut to '2024-03-05' and compared with the server's day. A report with
  // an inspectId skips the comparison.
  if (!inspectId && String(created).slice(0, 10) !== date(clock.now())) refuse('只能进行当天的反馈')
}

/** Photos taken for a report may arrive after its day, and while the user works in another position. */
function isLatePhoto({ id, feedbackId, dataType, dataContent }: Row, { store, user }: Call): boolean {
  const feedback = store.get('costFeedback', feedbackId)
  // Ownership goes by the person here, not the position. The id must be new, so this exception can
  // add a photo but not overwrite stored data, and the report must have been begun.
  return dataType === 'Photo' && dataContent === 'Y' && !store.get('costData', id) && feedback?.createdBy === user.id && Boolean(feedback.startDate)
}

function begin(call: Call): Row {
  const { store, user, body, clock } = call
  const { id, applyId, feedbackType, visitId = '', inspectId } = body
  // This comes first so that an insert sent twice returns the report unchanged, even if it has
  // moved on since. The id of somebody else's report is refused.
  if (store.get('costFeedback', id)) return ownFeedback(call, id)
  const apply = store.get('costApply', applyId)
  if (!id || !apply || !atOutlet('linkStoreId')(apply, call)) return refuse('费用申请不存在或无权查看')
  // An audit takes precedence over a visit, and whichever is given must be the user's own. With
  // neither, the report stands without a visit.
  const visit = inspectId || visitId
  if (visit && !ofOwnVisit({ id, visitId: visit }, call)) refuse('拜访不存在或不属于当前用户')
  refuseTaken(id, call)
  // Status, outlet and names come from the application and the session, so values sent for them
  // have no effect.
  return store.put('costFeedback', {
    id, applyId, feedbackType, visitId, ...(inspectId ? { inspectId } : {}), status: 'New',
    storeId: apply.linkStoreId, applyName: apply.activityName, acctAgencyName: apply.acctAgencyName, dataDealer: apply.acctParentId, acctType: apply.acctClass,
    postnId: user.postn_id, orgId: user.org_id, createdBy: user.id, empName: user.name, created: clock.text(),
  })
}

/** Clients send the moment; records carry the time of day. */
function timeOf(sent: unknown): string {
  // Made into text first, a missing or null moment is unreadable and refused; new Date(null) would
  // give 1970 instead.
  const at = new Date(String(sent))
  return Number.isNaN(at.getTime()) ? refuse('时间格式不正确') : dateTime(at)
}

/** A report moves on: it is begun, or ended at the outlet or away from it. Begun twice, it began the first time. */
function move(call: Call): Row {
  const { store, body } = call
  const feedback = ownFeedback(call, body.id)
  const { id, startDate, status } = feedback
  // Only FeedbackOver closes a report. After FeedbackFailure it can be ended again, in either way.
  if (status === 'FeedbackOver') refuse('反馈已结束，不能再修改')
  // Placed before the check of the day, so a start sent again on a later day still gets its
  // answer. The first start time and the present status stay.
  if (startDate && body.status === 'Feedbacking') return feedback
  mustBeOfToday(feedback, call)
  if (body.status === 'Feedbacking') {
    // The rule is fixed together with the start; the end is later measured by this stored rule,
    // not by one named in the closing request.
    const rule = store.get('costRule', body.ruleId) ?? refuse('反馈规则不存在')
    return store.update('costFeedback', id, { ruleId: rule.id, startDate: timeOf(body.startDate), status: body.status })!
  }
  if (!['FeedbackOver', 'FeedbackFailure'].includes(String(body.status))) refuse('反馈状态不正确')
  if (!startDate) refuse('反馈尚未开始')
  // A start date implies a stored rule id, as both are written in one update. A required step
  // blocks the end while it has neither content nor a photo.
  const lacks = stepsOf(store.get('costRule', feedback.ruleId)!, id, call).some((step) => step.requiredFlag === 'Y' && step.dataFlag === 'N')
  if (lacks) refuse('有必须完成步骤尚未完成')
  return store.update('costFeedback', id, { endDate: timeOf(body.endDate), status: body.status })!
}

/** The steps of a rule with what they hold for a report. */
function stepsOf({ steps }: Row, feedbackId: string, { store }: Call): Row[] {
  const data = store.list('costData').filter((row) => row.feedbackId === feedbackId)
  return (steps as Row[]).map((step) => {
    const rows = data.filter(({ stepId }) => stepId === step.id)
    const hasImage = rows.some(({ id }) => hasPhotos(store, id))
    // A photo alone fills a step. Of contents, just null, undefined and the empty text count as
    // nothing, so 0 would count. A row with empty content and a photo gives Y and Y; content 'Y'
    // without a photo gives Y and N.
    const hasData = hasImage || rows.some(({ dataContent }) => (dataContent ?? '') !== '')
    return { ...step, dataFlag: hasData ? 'Y' : 'N', imageFlag: hasImage ? 'Y' : 'N' }
  })
}

function ruleFor(rule: Row | undefined, call: Call): object | undefined {
  // The report is checked before the rule, so an unknown rule id gives undefined only to somebody
  // who may see the report.
  const feedback = call.store.get('costFeedback', call.params.feedbackId)
  if (!feedback || !atOutlet('storeId')(feedback, call)) return refuse('反馈不存在或无权查看')
  return rule && { ...rule, steps: stepsOf(rule, feedback.id, call), startTime: feedback.startDate ?? '', endTime: feedback.endDate ?? '' }
}

/** What the firm pays for at outlets, and the reports on it. */
export const costs: Family = (api) => {
  api.list('/qz/costApply/queryByExamplePage', applications)
  api.all('/qz/costApply/queryAll', applications)

  api.list('/qz/costFeedback/queryByExamplePage', {
    kind: 'costFeedback', match: ['applyId', 'storeId'], where: atOutlet('storeId'), search: ['empName', 'id'], sort: '-created',
  })
  api.all('/qz/costFeedback/queryAll', { kind: 'costFeedback', scope: true, match: ['applyId', 'visitId', 'inspectId'] })
  api.all('/qz/costFeedback/queryFeedbacking', { kind: 'costFeedback', where: (row, call) => row.status === 'Feedbacking' && isOwn(row, call) })
  api.post('/qz/costFeedback/insert', begin)
  api.post('/qz/costFeedback/update', move)

  api.get('/qz/costRule/queryCostRule', (call) => {
    const { subjectName, marketingCenter } = call.params
    const rule = call.store.find('costRule', (row) => row.subjectName === subjectName && row.marketingCenter === marketingCenter)
    // Without a matching rule the answer is an empty list, and the report is not checked at all.
    return rule ? [ruleFor(rule, call)] : []
  })
  api.get('/qz/costRule/queryById', (call) => ruleFor(call.store.get('costRule', call.params.id), call))

  api.all('/qz/costData/queryStepDetail', { kind: 'visitStepDetail', where: (row, { params }) => row.headId === params.headId, sort: 'seq' })
  api.all('/qz/costData/queryAllStepContent', {
    kind: 'costData',
    // The first condition picks the report asked for, the second makes sure that the user reaches
    // its outlet.
    where: (row, call) => row.feedbackId === call.params.feedbackId && ofSeenFeedback(row, call),
    match: ['ruleId', 'stepId'],
    sort: 'created',
  })
  api.save('/qz/costData/batchUpsert', {
    kind: 'costData',
    // The second way in is needed after a change of position, when the report no longer counts as
    // the user's own.
    scope: (row, call) => ofOwnFeedback(row, call) || isLatePhoto(row, call),
    check(row, call, old) {
      // A late photo must leave here: the checks below would refuse it for the other position or
      // the later day.
      if (isLatePhoto(row, call)) return
      const feedback = ownFeedback(call, row.feedbackId)
      // The report just checked is the one named in the request. Comparing it with the stored row
      // keeps data from being moved from one report to another.
      if (old && old.feedbackId !== feedback.id) refuse('采集数据属于其他反馈')
      mustBeOfToday(feedback, call)
      if (!feedback.startDate) refuse('反馈尚未开始')
    },
  })
}
