// @vitest-environment node
import type { FastifyInstance } from 'fastify'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { buildServer } from '../../app.ts'
import type { Row } from '../../store.ts'
import { signIn } from '../../test.client.ts'

type Client = Awaited<ReturnType<typeof signIn>>

let app: FastifyInstance
/**
 * Signed in once for the whole file. The tests also share one store, so they compare with earlier
 * counts or look only at their own orders.
 */
const users = {} as Record<'ZHANGWEI' | 'CHENJIE' | 'HEYAN' | 'ZHOUQIANG', Client>
beforeAll(async () => {
  // The switches let tests set the clock and alter stored rows through the /test routes.
  app = await buildServer({ dataDir: ':memory:', testSwitches: true })
  for (const login of ['ZHANGWEI', 'CHENJIE', 'HEYAN', 'ZHOUQIANG'] as const) users[login] = await signIn(app, login)
})
afterAll(() => app.close())

const OUTLET = 'ST-00007'
/**
 * A count of cases, each of 24 pieces at 2, so 48 a case.
 */
const line = (prodId: string, prodNum: number) => ({
  id: '', orderId: '', prodId, prodNum, transfer: 24, prodSubNum: 0, subTransfer: 1, price: 2, qty: prodNum * 24,
  prodTotalAmount: prodNum * 48, promoTotalAmount: prodNum * 48, dataOperationType: 'new',
})
/**
 * Makes the opening time of each form unique. The server recognises an order without an id by user
 * and opening time, so two forms with the same one would become a single order.
 */
let forms = 0
const form = (more = {}) => ({
  id: '', dotId: OUTLET, orderType: 'Sales Order', orderStatus: 'New', subStrUrl: 'common/orderCommit', newOrderDate: `2024-05-20 08:00:${++forms}`,
  orderTotalAmount: 0, salesOrderItem: [line('PR-1001', 1), line('PR-1002', 2)], ...more,
})
const enter = async (client: Client, more = {}) => (await client.post('/mobile/order/insert', form(more))).result
const lines = async ({ get }: Client, { id }: Row) => (await get<Row[]>('/mobile/orderItem/queryAll', { orderId: id })).result
/**
 * The page is large enough that counting the rows counts the orders.
 */
const listed = async ({ get }: Client, params = {}) => (await get<Row[]>('/mobile/order/queryByExamplePage', { pageSize: '500', ...params })).result
const step = ({ post }: Client, name: string, order: Row) => post(`/dms/saleorder/${name}`, order)

test('an order whose answer was lost arrives again, changed or not, and stays one', async () => {
  const { ZHANGWEI, CHENJIE } = users
  // Kept and sent again as it is, because its opening time is what ties the repeats together.
  const sent = form()
  const before = (await listed(ZHANGWEI)).length
  const { result: order } = await ZHANGWEI.post('/mobile/order/insert', sent)
  // One case and two cases at 48 make 144, and 3 × 24 makes 72 pieces, although the form itself
  // claimed a total of 0.
  expect(order).toMatchObject({ orderTotalAmount: 144, afterAmount: 144, orderTotalQty: 72, acctId: 'DL-01', createdByName: '张伟' })
  // The same form with other goods and submitted: it takes the place of the first, lines included.
  await ZHANGWEI.post('/mobile/order/insert', { ...sent, orderStatus: 'Submitted', salesOrderItem: [line('PR-1003', 1)] })
  expect(await listed(ZHANGWEI)).toHaveLength(before + 1)
  expect(await lines(ZHANGWEI, order)).toMatchObject([{ prodId: 'PR-1003' }])

  const [submitted] = await listed(CHENJIE, { orderStatus: 'Submitted', dotId: OUTLET })
  expect(submitted).toMatchObject({ id: order.id, submitDate: expect.stringMatching(/^20/) as string })
  const [stored] = await lines(CHENJIE, order)
  // While confirming, the dealer may change the goods; he keeps the stored line and adds one.
  expect(await step(CHENJIE, 'confirmOrder', { ...submitted!, salesOrderItem: [stored, line('PR-1001', 1)] })).toMatchObject({ success: true })
  // The dealer has now worked on the order, so the late repeat is refused and his two lines
  // remain.
  expect(await ZHANGWEI.post('/mobile/order/insert', sent)).toMatchObject({ success: false, message: expect.stringContaining('已被受理') as string })
  expect(await lines(ZHANGWEI, order)).toHaveLength(2)
})

