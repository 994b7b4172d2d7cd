import { watch, watchEffect } from 'vue'
import { showAlert } from '@/app/alert'
import { oneAtATime } from '@/app/guard'
import { isEmpty } from '@/app/helpers'
import type { PageStack } from '@/app/stack'
import { passes, type Check } from '@/forms/checks'
import { money } from '@/goods/amounts'
import { amount, type Count, type CountRule } from '@/goods/counts'
import { hasEmptyLine, isReturn, orderCounts, sumDealer, type OrderLine } from '@/goods/orderLines'
import type { Counted } from '@/goods/lines'
import { quantity } from '@/goods/quantities'
import { pick } from '@/pickers/protocol'
import { runAction } from '@/services/action'
import { getId } from '@/services/ids'
import { runQuery } from '@/services/query'
import type { Dashboard } from '../dashboard.controller'
import { askFor, takeGoods } from '../goods'
import { FULL, limitedRule } from './limits'
import type { Receipt, StockRow, VanLine, VanOrder } from '../records'

// What a new and a stored order of a van have in common: its goods, its amounts, and how it is paid.

export interface VanOrderScreen extends Pick<Dashboard, 'carPinNavigator'> {
  orderItem: VanOrder
  salesOrderItem: VanLine[]
  /** The outlet's payment, sent once the order is closed. */
  cashItem: Receipt
  /** The order is closed, but its payment has not reached the server yet. */
  isUnpaid: boolean
  /** Pages of this order. */
  orderStack: PageStack
  addProduct(): Promise<void>
  selectPay(method: string): void
  saveOrder(status: 'New' | 'Closed'): Promise<void>
  leave(): void
}

/** Smallest units of the same product on the order's other line: what is given along of it, or sold. */
const elsewhere = (line: OrderLine, lines: readonly VanLine[]) =>
  lines.find(({ prodId, itemType }) => prodId === line.prodId && itemType !== (line as VanLine).itemType)?.qty ?? 0

/** Counts that stop at what is on board; typed ones may wait for the save. */
export const countsOnBoard = (lines: () => readonly VanLine[], typed: 'limited' | 'free'): Counted<OrderLine>[] =>
  orderCounts().map((count) => ({ ...count, rule: (line) => limitedRule(line, count.name as 'prodNum', elsewhere(line, lines()), typed) }))

/** Money that buttons change by one yuan, to the cent; `open` goes below 0. */
export const yuan = (open = false): CountRule => ({
  clean: (text) => amount(text) || '0',
  step(value, by) {
    const now = Number(value || 0)
    if (Number.isNaN(now)) {
      showAlert('数字输入错误')
      return value
    }
    return by < 0 && now <= 1 && !open ? 0 : money(now + by)
  },
})

/** Amounts follow the goods, and what is paid follows the amounts until the driver adjusts it. */
export function followGoods(screen: Pick<VanOrderScreen, 'orderItem' | 'salesOrderItem'>): void {
  const { orderItem: order } = screen
  const sum = () => Math.abs(Number(order.actualAmount) || 0)
  watch(sum, () => (order.afterAmount = order.actualAmount), { flush: 'sync' })
  watchEffect(() => sumDealer(order, screen.salesOrderItem))
}

/** How the two screens differ when they save. */
interface SaveKind {
  path: string
  checks: Check<VanOrder>[]
  /** What the order and its payment still need before they are sent. */
  complete?(order: VanOrder): Partial<VanOrder>
  paid?(receipt: Receipt): Receipt
  /** Closes the screen, and loads anew what lies below it. */
  saved(): void
}

const FAILED = '系统错误!'
export const minus = (value: unknown) => money(-Math.abs(Number(value) || 0))

const SHARED_CHECKS = (lines: () => VanLine[]): Check<VanOrder>[] => [
  { wrong: () => !lines().length, text: '请添加产品' },
  { wrong: ({ payMethod }) => isEmpty(payMethod), text: '请选择支付方式' },
  { wrong: () => hasEmptyLine(lines()), text: '产品单位数量不能同时为0' },
]

