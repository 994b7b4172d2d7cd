/*
 * Plans coachings for each pair in a table over a range of days, with their participants, and
 * carries out those whose day has passed. Carrying out means signing in and out at up to two
 * visits, filling in the first step of the visit set and then settling the coaching. Visits, visit
 * sets and employees must therefore be stored before.
 */
import { accompanies } from '../coachings.ts'
import { settle } from '../signs.ts'
import type { Row, Store } from '../store.ts'
import type { Seeder } from './world.ts'

/** Who accompanies whom, and who else takes part, by their positions. */
const COACHINGS = [
  ['POS-NJ', 'POS-NJ-11', ['POS-NJ-KA']],
  ['POS-JS', 'POS-NJ-21', ['POS-NJ', 'POS-NJ-11']],
] as const

/**
 * Offsets from today, both included: 13 days with two coachings each.
 */
const [FIRST, LAST] = [-3, 9]

/** What the coach leaves behind at an outlet: when he came and went, and how he found the visitor's skills. */
function carryOut(store: Store, coaching: Row, visit: Row, hour: number): void {
  const { id: assistId, createdBy, postnId, orgId, schedule } = coaching
  const { id: visitId, acctId } = visit
  const owner = { createdBy, postnId, orgId, created: `${String(schedule)} ${hour}:30:00` }
  // For hour 10 the coach arrives at 10:05 and leaves at 10:30. Each sign is an attendance record
  // and a visitSign that points to it by signId.
  for (const [signType, type, minute] of [['signIn', 'visit sign', '05'], ['signOut', 'visit sign out', '30']]) {
    const signId = `${String(assistId)}-${String(visitId)}-${signType}`
    store.put('attendance', { id: signId, ...owner, userId: createdBy, type, status: 'Inrange', signDate: `${String(schedule)} ${hour}:${minute}` })
    store.put('visitSign', { id: `VS-${signId}`, ...owner, visitId, assistId, signId, signType, setId: '' })
  }
  const acctType = store.get('account', acctId)?.acctType
  const set = store.find('visitSet', (row) => row.visitType === 'Assistance' && row.acctType === acctType)!
  const [step] = set.steps as Row[]
  // Details hang on the step's stepId, while the answers below refer to its id; the two must not
  // be mixed up.
  for (const { id, content } of store.list('visitStepDetail').filter(({ headId }) => headId === step!.stepId)) {
    store.put('visitData', {
      id: `${String(assistId)}-${String(visitId)}-${id}`, ...owner, assistId, visitId, visitSetId: set.id, visitStepId: step!.id, visitStepDetailId: id,
      stepType: content, ...(content === 'Judge' ? { judge: 'Y' } : { mark: '4' }),
    })
  }
  // Comes last, when the signs and answers of this visit are stored.
  settle(store, { assistId })
}

/** Coachings of the days around today, each planned once: an old data file still has some to carry out. */
export const planCoachings: Seeder = ({ store, day, past }) => {
  const holder = (postnId: string) => {
    const postn = store.get('postn', postnId)!
    const { id, name } = store.find('emp', ({ postns }) => postns[0] === postnId)!
    return { id, name, postnId, postnName: postn.postnName, orgId: postn.orgId, orgName: store.get('org', postn.orgId)?.name }
  }
  for (let offset = FIRST; offset <= LAST; offset++) {
    for (const [by, whom, others] of COACHINGS) {
      const schedule = day(offset)
      const id = `CO-${by}-${schedule}`
      // The id holds coach and date, so a second run adds only the missing days. A coaching found
      // here is not carried out either, even if its day has passed since.
      if (store.get('coaching', id)) continue
      const [coach, coached] = [holder(by), holder(whom)]
      const made = { createdBy: coach.id, created: past(7, '18:00') }
      // The assister fields describe the person being coached; the coach is createdBy. The shared
      // assistedId ties the participants to the coaching.
      const coaching = store.put('coaching', {
        id, assistedId: `${id}-P`, ...made, postnId: by, orgId: coach.orgId, visitType: 'Assistance', visitDec: '', isTemp: 'N', acctId: '',
        status: 'notVisit', schedule, startDt: '', endDt: '', assisterId: coached.id, assisterName: coached.name, assisterPostnId: whom,
        assisterPostnName: coached.postnName, assisterOrgId: coached.orgId, assisterOrgName: coached.orgName,
      })
      for (const other of others.map(holder)) {
        store.put('coachingParticipant', {
          id: `${id}-${other.postnId}`, assistedId: `${id}-P`, ...made, postnId: other.postnId, participantsId: other.id, participantsName: other.name,
          participantsPostnName: other.postnName, orgId: other.orgId, participantsOrgName: other.orgName,
        })
      }
      // Today's and later ones stay notVisit.
      if (offset >= 0) continue
      // The first visit gets hour 10 and the second 11, so the coach's times do not overlap.
      store.list('visit').filter((visit) => accompanies(coaching, visit)).slice(0, 2).forEach((visit, at) => carryOut(store, coaching, visit, 10 + at))
    }
  }
}
