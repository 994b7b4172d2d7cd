// @vitest-environment node
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { FastifyInstance } from 'fastify'
import { buildServer } from '../../app.ts'
import type { Row } from '../../store.ts'
import { signIn } from '../../test.client.ts'

/**
 * Rebuilt with an empty in-memory store of changes for each test, since credit and settlements
 * used up in one would alter the sums expected in the next.
 */
let app: FastifyInstance
beforeEach(async () => void (app = await buildServer({ dataDir: ':memory:' })))
afterEach(() => app.close())

const TRANSFER = '/dmsapp/normalOrder/normalOrderToSiebel'
const head = (more: object = {}) => ({ id: 'O1', orderType: '1', receiveAddrId: 'ADDR-DL-01', orderDay: '2024-05-20', dataOperationType: 'new', ...more })
/**
 * The price and discount of 0.01 are wrong on purpose: the sums expected below come out only if
 * the server ignores them and prices the goods itself.
 */
const goods = (qty: number, more: object = {}) => ({ normalOrderItems: [{ prodId: 'PR-1001', qty, basePrice: 0.01, discount: 0.01, ...more }] })
const lines = (row: Row) => row.normalOrderItems as Row[]

test('an order has the firm’s prices, is submitted once and then stays as it is', async () => {
  const dealer = await signIn(app, 'CHENJIE')
  const credit = async () => Number((await dealer.post('/dms/pick/queryUserBalance', { addressId: 'ADDR-DL-01-2' })).calcBalance)
  const before = await credit()
  for (let times = 0; times < 2; times++) await dealer.post('/dmsapp/normalOrder/upsert', head())
  // Sent twice so that the count of one line below shows that lines are replaced, not added.
  for (let times = 0; times < 2; times++) await dealer.post(TRANSFER, { ...head(), ...goods(20), attr1: 'Update' })
  const { result } = await dealer.post(TRANSFER, { ...head(), ...goods(20), attr1: 'Submit' })
  // 20 cases of 24 are 480 pieces; at 2.18 they come to 1046.40, and the policy for this quantity
  // takes off 33.60, which leaves 1012.80.
  expect([lines(result).length, lines(result)[0]!.basePrice, result.beforeAmount, result.afterAmount]).toEqual([1, 2.18, 1046.4, 1012.8])
  expect((result.giftOrder as Row[])[0]).toMatchObject({ normalOrderItems: [{ qty: 0, minQty: 12 }] })
  expect((await dealer.post(TRANSFER, { ...head(), ...goods(20), attr1: 'Submit' })).message).toBe(`订单${String(result.orderCode)}已被受理，不能再修改`)
  // Submitted twice, the order is still charged once, and at the discounted amount.
  expect(await credit()).toBeCloseTo(before - 1012.8)
  expect((await dealer.post(TRANSFER, { ...head(), ...goods(1), attr1: 'Update' })).success).toBe(false)
})

test('a head has the sums of the goods that were sent, whatever was counted since', async () => {
  const dealer = await signIn(app, 'CHENJIE')
  await dealer.post('/dmsapp/normalOrder/upsert', head())
  await dealer.post(TRANSFER, { ...head(), ...goods(2), attr1: 'Update' })
  // The head arrives after its goods with sums of its own. The server adds up the stored lines
  // instead: 2 × 24 × 2.18 = 104.64, too few for a discount.
  await dealer.post('/dmsapp/normalOrder/upsert', head({ beforeAmount: 9999, afterAmount: 9999 }))
  const [order] = (await dealer.get<Row[]>('/dmsapp/normalOrder/queryByExamplePage')).result
  expect(order).toMatchObject({ id: 'O1', beforeAmount: 104.64, afterAmount: 104.64 })
})

