import { showAlert } from '@/app/alert'
import { getNowDateLong1, getNowDateShortn, isEmpty } from '@/app/helpers'
import type { PageStack } from '@/app/stack'
import { root } from '@/app/state'
import { orderCounts, sumSales, type SalesLine } from '@/goods/orderLines'
import { NUMBERS } from '@/goods/quantities'
import { takeTicked } from '@/goods/tickPick'
import type { LineKeys } from '@/offline/kinds'
import { pick } from '@/pickers/protocol'
import type { Account } from '@/services/account'
import { LISTS } from '../sales/list.controller'
import { newOrder, newRows, ofOutlet, ORDER_TYPES, orderChecks, storedRows, type SalesOrder } from '../sales/order'
import { offlineKind, store } from './kinds'

interface Order extends SalesOrder {
  tempId?: string
  upd_status?: string
  salesOrderItem: SalesLine[]
}

async function chooseType(order: Order, stack: PageStack) {
  const chosen = await pick('html/orderOffline/select.order.type', stack, {
    selectPickVal: order.orderType, selectPickArr: ORDER_TYPES, pickTitle: '订单类型', pickRequired: true,
  })
  if (chosen) order.orderType = chosen.val
}

/** Another outlet has other prices: the goods go. */
async function chooseOutlet(order: Order, stack: PageStack) {
  const outlet: Account | undefined = await pick('dot.pick', stack, { currentSelectDot: order.dotId })
  if (outlet && outlet.id !== order.dotId) Object.assign(order, ofOutlet(outlet), { salesOrderItem: [] })
}

/** The phone doesn't keep at which price a line of the server was agreed on, but what it came to. */
function keepAgreed(line: SalesLine): void {
  const { id, qty, prodTotalAmount, promoTotalAmount } = line
  if (!id || !Number(qty)) return
  if (Number(promoTotalAmount) !== Number(prodTotalAmount)) line.promoPrice ??= Number(promoTotalAmount) / Number(qty)
}

/** Orders of outlets. */
export const sales = offlineKind<Order>({
  kind: 'sales',
  menu: 'order',
  lovType: 'QZ_ORDER_STATUS',
  statusParam: 'status',
  dayParam: 'requiredDate',
  item: 'html/orderOffline/order.item',
  fresh: 'html/orderOffline/order.new',
  heads: 'querySaleOrderData',
  lines: 'querySaleOrderItemData',
  fetchHeads: 'downSaleOrderData',
  fetchLines: 'downSaleOrderItemData',

  shows: LISTS.staff.lines,
  newRows: (stack) => newRows((order) => chooseType(order as Order, stack), (order) => chooseOutlet(order as Order, stack)),
  storedRows: () => storedRows(false),
  hasStatusFromStart: true,
  counts: orderCounts(NUMBERS),
  full: true,

  begin: (id) => ({ ...newOrder(getNowDateShortn(1)), id, tempId: id, createdByName: root.user.name, salesOrderItem: [] }),
  statusOf: ({ orderStatus }) => orderStatus,
  mayEdit: () => true,
  checks: ({ salesOrderItem }, isNew) => orderChecks(salesOrderItem, isNew),
  sum({ salesOrderItem, orderType }) {
    salesOrderItem.forEach(keepAgreed)
    sumSales(salesOrderItem, orderType)
  },
  async addGoods({ id: orderId, tempId: tempOrderId, dotId, salesOrderItem: lines }, stack) {
    if (isEmpty(dotId)) return showAlert('请先选择下单网点信息')
    const picked = await pick('html/orderOffline/order.add.product', stack, {}, { dotId, lines })
    if (picked) takeTicked(lines, picked, (_, at) => ({ id: '', tempId: `${Date.now()}${at}`, orderId, tempOrderId, dataOperationType: 'new' }))
  },
  // Saved again it belongs to today's orders, whenever it was begun.
  saved: (order) => ({ ...order, orderStatus: 'New', upd_status: 'N', created: getNowDateLong1() }),
  async remove({ salesOrderItem }, line) {
    const { deleteSaleOrderItemData } = await store()
    if (await deleteSaleOrderItemData(line as LineKeys)) return salesOrderItem.filter((each) => each !== line)
    showAlert('删除失败')
    return undefined
  },
})
