import { isEmpty } from '@/app/helpers'
import { getlov } from '@/services/lov'
import type { Count, CountRule } from './counts'

/** A product of which something is counted. */
export interface GoodsLine {
  prodCode?: string
  prodName?: string
  abbreviation?: string
}

/** A count that lines have: where it stands, and its unit as a text or a code. */
export interface Counted<L extends object> {
  name: Extract<keyof L, string>
  unit: (line: L) => string | undefined
  rule?: CountRule
}

/** The counts of this line: not every product has two units. */
export const countsOf = <L extends object>(line: L, counts: readonly Counted<L>[]): Counted<L>[] =>
  counts.filter(({ unit }) => !isEmpty(unit(line)))

export const countIn = <L extends object>(line: L, { name }: Counted<L>): Count => line[name] as Count

export const unitText = (unit: string | undefined): string => String(getlov(unit, 'QZ_FORC_UNIT_TYPE') ?? '')
