// @vitest-environment node
import type { FastifyInstance } from 'fastify'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { buildServer } from '../../app.ts'
import type { Row } from '../../store.ts'
import { signIn } from '../../test.client.ts'

let app: FastifyInstance
beforeAll(async () => void (app = await buildServer({ dataDir: ':memory:', testSwitches: true })))
beforeEach(async () => void (await app.inject({ method: 'POST', url: '/test/reset' })))
afterAll(() => app.close())

const FLOW = '/mobile/approvalFlow'
async function as(login: string) {
  const { get, post } = await signIn(app, login)
  const rows = async (list: string) => (await get<Row[]>(`${FLOW}/queryApprovalFlow${list}List`, { pageSize: '200' })).result
  const decide = (deed: 'agree' | 'refuse', flowId: string, comments = '不合适', operateUserId = '') =>
    get(`${FLOW}/${deed}Approval`, { flowId, comments, operateUserId, subStrUrl: `common/${deed}Approval` })
  return {
    get, post, rows, decide,
    pending: async (approval: string) => (await rows('Pend')).find(({ approvalId }) => approvalId === `AP-${approval}`)!,
    record: async (flowId: string) => (await get(`${FLOW}/queryRecordByFlowId`, { flowId })).result,
  }
}

/** What waits in the demo's inboxes: who decides, and what becomes of the record. */
test.each([
  ['leave', 'LIMING', { status: 'Approved' }, { status: 'Refused' }],
  ['credit', 'LIMING', { isApply: '已通过' }, { isApply: '未通过' }],
  ['cost', 'LIMING', { status: '通过' }, { status: '已拒绝' }],
  ['quote', 'LIMING', { quoteStatus: '已批准' }, { quoteStatus: '已拒绝' }],
  ['place', 'LIMING', { tempLng: '', locateAddr: expect.stringMatching(/东侧$/) as string }, { tempLng: '', locateAddr: expect.not.stringMatching(/东侧$/) as string }],
  ['visitPlan', 'LIMING', { planStatus: 'Approved' }, { planStatus: 'Refused' }],
  ['order', 'ZHANGWEI', { orderStatus: 'Submitted', flowStatus: 'End' }, { orderStatus: 'New', flowStatus: 'End' }],
  ['directOrder', 'WANGFANG', { status: 'Submitted' }, { status: 'New' }],
])('%s: what %s decides arrives at the record', async (approval, login, agreed, refused) => {
  for (const [deed, outcome] of [['agree', agreed], ['refuse', refused]] as const) {
    await app.inject({ method: 'POST', url: '/test/reset' })
    const { pending, decide, record, rows } = await as(login)
    const { id } = await pending(approval)
    expect(await decide(deed, id)).toMatchObject({ success: true })
    expect(await record(id)).toMatchObject(outcome)
    expect((await rows('Yet')).find((flow) => flow.id === id)).toMatchObject({ flowStatus: 'End' })
  }
})

test('a change of an outlet takes effect when the last station has agreed', async () => {
  const [salesman, supervisor, manager] = [await as('ZHANGWEI'), await as('LIMING'), await as('QIANJUN')]
  const outlet = async () => (await salesman.get('/qz/accounts/queryById', { id: 'ST-00006' })).result
  const before = await outlet()
  await salesman.post('/qz/accounts/updateDot', { ...before, address: '中央路1号' })
  const flow = (await salesman.rows('My'))[0]!
  expect(await salesman.decide('agree', flow.id, '', 'EMP-02')).toMatchObject({ success: false })
  expect((await supervisor.get('/qz/accounts/queryById', { id: before.id, approveId: flow.id })).result).toMatchObject({
    changeAddr: '中央路1号', oldAddr: before.address,
  })

  expect(await manager.decide('agree', flow.id)).toMatchObject({ success: false })
  expect(await supervisor.decide('agree', flow.id)).toMatchObject({ success: true })
  expect(await supervisor.decide('refuse', flow.id)).toMatchObject({ success: false, message: '您已处理过该流程' })
  expect(await outlet()).toMatchObject({ address: before.address, acctStatus: 'BA' })
  expect(await manager.decide('agree', flow.id)).toMatchObject({ success: true })
  expect(await outlet()).toMatchObject({ address: '中央路1号', acctStatus: 'Y' })
  expect((await manager.get('/qz/accounts/queryById', { id: before.id, approveId: flow.id })).result).toMatchObject({ oldAddr: before.address })
  const steps = (await salesman.get<Row[]>('/mobile/approvalFlowRecord/queryByExamplePage', { flowId: flow.id })).result
  expect(steps.map(({ approvalNodeId, approvalPsnName }) => [approvalNodeId, approvalPsnName])).toEqual([['AP-store-1', '李明'], ['AP-store-2', '钱军']])
})

