/*
 * Sends requests through the session recovery to a small server made of a replaced fetch. That
 * server answers with the expired status until a sign-in opens the session, and it records each
 * request it gets. Where a sign-in takes part, a test starts the request, moves the fake clock and
 * only then awaits the answer. The setup makes the user in memory and the stored one agree, since
 * a difference means that somebody else has signed in.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { login, ROOT } from '@/app/config'
import { localLog } from '@/app/log'
import { root } from '@/app/state'
import { dialogs } from '@/platform/dialogs'
import { clearItems, getItem, setItem } from '@/platform/storage'
import type { User } from './auth'
import { http, installSend, transport, UnsentFailure } from './http'
import { sessionRecoverer } from './session'

const gotoLoginPage = vi.hoisted(() => vi.fn())
const gotoMainPage = vi.hoisted(() => vi.fn())
vi.mock('@/app/navigate', () => ({ gotoLoginPage, gotoMainPage }))

const LOGIN = '/mobile/user/login'
/** What reached the server, in order. */
let asked: { path: string; body: unknown }[]
/**
 * Whether the server has a session. The usual signIn sets it; a test that leaves it false gets the
 * expired status again after a sign-in.
 */
let isOpen: boolean
/** The status by which the server tells an ended session. */
let expired: number
/**
 * Gets the signal of the request, so that a test can let the sign-in hang until it is aborted.
 */
let signIn: (signal: AbortSignal) => Response | Promise<Response>

/**
 * A Response with status 204 may not have a body; the constructor throws if it is given one.
 */
const reply = (body: object, status = 200) => new Response(status === 204 ? null : JSON.stringify(body), { status })
const count = (path: string) => asked.filter((one) => one.path === path).length

beforeEach(() => {
  vi.useFakeTimers()
  asked = []
  isOpen = false
  expired = 220
  localLog.length = 0
  Object.assign(ROOT, { __URL__: 'http://server/action', __ONLINE__: true, APP_ID: 'app' })
  root.user = { login: 'ZHANGWEI', postn_id: 'POS 1' } as User
  setItem('Quor_User_json_string', JSON.stringify(root.user))
  // The & in the password and the blank in the position show whether the sign-in form is encoded.
  Object.assign(login, { Quor_User_name: 'ZHANGWEI', Quor_User_postnId: 'POS 1', password: Promise.resolve('p&w') })
  signIn = () => {
    isOpen = true
    return reply({ success: true })
  }
  vi.stubGlobal('fetch', async (url: string, { body, signal }: RequestInit) => {
    const path = url.replace(ROOT.__URL__, '')
    // Recorded before the answer is chosen, so refused and hanging requests count as well.
    asked.push({ path, body })
    if (path === LOGIN) return signIn(signal!)
    return isOpen ? reply({ success: true, result: path }) : reply({}, expired)
  })
  // Installed anew each time, because one test below puts the plain transport in its place.
  installSend(sessionRecoverer)
})
afterEach(() => {
  vi.useRealTimers()
  vi.clearAllMocks()
})

test.each([220, 204])('several requests that meet the end of the session (%d) share one new sign-in', async (status) => {
  expired = status
  const save = { name: '好邻居' }
  const answers = Promise.all([http.get('/one'), http.post('/two', save), http.get('/three')])
  await vi.runAllTimersAsync()
  expect((await answers).map(({ result }) => result)).toEqual(['/one', '/two', '/three'])
  expect(count(LOGIN)).toBe(1)
  expect(asked.find(({ path }) => path === LOGIN)?.body).toBe('j_username=ZHANGWEI&j_password=p%26w&j_postnid=POS%201&j_appid=app')
  // The body goes out twice and unchanged: once into the ended session, once after the sign-in.
  expect(asked.filter(({ path }) => path === '/two').map(({ body }) => body)).toEqual(Array(2).fill(JSON.stringify(save)))
  expect(gotoLoginPage).not.toHaveBeenCalled()
  expect(localLog).toEqual([])
})

test('a request made during the new sign-in is held, not sent into the expired session', async () => {
  const first = http.get('/first')
  await vi.advanceTimersByTimeAsync(100)
  const second = http.get('/second')
  await vi.advanceTimersByTimeAsync(1800)
  // After 1.9 seconds the sign-in is still under way and the second request waits. The count of 1
  // at the end shows that it was sent just once, into the new session.
  expect(count('/second')).toBe(0)
  await vi.runAllTimersAsync()
  expect(await second).toMatchObject({ success: true })
  await first
  expect(count('/second')).toBe(1)
})

// The numbers are the sign-ins and the times that /save was sent. In the last row the sign-in
// succeeds without opening a session: the request is repeated once, meets 220 again and ends
// there, so there is no endless loop.
test.each<[string, () => void, number, number]>([
  ['without a remembered password', () => (login.password = Promise.resolve('')), 0, 1],
  ['when the sign-in is refused', () => (signIn = () => reply({ success: false })), 1, 1],
  ['when the sign-in is forbidden', () => (signIn = () => reply({}, 403)), 1, 1],
  ['when the server forgets the session at once again', () => (signIn = () => reply({ success: true })), 1, 2],
])('the login page comes %s', async (_, arrange, signIns, tries) => {
  arrange()
  // The expectation is attached before the clock moves; otherwise the rejection would come while
  // nobody handles it.
  const answer = expect(http.post('/save', {})).rejects.toMatchObject({ status: 220 })
  await vi.runAllTimersAsync()
  await answer
  expect(gotoLoginPage).toHaveBeenCalledOnce()
  expect([count(LOGIN), count('/save')]).toEqual([signIns, tries])
  expect(JSON.stringify(localLog)).not.toContain('p%26w')
})

