/*
 * Runs the login with the real request, retry and storage code, and mocks its edges: alerts,
 * navigation, the credential store and the global fetch. The login tests queue or fix the server's
 * replies in fetch, call doLogin, then read what was sent, stored, shown or opened. Mocks,
 * credentials and the shared ROOT are set afresh before each test. The last two tests leave the
 * login aside and check the server list and the choice of a server through localStorage.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { ROOT } from '@/app/config'
import { installSend } from '@/services/http'
import { doLogin } from './login.service'
import { loadServers, saveServer } from './netList'
import { retryInterceptor } from './retry'

/**
 * Vitest lifts vi.mock above the imports, so what its factories use must be hoisted with them; an
 * ordinary const would not be initialised yet.
 */
const { showAlert, gotoMainPage, credentials } = vi.hoisted(() => ({
  showAlert: vi.fn(),
  gotoMainPage: vi.fn(),
  credentials: new Map<string, string>(),
}))
vi.mock('@/app/alert', () => ({ showAlert }))
vi.mock('@/app/navigate', () => ({ gotoMainPage }))
// happy-dom has no IndexedDB; the store itself is tested in a browser.
vi.mock('@/platform/credentials', () => ({
  getCredential: async (name: string) => credentials.get(name) ?? '',
  setCredential: async (name: string, value: string) => void credentials.set(name, value),
  removeCredential: async (name: string) => void credentials.delete(name),
  clearCredentials: async () => credentials.clear(),
  makeVerifier: async (password: string) => `hash of ${password}`,
  matchesVerifier: async (password: string, verifier: string) => verifier === `hash of ${password}`,
}))

const fetch = vi.fn<(url: string, init: RequestInit) => Promise<Response>>()
/**
 * Answers one request. The Response is built when fetch is called, since its body can be read just
 * once.
 */
const answer = (reply: unknown) => fetch.mockImplementationOnce(async () => new Response(JSON.stringify(reply)))
const user = { login: 'ZHANGWEI', postn_id: 'POS-1', name: '张伟' }
const online = { onlineFlag: true, rememberPassword: true }

/** The phone after a sign-in of ZHANGWEI. */
function signedInBefore() {
  localStorage.setItem('Quor_User_name', 'ZHANGWEI')
  localStorage.setItem('Quor_User_postnId', 'POS-1')
  localStorage.setItem('Quor_SearchHistory_json_string', '[1]')
  localStorage.setItem('APP_IP', '{"val":"http://server"}')
  credentials.set('Quor_user_password', 'demo123')
  credentials.set('Quor_last_user_password_verifier', 'hash of demo123')
}

beforeEach(() => {
  // Drops queued replies too, so an unused one can't reach the next test.
  vi.resetAllMocks()
  credentials.clear()
  vi.stubGlobal('fetch', fetch)
  installSend(retryInterceptor)
  Object.assign(ROOT, { __URL__: 'http://server/action', APP_ID: 'com.qz.crm', IP: 'http://server' })
})

// Blanks go before the names are compared, the wide one in the middle as well, so the first name
// equals the stored ZHANGWEI and sends POS-1; LIMING differs and sends no position.
test.each([
  [' zhang　wei ', 'POS-1'],
  ['LIMING', ''],
])('%j signs in on the last position when it was his', async (name, postn) => {
  signedInBefore()
  answer({ success: true, result: user })
  await doLogin(name, 'p w&', online)
  const [url, init] = fetch.mock.calls[0]!
  expect(url).toBe('http://server/action/mobile/user/login')
  expect(init.body).toBe(`j_username=${name.trim().replace('　', '').toUpperCase()}&j_password=p%20w%26&j_appid=com.qz.crm&j_postnid=${postn}`)
  expect(init.headers).toMatchObject({ deviceUUID: '', 'Content-Type': 'application/x-www-form-urlencoded' })
})

test.each([
  ['ZHANGWEI', '[1]'],
  ['LIMING', null],
])('%s signs in after ZHANGWEI', async (login, history) => {
  signedInBefore()
  answer({ success: true, result: { ...user, login } })
  await doLogin(login, 'new', { onlineFlag: true, rememberPassword: false })
  expect(localStorage.getItem('Quor_SearchHistory_json_string')).toBe(history)
  expect(localStorage.getItem('APP_IP')).toBe('{"val":"http://server"}')
  expect(JSON.parse(localStorage.getItem('Quor_User_json_string')!).login).toBe(login)
  // Both ways end empty: for LIMING the whole store is cleared first, for ZHANGWEI the entries are
  // removed one by one because remember is off.
  expect([...credentials]).toEqual([])
  expect(gotoMainPage).toHaveBeenCalledOnce()
})

test('no password lies in the open', async () => {
  answer({ success: true, result: user, token: 'T0KEN' })
  await doLogin('ZHANGWEI', 'S3CRET', online)
  expect(credentials.get('Quor_user_password')).toBe('S3CRET')
  // The token stands beside result in the reply, and only result is written to storage.
  expect(JSON.stringify({ ...localStorage })).not.toMatch(/S3CRET|T0KEN/)
})

