import { expect, test } from 'vitest'
import { emit } from '@/app/events'
import { createStack, type OpenPage } from '@/app/stack'
import { root } from '@/app/state'
import { menu } from '@/navigation/container'
import { ok, open, refused, said, server, settled } from '@/test.kit'
import { moduleFormController, moduleListController, REMOVE, SAVE, type ModuleForm, type ModuleList, type ModuleRecord, type RecordModule } from './module'

interface Person extends ModuleRecord {
  name?: string
}

const people: RecordModule<Person> = {
  menu: 'contact', record: 'contactItem', page: 'html/contact/contact.item', created: 'rightplusmenuNewContact', callback: 'initContactCallback',
  list: { path: '/people/list', searchModel: 'people', lines: ({ name }) => [name ?? ''], tabs: { texts: ['全部', '有效'], param: 'status' } },
  title: '人', fresh: () => ({ dataOperationType: 'new' }), rows: () => [], checks: [{ field: 'name', text: '请输入姓名!' }],
  save: { ...SAVE, path: '/people/save' }, remove: { ...REMOVE, path: '/people/remove' },
}

const rows = () => ok([{ id: 'P1', name: '王芳' }, { id: 'P2', name: '李明' }])

async function openList() {
  server.answers.list = rows()
  const list = open<ModuleList<Person>>((screen) => moduleListController(screen, people))
  await settled()
  return list
}
const openForm = (place?: OpenPage, above: object = root) =>
  open<ModuleForm<Person>>((screen) => moduleFormController(screen, people, place), {}, above)
const openFrom = (list: ModuleList<Person>) => openForm(list.listNavigator.pages.at(-1), list)

test('a stored record is edited in its row, and its list is not asked again', async () => {
  const list = await openList()
  list.gotoItemPage(list.listNavigator, list.records.list[0]!)
  const form = openFrom(list)
  form.record.name = '王小芳'
  server.answers.save = refused('重名')
  await form.saves().run()
  expect(list.listNavigator.pages).toHaveLength(1)
  server.answers.save = (sent) => ok(sent)
  await form.saves().run()
  expect([list.records.list[0]!.name, list.listNavigator.pages, server.sentTo('list').length]).toEqual(['王小芳', [], 1])
  expect(said()).toEqual(['保存失败:重名', '保存成功!'])
})

test('a new record keeps its id over all attempts, and its list then leaves search and tab, which might hide it', async () => {
  const list = await openList()
  list.selectTab(1)
  list.searchFor('王')
  list.newItemPage(list.listNavigator)
  const form = openFrom(list)
  expect([form.isNew, form.removes().disabled]).toEqual([true, true])
  await form.saves().run()
  expect([said(), server.sentTo('save')]).toEqual([['请输入姓名!'], []])
  form.record.name = '赵雷'
  await form.saves().run()
  server.answers.save = ok()
  await form.saves().run()
  const [lost, saved] = server.sentTo('save')
  expect(lost!.id).toBeTruthy()
  expect(saved).toEqual(lost)
  expect(server.sentTo('list').map(({ status, searchText }) => [status, searchText])).toEqual([['全部', ''], ['有效', ''], ['有效', '王'], ['全部', '']])
  expect(list.listTab).toBe(0)
})

test('a deleted record leaves its list', async () => {
  const list = await openList()
  list.gotoItemPage(list.listNavigator, list.records.list[0]!)
  server.answers.remove = ok()
  await openFrom(list).removes().run()
  expect([server.sentTo('remove'), list.records.list.map(({ id }) => id), list.listNavigator.pages]).toEqual([[{ id: 'P1' }], ['P2'], []])
})

test('without a list below it the form begins anew, takes the record of its event, and ends at its menu item', async () => {
  root.WORKSPACE_MENU_ITEMS = [{ code: 'contact', name: '联系人', path: 'html/contact/contactList' }] as never
  Object.assign(root, { contactItem: { id: 'OLD' } })
  const form = openForm()
  expect(form.record.id).toBeUndefined()
  emit('rightplusmenuNewContact', { id: 'P9', name: '陈杰' })
  expect([form.record.name, form.isNew]).toEqual(['陈杰', false])
  server.answers.save = ok()
  await form.saves().run()
  expect([menu.path, said()]).toEqual(['html/contact/contactList', ['保存成功!']])
})

test('the screen that asked for a record hears of it once, and no list further down does', async () => {
  const list = await openList()
  const stack = createStack()
  const told: unknown[] = []
  Object.assign(root, { contactItem: { name: '吴会计' }, initContactCallback: () => told.push((root.contactItem as Person).id) })
  stack.pushPage('html/contact/contact.item')
  const form = openForm(stack.pages.at(-1), list)
  server.answers.save = ok({ id: 'P7' })
  await form.saves().run()
  expect([told, stack.pages, said(), root.initContactCallback]).toEqual([['P7'], [], [], undefined])
  expect(server.sentTo('list')).toHaveLength(1)
})

test('an answer that comes after the form is gone closes no other page', async () => {
  const list = await openList()
  list.gotoItemPage(list.listNavigator, list.records.list[0]!)
  const form = openFrom(list)
  let answer = (_: ReturnType<typeof ok>) => {}
  server.answers.save = () => new Promise((resolve) => (answer = resolve))
  const saving = form.saves().run()
  await settled()
  form.close()
  list.listNavigator.popPage()
  list.gotoItemPage(list.listNavigator, list.records.list[1]!)
  answer(ok())
  await saving
  expect(list.listNavigator.pages).toHaveLength(1)
})
