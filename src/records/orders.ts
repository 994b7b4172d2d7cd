import type { Line } from '@/components/rowLines'
import type { Rows } from '@/forms/row'
import { getlov } from '@/services/lov'

/** An order as the tab of its account lists it: of an outlet or of a KA store, which name their fields differently. */
export interface Order {
  id: string
  orderNo?: string
  address?: string
  comments?: string

  orderType?: string
  orderStatus?: string
  dotNo?: string
  dotName?: string
  submitDate?: string
  submiter?: string

  acctId?: string
  orderMainType?: string
  /** The text of its type. */
  orderTypeVal?: string
  status?: string
  acctNo?: string
  acctName?: string
  submitTime?: string
  submitter?: string
}

type Field = keyof Order & string

/** Direct orders have a status that others lack. */
export const statusText = (code: unknown): unknown => getlov(getlov(code, 'QZ_ORDER_STATUS'), 'DIRECT_ORDER_STATUS')

/** Sales orders and direct orders name their fields differently. */
export const orderRows = (status: Field, code: Field, name: Field, time: Field, seller: Field): Rows<Order> => [
  { kind: 'show', name: 'orderNo', label: '订单编码' },
  { kind: 'show', name: status, label: '订单状态', as: (order) => statusText(order[status]) },
  { kind: 'show', name: code, label: '网点编码' },
  { kind: 'show', name, label: '网点名称' },
  { kind: 'show', name: 'address', label: '地址名称' },
  { kind: 'show', name: time, label: '确认时间' },
  { kind: 'show', name: seller, label: '业务员' },
  { kind: 'show', name: 'comments', label: '备注' },
]

export const salesOrderRows = orderRows('orderStatus', 'dotNo', 'dotName', 'submitDate', 'submiter')

export const salesOrderLines = (row: Order): Line[] => [
  { text: row.orderNo },
  { text: getlov(row.orderType, 'QZ_SALES_ORDER_TYPE'), tags: [getlov(row.orderStatus, 'QZ_ORDER_STATUS')] },
  { text: row.submiter, end: [row.submitDate ?? ''] },
]
