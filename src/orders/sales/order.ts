import { getNowDateLong, getSystemDate, isEmpty, readDate } from '@/app/helpers'
import { root } from '@/app/state'
import type { Check } from '@/forms/checks'
import type { Row, Rows } from '@/forms/row'
import { hasEmptyLine, type DealerSums, type SalesLine } from '@/goods/orderLines'
import type { Account } from '@/services/account'

// Sales orders of outlets: the firm's staff enter them, and so do dealers for the outlets that they supply.

export interface SalesOrder extends DealerSums {
  /** Empty until the server has given one. */
  id: string
  orderNo?: string
  orderBigCategory?: string
  /** 'Sales Order' or 'Return Sales Order'. */
  orderType: string
  orderStatus: string
  /** The outlet. */
  dotId: string
  dotNo?: string
  dotName?: string
  /** Its dealer, and what kind of account the outlet is. */
  acctId?: string
  acctCode?: string
  acctName?: string
  acctType?: string
  priceListId?: string
  stockHistoryStatus?: string
  contactName?: string
  contactTel?: string
  address?: string
  /** When the goods are to be sent: yyyy-MM-dd. */
  requiredDate?: string
  comments?: string

  /** The server spells these two so. */
  submiter?: string
  comfirmDate?: string
  submitDate?: string
  loadingDate?: string
  created?: string
  createdByName?: string
  /** When its form was opened. */
  newOrderDate?: string
  orderSource?: string
  rebateTotalAmount?: number
  orderTotalQty?: number
  afterAmount?: number | string

  /** 'Y': a shopping guide entered it, whose orders are approved first. What follows says how, and by whom. */
  isGuideFlag?: string
  subStrUrl?: string
  recordId?: string
  postnId?: string
  selectUserId?: string
  primaryPostnId?: string
  /** 'Running' while it waits for approval. */
  flowStatus?: string

  salesOrderItem?: SalesLine[]
}

export const isGuide = (): boolean => root.user.positionType === 'Shopping Guide'

/** The approval of shopping guides' orders. */
export const APPROVAL = 'common/orderCommit'

export const ORDER_TYPES = [
  { val: 'Sales Order', name: '销售订单' },
  { val: 'Return Sales Order', name: '销售退货订单' },
]

/** An order without an outlet: what it takes over from one. */
const NO_OUTLET = {
  dotId: '', dotNo: '', dotName: '', acctId: '', acctCode: '', acctName: '', acctType: '', priceListId: '', stockHistoryStatus: '',
  contactName: '', contactTel: '', address: '', selectUserId: '',
}

export const newOrder = (requiredDate: string): SalesOrder => ({
  ...NO_OUTLET,
  id: '', orderBigCategory: '', orderType: 'Sales Order', orderStatus: 'New',
  submiter: root.user.name, submitDate: '', loadingDate: '', comfirmDate: '', newOrderDate: getNowDateLong(),
  orderTotalAmount: 0, rebateMoney: 0, rebateTotalAmount: 0, orderTotalQty: 0, comments: '', orderSource: 'mobile',
  isGuideFlag: isGuide() ? 'Y' : 'N', subStrUrl: APPROVAL, recordId: '', postnId: root.user.postn_id, requiredDate,
})

/** The full record of an outlet has more than its lists. */
export interface Outlet extends Account {
  primaryPostnId?: string
  stockHistoryStatus?: string
}

export const ofOutlet = (outlet: Outlet): typeof NO_OUTLET => ({
  dotId: outlet.id,
  dotNo: outlet.acctCode ?? '',
  dotName: outlet.acctName,
  acctId: outlet.acctParentId ?? '',
  acctCode: outlet.acctParentCode ?? '',
  acctName: outlet.acctParentName ?? '',
  acctType: outlet.acctType,
  priceListId: outlet.priceListId ?? '',
  stockHistoryStatus: outlet.stockHistoryStatus ?? '',
  contactName: outlet.fstContactName ?? '',
  contactTel: outlet.fstContactPhone ?? '',
  address: [outlet.province, outlet.city, outlet.district, outlet.address].join(''),
  selectUserId: outlet.primaryPostnId ?? '',
})

