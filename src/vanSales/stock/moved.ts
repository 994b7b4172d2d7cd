import { showAlert } from '@/app/alert'
import type { Count, CountRule } from '@/goods/counts'
import type { Counted } from '@/goods/lines'
import { carried, count, NUMBERS, quantity, type TwoUnits } from '@/goods/quantities'
import type { DocumentLine } from './documents'
import { FULL } from '../orders/limits'

// Goods that are moved: never more than there are, and small units that fill a big one become one.

/** What the two counts of a record are called. */
interface Names<L> {
  units(line: L): TwoUnits
  set(line: L, counts: { prodNum: Count; prodSubNum: Count }): void
  /** Smallest units that there are of it; without them there is no limit. */
  stock(line: L): number | undefined
}

function movedRule<L>(line: L, name: 'prodNum' | 'prodSubNum', { units, set, stock }: Names<L>): CountRule {
  const limit = stock(line)
  const fits = (counts: TwoUnits) => limit === undefined || quantity(counts) <= limit
  function carry(counts: TwoUnits): Count {
    const whole = carried(counts)
    set(line, whole)
    return whole[name]
  }
  return {
    clean(text) {
      const before = units(line)
      const typed = { ...before, [name]: NUMBERS.clean(text) }
      if (!fits(typed)) {
        showAlert(FULL)
        return String(before[name] ?? '')
      }
      return String(name === 'prodSubNum' && count(typed.prodSubNum) > count(typed.transfer, 1) ? carry(typed) : typed[name])
    },
    step(value, by) {
      const next = NUMBERS.step(value, by)
      // Nothing is borrowed from the big unit.
      if (by < 0 || next === value) return next
      const counts = { ...units(line), [name]: next }
      if (fits(counts)) return carry(counts)
      showAlert(FULL)
      return value
    },
  }
}

const asUnits = ({ bigNum, bigTransfer, smallNum, smallTransfer }: DocumentLine): TwoUnits => ({
  prodNum: bigNum, transfer: bigTransfer, prodSubNum: smallNum, subTransfer: smallTransfer,
})

/** A line's quantity in smallest units. */
export const movedQuantity = (line: DocumentLine): number => quantity(asUnits(line))

const OF_DOCUMENT: Names<DocumentLine> = {
  units: asUnits,
  set: (line, { prodNum, prodSubNum }) => Object.assign(line, { bigNum: prodNum, smallNum: prodSubNum }),
  stock: ({ stockNum }) => stockNum,
}

export const DOCUMENT_COUNTS: Counted<DocumentLine>[] = [
  { name: 'bigNum', unit: ({ bigUnit }) => bigUnit, rule: (line) => movedRule(line, 'prodNum', OF_DOCUMENT) },
  { name: 'smallNum', unit: ({ smallUnit }) => smallUnit, rule: (line) => movedRule(line, 'prodSubNum', OF_DOCUMENT) },
]

interface Stocked extends TwoUnits {
  stockNum?: number
}

const OF_PICKER: Names<Stocked> = { units: (row) => row, set: Object.assign, stock: ({ stockNum }) => stockNum }

/** The same in a picker. */
export const pickedRule = (name: 'prodNum' | 'prodSubNum') => (row: Stocked): CountRule => movedRule(row, name, OF_PICKER)
