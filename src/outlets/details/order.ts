import { showAlert } from '@/app/alert'
import { reasonOf } from '@/app/helpers'
import type { Line } from '@/components/rowLines'
import type { Rows } from '@/forms/row'
import { shortName } from '@/goods/lines'
import { orderRows, salesOrderRows, type Order } from '@/records/orders'
import { runQuery } from '@/services/query'
import { counted } from '../collected/lines'
import type { InUnits } from '../ledger/ledgers'

export interface OrderLine {
  id: string
  prodCode?: string
  prodName?: string
  abbreviation?: string
  prodNum?: number | string
  prodUnit?: string
  prodSubNum?: number | string
  prodSubUnit?: string
  orderQtyUnit?: InUnits
}

/** Where the lines of an order come from, and what is shown of both. */
interface OrderKind {
  lines(order: Order): Promise<OrderLine[]>
  rows: Rows<Order>
  line(line: OrderLine): Line[]
}

const lineOf = (code: unknown, name: unknown, big: string, small: string): Line[] => [
  { text: code, end: [big] },
  { text: name, name: true, end: [small] },
]

async function ask(path: string, params: object): Promise<OrderLine[]> {
  const reply = await runQuery<OrderLine[]>({ path, params, refused: () => '获取详情失败', failed: '获取详情异常' })
  return reply?.result ?? []
}

/** From the phone; without those that the user has removed. */
async function kept(query: 'querySaleOrderItemData' | 'queryDirectOrderItemData', order: Order): Promise<OrderLine[]> {
  try {
    return await (await import('@/offline/queries'))[query](order, 'hide')
  } catch (failure) {
    showAlert(reasonOf(failure))
    return []
  }
}

const inTwoUnits = (name: unknown, line: OrderLine) =>
  lineOf(line.prodCode, name, counted(line.prodNum, line.prodUnit), counted(line.prodSubNum, line.prodSubUnit))

const sales: OrderKind = {
  lines: ({ id }) => ask('/mobile/orderItem/queryAll', { orderId: id }),
  rows: salesOrderRows,
  line: (line) => inTwoUnits(line.prodName, line),
}

const direct: OrderKind = {
  lines: ({ id, acctId, orderMainType }) => ask('/mobile/directOrderItem/queryAll', { headId: id, acctId, orderMainType }),
  rows: orderRows('status', 'acctNo', 'acctName', 'submitTime', 'submitter'),
  line: ({ orderQtyUnit: unit = {}, ...line }) =>
    lineOf(line.prodCode, shortName(line), counted(unit.maxUnitCount, unit.maxUnitName), counted(unit.minUnitCount, unit.minUnitName)),
}

export const orderKinds = {
  sales,
  direct,
  storedSales: { ...sales, lines: (order) => kept('querySaleOrderItemData', order) },
  storedDirect: { ...direct, lines: (order) => kept('queryDirectOrderItemData', order), line: (line) => inTwoUnits(shortName(line), line) },
} satisfies Record<string, OrderKind>
