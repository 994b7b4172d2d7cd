import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, reactive, type EffectScope } from 'vue'
import { showAlert } from '@/app/alert'
import { ROOT } from '@/app/config'
import { emit, on } from '@/app/events'
import { createStack, type PageStack } from '@/app/stack'
import { root } from '@/app/state'
import { holds } from '@/forms/row'
import { homepageNavigator } from '@/navigation/container'
import { configuredForm, type ConfiguredForm, type FormItem } from './form.controller'

vi.mock('@/app/alert', () => ({ showAlert: vi.fn() }))

/** What the servers answer, by the end of the path. */
let replies: Record<string, unknown>
let asked: [path: string, body: unknown][]
let scope: EffectScope
let stack: PageStack

beforeEach(() => {
  Object.assign(ROOT, { CRMIP: 'http://crm.test', __URL__: 'http://api.test/action' })
  root.user = { corpid: 'QZ' } as typeof root.user
  asked = []
  vi.mocked(showAlert).mockClear()
  vi.spyOn(console, 'warn').mockReturnValue()
  scope = effectScope()
  vi.stubGlobal('fetch', async (address: string, { body }: RequestInit) => {
    const { host, pathname, searchParams } = new URL(address)
    const reply = Object.entries(replies).find(([path]) => pathname.endsWith(path))?.[1]
    asked.push([host + pathname, body ? JSON.parse(String(body)) : Object.fromEntries(searchParams)])
    return new Response(JSON.stringify(reply ?? { message: '坏了' }), { status: reply ? 200 : 500 })
  })
})
afterEach(() => {
  scope.stop()
  vi.unstubAllGlobals()
})

async function open(items: Partial<FormItem>[] | object, record: object = {}, others: object = {}) {
  replies = { getExtConfig: Array.isArray(items) ? items.map((item, seq) => ({ seq, active: 'Y', ...item })) : items, ...others }
  const screen = reactive<{ extItem: Record<string, unknown>; flowUpList?: object[] }>({ extItem: { id: 'R1', ...record } })
  const form = scope.run(() => {
    stack = createStack()
    stack.pushPage('html/ext/ext.item')
    return configuredForm(screen, { stack, itemName: 'extItem', module: 'freezer' })
  })!
  await vi.waitFor(() => expect(form.state).not.toBe('loading'))
  asked = []
  return { form, screen, record: screen.extItem }
}

const labels = (form: ConfiguredForm) => form.parts.map(({ label }) => label)
const said = () => vi.mocked(showAlert).mock.calls.map(([text]) => text)
const SAVE = { type: 'button', name: 'save', url: '/qz/x/upsert' }
const DELETE = { type: 'button', name: 'delete', url: '/qz/x/deleteById' }

test('active items come in their order; the last photo item counts', async () => {
  const { form } = await open([
    { type: 'text', displayName: '二', seq: 20 },
    { type: 'text', displayName: '停用', active: 'N', required: 'Y', name: 'gone' },
    { type: 'title', displayName: '一', seq: 3, required: 'Y', name: 'gone' },
    { type: 'picture', name: 'id', moduleName: 'old' },
    { type: 'picture', name: 'id', moduleName: 'new', candeloldEval: "extItem.id != 'R1'" },
  ])
  expect(labels(form)).toEqual(['一', '二'])
  expect(form.photos).toMatchObject({ parentid: 'R1', module: 'new', newpicture: true, candelold: false })
  form.run('save()')
  expect(said()).toEqual(['保存url不能为空!'])
})

test.each<[string, object | undefined, string]>([
  ['a refusal', { error: '未配置' }, '未配置'],
  ['photos without a module', [{ type: 'text', active: 'Y' }, { type: 'picture', active: 'Y' }], '获取页面异常!请重试!'],
  ['no answer', undefined, '页面加载异常!请重试!'],
])('%s leaves an empty form', async (_case, items, text) => {
  const { form } = await open(items as object)
  expect(form).toMatchObject({ state: 'failed', parts: [], buttons: [] })
  expect(said()).toEqual([text])
})

test.each<[readOnly: string | undefined, boolean]>([
  ['Y', true], ['N', false], ['', false], [undefined, false], ["extItem.status == 'Done'", true], ["extItem.status == 'New'", false],
])('a field with readOnly %j is read-only: %j', async (readOnly, is) => {
  const { form, record } = await open([{ type: 'text', readOnly }, { type: 'toggle', readOnly }], { status: 'Done' })
  const [text, toggle] = form.parts.map(({ row }) => row!)
  expect(holds(text!.readOnly, record as never)).toBe(is)
  expect(holds(toggle!.readOnly, record as never)).toBe(false)
})

