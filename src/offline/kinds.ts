import type { Table } from './tables'

/** The two kinds of orders that are taken offline, and where they differ. */
export const ORDERS = {
  direct: {
    head: 'pxa_direct_order',
    line: 'pxa_direct_order_item',
    /** Columns by which a line points to its head: to the `id` and to the `tempId`. */
    lineHead: 'headId',
    lineTempHead: 'tempHeadId',
    /** The mark of a line that the upload deletes on the server. */
    deleted: 'del',
    account: 'acctId',
    accountName: 'acctName',
    status: 'status',
    date: 'shipDate',
    upload: '/mobile/directOrder/offlineInsert',
    /** Field of the uploaded head that holds its lines. */
    lines: 'orderItemList',
  },
  sales: {
    head: 'pxa_sale_order',
    line: 'pxa_sale_order_item',
    lineHead: 'orderId',
    lineTempHead: 'tempOrderId',
    deleted: 'delete',
    account: 'dotId',
    accountName: 'dotName',
    status: 'orderStatus',
    date: 'requiredDate',
    upload: '/mobile/order/offlineOrderInsert',
    lines: 'salesOrderItem',
  },
} as const satisfies Record<string, OrderShape>

interface OrderShape {
  head: Table
  line: Table
  lineHead: string
  lineTempHead: string
  deleted: string
  account: string
  accountName: string
  status: string
  date: string
  upload: string
  lines: string
}

/** Of heads: saved on this phone, and not on the server in that form. */
export const IS_UNSENT = `iif(id = '', tempId, id) IN (SELECT id FROM pxa_unsent)`

export type OrderKind = keyof typeof ORDERS

/** How an order or a line is told from others. */
export interface Keys {
  id?: string
  tempId?: string
}

/** How a line is told from others, and to which order it belongs: direct lines by the first two, those of sales by the others. */
export interface LineKeys extends Keys {
  headId?: string
  tempHeadId?: string
  orderId?: string
  tempOrderId?: string
}
