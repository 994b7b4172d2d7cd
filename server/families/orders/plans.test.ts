// @vitest-environment node
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { FastifyInstance } from 'fastify'
import { buildServer } from '../../app.ts'
import type { Row } from '../../store.ts'
import { signIn } from '../../test.client.ts'

let app: FastifyInstance
beforeEach(async () => void (app = await buildServer({ dataDir: ':memory:', testSwitches: true })))
afterEach(() => app.close())

const ITEMS = '/dms/requireOrderItem'
const head = (id: string, more: object = {}) => ({ id, receiveAddrId: 'ADDR-DL-01', orderDay: '2024-05-20', busType: 'Channel', ...more })
const goods = (headId: string, reqNumber: number) => [{ headId, prodId: 'PR-2001', reqNumber, price: 0.01, orderDay: '2024-05-21' }]

test('a plan begins with a template, a copy with the lines of the other plan, also when asked again', async () => {
  const user = await signIn(app, 'XUJING')
  const ask = async (headId: string, more: object = {}) =>
    (
      await user.post<Row[]>(`${ITEMS}/queryReqItems`, { headId, attr4: 'PT-1', attr5: 'ADDR-DL-01', ...more })
    ).result.map(({ prodCode, reqNumber }) => [prodCode, reqNumber])
  await user.post('/dms/requireOrder/insert', head('P1'))
  expect((await ask('P1'))[0]).toEqual(['2001', 0])
  await user.post(`${ITEMS}/updateFreshDmsItems`, goods('P1', 26))
  await user.post(`${ITEMS}/updateFreshDmsItems`, goods('P1', 27))
  expect(await ask('P1')).toEqual([['2001', 27]])
  await user.post('/dms/requireOrder/insert', head('P2'))
  expect([await ask('P2', { attr3: 'P1' }), await ask('P2')]).toEqual([[['2001', 27]], [['2001', 27]]])
})

test("lines that were read before a colleague's don't take their place", async () => {
  const [user, colleague] = [await signIn(app, 'XUJING'), await signIn(app, 'CHENJIE')]
  const at = (now: string) => app.inject({ method: 'POST', url: '/test/clock', payload: { now } })
  const send = ({ post }: typeof user, reqNumber: number, { lastUpdated }: Row) =>
    post(`${ITEMS}/updateFreshDmsItems`, goods('P1', reqNumber).map((line) => ({ ...line, lastUpdated })))
  await at('2030-05-20 09:00:00')
  const { result: old } = await user.post('/dms/requireOrder/insert', head('P1'))
  await at('2030-05-20 09:05:00')
  const { result: now } = await send(colleague, 12, old)
  expect(await send(user, 26, old)).toMatchObject({ success: false, outdated: true })
  expect(await send(user, 26, now)).toMatchObject({ success: true })
})

test('a plan is submitted once, at the firm’s prices and within the credit, and then stays as it is', async () => {
  const user = await signIn(app, 'XUJING')
  await user.post('/dms/requireOrder/insert', head('P1', { status: 'Approved', gpCode: 'MINE' }))
  const submit = (reqNumber: number) => user.post('/dms/requireOrder/submitFreshOrder', goods('P1', reqNumber))
  expect((await submit(99_999)).message).toBe('可用信控余额不足')
  expect([(await submit(26)).success, (await submit(26)).success]).toEqual([true, false])
  const { result } = await user.get<Row[]>('/dms/requireOrder/queryByExamplePage', { orderStartDay: '2024-05-20', orderEndDay: '2024-05-20' })
  expect(result).toMatchObject([{ status: 'Submitted', gpCode: expect.stringMatching(/^YH\d{12}$/) as string }])
  expect((await user.post(`${ITEMS}/updateFreshDmsItems`, goods('P1', 1))).success).toBe(false)
  expect((await user.get('/dms/requireOrder/deleteById', { id: 'P1' })).message).toBe('当前计划状态不能删除')
  const report = await user.get<Row[]>('/dms/requireOrder/freshReqReport', { orderStartDay: '2024-05-19', orderEndDay: '2024-05-20', submitStatus: 'submit' })
  expect(report.result).toMatchObject([{ orderDay: '2024-05-20', receiveAddrName: '中心仓' }])
})

test('plans and shipments are the dealer’s own, whatever is asked for', async () => {
  const other = await signIn(app, 'ZHENGHAO')
  const [plans, lines, sent] = await Promise.all([
    other.get<Row[]>('/dms/requireOrder/queryByExamplePage', { acctId: 'DL-01' }), other.post<Row[]>(`${ITEMS}/queryReqItems`, { headId: 'RP-1' }),
    other.get<Row[]>('/dms/shippingOrder/queryByExamplePage', { acctId: 'DL-01' }),
  ])
  expect([plans.result, lines.result, sent.result]).toEqual([[], [], []])
  expect((await other.post('/dms/requireOrder/update', head('RP-4'))).success).toBe(false)
  expect((await other.post('/dms/shippingOrder/arrivalConfirmationUpdate', { id: 'SH-PO-DL-01-6' })).success).toBe(false)
})

test('goods are confirmed with all their lines: their order is closed, and they are in stock, once', async () => {
  const user = await signIn(app, 'CHENJIE')
  const open = async () => (await user.get<Row[]>('/dms/shippingOrder/queryByExamplePage', { arrivalStatus: 'Unconfirmed' })).result
  const [order] = await open()
  const { result: shippingOrderItemList } = await user.get<Row[]>('/dms/shippingOrderItem/queryAll', { headId: order!.id })
  const confirm = (more: object) => user.post('/dms/shippingOrder/arrivalConfirmationUpdate', { ...order, ...more })
  expect((await confirm({ shippingOrderItemList: [] })).success).toBe(false)
  const stock = async () => {
    const { result } = await user.get<Row[]>('/qz/carStock/queryAll', { headId: 'WH-DL-01' })
    return Number(result.find(({ prodCode }) => prodCode === shippingOrderItemList[0]!.prodCode)?.totalNum ?? 0)
  }
  const before = await stock()
  expect((await confirm({ shippingOrderItemList })).result).toMatchObject({ arrivalStatus: 'Confirmed' })
  expect((await confirm({ shippingOrderItemList })).message).toBe('该发运单已确认到货')
  expect(await stock()).toBe(before + Number(shippingOrderItemList[0]!.sendNum))
  expect((await open()).map(({ id }) => id)).not.toContain(order!.id)
  const { result } = await user.get<Row[]>('/dmsapp/normalOrder/queryByExamplePage', { orderCode: String(order!.shippingOrderCode).replace('FY', 'CG') })
  expect(result).toMatchObject([{ status: 'Closed' }])
})
