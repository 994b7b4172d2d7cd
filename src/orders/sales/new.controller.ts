import { showAlert } from '@/app/alert'
import { emit, on } from '@/app/events'
import { getNowDateShortn, isEmpty } from '@/app/helpers'
import { createStack, type PageStack } from '@/app/stack'
import { passes } from '@/forms/checks'
import { sumSales, type SalesLine } from '@/goods/orderLines'
import type { CartLine } from '@/goods/products'
import { inUnitsOf } from '@/goods/tickPick'
import { returnTo } from '@/navigation/menus'
import { pick } from '@/pickers/protocol'
import { savesNewOrder } from '../newOrder'
import { EDITIONS, type EditionName } from './editions'
import { chooseGoods, freshLine } from './goods'
import { answersTo, askedFor, doneText, newOrder, ofOutlet, orderChecks, type Asked, type SalesOrder } from './order'

declare module '@/app/events' {
  interface AppEvents {
    /** The chosen lines of the shopping cart are to become an order. */
    shopCartTurnNewOrder: CartLine[]
    /** These products of them have been ordered: the cart lets go of them. */
    shopCartGenerateOrdersSuccess: readonly string[]
    /** The server has made an order from an opportunity or a quotation. */
    optyGenerateOrderSuccess: SalesOrder
  }
}

export interface NewSalesOrder {
  orderItem: SalesOrder
  salesOrderItem: SalesLine[]
  orderNewNavigator: PageStack
  /** The order exists already, and is shown in place of the form. */
  isGenerated: boolean
  security: string
  selectOrderType(): void
  orderSelectDot(): Promise<void>
  addProduct(): Promise<void>
  goAutoCreate(): Promise<void>
  deleteOneOrder(line: SalesLine): void
  saveOrder(status: Asked): Promise<void>
}

/** The cart counts small units, or pieces where a product has none, at the price of the day on which they were put there. */
const fromCart = ({ id, prodCode, prodName, unitList, saleUnits, qty, proPrice }: CartLine) => ({
  prodId: id, prodCode, prodName, prodSubUnit: '件', ...inUnitsOf(unitList ?? saleUnits), prodNum: 0, prodSubNum: qty, price: proPrice ?? 0,
})

export function newOrderController(screen: NewSalesOrder, edition: EditionName): void {
  const { menu, types, offered, suggested } = EDITIONS[edition]
  const stack = createStack()
  const save = savesNewOrder()
  let inCart: readonly string[] = []
  Object.assign(screen, { orderItem: newOrder(getNowDateShortn(1)), salesOrderItem: [], orderNewNavigator: stack, isGenerated: false })

  screen.selectOrderType = () => stack.pushPage(types)
  screen.orderSelectDot = async () => {
    const order = screen.orderItem
    const outlet = await pick('dot.pick', stack, { currentSelectDot: order.dotId })
    if (!outlet || outlet.id === order.dotId) return
    // Goods that were there before any outlet came from the cart, and are meant for this one.
    if (!isEmpty(order.dotId)) screen.salesOrderItem = []
    Object.assign(order, ofOutlet(outlet))
  }
  screen.addProduct = () => chooseGoods(offered, stack, screen.orderItem, screen.salesOrderItem)
  screen.goAutoCreate = () => chooseGoods(suggested, stack, screen.orderItem, screen.salesOrderItem)
  screen.deleteOneOrder = (line) => void (screen.salesOrderItem = screen.salesOrderItem.filter((each) => each !== line))

  screen.saveOrder = async (status) => {
    const { orderItem: order, salesOrderItem: lines } = screen
    if (!passes(order, orderChecks(lines, true))) return
    sumSales(lines, order.orderType)
    const { acctType, acctId } = order
    const body = { ...order, ...askedFor(status), salesOrderItem: lines.map((line) => ({ ...line, acctType, acctId })) }
    if (!(await save({ path: '/mobile/order/insert', body, ...answersTo(status) }))) return
    // What was dropped is not ordered: the cart keeps it.
    if (inCart.length) emit('shopCartGenerateOrdersSuccess', inCart.filter((id) => lines.some(({ prodId }) => prodId === id)))
    returnTo(menu)
    showAlert(doneText(status))
  }

  if (edition !== 'staff') return
  on('shopCartTurnNewOrder', (products) => {
    inCart = products.map(({ id }) => id)
    screen.salesOrderItem = products.map((product) => ({ ...freshLine(screen.orderItem), ...fromCart(product) }))
  })
  on('optyGenerateOrderSuccess', (order) => Object.assign(screen, { orderItem: order, security: 'my', isGenerated: true }))
}
