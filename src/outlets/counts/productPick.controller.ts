import type { PageStack } from '@/app/stack'
import { root } from '@/app/state'
import type { Product } from '@/goods/products'
import { pickController, type PickerKind, type PickScreen } from '@/pickers/pick.controller'
import type { AtAccount } from '@/records/collecting'
import { getlov } from '@/services/lov'

/** Whose visit the products are chosen in; a dealer's has its own query. */
export type Visited = 'store' | 'dealer'

export interface ProductPick extends PickScreen<Product> {
  /** Of the page that the picker lies on, which was opened with the account. */
  pageData: AtAccount
  productKind: PickerKind<Product>
  security?: string
}

function queryOf(visited: Visited, { acctId }: AtAccount['accntItem']): [path: string, params: object] {
  const { id: userId, org_id: orgId, appId } = root.user
  if (visited === 'dealer') return ['/qz/picker/queryPickerProds', { acctId }]
  if (appId === 'qz') return ['/qz/picker/queryPickerProds', { acctId, isEffective: 'Y', userId, orgId }]
  return ['/qz/product/queryByProdPage', { dotId: acctId, status: 'Active', userId, orgId }]
}

function kindOf(screen: ProductPick, visited: Visited, several: boolean): PickerKind<Product> {
  const [path, params] = queryOf(visited, screen.pageData.accntItem)
  return {
    title: '添加产品',
    path,
    params: ({ searchText }) => ({ ...params, ...(searchText !== undefined && { security: screen.security }) }),
    searchModel: 'prodListPage',
    tap: 'tick',
    ...(!several && { one: true }),
    texts: { confirm: '确定', nothing: '请选择商品' },
    shows: ({ prodCode, prodName, prodBigCategory: category, isEffective }) => [
      { text: prodCode, tags: [category !== 'null' && getlov(category, 'QZ_BIG_PRO'), isEffective === 'Y' ? '有效' : '无效'] },
      { text: prodName, name: true },
    ],
  }
}

/** Answers to whoever hears `addProduct`, and leaves the stack that it lies on. */
export function productPickController(screen: ProductPick, stack: PageStack, visited: Visited, several: boolean): void {
  screen.productKind = kindOf(screen, visited, several)
  Object.assign(root, { selectType: 'addProduct', pickNavigator: stack })
  pickController(screen, screen.productKind)
}
