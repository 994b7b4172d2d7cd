import { beforeEach, expect, test } from 'vitest'
import { root } from '@/app/state'
import type { Row } from '@/forms/row'
import { menu } from '@/navigation/container'
import { moduleFormController, moduleListController, type ModuleForm, type ModuleList } from '@/records/module'
import { takeLaunch } from '@/pickers/protocol'
import type { MenuItem } from '@/services/auth'
import { ok, open, refused, said, server, settled } from '@/test.kit'
import type { Notice, NoticeLine } from './notice'
import { notices } from './notices'
import { description, removeProduct } from './products'

const PHONE = '13851400105'
const MILK = { id: 'L1', prodId: 'P1', prodName: '牛奶' }
const DOMESTIC: Notice = { orderNoticeType: 'Domestic Order', contractCode: 'GN1', sceneChareName: '周', sceneChareTel: PHONE, saleMenName: '赵', saleMenTel: PHONE }

beforeEach(() => {
  root.WORKSPACE_MENU_ITEMS = [{ code: 'orderNotice', path: 'html/orderNotice/orderNotice' } as MenuItem]
  server.answers.queryByExamplePage = ok([])
  server.answers.upsert = (sent) => ok(sent)
})

/** The list, and over it the form: of a row, or of a new notice on the tab. */
function openForm(row?: Notice, tab = 0) {
  const list = open<ModuleList<Notice>>((screen) => moduleListController(screen, notices))
  list.selectTab(tab)
  if (row) list.gotoItemPage(list.listNavigator, row)
  else list.newItemPage(list.listNavigator)
  const form = open<ModuleForm<Notice>>((screen) => moduleFormController(screen, notices, list.listNavigator.pages.at(-1)), {}, list)
  const action = (text: string) => form.actions().find((one) => one.text === text)!
  return { list, form, action }
}

const describe = (notice: Notice, line: NoticeLine, isStored: boolean) => {
  const module = description(notice, isStored)
  return open<ModuleForm<NoticeLine>>((screen) => moduleFormController(screen, { ...module, waiting: () => line }, {}))
}

test('a new notice says one by one what it lacks, is stored once, and its module begins anew', async () => {
  const { form, action } = openForm()
  expect([action('删除').disabled, action('提交').disabled, form.record]).toEqual([true, true, { orderNoticeType: 'Domestic Order' }])
  const steps: Notice[] = [
    { contractCode: 'GN1' }, { sceneChareName: '周' }, { sceneChareTel: `0${PHONE}` }, { saleMenName: '赵' }, { saleMenTel: PHONE }, { prodList: [MILK] },
  ]
  for (const next of steps) {
    await action('保存').run()
    Object.assign(form.record, next)
  }
  server.answers.upsert = undefined
  await action('保存').run()
  server.answers.upsert = refused('合同无效')
  await action('保存').run()
  const shown = menu.shown
  server.answers.upsert = (sent) => ok(sent)
  await action('保存').run()
  expect(said()).toEqual([
    '请填写合同编号!', '请输入现场负责人姓名!', '现场负责人电话号码格式错误，请输入正确的11位手机号码!', '请选择业务员姓名!',
    '业务员电话号码格式错误，请输入正确的11位手机号码!', '请添加产品!', '系统错误！', '保存失败:合同无效', '保存成功!',
  ])
  expect(new Set(server.sentTo('upsert').map(({ id }) => id)).size).toBe(1)
  expect(menu.shown).toBe(shown + 1)
})

test('a notice abroad needs its customer and nobody on site', async () => {
  const { form, action } = openForm(undefined, 1)
  for (const next of [{ contractCode: 'GJ1' }, { acctName: '甲' }, {}]) {
    await action('保存').run()
    Object.assign(form.record, next)
  }
  expect([form.record.orderNoticeType, said()]).toEqual(['International Order', ['请填写合同编号!', '请选择客户!', '请选择业务员姓名!']])
})

test('an opened notice keeps its status, and once saved its list shows it without asking again', async () => {
  const row = { ...DOMESTIC, id: 'N1', orderNoticeType: '国内下单通知书', orderStatus: 'Committed', prodList: [MILK] }
  const { list, form, action } = openForm(row)
  expect(form.record).toMatchObject({ orderNoticeType: 'Domestic Order', orderStatus: 'Committed' })
  const asked = server.sentTo('queryByExamplePage').length
  await action('保存').run()
  expect([list.listNavigator.pages.length, server.sentTo('queryByExamplePage').length]).toEqual([0, asked])
  expect(openForm({ id: 'N2', orderNoticeType: '国际下单通知书' }).form.record).toEqual({ id: 'N2', orderNoticeType: 'International Order', orderStatus: 'New' })
})

test('the contract is asked for its products only when its number has changed', async () => {
  const leave = async ({ form }: ReturnType<typeof openForm>) => {
    const row = (form.rows() as Row<Notice>[]).find(({ name }) => name === 'contractCode')!
    await row.blur!(form.record)
  }
  const asked = () => server.sentTo('contractCodeQueryProd')
  server.answers.contractCodeQueryProd = ok([MILK])
  await leave(openForm({ ...DOMESTIC, id: 'N1' }))
  const fresh = openForm()
  await leave(fresh)
  expect(asked()).toEqual([])
  fresh.form.record.contractCode = 'GN1'
  await leave(fresh)
  await leave(fresh)
  expect([asked(), fresh.form.record.prodList]).toEqual([[{ contractCode: 'GN1', agrCategoy: 'DomesticAgr' }], [MILK]])

  fresh.form.record.contractCode = 'GN2'
  server.answers.contractCodeQueryProd = undefined
  await leave(fresh)
  expect(fresh.form.record.prodList).toEqual([MILK])
  server.answers.contractCodeQueryProd = ok([])
  await leave(fresh)
  expect(fresh.form.record.prodList).toEqual([])
  expect(said()).toEqual(['查询出合同编号所关联的产品信息', '系统错误!', '未查询到相关连得产品信息！'])
})

