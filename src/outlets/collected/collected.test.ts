/*
 * Checks the forms and lists for records collected at an outlet, such as competing goods, shelf
 * shares, pavings and devices. A kind and a place select an editor, recordController runs it on a
 * screen, and its actions validate the record, send it and report back to the page that opened it.
 * openForm bundles these steps for most tests. The last tests start from a list instead and follow
 * what it loads again after a save or a search.
 */
import { expect, test } from 'vitest'
import { emit } from '@/app/events'
import { createStack } from '@/app/stack'
import { root } from '@/app/state'
import type { Product } from '@/goods/products'
import { recordController, type Opened, type RecordScreen } from '@/records/editor'
import { recordListController, type RecordList } from '@/records/list'
import type { AtAccount } from '@/records/collecting'
import { ok, open, refused, said, server, settled } from '@/test.kit'
import type { CollectInfo, Place } from './info'
import { kinds, type KindName } from './kinds'

const accntItem = { acctId: 'A1', acctName: '福满便利店', acctParentId: 'D1', acctParentName: '金穗' }
/**
 * Collects the kinds that forms report through addBack, so its length tells whether a form has
 * gone back after saving. It is shared by the tests, which is why openForm empties it first.
 */
const saved: string[] = []
const back = () => ({ security: 'my', currentItemNavigator: createStack(), addBack: (kind: string) => void saved.push(kind) })

type Form = RecordScreen<CollectInfo> & Opened<CollectInfo>

/**
 * With a record the kind's edit form is opened, without one its add form. What is in given is
 * spread last and so overrides the scope and the page data set here.
 */
function openForm(name: KindName, place: Place, record?: Partial<CollectInfo>, given: Partial<Form> = {}) {
  saved.length = 0
  const pageData = { accntItem, ...(record && { record: record as CollectInfo }) }
  const editor = kinds[name][record ? 'edit' : 'add'](place)
  const form = open<Form>((screen) => recordController(screen, editor), { ...back(), pageData, ...given } as Partial<Form>)
  // Looks the action up at each tap and throws if it is not offered. The rows are also computed
  // anew on each call, so they follow changes to the record.
  return { form, tap: (text: string) => form.actions.find((action) => action.text === text)!.run(), shown: () => editor.rows(form) }
}

test('a new product of another maker starts with its own facts, and loses them as a promotion', () => {
  const { record } = openForm('competing', 'visit').form
  record.brand = '云岭'
  record.series = '酸奶'
  // The category fills in the figures at once; nothing has to be awaited before the record can be
  // compared.
  record.category = 'NEW'
  expect(record).toMatchObject({ sizes: '1.00', totalSize: '1.00', percent: '100%' })
  Object.assign(record, { sequences: '早餐奶', remark: '新', totalSize: '3.00' })
  // 1.00 of 3.00 gives 33.33%, worked out again as soon as the total changes.
  expect(record.percent).toBe('33.33%')
  record.category = 'SALES'
  // Switching to a promotion clears the figures, the name and the remark, but not the series,
  // which belongs to the brand.
  expect(record).toMatchObject({ sizes: '', totalSize: '', percent: '', sequences: '', remark: '', series: '酸奶' })
  // Setting the brand to what it already was must not count as a change; only another brand
  // empties the series.
  record.brand = '云岭'
  expect(record.series).toBe('酸奶')
  record.brand = '晨曦'
  expect(record.series).toBe('')
})

/**
 * These facts are complete enough that a row below can spoil one of them. The order of the keys
 * matters: brand and category come before series and sequences, which a change of theirs can
 * empty.
 */
const competing = { brand: '云岭', category: 'NEW', series: '酸奶', sequences: '早餐奶' }
const share = { category: '酸奶', series: '杯装' }
const product = { prodCode: '1001', prodName: '纯牛奶', counts: '2', length: '3', sizes: '0.50', pliesNum: '1', smallUnitName: 'Box' }

