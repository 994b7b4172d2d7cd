import { showAlert } from '@/app/alert'
import { isEmpty } from '@/app/helpers'
import type { PageStack } from '@/app/stack'
import { smallUnitPrice, type Picked, type SalesLine } from '@/goods/orderLines'
import type { Product } from '@/goods/products'
import { inUnitsOf, takeTicked, type OpensGoods, type TickKind } from '@/goods/tickPick'
import { pick } from '@/pickers/protocol'
import type { SalesOrder } from './order'

declare module '@/pickers/protocol' {
  interface Pickers {
    'html/order/order.add.product': OpensGoods
    'html/order/order.auto.add.product': OpensGoods
    'html/DMS/order/order.add.product': OpensGoods
    'html/DMS/order/order.auto.add.product': OpensGoods
    'html/orderOffline/order.add.product': OpensGoods
  }
}

/** What an outlet can buy, at its price. */
interface OfferedProduct extends Product {
  salePrice: number
}

/** What the server suggests to order of a product. */
interface Suggestion {
  prodId: string
  price: number
  intelligentOrderUnit?: {
    maxUnitName: string
    maxUnitCount: number
    maxUnitTransfer: number
    minUnitName: string
    minUnitCount: number
    minUnitTransfer: number
  }
}

export const goodsKinds = {
  offered: {
    title: '添加产品',
    path: '/qz/product/queryByExamplePage',
    read: ({ id, salePrice, unitList }: OfferedProduct) => ({ prodId: id, price: salePrice, ...inUnitsOf(unitList) }),
  },
  suggested: {
    title: '建议订单',
    path: '/mobile/orderItem/queryIntelligentOrderPage',
    suggests: true,
    read: ({ prodId, price, intelligentOrderUnit: unit }: Suggestion) => ({
      prodId, price,
      ...(unit && {
        prodUnit: unit.maxUnitName, prodNum: unit.maxUnitCount, transfer: unit.maxUnitTransfer,
        prodSubUnit: unit.minUnitName, prodSubNum: unit.minUnitCount, subTransfer: unit.minUnitTransfer,
      }),
    }),
  },
  /** The price list of the outlet as the phone keeps it. */
  stored: {
    title: '添加产品',
    path: '',
    local: async (outlet) => (await import('@/offline/queries')).queryPriceListItemData(outlet),
    footer: (count) => `${count}条 ,加载完毕`,
    // Its rows have the fields of lines already, and counts of their own that no one has ordered.
    read: () => ({}),
  },
} satisfies Record<string, TickKind>

type GoodsPage = 'html/order/order.add.product' | 'html/order/order.auto.add.product' | 'html/DMS/order/order.add.product' | 'html/DMS/order/order.auto.add.product'

/** What new lines have beside what is picked. */
export const freshLine = ({ acctType, acctId }: SalesOrder): Partial<SalesLine> => ({ id: '', orderId: '', acctType, acctId, dataOperationType: 'new' })

/** Lets the user choose goods and puts them into the lines. What is suggested is added to what they have. */
export async function chooseGoods(page: GoodsPage, stack: PageStack, order: SalesOrder, lines: SalesLine[]): Promise<void> {
  const { dotId } = order
  if (isEmpty(dotId)) return showAlert('请先选择下单网点信息')
  const picked = await pick(page, stack, {}, { dotId, lines })
  if (!picked) return
  const suggested = page.endsWith('auto.add.product')
  const priced = page === 'html/DMS/order/order.add.product'
  const fresh = (goods: Picked<SalesLine>) => ({ ...freshLine(order), ...(priced && { minUnitprice: smallUnitPrice(goods) }) })
  takeTicked(lines, picked, fresh, suggested)
}
