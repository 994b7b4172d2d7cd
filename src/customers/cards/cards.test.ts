import { beforeEach, expect, test, vi } from 'vitest'
import { emit, on } from '@/app/events'
import { createStack } from '@/app/stack'
import { root } from '@/app/state'
import { menu, contentReady } from '@/navigation/container'
import type { Card, CardResult } from '@/photos/cardScan'
import type { PhoneContact } from '@/platform/contacts'
import type { Phone } from '@/platform/phone'
import { dialogs } from '@/platform/dialogs'
import { ok, open, refused, reply, said, server, settled } from '@/test.kit'
import { personOf } from './card'
import { cardController, type CardScreen } from './card.controller'

const CARD: Card = {
  image: 'data:image/jpeg;base64,AA==', lastName: '顾文斌', firstName: '',
  companys: [{ company: '金陵便利', jobtitle: '(null)' }, { company: '协会', jobtitle: '理事' }],
  phones: [
    { itemInfo: '13800000001', itemLabel: 'CELL' }, { itemInfo: '025-1', itemLabel: 'WORK' }, { itemInfo: '13800000002', itemLabel: 'CELL' },
    { itemInfo: '025-2', itemLabel: 'WORK' },
  ],
  emails: [{ itemInfo: 'a@b.cn' }, { itemInfo: 'c@d.cn' }], addresses: [{ street: '中山东路300号' }], url: [],
}

const entries: PhoneContact[] = []
beforeEach(() => {
  entries.length = 0
  vi.stubGlobal('phone', { saveContact: async (entry) => void entries.push(entry) } satisfies Partial<Phone>)
  Object.assign(server.answers, { upsert: ok(), contactsInsertOrUpdate: (sent: object) => ok(sent), cardScanNewAccount: ok({ id: 'A9' }), contactCardInsert: ok('BC1') })
})

function show(more: Partial<CardResult> = {}, from: 'home' | 'contact' = 'contact') {
  const stack = createStack()
  const told: string[] = []
  Object.assign(root, {
    cardScanBackResult: { list: structuredClone(CARD), ...more }, cardScanFrom: from, cardScanNavigator: stack,
    cardScanCallback: () => told.push('saved'), cardScanAccountId: 'A1', cardScanType: undefined,
  })
  stack.pushPage('html/common/card.result')
  return { stack, told, screen: open<CardScreen>(cardController) }
}

async function choose(screen: CardScreen, way: string) {
  screen.button()
  reply(way)
  await settled()
  await settled()
  await settled()
}

test('of several numbers and mails the last one counts, of several companies the first', () => {
  expect(personOf(CARD)).toMatchObject({ mobilePhone: '13800000002', fixedPhone: '025-2', email: 'c@d.cn', position: '' })
})

test('a card becomes a contact of the customer, and its opener hears of it', async () => {
  const { screen, stack, told } = show()
  server.answers.contactsInsertOrUpdate = refused('重复')
  await choose(screen, '保存为联系人')
  expect([stack.pages.length, told]).toEqual([1, []])
  server.answers.contactsInsertOrUpdate = ok({})
  await choose(screen, '保存为联系人')
  const [first, second] = server.sentTo('contactsInsertOrUpdate')
  expect(second).toEqual(first)
  expect(first).toMatchObject({ acctId: 'A1', contactsName: '顾文斌', contactSource: 'card' })
  // One picture for both attempts.
  expect(server.sentTo('upsert')).toEqual([{ module: 'contact', parentid: first!.id, url: CARD.image }])
  expect([stack.pages, told, said()]).toEqual([[], ['saved'], ['保存失败:重复', '保存成功!']])
})

test('a card is stored once, and each thing is made of it once', async () => {
  const { screen } = show()
  let answer = (_: ReturnType<typeof ok>) => {}
  server.answers.contactCardInsert = () => new Promise((resolve) => (answer = resolve))
  await choose(screen, '保存到通讯录')
  await choose(screen, '保存到通讯录')
  expect(entries).toMatchObject([{ name: '顾文斌', organization: { name: '金陵便利   协会   ', title: '理事   ' } }])
  answer(ok('BC1'))
  await settled()
  expect([entries.length, said()]).toEqual([1, ['保存成功', '您已经执行过该操作.']])
  server.answers.contactCardInsert = ok('BC1')
  await choose(screen, '保存为客户')
  await settled()
  expect(server.sentTo('contactCardInsert')).toEqual([{ cardInfo: JSON.stringify(CARD), isAddressBook: 'Y' }, { id: 'BC1', isAccount: 'Y' }])
})

test('a card that could not be stored tells all that was done with it the next time', async () => {
  const { screen } = show()
  server.answers.contactCardInsert = refused()
  await choose(screen, '保存到通讯录')
  await choose(screen, '保存为客户')
  expect(server.sentTo('contactCardInsert').at(-1)).toEqual({ cardInfo: JSON.stringify(CARD), isAddressBook: 'Y', isAccount: 'Y' })
})

test('a card without a company makes no customer, and leaves no picture', async () => {
  const { screen } = show({ list: { ...CARD, companys: [], addresses: [] } })
  await choose(screen, '保存为客户')
  expect([said(), server.sent]).toEqual([['请输入客户名称!'], []])
})

test('a stored card is not taken anew; another photo begins from the start', () => {
  const ways = ({ button }: CardScreen) => {
    button()
    return dialogs.at(-1)!.buttons
  }
  expect(ways(show({ id: 'BC1', isContact: 'Y' }).screen)).toEqual(['保存到通讯录', '保存为联系人', '保存为客户', '取消'])
  const { screen } = show()
  emit('cardResultReScan', { list: { ...CARD, lastName: '李明' } })
  expect([screen.fulldata.list.lastName, ways(screen)[3]]).toEqual(['李明', '重新拍摄'])
})

test('from the home screen the new contact is shown on its own page', async () => {
  const got: unknown[] = []
  const off = on('rightplusmenuNewContact', (record) => got.push(record))
  await choose(show({}, 'home').screen, '保存为联系人')
  contentReady()
  await vi.waitFor(() => expect(got).toMatchObject([{ contactsName: '顾文斌' }]))
  off()
  expect(menu.path).toBe('html/contact/contact.item.html')
})
