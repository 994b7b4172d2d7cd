import { watchEffect } from 'vue'
import { showAlert } from '@/app/alert'
import { oneAtATime } from '@/app/guard'
import { reasonOf } from '@/app/helpers'
import { createStack, type PageStack } from '@/app/stack'
import { stillOpen } from '@/app/state'
import type { Action } from '@/forms/actions'
import { passes } from '@/forms/checks'
import type { OrderLine } from '@/goods/orderLines'
import { returnTo } from '@/navigation/menus'
import type { OfflineOrders } from './list.controller'
import { keep, linesOf, setLines, store, type OfflineKind, type PhoneOrder } from './kinds'

export interface OfflineOrder {
  orderItem: PhoneOrder
  /** The stack of its pickers. */
  currentNextNavigator: PageStack
  ItemPageIsReadOnly: boolean
  /** Its lines could not be read. */
  hasNoLines: boolean
  /** The server doesn't have it in this form. */
  isUnsent: boolean
  actions(): Action[]
  deleteOneOrder(line: OrderLine): Promise<void>
  saveOrder(status: string): Promise<void>
}

/** What new and stored orders have in common. */
function orderController(screen: OfflineOrder, kind: OfflineKind, isNew: boolean): void {
  const order = screen.orderItem
  const stack = (screen.currentNextNavigator = createStack())
  watchEffect(() => kind.sum(order))
  screen.actions = () => [
    { text: '添加产品', run: () => kind.addGoods(order, stack) },
    { text: '保存', run: () => screen.saveOrder('New') },
  ]
  screen.saveOrder = oneAtATime(async () => {
    if (!passes(order, kind.checks(order, isNew)) || !(await keep(kind.kind, kind.saved(order)))) return
    showAlert('操作成功')
    returnTo(kind.menu)
  })
}

export function newOrderController(screen: OfflineOrder, kind: OfflineKind): void {
  // What the phone gives as an id the server knows the order by, however often it arrives.
  screen.orderItem = kind.begin(String(Date.now()), screen)
  Object.assign(screen, { ItemPageIsReadOnly: false, hasNoLines: false, isUnsent: true })
  orderController(screen, kind, true)
  const order = screen.orderItem
  screen.deleteOneOrder = async (line) => setLines(order, kind, linesOf(order, kind).filter((each) => each !== line))
}

/** What the page of an order reads from the list below it. */
export type StoredOpener = Pick<OfflineOrders, 'security' | 'discardOrder'>

export function storedOrderController(screen: OfflineOrder & StoredOpener, kind: OfflineKind): void {
  const isOpen = stillOpen()
  // A copy of the row: what has not been saved is no fact of the list.
  screen.orderItem = { ...screen.orderItem }
  const order = screen.orderItem
  setLines(order, kind, [])
  // Before its lines are there it would be saved with new ones alone.
  Object.assign(screen, { ItemPageIsReadOnly: true, hasNoLines: false, isUnsent: false })
  orderController(screen, kind, false)

  async function load() {
    screen.hasNoLines = false
    try {
      const phone = await store()
      const [lines, isUnsent] = await Promise.all([phone[kind.lines](order, 'hide'), phone.isUnsent(order)])
      if (!isOpen()) return
      setLines(order, kind, lines as unknown as OrderLine[])
      screen.isUnsent = isUnsent
      screen.ItemPageIsReadOnly = screen.security !== 'my' || kind.statusOf(order) !== 'New' || !(isUnsent || kind.mayEdit(order))
    } catch (failure) {
      screen.hasNoLines = true
      showAlert(reasonOf(failure))
    }
  }
  void load()

  const { actions } = screen
  const [text, question] = order.id === order.tempId
    ? ['删除', '该订单尚未上传，删除后无法恢复，你确定要删除吗？']
    : ['撤销修改', '联网更新后将恢复为服务器上的订单，你确定要撤销在本机的修改吗？']
  const discard: Action = { text, question, tone: 'bad', always: true, run: oneAtATime(() => screen.discardOrder(order)) }
  screen.actions = () => [
    ...(screen.isUnsent ? [discard] : []),
    ...(screen.hasNoLines ? [{ text: '重新加载', run: load, always: true }] : actions()),
  ]
  screen.deleteOneOrder = oneAtATime(async (line) => {
    const lines = await kind.remove(order, line)
    if (!lines) return
    setLines(order, kind, lines)
    screen.isUnsent = true
  })
}
