// @vitest-environment node
import type { FastifyInstance } from 'fastify'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { buildServer } from '../../app.ts'
import type { Row } from '../../store.ts'
import { signIn } from '../../test.client.ts'

type Client = Awaited<ReturnType<typeof signIn>>

let app: FastifyInstance
/** Looks after the stores of the guide too. */
let keeper: Client
let guide: Client
let other: Client

beforeAll(async () => {
  app = await buildServer({ dataDir: ':memory:' })
  ;[keeper, guide, other] = (await Promise.all(['WANGFANG', 'TANGJING', 'ZHANGWEI'].map((name) => signIn(app, name)))) as [Client, Client, Client]
})
afterAll(() => app.close())

let ids = 0
let id: string
beforeEach(() => void (id = `T${++ids}`))

const line = (prodNum = 2) => ({
  id: `${id}-1`, prodId: 'PR-1001', prodUnit: 'Case', prodNum, transfer: 24, prodSubUnit: 'Box', prodSubNum: 0, subTransfer: 1, orderQty: prodNum * 24,
  price: 2.5, afterAmount: prodNum * 60, dataOperationType: 'new',
})
const order = (status: string, more = {}) => ({ id, status, acctId: 'KS-105', shipDate: '2030-01-01', comments: '', orderItemList: [line()], ...more })
const insert = (who: Client, status: string, more = {}) => who.post('/mobile/directOrder/insert', order(status, more))
const update = (who: Client, status: string, more = {}) => who.post('/mobile/directOrder/update', order(status, more))
const list = async (who: Client, params = {}) => (await who.get<Row[]>('/mobile/directOrder/queryByExamplePage', { security: 'my', ...params })).result
const stored = async (who: Client) => (await list(who)).find((row) => row.id === id)

test("a guide's order waits for whoever looks after the store, and only he decides", async () => {
  expect(await insert(guide, 'Submitted')).toMatchObject({ success: false, message: '该订单需要审批' })
  expect(await insert(guide, 'Approve', { principalId: 'POS-KA-DG' })).toMatchObject({ success: true })
  expect(await stored(keeper)).toMatchObject({ status: 'Approve', principalId: 'POS-NJ-KA', submitter: '唐静', totalPrice: '120.00' })
  expect(await stored(other)).toBeUndefined()
  for (const who of [guide, other]) expect(await update(who, 'Y')).toMatchObject({ success: false })
  expect(await update(keeper, 'N')).toMatchObject({ success: true })
  expect(await stored(guide)).toMatchObject({ status: 'New' })
  await update(guide, 'Approve')
  expect(await update(keeper, 'Y')).toMatchObject({ success: true })
  expect(await stored(guide)).toMatchObject({ status: 'Submitted', confirmTime: expect.stringMatching(/^\d/) })
})

test('a submitted order is taken on, and changed no more', async () => {
  expect(await insert(keeper, 'Submitted')).toMatchObject({ success: true })
  expect(await insert(keeper, 'Submitted', { orderItemList: [line(9)] })).toMatchObject({ success: false, message: expect.stringMatching(/^订单ZY\d+已被受理/) })
  expect(await keeper.get('/mobile/directOrderItem/deleteById', { id: `${id}-1` })).toMatchObject({ success: false })
})

test('a line taken off is gone with the next save', async () => {
  await insert(keeper, 'New', { orderItemList: [line(), { ...line(1), id: `${id}-2`, prodId: 'PR-1002' }] })
  await insert(keeper, 'New')
  expect(await stored(keeper)).toMatchObject({ totalPrice: '120.00' })
})

test('a line is deleted with its share of the total, by those who have to do with the order', async () => {
  await insert(keeper, 'New', { orderItemList: [line(), { ...line(1), id: `${id}-2`, prodId: 'PR-1002' }] })
  const remove = (who: Client) => who.get('/mobile/directOrderItem/deleteById', { id: `${id}-2` })
  expect(await remove(other)).toMatchObject({ success: false })
  expect(await remove(keeper)).toMatchObject({ success: true })
  expect(await stored(keeper)).toMatchObject({ totalPrice: '120.00' })
})

test('nobody agrees to an order that has lost a line since he saw it', async () => {
  await insert(guide, 'Approve', { principalId: 'POS-KA-DG', orderItemList: [line(), { ...line(1), id: `${id}-2`, prodId: 'PR-1002' }] })
  const flows = '/mobile/approvalFlow'
  const waiting = async () => (await keeper.get<Row[]>(`${flows}/queryApprovalFlowPendList`, { pageSize: '200' })).result.filter((flow) => flow.flowObjId === id)
  const agree = async ({ id: flowId }: Row) => keeper.get(`${flows}/agreeApproval`, { flowId })
  const [seen] = await waiting()
  await guide.get('/mobile/directOrderItem/deleteById', { id: `${id}-2` })
  expect(await agree(seen!)).toMatchObject({ success: false, outdated: true })
  const [now, ...more] = await waiting()
  expect([await agree(now!), more]).toMatchObject([{ success: true }, []])
})

test('submitting all takes the orders that the user has entered, and leaves those of others', async () => {
  await insert(keeper, 'New')
  const mine = id
  id = `T${++ids}`
  await insert(guide, 'New')
  await keeper.post('/mobile/directOrder/upsert', { status: 'New' })
  expect(Object.fromEntries((await list(keeper)).map((row) => [row.id, row.status]))).toMatchObject({ [mine]: 'Submitted', [id]: 'New' })
})

test('a store offers its own price list on the day of delivery, by class, and the office knows its last remark', async () => {
  const offered = async (params: object) =>
    (await keeper.get<Row[]>('/qz/product/queryByProdPage', { dotId: 'KS-105', shipDate: '2030-01-01', ...params })).result
  expect(await offered({})).toHaveLength(40)
  expect(await offered({ dotId: 'KS-104' })).toHaveLength(1000)
  expect(await offered({ shipDate: '2001-01-01' })).toEqual([])
  expect(new Set((await offered({ descTypeBill: '酸奶' })).map((row) => row.descTypeBill))).toEqual(new Set(['酸奶']))
  await insert(keeper, 'New', { comments: '走侧门' })
  const last = (shipDate: string) => keeper.get('/mobile/directOrder/queryLastContent', { acctId: 'KS-105', shipDate })
  expect((await last('2030-01-01')).result).toEqual({ comments: '走侧门' })
  expect((await last('2030-01-02')).result).toBeNull()
})
