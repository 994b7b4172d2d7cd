import { showAlert } from '@/app/alert'
import type { Count, CountRule } from '@/goods/counts'
import type { SalesLine } from '@/goods/orderLines'
import { NUMBERS, quantity } from '@/goods/quantities'

export const FULL = '超出当前库存数量，请谨慎添加'

/**
 * Typing and stepping a count of goods of which there is only so much, together with what is taken `elsewhere`. A step
 * beyond it does nothing; a typed count falls back to 0, or is left to the save where `typed` says so.
 */
export function limitedRule(line: SalesLine, name: 'prodNum' | 'prodSubNum', elsewhere = 0, typed: 'limited' | 'free' = 'limited'): CountRule {
  const fits = (value: Count) => line.stockNum === undefined || quantity({ ...line, [name]: value }) + elsewhere <= line.stockNum
  const keep = (value: Count, otherwise: Count) => {
    if (fits(value)) return value
    showAlert(FULL)
    return otherwise
  }
  return {
    clean(text) {
      const count = NUMBERS.clean(text)
      return typed === 'free' ? count : String(keep(count, '0'))
    },
    step(value, by) {
      const next = NUMBERS.step(value, by)
      return by > 0 && next !== value ? keep(next, value) : next
    },
  }
}
