import { reactive } from 'vue'
import { expect, test, vi } from 'vitest'
import { layer, root } from '@/app/state'
import { evaluate, type Scope } from './expression'

function scope() {
  const list = layer<Record<string, unknown>>(root)
  list.defaults = { status: 'N' }
  const state = layer<Record<string, unknown>>(list)
  const record = reactive<Record<string, unknown>>({ name: '福满', price: 1234.5, qty: '3', tags: ['a', 'b'], status: 'Y' })
  state.item = record
  state.open = () => 'reached'
  const save = vi.fn((...given: unknown[]) => given.length)
  return { state, record, published: { save } } satisfies Scope
}

test.each<[string, unknown]>([
  ["'价格：' + item.price", '价格：1234.5'],
  ['item.price * 2 - 1 % 3', 2468],
  ['item.qty == 3 && item.qty !== 3', true],
  ['!item.missing || item.name', true],
  ['item.missing.deeper', undefined],
  ["item.missing + '元'", '元'],
  ["item.status === 'Y' ? '合作' : '停用'", '合作'],
  ["item['na' + 'me']", '福满'],
  ['item.tags[1] + item.tags.length', 'b2'],
  ['defaults.status', 'N'],
  ['item.price | cny', '￥1,234.50'],
  ["item.name + '|:店' | autoSubstr:(1 + 2)", '福满|...'],
  ['save(item.name, -1)', 2],
  ['', undefined],
])('%s is %j', (text, value) => {
  expect(evaluate(text, scope())).toEqual(value)
})

test('an action sets fields of its record', () => {
  const given = scope()
  evaluate("item.level = item.price > 1000 ? 'A' : 'B'; item.name = ''", given)
  expect(given.record).toMatchObject({ level: 'A', name: '' })
})

/** Nothing that an attacker could go on with comes back. */
test.each([
  'constructor', 'item.constructor', "item['constr' + 'uctor']", 'item.__proto__', 'item.__v_raw', 'item.tags.constructor',
  'item.name.constructor.constructor', "''.sub", 'item.tags.map', 'open', 'save', 'open.prototype', 'item.hasOwnProperty', '__proto__',
  'window', 'document', 'globalThis', 'localStorage',
])('%s is out of reach', (text) => {
  expect(evaluate(text, scope())).toBeUndefined()
})

test.each([
  "item.constructor.constructor('return 1')()", "''.constructor.fromCharCode(65)", "eval('1')", "fetch('/x')", 'open()', 'toString()', 'item.tags.push(1)',
  'this', 'save.call(1)', "item.name | constructor", 'item.name | toString', 'item.qty | 3', '(item.qty | lov)', 'item.qty & 1',
  'item.__proto__ = defaults', "item['__proto__'] = defaults", 'item.constructor = 1', 'defaults.status = 1', 'item.tags[0] = 1', 'item = 1', 'x = 1',
  '[1]', '(() => 1)()', 'new Date()', 'item.', "'",
])('%s is refused', (text) => {
  const given = scope()
  expect(() => evaluate(text, given)).toThrow()
  expect(given.published.save).not.toHaveBeenCalled()
  expect(given.record).toEqual(scope().record)
  expect(Object.getPrototypeOf(given.record)).toBe(Object.prototype)
})

test('a condition sets nothing and calls nothing', () => {
  const { state } = scope()
  expect(() => evaluate('item.name = 1', { state })).toThrow()
  expect(() => evaluate('save()', { state })).toThrow()
})
