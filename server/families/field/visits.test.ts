// @vitest-environment node
import type { FastifyInstance } from 'fastify'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { buildServer } from '../../app.ts'
import { Clock, date } from '../../clock.ts'
import { seed } from '../../seed/index.ts'
import { Store, type Row } from '../../store.ts'
import { signIn } from '../../test.client.ts'

let app: FastifyInstance
beforeAll(async () => void (app = await buildServer({ dataDir: ':memory:', testSwitches: true })))
beforeEach(async () => void (await app.inject({ method: 'POST', url: '/test/reset' })))
afterAll(() => app.close())

async function as(login: string) {
  const { get, post } = await signIn(app, login)
  const today = (query = {}) => get<Row[]>('/qz/visitRecords/queryAll', { currentDate: date(new Date()), securityModel: 'my', ...query })
  // The default id depends only on visit and direction, so a second call acts as a repeat of the
  // first. A test that needs a separate attendance passes its own id.
  const sign = async (visit: Row, signType: 'signIn' | 'signOut', status = 'Inrange', id = `${visit.id}-${signType}-t`) => {
    const type = signType === 'signIn' ? 'visit sign' : 'visit sign out'
    await post('/mobile/attendance/upsert', { id, type, status, signDate: `${date(new Date())} 10:00` })
    return post('/qz/visitExecuteSteps/insertVisitSign', { id: `S-${id}`, visitId: visit.id, signId: id, signType, assistId: '', setId: 'SET-SHOP' })
  }
  const set = async (visit: Row) =>
    (await get<Row & { steps: Row[] }>('/qz/visitExecuteSteps/queryById', { id: 'SET-SHOP', visitId: visit.id })).result
  return { get, post, today, sign, set }
}

test('status, sign times and step flags follow from what was recorded', async () => {
  const { today, sign, set, get, post } = await as('ZHANGWEI')
  // Reads the list afresh without a status filter, so the visit is still found after its status
  // has changed.
  const statusOf = async ({ id }: Row) => (await today()).result.find((row) => row.id === id)!.status
  const [visit, other] = (await today({ status: 'notVisit' })).result as [Row, Row]
  const value = { id: 'D1', visitId: visit.id, visitSetId: 'SET-SHOP', visitStepId: 'SET-SHOP-display', visitStepDetailId: 'display-0', stepType: 'Check', selected: 'N' }
  const save = (row: object) => post('/qz/visitDailyData/batchUpsert', [row])

  expect((await save(value)).success).toBe(false)
  // The visit has no sign-in yet, so it can't be signed out.
  expect((await sign(visit, 'signOut')).success).toBe(false)
  // The id 'far' keeps this failed attempt apart, so the sign-in that follows creates an
  // attendance of its own.
  expect((await sign(visit, 'signIn', 'Outrange', 'far')).success).toBe(false)
  // What a phone sends again is stored once.
  expect([(await sign(visit, 'signIn')).success, (await sign(visit, 'signIn')).success]).toEqual([true, true])
  expect(await statusOf(visit)).toBe('visitting')
  // The other visit has the same position, day and type, so it must wait until the first is signed
  // out.
  expect((await sign(other, 'signIn')).success).toBe(false)
  await save(value)
  await save(value)
  // The answer 'N' is still an answer, so the display step has data; the steps beside it were not
  // touched.
  expect(await set(visit)).toMatchObject({ signOutTime: '', steps: [{ dataFlag: 'N' }, { dataFlag: 'Y', imageFlag: 'N' }, { dataFlag: 'N' }] })

  await sign(visit, 'signOut', 'Outrange')
  // A sign-out that is out of range ends the visit as failed, and a later change to its attendance
  // can still turn that round.
  expect(await statusOf(visit)).toBe('visitFail')
  // This overwrites the attendance behind the stored sign-out: same id, now in range and an hour
  // later.
  await post('/mobile/attendance/upsert', { id: `${visit.id}-signOut-t`, type: 'visit sign out', status: 'Inrange', signDate: `${date(new Date())} 11:00` })
  // The announced status isn't stored. It only has the visit settled again from its signs.
  await post('/qz/visitRecords/updateVisitStatus', { id: visit.id, status: 'visited' })
  expect(await statusOf(visit)).toBe('visited')
  // The time comes from the attendance, so it is the corrected 11:00 and not the first 10:00.
  expect(String((await set(visit)).signOutTime)).toMatch(/ 11:00$/)
  expect((await save({ ...value, selected: 'Y' })).success).toBe(false)

  // A photo may have waited on the phone until the user works in another position.
  const photo = { ...value, id: 'D2', stepType: 'Photo', selected: undefined, photoFlag: 'Y' }
  // From here on the visit belongs to a position that the user doesn't currently hold.
  await post('/mobile/postn/changeLoginPostn', { postnId: 'POS-NJ-12' })
  // D3 is no photo and is refused after the change of position. D2 has the photo flag, is new, and
  // the same user signed in, so it is accepted even though the visit is complete.
  expect([(await save({ ...value, id: 'D3' })).success, (await save(photo)).success]).toEqual([false, true])
  await post('/mobile/postn/changeLoginPostn', { postnId: 'POS-NJ-11' })
  const { result } = await get<Row[]>('/qz/visitDailyData/queryAllStepContent', { visitId: visit.id, visitSetId: 'SET-SHOP', visitStepId: 'SET-SHOP-display' })
  // D1 appears once although it was saved twice, and the refused D3 has left nothing behind.
  expect(result.map(({ id }) => id)).toEqual(['D1', 'D2'])
})

