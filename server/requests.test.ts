// @vitest-environment node
import { request, type IncomingMessage } from 'node:http'
import type { FastifyInstance } from 'fastify'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { buildServer } from './app.ts'
import { signIn } from './test.client.ts'

const MB = 1024 * 1024

let app: FastifyInstance
let address: string
beforeAll(async () => {
  app = await buildServer({ dataDir: ':memory:' })
  address = await app.listen({ port: 0, host: '127.0.0.1' })
})
afterAll(() => app.close())

/** The answer to a request whose body never comes. */
const answer = (path: string, headers: Record<string, string | number>) =>
  new Promise<IncomingMessage>((resolve, reject) => {
    const sent = request(address + path, { method: 'POST', headers: { 'content-type': 'application/json', ...headers } }, (reply) => {
      resolve(reply)
      sent.destroy()
    })
    sent.on('error', reject)
    sent.flushHeaders()
  })

test.each([
  ['/action/mobile/image/upsert', { 'content-length': 100 }, 220, 'keep-alive'],
  ['/action/mobile/image/upsert', { 'content-length': 30 * MB }, 220, 'close'],
  ['/action/mobile/image/upsert', { 'transfer-encoding': 'chunked' }, 220, 'close'],
  ['/action/mobile/user/login', { 'content-length': MB }, 413, 'close'],
  ['/nowhere', { 'content-length': MB }, 413, 'close'],
])('without a session nothing of the body is waited for: %s %j', async (path, headers, status, connection) => {
  const reply = await answer(path, headers)
  expect([reply.statusCode, reply.headers.connection]).toEqual([status, connection])
})

test('a signed-in user can send large photos, but not anything', async () => {
  const { post } = await signIn(app, 'ZHANGWEI')
  const photo = (size: number) => post('/mobile/image/upsert', { id: 'P', module: 'SOS', parentid: 'S', url: `data:image/jpeg;base64,${'A'.repeat(size)}` })
  expect((await photo(10 * MB)).success).toBe(true)
  expect(await photo(20 * MB)).toEqual({ success: false, message: '提交的内容过大！' })
})
