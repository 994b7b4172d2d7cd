// @vitest-environment node
import type { FastifyInstance } from 'fastify'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { buildServer } from '../../app.ts'
import type { Row } from '../../store.ts'
import { signIn } from '../../test.client.ts'

let app: FastifyInstance
/**
 * Empty until `beforeAll` has signed everybody in; the cast hides that, so read it only inside
 * tests and hooks.
 */
const users = {} as Record<'LIMING' | 'ZHANGWEI' | 'ZHENGHAO', Awaited<ReturnType<typeof signIn>>>
beforeAll(async () => {
  app = await buildServer({ dataDir: ':memory:' })
  for (const login of ['LIMING', 'ZHANGWEI', 'ZHENGHAO'] as const) users[login] = await signIn(app, login)
  // Both tests reply to this post. EMP-01 is ZHANGWEI, who may read it through `contactsList`;
  // ZHENGHAO is not on it, so he stands for those without access.
  await users.LIMING.post('/mobile/forum/forumNotePost', { id: 'P1', noteTitle: '夜班补货', contactsList: ['EMP-01'] })
})
afterAll(() => app.close())

const replies = async (login: keyof typeof users, query = {}) =>
  (await users[login].get<Row[]>('/mobile/forum/queryForumReplayList', { id: 'P1', ...query })).result

async function upload(login: keyof typeof users, replyId: string) {
  const form = new FormData()
  form.append('file', new File(['a voice'], '1174957.arm', { type: 'audio/mpeg' }))
  form.append('replyId', replyId)
  const sent = new Response(form)
  // The content type carries the boundary that `Response` chose for this body; the server couldn't
  // split the form with another one.
  const headers = { ...users[login].headers, 'content-type': sent.headers.get('content-type')! }
  const reply = await app.inject({ method: 'POST', url: '/action/mobile/forum/fileUpload', headers, payload: Buffer.from(await sent.arrayBuffer()) })
  return reply.json<{ success: boolean; attachment: { id: string; attachmentPath: string } }>()
}

test('a voice is heard by those who may read the discussion, and changed by nobody else', async () => {
  const { attachment } = await upload('ZHANGWEI', 'R1')
  const path = attachment.attachmentPath.split('/action')[1]!
  const answer = { id: 'R1', noteId: 'P1', replyType: 'voice', attachment }
  // Sent twice, it is there once.
  for (const _ of [1, 2]) expect((await users.ZHANGWEI.post('/mobile/forum/forumReplay', answer)).success).toBe(true)
  // The array must match in length, so a second copy of R1 would fail here. `isMe` is empty
  // because LIMING asks about a reply of ZHANGWEI.
  expect(await replies('LIMING')).toMatchObject([{ id: 'R1', userName: '张伟', isMe: '', attachment }])
  expect((await users.LIMING.raw(path)).body).toBe('a voice')
  // The upload uses the id of a voice that belongs to ZHANGWEI, so it must fail rather than
  // replace the recording.
  expect([(await users.ZHENGHAO.raw(path)).statusCode, (await upload('ZHENGHAO', 'R1')).success]).toEqual([404, false])
  expect((await users.ZHENGHAO.raw('/storage/voice/R1')).body).not.toBe('a voice')
})

test("a reply shows its author's own pictures, and only he deletes it", async () => {
  const picture = (id: string) => ({ id, module: 'forum', parentid: '', url: `data:image/jpeg;base64,${Buffer.from(id).toString('base64')}` })
  await users.ZHANGWEI.post('/mobile/image/upsert', picture('MINE'))
  await users.ZHENGHAO.post('/mobile/image/upsert', picture('THEIRS'))
  await users.ZHANGWEI.post('/mobile/forum/forumReplay', { id: 'R2', noteId: 'P1', replyType: 'image', imageList: [{ id: 'MINE' }, { id: 'THEIRS' }] })
  // R1 from the first test is also by ZHANGWEI, so this expects the newest reply at the head of
  // the list.
  const [latest] = await replies('ZHANGWEI', { isMe: 'Y' })
  expect(latest).toMatchObject({ id: 'R2', isMe: 'Y', imageList: [{ id: 'MINE', url: expect.stringContaining('/storage/') as string }] })
  expect(await replies('LIMING', { isMe: 'Y' })).toEqual([])
  const remove = async (login: keyof typeof users) => (await users[login].post('/mobile/forum/delForumReplyById', latest!)).success
  // LIMING tries first, while the reply is still there to be refused. The one reply left at the
  // end is R1, so the first test has to run before.
  expect([await remove('LIMING'), await remove('ZHANGWEI'), (await replies('LIMING')).length]).toEqual([false, true, 1])
})
