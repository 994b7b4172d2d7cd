import { watchEffect } from 'vue'
import { showAlert } from '@/app/alert'
import { root, stillOpen } from '@/app/state'
import { createStack, type PageStack } from '@/app/stack'
import type { Action } from '@/forms/actions'
import { passes } from '@/forms/checks'
import { sumDealer, sumSales, type SalesLine } from '@/goods/orderLines'
import { returnTo } from '@/navigation/menus'
import { runAction, type ServerAction } from '@/services/action'
import { runQuery } from '@/services/query'
import { EDITIONS, type EditionName } from './editions'
import { chooseGoods } from './goods'
import { answersTo, APPROVAL, askedFor, doneText, isGuide, orderChecks, type Asked, type SalesOrder } from './order'

/** What the page of a stored order reads from the list that it lies on. */
export interface OrderOpener {
  /** The row. The page works on a copy: what has not been saved is no fact of the list. */
  orderItem: SalesOrder
  security: string
}

export interface StoredOrder extends OrderOpener {
  orderItem: SalesOrder & { salesOrderItem: SalesLine[] }
  orderItemNavigator: PageStack
  ItemPageIsReadOnly: boolean
  /** Its lines could not be had. */
  hasNoLines: boolean
  actions(): Action[]
  /** The way out for an order that is under way. */
  cancels(): boolean
  deleteOneOrder(line: SalesLine): Promise<void>
  saveOrder(status: string): Promise<void>
}

/** Where the dealer sends an order that is to have this status. */
const TARGETS: Partial<Record<string, string>> = {
  New: 'submitSaveOrder',
  Submitted: 'submitSaveOrder',
  Approval: 'confirmOrder',
  Shipment: 'deliveryOrder',
  Closed: 'closeOrder',
  Canceled: 'cancelOrder',
}

/** The dealer's next step from each status. */
const NEXT: Partial<Record<string, { text: string; question: string; status: string }>> = {
  New: { text: '提交', question: '是否提交订单？', status: 'Approval' },
  Submitted: { text: '确认订单', question: '是否确认订单？', status: 'Approval' },
  Approval: { text: '发运订单', question: '是否发运订单？', status: 'Shipment' },
  Shipment: { text: '关闭订单', question: '是否关闭订单？', status: 'Closed' },
}

/** What a stored order of a shopping guide is put to approval with; one that is only saved has no `recordId`. */
const approvalOf = ({ id, primaryPostnId }: SalesOrder, status: string): Partial<SalesOrder> =>
  isGuide() && status === 'Submitted' ? { subStrUrl: APPROVAL, recordId: id, postnId: root.user.postn_id, selectUserId: primaryPostnId ?? '' } : {}

/** What tells the two homes of an order apart once it is stored. */
interface Way {
  isEditable(order: SalesOrder, security: string): boolean
  steps(order: SalesOrder): { text: string; question?: string; status: string }[]
  sum(order: SalesOrder, lines: SalesLine[]): void
  send(order: SalesOrder, status: string): ServerAction
  done(status: string): string
}

const WAYS: Record<EditionName, Way> = {
  staff: {
    isEditable: ({ orderStatus, flowStatus }, security) => orderStatus === 'New' && security === 'my' && flowStatus !== 'Running',
    steps: () => [{ text: '保存', status: 'New' }, { text: '提交', status: 'Submitted' }],
    sum: ({ orderType }, lines) => sumSales(lines, orderType),
    send: (order, status) => ({
      path: '/mobile/order/upsert', body: { ...order, ...askedFor(status as Asked), ...approvalOf(order, status) }, ...answersTo(status as Asked)
    }),
    done: (status) => doneText(status as Asked),
  },
  dealer: {
    isEditable: ({ orderStatus }) => !['Canceled', 'Closed'].includes(orderStatus),
    steps: ({ orderStatus }) => [
      ...(TARGETS[orderStatus] ? [{ text: '保存', question: '是否保存订单？', status: orderStatus }] : []),
      ...(NEXT[orderStatus] ? [NEXT[orderStatus]] : []),
    ],
    sum: sumDealer,
    send: (order, status) => ({
      path: `/dms/saleorder/${TARGETS[status]}`, body: { ...order, orderStatus: status }, refused: () => '操作失败！请检查是否网络错误', failed: '系统错误!',
    }),
    done: () => '操作成功！',
  },
}

export function storedOrderController(screen: StoredOrder, edition: EditionName): void {
  const { menu, offered } = EDITIONS[edition]
  const { isEditable, steps, sum, send, done } = WAYS[edition]
  const stack = createStack()
  const isOpen = stillOpen()
  screen.orderItem = { ...screen.orderItem, salesOrderItem: [] }
  const order = screen.orderItem
  const canEdit = isEditable(order, screen.security)
  // Before its lines are there it would be saved with new ones alone.
  Object.assign(screen, { orderItemNavigator: stack, ItemPageIsReadOnly: true, hasNoLines: false })

  async function load() {
    const failed = '查找订单行出错'
    const reply = await runQuery<SalesLine[] | null>({ path: '/mobile/orderItem/queryAll', params: { orderId: order.id }, refused: () => failed, failed })
    if (!isOpen()) return
    screen.hasNoLines = !reply
    if (!reply) return
    order.salesOrderItem = reply.result ?? []
    screen.ItemPageIsReadOnly = !canEdit
  }
  watchEffect(() => sum(order, order.salesOrderItem))
  void load()

  screen.actions = () => {
    if (screen.hasNoLines) return [{ text: '重新加载', run: load, always: true }]
    const [save, ...next] = steps(order).map(({ status, ...step }) => ({ ...step, run: () => screen.saveOrder(status) }))
    const add = { text: '添加产品', run: () => chooseGoods(offered, stack, order, order.salesOrderItem) }
    return [...(save ? [save] : []), add, ...next]
  }
  screen.cancels = () => edition === 'dealer' && !screen.ItemPageIsReadOnly && order.orderStatus !== 'New'

  screen.deleteOneOrder = async (line) => {
    const path = '/mobile/orderItem/deleteById'
    if (line.id && !(await runAction({ method: 'GET', path, body: { id: line.id }, refused: '删除失败：', failed: '系统错误!' }))) return
    order.salesOrderItem = order.salesOrderItem.filter((each) => each !== line)
  }

  screen.saveOrder = async (status) => {
    if (!passes(order, orderChecks(order.salesOrderItem))) return
    sum(order, order.salesOrderItem)
    if (!(await runAction(send(order, status)))) return
    returnTo(menu)
    showAlert(done(status))
  }
}
