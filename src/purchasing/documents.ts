import { root } from '@/app/state'

/** The head of what a dealer orders or plans. The field names are the server's. */
export interface DealerDocument {
  /** Given when the head is saved for the first time. */
  id?: string
  acctId?: string
  acctName?: string
  dataSource?: string
  dataDealer?: string
  orderSource?: string
  dataOwnerShip?: string
  marketCenter?: string
  status?: string
  receiveAddrId?: string
  receiveAddr?: string
  receiveAddrName?: string
  /** yyyy-MM-dd */
  orderDay?: string
  comments?: string
  priceListId?: string
}

/** One of the signed-in dealer's own, to his main address. */
export function freshDocument(): DealerDocument {
  const { acctId = '', acctName = '', addrId = '', priceListId = '' } = root.user
  return {
    acctId, acctName, dataSource: 'APP', dataDealer: acctId, orderSource: 'Dealer', dataOwnerShip: 'Dealer', receiveAddrId: addrId, receiveAddr: '',
    receiveAddrName: '', comments: '', priceListId,
  }
}
