import { showAlert } from '@/app/alert'
import { on } from '@/app/events'
import { createStack, type PageStack } from '@/app/stack'
import type { Envelope } from '@/services/http'
import { runQuery } from '@/services/query'
import { says } from '../answers'
import { isOver } from '../cutoff'
import { countOrderAmount } from './amounts'
import { queryLimit, querySettlements } from './queries'
import type { GiftOrder, PurchaseLine } from './records'
import { openWizard, type WizardOpener } from './wizard'

export interface OrderDetail extends WizardOpener {
  dmsPurchaseOrderDetailNavigator: PageStack
  /** Number of the order that holds the gifts. */
  giftOrderCode: string
  gotoModifyOrderPage(): Promise<void>
}

type Lines = Envelope<PurchaseLine[]> & { giftOrder?: GiftOrder | null }

/** An order as the server has it; one that the back office has not taken over yet can be changed. */
export function dmsPurchaseOrderDetailController(screen: OrderDetail): void {
  const stack = (screen.dmsPurchaseOrderDetailNavigator = createStack())
  screen.giftOrderCode = ''
  const order = () => screen.purchaseOrderItem

  async function readLines() {
    const { id, acctId } = order()
    const reply = await runQuery<PurchaseLine[], Lines>({
      path: '/dmsapp/normalOrderItem/queryOrderWithItem', params: { headId: id, acctId }, mask: false, ...says('查找订单行出错：'),
    })
    if (!reply) return
    const isOrdered = ({ itemType }: PurchaseLine) => String(itemType) === '1'
    const { orderCode = '', normalOrderItems: gifts = [] } = reply.giftOrder ?? {}
    order().normalOrderItems = reply.result.filter(isOrdered)
    order().giftItems = gifts.length ? gifts : reply.result.filter((line) => !isOrdered(line))
    screen.giftOrderCode = gifts.length ? orderCode : ''
  }
  async function readSettlements() {
    const settlements = await querySettlements(order().id!)
    if (settlements) order().settlements = settlements
  }

  screen.gotoModifyOrderPage = async () => {
    const limit = await queryLimit(order().receiveAddrId, says('前往订单修改界面失败：校验订单截至时间中出错（', undefined, '）'))
    if (limit === undefined) return
    if (isOver(limit)) return showAlert(`当前时间已经超过今日截至下单时间：${limit} ，不可修改`)
    openWizard(screen, stack, { ...order(), dataOperationType: 'update' })
  }
  on('dmsPurchaseOrderUpdate', (saved) => {
    // The news may be late, and of an order looked at before.
    if (saved.id !== order().id) return
    // The news is of the head alone. The wizard may still be at work on a copy of its own.
    screen.purchaseOrderItem = { ...order(), ...saved }
    void readLines().then(() => countOrderAmount(order()))
    // The wizard shows what the order is placed against before the server has tied it.
    void readSettlements()
  })
  void readLines()
  void readSettlements()
}