test('the first station can end a flow, and tell whoever started it', async () => {
  const [salesman, supervisor] = [await as('ZHANGWEI'), await as('LIMING')]
  await salesman.get('/qz/accounts/createDotDisableApproval', { recordId: 'ST-00006' })
  const { id: flowId } = (await salesman.rows('My'))[0]!
  expect(await supervisor.post(`${FLOW}/endApproval`, { flowId, comments: '', otherFlowInfo: { attr1: 'Y' } })).toMatchObject({ success: true })
  expect((await salesman.get('/qz/accounts/queryById', { id: 'ST-00006' })).result.acctStatus).toBe('N')
  // In the small hours those of the day before are as new.
  const messages = (await salesman.get<Row[]>('/mobile/notice/queryMessageList')).result
  expect(messages.map(({ pushNote }) => pushNote)).toContainEqual(expect.stringMatching(/网点停用.*已批准/))
})

test('a new outlet is at work where it was found once it was agreed to; refused, it comes again with its next change', async () => {
  const [salesman, supervisor] = [await as('ZHANGWEI'), await as('LIMING')]
  const outlet = async () => (await salesman.get('/qz/accounts/queryById', { id: 'NEW-1' })).result
  await salesman.post('/qz/accounts/insertDot', { id: 'NEW-1', acctName: '新店', acctParentId: 'DL-01', tempLng: 118.7, tempLat: 32 })
  expect(await supervisor.decide('refuse', (await supervisor.pending('newOutlet')).id)).toMatchObject({ success: true })
  expect(await supervisor.pending('newOutlet')).toBeUndefined()
  await salesman.post('/qz/accounts/updateDot', { ...(await outlet()), address: '中央路1号' })
  expect(await outlet()).toMatchObject({ acctStatus: 'NEW', address: '中央路1号' })
  await supervisor.decide('agree', (await supervisor.pending('newOutlet')).id)
  expect(await outlet()).toMatchObject({ acctStatus: 'Y', lng: 118.7, lat: 32, tempLng: '' })
})

test('a position that is proposed for a new outlet is decided on by itself', async () => {
  const [salesman, supervisor] = [await as('ZHANGWEI'), await as('LIMING')]
  const outlet = async () => (await salesman.get('/qz/accounts/queryById', { id: 'NEW-1' })).result
  await salesman.post('/qz/accounts/insertDot', { id: 'NEW-1', acctName: '新店', acctParentId: 'DL-01' })
  await salesman.post('/qz/acctAddr/updatePosition', { acctId: 'NEW-1', tempLng: 118.7, tempLat: 32 })
  for (const address of ['中央路1号', '中央路2号']) {
    const seen = await supervisor.pending('newOutlet')
    await salesman.post('/qz/accounts/updateDot', { ...(await outlet()), address })
    expect(await supervisor.decide('agree', seen.id)).toMatchObject({ outdated: true })
  }
  await supervisor.decide('agree', (await supervisor.pending('newOutlet')).id)
  expect(await outlet()).toMatchObject({ acctStatus: 'Y', address: '中央路2号', tempLng: 118.7 })
  const place = (await supervisor.rows('Pend')).find(({ flowObjId }) => flowObjId === 'NEW-1')!
  await supervisor.decide('agree', place.id)
  expect(await outlet()).toMatchObject({ lng: 118.7, tempLng: '' })
})

test('a flow is handed to a colleague, but not back to whoever asks', async () => {
  const [supervisor, colleague] = [await as('LIMING'), await as('WUMIN')]
  const flow = await supervisor.pending('leave')
  const to = (userId: unknown) => supervisor.post(`${FLOW}/goApproval`, { flowId: flow.id, userId, comments: '请代为审批' })
  for (const userId of [flow.createdBy, 'EMP-02', 'EMP-04', '']) expect((await to(userId)).success).toBe(false)
  expect((await colleague.get('/mobile/attendance/queryById', { id: String(flow.flowObjId) })).success).toBe(false)
  expect(await to('EMP-08')).toMatchObject({ success: true })
  expect((await colleague.get('/mobile/attendance/queryById', { id: String(flow.flowObjId) })).success).toBe(true)
  expect(await supervisor.decide('agree', flow.id)).toMatchObject({ success: false })
  expect(await colleague.decide('agree', flow.id)).toMatchObject({ success: true })
})

test('where people choose who decides, each station is asked for the next', async () => {
  const [salesman, manager, head] = [await as('LINHUI'), await as('QIANJUN'), await as('FENGYAN')]
  const [opportunity] = (await salesman.get<Row[]>('/mobile/opty/queryByExamplePage', { security: 'my' })).result
  const read = async () => (await salesman.get('/mobile/opty/queryById', { id: opportunity!.id })).result
  const submit = () => salesman.post('/mobile/opty/optySubmitUpdate', { ...opportunity, userId: 'EMP-10' })
  for (let time = 0; time < 2; time++) expect(await submit()).toMatchObject({ success: true, result: { status: 'Submitted' } })
  const waiting = (await manager.rows('Pend')).filter(({ flowObjId }) => flowObjId === opportunity!.id)
  expect(waiting).toHaveLength(1)
  const flowId = waiting[0]!.id
  expect(await manager.decide('agree', flowId)).toMatchObject({ success: false, mustSelectUser: true, nodeId: 'AP-opty-2' })
  expect(await manager.post(`${FLOW}/agreeApproval`, { flowId, userId: 'EMP-11' })).toMatchObject({ success: true })
  expect(await head.decide('refuse', flowId, '价格过低')).toMatchObject({ success: true })
  expect((await read()).status).toBe('已拒绝')
  await salesman.post('/mobile/opty/upsert', await read())
  expect((await read()).status).toBe('New')
})

