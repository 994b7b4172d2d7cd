import type { Call } from '../../call.ts'
import { date } from '../../clock.ts'
import { accompanies, isCoach, seesCoaching } from '../../coachings.ts'
import { refuse } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import { follows } from '../../rights.ts'
import { refuseTaken, save } from '../../saving.ts'
import { accountOwner, inScope } from '../../scope.ts'
import { page, reaches, select, type Selection } from '../../selection.ts'
import { positionsOf } from '../../session.ts'
import { settle, signs } from '../../signs.ts'
import type { Row } from '../../store.ts'

// How far a visit has come follows from its signs. Clients announce a status; they don't set it.

/** Codes that lists ask for, beside the statuses themselves. */
const STATUS_FILTERS = new Map([
  ['visitFailed', ['visited', 'visitFail']],
  ['notVisitFailed', ['notVisit', 'visitting']],
])

const headers: Selection = {
  kind: 'visit',
  scope: true,
  match: ['visitType', 'postnId', 'acctId'],
  filters: {
    currentDate: 'schedule',
    status: (row, value) => (STATUS_FILTERS.get(value) ?? [value]).includes(String(row.status)),
  },
  map: shown,
}

/** The visits of a coaching, for everybody concerned in it, by how far the coach has come with them. */
const accompanied: Selection = {
  ...headers,
  scope: undefined,
  where(visit, { store, user, params }) {
    const coaching = store.get('coaching', params.assistId)
    if (!coaching || !seesCoaching(store, coaching, user) || !accompanies(coaching, visit)) return false
    const { signIn, signOut } = signs(store, visit.id, coaching.id)
    return (params.isAssistFlag ?? '') === (signOut?.status === 'Inrange' ? 'Y' : signIn ? 'N' : '')
  },
}

/** A header with what the client shows of its account. */
function shown(row: Row, { store }: Pick<Call, 'store'>): Row {
  const account = store.get('account', row.acctId)
  if (!account) return row
  const { acctName, acctType, terminalType, dotGrade, lng, lat, province, city, district, address, acctParentId, acctParentName, orgId } = account
  return {
    ...row, ownerName: store.get('emp', row.createdBy)?.name,
    dotName: acctName, acctName, acctType, terminalType, acctLevel: dotGrade, longitude: lng, latitude: lat,
    province, city, address: `${district ?? ''}${address ?? ''}`, acctParentId, acctParentName, dataDealer: acctParentId, orgId,
  }
}

/** What was done up to today at a dealer and at the outlets that he serves, the latest first. */
function ofDealer(call: Call): Row[] {
  const { store, params: { dataDealer }, clock } = call
  const dealer = store.get('account', dataDealer)
  if (!dealer || !reaches(accountOwner, call)(dealer)) return []
  const today = date(clock.now())
  return store
    .list('visit')
    .filter(({ acctId, schedule }) => String(schedule) <= today && [acctId, store.get('account', acctId)?.acctParentId].includes(dealer.id))
    .map((visit) => ({ ...visit, period: `${String(visit.startDt).slice(0, 16)} - ${String(visit.endDt).slice(11, 16)}` }))
    .sort((a, b) => (a.period < b.period ? 1 : -1))
}

/** A plan goes by its times; visits of one status, the latest first. Lists say which they want. */
function inOrder(rows: Row[], { params }: Call): Row[] {
  const isPlan = params.sortType ? params.sortType === 'notVisit' : !params.status
  const time = ({ signInTime, startDt }: Row) => String((!isPlan && signInTime) || startDt || '')
  const sorted = rows.sort((a, b) => (time(a) < time(b) ? -1 : time(a) > time(b) ? 1 : 0))
  return isPlan ? sorted : sorted.reverse()
}

/** Others may see a visit; whoever makes it changes it and what was recorded for it. */
const isOwn = (visit: Row, { store, user }: Call) => inScope(store, user, 'my')(visit)

function isOfOwnCoaching({ visitId, assistId }: Row, { store, user }: Call): boolean {
  const coaching = store.get('coaching', assistId)
  const visit = store.get('visit', visitId)
  return Boolean(coaching && visit) && isCoach(coaching!, user) && accompanies(coaching!, visit!)
}

/** What a coach records at somebody's visit is his own, and only that. */
export const ofOwnVisit = (row: Row, call: Call): boolean =>
  row.assistId ? isOfOwnCoaching(row, call) : follows('visit', 'visitId', isOwn)(row, call)

function ownVisit(call: Call, id: unknown): Row {
  const visit = call.store.get('visit', id)
  return visit && isOwn(visit, call) ? visit : refuse('拜访不存在或不属于当前用户')
}

/** An audit may be made on another day than planned: it then belongs to that day. */
export function moveToToday(visitId: unknown, schedule: unknown, { store, clock }: Call): void {
  const visit = store.get('visit', visitId)
  if (schedule && visit?.visitType === 'Inspection') store.update('visit', visit.id, { schedule: date(clock.now()) })
}

export const visits: Family = (api) => {
  api.get('/qz/visitRecords/queryByExamplePage', (call) =>
    page(call.params.dataDealer ? ofDealer(call) : inOrder(select(call.params.assistId ? accompanied : headers, call), call), headers, call))
  api.get('/qz/visitRecords/queryAll', (call) => inOrder(select(headers, call), call).map((row) => shown(row, call)))
  api.get('/qz/visitRecords/queryVisitGroup', (call) => {
    const numbers = new Map<string, number>()
    // The day's visits of each, whatever tab the user came from: the list that opens shows them all.
    const day = { ...call, params: { ...call.params, status: '' } }
    for (const { postnId } of select(headers, day)) numbers.set(String(postnId), (numbers.get(String(postnId)) ?? 0) + 1)
    const rows = [...numbers].map(([ownerId, visitNum]) => {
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
    if (known) return shown(ownVisit(call, id), call)
    refuseTaken(id, call)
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
    const { store, user, body } = call
    const coaching = store.get('coaching', body.id)
    if (coaching) return isCoach(coaching, user) ? settle(store, { assistId: coaching.id }) : refuse('协访不属于当前用户')
    const { id: visitId } = ownVisit(call, body.id)
    moveToToday(visitId, body.schedule, call)
    if (!body.status) return
    if (!signs(store, visitId).signOut) refuse('拜访尚未签退')
    settle(store, { visitId })
  })

  // One count of a visit and day, however often it is sent.
  api.post('/mobile/inventory/upsert', (call) =>
    save({ ...call.body, id: `${String(call.body.visitId)}-${String(call.body.inventoryDt)}` }, { kind: 'inventory', scope: ofOwnVisit }, call),
  )
  api.list('/mobile/inventory/queryByExamplePage', { kind: 'inventory', match: ['visitId'], where: (row, call) => ofOwnVisit(row, call) })

  // What else a visit looks up at its outlet.
  api.all('/mobile/directOrder/queryLogisticsLine', {
    kind: 'logisticsLine',
    where: (row, { params }) => row.distributorErpAddrId === params.distributorErpAddrId,
  })
}
