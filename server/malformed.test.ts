// @vitest-environment node
import { readdirSync, readFileSync } from 'node:fs'
import type { FastifyInstance } from 'fastify'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { buildServer } from './app.ts'
import { families } from './families/index.ts'
import { Api } from './family.ts'
import { signIn } from './test.client.ts'

// Whatever a client sends, the server refuses or answers it: nothing is an error of its own.

const routes: { method: 'GET' | 'POST' | 'PUT'; url: string }[] = []
/**
 * Offers `route` alone, so the families themselves tell which paths there are, and a new route is
 * tried without a change here. Anything else a family called on it while registering would throw
 * as the module loads.
 */
const recorder = { route: (route: (typeof routes)[number]) => routes.push(route) } as unknown as FastifyInstance
for (const family of families) family(new Api(recorder, vi.fn()))

/** Every word of the rules: among them are all fields and parameters that these read. */
const folder = new URL('./families/', import.meta.url)
const files = readdirSync(folder, { recursive: true, encoding: 'utf8' }).filter((name) => name.endsWith('.ts') && !name.endsWith('.test.ts'))
const rules = files.map((name) => readFileSync(new URL(name, folder), 'utf8'))
/**
 * Whole words of two characters or more, each once. Names such as `constructor`, which
 * Object.prototype has too, are dropped; cases below send some of them by hand.
 */
const words = [...new Set(rules.join().match(/\b[a-z_]\w+/gi))].filter((word) => !(word in Object.prototype))
const filled = (value: unknown) => Object.fromEntries(words.map((word) => [word, value]))

let app: FastifyInstance
let headers: { cookie: string }
beforeAll(async () => {
  app = await buildServer({ dataDir: ':memory:' })
  headers = (await signIn(app, 'ZHANGWEI')).headers
})
afterAll(() => app.close())

interface Body {
  type: string
  text: string
}

let rounds = 0

/** Sends it everywhere; answers the paths that failed. */
async function failures(query: string, body?: Body): Promise<string[]> {
  const failed = []
  // From one address, so many wrong passwords would be slowed down.
  const remoteAddress = `10.0.0.${++rounds}`
  for (const { method, url } of routes) {
    // Without a body only GET routes are tried, with one only the others: for GET and no body,
    // true === false lets the route through.
    if ((method === 'GET') === Boolean(body)) continue
    // These headers replace the plain ones when spread below, so they repeat the cookie; without
    // it a body would arrive without a sign-in.
    const sent = body && { payload: body.text, headers: { ...headers, 'content-type': body.type } }
    const reply = await app.inject({ method, url: `/action${url.replace('*', 'x')}?${query}`, headers, remoteAddress, ...sent })
    // A refusal below 500 is a fair answer. Failures are gathered, so one run names all bad paths.
    if (reply.statusCode >= 500) failed.push(`${method} ${url}`)
  }
  return failed
}

// A repeated name may arrive as a list, `constructor` finds a function in a plain object, -1e999
// becomes -Infinity as a number, and %E4 is the first byte of a character whose rest is missing.
test.each([
  ['repeated', words.map((word) => `${word}=1&${word}=2`).join('&')],
  ['names of what every object has', words.map((word) => `${word}=constructor`).join('&')],
  // Alone, as other parameters may leave no rows to look at.
  ['one such name', 'status=constructor'],
  ['prototypes', words.map((word) => `${word}=__proto__`).join('&') + '&__proto__=1&constructor=1&toString=1'],
  ['numbers out of reach', words.map((word) => `${word}=-1e999`).join('&')],
  ['empty', words.map((word) => `${word}=`).join('&')],
  ['half a character', 'id=%E4%&%=%'],
  ['an outlet', words.map((word) => `${word}=ST-00006`).join('&')],
])('parameters: %s', async (_what, query) => {
  expect(await failures(query)).toEqual([])
})

const json = (value: unknown): Body => ({ type: 'application/json', text: JSON.stringify(value) })

// An object whose toString and valueOf are numbers cannot become text: String() throws on it. In
// the `everything` cases `id` stands after the spread, so 'ODD' wins over the odd value.
test.each<[string, Body]>([
  ['broken', { type: 'application/json', text: '{"id":' }],
  ['a prototype', { type: 'application/json', text: '{"__proto__":{"id":"1"},"constructor":{"prototype":{}}}' }],
  ['functions replaced', json({ id: 'F', name: { toString: 1, valueOf: 1 } })],
  ['another type', { type: 'text/xml', text: '<id/>' }],
  ['a picture', { type: 'image/jpeg', text: 'JFIF' }],
  ['a form', { type: 'application/x-www-form-urlencoded', text: 'id=1&id=2&__proto__=3' }],
  ['null', json(null)],
  ['a text', json('id')],
  ['a list', json([])],
  ['a list of anything', json([null, 1, [], 'id'])],
  ['an object as id', json({ id: { id: 1 } })],
  ...[null, true, 7, 'ST-00006', 'constructor', [], {}, [null], [[{}]], [{ id: 1 }]].map((value): [string, Body] => [
    `everything ${JSON.stringify(value)}`, json({ ...filled(value), id: 'ODD' }),
  ]),
  ['everything a number, the id too', json(filled(5))],
  ['everything true, the id too', json(filled(true))],
])('a body: %s', async (_what, body) => {
  expect(await failures('', body)).toEqual([])
})

// Has to stay last: the tests share one store in memory, which holds the odd records only after
// the bodies above have been sent.
test('what was stored on the way can still be read by everybody', async () => {
  expect(await failures('pageSize=9999&searchText=x&sortType=nameOrder')).toEqual([])
})
