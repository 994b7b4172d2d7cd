import type { Family } from '../family.ts'

/** What is counted at outlets and KA stores, and the goods that it is counted of. */
export const counts: Family = (api) => {
  const product = { kind: 'product' as const, search: ['prodName', 'prodCode', 'abbreviation'], sort: 'prodCode' }
  api.list('/qz/picker/queryPickerProds', { ...product, match: ['isEffective'] })
  api.list('/qz/product/queryByProdPage', { ...product, match: ['status', 'useStatus'] })
}
