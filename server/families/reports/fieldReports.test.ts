// @vitest-environment node
import type { FastifyInstance } from 'fastify'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { buildServer } from '../../app.ts'
import type { Row } from '../../store.ts'
import { signIn } from '../../test.client.ts'

let app: FastifyInstance
// testSwitches is needed for the /test/change route, with which a test below alters a visit
// directly.
beforeAll(async () => void (app = await buildServer({ dataDir: ':memory:', testSwitches: true })))
afterAll(() => app.close())

type Client = Awaited<ReturnType<typeof signIn>>
const QZ = '/mobile/QzReport'
const sum = (rows: Row[], field: string) => rows.reduce((total, row) => total + Number(row[field]), 0)
/**
 * The large page size brings lists whole, since a count over one page would prove nothing. A query
 * may still override it.
 */
const ask = async ({ get }: Client, path: string, query: Record<string, string> = {}) => (await get<Row[]>(path, { pageSize: '5000', ...query })).result
const outletsOf = (client: Client, security: string) => ask(client, '/qz/accounts/queryAllAcctPage', { acctType: 'dot', acctStatus: 'Y', security })

test('outlets are counted as their lists show them, by type, by place and day by day', async () => {
  const leader = await signIn(app, 'LIMING')
  const listed = await outletsOf(leader, 'subOrg')
  const types = await ask(leader, `${QZ}/queryAccntTypeNum`, { securityModel: 'subOrg', queryOrgId: 'ORG-NJ' })
  // Each type is compared with the list, and the sum after it makes sure that no type was left out
  // of the report.
  for (const { accntType, accntNum } of types) expect(accntNum).toBe(listed.filter(({ terminalType }) => terminalType === accntType).length)
  expect(sum(types, 'accntNum')).toBe(listed.length)
  // The places stand beside result in the reply, not inside it, so this call can't go through ask.
  const { privinceResult } = await leader.get(`${QZ}/queryAccntTypeNum2`, { queryOrgId: 'ORG-NJ' })
  expect(sum(privinceResult as Row[], 'privinceNum')).toBe(listed.length)
  // February 2024 has 29 days, each with a row. The number of active outlets doesn't depend on the
  // day, so all rows show the same.
  expect(
    (await ask(leader, `${QZ}/queryVisitNum`, { queryOrgId: 'ORG-NJ', queryDate: '2024年02月' })).map(({ activeAccntNum }) => activeAccntNum)
  ).toEqual(Array(29).fill(listed.length))
})

test('an organisation narrows what the user may see and never widens it', async () => {
  const count = async (login: string, queryOrgId: string) => sum(
    await ask(await signIn(app, login), `${QZ}/queryAccntTypeNum`, { securityModel: 'all', queryOrgId }), 'accntNum'
  )
  // The four cases are the leader's own organisation, an office below it, the one above and a
  // neighbour. The office must hold some outlets but not all, or the comparison would show
  // nothing.
  const [own, office, above, beside] = await Promise.all(['ORG-NJ', 'ORG-NJ-1', 'ORG-HQ', 'ORG-SZ'].map((org) => count('LIMING', org)))
  expect(office).toBeGreaterThan(0)
  expect(office).toBeLessThan(own!)
  // Asking for the organisation above gives just his own number, and the neighbour gives 0,
  // because the request and his reach must both allow an outlet.
  expect([above, beside]).toEqual([own, 0])
  const salesman = await signIn(app, 'ZHANGWEI')
  // For the salesman even 'all' over the whole firm comes to no more than the outlets of his team.
  expect(await count('ZHANGWEI', 'ORG-HQ')).toBe((await outletsOf(salesman, 'team')).length)
})

test('own figures are those of the session, whichever position is asked for', async () => {
  const user = await signIn(app, 'ZHANGWEI')
  const listed = await outletsOf(user, 'my')
  const located = listed.filter(({ lng }) => lng).length
  // The position sent here is another than his own and must have no effect on the figures.
  const [row] = await ask(user, `${QZ}/queryAcctLocatePer`, { primaryPostnId: 'POS-NJ' })
  // The rate is a percentage with two decimals, so 1 located outlet of 3 would be 33.33.
  expect(row).toEqual({ accountCount: listed.length, locateCount: located, locateRate: Math.round((located / listed.length) * 10_000) / 100 })
})

