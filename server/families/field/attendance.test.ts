// @vitest-environment node
import type { FastifyInstance } from 'fastify'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { buildServer } from '../../app.ts'
import { date } from '../../clock.ts'
import type { Row } from '../../store.ts'
import { signIn } from '../../test.client.ts'

/**
 * Sends leave requests and check-ins over HTTP to one in-memory server, as users who stand in
 * different relations to the record. Both tests share that server and what they store stays, so
 * each works with ids of its own. Dates are counted from today, because the rules under test
 * compare them with the server's clock.
 */
let app: FastifyInstance
beforeAll(async () => void (app = await buildServer({ dataDir: ':memory:' })))
afterAll(() => app.close())

const day = (ahead: number) => date(new Date(Date.now() + ahead * 86_400_000))
const LIST = '/mobile/attendance/queryByExamplePage'

test('leave is asked for once, in days that are free, and waits for whoever stands above', async () => {
  const { get, post } = await signIn(app, 'ZHANGWEI')
  // The request claims an approval and another user's id. The server must overwrite both, hence
  // New and EMP-01 in the answer.
  const ask = (id: string, from: number, to = from) => post('/mobile/attendance/leaveInsert', {
    id, startTime: day(from), endTime: day(to), status: 'Approved', userId: 'EMP-02',
  })
  // L1 is sent twice under one id. A record does not conflict with itself, so the second save
  // answers like the first.
  for (let i = 0; i < 2; i++) expect((await ask('L1', 2, 3)).result).toMatchObject({ status: 'New', userName: '张伟', userId: 'EMP-01', approver: '李明' })
  // Days 3 to 4 share day 3 with L1, which covers 2 to 3; leave may not start today; and day 4
  // lies before day 5.
  expect([(await ask('L2', 3, 4)).message, (await ask('L2', 0)).message, (await ask('L2', 5, 4)).message]).toEqual([
    '申请时间段存在冲突', '请假开始时间不能为当天以及之前的时间', '请假结束时间不能早于开始时间',
  ])
  const count = async (more = {}) => (await get('/mobile/attendance/countTimeConflict', { startTime: day(3), endTime: day(3), ...more })).total
  // Day 3 falls within L1, which counts as 1. Naming L1 as the record being edited leaves it out
  // and gives 0.
  expect([await count(), await count({ id: 'L1' })]).toEqual([1, 0])
  expect((await get<Row[]>(LIST, { type: 'leave', security: 'my', searchText: '' })).result.filter(({ id }) => id === 'L1')).toHaveLength(1)
})

test('a check-in is its maker’s; those above him see it', async () => {
  const [own, above, beside] = [await signIn(app, 'ZHANGWEI'), await signIn(app, 'LIMING'), await signIn(app, 'SUNLI')]
  await own.post('/mobile/attendance/insert', { id: 'S1', status: '', signDate: '2000-01-01 08:00' })
  expect((await own.get('/mobile/attendance/getLastUpdItem', { type: 'sign', securityModel: 'my' })).result).toMatchObject({
    id: 'S1', status: 'Outrange', signDate: expect.stringContaining(day(0)) as string,
  })
  const sees = async ({ get }: typeof own, security: string) => (await get<Row[]>(LIST, { type: 'sign', security })).result.some(({ id }) => id === 'S1')
  // The superior finds S1 through his suborganisation but not under 'my', which is limited to what
  // a user did himself.
  expect([await sees(own, 'my'), await sees(above, 'subOrg'), await sees(above, 'my'), await sees(beside, 'team')]).toEqual([true, true, false, false])
  expect((await beside.post('/mobile/attendance/insert', { id: 'S1', status: 'Inrange' })).success).toBe(false)
  // The way by which visits sign is none to approve one's own leave.
  expect((await own.post('/mobile/attendance/upsert', { id: 'L9', type: 'leave', status: 'Approved' })).success).toBe(false)
})
