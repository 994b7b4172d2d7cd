/** What an outlet has bought and still owes. */
export interface Receivable {
  storeId: string
  storeCode?: string
  storeName?: string
  storeAddr?: string
  parentAcctId?: string
  parentAcctName?: string
  /** The server spells it so. */
  receivabelAmount?: number | string
  receivedAmount?: number | string
  oweAmount?: number | string
}

/** Sold to an outlet, from a van or by order. */
export interface SoldOrder {
  id: string
  orderNo?: string
  orderType?: string
  orderStatus?: string
  created?: string
  submitDate?: string
  submiter?: string
  dotName?: string
  contactName?: string
  contactTel?: string
  address?: string
  comments?: string
  orderTotalAmount?: number | string
  rebateMoney?: number | string
  actualAmount?: number | string
  /** To be paid, and what of it is still open. */
  afterAmount?: number | string
  uncheckedCash?: number | string
  payMethod?: string
  receiptNo?: string
}

export interface SoldLine {
  id: string
  prodName?: string
  prodNum?: number | string
  prodUnit?: string
  prodSubNum?: number | string
  prodSubUnit?: string
  price?: number | string
  promoTotalAmount?: number | string
}

/** Money received from an outlet. */
export interface Receipt {
  id: string
  storeId?: string
  storeName?: string
  storeAddr?: string
  parentAcctId?: string | undefined
  parentAcctName?: string
  payeeName?: string
  receiptDate?: string
  /** What the outlet is credited with, what it really paid, and what it was spared. */
  receiptAmount?: number | string
  payAmount?: number | string
  reliefAmount?: number | string
  payAccount?: string
  receiveAccount?: string
  orderId?: string
  payMethod?: string
  comments?: string
  /** Given by the server. */
  receiptNo?: string
  created?: string
  dealerName?: string
}
