/*
 * Tests both lead modules: the checks before a save, and the conversion of a lead into a customer
 * or an opportunity. The conversions are repeated after refusals and lost requests, to show that a
 * retry sends the same records again instead of making new ones. The helper edit opens a new form
 * each time, so calling it twice stands for leaving the lead and coming back.
 */
import { expect, test, vi } from 'vitest'
import { on } from '@/app/events'
import { getNowDateShortn } from '@/app/helpers'
import { createStack } from '@/app/stack'
import { root } from '@/app/state'
import { contentReady, menu } from '@/navigation/container'
import { moduleFormController, type ModuleForm, type RecordModule } from '@/records/module'
import { ok, open, refused, said, server } from '@/test.kit'
import { leads } from './leads'
import type { Lead } from './lead'
import { partnerLeads, type PartnerLead } from './partner'

vi.mock('@/platform/indexedStore', () => ({
  indexedStore: () => {
    const kept = new Map<string, unknown>()
    return {
      get: async (key: string[]) => kept.get(key.join()),
      put: async (key: string[], value: object) => kept.set(key.join(), structuredClone(value)),
      delete: async (key: string[]) => kept.delete(key.join()),
    }
  },
}))

function edit<L extends Lead>(module: RecordModule<L>, record?: L) {
  // Opening a lead loads its follow-ups, so that request needs an answer in each test.
  server.answers.queryFlowUpList = ok([])
  const stack = createStack()
  stack.pushPage(module.page)
  // The lead is passed under the name that the module gives its record. Without one the form is
  // new.
  const form = open<ModuleForm<L>>((form) => moduleFormController(form, module, stack.pages.at(-1)), { [module.record]: record } as never)
  const button = (text: string) => form.actions().find((action) => action.text === text)!
  return { form, button }
}

/**
 * Complete except for the source, which a save demands. Unchanged it can still be turned into a
 * customer.
 */
const stored: Lead = {
  id: 'L1', name: '早餐奶', companyName: '实验小学', contactName: '王主任', mobilePhone: '13800138000', province: '江苏省', city: '南京市',
  district: '鼓楼区', address: '中山路1号',
}

// Each case fails at one check and reports only that. The number 013800138000 gets past the phone
// check, so its case goes on to the missing source.
test.each<[Partial<Lead>, string]>([
  [{}, '请输入线索名称!'],
  [{ ...stored, mobilePhone: '' }, '请输入联系人电话!'],
  [{ ...stored, mobilePhone: '17800138000' }, '电话号码格式错误，请输入正确的11位手机号码!'],
  [{ ...stored, mobilePhone: '013800138000' }, '请选择线索来源!'],
  [{ ...stored, source: 'VISIT', address: '' }, '请输入详细地址!'],
])('a save says what a lead lacks', async (given, text) => {
  const { form } = edit(leads, given)
  await form.saves().run()
  expect([said(), server.sentTo('clueInsertOrUpdate')]).toEqual([[text], []])
})

test('the customer made from a lead opens with the record that the server answers', async () => {
  const { button } = edit(leads, stored)
  // The listener has to stand before the button runs, or the event could be missed.
  const opened = new Promise((resolve) => on('rightplusmenuNewAccnt', resolve))
  server.answers.clueToAccount = ok({ id: 'A1' })
  await button('生成客户').run()
  contentReady()
  expect(await opened).toEqual({ id: 'A1' })
  expect(menu.path).toContain('vrl-account/accnt.item.main')
  const [customer] = server.sentTo('clueToAccount')
  expect(customer).toMatchObject({ acctName: '实验小学', contactName: '王主任', acctType: '普通客户', orgId: 'O1' })
  // The lead's id must not be taken over as the id of the customer.
  expect(customer).not.toHaveProperty('id')
  expect(said()).toEqual(['客户生成成功!'])
})

test('what was typed into a lead is saved before it becomes a customer, also where the form was left in between', async () => {
  const lead = { ...stored, source: 'VISIT' }
  // This form is left without a save. The first round below has to send the new address before
  // converting, and the second finds nothing more to save, so exactly one request is expected.
  edit(leads, lead).form.record.address = '中山路2号'
  Object.assign(server.answers, { clueToAccount: ok({ id: 'A1' }), clueInsertOrUpdate: (sent: object) => ok(sent) })
  for (let times = 0; times < 2; times++) await edit(leads, lead).button('生成客户').run()
  expect(server.sentTo('clueInsertOrUpdate')).toMatchObject([{ id: 'L1', address: '中山路2号' }])
})

