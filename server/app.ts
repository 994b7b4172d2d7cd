/**
 * The demo business server: it answers in place of the real one.
 *
 * A record family is one file below `families/`, named in `families/index.ts`:
 *
 *   import { refuse } from '../envelope.ts'
 *   import type { Family } from '../family.ts'
 *
 *   export const samples: Family = (api) => {
 *     api.list('/qz/sample/queryByExamplePage', { kind: 'sample', match: ['type'], search: ['name'], sort: '-created' })
 *     api.one('/qz/sample/queryById', { kind: 'sample' })
 *     api.save('/qz/sample/upsert', { kind: 'sample', check: (row) => void (row.name || refuse('请输入名称')) })
 *     api.remove('/qz/sample/deleteById', { kind: 'sample' })
 *   }
 *
 * Its kinds of records are named in `kinds.ts`; its first ones come from a seeder in `seed/`, named in
 * `seed/index.ts`; its value lists stand in `seed/valueLists.ts`. Lists page, count, search, filter and obey the
 * toolbar by themselves; `scope: true` shows a user only what his role permits. Users change and delete only what
 * they have made; with a `scope`, what lies within it, and `follows` gives a record the rights of the one it belongs
 * to. Rules beyond that are plain functions: `api.get(path, ({ store, user, params }) => …)`. One that writes asks
 * `mayChange` first.
 *
 * What a record names by fields such as `acctId` or `postnId` has to be within its user's reach: `names.ts` knows these
 * fields, and who may name what. `isHandedOn` lets a record go to any colleague, `choosesOrg` to any organisation.
 *
 * A head with its lines is described once, and saved, read and removed by that:
 *
 *   const ORDER = {
 *     kind: 'order', scope: true, lines: { kind: 'orderItem', field: 'salesOrderItem', head: 'orderId' },
 *   } satisfies DocumentOptions
 *   api.saveDocument('/mobile/order/upsert', { ...ORDER, total: salesTotal })
 *   api.lines('/mobile/orderItem/queryAll', ORDER)
 *   api.remove('/mobile/order/deleteById', ORDER)
 *
 * What somebody has to agree to is put to him by `submitForApproval`; a row of `APPROVALS` (approvals.ts) says what follows.
 */
import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { promisify } from 'node:util'
import { gzip } from 'node:zlib'
import Fastify, { type FastifyInstance } from 'fastify'
import config from './config.demo.json' with { type: 'json' }
import { addBodyParsers, LARGE, recordIn, SMALL } from './body.ts'
import type { Call } from './call.ts'
import { Clock } from './clock.ts'
import { Refusal, refuse } from './envelope.ts'
import { families } from './families/index.ts'
import { Api } from './family.ts'
import { addProtectiveHeaders } from './headers.ts'
import { Passwords } from './passwords.ts'
import type { User } from './scope.ts'
import { seed } from './seed/index.ts'
import { positionsOf, Sessions } from './session.ts'
import { serveFiles } from './static.ts'
import { Store, type Row } from './store.ts'
import { testSwitches } from './switches.ts'

interface ServerOptions {
  /** Where the data file lies, or ':memory:'. */
  dataDir: string
  /** Offers `/test/…`, by which tests expire sessions, break replies and set the clock. */
  testSwitches?: boolean
  /** What an empty data file is filled with; 'bulk' means benchmark sizes. */
  seed?: 'story' | 'bulk'
  /** The built client to serve. */
  clientDir?: string
}

declare module 'fastify' {
  interface FastifyRequest {
    user?: User
  }
}

const assets = fileURLToPath(new URL('./assets', import.meta.url))

