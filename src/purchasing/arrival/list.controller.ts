/*
 * Lists the shipping orders sent to a dealer, narrowed by date, code, address and status, and
 * opens one of them for confirmation. The selection lives as a flag on the loaded rows, where
 * opening an order looks for it. The page of the order gets the row itself as its data and later
 * replaces the list kept here.
 */
import { showAlert } from '@/app/alert'
import { getNowDateShortNm } from '@/app/helpers'
import { createStack, type PageStack } from '@/app/stack'
import { BasicController, type BasicScreen } from '@/lists/basic'
import { pick } from '@/pickers/protocol'
import { filteredList, type Filtered } from '@/records/filtered'
import type { ShippingOrder } from './records'

export interface ArrivalQuery {
  submitStartDate: string
  submitEndDate: string
  shippingOrderCode: string
  addressName: string
  /** The address's id in the back office. */
  addressId: string
  arrivalStatus: string
}

export interface ArrivalList extends BasicScreen {
  arrivalInfoNavigator: PageStack
  arrivalPageInfo: Filtered<ShippingOrder, ArrivalQuery>
  selectShippingAddress(query: ArrivalQuery): Promise<void>
  /** Selects this order alone. */
  checkArrivalStatus(order: ShippingOrder): void
  goArrivalItem(): void
}

/** Three days back and three ahead. */
export const thisWeek = () => ({ submitStartDate: getNowDateShortNm(-3), submitEndDate: getNowDateShortNm(3) })

/** What the firm has sent to the dealer, to be confirmed once it is there. */
export function arrivalInfoController(screen: ArrivalList): void {
  const stack = (screen.arrivalInfoNavigator = createStack())
  BasicController(screen)
  screen.arrivalPageInfo = filteredList({
    path: '/dms/shippingOrder/queryByExamplePage',
    // Built anew on each call, so editing a query can't change the defaults, and the dates count
    // from the day of the call.
    defaults: () => ({ ...thisWeek(), shippingOrderCode: '', addressName: '', addressId: '', arrivalStatus: '' }),
    params: () => ({ searchText: '', security: screen.security }),
  })
  screen.selectShippingAddress = async (query) => {
    const address = await pick('html/DMS/arrival/address.list', stack, { currentSelectMapping: query.addressId })
    // Undefined leaves the query untouched, while null clears both fields. Id and name are set
    // together, so the name on screen fits the id that is sent.
    if (address !== undefined) Object.assign(query, { addressId: address?.siebelId ?? '', addressName: address?.addressName ?? '' })
  }
  screen.checkArrivalStatus = (order) => {
    // Sets the flag on every loaded row, which also takes it from the order selected before.
    for (const each of screen.arrivalPageInfo.list.list) each.selectedFlag = each.id === order.id
  }
  screen.goArrivalItem = () => {
    const order = screen.arrivalPageInfo.list.list.find(({ selectedFlag }) => selectedFlag)
    if (order) stack.pushPage('html/DMS/arrival/arrival.item', order)
    else showAlert('请先选择发运单')
  }
}