// Each row is stopped by one message, whose wording depends on place and on whether the record is
// new. Sizes are compared as numbers: as text, 20.00 would sort before 5.00 and pass. A decimal
// point needs digits on both sides, so 5. and .5 are refused. Where length and counts are both
// missing, the length is reported first.
test.each<[KindName, Place, 'new' | 'old', Partial<CollectInfo>, string]>([
  ['competing', 'visit', 'new', { series: '酸奶' }, '请选择竞品品牌!'],
  ['competing', 'visit', 'new', { brand: '云岭' }, '请选择竞品类型!'],
  ['competing', 'visit', 'new', { ...competing, series: '' }, '请选择竞品系列!'],
  ['competing', 'visit', 'new', { ...competing, sequences: ' ' }, '请输入新品名称!'],
  ['competing', 'visit', 'new', { ...competing, sizes: '20.00', totalSize: '5.00' }, '长度面积不能大于总长度总面积!'],
  ['competing', 'visit', 'new', { ...competing, category: 'SALES' }, '请输入促销形式!'],
  ['competing', 'visit', 'old', { ...competing, sizes: '2', totalSize: '1' }, '长度/总面不能大于总长度/总面积'],
  ['competing', 'outlet', 'old', { ...competing, sizes: '2', totalSize: '1' }, '长度/面积不能大于总长度/总面积'],
  ['shelfShare', 'visit', 'new', { ...share, series: '' }, '请选择产品系列!'],
  ['shelfShare', 'visit', 'new', { ...share, pitchNum: '13', totalPitchNum: '12' }, 'Corvel节数不能大于总节数'],
  ['shelfShare', 'visit', 'old', { pitchNum: '10', totalPitchNum: '9' }, 'Corvel节数不能大于Corvel总节数'],
  ['shelfShare', 'kaStore', 'old', { sizes: '1.50', totalSize: '1.00' }, '长度/面积不能大于总长度/总面积'],
  ['paving', 'visit', 'new', {}, '请添加产品'],
  ['paving', 'visit', 'old', { ...product, length: '', counts: '' }, '长度输入错误'],
  ['paving', 'kaStore', 'old', { ...product, counts: '' }, '数量输入错误'],
  ['paving', 'kaStore', 'old', { ...product, sizes: '5.' }, '长度/面积输入错误'],
  ['paving', 'visit', 'old', { ...product, pliesNum: '' }, '层数输入错误'],
  ['device', 'visit', 'new', {}, '请选择设备类别!'],
  ['device', 'visit', 'new', { deviceType: 'Rack', counts: '' }, '数量输入错误!'],
  ['device', 'visit', 'new', { deviceType: 'Rack', length: '.5' }, '长度输入错误!'],
  ['device', 'outlet', 'old', { existsFlag: 'Y', counts: 1, length: '2.' }, '长度输入错误'],
])('%s (%s, %s) with %j is not saved: %s', async (name, place, age, facts, text) => {
  const { form, tap } = openForm(name, place, age === 'old' ? { id: 'R1', ...facts } : undefined)
  if (age === 'new') {
    // The category is set before the other facts, because changing it resets some of them and
    // would wipe out what the row is meant to test.
    form.record.category = facts.category
    Object.assign(form.record, facts)
  }
  await tap('提交')
  // Besides the message, nothing at all may have been sent.
  expect([said(), server.sent]).toEqual([[text], []])
})

// The counterpart to the table above: compared as text, 5 would exceed 12 and 9.50 would exceed
// 10.00. An empty total does not block a size of 3 either.
test.each<[KindName, Place, Partial<CollectInfo>]>([
  ['shelfShare', 'visit', { pitchNum: '5', totalPitchNum: '12', sizes: '9.50', totalSize: '10.00' }],
  ['competing', 'outlet', { category: 'SALES', sizes: '3', totalSize: '' }],
  ['paving', 'kaStore', { ...product, sizes: '1.5' }],
  ['device', 'kaStore', { existsFlag: 'N', counts: '2', length: '2.5' }],
])('figures are compared as numbers: %s (%s) is saved with %j', async (name, place, facts) => {
  server.answers.update = ok()
  await openForm(name, place, { id: 'R1', ...facts }).tap('提交')
  // The figures go out exactly as entered, so 1.5 is not padded to 1.50.
  expect(server.sentTo('update')).toMatchObject([{ id: 'R1', ...facts }])
  expect(saved).toHaveLength(1)
})

