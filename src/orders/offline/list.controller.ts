import { watchEffect } from 'vue'
import { showAlert } from '@/app/alert'
import { reasonOf } from '@/app/helpers'
import { createStack, type PageStack } from '@/app/stack'
import { root } from '@/app/state'
import type { Action } from '@/forms/actions'
import { StatusListController, type StatusListScreen } from '@/lists/statusList'
import { ORDERS } from '@/offline/kinds'
import { DOWNLOADED_AS } from '@/offline/tables'
import { pageInfo, type PageInfo } from '@/services/page'
import { store, type OfflineKind, type PhoneOrder, type Store } from './kinds'

/** The orders on this phone. Their pages lie on its stack. */
export interface OfflineOrders extends StatusListScreen {
  saleOrderPageInfo: PageInfo<PhoneOrder>
  orderItem: PhoneOrder
  orderNavigator: PageStack
  actions: Action[]
  /** Gives up what of an order was not sent, and leads back to the list. */
  discardOrder(order: PhoneOrder): Promise<void>
}

/** The first data scope, in their order of precedence, that the user's menu item offers. */
export function getSecurity(menu: string): string | undefined {
  const views = root.user.list.find(({ code }) => code === menu)?.securityMenuList ?? []
  return root.lov.APP_MENU_OAUTH?.find(({ val }) => views.some(({ securityMode }) => securityMode === val))?.val
}

export function offlineOrdersController(screen: OfflineOrders, kind: OfflineKind): void {
  const { menu, lovType, statusParam, dayParam, item, fresh, heads } = kind
  screen.orderNavigator = createStack()
  screen.saleOrderPageInfo = pageInfo('', { [statusParam]: '', [dayParam]: '' })
  StatusListController(screen, {
    title: '我的订单',
    currentDataVar: 'saleOrderPageInfo', currentItemDataVar: 'orderItem', currentsearchModel: '', ItemPagePath: item, newItemPath: fresh,
    lovType, statusParam, dayParam,
    stored: async (filter) => (await store())[heads](filter),
  })
  // The value lists of a first sign-in may still be on their way.
  watchEffect(() => (screen.security = getSecurity(menu) ?? ''))

  /** Puts the server's copies in the place of what was sent. Orders that are shown keep their lines until the new ones are there. */
  async function refresh(tell?: Parameters<Store['downDirectOrderData']>[1]): Promise<void> {
    const phone = await store()
    const { head, line } = ORDERS[kind.kind]
    const fetch = async (run: typeof kind.fetchHeads | typeof kind.fetchLines, type: string) =>
      phone[run]({ type, lastUpdated: await phone.queryDownLoadTime(type) }, tell)
    if (!(await fetch(kind.fetchHeads, DOWNLOADED_AS[head][0]))) return
    screen.initData()
    await fetch(kind.fetchLines, DOWNLOADED_AS[line][0])
  }
  const upload = async () => (await store()).uploadOrders(kind.kind, () => refresh())
  screen.actions = [{ text: '全部上传', question: '你确定要上传订单吗？', run: upload }]
  screen.discardOrder = async (order) => {
    const phone = await store()
    try {
      await phone.discardOrder(kind.kind, order)
    } catch (failure) {
      return showAlert(reasonOf(failure))
    }
    screen.orderNavigator.popPage()
    screen.reload()
    // The server may have it all the same, as it was before or from an upload without an answer.
    void refresh(phone.unlessSilence)
  }
  screen.initData()
}
