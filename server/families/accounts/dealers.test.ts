// @vitest-environment node
import type { FastifyInstance } from 'fastify'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { buildServer } from '../../app.ts'
import type { Row } from '../../store.ts'
import { signIn } from '../../test.client.ts'

type Client = Awaited<ReturnType<typeof signIn>>
let app: FastifyInstance
/**
 * Filled before the tests run and shared by them, as is the one in-memory store. What a test saves
 * stays there for those after it, which is why new records have ids of their own.
 */
const users = {} as Record<'ZHANGWEI' | 'CHENJIE' | 'ZHENGHAO' | 'ZHAOLEI', Client>
beforeAll(async () => {
  app = await buildServer({ dataDir: ':memory:' })
  for (const login of ['ZHANGWEI', 'CHENJIE', 'ZHENGHAO', 'ZHAOLEI'] as const) users[login] = await signIn(app, login)
})
afterAll(() => app.close())

/**
 * An empty list and an answer without a result both count as 0, so this cannot tell a refusal from
 * finding nothing.
 */
const found = async ({ get }: Client, path: string, query: Record<string, string>) => (await get<Row[] | undefined>(path, query)).result?.length ?? 0

// Each pair becomes a test of its own, with the path in its title. The last user's 0 has a meaning
// only because the same query brings rows to the first two.
test.each([
  ['/qz/acctAddr/queryByExamplePage', { acctId: 'DL-01' }],
  ['/qz/stock/queryByExamplePage', { acctId: 'DL-01' }],
  ['/qz/stockItem/queryByExamplePage', { headId: 'WH-DL-01' }],
  ['/qz/target/queryByExamplePage', { acctId: 'DL-01' }],
  ['/qz/visitRecords/queryByExamplePage', { dataDealer: 'DL-01' }],
])('%s is answered to those who see the dealer', async (path, query) => {
  expect(await found(users.ZHANGWEI, path, query)).toBeGreaterThan(0)
  expect(await found(users.CHENJIE, path, query)).toBeGreaterThan(0)
  expect(await found(users.ZHENGHAO, path, query)).toBe(0)
})

test('a registered address that comes before its dealer becomes his main one', async () => {
  const { get, post } = users.ZHAOLEI
  const address = { id: 'AD-N', acctId: 'TD-N', province: '江苏省', city: '南京市', district: '鼓楼区', isDefault: 'Y', dataOperationType: 'new' }
  // The account TD-N does not exist yet, so `claimMain` has nothing to write to. The link is made
  // by the next request, when `complete` looks for a default address with this `acctId`.
  await post('/mobile/accntAddress/upsert', address)
  const { result } = await post('/mobile/account/upsert', { id: 'TD-N', acctType: 'DEALER1', acctName: '新', acctStatus: 'NORMAL', dataOperationType: 'new' })
  // The status is not for the phone to choose.
  expect(result).toMatchObject({ mainAddrId: 'AD-N', acctStatus: 'Prospect' })
  expect(result).not.toHaveProperty('dataOperationType')
  // The query says `accntId` while the address keeps `acctId`; the list's filter joins the two.
  expect((await get<Row[]>('/mobile/accntAddress/queryAdressList', { accntId: 'TD-N' })).result).toMatchObject([{ id: 'AD-N', district: '鼓楼区' }])
})

test('stores may come before their dealer, but not without one or to another kind of account', async () => {
  const { get, post } = users.ZHAOLEI
  const store = { acctType: 'STORE', address: '湖南路1号', dataOperationType: 'new' }
  // An unknown parent is taken for a dealer still to come, so this store is accepted and can be
  // listed under him at once.
  expect(await post('/mobile/account/upsert', { ...store, id: 'TS-1', acctParentId: 'TD-LATER' })).toMatchObject({ success: true })
  expect((await get<Row[]>('/mobile/account/queryStoreList', { acctParentId: 'TD-LATER' })).result).toMatchObject([{ id: 'TS-1' }])
  // An empty parent is no dealer at all, and DL-01 is an account that exists but is not of type
  // DEALER1.
  for (const acctParentId of ['', 'DL-01']) expect(await post('/mobile/account/upsert', { ...store, id: 'TS-2', acctParentId })).toMatchObject({ success: false })
})

test('a dealer is submitted once, by a manager, and then waits', async () => {
  const { get, post } = users.ZHAOLEI
  const dealer = (await get<Row[]>('/mobile/account/queryDealerList')).result.find(({ id }) => id === 'TD-1')!
  // Comes before the successful submission, so that the refusal cannot be put down to a dealer who
  // is already waiting.
  expect(await users.ZHENGHAO.post('/mobile/account/commitAccount', dealer)).toMatchObject({ success: false })
  // The changed fax shows that submitting also saves what was sent, before the status turns to BA.
  expect((await post('/mobile/account/commitAccount', { ...dealer, fax: '1' })).result).toMatchObject({ acctStatus: 'BA', fax: '1' })
  // The body still carries the old status, but `complete` looks at the stored BA and refuses
  // during the save, before a second approval is asked for.
  expect(await post('/mobile/account/commitAccount', dealer)).toMatchObject({ success: false, message: '正在审批中！' })
})

test('what is no dealer or store of the tenant edition is neither saved nor deleted there, nor a dealer who has stores', async () => {
  const outlet = (await users.ZHANGWEI.get('/qz/accounts/queryById', { id: 'ST-00006' })).result
  // Claiming to be a STORE does not help: the stored type picks the rules, and those for customers
  // refuse an outlet.
  expect(await users.ZHANGWEI.post('/mobile/account/upsert', { ...outlet, acctType: 'STORE' })).toMatchObject({ success: false })
  expect(await users.ZHANGWEI.get('/mobile/account/deleteById', { id: 'ST-00006' })).toMatchObject({ success: false })
  // The message is compared too, since a refusal for lack of rights would look the same by
  // `success` alone.
  expect(await users.ZHAOLEI.get('/mobile/account/deleteById', { id: 'TD-2' })).toMatchObject({ success: false, message: '该经销商还有门店，不能删除' })
})
