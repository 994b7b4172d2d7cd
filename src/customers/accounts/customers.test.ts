import { expect, test } from 'vitest'
import { emit } from '@/app/events'
import { createStack } from '@/app/stack'
import { root } from '@/app/state'
import { menu } from '@/navigation/container'
import { moduleFormController } from '@/records/module'
import { ok, open, refused, said, server, settled } from '@/test.kit'
import { exchangeProvince } from './company'
import type { Customer, CustomerForm } from './customer'
import { customers } from './customers'
import { lookupController, type Lookup } from './lookup.controller'

function edit(record?: Customer) {
  const stack = createStack()
  stack.pushPage(customers.page)
  return open<CustomerForm>((form) => moduleFormController(form, customers, stack.pages.at(-1)), { accntItem: record } as Partial<CustomerForm>)
}
const save = (form: CustomerForm) => form.actions().at(-1)!.run()
const place = { province: '江苏省', city: '南京市', district: '鼓楼区', address: '中山路1号' }

test('a new customer brings two addresses, each once however often the save is tried', async () => {
  root.WORKSPACE_MENU_ITEMS = [{ code: 'vrl-account', name: '客户', path: 'html/vrl-account/accnt' }] as never
  const form = edit()
  Object.assign(form.record, { acctName: '茶社', ...place })
  server.answers.upsert = (sent) => ('addrType' in sent ? ok(sent) : refused('忙'))
  await save(form)
  await settled()
  expect(server.sentTo('upsert').map(({ addrType }) => addrType)).toEqual(['注册地址', '收货地址', undefined])
  server.answers.upsert = (sent) => ok(sent)
  await save(form)
  expect(server.sentTo('upsert')).toHaveLength(4)
  expect([said(), menu.path]).toEqual([['保存失败:忙', '保存成功!'], 'html/vrl-account/accnt'])
})

test.each([['', 1], [undefined, 3]])('a city that is %j means %d requests', async (city, count) => {
  const form = edit()
  Object.assign(form.record, { acctName: '茶社', ...place, city })
  server.answers.upsert = (sent) => ok(sent)
  await save(form)
  expect(server.sentTo('upsert')).toHaveLength(count)
})

const answer = (data: object, status: unknown = '200') => ok(JSON.stringify({ status, message: '额度不足', data }))

async function search(from: 'item' | 'list', accntItem?: Customer) {
  const stack = createStack()
  stack.pushPage('html/accnt/qixinbao/qixinbao')
  Object.assign(root, { qixinbaoFrom: from, qixinbaosearchText: '茶', qixinbaoNavigator: stack })
  const screen = open<Lookup & { accntItem?: Customer }>(lookupController, accntItem && { accntItem })
  await settled()
  return { screen, stack }
}

test('the registry is asked on from what it has told, and its refusals leave the rows', async () => {
  server.answers.getQxbAccntListPaging = answer({ items: [{ id: 'Q1', name: '甲' }], num: 10, total: 12 }, 200)
  const { screen } = await search('item')
  expect(screen.qixinbaoAccnt.message).toBe('10 of 12,点击加载更多')
  for (const reply of [answer({}, '500'), ok('<html>'), refused('忙')]) {
    server.answers.getQxbAccntListPaging = reply
    await screen.searchQiXinBao()
  }
  expect([screen.qixinbaoAccnt.items.length, said()]).toEqual([1, ['查询失败：额度不足', '查询失败：返回的数据无法识别', '查询失败：忙']])
  expect(server.sentTo('getQxbAccntListPaging').map(({ skip }) => skip)).toEqual([0, 10, 10, 10])
  server.answers.getQxbAccntListPaging = answer({ items: [], num: 0, total: 0 })
  emit('runsearch', { model: 'qixinbao', searchText: '' })
  emit('runsearch', { model: 'qixinbao', searchText: '乙' })
  await settled()
  expect([screen.qixinbaoAccnt.message, server.sentTo('getQxbAccntListPaging').at(-1)]).toEqual(['0 of 0,已加载完毕', { accntName: '乙', skip: 0 }])
})

test('a company fills the customer that is open, or becomes a new one whatever row was open before', async () => {
  Object.assign(server.answers, {
    getQxbAccntListPaging: answer({ items: [], num: 0, total: 0 }),
    getQxbAccntItemById: answer({ name: '甲公司', province: 'SHANXI', status: '存续' }),
  })
  const customer: Customer = { id: 'A1', acctName: '甲', city: '西安市' }
  const filling = await search('item', customer)
  await filling.screen.newAccountFromQiXinBao({ id: 'Q1', name: '' })
  expect(customer).toMatchObject({ id: 'A1', acctName: '甲公司', province: '陕西', city: '西安市', manage_status: '存续' })
  expect(filling.stack.pages).toEqual([])

  const beginning = await search('list')
  await beginning.screen.newAccountFromQiXinBao({ id: 'Q1', name: '' })
  expect(beginning.stack.pages).toHaveLength(2)
  const { record, isNew } = edit({ id: 'A1', acctName: '旧客户' })
  expect([record.acctName, record.acctType, isNew]).toEqual(['甲公司', '普通客户', true])
  expect(edit({ id: 'A1', acctName: '旧客户' }).record.acctName).toBe('旧客户')
})

test('provinces go by their codes alone', () => {
  expect(['SX', 'CN', 'js', 'constructor', undefined].map(exchangeProvince)).toEqual(['山西', '国家工商总局', '', '', ''])
})
