import { unitText } from '@/goods/lines'
import { orderCounts } from '@/goods/orderLines'
import type { Product } from '@/goods/products'
import { inUnitsOf, type GoodsQuestion, type TickKind, type TickRow } from '@/goods/tickPick'
import { onBoard } from '../goods'
import { pickedRule } from './moved'
import type { StockRow } from '../records'

/** Whose stock is offered: a warehouse's, a van's, or the goods that a dealer trades in. */
interface StockQuestion extends GoodsQuestion {
  headId: string
}

declare module '@/pickers/protocol' {
  interface Pickers {
    'html/carPin/inventory.add.product': Opens<TickRow[], never, never, StockQuestion>
    'html/carPin/car.select.product': Opens<TickRow[], never, never, StockQuestion>
    'html/carPin/vehicle.add.product': Opens<TickRow[], never, never, StockQuestion>
  }
}

const stock = (more: Partial<TickKind<StockRow, StockQuestion>> = {}): TickKind<StockRow, StockQuestion> => ({
  title: '添加产品',
  path: '/qz/carStock/queryAll',
  searchModel: 'inventoryProdPage',
  params: ({ headId }, searched) => ({ headId, ...searched }),
  counts: () => orderCounts().map((count) => ({ ...count, rule: pickedRule(count.name as 'prodNum') })),
  read: onBoard,
  note: ({ maxUnitNum = 0, maxUnit, minUnitNum = 0, minUnit }) => `库存数量：${maxUnitNum}${unitText(maxUnit)} ${minUnitNum}${unitText(minUnit)}`,
  ...more,
})

export const stockGoods = {
  /** Of a warehouse, to be loaded. */
  warehouse: stock({ hides: ({ totalNum }) => !(totalNum > 0) }),
  /** Of the van, to be given back: all of it, unless the driver says less. */
  van: stock({ read: (row) => ({ ...onBoard(row), prodNum: row.maxUnitNum ?? 0, prodSubNum: row.minUnitNum ?? 0 }) }),
  /** What may be found on a van although the books don't have it. */
  catalogue: {
    title: '添加产品',
    path: '/qz/product/queryByExamplePage',
    searchModel: 'vehicleProdPage',
    params: ({ headId }: StockQuestion, searched: object) => ({ dotId: headId, productLevel: '', prodBigCategory: '', prodSmCategory: '', ...searched }),
    read: ({ id, unitList }: Product) => ({ prodId: id, ...inUnitsOf(unitList) }),
  },
}