export function vanOrderController(screen: VanOrderScreen, { path, checks, complete, paid, saved }: SaveKind): void {
  const { orderStack: stack } = screen
  screen.isUnpaid = false
  /** A submission got no answer: its goods may have left the van already. */
  let isUnsure = false

  screen.addProduct = async () => {
    const { orderItem: order } = screen
    if (isEmpty(order.repertoryId)) return showAlert('请先选择车辆')
    if (isEmpty(order.dotId)) return showAlert('请先选择网点')
    const picked = await pick('html/carPin/add.product', stack, {}, askFor(order, screen.salesOrderItem))
    if (picked) takeGoods(order, screen.salesOrderItem, picked)
  }
  // What lies below may still show an order as new that is closed by now.
  screen.leave = () => (screen.isUnpaid ? saved() : screen.carPinNavigator.popPage())
  screen.selectPay = (method) => void (screen.orderItem.payMethod = method)

  /** What is on the van now; nothing when that can't be had. */
  async function queryCurrent(): Promise<StockRow[] | undefined> {
    const { repertoryId: headId, dotId } = screen.orderItem
    const reply = await runQuery<StockRow[]>({
      path: '/qz/carStock/queryAll', params: { headId, dotId }, refused: () => '获取数据失败', failed: '系统错误', name: 'stock to sell',
    })
    return reply?.result
  }

  /** A product that is sold and given along counts with both. */
  function isOverStock(stock: readonly StockRow[]): boolean {
    const ordered = new Map<string, number>()
    for (const line of screen.salesOrderItem) ordered.set(line.prodId, (ordered.get(line.prodId) ?? 0) + quantity(line))
    return [...ordered].some(([prodId, all]) => all > (stock.find((row) => row.prodId === prodId)?.totalNum ?? 0))
  }

  function preview(receipt: Receipt | '') {
    showAlert('提交成功!')
    stack.pushPage('html/carPin/car.order.look', { orderItem: { ...screen.orderItem, orderItemList: screen.salesOrderItem }, rereceiptItem: receipt })
  }

  /** Sends the payment of a closed order, again under the same id when it did not arrive. */
  async function pay() {
    const { orderItem: order, cashItem } = screen
    const sign = isReturn(order.orderType) ? minus : (value: unknown) => value as Count
    const amounts = { receiptAmount: sign(order.afterAmount), payAmount: sign(order.afterAmount) }
    cashItem.id ||= getId()
    const receipt = { ...cashItem, ...amounts }
    const reply = await runAction<Receipt>({ path: '/qz/receipt/insert', body: paid?.(receipt) ?? receipt, refused: () => '提交失败!', failed: FAILED })
    if (!reply) return
    screen.isUnpaid = false
    preview(reply.result)
  }

  screen.saveOrder = oneAtATime(async (status: 'New' | 'Closed') => {
    // The goods are sold already: only their payment is missing.
    if (screen.isUnpaid) return pay()
    const { orderItem: order, salesOrderItem: lines } = screen
    if (!passes(order, [...checks, ...SHARED_CHECKS(() => lines)])) return
    const stock = await queryCurrent()
    if (!stock) return
    if (!isReturn(order.orderType) && !isUnsure && isOverStock(stock)) return showAlert(FULL)
    const negative = isReturn(order.orderType) && { actualAmount: minus(order.actualAmount), afterAmount: minus(order.afterAmount) }
    // A copy: what is refused leaves the order as it is on the screen.
    const reply = await runAction<Partial<VanOrder>>({
      path, body: { ...order, ...complete?.(order), ...negative, orderItemList: lines, orderStatus: status }, refused: '提交失败：',
      failed: () => ((isUnsure ||= status === 'Closed'), FAILED),
    })
    if (!reply) return
    if (status === 'New') {
      showAlert('保存成功!')
      return saved()
    }
    const { created, submitDate, submiter, orderNo, carNumber } = reply.result
    Object.assign(order, {
      orderStatus: 'Closed', created, submitDate, submiter,
      // Told of a new order only; a stored one has them.
      orderNo: orderNo ?? order.orderNo, carNumber: carNumber ?? order.carNumber,
    })
    if (order.payMethod === 'Acount') return preview('')
    screen.isUnpaid = true
    await pay()
  }) as VanOrderScreen['saveOrder']
}
