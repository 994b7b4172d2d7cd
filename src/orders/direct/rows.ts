import { isEmpty, timeText } from '@/app/helpers'
import { xday } from '@/filters'
import type { Row, Rows } from '@/forms/row'
import type { DirectOrder } from './rules'

const HEAD = { title: '基本信息', fold: 'open' } as const
const comments: Row<DirectOrder> = {
  kind: 'textarea', name: 'comments', label: '订单备注', placeholder: '请填写订单说明', rowNum: 2, maxlength: 30, unbroken: true,
}
const shipDate = { name: 'shipDate', label: '期望发货日期', placeholder: '请选择期望发货时间' } as const

/** What is chosen on pages of their own. */
type Choices = Record<'number' | 'type' | 'shipDate', (order: DirectOrder) => unknown>

/** The head of a new order. Where its day is bound, it is one of the next three. */
export const newRows = (choose: Choices, isBound: (order: DirectOrder) => boolean): Rows<DirectOrder> => [
  HEAD,
  { kind: 'pick', name: 'orderNum', label: '订单序号', placeholder: '请选择订单序号', lovType: 'QZ_SALES_ORDER_TYPE', pick: choose.number },
  { kind: 'pick', name: 'orderTypeVal', label: '订单类型', placeholder: '请选择订单类型', pick: choose.type },
  { kind: 'show', name: 'acctName', label: '门店名称', placeholder: '请选择网点' },
  { kind: 'show', name: 'address', label: '收货地址', placeholder: '请选择网点' },
  {
    ...shipDate, kind: 'pick', visible: isBound, pick: choose.shipDate,
    as: (order) => order.shipDate && `${order.shipDate}(${xday(order.shipDate)})`,
  },
  { ...shipDate, kind: 'date', xday: true, visible: (order) => !isBound(order) },
  comments,
]

/** When an order that is under way reached its stages. */
const time = (name: 'created' | 'submitTime' | 'confirmTime' | 'pushTime', label: string, as?: (order: DirectOrder) => unknown): Row<DirectOrder> => ({
  kind: 'show', name, label, visible: (order) => order.status !== 'New' && !isEmpty(order[name]), ...(as && { as }),
})

export const storedRows: Rows<DirectOrder> = [
  HEAD,
  { kind: 'show', name: 'orderNum', label: '订单序号' },
  { kind: 'show', name: 'orderNo', label: '订单编码' },
  { kind: 'show', name: 'orderTypeVal', label: '订单类型' },
  { kind: 'show', name: 'acctName', label: '网点名称' },
  { kind: 'show', name: 'address', label: '收货地址' },
  { kind: 'show', name: 'shipDate', label: '期望发货日期' },
  comments,
  time('created', '新建时间', ({ created }) => timeText(created)),
  time('submitTime', '提交时间'),
  time('confirmTime', '审批时间'),
  time('pushTime', '发运时间'),
]
