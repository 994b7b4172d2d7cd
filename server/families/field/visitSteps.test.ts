// @vitest-environment node
import type { FastifyInstance } from 'fastify'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { buildServer } from '../../app.ts'
import { date } from '../../clock.ts'
import type { Row } from '../../store.ts'
import { signIn } from '../../test.client.ts'

let app: FastifyInstance
beforeAll(async () => void (app = await buildServer({ dataDir: ':memory:', testSwitches: true })))
// The tests share one server and its in-memory store. Without this reset, the visits that one test
// leaves under way would change the counts and block the sign-ins of the next.
beforeEach(async () => void (await app.inject({ method: 'POST', url: '/test/reset' })))
afterAll(() => app.close())

const today = date(new Date())
type Set = Row & { steps: Row[] }

async function as(login: string) {
  const { get, post } = await signIn(app, login)
  const visits = async (query: object) => (await get<Row[]>('/qz/visitRecords/queryAll', { securityModel: 'my', ...query })).result
  // The type follows from the end of the id: 'LIMING-7-out' is sent as a sign-out, 'LIMING-7-in'
  // as a sign-in.
  const attend = (id: string, time: string, status = 'Inrange') =>
    post('/mobile/attendance/upsert', { id, status, type: id.endsWith('out') ? 'visit sign out' : 'visit sign', signDate: `${today} ${time}` })
  // The attendance goes first, because insertVisitSign refuses a signId that it can't find. The id
  // holds login, visit and direction, so coach and visitor sign the same visit without overwriting
  // each other. Spreading fields last lets a given assistId replace the empty one.
  const sign = async ({ id: visitId }: Row, signType: 'signIn' | 'signOut', time: string, fields: { status?: string; assistId?: string; schedule?: string } = {}) => {
    const id = `${login}-${visitId}-${signType === 'signIn' ? 'in' : 'out'}`
    await attend(id, time, fields.status)
    return (await post('/qz/visitExecuteSteps/insertVisitSign', { id: `S${id}`, visitId, signId: id, signType, assistId: '', ...fields })).success
  }
  return { get, post, visits, attend, sign }
}

