import { showAlert } from '@/app/alert'
import { deepCopy } from '@/app/helpers'
import { createStack, type PageStack } from '@/app/stack'
import { filteredList, type Filtered } from '@/records/filtered'
import { runAction } from '@/services/action'
import type { Envelope } from '@/services/http'
import { says } from '../answers'
import type { PurchaseOrders } from './list.controller'
import type { Settlement } from './records'
import { openWizard, type WizardOpener } from './wizard'

interface SettlementQuery {
  orderTypeCode: string
  activityName: string
}

export interface Settlements extends WizardOpener, Pick<PurchaseOrders, 'security'> {
  dmsCostListNavigator: PageStack
  settlements: Filtered<Settlement, SettlementQuery>
  queryOrderList(row: Settlement): void
  queryProductList(row: Settlement): void
  gotoNewCostOrder(): void
}

const PAUSE = 500

/** What the firm owes the dealer for activities: he orders for it. */
export function dmsCostListController(screen: Settlements): void {
  const stack = (screen.dmsCostListNavigator = createStack())
  screen.settlements = filteredList({
    path: '/dmsapp/settlement/queryByExamplePage',
    defaults: () => ({ orderTypeCode: '', activityName: '' }),
    params: () => ({ searchText: '', security: screen.security }),
  })

  let isClosed = false
  /** The actions of the screen share one pause after each of them. */
  const banDoubleClick = <A extends unknown[]>(action: (...args: A) => unknown) => (...args: A) => {
    if (isClosed) return
    isClosed = true
    setTimeout(() => (isClosed = false), PAUSE)
    action(...args)
  }

  screen.queryOrderList = banDoubleClick(({ id }) => stack.pushPage('html/DMS/purchaseOrder/cost.order.list', id))
  screen.queryProductList = banDoubleClick((row) => stack.pushPage('html/DMS/purchaseOrder/cost.product.limit.list', row))
  screen.gotoNewCostOrder = banDoubleClick(async () => {
    const chosen = screen.settlements.list.list.filter(({ selectedFlag }) => selectedFlag)
    if (!chosen.length) return showAlert('请选择费用小结')
    if (chosen.some(({ orderType }) => orderType !== chosen[0]!.orderType)) return showAlert('不同费用项目的线下费用不可以一起新建订单!')
    const reply = await runAction<unknown, Envelope & { checkFlag?: boolean }>({
      path: '/dmsapp/settlement/checkProd', about: screen.settlements.list, body: chosen,
      ...says('校验所选费用小结产品限制是否一致失败：', '校验所选费用小结产品限制是否一致时出错：'),
    })
    if (!reply) return
    if (!reply.checkFlag) return showAlert('选中小结的产品限制不一致，请重新选择小结！')
    openWizard(screen, stack, {}, deepCopy(chosen))
  })
}
