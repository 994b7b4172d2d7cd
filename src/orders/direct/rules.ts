import { getDateForNDay, getNowDateShort, getNowDateShortn, isEmpty } from '@/app/helpers'
import { root } from '@/app/state'
import type { Check } from '@/forms/checks'
import { exactAmount, hasEmptyLine, sumDirect, type DirectLine } from '@/goods/orderLines'
import { count, quantity } from '@/goods/quantities'
import type { Account } from '@/services/account'
import { runQuery } from '@/services/query'

// Orders that the firm's staff enter for a KA store: what all their screens go by, with a network or without.

/** What an order takes over from its store as it is. */
type StoreFields = Partial<Record<`xattr${1 | 2 | 3 | 4 | 5 | 6 | 7}` | 'distributorErpAddrId' | 'parentAcctId', string>>

export interface KaStore extends Account, StoreFields {
  /** The position that looks after it. */
  primaryPostnId?: string
}

export interface DirectOrder extends StoreFields {
  id: string
  /** Which of the store's orders for the day it is: "01" is the first. */
  orderNum: string
  /** A code of `DIRECT_ORDER_STATUS`. */
  status: string
  orderMainType: string
  orderType: string
  orderTypeVal: string
  comments: string
  acctId: string
  acctNo?: string
  acctName?: string
  acctType?: string
  address?: string
  /** The position that looks after the store: it may edit and approve. */
  principalId?: string
  shipDate: string
  totalPrice: string | number
  orderItemList: DirectLine[]

  // What the server adds
  orderNo?: string
  created?: string
  createdBy?: string
  submitter?: string
  submitTime?: string
  confirmTime?: string
  pushTime?: string
}

const ORDINALS = ['一', '二', '三', '四', '五', '六', '七', '八', '九', '十', '十一', '十二', '十三', '十四', '十五']

export const ORDER_NUMBERS = ORDINALS.map((ordinal, i) => ({ val: String(i + 1).padStart(2, '0'), name: `第${ordinal}个订单` }))

const ORDINARY = ['Ordinary Order', 'Ordinary Order1']

/** Everyday orders: their ship date is bound, and the server can suggest their goods. */
export const isOrdinary = ({ orderType }: Pick<DirectOrder, 'orderType'>): boolean => ORDINARY.includes(orderType)

const LOSSES = ['Compensation Loss', 'Compensation Loss1', 'Simulated Loss1', 'Physical Simulation1']

/** The colour by which lists tell the types apart. */
export const badgeOf = (order: DirectOrder) => (isOrdinary(order) ? 'good' : LOSSES.includes(order.orderType) ? 'other' : 'warn')

export const isGift = ({ orderMainType }: Pick<DirectOrder, 'orderMainType'>): boolean => orderMainType === 'Gift Order'

/** The head of a new order for a store. */
export function newDirectOrder(store: KaStore, id: string): DirectOrder {
  const { user } = root
  const { xattr1, xattr2, xattr3, xattr4, xattr5, xattr6, xattr7, distributorErpAddrId, parentAcctId, primaryPostnId } = store
  const head = {
    id, orderNum: '01', status: 'New', comments: '', shipDate: getNowDateShortn(1), totalPrice: '', orderBigCategory: '',
    orderMainType: 'Ordinary Order', orderType: ORDINARY[user.marketingCenterType === 'NormalSalesCenter' ? 0 : 1]!,
    orderTypeVal: '普通订单', orderTypeId: '',
    postnId: user.postn_id, postnType: user.postnType, postnName: user.postn_name, submitPostnId: user.postn_id,
    orgId: user.org_id, orgName: user.org_name, marketingCenterType: user.marketingCenterType,
    acctId: store.id, acctNo: store.acctCode, acctName: store.acctName, acctType: store.acctType, address: store.address,
    primaryPostnId, principalId: primaryPostnId, parentAcctId, distributorErpAddrId,
    xattr1, xattr2, xattr3, xattr4, xattr5, xattr6, xattr7,
    orderItemList: [],
  }
  return head as DirectOrder
}

/** What a save asks of an order, by name; the screens choose from it. */
export const CHECKS = {
  number: { field: 'orderNum', wrong: ({ orderNum }) => !/^[\da-z]*$/i.test(orderNum ?? ''), text: '只能输入字母或者数字' },
  type: { field: 'orderType', text: '请选择订单类型' },
  store: { field: 'acctId', text: '请选择网点信息' },
  goods: { wrong: ({ orderItemList }) => !orderItemList.length, text: '请添加产品' },
  date: { field: 'shipDate', text: '请选择期望发货日期' },
  counts: { wrong: ({ orderItemList }) => hasEmptyLine(orderItemList), text: '产品单位数量不能同时为0' },
} satisfies Record<string, Check<DirectOrder>>

