// @vitest-environment node
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { FastifyInstance } from 'fastify'
import { afterAll, beforeAll, beforeEach, describe, expect, test } from 'vitest'
import { buildServer } from './app.ts'
import { DEMO_PASSWORD } from './seed/people.ts'
import type { Row } from './store.ts'
import { signIn } from './test.client.ts'

const OUTLETS = '/qz/accounts/queryAllAcctPage'
/**
 * Has no id, so each test adds its own where it needs to find the record again.
 */
const outlet = { acctName: '新街口便利店', acctType: 'Store', acctParentId: 'DL-01' }

let app: FastifyInstance
beforeAll(async () => {
  app = await buildServer({ dataDir: ':memory:', testSwitches: true })
})
// The tests share one server and change its passwords, records, clock and expiry status. Without
// the reset, the sign-ins after the password test would fail, and a status of 204 would linger
// where later tests expect 220.
beforeEach(async () => {
  await app.inject({ method: 'POST', url: '/test/reset' })
})
afterAll(() => app.close())

describe('session', () => {
  test('a wrong password opens none', async () => {
    const { reply, raw } = await signIn(app, 'ZHANGWEI', 'demo124')
    expect(reply).toEqual({ success: false, message: 'Bad credentials' })
    // 220 is the status a request without a session gets until `/test/expire` sets another.
    expect((await raw(OUTLETS)).statusCode).toBe(220)
  })

  // Expiring drops the open sessions and sets the status for requests without one. The old cookie
  // stays useless afterwards; only the new sign-in opens a session that answers 200.
  test.each([220, 204])('an ended one is answered with %i until the next sign-in', async (status) => {
    const { raw } = await signIn(app, 'ZHANGWEI')
    expect((await raw(OUTLETS)).statusCode).toBe(200)
    await app.inject({ method: 'POST', url: '/test/expire', payload: { status } })
    expect((await raw(OUTLETS)).statusCode).toBe(status)
    expect((await (await signIn(app, 'ZHANGWEI')).raw(OUTLETS)).statusCode).toBe(200)
  })

  test('logout ends it', async () => {
    const { raw } = await signIn(app, 'ZHANGWEI')
    await raw('/mobile/j_spring_security_logout')
    expect((await raw(OUTLETS)).statusCode).toBe(220)
  })

  test('the record carries no password; a change of position changes what is seen', async () => {
    const { reply, get, post } = await signIn(app, 'ZHANGWEI')
    expect(JSON.stringify(reply)).not.toMatch(/password/i)
    const before = await get<Row[]>(OUTLETS, { acctType: 'Store', security: 'my' })
    // A position that is not among his own is refused; the next call names one that is.
    expect((await post('/mobile/postn/changeLoginPostn', { postnId: 'POS-HQ' })).success).toBe(false)
    const changed = await post('/mobile/postn/changeLoginPostn', { postnId: 'POS-NJ-12' })
    expect(changed.result.postn_id).toBe('POS-NJ-12')
    // The position is kept in the session, so the same client, sending the same query, now gets
    // the outlets of the other position. Comparing the first ids needs at least one outlet at
    // both.
    expect((await get<Row[]>(OUTLETS, { acctType: 'Store', security: 'my' })).result[0]!.id).not.toBe(before.result[0]!.id)
  })

  test('a new password needs the old one, takes its place and ends the sessions on other phones', async () => {
    const change = { newPassword: 'milk2025', checkPassword: 'milk2025' }
    // Two sessions of one user and one of a colleague: the first changes the password, the second
    // must end, and the third shows that other users are left alone.
    const [{ raw, post }, elsewhere, colleague] = [await signIn(app, 'ZHANGWEI'), await signIn(app, 'ZHANGWEI'), await signIn(app, 'SUNLI')]
    const statuses = () => Promise.all([raw, elsewhere.raw, colleague.raw].map(async (ask) => (await ask(OUTLETS)).statusCode))
    expect((await post('/mobile/system/modifyPassword', { ...change, oldPassword: 'x' })).success).toBe(false)
    // A refused change must not end a session either.
    expect(await statuses()).toEqual([200, 200, 200])
    // The second time as after a lost answer.
    for (let time = 0; time < 2; time++) expect((await post('/mobile/system/modifyPassword', { ...change, oldPassword: DEMO_PASSWORD })).success).toBe(true)
    // Only sessions with the same employee but another token are closed, so the phone that made
    // the change stays signed in.
    expect(await statuses()).toEqual([200, 220, 200])
    expect((await signIn(app, 'ZHANGWEI')).reply.success).toBe(false)
    expect((await signIn(app, 'ZHANGWEI', 'milk2025')).reply.success).toBe(true)
  })
})