export async function buildServer(options: ServerOptions): Promise<FastifyInstance> {
  const { dataDir } = options
  if (dataDir !== ':memory:') mkdirSync(dataDir, { recursive: true })
  const store = new Store(dataDir === ':memory:' ? dataDir : join(dataDir, 'demo.db'))
  const clock = new Clock()
  const fill = () => seed(store, clock, options.seed === 'bulk')
  fill()
  const sessions = new Sessions(store)
  const passwords = new Passwords(store)

  const app = Fastify({
    bodyLimit: SMALL,
    // A few requests of the client leave out "/action".
    rewriteUrl: ({ url = '/' }) => (/^\/(mobile|qz|dms|dmsapp|base|template)\//.test(url) ? `/action${url}` : url),
    forceCloseConnections: true,
  })
  app.addHook('onClose', () => store.close())
  addBodyParsers(app)
  addProtectiveHeaders(app)

  app.setErrorHandler((error: Error & { statusCode?: number }, _request, reply) => {
    if (error instanceof Refusal) {
      const { message, isOutdated, isGone } = error
      return reply.send({ success: false, message, ...(isOutdated && { outdated: true }), ...(isGone && { gone: true }) })
    }
    const status = error.statusCode ?? 500
    if (status >= 500) console.error(error)
    const message = status >= 500 ? '服务器内部错误' : status === 413 ? '提交的内容过大！' : '请求格式不正确！'
    return reply.code(status).send({ success: false, message })
  })

  if (options.testSwitches) testSwitches(app, { clock, sessions, store, reset: () => (store.clear(), fill()) })

  app.get('/config/config.json', (request, reply) => {
    const origin = `http://${request.headers.host}`
    return reply.header('cache-control', 'no-store').send({ ...config, CRMIP: origin, IP_LIST: [{ name: '演示服务器', val: origin }] })
  })

  app.post('/action/mobile/user/login', async (request, reply) => {
    const { j_username, j_password, j_postnid } = recordIn(request.body)
    const emp = (await passwords.check(String(j_username), String(j_password), request.ip)) ?? refuse('Bad credentials')
    const postns = positionsOf(emp)
    const { cookie, user } = sessions.open(emp.id, postns.find((id) => id === j_postnid) ?? postns[0]!)
    return reply.header('set-cookie', cookie).send({ success: true, result: user })
  })
  app.get('/action/forgotpassword.jsp', (_request, reply) =>
    reply.type('text/html; charset=utf-8').send('<!doctype html><meta name="viewport" content="width=device-width"><p>请联系系统管理员重置密码。'),
  )
  // Asked by the login page, before anybody is signed in.
  app.get('/action/mobile/appInfo/query', () => ({
    success: true,
    result: { appLV: config.VERSION, appMV: config.MINI_VERSION, updateTips: '' },
  }))
  app.get('/action/mobile/j_spring_security_logout', (request, reply) => {
    sessions.close(request.headers.cookie)
    return reply.send({ success: true })
  })

  await app.register(
    async (inner) => {
      // Before anything of the body is read.
      inner.addHook('onRequest', async (request, reply) => {
        reply.header('cache-control', 'no-store')
        request.user = sessions.user(request.headers.cookie)
        if (request.user) return
        // What is still on its way is thrown away; where that could be much, the connection ends.
        const { 'content-length': length = 0, 'transfer-encoding': isOpenEnded } = request.headers
        if (isOpenEnded || Number(length) > LARGE) reply.header('connection', 'close')
        // The client takes this status as the sign to log in again.
        return reply.code(sessions.expiredStatus).send({})
      })
      // An address table or a long list is a tenth of its size when compressed.
      inner.addHook('onSend', async (request, reply, payload) => {
        const worthwhile = typeof payload === 'string' && payload.length > 4096
        if (!worthwhile || !/\bgzip\b/.test(String(request.headers['accept-encoding']))) return payload
        reply.header('content-encoding', 'gzip').removeHeader('content-length')
        return promisify(gzip)(payload)
      })
      const api = new Api(inner, (request, reply): Call => ({
        store, clock, sessions, passwords, request, reply,
        user: request.user!,
        params: texts(request.query as Record<string, string | string[]>),
        body: (request.body ?? {}) as Row,
      }))
      for (const family of families) family(api)
    },
    { prefix: '/action' },
  )

  await serveFiles(app, { assets, client: options.clientDir })
  return app
}

const texts = (query: Record<string, string | string[]>) =>
  Object.fromEntries(Object.entries(query).map(([name, value]) => [name, String(value)]))
