import { getNowDateShortNm } from '@/app/helpers'
import type { PageStack } from '@/app/stack'
import { root } from '@/app/state'
import type { User } from '@/services/auth'
import type { PurchaseOrder, Settlement } from './records'

declare module '@/app/events' {
  interface AppEvents {
    /** The wizard has saved this order, or was left with it. */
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

export function freshOrder(): PurchaseOrder {
  const { acctId = '', acctName = '', addrId = '', priceListId = '' } = root.user
  return {
    acctId, acctName, dataSource: 'APP', dataDealer: acctId, orderSource: 'Dealer', dataOwnerShip: 'Dealer', marketCenter: '常温',
    status: 'To Be Submitted', orderType: '1', orderMainType: 'Standard Order', beforeAmount: 0, afterAmount: 0, receiveAddrId: addrId,
    receiveAddr: '', receiveAddrName: '', orderDay: getNowDateShortNm(1), comments: '', priceListId, settlements: [], normalOrderItems: [],
    dataOperationType: 'new', attr1: 'Update', attr2: 'N',
  }
}

/** Whether the user orders goods that keep without cooling; the others are planned. */
export const ordersAmbient = ({ marketingCenter }: Pick<User, 'marketingCenter'>): boolean => marketingCenter === 'NormalSalesCenter'