test('a new record that was refused or lost is sent again as it is, under the same id', async () => {
  const { form, tap } = openForm('shelfShare', 'visit')
  Object.assign(form.record, { category: '酸奶' })
  form.record.series = '杯装'
  server.answers.insert = refused('网点已停用')
  await tap('提交')
  // An undefined answer means that no reply came. The form cannot know whether the record was
  // stored, so it must keep it and its id for the next try.
  server.answers.insert = undefined
  await tap('提交')
  // Neither the refusal nor the lost reply may close the form.
  expect(saved).toEqual([])
  server.answers.insert = ok()
  await tap('提交')
  expect(said()).toEqual(['新建失败:网点已停用', '系统错误！', '新建成功!'])
  expect(saved).toEqual(['SOS'])
  const [first, ...others] = server.sentTo('insert')
  expect(first).toMatchObject({
    acctId: 'A1', acctParentId: 'D1', submitUser: '张伟', type: 'SOS', pitchNum: '0', percent: '100%', prodId: '1', brand: '', abbreviation: '',
  })
  // All three requests are equal in every field, the id included, so a repeat can be recognised as
  // the same record.
  expect(others).toEqual([first, first])
})

test('an edition, a dealer visit and a KA store each have their own paths', () => {
  const paths = (name: KindName, place: Place) => ['add', 'edit'].map((form) => kinds[name][form as 'add' | 'edit'](place).save?.path)
  const [INSERT, UPDATE, KA_UPDATE] = ['/qz/collectInfo/insert', '/qz/collectInfo/update', '/qz/kaCollectInfo/update']
  // Checked before the edition is switched below, since the paths are picked from root.user.appId
  // when the editor is made.
  expect(paths('paving', 'visit')).toEqual([INSERT, UPDATE])
  root.user.appId = 'corvel'
  expect(paths('competing', 'visit')).toEqual([INSERT, KA_UPDATE])
  // In this edition a paving uses the KA path for adding as well, whereas competing goods use it
  // only for updates. A dealer visit keeps the common paths.
  expect(paths('paving', 'visit')).toEqual(['/qz/kaCollectInfo/insert', KA_UPDATE])
  expect(paths('paving', 'dealerVisit')).toEqual([INSERT, UPDATE])
  expect(paths('device', 'outlet')).toEqual([INSERT, UPDATE])
  expect(paths('device', 'kaStore')).toEqual([INSERT, KA_UPDATE])
})

/**
 * A case counts 12 pieces and a box 1. With satisfies the object keeps its own type, so saleUnits
 * can be sliced below.
 */
const milk = {
  id: 'P1', prodId: 'P1', prodCode: '1001', prodName: '纯牛奶',
  saleUnits: [{ id: '1', unitName: 'Case', transferCount: 12 }, { id: '2', unitName: 'Box', transferCount: 1 }],
} satisfies Product

test('a paving counts its pieces in the units of the chosen product, one or two', () => {
  const { form, shown } = openForm('paving', 'visit')
  // Collects the labels of rows that are explicitly visible; rows without such a flag are left
  // out, which leaves the unit rows.
  const labels = () => shown().flatMap((row) => ('visible' in row && row.visible === true ? [(row as { label: string }).label] : []))
  Object.assign(form.record, { counts: '2', length: 3 })
  expect(labels()).toEqual([])
  emit('addProduct', [milk])
  // counts belongs to the larger unit and length to the smaller one: 2 × 12 + 3 × 1 = 27.
  expect([form.record.totalSize, labels()]).toEqual([27, ['Case', 'Box']])
  emit('addProduct', [{ ...milk, saleUnits: milk.saleUnits.slice(0, 1) }])
  // With a single unit the length of 3 no longer counts, leaving 2 × 12 = 24.
  expect([form.record.totalSize, labels()]).toEqual([24, ['Case']])
  // A picker that returns nothing leaves the chosen product as it was. Clearing the count
  // afterwards makes the total null rather than 0.
  emit('addProduct', [])
  form.record.counts = ''
  expect([form.record.prodCode, form.record.totalSize]).toEqual(['1001', null])
})

test('a stored paving keeps its total where its units have no sizes, else it follows the counts', () => {
  const { form } = openForm('paving', 'visit', { id: 'R1', totalSize: 40, counts: 1, length: 0 })
  form.record.counts = 2
  // Without transfer counts the total cannot be worked out, so the stored 40 must survive a change
  // of the count.
  expect(form.record.totalSize).toBe(40)
  const known = openForm('paving', 'visit', { id: 'R1', totalSize: 40, counts: 1, length: 0, bigTransferCount: 12, smallTransferCount: 1, smallUnitName: 'Box' }).form
  known.record.counts = 2
  // Here the units are known, so the stored 40 gives way to 2 × 12 + 0 × 1 = 24.
  expect(known.record.totalSize).toBe(24)
})

