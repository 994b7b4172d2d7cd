import { showAlert } from '@/app/alert'
import { readNumber } from '@/app/helpers'
import { root } from '@/app/state'
import type { CartLine } from '@/goods/products'
import { readJson, removeItem, setItem } from '@/platform/storage'
import type { CatalogueProduct } from './product'

// What the phone itself keeps of products: the shopping cart and the user's favourites.

declare module '@/app/state' {
  interface Shared {
    /** Lines in the cart. */
    shopCartProductNum: number
  }
}

const CART = 'PXA_SHOP_CART_LIST'
const FAVOURITES = 'Quor_product_json_string'

/** A picture that was never sent stays out: a few of them would fill the storage. */
const withoutPictures = (_name: string, value: unknown) => (typeof value === 'string' && value.startsWith('data:') ? '' : value)

function keep(key: typeof CART | typeof FAVOURITES, records: readonly object[]): boolean {
  const isKept = setItem(key, JSON.stringify(records, withoutPictures))
  if (!isKept) showAlert('手机存储空间不足，请清理后重试！')
  return isKept
}

export function readCart(): CartLine[] {
  const lines = readJson<CartLine[]>(CART, Array.isArray) ?? []
  root.shopCartProductNum = lines.length
  return lines
}

/** False when there is no room for it; the user has been told. */
export function keepCart(lines: readonly CartLine[]): boolean {
  const isKept = keep(CART, lines)
  if (isKept) root.shopCartProductNum = lines.length
  return isKept
}

/** One more of the product. It keeps the price at which it was first put there. */
export function addToCart(product: CatalogueProduct): boolean {
  const lines = readCart()
  const line = lines.find(({ id }) => id === product.id)
  if (line) line.qty = (readNumber(line.qty) || 0) + 1
  else lines.push({ ...product, qty: 1, proPrice: product.promoPrice } as CartLine)
  return keepCart(lines)
}

/** As they were when they were marked. */
export const readFavourites = (): CatalogueProduct[] => readJson<CatalogueProduct[]>(FAVOURITES, Array.isArray) ?? []

/** False when there is no room for one more. */
export function keepFavourite(product: CatalogueProduct, isFavourite: boolean): boolean {
  const products = readFavourites()
  if (isFavourite) return keep(FAVOURITES, [...products, product])
  const rest = products.filter(({ id }) => id !== product.id)
  if (rest.length) return keep(FAVOURITES, rest)
  removeItem(FAVOURITES)
  return true
}
