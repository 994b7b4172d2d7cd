import type { DealerDocument } from '../documents'

/** What a dealer orders from the firm. */
export interface PurchaseOrder extends DealerDocument {
  /** Given once the back office has taken the order over; until then it can be changed. */
  orderCode?: string
  /** '1' for a normal order; any other is an activity order, placed against settlements. */
  orderType?: string
  orderMainType?: string
  /** By list prices, and after discount. */
  beforeAmount?: number
  afterAmount?: number
  settlements?: Settlement[]
  normalOrderItems?: PurchaseLine[]
  /** 'new' until the head has been saved. */
  dataOperationType?: 'new' | 'update'
  /** What the server is to do with the order: save its lines or submit it. */
  attr1?: 'Update' | 'Submit'
  /** 'Y': the user has agreed to a changed policy. */
  attr2?: 'N' | 'Y'
  /** Orders of gifts that the server added; the first one has them. */
  giftOrder?: GiftOrder[]
  giftItems?: PurchaseLine[]
}

export interface GiftOrder {
  orderCode?: string
  normalOrderItems?: PurchaseLine[]
}

export interface PurchaseLine {
  /** Missing until the server has stored the line. */
  id?: string
  headId?: string
  prodId: string
  siebelProdId?: string
  prodName: string
  acctId?: string
  status?: string
  /** In big units; `minQty` adds smallest ones. */
  qty: number | string
  minQty: number
  /** Smallest units in a big one. */
  transfer?: number
  minUnit: string
  prodUnit: string
  /** Per smallest unit, before and after discount. */
  basePrice: number
  discount: number
  beforeAmount: number
  afterAmount: number
  /** 1 for what was ordered, which comes back as a text; any other is a gift. */
  itemType: number | string
  selectedFlag?: boolean
  dataSource?: string
}

/** Money that the firm owes the dealer for an activity, and that he may order for. */
export interface Settlement {
  id: string
  fkSettleId: string
  activityName: string
  subjectName: string
  /** The type of the orders that it pays for. */
  orderType: string
  comments?: string
  payMoney: number
  overspendAmount: number
  /** What is left. */
  payAmount: number
  selectedFlag?: boolean
}
