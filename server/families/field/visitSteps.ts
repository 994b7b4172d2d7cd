/*
 * Serves the requirement sets of a visit and stores the signs and step data recorded for it. An
 * assistId separates a coach's records from the visitor's, which have an empty one. Clients send
 * an attendance record first, then a visit sign that points to it by signId, then step data, and
 * sign out the same way. Saving a sign, or changing its attendance later, runs settle, and reading
 * a set joins it with the signs and data of the same visit and assistId.
 */
import type { Call } from '../../call.ts'
import { accompanies, coachingNow, seesCoaching } from '../../coachings.ts'
import { beside, refuse } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import { hasPhotos } from '../../photos.ts'
import { inScope } from '../../scope.ts'
import { settle, signs } from '../../signs.ts'
import type { Row } from '../../store.ts'
import { moveToToday, ofOwnVisit } from './visits.ts'

/** Steps hold what the visitor entered; what his coach did stands beside it. */
const recordedFor = ({ visitId = '', assistId = '' }: Record<string, string>) => (row: Row) => row.visitId === visitId && (row.assistId ?? '') === assistId

/**
 * Without an assistId the visit itself must be in the user's scope. With one, the coaching must
 * exist, cover this visit and be visible to the user; otherwise the id of an unrelated coaching
 * would open the visit.
 */
function mayLookAt(visit: Row, { store, params, user }: Call): boolean {
  if (!params.assistId) return inScope(store, user, '')(visit)
  const coaching = store.get('coaching', params.assistId)
  return Boolean(coaching) && accompanies(coaching!, visit) && seesCoaching(store, coaching!, user)
}

/** Photos taken during a visit may arrive after it, and while the user works in another position. */
function isLatePhoto(row: Row, { store, user }: Call): boolean {
  const { signIn } = signs(store, row.visitId, row.assistId || '')
  // The photo must not be stored yet, so this exception lets a photo in once but doesn't let it be
  // changed afterwards. The user is matched by the sign-in, as his current position may differ
  // from the visit's.
  return row.photoFlag === 'Y' && !store.get('visitData', row.id) && signIn?.userId === user.id
}

const VALUES = ['selected', 'judge', 'mark', 'amount', 'text']

/** A requirement set with the sign times of the visit that is asked about and what its steps hold. */
function withProgress(set: Row, call: Call): object {
  const { store, params } = call
  const { visitId, assistId = '' } = params
  const visit = store.get('visit', visitId)
  if (visit && !mayLookAt(visit, call)) refuse('无权查看该拜访')
  const { signIn, signOut } = signs(store, visitId, assistId)
  const data = store.list('visitData').filter(recordedFor(params))
  const steps = (set.steps as Row[]).map((step) => {
    const rows = data.filter((row) => row.visitStepId === step.id)
    const hasImage = rows.some((row) => hasPhotos(store, row.id))
    // Null and undefined count as empty, while 0 and 'N' count as entered. A photo is data too, so
    // a step with a photo and no values gets 'Y' for both flags.
    const hasData = hasImage || rows.some((row) => VALUES.some((field) => (row[field] ?? '') !== ''))
    return { ...step, dataFlag: hasData ? 'Y' : 'N', imageFlag: hasImage ? 'Y' : 'N' }
  })
  return { ...set, steps, signInTime: signIn?.signDate ?? '', signOutTime: signOut?.signDate ?? '', signOutStatus: signOut?.status ?? '' }
}

/** The sets that fit a visit: one for its channel comes before one for all. */
function setsFor({ store, params }: Call): Row[] {
  const { queryVisitType, acctType, terminalType = '' } = params
  const channels = (set: Row) => set.terminalTypes as string[]
  // A set without terminal types fits every outlet. Sorting by the number of types, highest first,
  // puts a set for two channels before one with none, and a coach's queryById takes the first.
  return store
    .list('visitSet')
    .filter((set) => set.visitType === queryVisitType && set.acctType === acctType && (!channels(set).length || channels(set).includes(terminalType)))
    .sort((a, b) => channels(b).length - channels(a).length)
}

/** Nobody is at two places at once. Audits may overlap: they are made as the day allows. */
const isUnderWayBeside = ({ postnId, schedule, visitType }: Row) => (one: Row) =>
  visitType !== 'Inspection' && one.status === 'visitting' && one.postnId === postnId && one.schedule === schedule && one.visitType === visitType

