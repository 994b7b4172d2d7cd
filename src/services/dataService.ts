import { isEmpty } from '@/app/helpers'
import { readJson, removeItem, setItem } from '@/platform/storage'

/** What one screen hands to the next, for the life of the page. */
const KINDS = [
  'AccountItem', 'OptyItem', 'ProdList', 'OrderItem', 'OrderLogistics', 'TaskItem', 'ReceptionItem', 'CaseBaseItem',
  'KnowledgeItem', 'CommunityItem', 'AddressItem', 'ProductItem',
] as const

type Kind = (typeof KINDS)[number]
type Pairs = { [K in Kind as `set${K}`]: (value: unknown) => void } & { [K in Kind as `get${K}`]: () => unknown }

interface ShopCarts {
  products: unknown[]
  totalCount: number
}

const held = new Map<Kind, unknown>()
const pairs = Object.fromEntries(
  KINDS.flatMap((kind) => [
    [`set${kind}`, (value: unknown) => held.set(kind, kind === 'TaskItem' && isEmpty(value) ? {} : value)],
    [`get${kind}`, () => held.get(kind)],
  ]),
) as Pairs

const isCart = (value: unknown) => Array.isArray((value as ShopCarts | null)?.products)

export const dataService = {
  ...pairs,
  /** The cart outlives the page; without a value it is emptied. */
  setShopCarts(cart?: ShopCarts): void {
    if (cart) setItem('shopCarts', JSON.stringify(cart))
    else removeItem('shopCarts')
  },
  getShopCarts: (): ShopCarts => readJson<ShopCarts>('shopCarts', isCart) ?? { products: [], totalCount: 0 },
}