test('nobody agrees to what he has not seen: a record that was changed under approval comes to him anew', async () => {
  const [salesman, manager, head] = [await as('LINHUI'), await as('QIANJUN'), await as('FENGYAN')]
  const [{ id }] = (await salesman.get<Row[]>('/mobile/opty/queryByExamplePage', { security: 'my' })).result as [Row]
  const read = async () => (await salesman.get('/mobile/opty/queryById', { id })).result
  const change = async (path: string, amount: number) => salesman.post(`/mobile/opty/${path}`, { ...(await read()), amount, userId: 'EMP-10' })
  const waiting = async ({ rows }: typeof manager) => (await rows('Pend')).filter(({ flowObjId }) => flowObjId === id).map((flow) => flow.id)

  await change('optySubmitUpdate', 100)
  for (const path of ['upsert', 'optySubmitUpdate']) {
    const [seen] = await waiting(manager)
    expect(await change(path, 900)).toMatchObject({ success: true })
    expect(await manager.decide('agree', seen!)).toMatchObject({ success: false, outdated: true })
  }
  const [flowId, ...more] = await waiting(manager)
  expect([more, (await salesman.rows('My')).filter(({ flowObjId }) => flowObjId === id).length]).toEqual([[], 1])
  expect(await manager.post(`${FLOW}/agreeApproval`, { flowId, userId: 'EMP-11' })).toMatchObject({ success: true })
  // What the first station has agreed to was something else: it is asked again.
  await change('upsert', 950)
  expect(await waiting(head)).toEqual([])
  await manager.post(`${FLOW}/agreeApproval`, { flowId: (await waiting(manager))[0], userId: 'EMP-11' })
  expect(await head.decide('agree', (await waiting(head))[0]!)).toMatchObject({ success: true })
  expect(await read()).toMatchObject({ status: 'Committed', amount: 950 })
})

test('nobody decides on a record that was deleted since he opened it', async () => {
  const [salesman, manager] = [await as('LINHUI'), await as('QIANJUN')]
  const { id } = (await salesman.post('/mobile/opty/upsert', { optyName: '试饮', accntId: '' })).result as Row
  await salesman.post('/mobile/opty/optySubmitUpdate', { id, userId: 'EMP-10' })
  const { id: flowId } = (await manager.rows('Pend')).find(({ flowObjId }) => flowObjId === id)!
  await salesman.post('/mobile/opty/deleteById', { id })
  for (const verdict of ['agree', 'refuse'] as const) {
    expect(await manager.decide(verdict, flowId, '好')).toMatchObject({ success: false, outdated: true, message: '所审批的记录已被删除' })
  }
})

test('an order that its dealer changes while it waits is seen anew, and one that he takes on needs no approval any more', async () => {
  const [dealer, approver] = [await as('CHENJIE'), await as('ZHANGWEI')]
  const read = async () => (await dealer.get<Row[]>('/mobile/order/queryByExamplePage', { pageSize: '200' })).result.find(({ flowStatus }) => flowStatus === 'Running')!
  const { id: orderId } = await read()
  const waiting = async () => (await approver.rows('Pend')).find(({ flowObjId }) => flowObjId === orderId)
  for (const step of ['submitSaveOrder', 'confirmOrder']) {
    const { id: seen } = (await waiting())!
    const salesOrderItem = (await dealer.get<Row[]>('/mobile/orderItem/queryAll', { orderId })).result
    const order = { ...(await read()), salesOrderItem }
    // Saved as it is, it is the same.
    if (step === 'submitSaveOrder') await dealer.post(`/dms/saleorder/${step}`, order)
    expect((await waiting())!.id).toBe(seen)
    // Exchanged for another at its price, a product leaves the sums as they were.
    const [first, ...others] = salesOrderItem
    const changed = { ...order, salesOrderItem: [{ ...first, prodId: 'PR-1007' }, ...others] }
    expect(await dealer.post(`/dms/saleorder/${step}`, changed)).toMatchObject({ success: true })
    expect(await approver.decide('refuse', seen)).toMatchObject({ success: false, outdated: true })
  }
  expect(await waiting()).toBeUndefined()
  expect((await dealer.get('/mobile/order/queryById', { id: orderId })).result).toMatchObject({ orderStatus: 'Approval', flowStatus: 'End' })
})

test('what is decided in its own module leaves the inbox', async () => {
  const { pending, post, record } = await as('LIMING')
  const flow = await pending('quote')
  expect(await post('/mobile/quote/quoteApprove', await record(flow.id))).toMatchObject({ success: true })
  expect((await pending('quote'))?.id).not.toBe(flow.id)
})
