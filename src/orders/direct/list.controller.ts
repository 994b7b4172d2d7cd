import { createStack, type PageStack } from '@/app/stack'
import { root } from '@/app/state'
import type { Action } from '@/forms/actions'
import { StatusListController, type StatusListScreen } from '@/lists/statusList'
import { gotoMenu } from '@/navigation/menus'
import { runAction } from '@/services/action'
import { pageInfo, type PageInfo } from '@/services/page'
import type { DirectOrder } from './rules'

/** The direct orders by status. Their pages, and the stores for new ones, lie on its stack. */
export interface DirectOrders extends StatusListScreen {
  saleOrderPageInfo: PageInfo<DirectOrder>
  orderItem: DirectOrder
  directOrderNavigator: PageStack
  actions: Action[]
}

/** Positions that submit whatever they have entered at one go. */
const SUBMITTERS = ['YWY', 'YWZG', 'Sales Representative']

export function directOrderController(screen: DirectOrders): void {
  const { id: createdBy, postn_id: principalId, postnType = '', marketingCenterType: marketCenter } = root.user
  const user = { createdBy, postnType, marketCenter, principalId }
  screen.directOrderNavigator = createStack()
  screen.saleOrderPageInfo = pageInfo('/mobile/directOrder/queryByExamplePage', { ...user, status: '', orderType: '', shipDate: '' })
  StatusListController(screen, {
    currentDataVar: 'saleOrderPageInfo', currentItemDataVar: 'orderItem', currentsearchModel: 'saleOrderList',
    ItemPagePath: 'html/directOrder/direct.order.item', newItemPath: 'html/directOrder/direct.store.list',
    lovType: 'DIRECT_ORDER_STATUS', statusParam: 'status', dayParam: 'shipDate',
  })
  // Older orders are found by their day or by a search: the first page is all there is.
  screen.searchMore = () => undefined

  async function submitAll() {
    const body = { ...user, status: 'New', orderType: '', shipDate: '' }
    const refused = (reason: string) => reason
    if (
      await runAction({ path: '/mobile/directOrder/upsert', about: screen.saleOrderPageInfo.list, body, done: '提交成功', refused, failed: '操作异常' })
    ) screen.initData()
  }
  screen.actions = [
    { text: '查看报表', run: () => gotoMenu('forms') },
    { text: '全部提交', question: '你确定要提交全部订单吗？', run: submitAll, visible: SUBMITTERS.includes(postnType) },
  ]
  screen.initData()
}
