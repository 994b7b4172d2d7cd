/*
 * Sets up the screen on which a van's order is written: a fresh order and its payment, the pickers
 * that fill them, and the rows of the form. Pickers write into the one order object that the
 * watchers also follow, so amounts and goods react to each choice. Checking, sending and paying
 * are left to vanOrderController, which gets the path and the ways a new order differs. It has to
 * run after the order exists and before selectPay is extended at the end.
 */
import { watch } from 'vue'
import { showAlert } from '@/app/alert'
import { isEmpty } from '@/app/helpers'
import { createStack } from '@/app/stack'
import { root } from '@/app/state'
import type { Rows } from '@/forms/row'
import { isReturn } from '@/goods/orderLines'
import { pick } from '@/pickers/protocol'
import type { Account } from '@/services/account'
import { getId } from '@/services/ids'
import type { Dashboard } from '../dashboard.controller'
import { followGoods, minus, vanOrderController, type VanOrderScreen } from './order.controller'
import type { Receipt, VanOrder } from '../records'

export interface NewVanOrder extends VanOrderScreen, Pick<Dashboard, 'currentSelectCarInfo' | 'queryCarPin'> {
  /** Only the outlets of the van's dealer are offered. */
  carOrderAcctId: string | undefined
  orderRows: Rows<VanOrder>
}

const TYPES = [{ val: 'Car Order', name: '车销订单' }, { val: 'Return Car Order', name: '车销退货订单' }]

/**
 * Without a van id both the id and the name stay empty: the entry for all vans, with id '' and
 * name '全部', gives repertoryName '', so the user still has to choose a van. The order's own id is
 * made here because the payment refers to it before anything is saved.
 */
const freshOrder = (van: Dashboard['currentSelectCarInfo']): VanOrder => ({
  id: getId(), orderStatus: 'New', orderType: 'Car Order', prodType: 'Sales Products', postId: root.user.postn_id, submiter: root.user.name, isPaid: false,
  payMethod: 'Cash', checkStatus: 'Uncheck', orderSource: 'mobile', orderTotalAmount: 0, actualAmount: 0, afterAmount: 0, rebateMoney: 0, checkedCash: 0,
  uncheckedCash: 0, repertoryId: van?.id ?? '', repertoryName: (van?.id && van.warehouseName) || '', acctId: van?.acctId ?? '', orderNo: '',
  primaryPostnId: '', comments: '',
  dotId: '', dotNo: '', dotName: '', submitDate: '', contactName: '', contactTel: '', address: '', acctType: '', acctParentCode: '', acctParentName: '',
  priceListId: '', requiredDate: '',
})

/** A payment in the making. */
export const freshReceipt = (orderId: string): Receipt => ({
  id: '', receiptNo: '', storeId: '', storeCode: '', storeName: '', storeAddr: '', dealerId: '', dealerCode: '', dealerName: '',
  receiptAmount: '', reliefAmount: '0', payAmount: '', payAccount: '', receiveAccount: '', payMethod: 'Cash', orderId,
})