describe('lists', () => {
  // `currentCount` is an offset in rows, not a page number: 0 gives rows 0 to 19 and 20 gives rows
  // 20 to 39, at the default page size of 20. Together they must equal the first 40 of the
  // undivided list. The count is that of the rows before paging, so it can match `all` only while
  // there are no more than 500 outlets.
  test('page by offset without gap or overlap, and count only on request', async () => {
    const { get } = await signIn(app, 'LIMING')
    const ask = { acctType: 'Store', security: 'subOrg' }
    const first = await get<Row[]>(OUTLETS, { ...ask, currentCount: '0', totalFlag: 'true' })
    const second = await get<Row[]>(OUTLETS, { ...ask, currentCount: '20', totalFlag: 'false' })
    const all = await get<Row[]>(OUTLETS, { ...ask, pageSize: '500' })
    expect(first.result.map((row) => row.pageSize)).toEqual(Array(20).fill(20))
    expect([...first.result, ...second.result].map((row) => row.id)).toEqual(all.result.slice(0, 40).map((row) => row.id))
    expect(first.count).toBe(all.result.length)
    expect(second).not.toHaveProperty('count')
  })

  test('search and filters narrow together; null means nothing chosen', async () => {
    const { get } = await signIn(app, 'LIMING')
    // `city` arrives as the text 'null' and must be skipped; compared literally, it would match no
    // outlet and leave the result empty.
    const { result } = await get<Row[]>(OUTLETS, { acctType: 'Store', district: '鼓楼区', city: 'null', searchText: '超市', pageSize: '500' })
    // Needed because `every` is true for an empty list, which would let the next check pass
    // without testing a row.
    expect(result.length).toBeGreaterThan(0)
    expect(result.every((row) => row.district === '鼓楼区' && String(row.acctName).includes('超市'))).toBe(true)
  })
})

describe('what a user may see', () => {
  // Reduces the visible outlets to the positions that own them, so a case states whose records are
  // seen and not how many. The page size of 500 keeps owners on later pages from being missed.
  const owners = async (login: string, query: Record<string, string>) => {
    const { get } = await signIn(app, login)
    const { result } = await get<Row[]>(OUTLETS, { acctType: 'Store', pageSize: '500', ...query })
    return new Set(result.map((row) => row.postnId))
  }

  // What is seen follows from the signed-in user; the query can only narrow it. ZHANGWEI therefore
  // gains nothing by sending another position, organisation and role. LIMING sees none under 'my'
  // but those of three positions under 'subOrg'. An empty `acctParentId` counts as not sent,
  // whereas 'DL-03' leaves CHENJIE with nothing.
  test.each([
    ['ZHANGWEI', { security: 'my' }, ['POS-NJ-11']],
    ['ZHANGWEI', { security: 'all' }, ['POS-NJ-11']],
    ['ZHANGWEI', { security: 'all', postnId: 'POS-HQ', orgId: 'ORG-HQ', systemrole: 'Boss' }, ['POS-NJ-11']],
    ['LIMING', { security: 'my' }, []],
    ['LIMING', { security: 'subOrg' }, ['POS-NJ-11', 'POS-NJ-12', 'POS-NJ-21']],
    ['LIMING', { security: 'all' }, ['POS-NJ-11', 'POS-NJ-12', 'POS-NJ-21']],
    ['FENGYAN', { security: 'all' }, ['POS-NJ-11', 'POS-NJ-12', 'POS-NJ-21', 'POS-SZ-11']],
    // Of the dealer, whoever looks after the outlets.
    ['CHENJIE', { security: 'all', acctParentId: '' }, ['POS-NJ-11', 'POS-NJ-12']],
    ['CHENJIE', { security: 'all', acctParentId: 'DL-03' }, []],
  ])('%s asking for %o', async (login, query, expected) => {
    // A set keeps the order in which the rows came, so it is sorted; the expected positions must
    // be listed in sorted order too.
    expect([...(await owners(login, query))].sort()).toEqual(expected)
  })

  // Each route is tried on its own, since a list that hides a record does not prove that its id is
  // refused elsewhere. The insert uses no foreign id but claims a foreign position as owner.
  test('reading, changing or taking the records of others is refused', async () => {
    const { get, post } = await signIn(app, 'ZHENGHAO')
    const id = 'ST-00001'
    expect((await get('/qz/accounts/queryById', { id })).success).toBe(false)
    expect((await post('/qz/accounts/updateDot', { ...outlet, id })).success).toBe(false)
    expect((await post('/qz/accounts/insertDot', { ...outlet, postnId: 'POS-NJ-11' })).success).toBe(false)
  })
})

