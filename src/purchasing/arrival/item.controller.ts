/*
 * Shows the lines of one shipping order and confirms its arrival. Opening the page reads the lines
 * at once, and only an open order whose lines came back can be confirmed. After a confirmation the
 * page closes itself and reloads the list beneath it, using the navigator and page info that it
 * shares with that list.
 */
import { showAlert } from '@/app/alert'
import type { PageData } from '@/app/state'
import { runAction } from '@/services/action'
import type { Envelope } from '@/services/http'
import { loaded, LOADING, queryPageInfo, type LoadState } from '@/services/page'
import { runQuery } from '@/services/query'
import type { ArrivalList } from './list.controller'
import type { ShippingLine, ShippingOrder } from './records'

export interface ArrivalItem extends PageData<ShippingOrder>, Pick<ArrivalList, 'arrivalInfoNavigator' | 'arrivalPageInfo'> {
  lines: ShippingLine[] | undefined
  count: number
  linesState: LoadState
  /** The order is still open and its lines were read: nothing is confirmed unseen. */
  canConfirm(): boolean
  getItemList(): Promise<void>
  submittedArrival(): Promise<void>
}

/** What an order has brought, to be confirmed as received. */
export function arrivalItemController(screen: ArrivalItem): void {
  const { pageData: order } = screen
  const isConfirmed = order.arrivalStatus === 'Confirmed'
  if (isConfirmed) showAlert('该发运单已被确认！')
  // Undefined means not read yet. An empty array from the server counts as read, so it does not
  // block the confirmation.
  screen.lines = undefined
  screen.canConfirm = () => !isConfirmed && Boolean(screen.lines)
  screen.getItemList = async () => {
    screen.linesState = LOADING
    const reply = await runQuery<ShippingLine[], Envelope<ShippingLine[]> & { count: number }>({
      path: '/dms/shippingOrderItem/queryAll', params: { headId: order.id }, refused: '查询失败：', failed: '操作异常',
    })
    screen.linesState = loaded(!reply)
    // A failed reading leaves lines and count as they were; after an earlier success the order can
    // still be confirmed.
    if (reply) Object.assign(screen, { lines: reply.result, count: reply.count })
  }
  screen.submittedArrival = async () => {
    if (!screen.canConfirm()) return
    const body = { ...order, shippingOrderItemList: screen.lines }
    const reply = await runAction({ path: '/dms/shippingOrder/arrivalConfirmationUpdate', body, done: '已确认到货', refused: '请求失败', failed: '请求异常' })
    // On failure the page stays open with its lines, and the user can try again.
    if (!reply) return
    screen.arrivalInfoNavigator.popPage()
    // Filters that were changed since are not asked for yet.
    screen.arrivalPageInfo.list = queryPageInfo(screen.arrivalPageInfo.list)
  }
  void screen.getItemList()
}
