import { money } from '@/goods/amounts'
import { isReturn, orderCounts, smallUnitPrice, type OrderLine } from '@/goods/orderLines'
import type { Counted } from '@/goods/lines'
import type { Product } from '@/goods/products'
import { inUnitsOf, takeTicked, type GoodsQuestion, type TickKind, type TickRow } from '@/goods/tickPick'
import { getId } from '@/services/ids'
import { limitedRule } from './orders/limits'
import type { StockRow, VanLine, VanOrder } from './records'

/** Which van and outlet the goods are for, and where they are listed. */
interface VanQuestion extends GoodsQuestion {
  repertoryId: string
  productUrl: string
  /** Smallest units of each product that are on the order as the other type: sold, or given along. */
  others: Record<string, number>
}

declare module '@/pickers/protocol' {
  interface Pickers {
    'html/carPin/add.product': Opens<TickRow[], never, never, VanQuestion>
  }
}

/** A product on board with its stock in smallest units. */
export const onBoard = (row: StockRow): Partial<TickRow> => ({
  prodId: row.prodId, prodUnit: row.maxUnit, transfer: row.maxTransferCount, prodSubUnit: row.minUnit, subTransfer: row.minTransferCount,
  stockNum: row.totalNum, price: row.salePrice,
})

type Offered = StockRow | (Product & { salePrice?: number })

/** What is on board or, for goods taken back, what the firm makes. */
export const vanGoods: TickKind<Offered, VanQuestion> = {
  title: '添加产品',
  path: ({ productUrl }) => productUrl,
  searchModel: 'carProdPageList',
  params: ({ repertoryId, dotId, productUrl }) => ({ headId: repertoryId, dotId, ...(productUrl.includes('/product/') && { isEffective: 'Y' }) }),
  read: (row) => ('unitList' in row ? { prodId: row.id, price: row.salePrice, ...inUnitsOf(row.unitList) } : onBoard(row as StockRow)),
  counts: ({ others }) => limitedCounts(({ prodId }) => others[prodId] ?? 0),
}

/** Counts that stop at what there is; `other` is what is taken of it elsewhere. */
const limitedCounts = (other: (line: OrderLine) => number): Counted<OrderLine>[] =>
  orderCounts().map((count) => ({ ...count, rule: (line) => limitedRule(line, count.name as 'prodNum', other(line)) }))

/** Lets the picker know the order: the lines of the type that is being added, and how much the other type takes. */
export function askFor(order: VanOrder, lines: readonly VanLine[]): VanQuestion {
  const of = (same: boolean) => lines.filter(({ itemType }) => (itemType === order.prodType) === same)
  return {
    repertoryId: order.repertoryId!, dotId: order.dotId!, lines: of(true),
    others: Object.fromEntries(of(false).map(({ prodId, qty }) => [prodId, Math.abs(qty ?? 0)])),
    productUrl: isReturn(order.orderType) ? '/qz/product/queryByExamplePage' : '/qz/carStock/queryAll',
  }
}

/** Puts the chosen goods into the order, as what is sold or as what is given along: those cost nothing. */
export function takeGoods(order: VanOrder, lines: VanLine[], rows: readonly TickRow[]): void {
  const itemType = order.prodType ?? 'Sales Products'
  const same = lines.filter((line) => line.itemType === itemType)
  const before = same.length
  const known = new Set(same.map(({ prodId }) => prodId))
  // The first goods of an order, and all that are taken back, come at whole cents.
  const rounds = !lines.length || isReturn(order.orderType)
  const priceOf = ({ prodId, price }: TickRow) => (itemType === 'Gift Products' ? 0 : rounds && !known.has(prodId) ? money(price) : price)
  const priced = rows.map((row) => ({ ...row, price: priceOf(row) }))
  takeTicked(same, priced, (goods) => ({
    id: getId(), orderId: order.id, itemType, minUnitprice: smallUnitPrice(goods), acctType: order.acctType, acctId: order.acctId, dataOperationType: 'new',
  }) as Partial<VanLine>)
  lines.push(...same.slice(before))
}
