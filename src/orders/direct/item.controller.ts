import { createStack, type PageStack } from '@/app/stack'
import { stillOpen } from '@/app/state'
import type { Action } from '@/forms/actions'
import { passes } from '@/forms/checks'
import { returnTo } from '@/navigation/menus'
import { runAction } from '@/services/action'
import { runQuery } from '@/services/query'
import type { DirectOrders } from './list.controller'
import { orderController, type OrderScreen } from './order'
import { CHECKS, forSaving, mayEdit, storedLine, submitted, type StoredLine } from './rules'

/** The row that was tapped, and the header view of its list. */
export type StoredOrderOpener = Pick<DirectOrders, 'security'>

export interface StoredDirectOrder extends OrderScreen {
  directOrderItemNavigator: PageStack
  ItemPageIsReadOnly: boolean
  /** Its lines could not be had. */
  hasNoLines: boolean
  actions(): Action[]
}

const { type, store, counts } = CHECKS

export function directOrderItemController(screen: StoredDirectOrder & StoredOrderOpener): void {
  const stack = (screen.directOrderItemNavigator = createStack())
  const isOpen = stillOpen()
  // A copy of the row: what has not been saved is no fact of the list.
  screen.orderItem = { ...screen.orderItem, orderItemList: [] }
  const order = screen.orderItem
  Object.assign(screen, { ItemPageIsReadOnly: true, hasNoLines: false })
  orderController(screen, stack)

  async function load() {
    const { id: headId, acctId, orderMainType } = order
    const failed = '查找订单行出错'
    const reply = await runQuery<StoredLine[] | null>({
      path: '/mobile/directOrderItem/queryAll', params: { headId, acctId, orderMainType }, refused: failed, failed,
    })
    if (!isOpen()) return
    screen.hasNoLines = !reply
    if (!reply) return
    order.orderItemList = (reply.result ?? []).map((row) => storedLine(row, order))
    screen.ItemPageIsReadOnly = !mayEdit(order, screen.security)
  }
  void load()

  const add = { text: '添加产品', run: () => screen.addProduct() }
  const saving = (text: string, status: () => string, question?: string): Action => ({
    text, run: () => screen.saveOrder(status()), ...(question && { question }),
  })
  const ACTIONS: Record<string, Action[]> = {
    New: [saving('保存', () => 'New'), add, saving('提交', submitted, '你确定要提交订单吗？')],
    Approve: [saving('驳回', () => 'N', '你确定要驳回订单吗？'), add, saving('同意', () => 'Y', '你确定审批通过吗？')],
  }
  screen.actions = () => (screen.hasNoLines ? [{ text: '重新加载', run: load, always: true }] : (ACTIONS[order.status] ?? []))

  screen.deleteOneOrder = async (line) => {
    if (line.dataOperationType !== 'new') {
      const path = '/mobile/directOrderItem/deleteById'
      if (!(await runAction({ method: 'GET', path, body: { id: line.id }, refused: '删除失败：', failed: '系统错误!' }))) return
    }
    order.orderItemList = order.orderItemList.filter((each) => each !== line)
  }
  screen.saveOrder = async (status) => {
    if (!passes(order, [type, store, counts])) return
    const [done, refused] = status === 'New' ? ['保存成功', '保存失败：'] : ['操作成功', '操作失败：']
    const body = forSaving(order, status)
    if (await runAction({ path: '/mobile/directOrder/update', body, done, refused, failed: '系统错误!' })) returnTo('directOrder')
  }
}