const BOUND_CENTRES = ['NormalSalesCenter', 'FreshSalesCenter']

/** The days on which goods can be shipped, for the orders that are bound to them. */
export const shipDateChecks = (isBound: (order: DirectOrder) => boolean): Check<DirectOrder>[] => {
  const check = (text: string, wrong: (date: string) => boolean): Check<DirectOrder> => ({
    field: 'shipDate', text, wrong: (order) => isBound(order) && wrong(order.shipDate),
  })
  return [
    check('期望发货日期不能早于或等于当前日期', (date) => date <= getNowDateShort()),
    check('当前营销中心期望发货日期不可超过三天', (date) =>
      BOUND_CENTRES.includes(root.user.marketingCenterType ?? '') && date > getNowDateShortn(3)),
    check('当前营销中心期望发货日期不可超过30天', (date) => root.user.marketingCenter === '新鲜华中大区' && date > getNowDateShortn(30)),
  ]
}

/** Who may edit an order, and when. `security` is the header view of its list. */
export function mayEdit(order: DirectOrder, security: string): boolean {
  const { id, postn_id, postnType } = root.user
  const isOpen = order.status === 'New' || (order.status === 'Approve' && postnType !== 'DG')
  const isTheirs = postn_id === order.principalId || id === order.createdBy
  return isOpen && isTheirs && security === 'my' && order.created?.slice(0, 10) === getDateForNDay(0)
}

/** What "提交" makes of an order: a DG's orders need somebody's approval. */
export const submitted = (): 'Approve' | 'Submitted' => (root.user.postnType === 'DG' ? 'Approve' : 'Submitted')

/** The status of the lines, where the head's is a verdict. */
const LINE_STATUS: Record<string, string> = { Y: 'Submitted', N: 'New' }

/** The order as it is sent with a status. The screen's own stays as it is: the save may be refused. */
export function forSaving(order: DirectOrder, status: string): DirectOrder {
  const orderItemList = order.orderItemList.map((line) => ({
    ...line,
    prodNum: count(line.prodNum),
    prodSubNum: count(line.prodSubNum),
    orderStatus: LINE_STATUS[status] ?? status,
    orgId: root.user.org_id,
    afterAmount: exactAmount(line),
  }))
  return { ...order, status, totalPrice: sumDirect(orderItemList), orderItemList }
}

/** A stored line, with its quantity in two units. */
export interface StoredLine extends Pick<DirectLine, 'id' | 'prodId' | 'prodCode' | 'prodName' | 'abbreviation' | 'prodNum' | 'prodSubNum'> {
  basePrice?: number | string
  orderQtyUnit: Record<'maxUnitName' | 'minUnitName', string> & Record<'maxUnitCount' | 'maxUnitTransfer' | 'minUnitCount' | 'minUnitTransfer', number>
}

export function storedLine({ orderQtyUnit: unit, ...row }: StoredLine, order: DirectOrder & { postnId?: string }): DirectLine {
  const units = { transfer: unit.maxUnitTransfer, subTransfer: unit.minUnitTransfer }
  return {
    ...row,
    ...units,
    prodUnit: unit.maxUnitName,
    prodNum: unit.maxUnitCount,
    prodSubUnit: unit.minUnitName,
    prodSubNum: unit.minUnitCount,
    price: row.basePrice,
    shipQty: quantity({ ...row, ...units }),
    headId: order.id,
    orderStatus: order.status,
    acctId: order.acctId,
    acctType: order.acctType,
    orgId: order.postnId,
  }
}

/**
 * The remark goes with the order's number and day: the first order begins without one, a further one with the last that
 * was written for that day.
 */
export async function renewComments(order: DirectOrder): Promise<void> {
  const { orderNum, shipDate, acctId } = order
  if (orderNum === '01') order.comments = ''
  if (orderNum === '01' || isEmpty(orderNum) || isEmpty(shipDate) || isEmpty(acctId)) return
  const reply = await runQuery<{ comments?: string } | null>({
    path: '/mobile/directOrder/queryLastContent',
    params: { acctId, shipDate },
    refused: '请求失败：',
    failed: '操作异常',
  })
  const comments = reply?.result?.comments
  // Another number may have been chosen meanwhile.
  if (comments && order.orderNum === orderNum && order.shipDate === shipDate) order.comments = comments
}

/** Whether the firm can deliver to a store; the user has been told where that could not be found out. */
export async function hasLogisticsLine({ distributorErpAddrId }: KaStore): Promise<boolean> {
  const path = '/mobile/directOrder/queryLogisticsLine'
  return Boolean(await runQuery({ path, params: { distributorErpAddrId }, refused: '操作失败：', failed: '系统错误!' }))
}
