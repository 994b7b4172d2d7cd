/*
 * Tests the opportunity forms in their plain, managed and partner variants, along with the price
 * sheet, the stage path and the forecast. Each form test opens a real form controller on its own
 * page stack, sets the server's answers by endpoint name, and runs actions found by their button
 * text. It then compares the messages shown, the requests sent and the pages left. Answers stay
 * set until they are replaced, so the order of assignments and taps within a test matters.
 */
import { beforeEach, expect, test } from 'vitest'
import { emit, on } from '@/app/events'
import { createStack } from '@/app/stack'
import { root } from '@/app/state'
import { contentReady, menu } from '@/navigation/container'
import { moduleFormController, type RecordModule } from '@/records/module'
import { ok, open, refused, said, server, settled } from '@/test.kit'
import { managedOpportunities } from './crm'
import { opportunities } from './opportunities'
import type { Opportunity, OpportunityForm } from './opportunity'
import { forecast, partnerOpportunities } from './partner'
import { wayOf } from './stages'

/**
 * The total goes by promoPrice, not price: 11.25 × 3 gives the 33.75 expected below, where 12.5 ×
 * 3 would give 37.5.
 */
const LINE = { optyId: 'OP', prodId: 'A', prodName: '牛奶', prodCode: '1', price: 12.5, promoPrice: 11.25, qty: 3, amount: '', comments: '' }
const STORED: Opportunity = { id: 'OP', optyName: '学生奶', stage: '初步接洽', status: 'New', amount: '100', rate: '20', orgId: 'O9', prodList: [LINE] }

beforeEach(() => {
  server.answers.queryFlowUpList = ok([])
  root.WORKSPACE_MENU_ITEMS = [{ code: 'opty', name: '商机', path: 'html/opty/opty' }] as never
})

/**
 * Without a record the form begins a new opportunity. The opener stands in for the list below, and
 * told collects what the form reports back to it.
 */
function openForm(record?: Opportunity, module: RecordModule<Opportunity> = opportunities) {
  const stack = createStack()
  stack.pushPage('html/opty/opty.item.main')
  const told: string[] = []
  const opener = { stack, reload: () => told.push('reload'), removed: () => told.push('removed') }
  const form = open<OpportunityForm>((screen) => moduleFormController(screen, module, stack.pages.at(-1)), {}, open(() => {}, { opener, optyItem: record } as object))
  // The actions are built anew at each call, so disabled reflects the record as it is at that
  // moment.
  const tap = (text: string) => form.actions().find((action) => action.text === text)!
  return { form, stack, told, tap }
}

test('an opportunity says what it lacks, one thing after the other, and is made with the id that it began with', async () => {
  const { form, stack, told, tap } = openForm()
  const id = form.record.id
  Object.assign(form.record, { stage: '', rate: '' })
  // Each round saves first and fills in one field afterwards, so the four rounds give four
  // different messages, in the order of the checks. Only the save after the loop can succeed.
  for (const next of [{ optyName: '学生奶' }, { stage: '初步接洽' }, { amount: '11.5' }, { rate: '30' }]) {
    await tap('保存').run()
    Object.assign(form.record, next)
  }
  expect(['删除', '生成订单', '提交', '写跟进'].map((text) => tap(text).disabled)).toEqual([true, true, true, true])
  server.answers.upsert = (sent) => ok(sent)
  await tap('保存').run()
  expect(said()).toEqual(['请输入商机名称!', '请选择商机阶段!', '请输入预计销售金额!', '请输入成交概率!', '保存成功!'])
  // The id sent is the one noted before the first attempt, so failed saves didn't replace it. The
  // empty stack shows that the form closed.
  expect([server.sentTo('upsert'), told, stack.pages]).toMatchObject([[{ id, amount: '11.5', empId: 'U1', dataOperationType: 'new' }], ['reload'], []])
})