/** What an order must have to be saved; a new one also a day to go out, tomorrow at the earliest. */
export function orderChecks(lines: readonly SalesLine[], isNew = false): Check<SalesOrder>[] {
  const isTooEarly = ({ requiredDate }: SalesOrder) => !(readDate(requiredDate)! > getSystemDate())
  return [
    { field: 'orderType', text: '请选择订单类型' },
    { field: 'dotName', wrong: ({ dotId }) => isEmpty(dotId), text: '请选择网点信息' },
    { wrong: () => !lines.length, text: '请添加产品' },
    ...(isNew ? [{ field: 'requiredDate', text: '请选择期望发货日期' } as const] : []),
    { wrong: () => hasEmptyLine(lines), text: '产品单位数量不能同时为0' },
    ...(isNew ? [{ field: 'requiredDate', wrong: isTooEarly, text: '期望发货日期不能早于或等于当前日期' } as const] : []),
  ]
}

/** The status that the user asks for: to save, or to submit. */
export type Asked = 'New' | 'Submitted'

/** What an order becomes with it. That of a shopping guide stays new: it is approved first. */
export function askedFor(status: Asked): Partial<SalesOrder> {
  if (isGuide()) return { isGuideFlag: 'Y', orderStatus: 'New' }
  return { isGuideFlag: 'N', orderStatus: status, ...(status === 'Submitted' && { submitDate: getNowDateLong() }) }
}

export const answersTo = (status: Asked): { refused: string; failed: string } => ({
  refused: status === 'New' ? '保存失败：' : '提交失败：',
  failed: '系统错误!',
})
export const doneText = (status: Asked): string => (status === 'New' ? '保存成功' : '提交成功')

type OrderRow = Row<SalesOrder>

/** Rows that new and stored orders share. */
const shared = {
  outlet: [
    { kind: 'show', name: 'dotNo', label: '门店编码' },
    { kind: 'show', name: 'acctName', label: '经销商名称' },
    { kind: 'show', name: 'acctCode', label: '经销商编码' },
  ],
  contact: { kind: 'text', name: 'contactName', label: '收货人' },
  phone: { kind: 'text', name: 'contactTel', label: '联系方式', inputmode: 'tel' },
  last: [
    { kind: 'date', name: 'requiredDate', label: '期望发货日期', placeholder: '请选择期望发货时间', min: true, xday: true },
    { kind: 'textarea', name: 'comments', label: '订单备注', rowNum: 3, placeholder: '请填写订单说明' },
  ],
} satisfies Record<string, OrderRow | OrderRow[]>

const HEAD = { title: '基本信息', fold: 'open' } as const

export const newRows = (selectOrderType: (order: SalesOrder) => unknown, orderSelectDot: (order: SalesOrder) => unknown): Rows<SalesOrder> => [
  HEAD,
  { kind: 'pick', name: 'orderType', label: '订单类型', lovType: 'QZ_SALES_ORDER_TYPE', placeholder: '请选择订单类型', pick: selectOrderType },
  { kind: 'pick', name: 'dotName', label: '门店名称', placeholder: '请选择网点', pick: orderSelectDot },
  ...shared.outlet,
  shared.contact,
  shared.phone,
  { kind: 'show', name: 'address', label: '收货地址' },
  ...shared.last,
]

/** A time without its seconds, once the order has come so far. */
const stage = (name: 'created' | 'submitDate' | 'comfirmDate' | 'loadingDate', label: string): OrderRow => ({
  kind: 'show', name, label,
  as: (order) => String(order[name]).slice(0, 16),
  visible: (order) => order.orderStatus !== 'New' && !isEmpty(order[name]),
})

/** The head of a stored order. That of a shopping guide says how its approval stands, where that is `asked` for. */
export const storedRows = (asked: boolean): Rows<SalesOrder> => [
  HEAD,
  { kind: 'show', name: 'orderNo', label: '订单编号' },
  { kind: 'show', name: 'orderType', label: '订单类型', lovType: 'QZ_SALES_ORDER_TYPE' },
  {
    kind: 'show', name: 'flowStatus', label: '审批状态', lovType: 'FLOW_STATUS',
    visible: ({ isGuideFlag, flowStatus }) => asked && isGuideFlag === 'Y' && !isEmpty(flowStatus),
  },
  { kind: 'show', name: 'dotName', label: '门店名称' },
  ...shared.outlet,
  shared.phone,
  shared.contact,
  { kind: 'textarea', name: 'address', label: '收货地址', rowNum: 2 },
  ...shared.last,
  stage('created', '新建时间'),
  stage('submitDate', '提交时间'),
  stage('comfirmDate', '审批时间'),
  stage('loadingDate', '发运时间'),
]