test('a lead that was never saved can become nothing yet', () => {
  // The names come in the order of the form's actions, which differs between the two editions.
  expect(edit(leads).form.actions().filter(({ disabled }) => disabled).map(({ text }) => text)).toEqual(['删除', '生成客户', '写跟进'])
  expect(edit(partnerLeads).form.actions().filter(({ disabled }) => disabled).map(({ text }) => text)).toEqual(['写跟进', '生成商机', '删除'])
})

test.each(['P1', 'P2'])('a refused opportunity of position %s is tried again without a second customer, also when the lead was left in between', async (postnId) => {
  root.WORKSPACE_MENU_ITEMS = [{ code: 'vorlani_opty', name: '商机', path: 'html/opty/vorlani.opty' }] as never
  const convert = () => edit<PartnerLead>(partnerLeads, { ...stored, postnUserId: 'U7', postnId, orgId: 'O7' }).button('生成商机').run()
  server.answers.upsert = refused('忙')
  await convert()
  // With the answer removed the request fails without telling whether the customer was stored.
  delete server.answers.upsert
  await convert()
  // He is there all the same.
  server.answers.queryByExamplePage = ({ searchText }) => ok(postnId === root.user.postn_id ? [{ id: searchText }] : [])
  // A customer is refused as existing. The count includes the request being answered: the first
  // opportunity is the fourth upsert and is refused, the second is the fifth and succeeds.
  server.answers.upsert = (sent) => (!('optyName' in sent) ? refused('已存在') : server.sentTo('upsert').length < 5 ? refused('满') : ok(sent))
  await convert()
  await convert()
  // The skipped first request is the customer refused as busy. After it come the lost one, its
  // repetition and two opportunities; the last run sends no customer again.
  const [, lost, customer, first, second] = server.sentTo('upsert')
  expect(customer).toEqual(lost)
  expect(second).toEqual(first)
  expect(second).toEqual({
    optyName: '早餐奶', accntId: customer!.id, stage: '初步接洽', postnId, orgId: 'O7', clueId: 'L1', startDt: getNowDateShortn(30),
    empId: 'U7',
  })
  expect([said(), menu.path]).toEqual([['客户生成失败:忙', '系统错误！', '商机生成失败:满', '商机生成成功!'], 'html/opty/vorlani.opty'])
})

test('no opportunity is made for a customer who never reached the server', async () => {
  const lead = edit<PartnerLead>(partnerLeads, { ...stored, postnUserId: 'U7', postnId: root.user.postn_id }).button('生成商机')
  await lead.run()
  Object.assign(server.answers, { upsert: refused('号码不正确'), queryByExamplePage: ok([]) })
  await lead.run()
  await lead.run()
  // After the lost request the same id is used again, since he may have been stored. Once he is
  // refused and the search finds nobody, the next attempt takes a new id.
  const [lost, again, other] = server.sentTo('upsert').map(({ id }) => id)
  expect([again, other === lost]).toEqual([lost, false])
  expect(said()).toEqual(['系统错误！', '客户生成失败:号码不正确', '客户生成失败:号码不正确'])
})

// C stands for a customer sent and O for an opportunity, with the number of the customer
// concerned. In both cases the first run ends at a refused O1. The second run repeats O1, or with
// gone begins again with C2 and O2.
test.each([[{}, ['C1', 'O1', 'O1']], [{ gone: true }, ['C1', 'O1', 'C2', 'O2']]])(
  'an opportunity that others have changed leads to a second customer only where the first one was deleted: %o', async (more, requests) => {
    const lead = edit<PartnerLead>(partnerLeads, { ...stored, postnUserId: 'U7', postnId: root.user.postn_id }).button('生成商机')
    server.answers.upsert = (sent) =>
      'optyName' in sent && server.sentTo('upsert').length < 3 ? { ...refused('已有后续处理'), outdated: true, ...more } : ok(sent)
    await lead.run()
    await lead.run()
    // An opportunity names its customer in accntId, while a customer request has him in id.
    const sent = server.sentTo('upsert').map(({ optyName, accntId, id }) => [optyName ? 'O' : 'C', accntId ?? id])
    // The set keeps the order of first appearance, so the ids, which differ from run to run,
    // become 1 and 2.
    const customers = [...new Set(sent.map(([, id]) => id))]
    expect(sent.map(([kind, id]) => `${String(kind)}${customers.indexOf(id) + 1}`)).toEqual(requests)
  },
)
