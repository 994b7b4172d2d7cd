/*
 * Describes the record lists for stock and batches: where their rows come from, how a row becomes
 * three lines or fewer, and which pages add or show a record. Each list is made by a function of
 * the visit, so path, counts and pages are settled together when the list is asked for. Stock rows
 * pass through `stockLines`, which pairs the counts with the product's texts.
 */
import type { Line } from '@/components/rowLines'
import { SIGNED } from '@/goods/counts'
import { countIn, countsOf, shortName, unitText, type Counted } from '@/goods/lines'
import type { RecordListKind } from '@/records/list'
import { batchPath } from './batch.controller'
import type { BatchedProduct } from './batches'
import type { Visited } from './productPick.controller'
import { countsInUnits, stockPath, type StockLine } from './stock.controller'

type StoredStock = StockLine & { collectPostnName?: string; collectDate?: string }

/** What was counted last, at outlets and at KA stores. */
const STORED: Counted<StoredStock>[] = [
  { name: 'beforeStockBigUnit', unit: ({ maxUnit }) => maxUnit },
  { name: 'beforeStockMinUnit', unit: ({ minUnit }) => minUnit },
]
/**
 * A single count with a fixed unit, so this list doesn't depend on the units named in a row.
 */
const STORED_PACKS: Counted<StoredStock>[] = [{ name: 'minimumUnitNum', unit: () => '提', rule: SIGNED }]

const stockLines = (counts: Counted<StoredStock>[], nameOf: (row: StoredStock) => string | undefined) => (row: StoredStock): Line[] => {
  // The two places are filled by position. `STORED_PACKS` yields one text, so `small` falls back
  // to '' and the name stands alone. A missing count shows as 0.
  const [big = '', small = ''] = countsOf(row, counts).map((count) => `${countIn(row, count) ?? 0}${unitText(count.unit(row))}`)
  return [
    { text: row.prodCode, end: [big] },
    { text: nameOf(row), name: true, end: [small] },
    { text: row.collectPostnName, end: [row.collectDate ?? ''] },
  ]
}

/**
 * Two separate choices: `countsInUnits` picks the columns, while the dealer check picks the pages.
 * A dealer's stock list has no `item` page.
 */
const stock = (visited: Visited): RecordListKind<StoredStock> => ({
  title: '库存盘点',
  path: stockPath(visited),
  searchModel: 'DepotList',
  lines: countsInUnits(visited) ? stockLines(STORED, ({ prodName }) => prodName) : stockLines(STORED_PACKS, shortName),
  ...(visited === 'dealer'
    ? { add: { text: '添加库存', page: 'html/dealerVisit/dealer.add.depot' } }
    : { add: { text: '添加库存', page: 'html/visit/add.depot' }, item: 'html/kaStore/stock.item' }),
})

const batches = (visited: Visited): RecordListKind<BatchedProduct> => ({
  title: '临期品批次采集',
  path: `${batchPath(visited === 'dealer' ? 'dealerVisit' : 'visit')}/querybyProd`,
  searchModel: 'batchList',
  // `recordTime` falls back to '' so that `end` holds text even for a row without a time.
  lines: ({ prodCode, prodName, recordName, recordTime = '' }) => [{ text: prodCode }, { text: prodName, name: true }, { text: recordName, end: [recordTime] }],
  ...(visited === 'dealer'
    ? { add: { text: '添加批次', page: 'html/dealerVisit/dealer.add.batch' }, item: 'html/dealerVisit/dealer.batch.item' }
    : { add: { text: '添加批次', page: 'html/visit/add.batch' }, item: 'html/visit/batch.item' }),
})

/**
 * `ListName` is derived from these keys, so renaming one changes what callers may ask for.
 */
export const lists = { stock, batches }
export type ListName = keyof typeof lists
