import { watch } from 'vue'
import { showAlert } from '@/app/alert'
import { isEmpty } from '@/app/helpers'
import { createStack, type PageStack } from '@/app/stack'
import { isNone } from '@/goods/quantities'
import type { DirectLine } from '@/goods/orderLines'
import { runAction } from '@/services/action'
import { getId } from '@/services/ids'
import { forSaving, newDirectOrder, renewComments, type DirectOrder } from '../direct/rules'
import type { QuickStores } from './stores.controller'

/** What is ordered under one order type. */
interface TypedLines {
  /** Given with the first save, and sent with every line: by it a repeated save makes no further order. */
  headId?: string
  /** Products that were sent, and nothing is known of them. */
  mayBeThere?: Set<string>
  orderType: string
  orderItemList: DirectLine[]
}

/** The orders of one store for one day: a head, and the goods of each type. The page of the goods lies over it. */
export interface QuickOrder {
  orderItem: DirectOrder
  fastList: TypedLines[]
  quickRecordOrderNewNavigator: PageStack
  addProduct(): void
  saveOrder(): Promise<void>
}

export function quickRecordOrderNewController(screen: QuickOrder & QuickStores): void {
  const store = screen.selectOrderDot!
  screen.quickRecordOrderNewNavigator = createStack()
  screen.orderItem = { ...newDirectOrder(store, ''), shipDate: screen.recordDate }
  screen.fastList = []
  watch(() => screen.orderItem.orderNum, () => void renewComments(screen.orderItem))

  screen.addProduct = () => {
    const { acctId, orderTypeVal } = screen.orderItem
    if (isEmpty(acctId)) return showAlert('请先选择下单网点信息')
    if (isEmpty(orderTypeVal)) return showAlert('请先选择订单类型')
    screen.quickRecordOrderNewNavigator.pushPage('html/quickRecord/quick.record.prod.list')
  }

  screen.saveOrder = async () => {
    const { orderItemList: _, ...head } = screen.orderItem
    // What was sent before may have been stored: set to 0 since, it has to go.
    const counted = screen.fastList
      .map((typed) => ({ typed, lines: typed.orderItemList.filter((line) => !isNone(line) || typed.mayBeThere?.has(line.prodId)) }))
      .filter(({ lines }) => lines.length)
    if (!counted.length) return showAlert('请添加产品')
    const { acctId, acctType } = head
    const fastList = counted.map(({ typed, lines }) => {
      const fresh = { id: '', headId: (typed.headId ??= getId()), acctId, acctType }
      const sent = lines.map((line) => ({ ...line, ...fresh, dataOperationType: isNone(line) ? 'delete' : 'new' }))
      const { totalPrice, orderItemList } = forSaving({ ...screen.orderItem, orderItemList: sent }, 'New')
      return { orderType: typed.orderType, totalPrice, orderItemList }
    })
    const body = { ...head, fastList }
    const unsure = () => counted.forEach(({ typed, lines }) => (typed.mayBeThere = new Set(lines.map(({ prodId }) => prodId))))
    const reply = await runAction({ path: '/mobile/directOrder/fastInsert', body, done: '保存成功', refused: '保存失败：', failed: '系统错误!', unsure })
    if (reply) await screen.back(store)
  }
}
