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
const post = (deed: string, body: object, by = user) => by.post<Row>(`/mobile/quote/${deed}`, body)

test.each(['LINHUI', 'ZHAOLEI'])('%s has quotations under every tab', async (login) => {
  const { get } = await signIn(app, login)
  for (const quoteStatus of ['新建', '进行中', '已提交', '已拒绝', '已批准']) {
    const { result } = await get<Row[]>('/mobile/quote/queryByExamplePage', { quoteStatus, security: 'my' })
    expect(result.length).toBeGreaterThan(0)
    expect(new Set(result.map((row) => row.quoteStatus))).toEqual(new Set([quoteStatus]))
  }
})

test('a quotation is approved by somebody above its owner alone, and then ordered once, as it was approved', async () => {
  const [customer] = await rows('/mobile/account/queryByExamplePage')
  const [milk] = await rows('/mobile/pick/queryProduct')
  const sent = {
    id: 'Q-1', quoteName: '早餐奶', acctId: customer!.id, addr: '北门', contact: '王总', contactTel: '1', quoteVers: '1', quoteStatus: '已批准',
    prodList: [{ prodId: milk!.id, price: milk!.price, promoPrice: '1.55', qty: 29 }],
  }
  expect(await post('upsert', { ...sent, prodList: [{ ...sent.prodList[0], promoPrice: '' }] })).toMatchObject({ success: false, message: '产品价格无效' })
  expect((await post('upsert', sent)).result).toMatchObject({ quoteStatus: '新建', quoteTotalAmount: 44.95, acctName: customer!.acctName })
  expect((await post('quoteGenerateOrder', sent)).success).toBe(false)
  expect((await post('quoteCommitUpdate', sent)).result.quoteStatus).toBe('已提交')
  expect((await post('quoteCommitUpdate', { ...sent, addr: '南门' })).success).toBe(false)
  expect(await post('upsert', sent)).toMatchObject({ success: false, message: '该报价单当前状态不能修改' })

  const [above, stranger] = [await signIn(app, 'QIANJUN'), await signIn(app, 'WUMIN')]
  for (const by of [user, stranger]) expect(await post('quoteApprove', sent, by)).toMatchObject({ success: false, message: '需由上级审批' })
  const dearer = { ...sent, prodList: [{ ...sent.prodList[0], promoPrice: '9' }] }
  expect((await post('quoteReject', dearer, above)).result.quoteStatus).toBe('已拒绝')
  expect((await post('quoteRevice', { ...sent, quoteVers: 2 })).result).toMatchObject({ quoteStatus: '进行中', quoteVers: 2 })
  await post('quoteCommitUpdate', sent)
  expect((await post('quoteApprove', dearer, above)).result.quoteStatus).toBe('已批准')

  expect((await post('quoteGenerateOrder', sent, stranger)).success).toBe(false)
  const { result: order } = await post('quoteGenerateOrder', dearer)
  expect(order).toMatchObject({ dotName: customer!.acctName, address: '北门', contactName: '王总', actualAmount: 44.95, orderTotalQty: 29, orderStatus: 'New' })
  expect((await post('quoteGenerateOrder', sent)).result.id).toBe(order.id)
})