// The read-only flag is handed in and read back. Two rows pass false and get true, so the
// controller itself locks a record in another scope and a paving at an outlet; both also lose
// their actions. A KA store's paving can be submitted but not deleted.
test.each<[Place, KindName, security: string, closed: boolean, actions: string[], isLocked: boolean]>([
  ['visit', 'competing', 'my', false, ['返回', '删除', '提交'], false],
  ['visit', 'competing', 'subOrg', false, [], true],
  ['outlet', 'device', 'my', true, ['返回', '删除', '提交'], true],
  ['outlet', 'paving', 'my', false, [], true],
  ['kaStore', 'paving', 'my', false, ['返回', '提交'], false],
])('%s, %s opened in the scope %s (closed: %s) offers %j', (place, name, security, ItemPageIsReadOnly, actions, isLocked) => {
  const { form } = openForm(name, place, { id: 'R1' }, { security, ItemPageIsReadOnly })
  expect([form.actions.map(({ text }) => text), form.ItemPageIsReadOnly]).toEqual([actions, isLocked])
})

test('what is edited shows in the list once it is saved, not before', async () => {
  server.answers.queryByExamplePage = ok([{ id: 'R1', remark: '旧' }])
  const list = open<RecordList<CollectInfo> & { pageData: AtAccount }>((screen) =>
    recordListController(screen, {
      title: '', path: '/qz/collectInfo/queryByExamplePage', params: { type: 'VIE' }, lines: () => [],
      add: { text: '', page: 'html/visit/add.competing.goods' }, item: 'html/visit/product.cg.item',
    }), { pageData: { accntItem } })
  await settled()
  list.openRecord(list.records.list[0]!)
  // Opening a record puts a page on the list's navigator; its data is what the form receives
  // below.
  const [page] = list.currentItemNavigator.pages
  const editor = kinds.competing.edit('visit')
  // Object.assign changes the list itself instead of copying it, so the form reaches the same
  // navigator and list when it closes. The scope my is needed for the form to offer its actions.
  const form = open<Form>((screen) => recordController(screen, editor), { pageData: page!.data } as Partial<Form>, Object.assign(list, { security: 'my' }))
  form.record.remark = '新'
  // The form edits a copy; otherwise unsaved text would already show in the list.
  expect(list.records.list[0]!.remark).toBe('旧')
  server.answers.update = ok()
  // Submitting is the last action for this kind and place. Once accepted, it takes the page off
  // the navigator and has the list query again, which gives the second request below.
  await form.actions.at(-1)!.run()
  expect(list.currentItemNavigator.pages).toEqual([])
  expect(server.sentTo('queryByExamplePage')).toMatchObject([{ type: 'VIE', acctId: 'A1' }, { type: 'VIE', acctId: 'A1' }])
})

test('a list that is loaded anew keeps what was searched for, unless nothing was found', async () => {
  server.answers.queryByExamplePage = ({ searchText }) => ok(searchText === '无' ? [] : [{ id: 'C1' }])
  const list = open<RecordList<object> & { pageData: AtAccount }>((screen) =>
    recordListController(screen, {
      title: '', path: '/qz/stockItem/queryByExamplePage', searchModel: 'DepotList', lines: () => [], add: { text: '', page: 'html/visit/add.depot' },
    }), { pageData: { accntItem }, security: 'my' })
  for (const searchText of ['奶', '无']) {
    // Each search text leads to three requests: the search, a reload while it is under way, and a
    // reload after it has settled.
    emit('runsearch', { model: 'DepotList', searchText })
    // While it is still on its way, and once more when it is there.
    list.reload()
    await settled()
    list.reload()
    await settled()
  }
  const asked = server.sentTo('queryByExamplePage').slice(1)
  // The first request, made on opening, is cut off. A reload during the search for 无 still repeats
  // it, as the result is not known yet; once it has come back empty, the next reload drops the
  // text.
  expect(asked.map(({ searchText }) => searchText)).toEqual(['奶', '奶', '奶', '无', '无', undefined])
  expect(new Set(asked.map(({ security }) => security))).toEqual(new Set(['my']))
})
