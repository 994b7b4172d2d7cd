import { expect, test, vi } from 'vitest'
import { configure, getplaftorm, ROOT, type ServerEntry } from './config'

test.each([
  ['Mozilla/5.0 (iPhone) MicroMessenger/8.0', 'weixin'],
  ['Mozilla/5.0 (iPhone)', 'iphone'],
  ['Mozilla/5.0 (iPad) like Android', 'ipad'],
  ['Mozilla/5.0 (Linux; Android 12)', 'android'],
  ['Mozilla/5.0 (Macintosh)', 'web'],
])('%s is %s', (agent, type) => expect(getplaftorm(agent)).toBe(type))

const [a, b, c] = ['a', 'b', 'c'].map((name) => ({ name, val: `http://${name}` })) as [ServerEntry, ServerEntry, ServerEntry]
const typed = { name: '临时服务器', val: 'http://typed' }

function serveConfig(IP_LIST: unknown, status = 200) {
  const file = { APP_ID: 'com.qz.crm', IP: 'http://ignored', IP_LIST }
  vi.stubGlobal('fetch', async () => new Response(typeof IP_LIST === 'string' ? IP_LIST : JSON.stringify(file), { status }))
}

const store = (choice: unknown, list: unknown) => {
  localStorage.setItem('APP_IP_LIST_RESET', 'true')
  localStorage.setItem('APP_IP', typeof choice === 'string' ? choice : JSON.stringify(choice))
  localStorage.setItem('APP_IP_LIST', typeof list === 'string' ? list : JSON.stringify(list))
}
const stored = (key: string) => JSON.parse(localStorage.getItem(key)!)

test('the first start takes the first server of the file', async () => {
  serveConfig([a, b])
  expect(await configure()).toBe(true)
  expect(ROOT).toMatchObject({ APP_ID: 'com.qz.crm', IP: a.val, __URL__: 'http://a/action' })
  expect([stored('APP_IP'), stored('APP_IP_LIST')]).toEqual([a, [a, b]])
})

test.each([
  ['the choice and the names on the phone stay', b, [{ ...a, name: 'mine' }, b], b, [{ ...a, name: 'mine' }, b, c]],
  ['an address that is in no list is used', typed, [a], typed, [a, b, c]],
  ['an empty list is filled up', b, [], b, [a, b, c]],
  ['an unreadable list costs no choice', b, '[{', b, [a, b, c]],
  ['an unreadable choice costs no list', '{', [c], c, [c, a, b]],
])('%s', async (_, choice, list, chosen, offered) => {
  store(choice, list)
  serveConfig([a, b, c])
  await configure()
  expect(ROOT.IP).toBe(chosen.val)
  expect([stored('APP_IP'), stored('APP_IP_LIST')]).toEqual([chosen, offered])
})

test('what an earlier release left is replaced once', async () => {
  store(c, [c])
  localStorage.removeItem('APP_IP_LIST_RESET')
  serveConfig([a])
  await configure()
  expect(ROOT.IP).toBe(a.val)
  expect(stored('APP_IP_LIST')).toEqual([a])
})

test.each([
  ['is no JSON', '<html>', 200],
  ['is missing', '{}', 404],
])('the stored server serves when the file %s', async (_, text, status) => {
  store(b, [a, b])
  serveConfig(text, status)
  expect(await configure()).toBe(false)
  expect(ROOT.__URL__).toBe('http://b/action')
})

test('an address of its own for the API goes before the choice of server', async () => {
  localStorage.setItem('Quor_PUBLIC_URL', 'http://other/api')
  serveConfig([a])
  await configure()
  expect(ROOT.__URL__).toBe('http://other/api')
})