test('direct orders add up to the same, by store, by product, in detail and by person', async () => {
  const user = await signIn(app, 'WANGFANG')
  const stores = await ask(user, `${QZ}/queryStoreDirectCount`, { postnId: 'POS-KA-DG' })
  const orders = await ask(user, '/mobile/directOrder/queryByExamplePage', { security: 'my' })
  const total = sum(orders, 'totalPrice')
  // The total must be above 0, or the equalities below would also hold for empty reports.
  expect(total).toBeGreaterThan(0)
  // toBeCloseTo is used because amounts added up in a different order can differ in the last
  // binary digits.
  expect(sum(stores, 'orderStoreAmount')).toBeCloseTo(total)
  expect(sum(await ask(user, `${QZ}/queryProdDirectCount`), 'orderProdAmount')).toBeCloseTo(total)
  const { acctId, orderStoreAmount } = stores[0]!
  expect(sum(await ask(user, `${QZ}/queryStoreDirectDetail`, { acctId: String(acctId) }), 'afterAmount')).toBeCloseTo(Number(orderStoreAmount))
  expect(sum(await ask(user, `${QZ}/queryPostnDirectCount`, { securityModel: 'my' }), 'orderPostnAmount')).toBeCloseTo(total)
  // Whoever looks after no such stores has none of it.
  for (const path of ['queryStoreDirectCount', 'queryPostnDirectCount']) {
    expect(await ask(await signIn(app, 'ZHENGHAO'), `${QZ}/${path}`, { postnId: 'POS-NJ-KA', securityModel: 'all' })).toEqual([])
  }
})

test('collected visits come from within reach, each with all that its employee did that day', async () => {
  const leader = await signIn(app, 'LIMING')
  const schedule = String((await ask(leader, '/qz/visitRecords/queryByExamplePage', { status: 'visited' }))[0]!.schedule)
  // What a test passes in comes last and replaces the defaults, as orgId does below.
  const visits = (client: Client, query = {}) => ask(client, `${QZ}/queryVisitImagePage`, { schedule, orgId: 'ORG-HQ', securityModel: 'all', ...query })
  const all = await visits(leader)
  const { ownerName, visitType, visitCount } = all[0]!
  expect(visitCount).toBe(all.filter((row) => row.ownerName === ownerName).length)
  // visitCount covers the employee's whole day, so narrowing the list to one type must not lower
  // it.
  expect((await visits(leader, { visitType }))[0]).toMatchObject({ ownerName, visitCount })
  expect(await visits(leader, { orgId: 'ORG-SZ' })).toEqual([])
  // Someone without this employee in his reach gets none of his visits, even with 'all' and the
  // top organisation.
  expect((await visits(await signIn(app, 'ZHENGHAO'))).filter((row) => row.ownerName === ownerName)).toEqual([])
})

test('a visit to a dealer visits no outlet', async () => {
  const leader = await signIn(app, 'LIMING')
  // The report puts the latest day first, so row 0 holds the count up to today.
  const visited = async () => (await ask(leader, `${QZ}/queryVisitNum`, { queryOrgId: 'ORG-NJ' }))[0]!.visitNum
  const [visit] = await ask(leader, '/qz/visitRecords/queryByExamplePage', { status: 'notVisit' })
  const before = await visited()
  // The day comes from the server's clock, so the altered visit is sure to lie in the month that
  // the report counts.
  const schedule = (await leader.get<string>('/mobile/user/getServiceTime')).result.slice(0, 10)
  const make = (acctId: unknown) => app.inject({ method: 'POST', url: '/test/change', payload: { kind: 'visit', id: visit!.id, status: 'visited', acctId, schedule } })
  await make('DL-01')
  // The visit is now made and dated today, but DL-01 is no outlet, so the number of visited
  // outlets stays as it was.
  expect(await visited()).toBe(before)
})

test('what was never sent, or was called off, has sold nothing', async () => {
  const [user, dealer] = [await signIn(app, 'ZHANGWEI'), await signIn(app, 'CHENJIE')]
  // Rows of type 'T' alone are added up, and the test looks at differences because other sales may
  // be there already.
  const sold = async () => sum((await ask(user, '/mobile/report/queryReport', { type: 'productSales' })).filter(({ type }) => type === 'T'), 'salesamount')
  const before = await sold()
  const sent = {
    newOrderDate: 'now', dotId: 'ST-00007', orderType: 'Sales Order', orderStatus: 'New',
    salesOrderItem: [{ id: '', prodId: 'PR-1001', qty: 24, price: 2 }],
  }
  const { result: order } = await user.post('/mobile/order/insert', sent)
  const steps = [await sold()]
  await user.post('/mobile/order/upsert', { ...order, orderStatus: 'Submitted' })
  steps.push(await sold())
  await dealer.post('/dms/saleorder/cancelOrder', order)
  steps.push(await sold())
  // The order is worth 24 × 2 = 48. It adds nothing while New, 48 once Submitted, and nothing
  // again after the dealer cancels it.
  expect(steps.map((amount) => Math.round(amount - before))).toEqual([0, 48, 0])
})