// Neither case says that the password is wrong, so the failure has status 0 instead of 220 and the
// login page stays away.
test.each<[string, typeof signIn]>([
  ['an error of the gateway', () => reply({}, 502)],
  ['no answer at all', (signal) => new Promise((_, reject) => signal.addEventListener('abort', reject))],
])('a new sign-in that meets %s leaves the user on his page', async (_, meets) => {
  signIn = meets
  const answer = expect(http.post('/save', {})).rejects.toMatchObject({ status: 0, aborted: false })
  // Long enough for the hanging sign-in to be aborted, which is what rejects its promise.
  await vi.advanceTimersByTimeAsync(61_000)
  await answer
  expect(gotoLoginPage).not.toHaveBeenCalled()
  signIn = () => ((isOpen = true), reply({ success: true }))
  // A failed sign-in must not block later ones: the next request tries again and gets through.
  const again = http.post('/save', {})
  await vi.runAllTimersAsync()
  expect(await again).toMatchObject({ success: true })
})

test('without a network nothing is sent, and the log tells it', async () => {
  ROOT.__ONLINE__ = false
  await expect(http.get('/one')).rejects.toThrow()
  expect(asked).toEqual([])
  expect(localLog.map(({ log }) => log)).toEqual([expect.stringContaining('出现返回异常'), expect.stringContaining('/one')])
})

test('without a network nobody is sent to the login page, whatever the session is', async () => {
  login.password = Promise.resolve('')
  // With this mark a sign-in is due before anything is sent, and without a password there can be
  // none. Offline, that must not matter yet.
  setItem('Quor_session_in_doubt', 'Y')
  ROOT.__URL__ = 'https://server/action'
  const network = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
  await expect(http.post('/save')).rejects.toBeInstanceOf(UnsentFailure)
  network.mockRestore()
  expect(gotoLoginPage).not.toHaveBeenCalled()
  // This 220 does not come from the server, as the empty record below shows. With the network
  // back, the missing password leads to the login page.
  await expect(http.post('/save')).rejects.toMatchObject({ status: 220 })
  expect(gotoLoginPage).toHaveBeenCalledOnce()
  expect(asked).toEqual([])
})

test('a page in place of an answer is a failure, not an answer', async () => {
  vi.stubGlobal('fetch', async () => new Response('<html>gateway</html>'))
  await expect(http.get('/one')).rejects.toMatchObject({ statusText: 'unreadable reply' })
})

// The plain transport neither signs in nor repeats, so one request is recorded and the caller gets
// a reply without success.
test.each([220, 204])('in the messenger the end of the session (%d) is an answer, though no success', async (status) => {
  expired = status
  installSend(transport)
  expect((await http.get('/one')).success).toBeFalsy()
  expect(asked).toHaveLength(1)
})

test('whoever clears the storage in the settings works on until the next start', async () => {
  isOpen = true
  // Removes the stored user too. A missing one must not be taken for somebody else.
  clearItems()
  expect((await http.get('/one')).success).toBe(true)
  expect(dialogs).toHaveLength(0)
})

test('nothing is sent under the name of somebody who has signed in in another tab; the page opens anew', async () => {
  setItem('Quor_User_json_string', JSON.stringify({ login: 'WANGFANG', postn_id: 'POS 2' }))
  // Both requests are refused, yet they share one dialog, and closing it opens the main page.
  const answers = Promise.allSettled([http.post('/order'), http.post('/order')])
  await vi.runAllTimersAsync()
  expect((await answers).map(({ status }) => status)).toEqual(['rejected', 'rejected'])
  expect(asked).toEqual([])
  expect(dialogs).toHaveLength(1)
  dialogs[0]!.close(0)
  await vi.runAllTimersAsync()
  expect(gotoMainPage).toHaveBeenCalledOnce()
})

test('a new sign-in that comes after somebody else has signed in leaves him no session of another', async () => {
  const other = { login: 'WANGFANG', postn_id: 'POS 2' }
  // The stored user changes while the sign-in is under way, so the session that it opens belongs
  // to the former user and the order must not follow.
  signIn = async () => {
    setItem('Quor_User_json_string', JSON.stringify(other))
    isOpen = true
    return reply({ success: true })
  }
  const answer = expect(http.post('/order')).rejects.toThrow()
  await vi.runAllTimersAsync()
  await answer

  // His page signs in anew before it sends anything.
  asked = []
  // The server's session is still open, so the order alone would pass. That the sign-in comes
  // first shows that the session was marked as doubtful; afterwards the mark is gone.
  root.user = other as User
  const saving = http.post('/order')
  await vi.runAllTimersAsync()
  expect((await saving).success).toBe(true)
  expect(asked.map(({ path }) => path)).toEqual([LOGIN, '/order'])
  expect(getItem('Quor_session_in_doubt')).toBe('')
})
