import { root } from '@/app/state'
import type { Row } from '@/forms/row'
import { amount, completed, share } from '@/goods/counts'
import type { CollectedAt } from '@/records/collecting'
import { getId } from '@/services/ids'

/** Something seen at an outlet or KA store: one record for every kind, of which each has its own fields. */
export interface CollectInfo {
  id: string
  /** Other makers' goods, shelf share, devices (the server spells them so), item paving. */
  type: 'VIE' | 'SOS' | 'DEVICCE' | 'ITEM'
  acctId: string
  acctParentId?: string
  acctParentName?: string
  acctName?: string
  contactName?: string
  /** Made on the server. */
  collectPostnName?: string
  collectDate?: string
  imgFlag?: 'Y' | 'N'

  prodId?: string
  prodCode?: string
  prodName?: string
  abbreviation?: string
  brand?: string
  series?: string
  category?: string
  /** Name of another maker's new product. */
  sequences?: string
  remark?: string
  /** Length or area, of its own and in total, and what part of it that is. A paving has its pieces in the total. */
  sizes?: Typed
  totalSize?: Typed | null
  percent?: string
  /** Sections of the shelf. */
  pitchNum?: Typed
  totalPitchNum?: Typed
  /** Of a device, or the form of a promotion. */
  deviceType?: string
  existsFlag?: string
  existsName?: string
  /** How many; of a paving in big units, with the small ones in `length`. */
  counts?: Typed
  length?: Typed
  pliesNum?: Typed
  bigUnitName?: string
  bigTransferCount?: Typed
  smallUnitName?: string
  smallTransferCount?: Typed
}

/** As it was typed, or a number once a button has changed it. */
type Typed = string | number

/** What a new record of every kind begins with; its maker stands in a field of the kind's own. */
export const begun = ({ acctId, acctParentId, acctParentName }: CollectedAt, type: CollectInfo['type'], maker = 'submitUser') => ({
  id: getId(),
  type,
  acctId,
  acctParentId,
  acctParentName,
  dataOperationType: 'new',
  org_name: root.user.org_name,
  [maker]: root.user.name,
})

/** Where records are collected: on a visit to a store or a dealer, or from the record of an outlet or a KA store. */
export type Place = 'visit' | 'dealerVisit' | 'outlet' | 'kaStore'

const OUTLETS = '/qz/collectInfo'
const KA_STORES = '/qz/kaCollectInfo'

/** The server's family of paths: on a visit the edition decides. */
export function infoPath(place: Place): string {
  const isOfStores = place === 'kaStore' || (place === 'visit' && root.user.appId !== 'qz')
  return isOfStores ? KA_STORES : OUTLETS
}

/** New ones go here in every edition. */
export const INSERT = `${OUTLETS}/insert`

/** A length or an area. */
export const sizeRow = (name: 'sizes' | 'totalSize', label: string): Row<CollectInfo> => ({
  kind: 'text',
  name,
  label,
  inputmode: 'decimal',
  clean: amount,
  blur: (record) => Object.assign(record, { [name]: completed(record[name] ?? '') }),
})

export const isMore = (part: Typed | undefined, total: Typed | null | undefined): boolean => Number(part || 0) > Number(total || 0)

export const shareOfSize = ({ sizes, totalSize }: CollectInfo) => ({ percent: share(sizes, totalSize ?? '') })

export const isNumeric = (value: unknown): boolean => /^\d+(\.\d+)?$/.test(String(value ?? ''))

/** Who recorded it and when. */
export const collector: Row<CollectInfo> = { kind: 'show', name: 'collectPostnName', label: '提交人' }
export const collectTime: Row<CollectInfo> = { kind: 'show', name: 'collectDate', label: '提交时间' }

/** KA stores know goods by their short names. */
export const productName = ({ prodName, abbreviation }: Pick<CollectInfo, 'prodName' | 'abbreviation'>, place?: Place) =>
  (place === 'kaStore' && abbreviation) || prodName

/** The product that the record is about. */
export const productOf = (place: Place): Row<CollectInfo> => ({
  kind: 'show',
  label: '产品',
  as: (record) => [record.prodCode, productName(record, place)].filter(Boolean).join(' '),
})