test('an order that was submitted on one phone stays so when another saves its older copy', async () => {
  const { ZHANGWEI } = users
  // Sets the server's time, since which copy is older is decided by when it was saved.
  const at = (now: string) => app.inject({ method: 'POST', url: '/test/clock', payload: { now } })
  await at('2030-05-20 09:00:00')
  const old = await enter(ZHANGWEI)
  await at('2030-05-20 09:05:00')
  // Each save starts from the copy of 09:00, which still says 'New', unless newer fields are laid
  // over it.
  const save = async (more: object) => (await ZHANGWEI.post('/mobile/order/upsert', { ...old, ...more })).result
  const submitted = await save({ orderStatus: 'Submitted' })
  // The older copy cannot take the submission back, but its comment is accepted.
  expect(await save({ comments: '加急' })).toMatchObject({ orderStatus: 'Submitted', comments: '加急' })
  // Built on the current copy, 'New' is a deliberate withdrawal and takes effect.
  expect(await save({ ...submitted, orderStatus: 'New' })).toMatchObject({ orderStatus: 'New' })
  await at('')
})

test('a dealer takes his orders from step to step, none left out', async () => {
  const { CHENJIE, ZHANGWEI, ZHOUQIANG } = users
  const order = await enter(CHENJIE)
  const whole = { ...order, salesOrderItem: await lines(CHENJIE, order) }
  const refused = { success: false }
  // Delivery begins from 'Approval', which a new order has not reached.
  expect(await step(CHENJIE, 'deliveryOrder', whole)).toMatchObject(refused)
  // These steps belong to dealers, whoever else may see the order.
  expect(await step(ZHANGWEI, 'confirmOrder', whole)).toMatchObject(refused)
  // The same copy is sent each time and still says 'New': the stored status decides whether a step
  // is allowed.
  for (const [name, orderStatus] of [['confirmOrder', 'Approval'], ['deliveryOrder', 'Shipment'], ['closeOrder', 'Closed']] as const) {
    expect(await step(CHENJIE, name, whole)).toMatchObject({ success: true, result: { orderStatus } })
  }
  expect(await step(CHENJIE, 'cancelOrder', whole)).toMatchObject(refused)
  // A closed order is as final for its lines as for its status.
  expect(await CHENJIE.get('/mobile/orderItem/deleteById', { id: String(whole.salesOrderItem[0]!.id) })).toMatchObject(refused)
  expect(await listed(ZHOUQIANG, { dotId: OUTLET })).toEqual([])
  // He neither sees the outlet's orders nor may place one for it.
  expect(await ZHOUQIANG.post('/mobile/order/insert', form())).toMatchObject(refused)
})

test('a new order of a shopping guide waits for approval; once that is refused, a save does not ask again', async () => {
  const { HEYAN } = users
  const sent = await enter(HEYAN)
  expect(sent).toMatchObject({ orderStatus: 'New', flowStatus: 'Running' })
  // Ends the approval directly in the store, in place of an approver's answer.
  await app.inject({ method: 'POST', url: '/test/change', payload: { kind: 'order', id: sent.id, flowStatus: 'End' } })
  const upsert = async (more = {}) => (await HEYAN.post('/mobile/order/upsert', { ...sent, ...more })).result
  // A stored order that does not name itself in recordId is only saved, so the ended flow stays
  // ended.
  expect(await upsert()).toMatchObject({ orderStatus: 'New', flowStatus: 'End' })
  // Naming its own id in recordId is how a guide asks for approval once more.
  expect(await upsert({ recordId: sent.id })).toMatchObject({ orderStatus: 'New', flowStatus: 'Running' })
  // recordId comes back empty, so that saving the returned copy does not ask again by accident.
  expect(await upsert()).toMatchObject({ recordId: '' })
})

test('an outlet is offered the goods of its price list, and what it usually orders', async () => {
  const { get } = users.ZHANGWEI
  const [milk] = (await get<Row[]>('/qz/product/queryByExamplePage', { dotId: OUTLET, searchText: '1001' })).result
  // The price is that of the outlet's price list, and goods can be ordered by the case of 24 or
  // singly.
  expect(milk).toMatchObject({ id: 'PR-1001', salePrice: 2.61, unitList: [{ transferCount: 24 }, { transferCount: 1 }] })
  const suggested = (await get<Row[]>('/mobile/orderItem/queryIntelligentOrderPage', { dotId: OUTLET })).result
  expect(suggested.length).toBeGreaterThan(0)
  for (const { intelligentOrderUnit } of suggested) {
    // The usual quantity is split into whole cases and the rest: 30 pieces at 24 a case would be 1
    // and 6. A suggestion of nothing at all would be useless, so one of the two must be above
    // zero.
    const { maxUnitCount, minUnitCount } = intelligentOrderUnit as Record<string, number>
    expect(maxUnitCount! + minUnitCount!).toBeGreaterThan(0)
  }
})
