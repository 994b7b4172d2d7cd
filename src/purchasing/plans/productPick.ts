import { root } from '@/app/state'
import { filteredList, type Filtered } from '@/records/filtered'
import type { Offer } from '../offers'
import type { PlannedProduct } from './records'
import type { PlanWizard } from './wizard.controller'

/** A product that the dealer may plan. */
export type OfferedProduct = Offer & PlannedProduct

export interface PlanProductPick extends Pick<PlanWizard, 'requireOrder' | 'planLines' | 'daysOf' | 'requireGoodsPlanNewNavigator'> {
  products: Filtered<OfferedProduct, { prodName: string }>
  isPicked(row: OfferedProduct): boolean
  /** Puts the product on the plan, or takes it off. */
  toggle(row: OfferedProduct): void
}

/** Works on the lines of the wizard themselves. */
export function dmsRequireGoodsPlanProductPickController(screen: PlanProductPick): void {
  const { requireOrder: { priceListId, receiveAddrId, busType, orderDay }, planLines: lines } = screen
  const { org_id, acctId } = root.user
  screen.products = filteredList({
    path: '/dmsapp/product/freshReqProdList',
    defaults: () => ({ prodName: '' }),
    params: () => ({ attr1: priceListId, attr2: receiveAddrId, attr4: org_id, acctId, busType, orderDay }),
  })
  screen.isPicked = ({ id }) => lines.some(({ prodId }) => prodId === id)
  screen.toggle = (row) => {
    if (screen.isPicked(row)) return void lines.splice(0, lines.length, ...lines.filter(({ prodId }) => prodId !== row.id))
    const { id: prodId, prodName, prodCode, price, minUnit, prodUnit, transfer, reportPeriod } = row
    lines.push({
      prodId, prodName, prodCode, price, minUnit, prodUnit, transfer, reportPeriod, maxReqNumber: 0, minReqNumber: 0, reqNumber: 0,
      selectedFlag: false, ...screen.daysOf(row),
    })
  }
}
