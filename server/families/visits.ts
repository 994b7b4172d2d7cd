/*
 * Runs the field visits: planning them, signing in and out, recording the steps, and listing how
 * far each has come. An attendance record holds the time and the status of a sign, a `visitSign`
 * links it to a visit, and `settle` derives the status of the header from both. So a client
 * uploads the attendance first, then the sign, then the data of the steps, before signing out in
 * range closes the visit. Signs, step data and inventory counts are kept to whoever makes the
 * visit, through `ownVisit` and `ofOwnVisit`.
 */
import { date } from '../clock.ts'
import { beside, refuse } from '../envelope.ts'
import type { Call, Family } from '../family.ts'
import { hasPhotos } from '../photos.ts'
import { follows, save } from '../saving.ts'
import { inScope } from '../scope.ts'
import { page, select, type Selection } from '../selection.ts'
import { positionsOf } from '../session.ts'
import type { Row, Store } from '../store.ts'
import { accountOwner } from './accounts.ts'

// How far a visit has come follows from what was recorded for it: its signs with their attendance records,
// the values of its steps, their photos. Clients announce a status; they don't set it.

/** Codes that lists ask for, beside the statuses themselves. */
const STATUS_FILTERS = new Map([['visitFailed', ['visited', 'visitFail']]])

const headers: Selection = {
  kind: 'visit',
  scope: true,
  match: ['visitType', 'postnId', 'acctId'],
  filters: {
    currentDate: 'schedule',
    // `visitFailed` fits `visited` and `visitFail`; a value that isn't in the map fits only
    // itself.
    status: (row, value) => (STATUS_FILTERS.get(value) ?? [value]).includes(String(row.status)),
  },
  map: shown,
}

/** A header with what the client shows of its account. */
function shown(row: Row, { store }: Pick<Call, 'store'>): Row {
  const account = store.get('account', row.acctId)
  if (!account) return row
  // These are spread after the row, so `orgId` becomes that of the account, not that of the
  // visitor stored with the visit.
  const { acctName, acctType, terminalType, dotGrade, lng, lat, province, city, district, address, acctParentId, acctParentName, orgId } = account
  return {
    ...row, ownerName: store.get('emp', row.createdBy)?.name,
    dotName: acctName, acctName, acctType, terminalType, acctLevel: dotGrade, longitude: lng, latitude: lat,
    province, city, address: `${district ?? ''}${address ?? ''}`, acctParentId, acctParentName, dataDealer: acctParentId, orgId,
  }
}

/** A plan goes by its times; visits of one status, the latest first. Lists say which they want. */
function inOrder(rows: Row[], { params }: Call): Row[] {
  // `sortType` decides when it is there; otherwise a list that asks for no status is a plan.
  const isPlan = params.sortType ? params.sortType === 'notVisit' : !params.status
  // Rows without any time sort as an empty text: first in a plan, last once the order is reversed.
  const time = ({ signInTime, startDt }: Row) => String((!isPlan && signInTime) || startDt || '')
  const sorted = rows.sort((a, b) => (time(a) < time(b) ? -1 : time(a) > time(b) ? 1 : 0))
  return isPlan ? sorted : sorted.reverse()
}

/** The signs of a visit; a coaching has its own beside those of the visitor. */
export function signs(store: Store, visitId: unknown, assistId: unknown = '') {
  // A missing `assistId` counts as an empty one, so the default finds the signs of the visitor
  // himself.
  const rows = store.list('visitSign').filter((row) => row.visitId === visitId && (row.assistId ?? '') === assistId)
  // The sign is only a link; time and status stand in the attendance record.
  const record = (signType: string) => store.get('attendance', rows.find((row) => row.signType === signType)?.signId)
  return { signIn: record('signIn'), signOut: record('signOut'), setId: rows.find((row) => row.signType === 'signIn')?.setId ?? '' }
}

/** Brings a header up to date with its signs. */
export function settle(store: Store, visitId: string): void {
  const { signIn, signOut, setId } = signs(store, visitId)
  // Signing out outweighs signing in: in range gives `visited`, otherwise `visitFail`. With only a
  // sign-in it is `visitting`, with neither `notVisit`.
  const ended = signOut && (signOut.status === 'Inrange' ? 'visited' : 'visitFail')
  // Everything is worked out anew from the records and nothing from the old status, so it can run
  // any number of times.
  store.update('visit', visitId, { status: ended ?? (signIn ? 'visitting' : 'notVisit'), setId, signInTime: signIn?.signDate ?? '' })
}

/** Others may see a visit; whoever makes it changes it and what was recorded for it. */
const isOwn = (visit: Row, { store, user }: Call) => inScope(store, user, 'my')(visit)
export const ofOwnVisit = follows('visit', 'visitId', isOwn)

function ownVisit(call: Call, id: unknown): Row {
  const visit = call.store.get('visit', id)
  return visit && isOwn(visit, call) ? visit : refuse('拜访不存在或不属于当前用户')
}

