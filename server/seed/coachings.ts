import type { Seeder } from './world.ts'

/** Who accompanies whom, and who else takes part, by their positions. */
const COACHINGS = [
  ['POS-NJ', 'POS-NJ-11', ['POS-NJ-KA']],
  ['POS-JS', 'POS-NJ-21', ['POS-NJ', 'POS-NJ-11']],
] as const

const [FIRST, LAST] = [-3, 9]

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
      if (store.get('coaching', id)) continue
      const [coach, coached] = [holder(by), holder(whom)]
      const made = { createdBy: coach.id, created: past(7, '18:00') }
      store.put('coaching', {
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
    }
  }
}
