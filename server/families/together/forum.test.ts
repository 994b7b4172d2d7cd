// @vitest-environment node
import type { FastifyInstance } from 'fastify'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { buildServer } from '../../app.ts'
import type { Row } from '../../store.ts'
import { signIn } from '../../test.client.ts'

/**
 * The tests share this server and build on each other: P1 is written in the first one and deleted
 * in the second, so their order matters.
 */
let app: FastifyInstance
const users = {} as Record<'LIMING' | 'ZHANGWEI' | 'ZHENGHAO', Awaited<ReturnType<typeof signIn>>>
beforeAll(async () => {
  app = await buildServer({ dataDir: ':memory:' })
  for (const login of ['LIMING', 'ZHANGWEI', 'ZHENGHAO'] as const) users[login] = await signIn(app, login)
})
afterAll(() => app.close())

const posts = async (login: keyof typeof users, query: Record<string, string> = {}) =>
  (await users[login].get<Row[]>('/mobile/forum/queryByExamplePage', query)).result
/**
 * Writes P1 unless post names another id. The fields of post come last and win over the defaults.
 */
const write = (login: keyof typeof users, post: object) => users[login].post('/mobile/forum/forumNotePost', { id: 'P1', noteTitle: '夜班补货', ...post })
const sees = async (login: keyof typeof users) => (await posts(login)).some(({ id }) => id === 'P1')

test('a private post, its replies and its viewers are for its author and those whom he lets in', async () => {
  // createdBy names somebody else on purpose: the post must still be LIMING's. contactsList lets
  // in ZHANGWEI, who is EMP-01, and leaves out ZHENGHAO.
  await write('LIMING', { contactsList: ['EMP-01'], createdBy: 'EMP-09' })
  expect([await sees('LIMING'), await sees('ZHANGWEI'), await sees('ZHENGHAO')]).toEqual([true, true, false])
  const reply = (login: keyof typeof users) => users[login].post('/mobile/forum/forumReplay', { noteId: 'P1', reply: '好' })
  expect([(await reply('ZHANGWEI')).success, (await reply('ZHENGHAO')).success]).toEqual([true, false])
  expect((await users.ZHENGHAO.get('/mobile/forum/queryForumContactAuthList', { noteId: 'P1' })).success).toBe(false)
  // The list of replies doesn't refuse an outsider as the list of viewers does; it comes back
  // empty.
  expect((await users.ZHENGHAO.get<Row[]>('/mobile/forum/queryForumReplayList', { id: 'P1' })).result).toEqual([])
  // Photos follow the post they hang on: its viewers see them, outsiders get none, and a viewer
  // who isn't the author can't add one.
  await users.LIMING.post('/mobile/image/upsert', { id: 'IMG1', module: 'forum', parentid: 'P1', url: 'x' })
  const photos = async (login: keyof typeof users) => (
    await users[login].get<Row[]>('/mobile/image/queryByExamplePage', { module: 'forum', parentid: 'P1' })
  ).result.length
  expect([await photos('ZHANGWEI'), await photos('ZHENGHAO')]).toEqual([1, 0])
  expect((await users.ZHANGWEI.post('/mobile/image/upsert', { id: 'IMG2', module: 'forum', parentid: 'P1', url: 'x' })).success).toBe(false)

  // Taken off the list, he stays off when the post is changed as it came.
  await users.LIMING.post('/mobile/forum/contactsInsert', { noteId: 'P1', contactId: '', removeList: ['EMP-01'] })
  const [post] = (await posts('LIMING')).filter(({ id }) => id === 'P1')
  // Sends the post back with all the derived fields the list added to it. None of them may bring
  // the removed viewer back.
  await write('LIMING', post!)
  // One reply is counted, as ZHENGHAO's was refused. The empty noticePersons shows that no viewer
  // is left.
  expect([post, await sees('ZHANGWEI')]).toMatchObject([{ userName: '李明', replayNum: 1, noticePersons: '' }, false])
  await write('LIMING', { publicFlg: 'Y' })
  expect(await sees('ZHENGHAO')).toBe(true)
})

test('own posts and replies are those of whoever asks, and only the author changes and deletes a post', async () => {
  // ZHANGWEI asks for the posts of EMP-02 but must get his own. Comparing sets also fails on an
  // empty list, so the test can't pass without a post.
  const theirs = await posts('ZHANGWEI', { ownerId: 'EMP-02' })
  expect(new Set(theirs.map(({ createdBy }) => createdBy))).toEqual(new Set(['EMP-01']))
  // Rests on the first test, where ZHANGWEI replied to P1 and the post was made public at the end.
  // Without that he could no longer see it.
  expect((await posts('ZHANGWEI', { replayId: 'EMP-01' })).map(({ noteTitle }) => noteTitle)).toContain('夜班补货')
  expect((await write('ZHANGWEI', { noteTitle: '假' })).success).toBe(false)
  expect((await users.ZHANGWEI.get('/mobile/forum/deleteById', { id: 'P1' })).success).toBe(false)
  expect((await users.LIMING.get('/mobile/forum/deleteById', { id: 'P1' })).success).toBe(true)
  // ZHENGHAO could see the public post before, so its absence comes from the deletion.
  expect(await sees('ZHENGHAO')).toBe(false)
})

test('posts are found by their record, by text and by the number of their replies', async () => {
  // Needs a post in the sample data that is tied to an order and visible to ZHANGWEI.
  const [tied] = (await posts('ZHANGWEI')).filter(({ modelType }) => modelType === 'order')
  expect(await posts('ZHANGWEI', { modelId: String(tied!.modelId), modelType: 'order' })).toEqual([tied])
  // The same modelId with another type must find nothing, since ids are only compared together
  // with their type.
  expect(await posts('ZHANGWEI', { modelId: String(tied!.modelId), modelType: 'opty' })).toEqual([])
  expect((await posts('ZHANGWEI', { searchText: '试吃' })).length).toBe(1)
  const counts = (await posts('ZHANGWEI', { softField: 'replayNum' })).map(({ replayNum }) => Number(replayNum))
  // Sorts a copy, because sort works in place and would otherwise compare the list with itself.
  expect(counts).toEqual([...counts].sort((one, other) => other - one))
})
