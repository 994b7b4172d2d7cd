import { createStack, type PageStack } from '@/app/stack'
import { root } from '@/app/state'
import type { Line } from '@/components/rowLines'
import { MathABS, price } from '@/filters'
import { StatusListController, type StatusListScreen } from '@/lists/statusList'
import { getlov } from '@/services/lov'
import { pageInfo, type PageInfo } from '@/services/page'
import type { EditionName } from './editions'
import type { OrderOpener } from './item.controller'
import type { SalesOrder } from './order'

export interface SalesOrders extends StatusListScreen, OrderOpener {
  saleOrderPageInfo: PageInfo<SalesOrder>
  orderNavigator: PageStack
}

const statusOf = ({ orderStatus }: SalesOrder) => getlov(orderStatus, 'QZ_ORDER_STATUS')

/** Badges have room for four characters: "销售退货订单" is a "退货订单". */
function typeOf({ orderType }: SalesOrder): string {
  const text = getlov(orderType, 'QZ_SALES_ORDER_TYPE') ?? ''
  return text.length === 6 ? text.slice(-4) : text
}

/** While it waits for approval a shopping guide's order stays new, as if it had never been submitted. */
const approvalOf = ({ flowStatus }: SalesOrder) => ({ text: flowStatus === 'Running' && getlov(flowStatus, 'FLOW_STATUS'), tone: 'warn' })

const placeOf = ({ address }: SalesOrder): Line => ({ text: address, icon: 'map-pin', tone: 'faint' })

export const LISTS = {
  staff: {
    page: 'html/order/order.item',
    params: () => ({}),
    lines: (order: SalesOrder): Line[] => [
      { text: order.orderNo, tags: [typeOf(order), approvalOf(order)] },
      { text: order.dotName, name: true, tags: [statusOf(order)] },
      placeOf(order),
      { text: order.createdByName, icon: 'user', tone: 'faint', end: [order.created?.slice(0, 16) ?? ''] },
    ],
  },
  dealer: {
    page: 'html/DMS/order/order.item',
    params: () => ({ acctId: root.user.acctId }),
    lines: (order: SalesOrder): Line[] => [
      { text: order.orderNo, tags: [statusOf(order), typeOf(order)] },
      { text: order.dotName, name: true, end: root.user.hidePriceFlag === 'Y' ? [] : [{ text: price(MathABS(order.afterAmount)), tone: 'strong' }] },
      placeOf(order),
      { text: order.createdByName, icon: 'user', tone: 'faint', end: [order.created ?? ''] },
    ],
  },
} as const

export function salesOrdersController(screen: SalesOrders, edition: EditionName): void {
  const { page, params } = LISTS[edition]
  screen.orderNavigator = createStack()
  screen.saleOrderPageInfo = pageInfo('/mobile/order/queryByExamplePage', {
    orderStatus: '', createdBy: root.user.id, ...params(), requiredDate: '',
  })
  StatusListController(screen, {
    currentDataVar: 'saleOrderPageInfo', currentItemDataVar: 'orderItem', currentsearchModel: 'saleOrderList',
    ItemPagePath: page, newItemPath: 'html/order/order.new',
    lovType: 'QZ_ORDER_STATUS', statusParam: 'orderStatus', dayParam: 'requiredDate',
  })
  screen.initData()
}
