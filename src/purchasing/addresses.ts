import type { PageStack } from '@/app/stack'
import type { Row } from '@/forms/row'
import type { PickerKind } from '@/pickers/pick.controller'
import { pick } from '@/pickers/protocol'

/** Where a dealer has his goods delivered. */
export interface DealerAddress {
  id: string
  /** Its id in the back office. */
  siebelId: string
  addressName: string
  /** The address as plans carry it, and as orders do. */
  addr: string
  detailAddress: string
  /** What is delivered there has the prices of this list. */
  priceListId: string
}

declare module '@/pickers/protocol' {
  interface Pickers {
    /** Null takes the caller's address away. */
    'html/DMS/purchaseOrder/address.list': Opens<DealerAddress | null>
  }
}

/** The signed-in dealer's addresses. None is marked when the list opens. */
export const dealerAddresses: PickerKind<DealerAddress> = {
  title: '收货地址列表',
  path: '/dms/pick/queryByAccntIdPage',
  searchModel: 'shippingAddressList',
  current: () => '',
  none: {},
  shows: ({ addressName, detailAddress }) => [{ text: addressName, name: true }, { text: detailAddress, icon: 'map-pin' }],
}

export interface AddressQuery {
  receiveAddrId: string
  receiveAddrName: string
}

/** Narrows a list to what goes to one address. */
export const addressFilter = (stack: PageStack, placeholder = '', label = '收货地址:'): Row<AddressQuery> => ({
  kind: 'pick',
  name: 'receiveAddrName',
  label,
  placeholder,
  async pick(query) {
    const address = await pick('html/DMS/purchaseOrder/address.list', stack, {})
    if (address !== undefined) Object.assign(query, { receiveAddrId: address?.id ?? '', receiveAddrName: address?.addressName ?? '' })
  },
})
