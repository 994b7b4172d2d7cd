import { digits, readNumber } from '@/app/helpers'
import { WHOLE, type Count, type CountRule } from './counts'

// Goods are counted in a big and a small unit, and their quantity is in the smallest one.

export interface TwoUnits {
  /** Count of big units, and how many of the smallest one holds. */
  prodNum?: Count
  transfer?: Count
  /** Count of small units, and how many of the smallest one holds. */
  prodSubNum?: Count
  subTransfer?: Count
}

/** A whole number; `otherwise` where there is none, or 0. */
export const count = (value: unknown, otherwise = 0): number => Math.trunc(readNumber(value) || 0) || otherwise

export const quantity = ({ prodNum, transfer, prodSubNum, subTransfer }: TwoUnits): number =>
  count(transfer, 1) * count(prodNum) + count(subTransfer, 1) * count(prodSubNum)

/** A quantity in smallest units, as counts of the big and the small unit. */
export function inBoth(all: number, { transfer, subTransfer }: TwoUnits): { prodNum: number; prodSubNum: number } {
  const [big, small] = [count(transfer, 1), count(subTransfer, 1)]
  return { prodNum: Math.trunc(all / big), prodSubNum: Math.trunc((all % big) / small) }
}

/**
 * The same quantity with as many big units as it fills. Where the small units don't divide the big one, this could
 * drop some goods: such counts stay as they are.
 */
export function carried(goods: TwoUnits): { prodNum: number; prodSubNum: number } {
  const all = quantity(goods)
  const counts = inBoth(all, goods)
  return quantity({ ...goods, ...counts }) === all ? counts : { prodNum: count(goods.prodNum), prodSubNum: count(goods.prodSubNum) }
}

/** Nothing of it is ordered. */
export const isNone = ({ prodNum, prodSubNum }: TwoUnits): boolean => !count(prodNum) && !count(prodSubNum)

/** Whole pieces of which an emptied field reads 0. */
export const NUMBERS: CountRule = { clean: (text) => String(Number(digits(text))), step: WHOLE.step }
