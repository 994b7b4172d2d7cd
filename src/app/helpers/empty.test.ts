/*
 * Pins down the border between empty and filled values, and what the copying and request helpers
 * do with their argument.
 */
import { reactive } from 'vue'
import { expect, test } from 'vitest'
import { deepCopy, formatRequest, isEmpty, isEmptyObject, isNotEmpty } from '.'

test.each([
  undefined, null, '', ' \t\u3000\u00A0\uFEFF', 0, -0, false, [], [null], [''], [[[]]], { length: 0 }, reactive([]),
])('%j is empty', (value) => {
  expect(isEmpty(value)).toBe(true)
  expect(isNotEmpty(value)).toBe(false)
})

// Inside a list, blank text is compared untrimmed, so [' '] is filled although ' ' alone is empty.
// Two elements fill a list even when both are null.
test.each([
  '0', 'null', 'false', 5, NaN, true, {}, [0], [' '], [null, null], [{}], new Date(0), { length: '0' }, () => 0,
])('%j is not empty', (value) => {
  expect(isEmpty(value)).toBe(false)
  expect(isNotEmpty(value)).toBe(true)
})

test('a record is empty with all of its own fields', () => {
  expect([undefined, null, {}, [], { a: null, b: ' ' }].map(isEmptyObject)).toEqual(Array(5).fill(true))
  expect(isEmptyObject(Object.create({ inherited: 1 }))).toBe(true)
  expect(isEmptyObject([{ id: '1' }])).toBe(false)
})

// JSON leaves out undefined fields, and for undefined itself it gives no text that could be
// parsed.
test('deepCopy is independent and survives an absent value', () => {
  const line = { goods: { amount: 1 }, note: undefined }
  const copy = deepCopy(line)
  copy.goods.amount = 2
  expect(line.goods.amount).toBe(1)
  expect(copy).not.toHaveProperty('note')
  expect(deepCopy(undefined)).toBeUndefined()
})

// typeof null is 'object', so null becomes the text 'null' while undefined stays as it is.
test('formatRequest turns objects into JSON text in the record itself', () => {
  const query = { page: 1, ids: ['a'], none: null, missing: undefined }
  expect(formatRequest(query)).toBe(query)
  expect(query).toEqual({ page: 1, ids: '["a"]', none: 'null', missing: undefined })
})
