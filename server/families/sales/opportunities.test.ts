// @vitest-environment node
import type { FastifyInstance } from 'fastify'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { buildServer } from '../../app.ts'
import type { Row } from '../../store.ts'
import { signIn } from '../../test.client.ts'

let app: FastifyInstance
let user: Awaited<ReturnType<typeof signIn>>
beforeAll(async () => {
  app = await buildServer({ dataDir: ':memory:' })
  user = await signIn(app, 'LINHUI')
})
afterAll(() => app.close())

const rows = async (path: string, params = {}) => (await user.get<Row[]>(path, params)).result

test('an order takes over goods, prices and sums of its opportunity, and is made once', async () => {
  const [customer] = await rows('/mobile/account/queryByExamplePage')
  const [milk, yoghurt] = await rows('/mobile/pick/queryProduct')
  const line = ({ id: prodId, price }: Row, promoPrice: string, qty: number | string) => ({ prodId, price, promoPrice, qty })
  const opportunity = {
    id: 'OP-NEW', optyName: '早餐奶', accntId: customer!.id, prodList: [line(milk!, '1.55', '29'), line(yoghurt!, '0.00', 2), line(yoghurt!, '9', 0)],
  }
  const generate = (more = {}) => user.post<Row>('/mobile/opty/optyGenerateOrder', { ...opportunity, ...more })
  expect(await generate()).toMatchObject({ success: false, message: '请先保存商机' })
  expect(await user.post('/mobile/opty/upsert', opportunity)).toMatchObject({ success: true, result: { accnt: customer!.acctName } })
  expect(await generate({ prodList: [] })).toMatchObject({ success: false, message: '请添加产品' })
  for (const price of ['', ' ', '-1', '1.2.3']) expect(await generate({ prodList: [line(milk!, price, 1)] })).toMatchObject({ success: false, message: '产品价格无效' })
  expect(await generate({ accntId: '' })).toMatchObject({ success: false, message: '请选择客户' })

  const { result: order } = await generate()
  expect(order).toMatchObject({ dotName: customer!.acctName, orderStatus: 'New', actualAmount: 44.95, orderTotalQty: 31 })
  expect(await rows('/mobile/orderItem/queryAll', { orderId: order.id })).toMatchObject([
    { prodId: milk!.id, qty: 29, price: milk!.price, promoPrice: 1.55, promoTotalAmount: 44.95 }, { prodId: yoghurt!.id, qty: 2, promoPrice: 0, promoTotalAmount: 0 },
  ])
  expect((await generate()).result.id).toBe(order.id)
  expect((await generate({ prodList: [line(milk!, '1.55', 30)], optyName: '', comments: '周一送', orgId: 'OTHER' })).result.id).not.toBe(order.id)
  const [kept] = await rows('/mobile/opty/queryByExamplePage', { searchText: '早餐奶' })
  expect(kept).toMatchObject({ id: 'OP-NEW', comments: '周一送', prodList: [{ qty: 30 }] })
  expect(kept!.orgId).not.toBe('OTHER')
})

test('nobody generates an order from the opportunity of another', async () => {
  const [opportunity] = await rows('/mobile/opty/queryByExamplePage')
  const other = await signIn(app, 'ZHENGHAO')
  for (const deed of ['optyGenerateOrder', 'upsert']) expect(await other.post(`/mobile/opty/${deed}`, opportunity!)).toMatchObject({
    success: false, message: expect.stringMatching(/^无权/) as string,
  })
})

test('who approves is asked at every submission, also of what was submitted before', async () => {
  const submit = async () => {
    const [opportunity] = await rows('/mobile/opty/queryByExamplePage')
    return { opportunity, reply: await user.post<Row>('/mobile/opty/optySubmitUpdate', opportunity!) }
  }
  const { opportunity, reply } = await submit()
  expect(reply).toMatchObject({ success: false, mustSelectUser: true })
  const [approver] = await rows('/mobile/approvalFlow/queryUserSelectPage', { userId: 'U', nodeId: 'opty-1' })
  expect(await user.post('/mobile/opty/optySubmitUpdate', { ...opportunity, userId: approver!.id })).toMatchObject({ success: true, result: { status: 'Submitted' } })
  expect((await submit()).reply).toMatchObject({ success: false, mustSelectUser: true })
})
