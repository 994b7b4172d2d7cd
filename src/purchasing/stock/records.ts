/** A warehouse or van of the dealer. */
export interface Storage {
  id: string
  warehouseName?: string
  inventoryType?: string
  carNumber?: string
  acctName?: string
  prodCount?: number
}

/** How much there is of a product, of one sort: free to sell, or promised. */
export interface Balance {
  balanceName: string
  bigNum: number
  bigUnit?: string
  smallNum: number
  smallUnit?: string
}

export interface StoredProduct {
  id: string
  prodCode?: string
  prodName?: string
  balanceList?: Balance[]
}

/** A product that was moved, or counted. */
export interface Transaction {
  id: string
  storageCode?: string
  storageType?: string
  prodCode?: string
  prodName?: string
  outWarehouseName?: string
  inWarehouseName?: string
  bigNum?: number
  bigUnit?: string
  smallNum?: number
  smallUnit?: string
  created?: string
}

/** What the dealer sold to a customer on a day. */
export interface SellVolume {
  id?: string
  /** 'new' until it is uploaded. */
  dataOperationType?: string
  tradeDate?: string
  status?: string
  type?: string
  /** The customer's id. */
  accntCode?: string
  accntName?: string
  prodCode?: string
  prodName?: string
  qty?: string | number
}
