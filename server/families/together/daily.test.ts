// @vitest-environment node
import type { FastifyInstance } from 'fastify'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { buildServer } from '../../app.ts'
import type { Row } from '../../store.ts'
import { signIn } from '../../test.client.ts'

/**
 * Both tests share this server and its data, so what the first one leaves behind is there for the
 * second.
 */
let app: FastifyInstance
const users = {} as Record<'ZHANGWEI' | 'LIMING' | 'SUNLI' | 'ZHENGHAO', Awaited<ReturnType<typeof signIn>>>
beforeAll(async () => {
  app = await buildServer({ dataDir: ':memory:' })
  for (const login of ['ZHANGWEI', 'LIMING', 'SUNLI', 'ZHENGHAO'] as const) users[login] = await signIn(app, login)
  // Starts out private. The first test shares it halfway through, and the second one comments on
  // it and likes it.
  await users.ZHANGWEI.post('/qz/daily/insert', { id: 'MINE', note: '拜访六家', publicFlg: 'N' })
})
afterAll(() => app.close())

/**
 * The large page keeps MINE from dropping off the first page behind other reports. Fields in query
 * come last and can override it.
 */
const reports = async (login: keyof typeof users, query: Record<string, string>) =>
  (await users[login].get<Row[]>('/qz/daily/queryByExamplePage', { pageSize: '100', ...query })).result
const sees = async (login: keyof typeof users, query: Record<string, string>) => (await reports(login, query)).some(({ id }) => id === 'MINE')

test('a report is read by its author and those above him, by others once it is shared in their circle', async () => {
  // The circle is SUNLI's own region, so the later refusals come from the report being private or
  // the reader working elsewhere, not from a wrong orgId.
  const circle = { publicFlg: 'Y', orgId: String((await users.SUNLI.get('/mobile/user/queryParentOrgId', { org_type: 'Region' })).orgId) }
  expect(await sees('ZHANGWEI', { security: 'my' })).toBe(true)
  // LIMING finds the report among those of his subordinates but not among his own. SUNLI finds it
  // neither in her scope nor in the circle, because publicFlg is still 'N'.
  expect([
    await sees('LIMING', { security: 'subOrg' }), await sees('LIMING', { security: 'my' }), await sees('SUNLI', { security: 'all' }),
    await sees('SUNLI', circle),
  ]).toEqual([true, false, false, false])
  // Who can't read a report can't comment on it. As R0 is refused, the next test can expect a
  // single comment.
  expect(await users.SUNLI.post('/qz/dailyReply/insert', { id: 'R0', noteId: 'MINE', replyType: 'comment', reply: '好' })).toMatchObject({ success: false })

  expect(await users.SUNLI.post('/qz/daily/update', { id: 'MINE', publicFlg: 'Y' })).toMatchObject({ success: false })
  expect(await users.ZHANGWEI.post('/qz/daily/update', { id: 'MINE', publicFlg: 'Y' })).toMatchObject({ success: true })
  // Whoever works elsewhere can't ask for the circle of others.
  expect([await sees('SUNLI', circle), await sees('ZHENGHAO', circle), await sees('SUNLI', { publicFlg: 'Y', orgId: '' })]).toEqual([true, false, false])
})

test('comments and likes belong to who is signed in, and a comment sent twice is one', async () => {
  // replyId and userName name somebody other than the sender, to show that the server replaces
  // them with the signed-in user.
  const comment = { id: 'R1', noteId: 'MINE', replyType: 'comment', reply: '辛苦了', replyId: 'EMP-01', userName: '张伟' }
  // Both requests carry the id R1, so the second must not add another row.
  for (const _ of [1, 2]) await users.LIMING.post('/qz/dailyReply/insert', comment)
  // The userId sent here is that of another user. The like must still be LIMING's, which the two
  // favorFlag values at the end show: 'N' for ZHANGWEI, 'Y' for LIMING.
  await users.LIMING.post('/qz/daily/incrFavorAmount', { moduleName: 'daily', moduleId: 'MINE', userId: 'EMP-01' })
  const { result } = await users.ZHANGWEI.get<Row[]>('/qz/dailyReply/queryByExamplePage', { noteId: 'MINE' })
  expect(result).toMatchObject([{ userName: '李明', replyId: 'EMP-02', reply: '辛苦了' }])
  const mine = { id: 'MINE', favorNum: 1, replayNum: 1 }
  expect((await reports('ZHANGWEI', { security: 'my' }))[0]).toMatchObject({ ...mine, favorFlag: 'N' })
  expect((await reports('LIMING', { security: 'subOrg' }))[0]).toMatchObject({ ...mine, favorFlag: 'Y' })
})
