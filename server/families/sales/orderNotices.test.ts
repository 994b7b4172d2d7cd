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
  user = await signIn(app, 'ZHAOLEI')
})
afterAll(() => app.close())

const notices = async (orderNoticeType: string, who = user) =>
  (await who.get<Row[]>('/mobile/orderNotice/queryByExamplePage', { orderNoticeType, security: 'my' })).result

test('a notice takes its products from the contract, is stored whole, and committed once', async () => {
  const [contract] = (await user.get<Row[]>('/mobile/agreement/queryByExamplePage', { agrCategory: '国际合同', security: 'my' })).result
  const ask = { contractCode: String(contract!.agrNumber), agrCategoy: 'InternationalAgr' }
  const prodList = (await user.get<Row[]>('/mobile/orderNoticeProd/contractCodeQueryProd', ask)).result
  expect(prodList).not.toHaveLength(0)
  expect((await user.get('/mobile/orderNoticeProd/contractCodeQueryProd', { ...ask, agrCategoy: 'DomesticAgr' })).result).toEqual([])

  const notice = { id: 'ON-N', orderNoticeType: 'International Order', contractCode: ask.contractCode, saleMenName: '赵磊' }
  expect(await user.post('/mobile/orderNotice/upsert', { ...notice, prodList: [] })).toMatchObject({ success: false, message: '请添加产品' })
  await user.post('/mobile/orderNotice/upsert', { ...notice, prodList })
  await user.post('/mobile/orderNotice/upsert', { ...notice, prodList: prodList.slice(1) })
  const [stored] = await notices('国际下单通知书')
  expect(stored).toMatchObject({ id: 'ON-N', orderNoticeType: '国际下单通知书', orderNoticeId: expect.stringMatching(/^XD\d{12}$/) })
  expect(stored!.prodList).toHaveLength(prodList.length - 1)

  const other = await signIn(app, 'ZHENGHAO')
  expect((await other.post('/mobile/orderNotice/upsert', { ...notice, prodList })).success).toBe(false)
  const line = { id: prodList[1]!.id, orderId: 'ON-N', prodOrderNo: 'SC1' }
  expect((await other.post('/mobile/orderNoticeProd/update', line)).success).toBe(false)
  expect((await user.post('/mobile/orderNoticeProd/update', line)).success).toBe(true)

  const commit = async () => (await user.post('/mobile/orderNotice/orderCommitUpdate', { ...notice, prodList: [line] })).success
  expect([await commit(), await commit()]).toEqual([true, false])
  expect((await user.get('/mobile/orderNotice/deleteById', { id: 'ON-N' })).success).toBe(false)
  expect((await user.get('/mobile/orderNoticeProd/deleteById', { id: line.id })).success).toBe(false)
})
