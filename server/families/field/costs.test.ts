// @vitest-environment node
import { afterAll, beforeAll, expect, test } from 'vitest'
import { buildServer } from '../../app.ts'
import type { Row } from '../../store.ts'
import { signIn } from '../../test.client.ts'

/**
 * Takes one cost report, F1, from New through Feedbacking and FeedbackFailure to FeedbackOver, and
 * tries at each stage what must be refused there. The steps build on each other, so their order
 * cannot be changed without changing what is expected. The server runs with its test switches on
 * because the test moves the clock to the next day and back.
 */
let app: Awaited<ReturnType<typeof buildServer>>
beforeAll(async () => void (app = await buildServer({ dataDir: ':memory:', testSwitches: true })))
afterAll(() => app.close())

const now = () => new Date().toISOString()
/**
 * Called without a moment, the payload loses its undefined field in JSON; the test uses this to
 * return to the present.
 */
const setClock = (at?: string) => app.inject({ method: 'POST', url: '/test/clock', payload: { now: at } })

test('a report goes from its beginning to its end, once, in the hands of whoever began it', async () => {
  const [zhang, zhou, li] = [await signIn(app, 'ZHANGWEI'), await signIn(app, 'ZHOUQIANG'), await signIn(app, 'LIMING')]
  const applies = await zhang.get<Row[]>('/qz/costApply/queryByExamplePage', { security: 'my', district: '鼓楼区' })
  const apply = applies.result.find(({ status }) => status === '通过')!
  expect(applies.result.every(({ district }) => district === '鼓楼区')).toBe(true)

  // Position and status are sent wrong on purpose: the report must get the session's position and
  // begin as New.
  const insert = { id: 'F1', applyId: apply.id, feedbackType: 'Daily', visitId: '', postnId: 'POS-HQ', status: 'FeedbackOver' }
  expect((await zhou.post('/qz/costFeedback/insert', insert)).success).toBe(false)
  const made = (await zhang.post('/qz/costFeedback/insert', insert)).result
  expect(made).toMatchObject({ status: 'New', postnId: 'POS-NJ-11', empName: '张伟', acctAgencyName: apply.acctAgencyName })

  const ask = { feedbackId: 'F1', subjectName: String(apply.subjectName), marketingCenter: 'NormalSalesCenter' }
  // Read afresh at each call, because the flags on the steps are worked out from the data stored
  // at that time.
  const rule = async () => (await zhang.get<Row[]>('/qz/costRule/queryCostRule', ask)).result[0]!
  const { id: ruleId, steps } = await rule()
  const [step] = steps as Row[]
  expect((await zhou.get('/qz/costRule/queryCostRule', ask)).success).toBe(false)

  const update = (who: typeof zhang, fields: object) => who.post('/qz/costFeedback/update', { id: 'F1', ...fields })
  const value = { id: 'D1', feedbackId: 'F1', ruleId, stepId: step!.id, stepDetailId: 'cost-1-1-1', dataType: 'Judge', dataContent: 'Y' }
  const save = (who: typeof zhang, row: object = value) => who.post('/qz/costData/batchUpsert', [row])
  // The missing start is reported before the missing steps, so the message tells which check comes
  // first.
  expect((await update(zhang, { status: 'FeedbackOver', endDate: now() })).message).toBe('反馈尚未开始')
  expect((await save(zhang)).message).toBe('反馈尚未开始')
  // 02:00 in UTC is stored as 10:00, eight hours ahead. A start in the past is accepted, since the
  // rule of the day looks at when the report was created.
  const begun = { ruleId, startDate: '2024-03-05T02:00:00.000Z', status: 'Feedbacking' }
  expect((await update(li, begun)).success).toBe(false)
  expect((await update(zhang, begun)).result.startDate).toBe('2024-03-05 10:00:00')
  // What is sent again, after a lost answer, changes nothing.
  expect((await update(zhang, { ...begun, startDate: now() })).result.startDate).toBe('2024-03-05 10:00:00')
  // Inserting F1 again gives back the stored report as it now stands, not a new one.
  expect((await zhang.post('/qz/costFeedback/insert', insert)).result.status).toBe('Feedbacking')

  // Ending away from the outlet needs the required steps as well, and D1 is not stored yet.
  expect((await update(zhang, { status: 'FeedbackFailure', endDate: now() })).message).toBe('有必须完成步骤尚未完成')
  expect((await save(li)).success).toBe(false)
  expect((await save(zhang)).success).toBe(true)
  // D1 has content but no photo, so the step counts as filled while its image flag stays N.
  expect(((await rule()).steps as Row[])[0]).toMatchObject({ dataFlag: 'Y', imageFlag: 'N' })
  expect((await update(zhang, { status: 'FeedbackFailure', endDate: now() })).result.status).toBe('FeedbackFailure')
  await setClock(new Date(Date.now() + 86_400_000).toISOString())
  expect((await update(zhang, { status: 'FeedbackOver', endDate: now() })).message).toBe('只能进行当天的反馈')
  // Only a photo that has waited on the phone may come now, whichever his position.
  await zhang.post('/mobile/postn/changeLoginPostn', { postnId: 'POS-NJ-12' })
  // It needs an id of its own: D1 is already stored, and an existing row does not pass as a late
  // photo.
  const late = { ...value, id: 'D2', dataType: 'Photo' }
  // In turn: a value that is no photo, a photo from somebody who did not make the report, and the
  // maker's own photo.
  expect([(await save(zhang)).success, (await save(li, late)).success, (await save(zhang, late)).success]).toEqual([false, false, true])
  await zhang.post('/mobile/postn/changeLoginPostn', { postnId: 'POS-NJ-11' })
  await setClock()
  // FeedbackFailure can still become FeedbackOver, while the next line shows that FeedbackOver is
  // final.
  expect((await update(zhang, { status: 'FeedbackOver', endDate: now() })).result.status).toBe('FeedbackOver')
  expect((await update(zhang, { status: 'FeedbackFailure', endDate: now() })).message).toBe('反馈已结束，不能再修改')
})