test('a large order waits for approval, one beyond the credit is refused', async () => {
  const dealer = await signIn(app, 'CHENJIE')
  await dealer.post('/dmsapp/normalOrder/upsert', head())
  // With attr2 'N' the user has not yet agreed to the approval; 'Y' is his answer to the question
  // that comes back as attr5.
  const submit = (qty: number, attr2 = 'N') => dealer.post(TRANSFER, { ...head(), ...goods(qty), attr1: 'Submit', attr2 })
  // Credit is checked before the question is asked, so this gets the refusal and not attr5.
  expect((await submit(9999)).message).toBe('信控余额不足')
  // 36,000 pieces at the discounted 2.11 make 75,960, above the 50,000 from which approval is
  // needed. Being asked does not yet change the status.
  expect((await submit(1500)).result).toMatchObject({ attr5: 'Y', status: 'To Be Submitted' })
  expect((await submit(1500, 'Y')).result).toMatchObject({ status: 'To Be Approved', orderCode: '' })

  // A change of it comes back priced, and is nobody else's business before it is submitted and agreed to.
  const other = head({ comments: '改' })
  // Reads head and lines as they are stored, so that the comparison below notices a change to
  // either.
  const pending = async () => ({
    order: (await dealer.get<Row[]>('/dmsapp/normalOrder/queryByExamplePage')).result[0]!,
    lines: (await dealer.get<Row[]>('/dmsapp/normalOrderItem/queryAll', { headId: 'O1' })).result,
  })
  const submitted = await pending()
  // A waiting order is answered with its stored row, hence without the new comment.
  expect((await dealer.post('/dmsapp/normalOrder/upsert', other)).result.comments).toBeUndefined()
  // Priced from what was sent, not from what is stored: 1,600 × 24 × 2.11 = 81,024.
  const changed = (await dealer.post(TRANSFER, { ...other, ...goods(1600), attr1: 'Update' })).result
  expect([changed.afterAmount, (changed.giftOrder as Row[]).length]).toEqual([81024, 1])
  // Submitting without agreeing only asks again, and so must leave the waiting order alone too.
  expect((await dealer.post(TRANSFER, { ...changed, attr1: 'Submit', attr2: 'N' })).result.attr5).toBe('Y')
  expect(await pending()).toEqual(submitted)

  const { get } = await signIn(app, 'ZHANGWEI')
  // The flow has an id of its own and points to the order through flowObjId.
  const flow = (await get<Row[]>('/mobile/approvalFlow/queryApprovalFlowPendList')).result.find(({ flowObjId }) => flowObjId === head().id)!
  expect((await get('/mobile/approvalFlow/agreeApproval', { flowId: flow.id })).success).toBe(true)
  // The order code appears only now: while the order waited it was empty.
  expect((await get('/mobile/approvalFlow/queryRecordByFlowId', { flowId: flow.id })).result).toMatchObject({
    status: 'Submitted', orderCode: expect.stringMatching(/^CG/) as string,
  })

  // As much again is still below his limit, but no longer within what is left of it.
  const next = head({ id: 'O2' })
  await dealer.post('/dmsapp/normalOrder/upsert', next)
  expect((await dealer.post(TRANSFER, { ...next, ...goods(1500), attr1: 'Submit' })).message).toBe('信控余额不足')
  // The phone says so before: it knows what is left.
  expect(Number((await dealer.post('/dms/pick/queryUserBalance', {})).accoutBalance)).toBeLessThan(Number(submitted.order.afterAmount))
})

test('an activity order needs settlements that cover it, and uses them up', async () => {
  const dealer = await signIn(app, 'CHENJIE')
  // Orders of type '2' are measured against the settlements tied to them and never go to approval.
  const order = head({ orderType: '2' })
  await dealer.post('/dmsapp/normalOrder/upsert', order)
  const submit = (qty: number) => dealer.post(TRANSFER, { ...order, ...goods(qty), attr1: 'Submit' })
  // Nothing is tied to the order yet, so even a single case is not covered.
  expect((await submit(1)).message).toBe('费用小结剩余金额不足')
  // A bare id in place of a list of records is refused as malformed, before anything is tied.
  expect((await dealer.post('/dmsapp/settlement/settleOfActiveOrderInsert', { id: 'O1', settlements: 'SE-DL-01-0002' })).message).toBe('请求格式不正确！')
  await dealer.post('/dmsapp/settlement/settleOfActiveOrderInsert', { id: 'O1', settlements: [{ id: 'SE-DL-01-0002' }] })
  // 100 cases cost more than the 4,500 of the settlement, while the 20 below come to 1,046.40.
  expect((await submit(100)).success).toBe(false)
  expect((await submit(20)).success).toBe(true)
  const { result } = await dealer.post<Row[]>('/dmsapp/settlement/querySettleByOrderId', { id: 'O1' })
  // What is left is 4500 − 1046.40 = 3453.60.
  expect(result[0]).toMatchObject({ payMoney: 4500, overspendAmount: 1046.4, payAmount: 3453.6 })
  const rows = (await dealer.get<Row[]>('/dmsapp/settlement/queryOrderBySettleId', { id: 'SE-DL-01-0002' })).result
  expect(rows.map(({ id }) => id)).toEqual(['O1'])
})

test('nobody else sees a dealer’s orders, addresses and settlements, or orders for him', async () => {
  const other = await signIn(app, 'ZHENGHAO')
  const [order, settlement] = ['PO-DL-01-1', 'SE-DL-01-0001']
  const lists = [
    '/dms/pick/queryByAccntIdPage', '/dmsapp/normalOrder/queryByExamplePage', '/dmsapp/normalOrderItem/queryNormalOrderDetail',
    '/dmsapp/settlement/queryByExamplePage', '/dmsapp/settlement/queryOrderBySettleId', '/dmsapp/normalOrderItem/queryOrderWithItem',
  ]
  // One set of parameters serves all the lists, each taking what it knows. The path is compared
  // along with the rows so that a failure shows which list let something through.
  for (const path of lists) expect([path, (await other.get(path, { acctId: 'DL-01', id: settlement, headId: order })).result]).toEqual([path, []])
  expect((await other.get('/dms/pick/queryAddrById', { id: 'ADDR-DL-01' })).result).toBeNull()
  // The order id is free, but the address belongs to another dealer, and that alone is enough for
  // a refusal.
  expect((await other.post('/dmsapp/normalOrder/upsert', head())).success).toBe(false)
  // Here the order itself exists and is another dealer's; it is answered like one that does not
  // exist.
  expect((await other.post(TRANSFER, { ...head({ id: order }), ...goods(1) })).success).toBe(false)
  expect((await other.post<Row[]>('/dmsapp/settlement/querySettleByOrderId', { id: 'PO-DL-01-3' })).result).toEqual([])
})
