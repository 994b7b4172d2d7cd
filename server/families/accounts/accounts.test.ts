// @vitest-environment node
import type { FastifyInstance } from 'fastify'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { buildServer } from '../../app.ts'
import type { Row } from '../../store.ts'
import { signIn } from '../../test.client.ts'

/**
 * Drives the account routes through a server held in memory, with requests injected instead of
 * sent over a network. The tests sign in as demo users whose place in the organisation decides
 * what they see and may change, and compare refusals by their message as well as results. They
 * share the one server and several work on the same outlet, so the data are reset between them.
 */
let app: FastifyInstance
beforeAll(async () => void (app = await buildServer({ dataDir: ':memory:', testSwitches: true })))
// The first test leaves OUTLET at 'BA' and the second at 'INACTIVE'. checkEditable refuses both,
// so without the reset the second test would already fail at its first call.
beforeEach(async () => void (await app.inject({ method: 'POST', url: '/test/reset' })))
afterAll(() => app.close())

async function as(login: string) {
  const { get, post } = await signIn(app, login)
  return { get, post, outlet: async (id = OUTLET) => (await get('/qz/accounts/queryById', { id })).result }
}

/** In ZHANGWEI's district, below LIMING, of CHENJIE's dealer. */
const OUTLET = 'ST-00006'

test('a field salesman changes contacts at once, name and address after approval', async () => {
  const { post, outlet } = await as('ZHANGWEI')
  const before = await outlet()
  // The phone is not among the fields that need approval, so it is stored at once. `lng` and
  // `acctStatus` are in KEPT: the update overwrites what was sent with the stored values.
  await post('/qz/accounts/updateDot', { ...before, fstContactPhone: '025-83110001', lng: 1, acctStatus: 'NEW' })
  const { lng, acctStatus } = before
  expect(await outlet()).toMatchObject({ fstContactPhone: '025-83110001', lng, acctStatus })

  // One update is split here: the new address goes into the approval flow and the row gets its old
  // one back, while the contact name is saved directly.
  await post('/qz/accounts/updateDot', { ...before, address: '中央路1号', fstContactName: '新店长' })
  expect(await outlet()).toMatchObject({ address: before.address, fstContactName: '新店长', acctStatus: 'BA' })
  // `before` still says the old status, but the check reads the stored row, which is now 'BA'.
  expect(await post('/qz/accounts/updateDot', before)).toMatchObject({ success: false, message: '正在审批中！' })
})

test('a disabled outlet can be neither changed nor disabled again', async () => {
  const { get, post, outlet } = await as('ZHANGWEI')
  expect((await get('/qz/accounts/createDotDisableApproval', { recordId: OUTLET })).success).toBe(true)
  const refused = { success: false, message: '该网点已申请停用' }
  expect(await get('/qz/accounts/createDotDisableApproval', { recordId: OUTLET })).toMatchObject(refused)
  // The status is checked before the fields are compared, so even an unchanged row is refused.
  expect(await post('/qz/accounts/updateDot', await outlet())).toMatchObject(refused)
})

// Reading goes by the wide scope of accounts, changing by the scope 'my', which also leaves out
// OUTER_EMP users.
test.each(['LIMING', 'CHENJIE'])('%s sees an outlet that another looks after, and cannot change it', async (login) => {
  const { get, post, outlet } = await as(login)
  const row = await outlet()
  expect(row.id).toBe(OUTLET)
  const refused = { success: false, message: '您没有权限修改该网点' }
  expect(await post('/qz/accounts/updateDot', row)).toMatchObject(refused)
  expect(await get('/qz/accounts/createDotDisableApproval', { recordId: OUTLET })).toMatchObject(refused)
})

test('an insert cannot overwrite an outlet at work, nor hang it below a customer of another kind', async () => {
  const { post, outlet } = await as('ZHANGWEI')
  // An insert with a known id passes only while the stored record is 'NEW'; this outlet is past
  // that.
  expect((await post('/qz/accounts/insertDot', { ...(await outlet()), acctName: '别的店' })).success).toBe(false)
  const below = (acctParentId: string) => post('/qz/accounts/insertDot', { id: 'NEW-1', acctName: '新店', acctParentId })
  expect(await below(OUTLET)).toMatchObject({ success: false, message: '请选择经销商' })
  // Neither type nor status was sent: the route gives 'Store', and every insert starts at 'NEW'.
  expect(await below('DL-01')).toMatchObject({ success: true, result: { acctType: 'Store', acctStatus: 'NEW' } })
})

test('what an account shows of the work with it is for those who may see the account', async () => {
  const { get } = await as('WANGFANG')
  const members = await get('/qz/kaMembers/getAcctMembers', { acctId: 'KS-001' })
  expect((members.rows as Row[]).map(({ empName }) => empName).slice(0, 2)).toEqual(['王芳', '李明'])
  expect(await get('/qz/kaMembers/getAcctMembers', { acctId: OUTLET })).toMatchObject({ success: false })
  expect((await get('/mobile/QzReport/queryVisitImagePage', { acctId: OUTLET })).success).toBe(false)
  // A list answers with no rows where the two routes above refuse. The same query as ZHANGWEI
  // finds some, so the scope empties it and not the data.
  expect((await get('/qz/costApply/queryByExamplePage', { linkStoreId: OUTLET })).result).toEqual([])

  const costs = async (query = {}) => (await (await as('ZHANGWEI')).get('/qz/costApply/queryByExamplePage', { linkStoreId: OUTLET, ...query })).result as unknown as Row[]
  const [all, running] = [await costs(), await costs({ activityEndDate: 'null' })]
  // The first check keeps `every` from passing on an empty list, the second proves that the filter
  // removed something.
  expect([running.length > 0, running.length < all.length, running.every(({ activityName }) => activityName === '端架包柱')]).toEqual([true, true, true])
})

test('the map gets single outlets only where they are few', async () => {
  const { get } = await as('FENGYAN')
  const ask = (query: object) => get('/qz/accounts/queryMapList', { securityModel: 'all', acctType: 'Store', ...query })
  const town = await ask({ city: '南京市' })
  // Above 100 rows the answer holds counts by district and no single outlets.
  expect(town).not.toHaveProperty('total')
  expect(town.disNum).toContainEqual({ district: '鼓楼区', districtNum: 31 })
  const district = await ask({ city: '南京市', district: '鼓楼区' })
  expect(district).not.toHaveProperty('disNum')
  // With a district the outlets come whatever their number, but those without a position are left
  // out, so there may be fewer than the 31 counted above.
  expect((district.total as Row[]).length).toBeGreaterThan(20)
})
