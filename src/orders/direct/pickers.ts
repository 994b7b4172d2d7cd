import { root } from '@/app/state'
import type { KeypadKind } from '@/goods/keypadPick'
import type { DirectLine } from '@/goods/orderLines'
import type { ProductUnit } from '@/goods/products'
import { BasicController, type BasicScreen } from '@/lists/basic'
import { getId } from '@/services/ids'
import type { DirectOrder } from './rules'

type Goods = Omit<DirectLine, 'id'> & { id: string }

interface PricedGoods extends Goods {
  basePrice?: number | string
  unitList?: ProductUnit[]
}

interface Suggestion extends Goods {
  intelligentOrderUnit: {
    maxUnitName: string
    maxUnitCount: number
    maxUnitTransfer: number
    minUnitName: string
    minUnitCount: number
    minUnitTransfer: number
  }
}

/** Offered to a store for a day. */
const forStore = ({ acctId, shipDate }: DirectOrder) => ({
  dotId: acctId, shipDate, acctType: 'KAStore', orgId: root.user.org_id, userId: root.user.id,
})

const fresh = (order: DirectOrder): Partial<DirectLine> => ({
  id: getId(), headId: order.id, acctId: order.acctId, acctType: order.acctType, dataOperationType: 'new',
})

/** A product whose units are not known is shown, and nothing of it can be counted. */
const UNCOUNTED = { prodUnit: undefined, prodSubUnit: undefined }

const named = ({ id, prodId, basePrice }: PricedGoods) => ({ prodId: id, figuresId: prodId, price: basePrice || 0 })

/** What the store can buy at its prices. */
export const goods: KeypadKind<DirectOrder, PricedGoods> = {
  path: '/qz/product/queryByProdPage',
  params: (order) => ({ ...forStore(order), marketingCenter: root.user.marketingCenterType }),
  read(row) {
    const [big, small] = row.unitList ?? []
    if (!big || !small) return { ...named(row), ...UNCOUNTED }
    return {
      ...named(row), prodUnit: big.unitName, transfer: big.transferCount, prodSubUnit: small.unitName, subTransfer: small.transferCount,
    }
  },
  fresh,
}

export const gifts: KeypadKind<DirectOrder, PricedGoods> = {
  path: '/qz/product/queryGiftProdPage',
  params: forStore,
  read: (row) => ({ ...named(row), ...(row.transfer ? { prodUnit: '箱', prodSubUnit: row.minUnit, subTransfer: 1 } : UNCOUNTED) }),
  fresh,
}

/** Of the menu item's first header view, whichever its list shows. */
function firstScope(): string {
  const view = { security: 'my' } as BasicScreen
  BasicController(view)
  return view.security
}

/** What the server thinks that the store will need. */
const suggestions: KeypadKind<DirectOrder, Suggestion> = {
  path: '/mobile/directOrderItem/queryIntelligentDirectOrderPage',
  params: ({ acctId, shipDate, orderType }) => ({
    acctId, shipDate, orderType, orgId: root.user.org_id, searchText: '', security: firstScope(),
  }),
  read: ({ intelligentOrderUnit: unit }) => ({
    prodUnit: unit.maxUnitName, prodNum: unit.maxUnitCount, transfer: unit.maxUnitTransfer,
    prodSubUnit: unit.minUnitName, prodSubNum: unit.minUnitCount, subTransfer: unit.minUnitTransfer,
  }),
  fresh,
  suggests: true,
}

export const SOURCES = { goods, gifts, suggestions }