describe('saving', () => {
  test('an insert sent twice makes one record, with the marks of the server', async () => {
    const { get, post, reply } = await signIn(app, 'ZHANGWEI')
    // The client chooses the id, which is how the repeated insert is recognised. `acctStatus` and
    // `createdBy` are sent with values that the server must replace.
    const sent = { ...outlet, id: 'NEW-1', dataOperationType: 'new', acctStatus: 'Y', createdBy: 'EMP-99' }
    await post('/qz/accounts/insertDot', sent)
    await post('/qz/accounts/insertDot', sent)
    const { result } = await get<Row[]>(OUTLETS, { acctType: 'Store', searchText: outlet.acctName })
    expect(result).toHaveLength(1)
    // The status becomes 'NEW', the creator is the signed-in user, and the dealer's name is filled
    // in from `acctParentId`, which is all that was sent.
    expect(result[0]).toMatchObject({ id: 'NEW-1', acctStatus: 'NEW', createdBy: reply.result.id, acctParentName: '南京金穗食品贸易有限公司' })
    expect(result[0]).not.toHaveProperty('dataOperationType')
  })

  test('a refused row leaves none of its list', async () => {
    const { get, post } = await signIn(app, 'ZHANGWEI')
    // The first row is valid and the second lacks a name. The first must not remain, or sending
    // the corrected list again would meet a record that is already there.
    const saved = await post('/qz/accounts/insertDot', [{ ...outlet, id: 'NEW-1' }, { id: 'NEW-2' }])
    expect(saved).toEqual({ success: false, message: '请填写网点名称' })
    expect((await get('/qz/accounts/queryById', { id: 'NEW-1' })).success).toBe(false)
  })

  test('outlives a restart, as does the order of the list', async () => {
    // A real directory, because a store in memory would be gone with the first server.
    const dataDir = mkdtempSync(join(tmpdir(), 'field-sales-'))
    try {
      // Signs in anew at each call, since sessions live in the memory of the process and do not
      // survive the restart.
      const list = async (server: FastifyInstance) => (await signIn(server, 'ZHANGWEI')).get<Row[]>(OUTLETS, { acctType: 'Store', security: 'my' })
      const first = await buildServer({ dataDir })
      await (await signIn(first, 'ZHANGWEI')).post('/qz/accounts/insertDot', { ...outlet, id: 'NEW-1' })
      const before = await list(first)
      // The first server is closed before the second opens the same directory, so that the two
      // never use the data at once.
      await first.close()
      const second = await buildServer({ dataDir })
      const after = await list(second)
      await second.close()
      // Newest first is the order without a sort, so the new record leads the list. The comparison
      // of the whole replies then covers the order and fields of the other rows.
      expect(after.result[0]!.id).toBe('NEW-1')
      expect(after).toEqual(before)
    } finally {
      rmSync(dataDir, { recursive: true })
    }
  })
})

describe('test switches', () => {
  test('a fault holds for the requests it was set for', async () => {
    const { raw } = await signIn(app, 'ZHANGWEI')
    // With `times` at 1 the fault is used up by the first request, and the second gets the
    // ordinary answer.
    await app.inject({ method: 'POST', url: '/test/fault', payload: { path: OUTLETS, status: 502, text: '<html>', times: 1 } })
    const failed = await raw(OUTLETS)
    expect([failed.statusCode, failed.body]).toEqual([502, '<html>'])
    expect((await raw(OUTLETS)).statusCode).toBe(200)
  })

  test('the clock can be set, and dates follow it', async () => {
    const { get } = await signIn(app, 'ZHANGWEI')
    await app.inject({ method: 'POST', url: '/test/clock', payload: { now: '2030-05-06T08:00:00Z' } })
    // Compared only to the minute, so that seconds passing between the two requests do no harm.
    expect(String((await get('/mobile/user/getServiceTime')).result)).toMatch(/^2030-05-06T08:00/)
  })

  test('requests are recorded without passwords', async () => {
    await signIn(app, 'ZHANGWEI')
    const seen = await app.inject('/test/requests')
    // `toMatchObject` allows further fields in an entry but not further entries, so the log must
    // hold the sign-in alone: the reset before the test must not show up in it.
    expect(seen.json()).toMatchObject([{ method: 'POST', path: '/action/mobile/user/login', body: { j_username: 'ZHANGWEI' } }])
    // Searches the raw text, which finds the password under whatever field name it might be
    // recorded.
    expect(seen.body).not.toContain(DEMO_PASSWORD)
  })

  test('do not exist in an ordinary server', async () => {
    // Built without `testSwitches`, so the route that the other tests rely on for their reset is
    // not found here.
    const plain = await buildServer({ dataDir: ':memory:' })
    expect((await plain.inject({ method: 'POST', url: '/test/reset' })).statusCode).toBe(404)
    await plain.close()
  })
})
