import { expect, test } from 'vitest'
import { reactive } from 'vue'
import { cents, money } from './amounts'
import { WHOLE } from './counts'
import { hasEmptyLine, mergeGoods, sumDealer, sumDirect, sumSales, type DirectLine, type SalesLine } from './orderLines'
import { carried, NUMBERS, quantity } from './quantities'

const goods = (transfer: unknown, subTransfer: unknown, prodNum: unknown, prodSubNum: unknown, more = {}) =>
  ({ prodId: 'P', transfer, subTransfer, prodNum, prodSubNum, ...more }) as DirectLine & SalesLine

// What one big and one small unit hold, the counts; the quantity, the counts once the small units have filled big ones.
test.each([
  [12, 1, 1, 15, 27, [2, 3]],
  [24, 1, 0, 30, 30, [1, 6]],
  [24, 6, 0, 5, 30, [1, 1]],
  ['12', '1', '1', '14', 26, [2, 2]],
  ['', undefined, '', '', 0, [0, 0]],
  [0, 0, 2, 3, 5, [5, 0]],
  // 2 of the 12 would get lost: the counts stay.
  [10, 4, 0, 3, 12, [0, 3]],
  [10, 4, 1, 2, 18, [1, 2]],
])('units of %s and %s: %s and %s are %s', (transfer, subTransfer, big, small, all, counts) => {
  const line = goods(transfer, subTransfer, big, small)
  expect([quantity(line), Object.values(carried(line))]).toEqual([all, counts])
})

test.each([[1.005, '1.01'], [2.675, '2.68'], [3.996, '4.00'], [0.615, '0.62'], [-1.005, '-1.01'], [-0.001, '0.00'], ['x', '0.00'], [123456789.125, '123456789.13']])(
  '%s is %s',
  (value, text) => expect([money(value), cents(value)]).toEqual([text, Number(text)]),
)

test('a direct order is the sum of its rounded lines', () => {
  const two = [goods(12, 1, 1, 0, { price: 0.333 }), goods(12, 1, '', 12, { price: '0.333' })]
  expect(sumDirect(two)).toBe('8.00')
  expect(two.map((line) => [line.orderQty, line.prodTotalAmount])).toEqual([[12, '4.00'], [12, '4.00']])
  expect([sumDirect([]), sumDirect([goods(1, 1, 3, 0, { price: 2.5 }), goods(1, 1, 1, 0, { price: 0.33 })])]).toEqual([0, '7.83'])
})

test('a return counts and costs below 0', () => {
  const lines = [goods(12, 1, 2, 3, { price: 1.5 }), goods(12, 1, 0, 0, { price: 1.5 })]
  sumSales(lines, 'Return Sales Order')
  expect(lines.map(({ qty, prodTotalAmount, promoTotalAmount }) => [qty, prodTotalAmount, promoTotalAmount])).toEqual([[-27, -40.5, -40.5], [0, 0, 0]])
  sumSales(lines, 'Sales Order')
  expect(lines[0]!.qty).toBe(27)
})

test('a dealer adjusts the price of a small unit; what has none yet takes it from the list', () => {
  const order = { orderType: 'Return Sales Order' }
  const lines = [goods(12, 6, 1, 1, { price: 2, minUnitprice: 10.8 })]
  sumDealer(order, lines)
  expect(order).toMatchObject({ orderTotalAmount: '36.00', actualAmount: '32.40', rebateMoney: '3.60' })
  expect(lines[0]).toMatchObject({ promoPrice: 1.8, promoTotalAmount: '32.40', prodTotalAmount: '36.00', qty: -18 })
  sumDealer(order, [goods(12, 6, 1, 0, { price: 2.5 })])
  expect(order).toMatchObject({ orderTotalAmount: '30.00', actualAmount: '30.00', rebateMoney: '0.00' })
  sumDealer(order, [])
  expect(order).toMatchObject({ orderTotalAmount: 0, actualAmount: 0, rebateMoney: 0 })
})

test('picked goods replace the counts of their line or are added to them, and leave the others alone', () => {
  const lines = reactive([goods(6, 1, 1, 2, { id: 'L1', prodName: '鲜奶', price: 1 }), goods(1, 1, 9, 9, { id: 'L2', prodId: 'Q' })])
  const suggested = { prodId: 'P', prodName: '别名', prodNum: '2', prodSubNum: 5, transfer: 6, subTransfer: 1, price: 3 }
  const [line] = mergeGoods(lines, [suggested], () => ({}), true)
  // Their sum is not carried on.
  expect([line, quantity(line!)]).toEqual([{ ...suggested, id: 'L1', prodName: '鲜奶', prodNum: 3, prodSubNum: 7 }, 25])
  const touched = mergeGoods(lines, [{ ...suggested, prodNum: 0, prodSubNum: 4 }, { prodId: 'R', prodNum: 1 }], (_, index) => ({ id: `N${index}` }))
  expect(lines.map(({ id, prodNum, prodSubNum }) => [id, prodNum, prodSubNum])).toEqual([['L1', 0, 4], ['L2', 9, 9], ['N1', 1, 0]])
  expect(touched).toEqual([lines[0], lines[2]])
  expect([hasEmptyLine(lines), hasEmptyLine([goods(1, 1, '0', '')])]).toEqual([false, true])
})

test('an empty count steps from 0, and where it must read as a number it does', () => {
  expect([WHOLE.step('', 1), WHOLE.step('', -1), WHOLE.step('7', -1), WHOLE.step('x', 1)]).toEqual([1, 0, 6, 'x'])
  expect([WHOLE.clean('1a'), WHOLE.clean(''), NUMBERS.clean(''), NUMBERS.clean('007')]).toEqual(['1', '', '0', '7'])
})