test('a save right after the number was corrected has the goods of the new contract, or does not go out', async () => {
  const { form, action } = openForm()
  const correct = (contractCode: string) => {
    form.record.contractCode = contractCode
    return (form.rows() as Row<Notice>[]).find(({ name }) => name === 'contractCode')!.blur!(form.record)
  }
  Object.assign(form.record, DOMESTIC, { prodList: [MILK] })
  void correct('GN2')
  await action('保存').run()
  expect([said(), server.sentTo('upsert')]).toEqual([['系统错误!'], []])
  server.answers.contractCodeQueryProd = ok([{ id: 'L2', prodName: '酸奶' }])
  await action('保存').run()
  expect(server.sentTo('upsert')).toMatchObject([{ contractCode: 'GN2', prodList: [{ id: 'L2' }] }])
})

test('another customer takes his contract and its goods along', async () => {
  const { form } = openForm({ orderNoticeType: 'International Order', contractCode: 'GJ1', acctId: 'A1', optyName: '早餐奶', prodList: [MILK] })
  const row = (form.rows() as Row<Notice>[]).find(({ name }) => name === 'acctName') as Extract<Row<Notice>, { kind: 'pick' }>
  for (const id of ['A1', 'A2']) {
    const chosen = row.pick(form.record)
    takeLaunch().answer({ id, acctName: id })
    await chosen
    expect(form.record).toMatchObject(id === 'A1' ? { contractCode: 'GJ1', prodList: [MILK] } : { acctId: 'A2', contractCode: '', optyName: '', prodList: [] })
  }
})

test('every added product has to be described, also before the notice is stored', async () => {
  const { form, action } = openForm()
  Object.assign(form.record, DOMESTIC, { prodList: [MILK, { prodName: '酸奶' }, { prodName: '奶酪' }] })
  const [, yoghurt, cheese] = form.record.prodList!
  const filled = { specs: '大', ridgepoleNum: '2', area: '10.5', prodComments: '冷藏' }
  const page = describe(form.record, yoghurt!, false)
  Object.assign(page.record, filled, { ridgepoleNum: '0' })
  await page.actions()[0]!.run()
  page.record.ridgepoleNum = '2'
  await page.actions()[0]!.run()
  await action('保存').run()
  Object.assign(cheese!, filled)
  await action('保存').run()
  expect(said()).toEqual(['请填写栋数!', '请填写新增产品描述信息-规格!', '保存成功!'])
  expect(server.sentTo('update')).toEqual([])
})

test('the description of a stored notice goes to the server', async () => {
  server.answers.update = (sent) => ok(sent)
  const page = describe({ id: 'N1', orderNoticeType: 'International Order' }, { orderId: 'N1', prodName: '牛奶' }, true)
  await page.actions()[0]!.run()
  page.record.prodOrderNo = 'SC1'
  await page.actions()[0]!.run()
  expect([said(), server.sentTo('update')]).toMatchObject([['请填写生产令号!', '保存成功!'], [{ orderId: 'N1', prodOrderNo: 'SC1' }]])
})

test('a product added to a stored notice is described once the server has taken the description', async () => {
  const filled = { specs: '大', ridgepoleNum: '2', area: '10.5', prodComments: '冷藏' }
  const { form, action } = openForm({ ...DOMESTIC, id: 'N1', orderNoticeId: 'XD1', prodList: [MILK, { orderId: 'N1', prodName: '酸奶', dataOperationType: 'new' }] })
  const page = describe(form.record, form.record.prodList![1]!, true)
  Object.assign(page.record, filled)
  for (const answer of [refused('忙'), ok()]) {
    server.answers.update = answer
    await page.actions()[0]!.run()
    await action('保存').run()
  }
  expect(said()).toEqual(['保存失败:忙', '请填写新增产品描述信息-规格!', '保存成功!', '保存成功!'])
})

test('removing takes one product away, and a stored one only when the server agrees', async () => {
  const { form } = openForm({ ...DOMESTIC, id: 'N1', prodList: [MILK, { prodName: '酸奶' }, { prodName: '奶酪' }] })
  const left = () => form.record.prodList!.map(({ prodName }) => prodName)
  await removeProduct(form.record, form.record.prodList![1]!)
  expect([left(), server.sentTo('deleteById')]).toEqual([['牛奶', '奶酪'], []])
  server.answers.deleteById = refused('已提交')
  await removeProduct(form.record, form.record.prodList![0]!)
  expect(left()).toEqual(['牛奶', '奶酪'])
  server.answers.deleteById = ok()
  await removeProduct(form.record, form.record.prodList![0]!)
  await settled()
  expect([left(), said()]).toEqual([['奶酪'], ['删除失败：已提交', '已删除']])
})
