/*
 * Drives the contact list, the contact form and the call action through the test kit and judges
 * them by their state, the requests sent or the messages shown. Server answers are set for each
 * test under the last part of the request path, before the screen that needs them is used. Work
 * that waits for an answer is let finish with settled before the outcome is read.
 */
import { expect, test } from 'vitest'
import { emit } from '@/app/events'
import { root } from '@/app/state'
import { sections, type Row } from '@/forms/row'
import { takeLaunch } from '@/pickers/protocol'
import { moduleFormController, type FormKind, type ModuleForm } from '@/records/module'
import { dialogs } from '@/platform/dialogs'
import { ok, open, reply, said, server, settled } from '@/test.kit'
import { call, type Contact } from './contact'
import { contacts } from './contacts'
import { contactListController, type ContactList } from './list.controller'
import { partnerContacts, type PartnerContact } from './partner'

const openList = () => open<ContactList>((screen) => contactListController(screen, contacts))

test('a search shows the contacts again, and every page of cards can be read', async () => {
  const card = (id: string) => ({ id, cardInfo: JSON.stringify({ lastName: id }), pageSize: 1 })
  server.answers.queryByExamplePage = ok([])
  // The card is named after the currentCount it was asked with, so C0 followed by C1 shows that
  // the second page was requested behind one card and added to the first.
  server.answers.queryContactCard = ({ currentCount }) => ok([card(`C${String(currentCount)}`)])
  const screen = openList()
  screen.initBusinessCard()
  await settled()
  screen.searchMore()
  await settled()
  expect([screen.isContact, screen.cards.list.map(({ list }) => list.lastName)]).toEqual([false, ['C0', 'C1']])
  // No method of the screen is called here: the event by itself must bring the contacts back and
  // send the text as a query.
  emit('runsearch', { model: 'contactList', searchText: '王' })
  expect([screen.isContact, server.sentTo('queryByExamplePage').at(-1)!.searchText]).toEqual([true, '王'])
})

test('a card that cannot be read stands among the others', async () => {
  server.answers.queryByExamplePage = ok([])
  // C1 breaks off inside its JSON and C2 has no text at all, so both become the empty card. C3
  // names only lastName and gets its empty companys from the defaults.
  server.answers.queryContactCard = ok([{ id: 'C1', cardInfo: '{"lastName":' }, { id: 'C2' }, { id: 'C3', cardInfo: '{"lastName":"王芳"}' }])
  const screen = openList()
  screen.initBusinessCard()
  await settled()
  expect(screen.cards.list.map(({ list }) => [list.lastName, list.companys])).toEqual([['', []], ['', []], ['王芳', []]])
})

test('the customer is asked for once the user has made a contact on the list', async () => {
  server.answers.queryByExamplePage = ok([{ id: 'C1', contactsName: '王芳' }])
  const screen = openList()
  await settled()
  const asks = () => {
    const form = open<ModuleForm<Contact>>((form) => moduleFormController(form, contacts, screen.listNavigator.pages.at(-1)), {}, screen)
    return sections(form.rows(), form.record)[0]!.rows[0]!.label === '客户'
  }
  screen.gotoItemPage(screen.listNavigator, screen.records.list[0]!)
  expect(asks()).toBe(false)
  screen.listNavigator.popPage()
  // The opened contact has to be popped first, so that the page on top is the new one when asks
  // reads it.
  screen.newItemPage(screen.listNavigator)
  reply('直接创建')
  await settled()
  expect(asks()).toBe(true)
})

test('a superior stays behind with his customer', async () => {
  const form = open<ModuleForm<PartnerContact>>((screen) => moduleFormController(screen, partnerContacts))
  Object.assign(form.record, { acctId: 'A1', parContactId: 'C1', parContactName: '王芳' })
  const customer = (form.rows() as Row<PartnerContact>[]).find(({ name }) => name === 'acctName') as Extract<Row<PartnerContact>, { kind: 'pick' }>
  // Both rounds work on the same record, so the order counts: A1 is the customer he already has
  // and keeps C1, then A2 empties the superior.
  for (const [id, superior] of [['A1', 'C1'], ['A2', '']]) {
    // The pick stays pending until the launched picker is answered. Awaiting it in this line would
    // never end.
    const chosen = customer.pick(form.record)
    takeLaunch().answer({ id, acctName: id })
    await chosen
    expect([form.record.acctId, form.record.parContactId]).toEqual([id, superior])
  }
})

// Only the first failed check is reported, hence one text for each case. The partner module asks
// merely for some number: its '1' is stopped by the customer that is not chosen.
test.each([
  [contacts, {}, '请输入联系人名称!'],
  [contacts, { contactsName: '王芳' }, '电话号码格式错误，请输入正确的11位手机号码!'],
  [contacts, { contactsName: '王芳', mobilePhone: '013800138000' }, '保存成功!'],
  [partnerContacts, { contactsName: '王芳', mobilePhone: '1' }, '请选择所属客户!'],
  [partnerContacts, { acctId: 'A1', contactsName: '王芳', mobilePhone: '19900000000' }, '保存成功!'],
])('a save says what is missing', async (module, given, text) => {
  server.answers.contactsInsertOrUpdate = ok({})
  root.WORKSPACE_MENU_ITEMS = []
  const form = open<ModuleForm<Contact>>((form) => moduleFormController(form, module as FormKind<Contact>))
  Object.assign(form.record, given)
  await form.saves().run()
  expect(said()).toEqual([text])
})

test('who has two numbers is asked for one, the mobile one first', () => {
  // An empty string and null both count as having no number.
  expect(call({ mobilePhone: '', fixedPhone: null as never }).disabled).toBe(true)
  call({ mobilePhone: '138', fixedPhone: '025' }).run()
  expect(dialogs.at(-1)!.buttons).toEqual(['138', '025', '取消'])
})