test('a save names the first missing field, then leaves the form and tells the list', async () => {
  const { form, record } = await open(
    [{ type: 'text', name: 'a', displayName: '<b>甲</b>', required: 'Y' }, { type: 'number', name: 'b', displayName: '乙', required: 'Y' }, SAVE],
    { b: 0, dataOperationType: 'new' },
    { upsert: { success: false, message: '重复' } },
  )
  const told = vi.fn(() => expect(stack.pages).toHaveLength(0))
  scope.run(() => on('extSaveRecord', told))
  form.run('save()')
  record.a = 'x'
  form.run('save()')
  expect(said()).toEqual(['甲必输!', '乙必输!'])
  expect(asked).toEqual([])

  record.b = '5'
  form.run('save()')
  await vi.waitFor(() => expect(said().at(-1)).toBe('保存失败!重复'))
  expect(asked).toEqual([['api.test/action/qz/x/upsert', { id: 'R1', a: 'x', b: '5', dataOperationType: 'new' }]])
  replies = {}
  form.run('save()')
  await vi.waitFor(() => expect(said().at(-1)).toBe('请求失败!坏了'))
  expect(stack.pages).toHaveLength(1)

  replies = { upsert: { success: true } }
  form.run('save()')
  await vi.waitFor(() => expect(told).toHaveBeenCalledOnce())
  expect(said().at(-1)).toBe('保存成功!')
})

test('only a stored record is deleted', async () => {
  const told = vi.fn()
  scope.run(() => on('extDeleteRecord', told))
  const fresh = await open([SAVE, DELETE], { dataOperationType: 'new' })
  expect(fresh.form.buttons.map(({ isDimmed }) => isDimmed)).toEqual([false, true])
  fresh.form.run('delete()')
  expect([said(), asked]).toEqual([['新建对象无法删除!'], []])

  const { form } = await open([DELETE], {}, { deleteById: { success: true } })
  form.run('delete()')
  await vi.waitFor(() => expect(said().at(-1)).toBe('已删除!'))
  expect(asked).toEqual([['api.test/action/qz/x/deleteById', { id: 'R1' }]])
  expect(told).toHaveBeenCalledWith({ id: 'R1' })
  expect(stack.pages).toHaveLength(0)
})

test('pickers open for the record, and their answers fill or empty its fields', async () => {
  const { form, record } = await open([], { empId: 'E1', acctId: 'A1', contactName: '甲' })
  form.run('pickEmployee()')
  expect(root.currentSelectEmp).toBe('E1')
  form.run("pickEmployee('E2')")
  expect(root.currentSelectEmp).toBe('E2')
  form.run('pickParentContact()')
  expect(root.ContactCurrentSelectAccntId).toBe('A1')
  homepageNavigator.resetToPage()

  emit('pickEmployee', { id: 'E3', name: '张伟', postnId: 'P1', postnName: '代表', orgId: 'O1', orgName: '南京' })
  expect(record).toMatchObject({ empId: 'E3', emp: '张伟', postnId: 'P1', postn: '代表', orgId: 'O1', org: '南京', orgName: '南京' })
  emit('pickEmployee', null)
  expect(record).toMatchObject({ id: 'R1', empId: '', emp: '', org: '', acctId: 'A1', contactName: '甲' })
  scope.stop()
  emit('pickAccount', { id: 'A2' } as never)
  expect(record.acctId).toBe('A1')
})

test('follow-ups are written for the record and listed by its kind', async () => {
  const followUp = { type: 'button', name: 'writeFollowUp', titleName: '商机', moduleType: 'opty' }
  const { form, screen } = await open([followUp], { acctName: '福满' }, { queryFlowUpList: { success: true, result: [{ id: 'F1' }] } })
  form.run(form.buttons[0]!.expression)
  expect(stack.pages.at(-1)?.path).toBe('html/common/flow.up')
  expect(root.flowUpModel).toEqual({ titleName: '商机', titleVal: '福满', accntId: 'R1' })
  root.flowupCallBack!()
  await vi.waitFor(() => expect(screen.flowUpList).toEqual([{ id: 'F1' }]))
  expect(asked[0]![1]).toEqual({ type: 'opty', optyId: 'R1' })
})

test('a tap can set fields; what is only shown can not', async () => {
  vi.stubGlobal('reportError', vi.fn())
  const { form, record } = await open([{ type: 'text', displayName: 'x', click: 'extItem.a = 1' }, { type: 'text', readOnly: 'delete()' }])
  form.parts[0]!.row!.click!(record as never)
  expect(record.a).toBe(1)
  expect(() => holds(form.parts[1]!.row!.readOnly, record as never)).toThrow()
  form.run('nothing()')
  expect(reportError).toHaveBeenCalledOnce()
})
