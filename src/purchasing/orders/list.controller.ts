import { on } from '@/app/events'
import { getNowDateShortNm } from '@/app/helpers'
import { createStack, type PageStack } from '@/app/stack'
import type { Rows } from '@/forms/row'
import { BasicController, onViewChosen, type BasicScreen } from '@/lists/basic'
import { filteredList, type Filtered } from '@/records/filtered'
import { addressFilter, type AddressQuery } from '../addresses'
import type { PurchaseOrder } from './records'
import type { WizardOpener } from './wizard'

interface OrderQuery extends AddressQuery {
  orderDay: string
  orderEndDay: string
  orderCode: string
  status: string
  orderSource: string
}

export const ORDER_VIEWS = 'dmsPurchaseOrder'

export interface PurchaseOrders extends BasicScreen, WizardOpener {
  dmsPurchaseOrderNavigator: PageStack
  purchaseOrders: Filtered<PurchaseOrder, OrderQuery>
  purchaseFilters: Rows<OrderQuery>
  open(order: PurchaseOrder): void
}

/** The dealer's orders to the firm. */
export function dmsPurchaseOrderController(screen: PurchaseOrders): void {
  const stack = (screen.dmsPurchaseOrderNavigator = createStack())
  BasicController(screen)
  screen.purchaseFilters = [
    { kind: 'dates', name: 'orderDay', end: 'orderEndDay', label: '下单日期:' },
    { kind: 'text', name: 'orderCode', label: '订单编码:', placeholder: '请输入订单编码' },
    addressFilter(stack),
    { kind: 'lov', name: 'status', label: '订单状态:', lovType: 'QZ_SO_STATUS', title: '订单状态', placeholder: '请选择订单状态' },
    { kind: 'lov', name: 'orderSource', label: '订单来源:', lovType: 'QZ_SO_SOURCE', title: '订单来源', placeholder: '请选择订单来源' },
  ]
  const list = (screen.purchaseOrders = filteredList({
    path: '/dmsapp/normalOrder/queryByExamplePage',
    defaults: () => ({
      orderDay: getNowDateShortNm(-3), orderEndDay: getNowDateShortNm(3), orderCode: '', receiveAddrId: '', receiveAddrName: '', status: '', orderSource: '',
    }),
    params: () => ({ searchText: '', security: screen.security }),
  }))
  screen.open = (order) => {
    screen.purchaseOrderItem = order
    stack.pushPage('html/DMS/purchaseOrder/purchase.order.detail')
  }
  on('dmsPurchaseOrderUpdate', list.find)
  onViewChosen(screen, () => ORDER_VIEWS, list.find)
}
