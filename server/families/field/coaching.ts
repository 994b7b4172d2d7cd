/*
 * Lets a coach plan coachings of people in the organisations below him and name participants, and
 * lets those concerned find them. A participant points to his coaching by assistedId, so the
 * rights on participants depend on that number leading to a single coaching. Saves pass through a
 * check that replaces what the client may not decide. Notices go out when a participant is first
 * saved and when he is removed.
 */
import type { Call } from '../../call.ts'
import { coachingNow, isCoach, isCoached, participantsOf, seesCoaching, takesPart } from '../../coachings.ts'
import { beside, refuse } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import { save, type SaveOptions } from '../../saving.ts'
import { inScope, orgsBelow } from '../../scope.ts'
import type { Selection } from '../../selection.ts'
import type { Row } from '../../store.ts'
import { notify } from '../together/notices.ts'

/** Who asks decides what he gets: his team's coachings, those in which he is coached, or those he takes part in. */
function isAskedFor(coaching: Row, { store, user, params }: Call): boolean {
  // The order decides: participation wins over being coached, and the user's scope applies when
  // neither is asked for. The position sent merely picks the second branch; the comparison is with
  // the session's user.
  if (params.filterType === 'participants') return takesPart(store, coaching, user)
  if (params.assisterPostnId) return isCoached(coaching, user)
  return inScope(store, user, params.security || params.securityModel || '')(coaching)
}

/** Of whatever status: a coaching under way goes on from the same list. */
const coachings: Selection = {
  kind: 'coaching',
  match: ['visitType'],
  filters: { currentDate: 'schedule' },
  where: isAskedFor,
  sort: 'startDt',
  map: (row, { store }) => ({ ...row, ownerName: store.get('emp', row.createdBy)?.name, ownerOrgName: store.get('org', row.orgId)?.name }),
}

function complete(row: Row, call: Call, old?: Row): void {
  const { store, user } = call
  const person = store.get('emp', row.assisterId)
  const postn = store.get('postn', row.assisterPostnId)
  // The check on organisations below looks at the position alone. Without this one, a coach could
  // pair a stranger with a position that he leads.
  if (!person || !postn || !person.postns.includes(postn.id)) return refuse('请选择被协访人')
  if (person.id === user.id || !orgsBelow(store, user.org_id).has(postn.orgId)) refuse('无权协访该人员')
  if (!row.schedule || !row.assistedId) refuse('协访缺少日期或编号')
  // A number nobody uses falls back to the row itself and passes, as does saving the same coaching
  // again. C2 sent with the number of C1 finds C1 and is refused.
  if ((coachingOf(row.assistedId, call) ?? row).id !== row.id) refuse('无权使用该编号')
  // Status and times come from the stored row or start empty, so a request cannot begin or end a
  // coaching by this path.
  const { status, startDt, endDt } = old ?? { status: 'notVisit', startDt: '', endDt: '' }
  Object.assign(row, {
    postnId: user.postn_id, orgId: user.org_id, status, startDt, endDt, visitType: 'Assistance',
    assisterName: person.name, assisterPostnName: postn.postnName, assisterOrgId: postn.orgId, assisterOrgName: store.get('org', postn.orgId)?.name,
  })
}

const coachingOf = (assistedId: unknown, { store }: Call) => store.find('coaching', (row) => row.assistedId === assistedId)

/** The coach alone says who takes part. */
function isOwnParticipant(participant: Row, call: Call): boolean {
  // A number without a coaching gives false, so participants cannot be saved before their coaching
  // exists.
  const coaching = coachingOf(participant.assistedId, call)
  return coaching !== undefined && isCoach(coaching, call.user)
}

export const coaching: Family = (api) => {
  api.list('/qz/visitAssist/queryByExamplePage', coachings)
  api.all('/qz/visitAssist/queryAll', coachings)
  api.save('/qz/visitAssist/insert', { kind: 'coaching', check: complete })

  api.get('/qz/visitAssist/queryAllParticipants', (call) => {
    const found = coachingOf(call.params.assistedId, call)
    return found && seesCoaching(call.store, found, call.user) ? participantsOf(call.store, found) : refuse('协访不存在或无权查看')
  })
  const participant: SaveOptions = {
    kind: 'coachingParticipant',
    scope: isOwnParticipant,
    check: ({ participantsId }, { store }) => void (store.get('emp', participantsId) ?? refuse('参与人不存在')),
    // A stored row means a repeated save, which sends no second notice.
    after: ({ participantsId, pushNote }, call, old) => void (old ?? notify(participantsId, pushNote, call)),
  }
  // Nobody is invited twice.
  api.each('/qz/visitAssist/batchInsertParticipants', (sent, call) => {
    // The pair of coaching and person identifies a participant, not the id sent. If P1 holds the
    // pair and P2 is sent for it, the save goes to P1 and meets it as the old row.
    const isThere = (row: Row) => row.assistedId === sent.assistedId && row.participantsId === sent.participantsId
    return save({ ...sent, id: call.store.find('coachingParticipant', isThere)?.id ?? sent.id }, participant, call)
  })
  api.get('/qz/visitAssist/deleteParticipants', (call) => {
    const row = call.store.get('coachingParticipant', call.params.id)
    // A repeated delete ends here without an error, and before a second notice could go out.
    if (!row) return
    if (!isOwnParticipant(row, call)) refuse('无权删除该参与人')
    call.store.remove('coachingParticipant', row.id)
    notify(row.participantsId, call.params.pushNote, call)
  })

  api.get('/qz/visitAssist/queryExistAssisting', ({ store, user, params }) => beside({ total: coachingNow(store, user, params.currentDate).length }))
}
