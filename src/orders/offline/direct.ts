import { showAlert } from '@/app/alert'
import { getDateForNDay, getNowDateLong1, getNowDateShort, isEmpty, timeText } from '@/app/helpers'
import type { PageStack } from '@/app/stack'
import { root } from '@/app/state'
import { sumDirect, type DirectLine } from '@/goods/orderLines'
import { pick } from '@/pickers/protocol'
import type { OrderTypeRow } from '@/pickers/rows'
import { readJson } from '@/platform/storage'
import { getlov } from '@/services/lov'
import { chooseDay, chooseNumber } from '../direct/choices'
import { COUNTS, sumsOf } from '../direct/order'
import { newRows, storedRows } from '../direct/rows'
import { badgeOf, CHECKS, forSaving, isGift, newDirectOrder, shipDateChecks, type DirectOrder, type KaStore } from '../direct/rules'
import { keep, offlineKind } from './kinds'

export interface OfflineDirectOrder extends DirectOrder {
  tempId: string
  upd_status?: string
}

/** What the form of a new order reads from the list of stores below it. */
export interface StoreOpener {
  selectOrderDot: KaStore
}

/** The types of the user's sales centre, as they were when the phone last had a network. */
function keptTypes(): OrderTypeRow[] {
  const isNormal = root.user.marketingCenterType === 'NormalSalesCenter'
  return readJson<OrderTypeRow[]>(isNormal ? 'Quor_DirectOrderCw_json_string' : 'Quor_DirectOrderXx_json_string', Array.isArray) ?? []
}

async function chooseType(order: DirectOrder, stack: PageStack) {
  const types = keptTypes()
  const chosen = await pick('html/directOrderOffLine/select.order.type', stack, {
    selectPickVal: order.orderType, selectPickArr: types.map(({ orderTypeCode, orderTypeVal }) => ({ val: orderTypeCode, name: orderTypeVal })),
    pickTitle: '订单类型', pickRequired: true,
  })
  const type = types.find(({ orderTypeCode }) => orderTypeCode === chosen?.val)
  if (!type) return
  // Gifts and goods that are sold never stand in one order.
  if (type.orderMainType !== order.orderMainType) order.orderItemList = []
  Object.assign(order, { orderType: type.orderTypeCode, orderTypeVal: type.orderTypeVal, orderMainType: type.orderMainType })
}

const { number, type, store, goods, date, counts } = CHECKS

const isToCome = ({ shipDate }: DirectOrder) => shipDate > getNowDateShort()

/** The head and lines as the store keeps them. */
const saved = (order: OfflineDirectOrder): OfflineDirectOrder => ({
  ...order, ...forSaving(order, 'New'), upd_status: 'N', created: order.created || getNowDateLong1(),
})

/** Orders of KA stores. */
export const direct = offlineKind<OfflineDirectOrder>({
  kind: 'direct',
  menu: 'directOrder',
  lovType: 'DIRECT_ORDER_STATUS',
  statusParam: 'status',
  dayParam: 'shipDate',
  item: 'html/directOrderOffLine/direct.order.item',
  fresh: 'html/directOrderOffLine/direct.store.list',
  heads: 'queryDirectOrderData',
  lines: 'queryDirectOrderItemData',
  fetchHeads: 'downDirectOrderData',
  fetchLines: 'downDirectOrderItemData',

  shows: (order) => [
    { text: order.orderNo, tags: [{ text: order.orderTypeVal, tone: badgeOf(order) }] },
    { text: order.acctName, name: true, tags: [getlov(order.status, 'DIRECT_ORDER_STATUS')] },
    { text: order.address, icon: 'map-pin', tone: 'faint' },
    { text: order.submitter, icon: 'user', tone: 'faint', end: [timeText(order.created)] },
  ],
  newRows: (stack) => newRows(
    {
      number: (order) => chooseNumber(order, stack),
      type: (order) => chooseType(order, stack),
      shipDate: (order) => chooseDay(order, stack),
    },
    () => true,
  ),
  // The day of an order that was left over may have passed.
  storedRows: (stack) => storedRows.map((row) =>
    'name' in row && row.name === 'shipDate' ? { ...row, kind: 'pick', readOnly: isToCome, pick: (order) => chooseDay(order, stack) } : row),
  counts: COUNTS,

  begin(id, screen) {
    const { selectOrderDot: account } = screen as StoreOpener
    return { ...newDirectOrder(account, id), tempId: id, parentAcctId: account.acctParentId, submitter: root.user.name, createdBy: root.user.id }
  },
  statusOf: ({ status }) => status,
  mayEdit: ({ created }) => created?.slice(0, 10) === getDateForNDay(0),
  checks: (_order, isNew) => (isNew ? [number, type, store, goods, date, counts, ...shipDateChecks(() => true)] : [type, store, goods, counts]),
  sum: (order) => (order.totalPrice = sumDirect(order.orderItemList)),
  sums: sumsOf,
  addGoods(order, stack) {
    if (isEmpty(order.acctId)) return showAlert('请先选择下单网点信息')
    if (isEmpty(order.orderTypeVal)) return showAlert('请先选择订单类型')
    stack.pushPage(isGift(order) ? 'html/directOrderOffLine/direct.order.gift.add.product' : 'html/directOrderOffLine/direct.order.add.product')
  },
  saved,
  /** It stays on the phone with a mark, so that the upload takes it off the server's order too. */
  async remove(order, line) {
    const marked = (each: DirectLine) => (each === line ? { ...each, dataOperationType: 'del' } : each)
    if (!(await keep('direct', saved({ ...order, orderItemList: order.orderItemList.map(marked) })))) return undefined
    showAlert('删除成功')
    return order.orderItemList.filter((each) => each !== line)
  },
})