// Two at 10.55 make 21.1. A count of 0 removes the line, but product 'B' matches no line and
// leaves the 33.75. An empty price makes the total NaN, not 0, and keeps the line.
test.each([
  ['a new price and count', { prodId: 'A', newprice: '10.55', qty: 2 }, 21.1, 1],
  ['none: the line goes', { prodId: 'A', newprice: '10', qty: 0 }, 0, 0],
  ['another product', { prodId: 'B', newprice: '1', qty: 0 }, 33.75, 1],
  ['no price', { prodId: 'A', newprice: '', qty: 1 }, NaN, 1],
])('the price sheet answers %s', (_what, answer, total, count) => {
  // The line is copied so that a change made by one case can't reach the shared LINE and the cases
  // after it.
  const { form } = openForm({ ...STORED, prodList: [{ ...LINE }] })
  expect(form.record.optyTotalAmount).toBe(33.75)
  emit('OptyChangePriceQty', answer as never)
  expect([form.record.optyTotalAmount, form.record.prodList!.length]).toEqual([total, count])
})

test('an order is generated for the organisation of the user, and the opportunity stays in its own', async () => {
  const { form, tap } = openForm({ ...STORED })
  const heard: unknown[] = []
  open(() => on('optyGenerateOrderSuccess', (order) => heard.push(order.id)))
  server.answers.optyGenerateOrder = refused('无库存')
  await tap('生成订单').run()
  // The refusal must leave 'O9' in the record, although the request itself names the organisation
  // of the user.
  expect([form.record.orgId, said()]).toEqual(['O9', ['订单生成失败:无库存']])
  server.answers.optyGenerateOrder = ok({ id: 'XS1' })
  await tap('生成订单').run()
  contentReady()
  // Polled because the event may arrive after run has returned. Index 1 below is the second
  // request, the one that succeeded.
  await expect.poll(() => heard).toEqual(['XS1'])
  expect([menu.path, server.sentTo('optyGenerateOrder')[1]]).toMatchObject(['html/order/order.new', { orgId: 'O1', prodList: [LINE] }])
})

test('a submission that needs an approver asks for him where the form lies, also without a list below it', async () => {
  const { form, stack, told, tap } = openForm({ ...STORED })
  // With mustSelectUser the server's text is shown as it is and the approver page opens. The plain
  // refusal further down gets the prefix '提交失败:' instead.
  server.answers.optySubmitUpdate = { ...refused('请选择审批人员'), mustSelectUser: true, type: 'opty', userId: 'U1', nodeId: 'N' }
  await tap('提交').run()
  expect([said(), form.recordNavigator.pages.map(({ path }) => path)]).toEqual([['请选择审批人员'], ['html/pick/appro.user.pick']])
  expect([root.pickNavigator, form.recordNavigator.pages[0]!.data]).toMatchObject([form.recordNavigator, { nodeId: 'N', menu: 'opty' }])
  server.answers.optySubmitUpdate = refused('已关闭')
  await tap('提交').run()
  server.answers.optySubmitUpdate = ok()
  await tap('提交').run()
  expect([said().slice(1), told, stack.pages]).toEqual([['提交失败:已关闭', '提交成功!'], ['reload'], []])
})

test('an approved opportunity can only be looked at, and the next one is open again', async () => {
  const isReadOnly = (status: string) => openForm({ ...STORED, status }).form.ItemPageIsReadOnly
  // In the plain module 'Committed' locks the form and '已完成' doesn't; the managed module, tested
  // below, has it the other way round.
  expect(['Committed', 'New', '已完成'].map(isReadOnly)).toEqual([true, false, false])
  expect(openForm({ ...STORED, status: '已拒绝' }).tap('提交').disabled).toBe(true)
  // Lets the requests started by the opened forms finish before the next test begins.
  await settled()
})

