import { expect, test } from 'vitest'
import { createStack } from '@/app/stack'
import { root } from '@/app/state'
import { cny } from '@/filters'
import { sections } from '@/forms/row'
import { grouped, outsourced, total, type Contract } from '@/records/contract'
import { moduleFormController, moduleListController, type FormKind, type ModuleForm, type ModuleList } from '@/records/module'
import { ok, open, said, server, settled } from '@/test.kit'
import { contracts } from './contracts'
import { demands, products, type ContractPart } from './parts'

/**
 * Puts section titles and row labels into one list, so an expectation can name either. A section
 * without a title adds undefined.
 */
const labels = (record: Contract) => {
  const form = open<ModuleForm<Contract>>((screen) => moduleFormController(screen, contracts))
  return sections(form.rows(), record).flatMap(({ title, rows }) => [title?.title, ...rows.map(({ label }) => label)])
}

test.each([
  [{}, '', '￥0'],
  [{ base: '100.5', floor: '2', transAmount: '' }, '102.5', '￥102.50'],
  [{ base: 1000, other: '0.25', materialsAmount: '0.0004' }, '1,000.25', '￥1,000.25'],
])('amounts are added as numbers, without those that are missing', (contract, outside, all) => {
  expect([grouped(outsourced(contract as Contract)), cny(total(contract as Contract))]).toEqual([outside, all])
})

test('each category has its own rows, and lease dates only a domestic lease', () => {
  const domestic = labels({ agrCategory: 'DomesticAgr', busType: '租赁' })
  expect(domestic).toEqual(expect.arrayContaining(['租赁开始日期', '外包金额明细', '客户分级']))
  expect(domestic).not.toContain('合同摘要')
  expect(labels({ agrCategory: 'DomesticAgr', busType: '销售' })).not.toContain('租赁开始日期')
  // The business type is a lease here too, so it must be the category that keeps the lease dates
  // away.
  const abroad = labels({ agrCategory: 'InternationalAgr', busType: '租赁' })
  expect(abroad).toEqual(expect.arrayContaining(['合同摘要', '合同类型', '产品性质']))
  for (const label of ['租赁开始日期', '外包金额明细', '总金额合计', '客户分级']) expect(abroad).not.toContain(label)
})

test('a new contract is of the category on show, says what it lacks, and comes back in that list', async () => {
  root.WORKSPACE_MENU_ITEMS = []
  server.answers.queryByExamplePage = ok([])
  server.answers.upsert = (sent) => ok(sent)
  const list = open<ModuleList<Contract>>((screen) => moduleListController(screen, contracts))
  // Chosen before the new contract is opened, because the contract takes its category from the tab
  // on show.
  list.selectTab(1)
  list.newItemPage(list.listNavigator)
  const form = open<ModuleForm<Contract>>((screen) => moduleFormController(screen, contracts, list.listNavigator.pages.at(-1)), {}, list)
  // A contract that hasn't been saved can't be deleted.
  expect(form.actions()[0]).toMatchObject({ text: '删除', disabled: true })
  // Each round saves first and only then fills in what was missing, so three saves are refused,
  // each with the next message. The fourth, after the loop, goes through.
  for (const next of [{ agrNumber: 'GJ1' }, { accntId: 'A1' }, { postnId: 'P1' }]) {
    await form.saves().run()
    Object.assign(form.record, next)
  }
  await form.saves().run()
  await settled()
  expect(said()).toEqual(['请输入合同编号!', '请选择客户!', '请选择业务员!', '保存成功!'])
  // The lists asked for by tab carry the Chinese name of the category, the last one its code.
  expect(server.sentTo('queryByExamplePage').map(({ agrCategory }) => agrCategory)).toEqual(['国内合同', '国际合同', 'InternationalAgr'])
  // The refused saves never reached the server, and the successful one closed the page.
  expect([server.sentTo('upsert').length, list.listNavigator.pages.length]).toEqual([1, 0])
})

test.each([
  [products, { paymentType: '' }, '请选择产品名称!'],
  [demands, {}, '保存成功!'],
])('a product needs its name, a demand nothing', async (kind, given, text) => {
  server.answers.upsert = (sent) => ok(sent)
  // Both kinds are made for a given contract, whose id must turn up as agrId in the new part.
  const module = kind({ id: 'C1', agrCategory: 'DomesticAgr' }, 'my') as FormKind<ContractPart>
  const stack = createStack()
  // The form is opened on a page of the stack, so one is pushed by hand.
  stack.pushPage(module.page)
  const form = open<ModuleForm<ContractPart>>((screen) => moduleFormController(screen, module, stack.pages[0]))
  Object.assign(form.record, given)
  await form.saves().run()
  expect([said(), form.record.agrId]).toEqual([[text], 'C1'])
})

test('the amount of a product needs all three numbers', () => {
  const { list } = products({ id: 'C1' }, 'my')
  const amount = (row: ContractPart) => list.lines(row)[1]
  expect(amount({ buildNum: '2', area: '10', price: '1.5' })).toMatchObject({ text: '￥30.00' })
  // An empty area makes the amount invalid instead of ￥0, whereas 2 × 10 × 1.5 gives ￥30.00.
  expect(amount({ buildNum: '2', area: '', price: '1.5' })).toMatchObject({ text: '无效的金额' })
})
