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
  user = await signIn(app, 'LIMING')
})
afterAll(() => app.close())

const PATH = '/mobile/CreditApply'
const found = async (params: object) => (await user.get<Row[]>(`${PATH}/getInfo`, { ...params })).result

test('a supervisor sees what his people and he himself applied for, narrowed by amount', async () => {
  // The order of the names is part of what is expected here.
  expect((await found({ security: 'my' })).map(({ accntName }) => accntName)).toEqual(['顾正华', '丁小军'])
  const all = await found({ security: 'subOrg', amoutStart: '20', amoutEnd: '30', accntName: '' })
  // Both bounds are included, as 20 and 30 themselves are found. Sorting keeps the order of the
  // list out of this check.
  expect(all.map(({ applyAmount }) => applyAmount).sort()).toEqual(['20', '30'])
})

test('an application takes up its earlier guarantors, and only its own people reach them', async () => {
  const guarantor = { id: 'B-N', headId: 'CR-N', name: '钱志刚', phone: '1', certType: 'IdCard', certNum: '2' }
  // The isApply sent here claims an approval that never took place; the server has to replace it
  // with its own.
  const application = { id: 'CR-N', accntName: '新客户', phoneNum: '1', applyAmount: '5', certNum: '3', isApply: '已通过' }
  const other = await signIn(app, 'ZHENGHAO')
  // The guarantor is saved while CR-N does not exist yet.
  expect((await user.post(`${PATH}/addBondsman`, guarantor)).success).toBe(true)
  expect((await user.post(`${PATH}/commit`, { ...application, certNum: '' })).success).toBe(false)
  expect((await user.post(`${PATH}/commit`, application)).success).toBe(true)
  // A save without opFlag counts as marking: it sets isMark and leaves isApply empty.
  expect((await found({ accntName: '新客户' }))[0]).toMatchObject({ isApply: '', isMark: '已打分' })
  // With opFlag the same application goes to approval, and the earlier mark is kept.
  expect((await user.post(`${PATH}/commit`, { ...application, opFlag: 'commit' })).success).toBe(true)
  expect((await found({ accntName: '新客户' }))[0]).toMatchObject({ isApply: '查询中', isMark: '已打分' })

  const above = await signIn(app, 'QIANJUN')
  // Agreeing takes the id of the flow, which is found through the id of the application it is
  // about.
  const flow = (await above.get<Row[]>('/mobile/approvalFlow/queryApprovalFlowPendList')).result.find(({ flowObjId }) => flowObjId === 'CR-N')!
  await above.get('/mobile/approvalFlow/agreeApproval', { flowId: flow.id })
  expect((await found({ accntName: '新客户' }))[0]!.isApply).toBe('已通过')
  // The flow has ended by now, so a changed amount without opFlag clears the approval given for
  // the old one.
  await user.post(`${PATH}/commit`, { ...application, applyAmount: '500' })
  expect((await found({ accntName: '新客户' }))[0]!.isApply).toBe('')

  const guarantors = async (who: typeof user) => (await who.get<Row[]>(`${PATH}/getBondsmanList`, { headId: 'CR-N' })).result
  // Arrays are matched with their length, so the first list has exactly one guarantor and the
  // second none.
  expect([await guarantors(user), await guarantors(other)]).toMatchObject([[{ id: 'B-N' }], []])
  expect((await other.get(`${PATH}/delBondsmanById`, { id: 'B-N' })).success).toBe(false)
  expect((await user.get(`${PATH}/delBondsmanById`, { id: 'B-N' })).success).toBe(true)
  expect(await guarantors(user)).toEqual([])
})
