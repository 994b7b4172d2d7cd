import { isEmpty } from '@/app/helpers'
import { getlov } from '@/services/lov'
import { isWhole, type Count, type CountRule } from './counts'

/** A product of which something is counted. */
export interface GoodsLine {
  prodCode?: string
  prodName?: string
  abbreviation?: string
}

/** KA stores and counts know goods by their short names. */
export const shortName = ({ abbreviation, prodName }: GoodsLine): string | undefined => abbreviation || prodName

/** A count that lines have: where it stands, and its unit as a text or a code. */
export interface Counted<L extends object> {
  name: Extract<keyof L, string>
  unit: (line: L) => string | undefined
  /** How it is typed and stepped; that may depend on the line, as where there is only so much of it. */
  rule?: CountRule | ((line: L) => CountRule)
}

/** The counts of this line: not every product has two units. */
export const countsOf = <L extends object>(line: L, counts: readonly Counted<L>[]): Counted<L>[] =>
  counts.filter(({ unit }) => !isEmpty(unit(line)))

export const countIn = <L extends object>(line: L, { name }: Counted<L>): Count => line[name] as Count

export const unitText = (unit: unknown): string => getlov(unit, 'QZ_FORC_UNIT_TYPE') ?? ''

/** What was sold or is kept, in the two units of a product. */
export interface UnitCounts {
  unit1Name?: string | undefined
  unit1Count?: Count
  unit2Name?: string | undefined
  unit2Count?: Count
}

export const IN_UNITS: Counted<UnitCounts>[] = [
  { name: 'unit1Count', unit: ({ unit1Name }) => unit1Name },
  { name: 'unit2Count', unit: ({ unit2Name }) => unit2Name },
]

/** Whole counts, and not all of them 0. */
export function isCounted(line: UnitCounts): boolean {
  const counts = countsOf(line, IN_UNITS).map((count) => countIn(line, count))
  return counts.every(isWhole) && counts.some((count) => Number(count) > 0)
}