// The number counts requests. A refusal is final after one; a success without a login name is
// asked once more before the general message appears.
test.each([
  [{ success: false, message: 'Bad credentials' }, '您输入的密码不正确，请确认！', 1],
  [{ success: false, message: '账号已停用' }, '账号已停用', 1],
  [{ success: true, result: {} }, '登陆失败,系统错误!', 2],
])('the answer %j says %s', async (reply, message, requests) => {
  fetch.mockImplementation(async () => new Response(JSON.stringify(reply)))
  await doLogin('ZHANGWEI', 'x', online)
  expect(showAlert.mock.calls).toEqual([[message]])
  expect(fetch).toHaveBeenCalledTimes(requests)
  expect(gotoMainPage).not.toHaveBeenCalled()
})

test('a server that stays silent is asked four times within a minute, and may have changed the user', async () => {
  signedInBefore()
  vi.useFakeTimers()
  // Settles only through the abort signal, so each try lasts its full 15 seconds: two tries in
  // retryInterceptor times two in loginOnline make 4 × 15 = 60.
  fetch.mockImplementation(
    (_, { signal }) => new Promise((_resolve, reject) => signal!.addEventListener('abort', () => reject(new Error('aborted')))),
  )
  const done = doLogin('LIMING', 'x', online)
  await vi.advanceTimersByTimeAsync(60_000)
  await done
  vi.useRealTimers()
  expect(fetch).toHaveBeenCalledTimes(4)
  expect(showAlert.mock.calls).toEqual([['登陆失败,系统错误，请检查网络是否正常！']])
  // The requests may have reached the server as LIMING while the phone still holds ZHANGWEI.
  expect(localStorage.getItem('Quor_session_in_doubt')).toBe('Y')
})

test.each([
  ['ZHANGWEI', 'demo123', '', undefined],
  ['ZHANGWEI', 'wrong', '', '密码不正确！请确认'],
  ['LIMING', 'demo123', '', '用户名不符合上次登录用户，无法登录！'],
  ['ZHANGWEI', 'demo123', 'password', '上次登录密码为空，无法离线登录！'],
  ['ZHANGWEI', 'demo123', 'name', '上次登录用户名为空，无法离线登录！'],
])('offline: %s with %s, missing: %s', async (name, password, missing, message) => {
  signedInBefore()
  if (missing === 'password') credentials.clear()
  if (missing === 'name') localStorage.removeItem('Quor_User_name')
  await doLogin(name, password, { onlineFlag: false, rememberPassword: true })
  expect(showAlert.mock.calls).toEqual(message ? [[message]] : [])
  expect(gotoMainPage).toHaveBeenCalledTimes(message ? 0 : 1)
  // Written only after the last check has passed, so a refused login leaves no trace here.
  expect(localStorage.getItem('Quor_user_offline')).toBe(message ? null : 'N')
  expect(fetch).not.toHaveBeenCalled()
})

test('the servers of the value lists join the stored ones', () => {
  const lov = (type: string, name: string, val: string) => ({ type, name, val })
  localStorage.setItem('APP_IP_LIST', JSON.stringify([{ name: '甲', val: 'http://a/x' }, { name: '乙', val: 'http://b' }]))
  localStorage.setItem(
    'Quor_StaticValue_json_string',
    JSON.stringify([
      lov('QZ_NET_LIST_JX', '空', ''),
      lov('QZ_NET_LIST_JX', '甲新', 'HTTP://A'),
      lov('QZ_NET_LIST_JX', '丙', 'http://c'),
      lov('QZ_NET_LIST_ZY', '自有', 'http://own'),
    ]),
  )
  // 甲新 takes the place of 甲 because the stored address contains the new one once case is ignored;
  // the entry without an address is skipped, 丙 is appended, and 自有 waits for another APP_ID.
  const expected = [{ name: '甲新', val: 'HTTP://A' }, { name: '乙', val: 'http://b' }, { name: '丙', val: 'http://c' }]
  expect(loadServers().netList).toEqual(expected)
  ROOT.APP_ID = 'com.corvel.crm'
  // The first load stored its result, so 丙 is still there although this APP_ID now reads the other
  // group.
  expect(loadServers().netList).toEqual([...expected, { name: '自有', val: 'http://own' }])
})

test.each([
  ['http://b', { name: '乙', val: 'http://b' }],
  [' https://new:8080/ ', { name: '临时服务器', val: 'https://new:8080' }],
  ['http://b / ', { name: '乙', val: 'http://b' }],
  ['', null],
  ['http://', null],
  ['http://b/?from=mail', null],
  ['javascript:alert(1)', null],
])('%j as the server', (address, kept) => {
  // The kept address is the typed one without trailing blanks and slashes, the name that of a
  // stored entry containing it. A bare scheme loses its slashes and fails the pattern.
  expect(saveServer(address, [{ name: '乙', val: 'http://b/' }])).toBe(kept !== null)
  expect(JSON.parse(localStorage.getItem('APP_IP') ?? 'null')).toEqual(kept)
})
