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
import { keep, linesOf, setLines, store, type OfflineKind, type PhoneOrder } from './kinds'

export interface OfflineOrder {
  orderItem: PhoneOrder
  /** The stack of its pickers. */
  currentNextNavigator: PageStack
  ItemPageIsReadOnly: boolean
  /** Its lines could not be read. */
  hasNoLines: boolean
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
  Object.assign(screen, { ItemPageIsReadOnly: false, hasNoLines: false })
  orderController(screen, kind, true)
  const order = screen.orderItem
  screen.deleteOneOrder = async (line) => setLines(order, kind, linesOf(order, kind).filter((each) => each !== line))
}

export function storedOrderController(screen: OfflineOrder & { security: string }, kind: OfflineKind): void {
  const isOpen = stillOpen()
  // A copy of the row: what has not been saved is no fact of the list.
  screen.orderItem = { ...screen.orderItem }
  const order = screen.orderItem
  setLines(order, kind, [])
  // Before its lines are there it would be saved with new ones alone.
  Object.assign(screen, { ItemPageIsReadOnly: true, hasNoLines: false })
  orderController(screen, kind, false)

  async function load() {
    screen.hasNoLines = false
    try {
      const lines = (await (await store())[kind.lines](order, 'hide')) as unknown as OrderLine[]
      if (!isOpen()) return
      setLines(order, kind, lines)
      screen.ItemPageIsReadOnly = !kind.mayEdit(order) || screen.security !== 'my'
    } catch (failure) {
      screen.hasNoLines = true
      showAlert(reasonOf(failure))
    }
  }
  void load()

  const { actions } = screen
  screen.actions = () => (screen.hasNoLines ? [{ text: '重新加载', run: load, always: true }] : actions())
  screen.deleteOneOrder = oneAtATime(async (line) => {
    const lines = await kind.remove(order, line)
    if (lines) setLines(order, kind, lines)
  })
}
