/*
 * Opens an order that the server already has, for the driver to change while it is new and
 * otherwise just to look at. The controller puts a copy of the order on the screen, prepares its
 * receipt, and asks for the goods and, where one is due, the payment. Editing opens up once the
 * goods have arrived. Saving is left to `vanOrderController`, which gets the path and what to do
 * afterwards; deleting a line goes to the server directly.
 */
import { shallowRef, watch } from 'vue'
import { isEmpty } from '@/app/helpers'
import { createStack } from '@/app/stack'
import { stillOpen } from '@/app/state'
import type { Rows } from '@/forms/row'
import { money } from '@/goods/amounts'
import { runAction } from '@/services/action'
import { runQuery } from '@/services/query'
import type { Dashboard } from '../dashboard.controller'
import { freshReceipt } from './newOrder.controller'
import { followGoods, vanOrderController, type VanOrderScreen } from './order.controller'
import type { Receipt, VanLine, VanOrder } from '../records'

export interface StoredVanOrder extends VanOrderScreen, Pick<Dashboard, 'vanEdition' | 'queryCarSalesList'> {
  orderRows: Rows<VanOrder>
  /** Its goods could not be had: nothing can be changed until they are there. */
  hasFailed: boolean
  isEditable(): boolean
  reload(): Promise<void>
  deleteOneOrder(line: VanLine): Promise<void>
  goCarLook(): void
}

const isNew = ({ orderStatus }: VanOrder) => orderStatus === 'New'

/**
 * The conditions get the order each time they are asked, so product type and comments close for
 * the driver as soon as the status is no longer 'New'.
 */
const rowsFor = (isDriver: boolean): Rows<VanOrder> => [
  { title: '基本信息', fold: 'open' },
  { kind: 'show', name: 'orderNo', label: '订单编号' },
  { kind: 'show', name: 'orderType', label: '订单类型', lovType: 'QZ_SALES_ORDER_TYPE' },
  { kind: 'lov', name: 'prodType', label: '产品类型', lovType: 'QZ_SALES_ORDER_PROD_TYPE', pickRequired: true, visible: (order) => isDriver && isNew(order) },
  { kind: 'show', name: 'repertoryName', label: '选择车辆' },
  { kind: 'show', name: 'dotName', label: '网点名称' },
  { kind: 'show', name: 'acctCode', label: '所属经销商编码' },
  { kind: 'show', name: 'acctName', label: '所属经销商' },
  { kind: 'show', name: 'contactName', label: '收货人' },
  { kind: 'show', name: 'contactTel', label: '联系方式' },
  { kind: 'show', name: 'address', label: '收货地址' },
  { kind: 'textarea', name: 'comments', label: '订单备注', rowNum: 3, readOnly: (order) => !isDriver || !isNew(order) },
  { kind: 'show', name: 'created', label: '新建时间', visible: (order) => !isNew(order) },
  { kind: 'show', name: 'submitDate', label: '提交时间', visible: (order) => !isNew(order) },
]

export function storedVanOrderController(screen: StoredVanOrder): void {
  const { isDriver } = screen.vanEdition
  const { carPinNavigator: below, queryCarSalesList } = screen
  const isOpen = stillOpen()
  // Pages opened from this order, such as the preview, go on this stack; `below` is the one that
  // the order itself is taken off.
  const stack = (screen.orderStack = createStack())
  // A copy: the list shows what the server has.
  screen.orderItem = { ...screen.orderItem, ...(isDriver && { prodType: 'Sales Products' as const }) }
  // Read only after the copy has been put on the screen, so that the writes below land in the copy
  // and not in the list's row.
  const order = screen.orderItem
  Object.assign(screen, { salesOrderItem: [], orderRows: rowsFor(isDriver), hasFailed: false })
  // Fixed at opening: an order that was not new then never becomes editable here.
  const startsNew = isDriver && isNew(order)
  /** Shown with positive amounts while it is edited. */
  if (isDriver && order.orderType !== 'Car Order') {
    // A return's '-90.00' goes to `money` as 90; a missing or unreadable amount goes as 0.
    for (const name of ['actualAmount', 'afterAmount'] as const) order[name] = money(Math.abs(Number(order[name]) || 0))
  }
  // The outlet's `dot` fields become the store, the `acct` fields the dealer.
  screen.cashItem = {
    ...freshReceipt(order.id), storeId: order.dotId, storeCode: order.dotNo, storeName: order.dotName, storeAddr: order.address,
    dealerId: order.acctId, dealerCode: order.acctCode, dealerName: order.acctName,
  }
  const isLoaded = shallowRef(false)
  // `isNew` is asked again because the status can change while the page is open. Without
  // `isLoaded` the order could be edited while its goods still look like an empty list.
  screen.isEditable = () => startsNew && isNew(order) && isLoaded.value

  async function readReceipt() {
    const reply = await runQuery<Receipt[]>({ path: '/qz/receipt/queryAll', params: { orderId: order.id }, mask: false })
    // No reply and an empty result both leave `receipt` undefined; the `else` below tells them
    // apart, since a failed question says nothing about the payment.
    const [receipt] = reply?.result ?? []
    if (receipt) Object.assign(order, { receiptNo: receipt.receiptNo, payMethod: receipt.payMethod })
    // Its payment got lost, and the driver has left the order since.
    else if (reply) screen.isUnpaid = isDriver
  }
  // A new order has not been paid yet, and one on account has no receipt to look for.
  if (!isNew(order) && order.payMethod !== 'Acount') void readReceipt()

  screen.reload = async () => {
    const params = { orderId: order.id, ...(order.orderType === 'Car Order' && { stockId: order.repertoryId }) }
    const reply = await runQuery<VanLine[]>({ path: '/qz/carSalesOrderItem/queryAll', params })
    // The page may have been left while the question was under way; its answer is dropped then.
    if (!isOpen()) return
    screen.hasFailed = !reply
    if (!reply) return
    const { id: orderId, acctType, acctId } = order
    // The lines get the order's id and dealer, which the order holds and the later steps can read
    // from each line.
    screen.salesOrderItem = reply.result.map((line) => ({ ...line, orderId, acctType, acctId }))
    isLoaded.value = true
    if (!startsNew) return
    // Only after the lines are in place, so the amounts are not worked out from the empty list.
    followGoods(screen)
    // Compared as a number, so '90' turning into '90.00' does not count as a change.
    watch(() => Number(order.afterAmount), () => (screen.cashItem.reliefAmount = order.rebateMoney))
  }
  void screen.reload()

  vanOrderController(screen, {
    path: '/qz/carSalesOrder/update',
    checks: [],
    saved() {
      below.popPage()
      queryCarSalesList()
    },
  })

  // A line without an id is not on the server and is simply taken off. Otherwise the server comes
  // first, and the line stays if it refuses or fails. The line is found by identity, so it must be
  // the object from `salesOrderItem`, not a copy.
  screen.deleteOneOrder = async (line) => {
    const path = '/qz/carSalesOrderItem/deleteById'
    if (!isEmpty(line.id) && !(await runAction({ method: 'GET', path, body: { id: line.id }, refused: '删除失败：', failed: '系统错误!' }))) return
    screen.salesOrderItem = screen.salesOrderItem.filter((each) => each !== line)
  }

  // The preview gets a copy with the lines as they are on screen now. Its path uses the edition's
  // folder, which has to match a route.
  screen.goCarLook = () =>
    stack.pushPage(`${screen.vanEdition.folder}/car.order.look`, {
      orderItem: { ...order, acctParentName: order.acctName, orderItemList: screen.salesOrderItem }, rereceiptItem: { receiptNo: order.receiptNo },
    })
}
