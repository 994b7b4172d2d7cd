import { watch } from 'vue'
import { showAlert } from '@/app/alert'
import { isEmpty } from '@/app/helpers'
import { createStack, type PageStack } from '@/app/stack'
import type { PageData } from '@/app/state'
import { passes } from '@/forms/checks'
import { returnTo } from '@/navigation/menus'
import { getId } from '@/services/ids'
import { savesNewOrder } from '../newOrder'
import { orderController, type OrderScreen } from './order'
import { CHECKS, forSaving, isOrdinary, newDirectOrder, renewComments, shipDateChecks, type KaStore } from './rules'
import type { DirectStores } from './stores.controller'

/** The form lies over the list of stores, or over a visit, which hands the store over. */
export type NewOrderOpener = Pick<DirectStores, 'currentNavigator'> & Partial<Pick<DirectStores, 'selectOrderDot'> & PageData<{ accntItem: KaStore } | undefined>>

export interface NewDirectOrder extends OrderScreen {
  directOrderNewNavigator: PageStack
  goAutoCreate(): void
  goHome(): void
}

const { number, type, store, goods, date, counts } = CHECKS
const NEW_ORDER = [number, type, store, goods, date, counts, ...shipDateChecks(isOrdinary)]

export function directOrderNewController(screen: NewDirectOrder & NewOrderOpener): void {
  const stack = (screen.directOrderNewNavigator = createStack())
  // Not that of a screen below.
  const visited = Object.hasOwn(screen, 'pageData') ? screen.pageData?.accntItem : undefined
  const { currentNavigator } = screen
  const save = savesNewOrder()
  screen.orderItem = newDirectOrder(visited ?? screen.selectOrderDot!, getId())
  const order = screen.orderItem
  orderController(screen, stack)
  watch(() => order.orderNum, () => void renewComments(order))
  // Gifts and goods that are sold never stand in one order.
  watch(() => order.orderMainType, () => (order.orderItemList = []), { flush: 'sync' })

  screen.goHome = () => currentNavigator.popPage()
  screen.goAutoCreate = () => {
    if (isEmpty(order.acctId)) return showAlert('请先选择下单网点信息')
    stack.pushPage('html/directOrder/direct.auto.order.add.product')
  }
  screen.deleteOneOrder = (line) => (order.orderItemList = order.orderItemList.filter((each) => each !== line))
  screen.saveOrder = async (status) => {
    if (!passes(order, NEW_ORDER)) return
    const [done, refused] = status === 'New' ? ['保存成功', '保存失败：'] : ['提交成功', '提交失败：']
    if (!(await save({ path: '/mobile/directOrder/insert', body: forSaving(order, status), done, refused, failed: '系统错误!' }))) return
    if (visited) currentNavigator.popPage()
    else returnTo('directOrder')
  }
}
