/** Goods on their way to one of the dealer's addresses. */
export interface ShippingOrder {
  id: string
  shippingOrderCode: string
  accntName: string
  addressName: string
  /** When they were confirmed to have arrived. */
  lastUpdated: string
  salesman: string
  arrivalStatus: string
  selectedFlag?: boolean
}

export interface ShippingLine {
  id: string
  prodCode: string
  prodName: string
  /** What was to be sent, and what was. */
  shouldSendNum: number
  sendNum: number
  minimumUnit: string
  unitPrice: number
  shouldSendMoney: number
  sendMoney: number
  wareHouse: string
}

/** A line of any order, with what that says. */
export interface SentLine extends ShippingLine, Pick<ShippingOrder, 'shippingOrderCode' | 'salesman' | 'lastUpdated'> {
  batch: string
}