test('what a coach signs and records stays apart from the visit that he accompanies', async () => {
  const [coach, visitor] = await Promise.all(['LIMING', 'ZHANGWEI'].map(as))
  const [coaching] = (await coach!.get<Row[]>('/qz/visitAssist/queryAll', { securityModel: 'my', currentDate: today })).result
  const assistId = coaching!.id
  const [visit, next] = (await visitor!.visits({ currentDate: today, status: 'notVisit', visitType: 'Visit' })) as [Row, Row]
  const { acctType, terminalType = '' } = visit as { acctType?: string; terminalType?: string }
  // Without a setId the route returns a list, of which the first set counts; with one it returns a
  // single set. Both come back in one shape.
  const ask = async (who: typeof coach, setId = '') => {
    const params = { visitId: visit.id, id: setId, queryVisitType: 'Assistance', acctType: String(acctType), terminalType, assistId }
    const { result } = await who!.get<Set | Set[]>(`/qz/visitExecuteSteps/${setId ? 'queryById' : 'queryAll'}`, params)
    return Array.isArray(result) ? result[0] : result
  }
  const count = async (path: string, params: Record<string, string>) => ((await coach!.get(path, params)) as unknown as { total: number }).total
  const open = () => count('/qz/visitAssist/queryExistAssisting', { currentDate: today })

  // The visitor can't sign for his coach.
  expect(await visitor!.sign(visit, 'signIn', '09:00', { assistId })).toBe(false)
  const { id: setId, steps } = (await ask(coach))!
  const value = { id: 'D1', visitId: visit.id, assistId, visitSetId: setId, visitStepId: steps[0]!.id, visitStepDetailId: 'skills-0', stepType: 'Judge', judge: 'Y' }
  const save = async (who: typeof coach, fields = {}) => (await who!.post('/qz/visitDailyData/batchUpsert', [{ ...value, ...fields }])).success
  // The coach has not signed in yet, so there is nothing to record against.
  expect(await save(coach)).toBe(false)
  expect(await coach!.sign(visit, 'signIn', '09:05', { assistId })).toBe(true)
  expect([await open(), await count('/qz/visitExecuteSteps/queryExistsAssistSign', { assistId })]).toEqual([1, 1])
  expect(await coach!.sign(next, 'signIn', '09:06', { assistId })).toBe(false)

  // Also once the visitor has begun with a set of his own.
  expect(await visitor!.sign(visit, 'signIn', '09:10')).toBe(true)
  // D1 is stored under the coaching by the first save. The visitor fails with the coach's assistId
  // because the coaching isn't his, and with an empty one because a stored record can't pass from
  // coach to visitor.
  expect([await save(coach), await save(visitor), await save(visitor, { assistId: '' })]).toEqual([true, false, false])
  // The assistId decides which set comes back, whatever id is asked for: the coach gets the set
  // that fits the visit, with his own sign time.
  expect(await ask(coach, 'SET-SHOP')).toMatchObject({ id: setId, signInTime: `${today} 09:05`, steps: [{ dataFlag: 'Y' }, { dataFlag: 'N' }] })
  const own = (await visitor!.get<Set>('/qz/visitExecuteSteps/queryById', { id: 'SET-SHOP', visitId: visit.id })).result
  // The visitor's set shows his own 09:10, and the coach's D1 raises no dataFlag in it.
  expect([own.signInTime, own.steps.some(({ dataFlag }) => dataFlag === 'Y')]).toEqual([`${today} 09:10`, false])

  // Signed out too far away, then again at the outlet: that changes the attendance alone.
  await coach!.sign(visit, 'signOut', '09:30', { assistId, status: 'Outrange' })
  expect([(await ask(coach))!.signOutStatus, await open()]).toEqual(['Outrange', 0])
  // Sending the same attendance id again changes the record that the stored sign points to, so no
  // second sign-out is inserted.
  await coach!.attend(`LIMING-${visit.id}-out`, '09:40')
  // This id names a coaching. The handler reads no endDt from the body, so the 09:40:00 expected
  // below comes from the attendance.
  expect((await coach!.post('/qz/visitRecords/updateVisitStatus', { id: assistId, endDt: `${today} 09:40` })).success).toBe(true)
  expect((await ask(coach))!.signOutStatus).toBe('Inrange')
  expect(await save(coach)).toBe(false)
  const after = (await coach!.get<Row[]>('/qz/visitAssist/queryAll', { securityModel: 'my', currentDate: today })).result
  expect(after.find(({ id }) => id === assistId)).toMatchObject({ startDt: `${today} 09:05:00`, endDt: `${today} 09:40:00` })
  // The coach has finished, yet the visitor's visit goes on until he signs out himself.
  expect((await visitor!.visits({ currentDate: today, status: 'visitting' })).map(({ id }) => id)).toEqual([visit.id])
})

test('an audit belongs to the day on which it is made, other visits to that for which they are planned', async () => {
  const { visits, sign, post } = await as('WANGFANG')
  const tomorrow = date(new Date(Date.now() + 86_400_000))
  const [audit] = await visits({ currentDate: tomorrow, visitType: 'Inspection' })
  const [guide] = await visits({ currentDate: tomorrow, visitType: 'Guide' })
  const planned = async (visitType: string) => (await visits({ currentDate: tomorrow, visitType })).length
  const before = [await planned('Inspection'), await planned('Guide')]
  // Both sign-ins send today as schedule, but only the audit moves. The guide visit is accepted
  // although the audit is under way, because only visits of the same type block one another.
  expect([await sign(audit!, 'signIn', '10:00', { schedule: today }), await sign(guide!, 'signIn', '10:00', { schedule: today })]).toEqual([true, true])
  // Tomorrow's list loses the audit and keeps the guide visit: with 3 and 2 planned before, 2 and
  // 2 remain.
  expect([await planned('Inspection'), await planned('Guide')]).toEqual([before[0]! - 1, before[1]])
  // A step saved later on tells the day again, before there is a sign-out.
  expect((await post('/qz/visitRecords/updateVisitStatus', { id: audit!.id, schedule: today })).success).toBe(true)
  expect((await visits({ currentDate: today, visitType: 'Inspection', status: 'visitting' })).map(({ id }) => id)).toEqual([audit!.id])
})
