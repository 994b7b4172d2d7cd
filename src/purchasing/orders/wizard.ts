import { getNowDateShortNm } from '@/app/helpers'
import type { PageStack } from '@/app/stack'
import type { User } from '@/services/auth'
import { freshDocument } from '../documents'
import type { PurchaseOrder, Settlement } from './records'

declare module '@/app/events' {
  interface AppEvents {
    /** The wizard has saved the head of this order, or was left. It comes as the server has it. */
    dmsPurchaseOrderUpdate: PurchaseOrder
  }
}

/** What the wizard reads from the screen that opens it. */
export interface WizardOpener {
  /** The order to be changed; an empty record begins a new one. */
  purchaseOrderItem: PurchaseOrder
  /** The stack that the wizard lies on. */
  pushTopNavigator: PageStack
  /** What a new activity order is placed against. */
  selectedCostList: Settlement[]
}

/** Opens the wizard over the screen. */
export function openWizard(screen: WizardOpener, stack: PageStack, order: PurchaseOrder = {}, settlements: Settlement[] = []): void {
  Object.assign(screen, { purchaseOrderItem: order, pushTopNavigator: stack, selectedCostList: settlements })
  stack.pushPage('html/DMS/purchaseOrder/purchase.order.new')
}

export const freshOrder = (): PurchaseOrder => ({
  ...freshDocument(), marketCenter: '常温', status: 'To Be Submitted', orderType: '1', orderMainType: 'Standard Order', beforeAmount: 0, afterAmount: 0,
  orderDay: getNowDateShortNm(1), settlements: [], normalOrderItems: [], dataOperationType: 'new', attr1: 'Update', attr2: 'N',
})

/** Whether the user orders goods that keep without cooling; the others are planned. */
export const ordersAmbient = ({ marketingCenter }: Pick<User, 'marketingCenter'>): boolean => marketingCenter === 'NormalSalesCenter'
