/*
 * Mounts a form of one row inside an item page and uses it as a user would: typing, tapping,
 * entering and leaving the field. The tests then compare three things that may differ: the value
 * in the record, the text in the field and the pages pushed on the stack. Read-only is given to
 * the page alone and has to reach the row from there.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createApp, h, nextTick, reactive, type Component } from 'vue'
import { showAlert } from '@/app/alert'
import { ROOT } from '@/app/config'
import { digits } from '@/app/helpers'
import { createStack } from '@/app/stack'
import { root } from '@/app/state'
import ItemPage from './ItemPage.vue'
import RecordForm from './RecordForm.vue'
import type { Row } from './row'

// Replaced to see what the user is told. The mock keeps its calls, so they are cleared before each
// test.
vi.mock('@/app/alert', () => ({ showAlert: vi.fn() }))
beforeEach(() => {
  vi.mocked(showAlert).mockClear()
  ROOT.CLIENT_TYPE = 'android'
})

type Rec = Record<string, unknown>

/**
 * The record is reactive, so what a row writes is both readable here and shown again by the form.
 */
function open(row: Row<Rec>, value: unknown, readOnly = false) {
  const record: Rec = reactive({ field: value })
  const stack = createStack()
  const place = document.body.appendChild(document.createElement('div'))
  const form = () => h(RecordForm as Component, { rows: [row], record, stack })
  // One action of each sort: '保存' has to vanish from a read-only page, '撤回' has to stay.
  createApp(() => h(ItemPage, { readOnly, actions: [{ text: '保存', run: () => 0 }, { text: '撤回', run: () => 0, always: true }] }, form)).mount(place)
  // Rows made of buttons have no input, so this can be null in spite of the `!`; `type` is only
  // for rows that have one.
  const field = place.querySelector<HTMLInputElement>('.form-row input')!
  // Replaces the whole content, as an input event reports it, and waits for Vue to render before
  // the field is read.
  const type = async (text: string) => {
    field.value = text
    field.dispatchEvent(new Event('input'))
    await nextTick()
  }
  return { record, stack, place, field, type }
}

const row = (row: object) => ({ name: 'field', label: '字段', ...row }) as Row<Rec>

test('an amount is formatted, plain while it is edited, and stored as digits', async () => {
  const { record, field, type } = open(row({ kind: 'amount' }), '1234.50')
  expect(field.value).toBe('￥1,234.50')
  field.dispatchEvent(new Event('focus'))
  await nextTick()
  expect(field.value).toBe('1234.5')
  // Entering the field changes only what is shown; the record keeps '1234.50' until something is
  // typed.
  expect(record.field).toBe('1234.50')
  // Signs other than digits and the point drop out: '12a3.4|5' leaves 123.45.
  await type('12a3.4|5')
  expect(record.field).toBe('123.45')
  field.dispatchEvent(new Event('blur'))
  await nextTick()
  expect(field.value).toBe('￥123.45')
})

// `whole` only shortens the display of a stored value: '7.9' shows as 7, but a typed '8.5' is kept
// in full.
test.each<[string, object, unknown, string, string, string]>([
  ['a whole number hides stored decimals', { kind: 'number', whole: true }, '7.9', '7', '8.5', '8.5'],
  ['another number keeps them', { kind: 'number' }, '7.9', '7.9', '1x2', '12'],
  ['a cleaned text', { kind: 'text', clean: (text: string) => text.replace(/\s/g, '') }, 'a', 'a', ' a ', 'a'],
])('%s', async (_case, kind, stored, shown, typed, result) => {
  const { record, field, type } = open(row(kind), stored)
  expect(field.value).toBe(shown)
  await type(typed)
  expect([record.field, field.value]).toEqual([result, result])
})

test('a point in a whole number stays in sight until the field is left, so that 1.5 is not read as 15', async () => {
  const { record, field, type } = open(row({ kind: 'text', clean: digits }), '')
  // Each key is added to what the field shows at that moment. After '1.' the 5 makes '1.5', which
  // is cleaned to '1' again; had the point vanished, it would make '15'.
  for (const key of ['1', '.', '5', '5']) await type(field.value + key)
  expect([record.field, field.value]).toEqual(['1', '1.'])
  field.dispatchEvent(new Event('blur'))
  await nextTick()
  expect(field.value).toBe('1')
  await type('12')
  expect([record.field, field.value]).toEqual(['12', '12'])
})

test('a tap on a disabled field is answered, not swallowed', () => {
  const { record, place } = open(row({ kind: 'toggle', disabled: true }), 'N')
  // The switch has to stay clickable while disabled, or there would be no tap to answer.
  place.querySelector<HTMLElement>('[role=switch]')!.click()
  expect(record.field).toBe('N')
  expect(showAlert).toHaveBeenCalledWith('当前不允许执行该操作！')
})

test('a value list shows the text of the code and opens its picker for that field', () => {
  root.lov = { LEVEL: [{ type: 'LEVEL', val: 'A', name: '一级' }] }
  const { stack, place } = open(row({ kind: 'lov', lovType: 'LEVEL' }), 'A')
  const button = place.querySelector<HTMLElement>('.form-row button')!
  expect(button.textContent).toBe('一级')
  button.click()
  expect(stack.pages).toHaveLength(1)
  // The picker learns from this data which field to fill, and takes the row's label as its title.
  expect(stack.pages[0]!.data).toMatchObject({ field: 'field', title: '字段' })
})

test('a read-only page locks every kind of field and has no actions', () => {
  const kinds = [
    { kind: 'text' }, { kind: 'amount' }, { kind: 'toggle' }, { kind: 'date' },
    { kind: 'lov', lovType: 'LEVEL' }, { kind: 'pick', pick: () => expect.unreachable() },
  ]
  // 'N' serves as the value for all kinds, since only its staying the same matters. The `pick`
  // function fails the test if a tap reaches it.
  for (const kind of kinds) {
    const { record, place, field } = open(row(kind), 'N', true)
    if (field) expect(field.readOnly).toBe(true)
    place.querySelectorAll<HTMLElement>('.form-row button').forEach((button) => button.click())
    expect(record.field).toBe('N')
    expect(place.textContent).not.toContain('保存')
  }
})

test('what a locked record still offers: its own fields and actions, and percentages', async () => {
  const chosen = vi.fn()
  const percentage = open(row({ kind: 'percent', chosen }), '10', true)
  // The fourth button stands for 50. It works although the page is read-only, and `chosen` must
  // run once for the tap.
  percentage.place.querySelectorAll<HTMLElement>('.form-row button')[3]!.click()
  expect([percentage.record.field, chosen.mock.calls.length]).toEqual(['50', 1])
  // `always` on the row itself overrides the lock of the page.
  const text = open(row({ kind: 'text', always: true }), 'a', true)
  await text.type('b')
  expect([text.record.field, text.field.readOnly]).toEqual(['b', false])
  expect(text.place.textContent).toContain('撤回')
})

test('an address is written to the fields that stand for it', () => {
  root.lov_Province = [{ t: 'State', n: '江苏省', p: '中国' }]
  // Only two of the four parts are given names; `city` and `district` fall back to their defaults,
  // as the page data below shows.
  const { stack, place } = open(row({ kind: 'address', fields: { province: 'field', address: 'street' } }), '江苏省')
  const button = place.querySelector<HTMLElement>('.form-row button')!
  expect(button.textContent).toBe('江苏省/')
  button.click()
  expect(stack.pages.map(({ data }) => data)).toMatchObject([{ fields: ['field', 'city', 'district', 'street'] }])
})
