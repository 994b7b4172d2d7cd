// @vitest-environment node
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { FastifyInstance } from 'fastify'
import { buildServer } from '../../app.ts'
import type { Row } from '../../store.ts'
import { signIn } from '../../test.client.ts'

let app: FastifyInstance
beforeAll(async () => void (app = await buildServer({ dataDir: ':memory:' })))
afterAll(() => app.close())

test('a lead becomes a customer of whoever looked after it, and he can be found, changed and deleted', async () => {
  const { get, post } = await signIn(app, 'LINHUI')
  // There is no `acctCode` and no `address` here: the code has to be filled in by the server, and
  // the missing address has to match itself when the same lead is sent again.
  const sent = {
    acctName: '溧水食堂', acctType: '普通客户', acctStatus: '正常', contactName: '王主任', mobilePhone: '13800138000', province: '江苏省',
    dataOperationType: 'new',
  }
  const { result } = await post<Row>('/mobile/account/clueToAccount', sent)
  // 正常 is stored as NORMAL, the lead's `contactName` moves to `contactName1`, and the code falls
  // back to the new id.
  expect(result).toMatchObject({ acctStatus: 'NORMAL', contactName1: '王主任', mobilePhone1: '13800138000', firstName: '林慧', acctCode: result.id })
  // Same user, name, phone and address, so `madeBefore` finds the first customer instead of making
  // another.
  expect((await post<Row>('/mobile/account/clueToAccount', sent)).result.id).toBe(result.id)
  // A function, because the search is asked once before the deletion and once after it.
  const found = () => get<Row[]>('/mobile/account/queryByExamplePage', { security: 'my', searchText: '溧水食堂' })
  expect((await found()).result).toHaveLength(1)
  expect((await post<Row>('/mobile/account/upsert', { ...result, acctLevel: 'B' })).result).toMatchObject({ acctLevel: 'B' })
  expect(await get('/mobile/account/deleteById', { id: result.id })).toMatchObject({ success: true })
  expect((await found()).result).toHaveLength(0)
  // What is still to be won from him keeps a customer.
  expect(await get('/mobile/account/deleteById', { id: 'CU-01' })).toMatchObject({ success: false })
})

test('leads and activities are those of the user, and activities narrow down by their status', async () => {
  const { get } = await signIn(app, 'LINHUI')
  // Gives the creators of the rows, not their own ids. Repeats stay in, so the length still counts
  // records.
  const ids = async (path: string, params = {}) => (await get<Row[]>(path, { pageSize: '100', ...params })).result.map(({ createdBy }) => createdBy)
  // The set folds the repeats: equality means at least one lead came back and none on the page was
  // made by anybody else.
  expect(new Set(await ids('/mobile/clue/queryByExamplePage'))).toEqual(new Set(['EMP-12']))
  // 全部 lets any status through, so it must bring strictly more rows than 未开始. Equal counts would
  // mean that the filter had no effect.
  const [all, open] = await Promise.all(['全部', '未开始'].map((status) => ids('/mobile/activity/queryActivityList', { status })))
  expect(open!.length).toBeGreaterThan(0)
  expect(all!.length).toBeGreaterThan(open!.length)
})

test('an outlet is none of the customers that are kept here', async () => {
  const { get, post } = await signIn(app, 'ZHANGWEI')
  const [outlet] = (await get<Row[]>('/qz/accounts/queryAllAcctPage', { acctType: 'Store' })).result
  // The sent type claims to be a customer, but the rules go by the type of the stored record.
  expect(await post('/mobile/account/upsert', { ...outlet, acctType: '普通客户', acctName: 'X' })).toMatchObject({ success: false })
})
