// @vitest-environment node
import type { FastifyInstance } from 'fastify'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { buildServer } from '../../app.ts'
import { date } from '../../clock.ts'
import type { Row } from '../../store.ts'
import { signIn } from '../../test.client.ts'

/**
 * Plays through coachings as the coach, the coached person, a participant and a stranger, over the
 * HTTP paths of one in-memory server. The data is reset before each test, so the first can rely on
 * a coaching it did not make and the last can count exactly. What a user may find or change must
 * follow from his session, so the tests send the same query under several logins and compare the
 * answers.
 */
let app: FastifyInstance
beforeAll(async () => void (app = await buildServer({ dataDir: ':memory:', testSwitches: true })))
// Without the reset, coachings and participants saved by one test would change the counts in the
// next.
beforeEach(async () => void (await app.inject({ method: 'POST', url: '/test/reset' })))
afterAll(() => app.close())

const today = () => date(new Date())

/**
 * Signs a user in and gives him two readers beside the plain get and post. The query is spread
 * last, so a test can replace the default filters.
 */
async function as(login: string) {
  const { get, post } = await signIn(app, login)
  const coachings = async (query: object) =>
    (await get<Row[]>('/qz/visitAssist/queryByExamplePage', { currentDate: today(), status: 'notVisit', visitType: 'Assistance', ...query })).result
  const messages = async () => (await get<Row[]>('/mobile/notice/queryMessageList')).result.map(({ pushNote }) => pushNote)
  return { get, post, coachings, messages }
}

/**
 * The two belong together: the server refuses a person who does not hold the position named with
 * him.
 */
const coached = { assisterId: 'EMP-06', assisterPostnId: 'POS-NJ-12' }
/**
 * Participants refer to a coaching by assistedId, not by id. Overrides come last, so a test can
 * spoil a single field.
 */
const header = (fields = {}) => ({ id: 'C1', assistedId: 'C1-P', schedule: today(), visitType: 'Assistance', isTemp: 'Y', ...coached, ...fields })

test('coach, coached person and participant find a coaching, each in his own list, and others do not', async () => {
  const [coach, person, participant, stranger] = await Promise.all(['LIMING', 'ZHANGWEI', 'WANGFANG', 'ZHENGHAO'].map(as))
  const [coaching] = await coach!.coachings({ security: 'my' })
  expect(coaching).toMatchObject({ ownerName: '李明', assisterName: '张伟' })
  // A filled assisterPostnId asks for coachings in which the user is coached, and filterType for
  // those he takes part in. Neither value says who the user is, which the stranger's empty lists
  // prove.
  const named = { assisterPostnId: 'POS-NJ-11' }
  const taking = { filterType: 'participants', postnId: 'POS-NJ-KA' }
  expect(await person!.coachings(named)).toMatchObject([{ id: coaching!.id }])
  expect(await participant!.coachings(taking)).toMatchObject([{ id: coaching!.id }])
  // Who asks is known from the session, whatever he says.
  expect([await stranger!.coachings(named), await stranger!.coachings(taking)]).toEqual([[], []])

  // All three send the same query, with the coached person's position in it, so a difference in
  // the answers can come only from the session.
  const visits = (user: typeof coach) => user!.get<Row[]>('/qz/visitRecords/queryByExamplePage', {
    assistId: coaching!.id, ...named, postnId: 'POS-NJ-11', currentDate: today(),
  })
  expect((await visits(coach)).result.length).toBeGreaterThan(0)
  expect((await visits(participant)).result).toEqual((await visits(coach)).result)
  expect((await visits(stranger)).result).toEqual([])
  const people = { assistedId: String(coaching!.assistedId) }
  expect((await person!.get('/qz/visitAssist/queryAllParticipants', people)).result).toMatchObject([{ participantsName: '王芳' }])
  // A list answers a stranger with nothing, whereas asking for the participants of one coaching is
  // refused outright.
  expect((await stranger!.get('/qz/visitAssist/queryAllParticipants', people)).success).toBe(false)
})

test('a coaching needs somebody whom the user leads, and participants of its own', async () => {
  const { post } = await as('LIMING')
  const insert = async (fields: object) => (await post('/qz/visitAssist/insert', header(fields))).success
  // Empty ids find nobody; the two calls after it name real ids, but people whom this coach may
  // not coach.
  expect(await insert({ assisterId: '', assisterPostnId: '' })).toBe(false)
  expect(await insert({ assisterId: 'EMP-09', assisterPostnId: 'POS-SZ-11' })).toBe(false)
  expect(await insert({ assisterId: 'EMP-02', assisterPostnId: 'POS-NJ' })).toBe(false)
  expect(await insert({})).toBe(true)
  // C2 carries the assistedId of C1. Were it accepted, participants saved under C1-P would belong
  // to two coachings.
  expect(await insert({ id: 'C2' })).toBe(false)
})

test('participants are told of their part and of its end, once each, and only the coach decides on them', async () => {
  const [coach, participant] = await Promise.all(['LIMING', 'ZHANGWEI'].map(as))
  await coach!.post('/qz/visitAssist/insert', header())
  const row = { id: 'P1', assistedId: 'C1-P', postnId: 'POS-NJ-11', participantsId: 'EMP-01', participantsName: '张伟', pushNote: '您将参与', dataOperationType: 'new' }
  const save = (user: typeof coach) => user!.post('/qz/visitAssist/batchInsertParticipants', [row])
  const remove = (user: typeof coach) => user!.get('/qz/visitAssist/deleteParticipants', { id: 'P1', pushNote: '已被取消', participantsId: 'EMP-01' })
  // The person invited may not enter himself, even with a complete row.
  expect((await save(participant)).success).toBe(false)
  await save(coach)
  await save(coach)
  // The starting data already has one coaching today in which he takes part. The new one makes
  // two, although it was saved twice, and the removal leaves one.
  expect(await participant!.coachings({ filterType: 'participants' })).toHaveLength(2)
  expect((await remove(participant)).success).toBe(false)
  await remove(coach)
  await remove(coach)
  expect(await participant!.coachings({ filterType: 'participants' })).toHaveLength(1)
  // One invitation and one cancellation: neither the repeated save nor the repeated delete sent
  // another.
  expect((await participant!.messages()).filter((text) => /您将参与|已被取消/.test(String(text)))).toHaveLength(2)
})
