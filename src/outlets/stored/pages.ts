/*
 * Lays out the pages that show, row by row, what the phone has of a tapped product. A view is
 * picked by name through viewOf; its head holds facts shown once, and its lines turn a single row
 * into text. The paths of the stored item pages are added to Pages with one common data type,
 * which the detail controller fills when a row is tapped.
 */
import type { Line } from '@/components/rowLines'
import type { Rows } from '@/forms/row'
import { shortName } from '@/goods/lines'
import type { OfRecord } from '@/records/collecting'
import { counted, labelled } from '../collected/lines'
import { freshness } from '../counts/batches'

/** A row as the phone keeps it. */
export interface StoredGoods {
  id: string
  prodCode: string
  prodName: string
  abbreviation?: string
  productDate: string
  batchNum: string
  aliveDays: string
  unit1Count: string
  unit1Name: string
  unit2Count: string
  unit2Name: string
  minUnitCount: string
  minimumUnitNum: string
}

/** What was tapped, and all that the phone has of the same product. */
export interface OfStored extends OfRecord {
  /**
   * The stored detail controller hands over an empty array when it finds no rows, so a first row
   * cannot be taken for granted.
   */
  rows?: object[]
}

declare module '@/app/pages' {
  interface Pages extends Record<StoredPage, OfStored> {}
}

type StoredPage =
  | `html/dotOffLine/${'batch' | 'order'}.item`
  | `html/kaStoreOffLine/${'batch' | 'order' | 'stock'}.item`
  | 'html/kaStoreOffLine/psi.history'

/** What the phone has of a product, row by row. */
interface View {
  title: string
  head?: Rows<StoredGoods>
  lines(row: StoredGoods, index: number): Line[]
}

const views = {
  outletBatches: {
    title: '批次详情',
    head: [
      { kind: 'show', name: 'prodCode', label: '产品编码' },
      { kind: 'show', name: 'prodName', label: '产品名称' },
    ],
    lines: (row) => [
      { text: labelled('批次号 ', row.batchNum), name: true },
      { text: labelled('生产日期 ', row.productDate) },
      { text: labelled('数量 ', [counted(row.unit1Count, row.unit1Name), counted(row.unit2Count, row.unit2Name)].join('')) },
    ],
  },
  kaBatches: {
    title: '批次详情',
    head: [{ kind: 'show', label: '产品名称', as: shortName }, { title: '批次列表' }],
    // The index counts from 0 and the text from 1: the first row with batch B7 and a count of 12
    // reads '1.B7' and ends in '12提'. When freshness gives no result, the row has no tag.
    lines(row, index) {
      const fresh = freshness(row)
      return [{ text: `${index + 1}.${row.batchNum}`, name: true, tags: fresh && [{ text: `${fresh.days} 天`, tone: fresh.tone }], end: [`${row.minUnitCount}提`] }]
    },
  },
  kaStock: {
    title: '修改库存',
    lines: (row) => [{ text: row.prodCode }, { text: shortName(row), name: true, end: [`${row.minimumUnitNum}提`] }],
  },
} satisfies Record<string, View>

export type ViewName = keyof typeof views
/**
 * The declared return type widens the entry to View, so a caller can ask for head although kaStock
 * has none.
 */
export const viewOf = (name: ViewName): View => views[name]
