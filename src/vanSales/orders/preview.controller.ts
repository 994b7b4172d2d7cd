import type { PageData } from '@/app/state'
import { runAction } from '@/services/action'
import { printAndTell } from '@/services/printing'
import type { Dashboard } from '../dashboard.controller'
import { ADMINISTRATOR, DRIVER, receipt } from './receipt'
import type { Receipt, VanOrder } from '../records'

/** What is handed over to be looked at and printed. */
interface Printed {
  orderItem: VanOrder
  /** What was paid; the empty text on account. */
  rereceiptItem: Partial<Receipt> | ''
}

declare module '@/app/pages' {
  interface Pages {
    'html/carPin/car.order.look': Printed
    'html/DMS/carPinManage/car.order.look': Printed
  }
}

export interface Preview extends PageData<Printed>, Pick<Dashboard, 'carPinNavigator' | 'currentTitle' | 'queryCarPin' | 'queryCarSalesList' | 'vanEdition'> {
  backList(): void
  printOrder(): Promise<void>
}

export function previewController(screen: Preview): void {
  const { orderItem: order } = screen.pageData

  /** The order and its preview end together. */
  screen.backList = () => {
    const { currentTitle, queryCarPin, queryCarSalesList, carPinNavigator } = screen
    carPinNavigator.popPage()
    if (currentTitle === '车销概况') void queryCarPin()
    else queryCarSalesList()
  }

  screen.printOrder = async () => {
    const { elements, page } = receipt(order, screen.vanEdition.isDriver ? DRIVER : ADMINISTRATOR)
    if (!(await printAndTell(elements, page))) return
    // Only counted: what the server says to it changes nothing.
    if (order.id) await runAction({ path: '/qz/carSalesOrder/printingTimesUpdate', body: order, mask: false, failed: '系统错误!' })
  }
}