/** What is asked for in a visit, and what was entered and signed. */
export const visitSteps: Family = (api) => {
  api.get('/qz/visitExecuteSteps/queryAll', (call) => setsFor(call).map((set) => withProgress(set, call)))
  api.get('/qz/visitExecuteSteps/queryById', (call) => {
    // The set that a visit was begun with is the visitor's. His coach keeps his own.
    const set = call.params.assistId ? setsFor(call)[0] : call.store.get('visitSet', call.params.id)
    return set && withProgress(set, call)
  })
  api.all('/qz/visitExecuteSteps/queryVisitSign', {
    kind: 'visitSign', scope: true, match: ['signType'], where: (row, { params }) => recordedFor(params)(row),
  })
  // The visitor's signs have an empty assistId. Without the test for a non-empty one, a query with
  // an empty assistId would count them.
  api.get('/qz/visitExecuteSteps/queryExistsAssistSign', ({ store, params }) =>
    beside({ total: store.list('visitSign').filter(({ assistId }) => assistId && assistId === params.assistId).length }))
  api.save('/qz/visitExecuteSteps/insertVisitSign', {
    kind: 'visitSign',
    scope: ofOwnVisit,
    check(row, call, old) {
      const { store, user } = call
      const visit = store.get('visit', row.visitId)
      if (!visit || !ofOwnVisit(row, call)) return refuse('拜访不存在或不属于当前用户')
      const record = store.get('attendance', row.signId)
      if (!record || record.userId !== user.id) return refuse('签到记录不存在')
      const { signIn, signOut } = signs(store, visit.id, row.assistId || '')
      // A sign that arrives again under its id stops here; the checks below would refuse it
      // because of its own first arrival.
      if (old) return
      if (row.signType === 'signOut') {
        if (!signIn) refuse('请先签到')
        if (signOut) refuse('该拜访已签退')
        return
      }
      if (signIn) refuse('该拜访已签到')
      // Only a sign-in must be in range. A sign-out has returned above, so one made too far away
      // is stored with its status.
      if (record.status !== 'Inrange') refuse('不在打卡区域范围内')
      // A coach is busy while he has a coaching under way on the visit's day. A visitor is busy
      // while his position has another visit of the same type and day under way.
      const isBusy = row.assistId ? coachingNow(store, user, visit.schedule).length > 0 : store.find('visit', isUnderWayBeside(visit))
      if (isBusy) refuse('请先完成上一个网点的拜访')
    },
    after(row, call) {
      settle(call.store, row)
      // A coach's sign leaves the day of the visit alone; only the visitor's own can move an
      // audit.
      if (!row.assistId) moveToToday(row.visitId, row.schedule, call)
    },
  })

  api.all('/qz/visitStepDetail/queryAll', { kind: 'visitStepDetail', where: (row, { params }) => row.headId === params.headId, sort: 'seq' })
  api.all('/qz/visitDailyData/queryAllStepContent', {
    kind: 'visitData',
    scope: true,
    match: ['visitSetId', 'visitStepId'],
    where: (row, { params }) => recordedFor(params)(row),
    sort: 'created',
  })
  api.save('/qz/visitDailyData/batchUpsert', {
    kind: 'visitData',
    // The check below repeats this exception for late photos: after a change of position
    // ofOwnVisit no longer holds, and either place alone would refuse them.
    scope: (row, call) => ofOwnVisit(row, call) || isLatePhoto(row, call),
    check(row, call, old) {
      const isLate = isLatePhoto(row, call)
      if (!call.store.get('visit', row.visitId) || !(isLate || ofOwnVisit(row, call))) refuse('拜访不存在或不属于当前用户')
      // A stored record stays with its visit and with whoever recorded it. A missing assistId
      // equals an empty one here, so older and newer forms of the visitor's rows match.
      if (old && (old.visitId !== row.visitId || (old.assistId ?? '') !== (row.assistId ?? ''))) refuse('采集数据属于其他拜访')
      const { signIn, signOut } = signs(call.store, row.visitId, row.assistId || '')
      if (!signIn) refuse('请先签到')
      // Only a sign-out in range closes the visit. After one that was out of range, data can still
      // be changed.
      if (signOut?.status === 'Inrange' && !isLate) refuse('拜访已完成，不能修改')
      // The photo takes position and organisation from the sign-in, not from where the user works
      // now. This has to follow the check that there is a sign-in.
      if (isLate) Object.assign(row, { postnId: signIn!.postnId, orgId: signIn!.orgId })
    },
  })

  api.save('/mobile/attendance/upsert', {
    kind: 'attendance',
    check(row, { user }, old) {
      // The stored record is tested as well as the new one, so an attendance of another kind can't
      // be turned into a visit sign by reusing its id.
      if ([row, old ?? row].some(({ type }) => !String(type).startsWith('visit sign'))) refuse('签到类型不正确')
      // This replaces whatever user the client sent; insertVisitSign and isLatePhoto compare
      // against it.
      row.userId = user.id
    },
    after(row, { store }) {
      // On first arrival no sign points to the record yet and nothing happens. When it is sent
      // again with another status or time, the visit has to be settled anew.
      const sign = store.find('visitSign', ({ signId }) => signId === row.id)
      if (sign) settle(store, sign)
    },
  })
  api.get('/mobile/attendance/queryFirstSignForVisit', ({ store, user, params }) => {
    // The exact type leaves sign-outs out. The date is a prefix, so '2030-01-02' matches
    // '2030-01-02 09:00', and without a date all days count.
    const isFirst = ({ type, userId, signDate }: Row) => type === 'visit sign' && userId === user.id && String(signDate).startsWith(params.signDate ?? '')
    return beside({ total: store.list('attendance').filter(isFirst).length })
  })
}
