// @vitest-environment node
import { rmSync } from 'node:fs'
import { mkdtemp } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import Fastify, { type FastifyInstance } from 'fastify'
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { Call } from './call.ts'
import { Clock } from './clock.ts'
import { Refusal, refuse } from './envelope.ts'
import { Api } from './family.ts'
import { newId } from './saving.ts'
import { Store, type Row } from './store.ts'

let folder: string
let store: Store
let app: FastifyInstance
let answered = 0

/** A shop where notes are sold, each with a number of its own, and an account adds up what they cost. */
function open() {
  store = new Store(join(folder, 'demo.db'))
  app = Fastify()
  app.setErrorHandler((error, _request, reply) => reply.send({ success: false, message: error instanceof Refusal ? error.message : 'fault' }))
  const api = new Api(app, (request) =>
    ({ store, clock: new Clock(), user: { id: String(request.headers.user ?? 'U1') }, request, params: request.query, body: request.body }) as Call)
  api.get('/list', () => (answered++, 'x'.repeat(1000)))
  api.post('/note', ({ body }) => store.put('clue', { ...store.get('clue', body.id), ...body }))
  api.post('/sell', ({ body }) => {
    const sold = Number(store.get('target', 'T')?.sold ?? 0)
    store.put('target', { id: 'T', sold: sold + Number(body.price) })
    if (!body.price) refuse('没有价格')
    return store.put('forumPost', { id: newId(), text: body.text } as Row)
  })
}
const send = async (attempt: string, text: string, price = 1, user = 'U1', more = {}) =>
  (
    await app.inject({ method: 'POST', url: '/sell', payload: { text, price, ...more }, headers: { user, ...(attempt && { 'x-attempt': attempt }) } })
  ).json<{ success: boolean; result?: Row }>()
const state = () => [store.list('forumPost').map(({ text }) => text).join(), store.get('target', 'T')?.sold]

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'attempts-'))
  open()
})
afterEach(() => {
  store.close()
  rmSync(folder, { recursive: true })
})

test('the same try again is answered as before and done once, also by a server that was started anew', async () => {
  const first = await send('a/1', '一', 5)
  store.close()
  open()
  expect(await send('a/2', '一', 5)).toEqual(first)
  expect(state()).toEqual(['一', 5])
})

test('corrected content takes the place of the first; a refusal leaves it there', async () => {
  await send('a/1', '一', 5)
  expect((await send('a/2', '二', 0)).success).toBe(false)
  expect(state()).toEqual(['一', 5])
  await send('a/3', '二', 7)
  expect(state()).toEqual(['二', 7])
})

test('a try that was overtaken on its way changes nothing', async () => {
  await send('a/2', '二')
  expect((await send('a/1', '一')).success).toBe(false)
  expect(state()).toEqual(['二', 1])
})

test('what somebody has worked on since stays, and the user is told', async () => {
  await send('a/1', '一')
  await send('b/1', '另一个', 2)
  const reply = await send('a/2', '二')
  expect(reply).toMatchObject({ success: false, message: '上次提交已保存并已有后续处理，本次修改未保存，请返回列表查看' })
  expect(state()).toEqual(['一,另一个', 3])
})

test.each([['U1', true, '改二'], ['U2', false, '改一']])('a record with a name that %s has gone on with can be sent again: %s', async (user, success, text) => {
  const note = async (attempt: string, payload: object, by = 'U1') =>
    (
      await app.inject({ method: 'POST', url: '/note', payload: { id: 'N', ...payload }, headers: { user: by, ...(attempt && { 'x-attempt': attempt }) } })
    ).json<{ success: boolean }>()
  await note('a/1', { text: '改一' })
  await note('', { price: 5 }, user)
  expect((await note('a/2', { text: '改二' })).success).toBe(success)
  expect(store.get('clue', 'N')).toEqual({ id: 'N', text, price: 5 })
})

test('other attempts, other users and unmarked requests are their own', async () => {
  await send('a/1', '一')
  await send('a/1', '一', 1, 'U2')
  await send('', '一')
  await send('', '一')
  expect(state()).toEqual(['一,一,一,一', 4])
})

test('what was done to one record stays when the same key comes with another', async () => {
  await send('a/1', '一', 1, 'U1', { id: 'A' })
  await send('a/2', '二', 1, 'U1', { id: 'B' })
  expect(state()).toEqual(['一,二', 2])
})

test('nobody crowds out the attempts of others, and long answers that changed nothing are not kept', async () => {
  const first = await send('a/1', '一')
  for (let number = 0; number < 60; number++) await send(`${number}/1`, '二', 1, 'U2')
  expect(await send('a/2', '一')).toEqual(first)
  expect(store.list('attempt')).toHaveLength(51)
  for (let time = 0; time < 2; time++) await app.inject({ url: '/list', headers: { 'x-attempt': 'l/1' } })
  expect([answered, JSON.stringify(store.list('attempt')).includes('xxx')]).toEqual([2, false])
})
