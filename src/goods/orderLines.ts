import { readNumber } from '@/app/helpers'
import { cents, money } from './amounts'
import { WHOLE, type Count } from './counts'
import { unitText, type Counted, type GoodsLine } from './lines'
import { count, isNone, quantity, type TwoUnits } from './quantities'

// The lines of orders. Their quantities and amounts follow from the counts, here and nowhere else.

export interface OrderLine extends GoodsLine, TwoUnits {
  /** Empty until the server has given one. */
  id?: string
  prodId: string
  /** Codes of the two units. */
  prodUnit?: string
  prodSubUnit?: string
  /** Of one smallest unit. */
  price?: Count
  prodTotalAmount?: Count
  /** 'new' as long as the server hasn't seen it. */
  dataOperationType?: string
}

/** A line of an order that the firm's staff enter for a KA store. */
export interface DirectLine extends OrderLine {
  headId?: string
  orderQty?: number
  /** What is to be shipped: the quantity as it was picked. */
  shipQty?: number
  /** The amount without rounding. */
  afterAmount?: number
  orderStatus?: string
  orgId?: string
  acctId?: string
  acctType?: string
  logisBill?: string
  typeBill?: string
  descLogisBill?: string
  descTypeBill?: string
  minUnit?: string
}

/** A line of an order that a dealer supplies. */
export interface SalesLine extends OrderLine {
  orderId?: string
  /** Negative on returns. */
  qty?: number
  /** The amount at the adjusted price. */
  promoTotalAmount?: Count
  /** The dealer's price of one small unit, and of the smallest one. */
  minUnitprice?: Count
  promoPrice?: number
  /** What there is of it, in smallest units, where no more can be had. */
  stockNum?: number
  acctId?: string
  acctType?: string
}

/** The two counts of a line, for `CountedLine`. */
export const orderCounts = (rule = WHOLE): Counted<OrderLine>[] => [
  { name: 'prodNum', unit: ({ prodUnit }) => prodUnit, rule },
  { name: 'prodSubNum', unit: ({ prodSubUnit }) => prodSubUnit, rule },
]

/** "2箱3盒" */
export const countsText = (line: OrderLine): string =>
  `${count(line.prodNum)}${unitText(line.prodUnit)}${count(line.prodSubNum)}${unitText(line.prodSubUnit)}`

const priceOf = (line: OrderLine) => readNumber(line.price) || 0

/** The amount as it is, before any rounding. */
export const exactAmount = (line: OrderLine): number => priceOf(line) * quantity(line)

/** Quantities, amounts and the total: the sum of rounded lines, not the rounded sum. Without lines it is 0. */
export function sumDirect(lines: readonly DirectLine[]): string | number {
  let total = 0
  for (const line of lines) {
    line.orderQty = quantity(line)
    line.prodTotalAmount = money(exactAmount(line))
    total = cents(total + Number(line.prodTotalAmount))
  }
  return lines.length ? money(total) : 0
}

/** 'Return Sales Order' and, from vans, 'Return Car Order'. */
export const isReturn = (orderType: string | undefined): boolean => Boolean(orderType?.startsWith('Return'))
const signed = (line: SalesLine, orderType: string | undefined) => (isReturn(orderType) ? -quantity(line) : quantity(line)) + 0

/** Quantities and amounts, below 0 on returns. A price that was agreed on stays. */
export function sumSales(lines: readonly SalesLine[], orderType?: string): void {
  for (const line of lines) {
    line.qty = signed(line, orderType)
    line.prodTotalAmount = priceOf(line) * line.qty
    line.promoTotalAmount = (line.promoPrice ?? priceOf(line)) * line.qty
  }
}

export interface DealerSums {
  orderType?: string
  /** At list prices, at the dealer's own, and what lies between. */
  orderTotalAmount?: Count
  actualAmount?: Count
  rebateMoney?: Count
}

/** The price of a small unit at the list price of the smallest. */
export const smallUnitPrice = ({ price, subTransfer }: Pick<OrderLine, 'price' | 'subTransfer'>): string =>
  money(count(subTransfer, 1) * (readNumber(price) || 0))

/** The sums of an order whose prices the dealer may adjust. Its amounts stay above 0, also on returns. */
export function sumDealer(order: DealerSums, lines: readonly SalesLine[]): void {
  let [listed, actual] = [0, 0]
  for (const line of lines) {
    // Lines made from suggestions come without it, and so do those of which only the price of the smallest unit was agreed on.
    line.minUnitprice ??= smallUnitPrice({ ...line, price: line.promoPrice ?? line.price })
    line.promoPrice = (readNumber(line.minUnitprice) || 0) / count(line.subTransfer, 1)
    line.promoTotalAmount = money(line.promoPrice * quantity(line))
    line.prodTotalAmount = money(exactAmount(line))
    line.qty = signed(line, order.orderType)
    listed = cents(listed + Number(line.prodTotalAmount))
    actual = cents(actual + Number(line.promoTotalAmount))
  }
  const sums = { orderTotalAmount: listed, actualAmount: actual, rebateMoney: listed - actual }
  for (const [name, sum] of Object.entries(sums)) order[name as keyof typeof sums] = lines.length ? money(sum) : 0
}

/** Some line orders nothing. */
export const hasEmptyLine = (lines: readonly TwoUnits[]): boolean => lines.some(isNone)

/** What a picker gives: a product with its units, price and counts. */
export type Picked<L extends OrderLine> = Partial<L> & TwoUnits & { prodId: string }

/**
 * Puts picked goods into the lines of an order and answers the lines they came to. Goods that have a line already take
 * its place there, or are added to it; its id and its names stay. `fresh` gives what else a new line has.
 */
export function mergeGoods<L extends OrderLine>(
  lines: L[],
  picked: readonly Picked<L>[],
  fresh: (goods: Picked<L>, index: number) => Partial<L>,
  adds = false,
): L[] {
  const known = new Map(lines.map((line) => [line.prodId, line]))
  return picked.map((goods, index) => {
    const line = known.get(goods.prodId)
    if (line) {
      const { prodCode, prodName, abbreviation } = line
      const before: TwoUnits = adds ? { ...line } : {}
      Object.assign(line, goods, { prodCode, prodName, abbreviation }, {
        prodNum: count(before.prodNum) + count(goods.prodNum),
        prodSubNum: count(before.prodSubNum) + count(goods.prodSubNum),
      })
      return line
    }
    lines.push({ ...fresh(goods, index), ...goods, prodNum: count(goods.prodNum), prodSubNum: count(goods.prodSubNum) } as unknown as L)
    // As the list has it: changes of it are seen.
    const added = lines.at(-1)!
    known.set(goods.prodId, added)
    return added
  })
}