test('the way leaves out the lost ones, and ends with a failure', () => {
  // Codes and names differ on purpose, so that wayOf has to look up the name by its code. '丢单' is
  // missing from the steps and gets -1, while '失单' is kept at index 2 and alone sets isOver.
  root.lov = { OPTY_STAGE: ['新建', '成交', '失单', '丢单'].map((name) => ({ type: 'OPTY_STAGE', val: `${name}码`, name })) }
  const steps = ['新建', '成交', '失单']
  expect(['成交码', '丢单码', '失单码'].map(wayOf)).toEqual([
    { steps, current: 1, isOver: false }, { steps, current: -1, isOver: false }, { steps, current: 2, isOver: true },
  ])
})

test('a managed opportunity needs its customer and its manager to be saved, but not to be ordered', async () => {
  const { form, tap } = openForm({ ...STORED, accnt: '', amount: '' }, managedOpportunities)
  // The amount is filled in only after the third attempt, so each of the three submissions is
  // stopped by a check and none reaches the server.
  for (const next of [{ accnt: '金陵中学' }, { managerName: '李明' }, { amount: '1' }]) {
    await tap('提交').run()
    Object.assign(form.record, next)
  }
  expect([said(), server.sentTo('optySubmitUpdate')]).toEqual([['请选择客户!', '请选择负责人!', '请输入预计销售金额!'], []])
  // Emptied again to show that generating an order doesn't wait for the field that just held up
  // the submission.
  form.record.amount = ''
  await tap('生成订单').run()
  expect(server.sentTo('optyGenerateOrder')).toHaveLength(1)
  const isReadOnly = (status: string) => openForm({ ...STORED, status }, managedOpportunities).form.ItemPageIsReadOnly
  expect(['Committed', '已完成'].map(isReadOnly)).toEqual([false, true])
})

// With both parts given, 2.5 × 3 is 7.50, 1000 × 0.5 is 500.00 and the sum is 507.50. Where the
// days are missing, their part and the sum are the number 0, but a '0' stored as text counts as
// given and yields '0.00' and a sum of 7.50. Text that is no number spoils its own part and the
// sum, not the other part.
test.each([
  ['both', { price: '2.5', qty: '3', dayPrice: 1000, dayAmount: '0.5' }, ['7.50', '500.00', '507.50']],
  ['licences alone', { price: '2.5', qty: '3' }, ['7.50', 0, 0]],
  ['days for nothing, stored as text', { price: '2.5', qty: '3', dayPrice: '0', dayAmount: '4' }, ['7.50', '0.00', '7.50']],
  ['no number', { price: '2.5', qty: '三', dayPrice: '1', dayAmount: '1' }, [NaN, '1.00', NaN]],
])('a partner forecasts %s', (_what, given, sums) => {
  expect(Object.values(forecast(given))).toEqual(sums)
})

test('what a partner forecasts is worked out when he opens it and while he types, and saved before its customer is made', async () => {
  const { form, tap } = openForm({ ...STORED, amount: '99', accnt: '中学' }, partnerOpportunities as never)
  // The stored 99 gives way to 0 because the record has no prices or counts to work it out from.
  expect(form.record.amount).toBe(0)
  Object.assign(form.record, { price: 1, qty: 2, dayPrice: 3, dayAmount: 4, accntId: 'C' })
  // 1 × 2 and 3 × 4 add up to 14.
  expect(form.record.amount).toBe('14.00')
  server.answers.upsert = refused('忙')
  server.answers.optyToAccount = refused('客户不存在')
  await tap('生成客户').run()
  server.answers.upsert = ok()
  // The first tap stopped at the refused save, so no customer was asked for. Of these two, the
  // first saves and then asks, and the second only asks again: two saves and two customer requests
  // in all.
  for (let i = 0; i < 2; i++) await tap('生成客户').run()
  const request = { id: 'C', acctStatus: 'IMPLEMENTING' }
  expect([server.sentTo('upsert').length, server.sentTo('optyToAccount')]).toEqual([2, [request, request]])
  expect(said()).toEqual(['保存失败:忙', '客户生成失败:客户不存在', '客户生成失败:客户不存在'])
})
