import { expect, test } from 'vitest'
import { localLog } from '@/app/log'
import { amount, completed, share, SIGNED, thousandths, WHOLE } from './counts'

test.each([
  [amount, { 'a1b2': '12', '12.345': '12.34', '1..2': '1.2', '1.2.3': '1.23', '007': '7', '0': '0', '0.5': '0.5', '.123': '.123', '-5': '5' }],
  [completed, { '5': '5.00', '5.': '5.00', '5.5': '5.50', '.5': '0.5', '.': '0.00', '': '' }],
  [SIGNED.clean, { '1.2345': '1.234', '-0.5': '-0.5', '-': '-', '--5': '-5', '5-3': '53', '-007': '-7', '2.': '2.' }],
  [WHOLE.clean, { '1.5': '1', '.5': '', '-3x': '3' }],
])('what is typed is cleaned: %o', (clean, texts) => {
  for (const [typed, kept] of Object.entries(texts)) expect([typed, clean(typed)]).toEqual([typed, kept])
})

test('whole counts step down to 0, signed ones below it, and neither loses decimals to the machine', () => {
  expect([WHOLE.step('0', -1), WHOLE.step('5', 1), WHOLE.step(2.5, -1), WHOLE.step('', 1), WHOLE.step(undefined, 1)]).toEqual([0, 6, 1, 1, 1])
  expect([SIGNED.step('0.5', -1), SIGNED.step('', 1), SIGNED.step(1.1, 1), thousandths(0.1 + 0.2)]).toEqual([-0.5, 1, 2.1, 0.3])
  localLog.length = 0
  expect(WHOLE.step('x', 1)).toBe('x')
  expect(JSON.stringify(localLog)).toContain('数字输入错误')
})

test.each([
  ['1.00', '3.00', '33.33%'],
  ['1.50', '4.00', '37.5%'],
  ['0.15', '3.00', '5%'],
  ['0.21', '0.28', '75%'],
  ['0.57', '0.60', '95%'],
  ['', '3.00', '0%'],
  ['1.00', '', ''],
  ['1.00', '0.00', ''],
  ['x', '3', ''],
])('%s of %s is %s', (own, total, percent) => expect(share(own, total)).toBe(percent))
