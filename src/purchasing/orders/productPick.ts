import { root } from '@/app/state'
import { filteredList, type Filtered } from '@/records/filtered'
import type { Offer } from '../offers'
import { countOrderAmount } from './amounts'
import type { PurchaseLine } from './records'
import type { PurchaseWizard } from './wizard.controller'

interface OfferedProduct extends Offer {
  siebelId: string
}

export interface ProductPick extends Pick<PurchaseWizard, 'purchaseOrderItem' | 'dmsPurchaseOrderNewNavigator'> {
  products: Filtered<OfferedProduct, { prodName: string }>
  isPicked(row: OfferedProduct): boolean
  /** Puts the product on the order, or takes it off. */
  toggle(row: OfferedProduct): void
}

/** Works on the order of the wizard itself. */
export function dmsPurchaseOrderProductPickController(screen: ProductPick): void {
  const order = screen.purchaseOrderItem
  const { priceListId, orderDay } = order
  const lines = () => (order.normalOrderItems ??= [])
  screen.products = filteredList({
    path: '/dmsapp/product/partnerOrderProdList',
    defaults: () => ({ prodName: '' }),
    params: () => ({ attr1: priceListId, attr4: priceListId, acctId: root.user.acctId, attr3: 'order', orderDay }),
  })

  const fresh = ({ id, siebelId, prodName, price, minUnit, prodUnit, transfer }: OfferedProduct): PurchaseLine => ({
    headId: order.id!, prodId: id, siebelProdId: siebelId, prodName, acctId: order.acctId!, status: 'New', qty: 0, beforeAmount: 0, afterAmount: 0, minQty: 0,
    itemType: 1, basePrice: price, discount: price, selectedFlag: false, minUnit, prodUnit, transfer, dataSource: 'APP',
  })
  screen.isPicked = ({ id }) => lines().some(({ prodId }) => prodId === id)
  screen.toggle = (row) => {
    order.normalOrderItems = screen.isPicked(row) ? lines().filter(({ prodId }) => prodId !== row.id) : [...lines(), fresh(row)]
    countOrderAmount(order)
  }
}
