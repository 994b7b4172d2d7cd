import type { Line } from '@/components/rowLines'
import type { Count } from '@/goods/counts'
import { getlov } from '@/services/lov'

/** Goods on their way between a warehouse and a van, or a count of what is on board. */
export interface StockDocument {
  id: string
  storageCode?: string
  /** 'CAR TAKE' into the van, 'CAR OUT' back to the warehouse, 'TRANSFER', or 'CHECK', a count. */
  storageType: string
  /** 'New', 'Refer' (submitted), 'CANCEL', 'CONFIRM', 'REFUSE'; counts have none. */
  storageStatus?: string
  carId?: string
  carNumber?: string
  carCode?: string
  carName?: string
  /** The dealer. */
  acctId?: string
  acctName?: string
  ownerName?: string
  warehouseId?: string
  warehouseName?: string
  outWarehouseId?: string
  outWarehouseName?: string
  inWarehouseId?: string
  inWarehouseName?: string
  expTradingTime?: string
  explain?: string
  reason?: string
  dataDealer?: string
  dataOwnership?: string
  dataOperationType?: string
  isInventoryCheck?: string
  created?: string
  invTransferItem?: DocumentLine[]
}

/** A product and its counts: what is moved, or, on a count, what the books said and what there was. */
export interface DocumentLine {
  id: string
  headId: string
  prodId: string
  prodCode?: string
  prodName?: string
  bigUnit: string
  smallUnit: string
  bigTransfer: number
  smallTransfer: number
  bigNum: Count
  smallNum: Count
  adjustBigNum: Count
  adjustSmallNum: Count
  /** The same in smallest units. */
  minNum?: number
  adjustMinNum?: number
  transferMinNum?: number
  transferBigNum?: number
  transferSmallNum?: number
  /** What there was of it when the line was added: no more can be moved. */
  stockNum?: number
  /** Added since the screen was opened. */
  addFlag?: boolean
  dataOperationType?: string
  comments?: string
}

const TONES = { CONFIRM: 'good', REFUSE: 'bad', CANCEL: 'faint', Refer: 'main' } as const

const route = (from = '', to = '') => `从${from}到${to}`
const ROUTES: Partial<Record<string, (document: StockDocument) => string>> = {
  'CAR TAKE': ({ warehouseName, carName }) => route(warehouseName, carName),
  'CAR OUT': ({ warehouseName, carName }) => route(carName, warehouseName),
  TRANSFER: ({ outWarehouseName, inWarehouseName }) => route(outWarehouseName, inWarehouseName),
}

/** A document as its list shows it. */
export function documentLines(document: StockDocument): Line[] {
  const { storageCode, storageStatus, storageType, created, expTradingTime } = document
  const isPlanned = storageType === 'CAR TAKE' || storageType === 'CAR OUT'
  return [
    { text: storageCode, end: [{ text: getlov(storageStatus, 'QZ_OUT_STATUS'), tone: TONES[storageStatus as keyof typeof TONES] ?? 'strong' }] },
    { text: ROUTES[storageType]?.(document), name: true },
    { text: getlov(storageType, 'QZ_WH_DEAL_TYPE'), end: [(isPlanned ? expTradingTime?.slice(0, 16) : created) ?? ''] },
  ]
}
