import { emit, type AppEvents } from '@/app/events'
import { readNumber } from '@/app/helpers'
import type { PageStack } from '@/app/stack'
import { root } from '@/app/state'
import type { AnswerEvent } from './protocol'

type Amount = number | string

/** What the price and quantity sheet answers. A quantity of 0 takes the line away. */
export interface PriceQty {
  newprice: Amount
  qty: Amount
  /** The list price. */
  oldprice: Amount
  prodId: string
  /** The new price against the list price. */
  discount: number
  total: number
}

declare module '@/app/state' {
  interface Shared {
    ChangePriceQty_navigator: PageStack
    ChangePriceQty_model: keyof AppEvents
    ChangePriceQty_produceprice: Amount
    ChangePriceQty_newPriceField: Amount
    ChangePriceQty_newQtyField: Amount
    ChangePriceQty_prodId: string
    /** The price can be changed, not the quantity alone. */
    ChangePriceQty_priceflg: boolean
  }
}

/** Lets the user set price and quantity of a product line; the answer comes as the event. */
export function ChangePriceQtyPicker(
  stack: PageStack,
  event: AnswerEvent<PriceQty>,
  listPrice: Amount,
  price: Amount,
  qty: Amount,
  prodId: string,
  canChangePrice?: string,
): void {
  Object.assign(root, {
    ChangePriceQty_navigator: stack,
    ChangePriceQty_model: event,
    ChangePriceQty_produceprice: listPrice,
    ChangePriceQty_newPriceField: price,
    ChangePriceQty_newQtyField: qty,
    ChangePriceQty_prodId: prodId,
    ChangePriceQty_priceflg: canChangePrice === 'Y',
  })
  stack.pushPage('html/pick/change.price.qty')
}

/** Shares of the list price that are a tap away. */
export const FACTORS: [label: string, factor: number][] = [
  ['赠送', 0], ['1折', 0.1], ['2折', 0.2], ['5折', 0.5], ['6折', 0.6], ['7折', 0.7], ['8折', 0.8], ['9折', 0.9],
  ['原价', 1], ['1.1倍', 1.1], ['1.2倍', 1.2], ['1.5倍', 1.5], ['2倍', 2], ['3倍', 3], ['4倍', 4], ['5倍', 5],
]

/** The list price times a factor, to the cent. */
export const priceAt = (listPrice: Amount, factor: number): string =>
  (Math.round(Number(listPrice) * factor * 100) / 100).toFixed(2)

export interface PriceQtySheet {
  priceQtyResult: Pick<PriceQty, 'newprice' | 'qty' | 'oldprice' | 'prodId'>
  canChangePrice: boolean
  result(): PriceQty
  setFactor(factor: number): void
  confirm(): void
  back(): void
}

export function quotePriceAndQtyCtrl(screen: PriceQtySheet): void {
  const { ChangePriceQty_navigator: stack, ChangePriceQty_model: event } = root
  screen.canChangePrice = root.ChangePriceQty_priceflg
  screen.priceQtyResult = {
    newprice: root.ChangePriceQty_newPriceField,
    qty: Number(root.ChangePriceQty_newQtyField),
    oldprice: root.ChangePriceQty_produceprice,
    prodId: root.ChangePriceQty_prodId,
  }
  screen.result = () => {
    const line = screen.priceQtyResult
    // An emptied price is none, not a gift.
    const price = readNumber(line.newprice)
    return { ...line, discount: price / Number(line.oldprice), total: price * Number(line.qty) }
  }
  screen.setFactor = (factor) => {
    const line = screen.priceQtyResult
    line.newprice = priceAt(line.oldprice, factor)
  }
  screen.back = () => stack.popPage()
  screen.confirm = () => {
    emit(event, screen.result() as never)
    stack.popPage()
  }
}