export function newVanOrderController(screen: NewVanOrder): void {
  const stack = (screen.orderStack = createStack())
  const { carPinNavigator: below, queryCarPin } = screen
  screen.orderItem = freshOrder(screen.currentSelectCarInfo)
  Object.assign(screen, { salesOrderItem: [], cashItem: freshReceipt(screen.orderItem.id) })
  // Watchers, pickers and `paid` below hold on to this object. Change its fields; putting another
  // into screen.orderItem would leave them with the old one.
  const order = screen.orderItem
  // Reads the order and its goods at once, so both must be set by now.
  followGoods(screen)
  // Goods sold come from the van's stock and goods taken back from the product list, so lines of
  // one type don't serve the other. This runs after the change, not in the same step: goods added
  // in between are lost.
  watch(() => order.orderType, () => (screen.salesOrderItem = []))

  async function selectOrderType() {
    const type = await pick('select.pick', stack, { selectPickVal: order.orderType, selectPickArr: TYPES, pickTitle: '订单类型', pickRequired: true })
    if (type) order.orderType = type.val as VanOrder['orderType']
  }
  async function orderSelectCar() {
    const van = await pick('car.pick', stack, { currentSelectCar: order.repertoryId })
    // Leaving the picker or choosing the same van again changes nothing.
    if (van && van.id !== order.repertoryId) Object.assign(order, { repertoryId: van.id, repertoryName: van.carNumber, acctId: van.acctId ?? '' })
  }
  async function orderSelectDot() {
    if (isEmpty(order.repertoryId)) return showAlert('请选择车辆')
    // Taken from the order at each opening, so a van chosen in the meantime counts.
    screen.carOrderAcctId = order.acctId
    const outlet = (await pick('dot.pick', stack, { currentSelectDot: order.dotId }, { security: 'my' })) as Account | null | undefined
    // The same outlet again must not reach takeOutlet, which would empty the goods.
    if (outlet && outlet.id !== order.dotId) takeOutlet(outlet)
  }
  // Fills the order and its payment together, so that both name the same outlet. The goods go,
  // because they were looked up for the former one.
  function takeOutlet(outlet: Account) {
    const { id, acctCode, acctName, acctParentId, acctParentCode, acctParentName } = outlet
    // Parts of the address that are missing join as nothing: province 'A', no city, district 'B'
    // and street 'C' give 'ABC'.
    Object.assign(order, {
      dotId: id, dotNo: acctCode, dotName: acctName, contactName: outlet.fstContactName, contactTel: outlet.fstContactPhone,
      address: [outlet.province, outlet.city, outlet.district, outlet.address].join(''), acctType: outlet.acctType, priceListId: outlet.priceListId,
      acctParentCode, acctParentName,
    })
    Object.assign(screen.cashItem, {
      storeId: id, storeCode: acctCode, storeName: acctName, storeAddr: outlet.address, dealerId: acctParentId, dealerCode: acctParentCode, dealerName: acctParentName,
    })
    screen.salesOrderItem = []
  }

  screen.orderRows = [
    { title: '基本信息', fold: 'open' },
    { kind: 'pick', name: 'orderType', label: '订单类型', lovType: 'QZ_SALES_ORDER_TYPE', placeholder: '请选择订单类型', pick: selectOrderType },
    { kind: 'lov', name: 'prodType', label: '产品类型', lovType: 'QZ_SALES_ORDER_PROD_TYPE', placeholder: '请选择订单类型', pickRequired: true },
    { kind: 'pick', name: 'repertoryName', label: '选择车辆', placeholder: '请选择车辆', pick: orderSelectCar },
    { kind: 'pick', name: 'dotName', label: '网点名称', placeholder: '请选择网点', pick: orderSelectDot },
    { kind: 'show', name: 'acctParentCode', label: '所属经销商编码' },
    { kind: 'show', name: 'acctParentName', label: '所属经销商' },
    { kind: 'show', name: 'contactName', label: '收货人' },
    { kind: 'show', name: 'contactTel', label: '联系方式' },
    { kind: 'show', name: 'address', label: '收货地址' },
    { kind: 'textarea', name: 'comments', label: '订单备注', rowNum: 3, placeholder: '请填写订单说明' },
  ]

  vanOrderController(screen, {
    path: '/qz/carSalesOrder/insert',
    checks: [
      { field: 'dotName', wrong: ({ dotId }) => isEmpty(dotId), text: '请选择网点' },
      { field: 'repertoryName', wrong: ({ repertoryId }) => isEmpty(repertoryId), text: '请选择车辆' },
    ],
    complete: ({ orderType }) => (isReturn(orderType) ? { isEffective: 'Y' } : {}),
    // Money that the outlet gets back.
    paid: (receipt) => ({
      ...receipt,
      ...(isReturn(order.orderType) && { reliefAmount: minus(receipt.reliefAmount), payMethod: receipt.payMethod === 'Cash' ? 'Refund' : receipt.payMethod })
    }),
    // Closes this screen on the stack of the dashboard, not on the order's own, and doesn't wait
    // for the stock to load.
    saved() {
      below.popPage()
      void queryCarPin()
    },
  })
  const { selectPay } = screen
  // The shared selectPay sets the method of the order alone. The payment has its own, which is the
  // one sent with the receipt, so both are set here.
  screen.selectPay = (method) => {
    selectPay(method)
    screen.cashItem.payMethod = method
    if (method === 'Cash') order.checkStatus = 'Checked'
  }
}
