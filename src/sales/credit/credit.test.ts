import { expect, test } from 'vitest'
import { createStack } from '@/app/stack'
import { root } from '@/app/state'
import { menu } from '@/navigation/container'
import { moduleFormController, moduleListController, type ModuleForm } from '@/records/module'
import { ok, open, refused, said, server, settled } from '@/test.kit'
import { applications, siftController, type Application, type Applications } from './application'
import { guarantorOf, guarantorsController, type Guarantor, type Guarantors } from './guarantor'

const COMPLETE: Application = { accntName: '蒋国平', phoneNum: '1', applyAmount: '12', certNum: '3' }

async function openForm(record?: Application) {
  server.answers.getBondsmanList ??= ok([])
  const stack = createStack()
  stack.pushPage(applications.page)
  const form = open<Guarantors & { creditApplyItem?: Application }>((screen) => {
    moduleFormController(screen, applications, stack.pages[0])
    guarantorsController(screen)
  }, { creditApplyItem: record })
  await settled()
  const tap = (text: string) => form.actions().find((action) => action.text === text)!.run()
  return { form, stack, tap }
}

test.each([
  ['accntName', '客户名称必填.'],
  ['phoneNum', '手机号必填.'],
  ['applyAmount', '申请金额必填.'],
  ['certNum', '证件号必填.'],
])('an application without %s is not sent', async (field, text) => {
  const { tap } = await openForm({ ...COMPLETE, id: 'A1', [field]: '' })
  await tap('预打分申请')
  expect([said(), server.sentTo('commit')]).toEqual([[text], []])
})

test('a score is never asked for as a check of the credit, whatever was refused before', async () => {
  const row: Application = { ...COMPLETE, id: 'A1', opFlag: 'commit' }
  const { form, stack, tap } = await openForm(row)
  server.answers.commit = refused('忙')
  await tap('提交征信申请')
  expect([stack.pages.length, form.record.isApply]).toEqual([1, undefined])
  server.answers.commit = ok()
  await tap('预打分申请')
  expect(server.sentTo('commit').map(({ opFlag }) => opFlag)).toEqual(['commit', undefined])
  expect([said(), stack.pages, row.isMark, row.isApply]).toEqual([['请求失败:忙', '预打分申请成功!'], [], '已打分', undefined])
})

test('a new application starts its module anew once it is accepted', async () => {
  root.WORKSPACE_MENU_ITEMS = [{ code: 'creditApply', name: '信用申请', path: 'html/creditApply/creditApply' }] as never
  const { form, tap } = await openForm()
  Object.assign(form.record, COMPLETE)
  await tap('提交征信申请')
  server.answers.commit = ok()
  await tap('提交征信申请')
  const [lost, sent] = server.sentTo('commit')
  expect(sent).toEqual(lost)
  expect(sent).toMatchObject({ dataOperationType: 'new', createdBy: 'U1', postnId: 'P1', orgId: 'O1' })
  expect([said(), menu.path]).toEqual([['系统错误！', '提交征信申请成功!'], 'html/creditApply/creditApply'])
})

test('guarantors are added to an application that was never sent, and removed', async () => {
  const { form } = await openForm()
  form.addBondsman()
  const guarantor = open<ModuleForm<Guarantor>>(
    (screen) => moduleFormController(screen, guarantorOf(form.record), form.recordNavigator.pages[0]), {}, form,
  )
  Object.assign(guarantor.record, { name: '钱志刚', phone: '1', certNum: '2' })
  await guarantor.saves().run()
  guarantor.record.certType = 'IdCard'
  server.answers.addBondsman = ok()
  server.answers.getBondsmanList = ok([{ id: 'B1' }, { id: 'B2' }])
  await guarantor.saves().run()
  await settled()
  expect(server.sentTo('addBondsman')).toMatchObject([{ headId: form.record.id, name: '钱志刚' }])
  expect([form.recordNavigator.pages, form.bondsmanList.length]).toEqual([[], 2])

  server.answers.delBondsmanById = refused('无权')
  await form.delBondsmanById('B1')
  server.answers.delBondsmanById = ok()
  await form.delBondsmanById('B1')
  expect(form.bondsmanList).toEqual([{ id: 'B2' }])
  expect(said()).toEqual(['证件类型必填.', '删除失败：无权', '已删除!'])
})

test('guarantors that could not be loaded are not taken for none', async () => {
  server.answers.getBondsmanList = refused('忙')
  const { form } = await openForm({ ...COMPLETE, id: 'A1' })
  expect([form.hasFailed, said()]).toEqual([true, ['查询失败：忙']])
  server.answers.getBondsmanList = ok([{ id: 'B1' }])
  await form.getBondsmanList()
  expect([form.hasFailed, form.bondsmanList.length]).toEqual([false, 1])
})

test('a confirmed filter leads to the first view and holds, although the panel opens empty', async () => {
  server.answers.getInfo = ok([])
  root.currentMenu = { name: '信用申请', securityMenuList: [{ name: '下属', securityMode: 'subOrg' }, { name: '我的', securityMode: 'my' }] } as never
  const list = open<Applications>((screen) => {
    moduleListController(screen, applications)
    siftController(screen)
  })
  Object.assign(list, { currentvalue: '我的', security: 'my' })
  list.siftShow()
  list.creditApplySearchItem.amoutStart = '10'
  list.searchList()
  expect([list.isSifting, list.currentvalue]).toEqual([false, '下属'])
  list.siftShow()
  expect(list.creditApplySearchItem.amoutStart).toBe('')
  list.initData()
  await settled()
  expect(server.sentTo('getInfo').slice(1)).toMatchObject([{ amoutStart: '10', accntName: '', security: 'subOrg' }, { amoutStart: '10' }])
})