test('a day comes in its order, visits of one status with the latest first', async () => {
  const auditor = await as('LIMING')
  const times = async (query = {}) => (await auditor.today({ visitType: 'Inspection', ...query })).result.map(({ startDt }) => String(startDt))
  // Without a status the list is a plan, ordered by start time; with one, the same order is
  // reversed.
  const [day, ahead] = [await times(), await times({ status: 'notVisit' })]
  expect(day).toEqual([...day].sort())
  // A list of one row would pass the next check in either order.
  expect(ahead.length).toBeGreaterThan(1)
  expect(ahead).toEqual([...ahead].sort().reverse())
})

test('a user sees and changes what is his to see and change', async () => {
  const [visit] = (await (await as('ZHANGWEI')).today({ status: 'notVisit' })).result
  const colleague = await as('SUNLI')
  // Even the widest security model that a client can name here doesn't show him the other
  // position's visits.
  expect((await colleague.today({ securityModel: 'all' })).result.map(({ postnId }) => postnId)).not.toContain('POS-NJ-11')
  expect((await colleague.sign(visit!, 'signIn')).success).toBe(false)
  expect((await colleague.get('/qz/visitExecuteSteps/queryById', { id: 'SET-SHOP', visitId: visit!.id })).success).toBe(false)

  const supervisor = await as('LIMING')
  const team = await supervisor.get<Row[]>('/qz/visitRecords/queryVisitGroup', { currentDate: date(new Date()), security: 'subOrg' })
  expect(team.result.find(({ ownerId }) => ownerId === 'POS-NJ-11')).toMatchObject({ ownerName: '张伟', visitNum: 8 })
  // The supervisor has just seen the team's visits counted, but seeing a visit gives no right to
  // sign it.
  expect((await supervisor.sign(visit!, 'signIn')).success).toBe(false)
})

test('a temporary visit that is sent twice exists once', async () => {
  const { post, today } = await as('ZHANGWEI')
  const before = (await today()).result.length
  const visit = { id: 'T1', acctId: 'DL-01', schedule: date(new Date()), visitType: 'Visit', isTemp: 'Y', visitDec: '临时拜访' }
  await post('/qz/visitRecords/insert', visit)
  // The repeat returns the stored visit. The account type and name were not in what was sent; they
  // are joined from the account.
  expect((await post('/qz/visitRecords/insert', visit)).result).toMatchObject({ acctType: 'Dealer', status: 'notVisit', dotName: '南京金穗食品贸易有限公司' })
  expect((await today()).result).toHaveLength(before + 1)
})

test('an old data file has visits to make again, each once', () => {
  const store = new Store(':memory:')
  const clock = new Clock()
  seed(store, clock)
  const before = store.list('visit').length
  // Thirty days of 86,400,000 ms each take the clock past the visits seeded first, so the next
  // seeding has new days to fill.
  clock.offset = 30 * 86_400_000
  seed(store, clock)
  // New visits are taken to follow the old ones in the list, so what lies beyond the first count
  // was added by the second seeding.
  const ahead = store.list('visit').slice(before)
  // This comes before the status check, which an empty list would pass as well.
  expect(ahead.filter(({ schedule }) => schedule === date(clock.now()))).not.toHaveLength(0)
  expect(ahead.every(({ status }) => status === 'notVisit')).toBe(true)
  seed(store, clock)
  // Seeding a third time at the same clock time adds nothing.
  expect(store.list('visit')).toHaveLength(before + ahead.length)
  store.close()
})
