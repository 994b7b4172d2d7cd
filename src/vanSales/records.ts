import type { Count } from '@/goods/counts'
import type { DealerSums, SalesLine } from '@/goods/orderLines'

/** Goods are sold, or given along with them. */
type ItemType = 'Sales Products' | 'Gift Products'

/** What an outlet buys from the van, or gives back to it. */
export interface VanOrder extends DealerSums {
  id: string
  orderNo?: string
  /** 'New' can be changed, 'Closed' is final. */
  orderStatus: string
  orderType: 'Car Order' | 'Return Car Order'
  /** What the products added next are. */
  prodType?: ItemType
  /** What the outlet pays: as much as the goods come to, unless the driver adjusts it. */
  afterAmount?: Count
  payMethod?: string
  checkStatus?: string
  checkedCash?: number
  uncheckedCash?: number
  isPaid?: boolean
  orderSource?: string
  primaryPostnId?: string
  requiredDate?: string
  /** The position of who made it. */
  postId?: string
  submiter?: string
  submitDate?: string
  created?: string
  createdByName?: string
  comments?: string
  dotId?: string
  dotNo?: string
  dotName?: string
  contactName?: string
  contactTel?: string
  address?: string
  acctType?: string
  priceListId?: string
  /** The dealer the outlet belongs to. */
  acctParentCode?: string
  acctParentName?: string
  /** The dealer that owns the van. */
  acctId?: string
  acctCode?: string
  acctName?: string
  /** The van. */
  repertoryId?: string
  repertoryName?: string
  carNumber?: string
  isEffective?: string
  orderItemList?: VanLine[]
  receiptNo?: string
}

/** One product, sold or given along. */
export interface VanLine extends SalesLine {
  itemType: ItemType
}

/** What a van or a warehouse has of a product, in smallest units and in both. */
export interface StockRow {
  id: string
  headId?: string
  prodId: string
  prodCode?: string
  prodName: string
  maxUnit: string
  minUnit: string
  maxTransferCount: number
  minTransferCount: number
  maxUnitNum?: number
  minUnitNum?: number
  totalNum: number
  /** The count by which it was corrected last. */
  countId?: string
  /** Of one smallest unit. */
  salePrice?: number
}

/** What an outlet has paid for an order. */
export interface Receipt {
  id: string
  /** Given by the server. */
  receiptNo: string
  storeId?: string
  storeCode?: string
  storeName?: string
  storeAddr?: string
  dealerId?: string
  dealerCode?: string
  dealerName?: string
  receiptAmount: Count
  payAmount: Count
  /** What was let off. */
  reliefAmount: Count
  payAccount: string
  receiveAccount: string
  payMethod: string
  orderId: string
}
