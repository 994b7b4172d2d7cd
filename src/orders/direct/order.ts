import { watchEffect } from 'vue'
import { showAlert } from '@/app/alert'
import { isEmpty } from '@/app/helpers'
import type { PageStack } from '@/app/stack'
import type { PickOpener } from '@/goods/keypadPick'
import { orderCounts, sumDirect, type DirectLine } from '@/goods/orderLines'
import { carried } from '@/goods/quantities'
import { isGift, type DirectOrder } from './rules'

/** What the screens of new and of stored orders have in common. */
export interface OrderScreen extends PickOpener<DirectOrder> {
  addProduct(): void
  deleteOneOrder(line: DirectLine): unknown
  saveOrder(status: string): Promise<void>
}

export const COUNTS = orderCounts()

/** Small units that fill a big one move over to it with every step, never while a count is being typed. */
export const stepped = (line: DirectLine): void => void Object.assign(line, carried(line))

export const sumsOf = ({ orderItemList, totalPrice }: DirectOrder): [label: string, value: string][] => [
  ['订单产品数量', String(orderItemList.length)],
  ['订单合计金额', `${totalPrice}元`],
]

/** Keeps the sums of an order true, and lets goods be added on `stack`. */
export function orderController(screen: OrderScreen, stack: PageStack): void {
  const order = screen.orderItem
  screen.currentNextNavigator = stack
  watchEffect(() => (order.totalPrice = sumDirect(order.orderItemList)))
  screen.addProduct = () => {
    if (isEmpty(order.acctId)) return showAlert('请先选择下单网点信息')
    if (isEmpty(order.orderTypeVal)) return showAlert('请先选择订单类型')
    stack.pushPage(isGift(order) ? 'html/directOrder/direct.order.gift.add.product' : 'html/directOrder/direct.order.add.product')
  }
}