const VALUES = ['selected', 'judge', 'mark', 'amount', 'text']

/** A requirement set with the sign times of the visit that is asked about and what its steps hold. */
function withProgress(set: Row, { store, params, user }: Call): object {
  const { visitId, assistId = '' } = params
  const visit = store.get('visit', visitId)
  // Only a visit that is stored can be refused; without one the set is still shown.
  if (visit && !inScope(store, user, '')(visit)) refuse('无权查看该拜访')
  const { signIn, signOut } = signs(store, visitId, assistId)
  const data = store.list('visitData').filter((row) => row.visitId === visitId && (row.assistId ?? '') === assistId)
  const steps = (set.steps as Row[]).map((step) => {
    const rows = data.filter((row) => row.visitStepId === step.id)
    const hasImage = rows.some((row) => hasPhotos(store, row.id))
    // Zero counts as recorded, since only missing and empty values are left out. A step with
    // nothing but a photo gets Y for both flags, one with only an amount gets Y and N.
    const hasData = hasImage || rows.some((row) => VALUES.some((field) => (row[field] ?? '') !== ''))
    return { ...step, dataFlag: hasData ? 'Y' : 'N', imageFlag: hasImage ? 'Y' : 'N' }
  })
  return { ...set, steps, signInTime: signIn?.signDate ?? '', signOutTime: signOut?.signDate ?? '', signOutStatus: signOut?.status ?? '' }
}

/** The sets that fit a visit: one for its channel comes before one for all. */
function setsFor({ store, params }: Call): Row[] {
  const { queryVisitType, acctType, terminalType = '' } = params
  const channels = (set: Row) => set.terminalTypes as string[]
  // With no channels a set fits every outlet of its type. The sort puts more channels first, so a
  // set for one channel precedes a set with none.
  return store
    .list('visitSet')
    .filter((set) => set.visitType === queryVisitType && set.acctType === acctType && (!channels(set).length || channels(set).includes(terminalType)))
    .sort((a, b) => channels(b).length - channels(a).length)
}

