/*
 * Checks the text patterns against accepted and refused inputs, then the replacing and template
 * helpers by their results.
 */
import { expect, test } from 'vitest'
import * as helpers from '.'

const { isNumber, isNumberPoint, isPhoneNumber, isTelephoneNumber } = helpers

// \d takes ASCII digits only, and $ without the m flag doesn't match before a final line break, so
// '１２' and '12\n' fail.
test.each([
  [isNumber, ['12', 12, '0'], ['1.5', '-1', '', undefined, '１２', '12\n']],
  [isNumberPoint, ['12', '12.5', 1.5], ['12.', '.5', '-1', '1e3', '']],
  [isTelephoneNumber, ['0571-88880000'], ['571-88880000', '057188880000', '0571-', '0571-8888-1']],
  // True means refused.
  [isPhoneNumber, ['16800000000', '17800000000', '19800000000', '1380000000', '138000000000', '1380000000a', ''],
    ['13800000000', '14800000000', '15800000000', '18800000000', '013800000000']],
])('%o', (check, yes, no) => {
  expect(yes.filter((text) => !check(text))).toEqual([])
  expect(no.filter((text) => check(text))).toEqual([])
})

// /\./ has no g flag, so only the first point is replaced; 0 survives in words because ?? drops
// just null and undefined.
test.each([
  [helpers.replaceAll('lovType LOVTYPE', 'lovtype', '$&', true), '$& $&'],
  [helpers.replaceAll('a.b.c', /\./, '-'), 'a-b.c'],
  [helpers.GetNum('a1b2'), '12'],
  [helpers.words`${'华东'}/${undefined}(${null})${0}`, '华东/()0'],
])('%j', (result, expected) => {
  expect(result).toBe(expected)
})
