import { root } from '@/app/state'
import type { PickerKind } from './pick.controller'
import type { QuantityRow } from './rows'

const whole = (qty: QuantityRow['qty']) => Math.trunc(Number(qty)) || 0
const inCents = (price: QuantityRow['promoPrice']) => Math.round(Number(Number(price ?? 0).toFixed(2)) * 100) || 0

export const stepped = (qty: QuantityRow['qty'], by: 1 | -1): number => Math.max(0, whole(qty) + by)

/** What the chosen quantities cost. Prices are rounded before they are multiplied. */
export const totalOf = (rows: readonly Pick<QuantityRow, 'qty' | 'promoPrice'>[]): number =>
  rows.reduce((sum, { qty, promoPrice }) => sum + inCents(promoPrice) * whole(qty), 0) / 100

const common = {
  path: '/mobile/pick/queryProduct',
  shows: () => [],
  // A line of the caller's that is now at 0 is answered too, so that he takes it away.
  takes: ({ qty, isSelected }: QuantityRow) => whole(qty) > 0 || isSelected === 'Y',
}

/** Pickers of products with their quantities. */
export const quantityPickers = {
  'product.more.pick': {
    ...common,
    title: '产品列表',
    // A search looks through all products, and its rows begin at 0.
    params: ({ searchText }) => (searchText === undefined ? { accntId: root.pickListParamAccountId } : {}),
    searchModel: 'productMorePickController',
    arrived(rows, { searchText }) {
      for (const row of rows) {
        const line =
          searchText === undefined && root.currentSelectProdList?.find(({ prodId }) => String(prodId) === String(row.id))
        Object.assign(row, line ? { qty: Number(line.qty), isSelected: 'Y' } : { qty: 0 })
      }
    },
  },
  'order.pick': { ...common, title: '选择订单', searchModel: 'orderPickController', waits: true },
} satisfies Record<string, PickerKind<QuantityRow>>
