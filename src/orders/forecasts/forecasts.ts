import type { OrderLine } from '@/goods/orderLines'
import { count, isNone, quantity } from '@/goods/quantities'

/** What somebody forecast on one day for a delivery day. */
export interface ForecastGroup {
  /** The day on which it was forecast. */
  created: string
  deliveryDate: string
  submitter: string
  /** How many products. */
  prodNum: number
}

/** A saved line. */
export interface SavedForecast {
  id: string
  prodId: string
  prodName: string
  abbreviation?: string
  forecastStatus: string
  forecastNumUnit: { maxUnitCount: number; maxUnitName: string; minUnitCount: number; minUnitName: string }
}

/** A product of the form, with what is expected of it in cases and pieces. */
export interface ForecastRow extends OrderLine {
  id: string
  minUnit: string
  /** Of what was saved for it before. */
  forecastStatus?: string
  selectFlag?: boolean
  forecastProductId?: string
}

/** Products that have just arrived are counted like other goods, from nothing. */
export function prepare(rows: ForecastRow[]): void {
  for (const row of rows) {
    Object.assign(row, { prodId: row.id, prodUnit: '箱', prodSubUnit: row.minUnit, subTransfer: 1, prodNum: '', prodSubNum: '' })
  }
}

/** An order was made of it: what is forecast stays. */
export const isLocked = ({ forecastStatus }: ForecastRow): boolean => forecastStatus === 'Generated'

/** Shows what was saved of a product. What the user has typed meanwhile stays, unless it can't be changed any more. */
export function recall(row: ForecastRow, { id, forecastStatus, forecastNumUnit: saved }: SavedForecast): void {
  if (row.selectFlag) return
  Object.assign(row, { forecastStatus, selectFlag: true, forecastProductId: id })
  if (isNone(row) || isLocked(row)) Object.assign(row, { prodNum: saved.maxUnitCount, prodSubNum: saved.minUnitCount })
}

/** The product as a line to be saved. */
export function lineOf(row: ForecastRow, saved: SavedForecast | undefined) {
  const { prodNum: maxCount, prodSubNum: minCount } = row
  const before = saved?.forecastNumUnit
  const isChanged = before && (count(maxCount) !== before.maxUnitCount || count(minCount) !== before.minUnitCount)
  const change = before ? isChanged && 'update' : 'new'
  return {
    ...row,
    maxCount,
    minCount,
    id: saved?.id ?? '',
    forecastStatus: saved?.forecastStatus ?? 'New',
    forecastNum: String(quantity(row)),
    ...(change && { dataOperationType: change }),
  }
}
