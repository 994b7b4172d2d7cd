import { readNumber } from '@/app/helpers'
import type { PriceQty } from '@/pickers/priceQty'
import { totalOf } from '@/pickers/quantities'
import type { QuantityRow } from '@/pickers/rows'

/** A product on a document that isn't an order yet: counted in one unit, at a price of its own. */
export interface ProductLine {
  prodId: string
  qty: number | string
  prodName: string
  prodCode: string
  /** The list price, and the one that holds here. */
  price?: number | string
  promoPrice?: number | string
  amount: string
  comments: string
}

/** Puts picked products into the lines. A product that has one keeps its price; `owner` is the field that ties a new line to its document. */
export function takeProducts<L extends ProductLine>(lines: L[], picked: readonly QuantityRow[], owner: Omit<L, keyof ProductLine>): void {
  for (const { id: prodId, qty = '', prodName, prodCode, price, promoPrice } of picked) {
    const line = lines.find((each) => each.prodId === prodId)
    if (line) line.qty = qty
    else lines.push({ ...owner, prodId, qty, prodName, prodCode, price, promoPrice, amount: '', comments: '' } as unknown as L)
  }
}

/** Takes over what the price and quantity sheet answers: none of a product removes its line. */
export function takePriceQty(lines: ProductLine[], { prodId, newprice, qty }: Pick<PriceQty, 'prodId' | 'newprice' | 'qty'>): void {
  const at = lines.findIndex((line) => line.prodId === prodId)
  if (!prodId || at < 0) return
  if (Number(qty) === 0) lines.splice(at, 1)
  else Object.assign(lines[at]!, { promoPrice: newprice, qty })
}

/** What the lines come to; not a number where one that counts has no price. */
export const linesTotal = (lines: readonly ProductLine[]): number =>
  lines.some(({ qty, promoPrice }) => Number(qty) && Number.isNaN(readNumber(promoPrice))) ? NaN : totalOf(lines)
