import { reactive } from 'vue'
import { expect, test } from 'vitest'
import { root } from '@/app/state'
import { press, selectInput, type KEYS } from './Keypad'

test.each<[unknown, string, string]>([
  [25, '3', '3'],
  [25, 'Del 7', '7'],
  ['', '1 2 3 4 5', '1234'],
  [undefined, '0 0 5', '5'],
  [7, 'Del Del', ''],
  [0, 'Ok', '0'],
])('%s, then the keys %s, is %s', (count, keys, result) => {
  const line = reactive({ prodNum: count })
  selectInput(line, 'prodNum')
  for (const key of keys.split(' ')) press(key as (typeof KEYS)[number])
  expect(line.prodNum).toBe(result)
})

test('each field has its own first digit, and Ok ends the typing', () => {
  const line = reactive({ prodNum: 1, prodSubNum: 9 })
  selectInput(line, 'prodNum')
  press('2')
  selectInput(line, 'prodSubNum')
  press('3')
  expect(line).toEqual({ prodNum: '2', prodSubNum: '3' })
  expect(root.keyBoardBoxHeight).toBe(150)
  press('Ok')
  press('8')
  expect(line.prodSubNum).toBe('3')
  expect(root.keyBoardBoxHeight).toBe(0)
})
