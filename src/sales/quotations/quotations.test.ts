import { expect, test } from 'vitest'
import { emit, on } from '@/app/events'
import { getNowDateShort, getNowDateShortn } from '@/app/helpers'
import { createStack } from '@/app/stack'
import { root } from '@/app/state'
import type { Row } from '@/forms/row'
import { contentReady, menu } from '@/navigation/container'
import { takeLaunch } from '@/pickers/protocol'
import { moduleFormController, moduleListController, type ModuleList } from '@/records/module'
import { ok, open, refused, said, server, settled } from '@/test.kit'
import { quotations, type Quotation, type QuotationForm } from './quotations'

const LINE = { quoteId: 'Q', prodId: 'A', prodName: '牛奶', prodCode: '1', price: 12.5, promoPrice: 11.25, qty: 3, amount: '', comments: '' }
const STORED: Quotation = {
  id: 'Q', quoteName: '早餐奶', acctId: 'C', acctName: '中学', contact: '王总', contactTel: '1', quoteStatus: '新建', quoteVers: '3',
  prodList: [LINE],
}

function openForm(record?: Quotation) {
  const stack = createStack()
  stack.pushPage('html/quote/quoteItem')
  const told: string[] = []
  const opener = { stack, reload: () => told.push('reload'), removed: () => told.push('removed') }
  const form = open<QuotationForm>((screen) => moduleFormController(screen, quotations, stack.pages.at(-1)), {}, open(() => {}, { opener, quoteItem: record } as object))
  const texts = () => form.actions().map(({ text }) => text)
  return { form, stack, told, texts, tap: (text: string) => form.actions().find((action) => action.text === text)!.run() }
}

const EDITING = ['添加产品', '提交', '取消报价', '修订', '保存']
test.each([
  [['新建', 'New', '进行中', 'Underway', '已拒绝', 'Rejected'], EDITING, false],
  [['已提交', 'Submitted'], ['拒绝', '批准'], true],
  [['已批准', 'Approved'], ['生成订单'], true],
  [['已取消', ''], [], true],
])('in status %s a quotation offers %s', (statuses, offers, isReadOnly) => {
  for (const quoteStatus of statuses) {
    const { form, texts } = openForm({ ...STORED, quoteStatus })
    expect([texts(), form.ItemPageIsReadOnly]).toEqual([offers, isReadOnly])
  }
})

test('a new quotation says what it lacks, one thing after the other, and can be revised only once it is stored', async () => {
  const { form, stack, told, texts, tap } = openForm()
  expect(form.record).toEqual({
    newQuoteDate: getNowDateShort(), validDate: getNowDateShortn(7), isEffective: 'Y', quoteStatus: '新建', quoteVers: '1', orgId: 'O1', postnId: root.user.postn_id,
  })
  const lines = (line: object) => ({ prodList: [{ ...LINE, ...line }] })
  for (
    const next of [{ quoteName: '早餐奶' }, { acctId: 'C' }, { contact: '王总' }, { contactTel: '1' }, lines({ qty: 0 }), lines({ promoPrice: '' }), lines({ qty: 2.5 })]
  ) {
    await tap('保存')
    Object.assign(form.record, next)
  }
  expect(said()).toEqual([
    '请先填写报价单主题!', '请先选择客户!', '请先填写法人联系人名称!', '请先填写法人联系人电话!', '请添加产品行!', '请添加产品行!', '产品价格无效!',
  ])
  expect(texts()).not.toContain('修订')
  server.answers.upsert = ok({ id: 'Q' })
  await tap('保存')
  expect([server.sentTo('upsert'), told, stack.pages]).toMatchObject([[{ quoteTotalAmount: 22.5 }], ['reload'], []])
})

test('another customer takes his address and contact along', async () => {
  const { form } = openForm({ ...STORED, addressId: 'X', addr: '中学食堂' })
  const row = (form.rows() as Row<Quotation>[]).find(({ name }) => name === 'acctName') as Extract<Row<Quotation>, { kind: 'pick' }>
  const chosen = row.pick(form.record)
  takeLaunch().answer({ id: 'D', acctName: '小学' })
  await chosen
  expect(form.record).toMatchObject({ acctId: 'D', acctName: '小学', addressId: '', addr: '', contact: '', contactTel: '', prodList: [LINE] })
})

test('a submission without an answer can be sent again as the same one', async () => {
  const { form, stack, told, tap } = openForm({ ...STORED, id: undefined } as never)
  server.answers.quoteCommitUpdate = refused('已停用')
  await tap('提交')
  expect([said(), stack.pages.length, form.record.quoteStatus]).toEqual([['提交失败:已停用'], 1, '新建'])
  server.answers.quoteCommitUpdate = ok()
  await tap('提交')
  const [first, second] = server.sentTo('quoteCommitUpdate') as Quotation[]
  expect([Boolean(first!.id), second!.id, told, stack.pages]).toEqual([true, first!.id, ['reload'], []])
})

test('a revision is sent with the next version, and the form keeps its own', async () => {
  const { form, tap } = openForm({ ...STORED, contact: '' })
  server.answers.quoteRevice = refused('已停用')
  await tap('修订')
  expect([server.sentTo('quoteRevice'), form.record.quoteVers]).toMatchObject([[{ quoteVers: 4 }], '3'])
})

test('the price sheet changes and removes lines, and the total follows', () => {
  const { form } = openForm({ ...STORED, prodList: [{ ...LINE }] })
  const answer = (newprice: string, qty: number) => {
    emit('QuoteChangePriceQty', { prodId: 'A', newprice, qty } as never)
    return form.record.quoteTotalAmount
  }
  expect([answer('10.55', 2), answer('10.55', 0), form.record.prodList]).toEqual([21.1, 0, []])
})

test('an approved quotation opens the order that was made of it', async () => {
  const heard: unknown[] = []
  open(() => on('optyGenerateOrderSuccess', (order) => heard.push(order.id)))
  server.answers.quoteGenerateOrder = ok({ id: 'XS1' })
  await openForm({ ...STORED, quoteStatus: '已批准' }).tap('生成订单')
  contentReady()
  await expect.poll(() => heard).toEqual(['XS1'])
  expect([menu.path, said()]).toEqual(['html/order/order.new', ['订单生成成功!']])
})

test('a search keeps the tab, and a tab ends the search', async () => {
  server.answers.queryByExamplePage = ok([])
  const list = open<ModuleList<Quotation>>((screen) => moduleListController(screen, quotations))
  emit('runsearch', { model: 'quoteList', searchText: '奶' })
  for (const tab of [3, 5]) list.selectTab(tab)
  await settled()
  expect(server.sentTo('queryByExamplePage')).toMatchObject([
    { quoteStatus: '新建', searchText: '' }, { quoteStatus: '新建', searchText: '奶' }, { quoteStatus: '', searchText: '' }, { quoteStatus: '已批准', searchText: '' },
  ])
})