export const visits: Family = (api) => {
  api.get('/qz/visitRecords/queryByExamplePage', (call) => page(inOrder(select(headers, call), call), headers, call))
  // `select` gives bare rows; `page` applies the `map` of `headers`, here it has to be done by
  // hand.
  api.get('/qz/visitRecords/queryAll', (call) => inOrder(select(headers, call), call).map((row) => shown(row, call)))
  api.get('/qz/visitRecords/queryVisitGroup', (call) => {
    const numbers = new Map<string, number>()
    // The day's visits of each, whatever tab the user came from: the list that opens shows them all.
    const day = { ...call, params: { ...call.params, status: '' } }
    for (const { postnId } of select(headers, day)) numbers.set(String(postnId), (numbers.get(String(postnId)) ?? 0) + 1)
    const rows = [...numbers].map(([ownerId, visitNum]) => {
      // Only the first position of an employee counts, and a position that nobody holds so is
      // listed without a name.
      const holder = call.store.find('emp', (emp) => positionsOf(emp)[0] === ownerId)
      return { id: ownerId, ownerId, ownerName: holder?.name, ownerPostnName: call.store.get('postn', ownerId)?.postnName, visitNum }
    })
    return page(rows, {}, call)
  })
  api.post('/qz/visitRecords/insert', (call) => {
    const { store, user, body, clock } = call
    const { id, acctId, schedule, visitType } = body
    const account = store.get('account', acctId)
    if (!id || !schedule || !account) return refuse('拜访缺少网点或日期')
    if (!inScope(store, user, '', accountOwner)(account)) refuse('无权拜访该网点')
    const known = store.get('visit', id)
    // Sending a visit again changes nothing and returns what is stored, provided it is the user's
    // own.
    if (known) return shown(ownVisit(call, id), call)
    const { visitDec, isTemp } = body
    return shown(
      store.put('visit', {
        id, acctId, schedule, visitType, visitDec, isTemp, startDt: '', endDt: '', status: 'notVisit', setId: '',
        postnId: user.postn_id, orgId: user.org_id, createdBy: user.id, created: clock.text(),
      }),
      call,
    )
  })
  api.post('/qz/visitRecords/updateVisitStatus', (call) => {
    const { id } = ownVisit(call, call.body.id)
    if (!signs(call.store, id).signOut) refuse('拜访尚未签退')
    settle(call.store, id)
  })

  api.get('/qz/visitExecuteSteps/queryAll', (call) => setsFor(call).map((set) => withProgress(set, call)))
  api.get('/qz/visitExecuteSteps/queryById', (call) => {
    const set = call.store.get('visitSet', call.params.id)
    return set && withProgress(set, call)
  })
  api.all('/qz/visitExecuteSteps/queryVisitSign', { kind: 'visitSign', scope: true, match: ['visitId', 'signType', 'assistId'] })
  api.save('/qz/visitExecuteSteps/insertVisitSign', {
    kind: 'visitSign',
    scope: ofOwnVisit,
    check(row, call, old) {
      const { store, user } = call
      const own = ownVisit(call, row.visitId)
      const record = store.get('attendance', row.signId)
      // The attendance must be stored before its sign, and nobody can sign with the record of a
      // colleague.
      if (!record || record.userId !== user.id) return refuse('签到记录不存在')
      const { signIn, signOut } = signs(store, own.id)
      // A sign that is stored already would trip over itself in the checks below, so sending it
      // again stops here.
      if (old) return
      if (row.signType === 'signOut') {
        if (!signIn) refuse('请先签到')
        if (signOut) refuse('该拜访已签退')
        return
      }
      if (signIn) refuse('该拜访已签到')
      // Only signing in needs to be in range; signing out elsewhere is accepted and makes the
      // visit a `visitFail`.
      if (record.status !== 'Inrange') refuse('不在打卡区域范围内')
      // One visit at a time: per position, day and type no second may begin while one is
      // `visitting`.
      const { postnId, schedule, visitType } = own
      const other = store.find('visit', (one) =>
        one.status === 'visitting' && one.postnId === postnId && one.schedule === schedule && one.visitType === visitType)
      if (other) refuse('请先完成上一个网点的拜访')
    },
    // Needs the sign in the store, since `settle` reads it from there.
    after: (row, { store }) => settle(store, String(row.visitId)),
  })

  api.all('/qz/visitStepDetail/queryAll', { kind: 'visitStepDetail', where: (row, { params }) => row.headId === params.headId, sort: 'seq' })
  api.all('/qz/visitDailyData/queryAllStepContent', {
    kind: 'visitData',
    scope: true,
    match: ['visitSetId', 'visitStepId'],
    where: (row, { params }) => row.visitId === params.visitId && (row.assistId ?? '') === (params.assistId ?? ''),
    sort: 'created',
  })
  api.save('/qz/visitDailyData/batchUpsert', {
    kind: 'visitData',
    scope: ofOwnVisit,
    check(row, call, old) {
      const { id, status } = ownVisit(call, row.visitId)
      // Keeps a stored row from moving to another visit by a changed `visitId`.
      if (old && old.visitId !== id) refuse('采集数据属于其他拜访')
      if (status === 'notVisit') refuse('请先签到')
      // Leaves `visitting` and `visitFail` open for data.
      if (status === 'visited') refuse('拜访已完成，不能修改')
    },
  })

  // One count of a visit and day, however often it is sent.
  api.post('/mobile/inventory/upsert', (call) =>
    save({ ...call.body, id: `${String(call.body.visitId)}-${String(call.body.inventoryDt)}` }, { kind: 'inventory', scope: ofOwnVisit }, call),
  )
  api.list('/mobile/inventory/queryByExamplePage', { kind: 'inventory', match: ['visitId'], where: (row, call) => ofOwnVisit(row, call) })

  api.save('/mobile/attendance/upsert', {
    kind: 'attendance',
    // The record belongs to the sender, whatever `userId` he sent; signing relies on that.
    check: (row, { user }) => void (row.userId = user.id),
    after(row, { store }) {
      // On the first upload no sign points here yet. A later change to the record can turn the
      // status of a visit that is signed already.
      const sign = store.find('visitSign', ({ signId }) => signId === row.id)
      if (sign) settle(store, String(sign.visitId))
    },
  })
  const own = (type: string, { store, user }: Call) => store.list('attendance').filter((row) => row.type === type && row.userId === user.id)
  api.get('/mobile/attendance/queryFirstSignForVisit', (call) =>
    beside({ total: own('visit sign', call).filter((row) => String(row.signDate).slice(0, 10) === call.params.signDate).length }))
  api.get('/mobile/attendance/countTimeConflict', (call) => {
    const { startTime = '', endTime = '' } = call.params
    const day = (time: unknown) => String(time).slice(0, 10)
    // Both ends count: leave from the 20th to the 22nd conflicts with a request from the 22nd to
    // the 23rd.
    const overlaps = (row: Row) => day(row.startTime) <= day(endTime) && day(row.endTime) >= day(startTime)
    return beside({ total: own('leave', call).filter(overlaps).length })
  })

  // What else a visit looks up at its outlet.
  api.all('/qz/costApply/queryAll', {
    kind: 'costApply', match: ['linkStoreId'], where: ({ activityEndDate }, { clock }) => String(activityEndDate) >= date(clock.now()),
  })
  api.all('/qz/costFeedback/queryAll', { kind: 'costFeedback', scope: true, match: ['applyId', 'visitId'] })
  api.save('/qz/costFeedback/insert', { kind: 'costFeedback', scope: true })
  api.all('/mobile/directOrder/queryLogisticsLine', {
    kind: 'logisticsLine',
    where: (row, { params }) => row.distributorErpAddrId === params.distributorErpAddrId,
  })
}
