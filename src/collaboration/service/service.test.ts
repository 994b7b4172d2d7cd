import { expect, test } from 'vitest'
import { createStack } from '@/app/stack'
import { moduleFormController, moduleListController, type ModuleForm, type ModuleList, type ModuleRecord, type RecordModule } from '@/records/module'
import { ok, open, said, server, settled } from '@/test.kit'
import { registrations, type Registration } from './registrations'
import { requests, type ServiceRequest } from './requests'

function edit<R extends ModuleRecord>(module: RecordModule<R>, record: R) {
  server.answers.queryFlowUpList = ok([])
  const stack = createStack()
  stack.pushPage(module.page)
  return open<ModuleForm<R>>((form) => moduleFormController(form, module, stack.pages.at(-1)), { [module.record]: record } as never)
}

const request: ServiceRequest = { id: 'S1', abstracts: '换货', type: 'Return', status: 'New', acctName: '金陵中学', comments: '三箱' }
const repair: Registration = { moduleType: 'ServiceAccept', acctName: '金陵中学', type: '冰柜维修', isSupplement: 'N', status: '未完成' }
const delivery: Registration = { moduleType: 'Acceptance', contractCode: 'GN1', acctName: '金陵中学' }

test.each<[RecordModule<never>, ModuleRecord, string]>([
  [requests, { ...request, abstracts: '', type: '' }, '请输入概要!'],
  [requests, { ...request, acctName: '', comments: '' }, '请选择客户!'],
  [registrations, { ...repair, acctName: '', type: '' }, '请选择客户'],
  [registrations, { ...repair, type: '', isSupplement: '' }, '请选择维修内容'],
  [registrations, { ...repair, isSupplement: '', status: '' }, '请选择是否需要增补材料'],
  [registrations, { ...repair, status: '' }, '请选择状态'],
  [registrations, { ...delivery, contractCode: '', acctName: '' }, '请输入合同号'],
  [registrations, delivery, '保存成功!'],
] as never)('a save says what is missing first (%#)', async (module, record, text) => {
  server.answers.upsert = ok({})
  await edit(module, record as never).saves().run()
  expect([said(), server.sentTo('upsert').length]).toEqual([[text], text === '保存成功!' ? 1 : 0])
})

test.each<[Partial<ServiceRequest>, disabled: string[], locked: boolean]>([
  [{ status: 'New' }, [], false],
  [{ status: 'Process' }, ['删除'], false],
  [{ status: 'Closed' }, ['删除'], true],
  [{ status: 'New', id: '' }, ['删除', '写跟进'], false],
])('what can be done with a request follows from how it was opened: %o', (given, disabled, locked) => {
  const form = edit(requests, { ...request, ...given })
  form.record.status = 'Cancelled'
  expect([form.actions().filter((action) => action.disabled).map(({ text }) => text), form.ItemPageIsReadOnly]).toEqual([disabled, locked])
})

test('a new registration is of the kind on show', async () => {
  server.answers.queryByExamplePage = ok([])
  const list = open<ModuleList<Registration>>((screen) => moduleListController(screen, registrations))
  await settled()
  list.newItemPage(list.listNavigator)
  const made = () => (list as unknown as { serviceRegItem: Registration }).serviceRegItem
  expect(made()).toMatchObject({ moduleType: 'ServiceAccept', status: '未完成' })
  list.selectTab(1)
  list.newItemPage(list.listNavigator)
  expect(made()).toEqual({ moduleType: 'Acceptance', dataOperationType: 'new' })
  expect(server.sentTo('queryByExamplePage').map(({ moduleType }) => moduleType)).toEqual(['ServiceAccept', 'Acceptance'])
})
