import type { PageStack } from '@/app/stack'
import { pick } from '@/pickers/protocol'
import { ORDER_NUMBERS, renewComments, type DirectOrder } from './rules'

// What is chosen for the head of an order, on pages over its form. Quick entry has them under names of its own.

type NumberPage = 'html/directOrder/select.order.num' | 'html/quickRecord/quick.record.order.num'
type TypePage = 'html/directOrder/select.order.type' | 'html/quickRecord/quick.record.order.type'

export async function chooseNumber(order: DirectOrder, stack: PageStack, page: NumberPage = 'html/directOrder/select.order.num'): Promise<void> {
  const chosen = await pick(page, stack, {
    selectPickVal: order.orderNum, selectPickArr: ORDER_NUMBERS, pickTitle: '订单序号', pickRequired: true,
  })
  if (chosen) order.orderNum = chosen.val
}

export async function chooseType(order: DirectOrder, stack: PageStack, page: TypePage = 'html/directOrder/select.order.type'): Promise<void> {
  const chosen = await pick(page, stack, { currentSelectOrderType: order.orderType })
  if (!chosen) return
  const { orderTypeCode: orderType, orderTypeVal, orderMainType } = chosen
  Object.assign(order, { orderType, orderTypeVal, orderMainType })
}

/** One of the next three days. False when none was chosen. */
export async function chooseDay(order: DirectOrder, stack: PageStack): Promise<boolean> {
  const chosen = await pick('date.pick', stack, { currentSelectShip: order.shipDate })
  if (chosen) order.shipDate = chosen.date
  return Boolean(chosen)
}

export async function chooseShipDate(order: DirectOrder, stack: PageStack): Promise<void> {
  if (await chooseDay(order, stack)) await renewComments(order)
}
