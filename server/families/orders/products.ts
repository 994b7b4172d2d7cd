/*
 * Registers a product search and two price list queries for pickers; both price list queries are
 * built on one definition, so the same right limits what either returns.
 */
import type { Family } from '../../family.ts'
import { mayUsePriceList } from '../../rights.ts'

export const products: Family = (api) => {
  api.list('/mobile/pick/queryProduct', { kind: 'product', search: ['prodName', 'prodCode', 'abbreviation'], sort: 'prodCode' })

  const priceLists = { kind: 'priceList' as const, search: ['priceListName'], where: mayUsePriceList }
  api.list('/qz/picker/queryPickerPriceLists', { ...priceLists, filters: { acctId: 'accntId' } })
  api.list('/mobile/pick/queryMultiPriceList', { ...priceLists, match: ['accntId'] })
}
