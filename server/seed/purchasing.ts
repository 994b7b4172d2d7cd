/*
 * Sets up what a dealer needs to order from the firm: delivery addresses, settled activities whose
 * money can be spent, and orders with their lines. The addresses must be completed first, because
 * each order copies the name and street that are added there. Accounts, employees, base addresses
 * and the price list PL-PURCHASE have to be in the store already. Lines are priced one by one and
 * the head is totalled from those same lines.
 */
import { offer, priced, purchaseTotal } from '../purchases.ts'
import type { Row, Store } from '../store.ts'
import type { Seeder, World } from './world.ts'

/** Further places of the first dealer: name, street, until when orders are taken for the same day. */
const PLACES = [
  ['江宁分仓', '南京市江宁区将军大道129号', '23:59:59'],
  ['浦口前置仓', '南京市浦口区浦珠北路77号', '无限制'],
] as const

/** Where dealers have their goods delivered. */
function addresses(store: Store): void {
  for (const { id, mainAddrId } of store.list('account').filter(({ acctType }) => acctType === 'Dealer')) {
    // The main address must exist already; without it the next steps would throw.
    const main = store.get('acctAddress', mainAddrId)!
    // Takes the street without its province and adds the province for detailAddress, so both forms
    // come from one text.
    const known = (addressName: string, addr: string, siebelId: string, orderLimitTime: string) => ({
      addressName, addr, detailAddress: `江苏省${addr}`, siebelId, orderLimitTime, priceListId: 'PL-PURCHASE',
    })
    // The province is cut off first, since known puts it in front again and it would otherwise
    // appear twice. The id of main is kept, so this updates the dealer's address and adds none.
    store.put('acctAddress', { ...main, ...known('中心仓', String(main.detailAddress).replace(/^江苏省/, ''), `S-${id}`, '无限制') })
    if (id !== 'DL-01') continue
    // Further places copy the main address, so they need ids of their own and isDefault set to N,
    // or the dealer would have several defaults.
    PLACES.forEach(([name, addr, limit], at) =>
      store.put('acctAddress', { ...main, id: `${String(mainAddrId)}-${at + 1}`, isDefault: 'N', ...known(name, addr, `S-${id}-${at + 1}`, limit) }))
  }
}

const only = (brandName: string, sKUProductName: string) => [{ type: '产品', brandName, sKUProductName, operatingActions: '包含' }]
const ALL = only('青竹', '全部常温产品')

/** Settled activities: number, plan, item, type of their orders, amount, spent, what may be ordered for it. */
const SETTLEMENTS = [
  ['0001', '国庆常温奶堆头促销', '堆头费', '2', 12_000, 3_453.12, ALL],
  ['0002', '社区团购试饮活动', '试饮费', '2', 4_500, 0, ALL],
  ['0003', '乳饮料校园推广', '推广费', '2', 6_000, 0, only('青竹', '核桃乳、红枣牛奶')],
  ['0004', '流通渠道货架陈列', '陈列费', '3', 8_800, 0, ALL],
] as const

/** Orders: days ago, type, main type, status, cases of products, remark. */
const ORDERS = [
  [9, '1', 'Standard Order', 'Closed', { 1001: 40, 1002: 12 }, ''],
  [6, '1', 'Standard Order', 'Closed', { 1003: 25, 4001: 10 }, ''],
  [3, '2', 'Standard Order', 'Delivered', { 1001: 66 }, '堆头促销用货'],
  [2, '1', 'Back Order', 'Closed', { 1005: 3 }, '包装破损退货'],
  [2, '1', 'JDX', 'Closed', { 1001: 2 }, '差价补偿'],
  [1, '1', 'Standard Order', 'Delivered', { 1001: 30, 1004: 20, 4002: 8 }, ''],
  [0, '1', 'Standard Order', 'Submitted', { 1010: 15, 1006: 6 }, '请上午送货'],
  [0, '1', 'Standard Order', 'To Be Submitted', { 1002: 10, 4003: 5 }, ''],
] as const

/**
 * Order statuses not listed here give their lines the status New.
 */
const LINE_STATUS: Record<string, string> = { Closed: 'Received', Delivered: 'Delivered' }

function orders({ store, day, past }: World): void {
  const { id: acctId, acctName } = store.get('account', 'DL-01')!
  // Relations creates this address, and addresses adds addressName and addr to it.
  const { id: receiveAddrId, addressName: receiveAddrName, addr: receiveAddr } = store.get('acctAddress', `ADDR-${acctId}`)!
  const buyer = store.find('emp', (row) => row.acctId === acctId)!.id
  // The index also sets the hour, from 10:05 for the first order to 17:05 for the eighth; a
  // fifteenth row would ask for hour 24.
  ORDERS.forEach(([ago, orderType, orderMainType, status, cases, comments], at) => {
    const id = `PO-${acctId}-${at + 1}`
    const created = past(ago, `${10 + at}:05`)
    // A draft has no number yet. The others get CG, the day of the order and the place in the
    // table, so the third ends in 0003.
    const orderCode = status === 'To Be Submitted' ? '' : `CG${day(-ago).replaceAll('-', '')}${String(at + 1).padStart(4, '0')}`
    // Keys that look like integers are listed in ascending order, so the order written as 1010,
    // 1006 gets its line for 1006 first.
    const lines = Object.entries(cases).map(([code, qty]): Row => {
      const { id: prodId, siebelId, price, ...product } = offer(store, 'PL-PURCHASE', `PR-${code}`)!
      const isSent = status === 'Closed' || status === 'Delivered'
      // Sent and received quantities follow the status: 66 cases of a Delivered order count as
      // sent with 0 received, while Closed counts them as both. The delivery number is the order
      // number with TH for CG.
      return priced({
        ...product, id: `${id}-${code}`, headId: id, prodId, siebelProdId: siebelId, acctId, qty, minQty: 0, itemType: '1', status: LINE_STATUS[status] ?? 'New',
        dataSource: 'APP', deliveryOrderCode: isSent ? orderCode.replace('CG', 'TH') : '', actualDeliveryAmount: isSent ? qty : 0,
        actualReceiptedAmount: status === 'Closed' ? qty : 0, singleReason: '', created, createdBy: buyer,
      }, Number(price))
    })
    for (const line of lines) store.put('purchaseOrderItem', line)
    // orderDay is the day after the order, hence tomorrow for one placed today. Only orders of
    // type 2 point to a settlement, always the first one.
    store.put('purchaseOrder', {
      id, orderCode, acctId, acctName, dataSource: 'APP', dataDealer: acctId, orderSource: orderMainType === 'Standard Order' ? 'Dealer' : 'Firm',
      dataOwnerShip: 'Dealer',
      marketCenter: '常温', status, orderType, orderMainType, ...purchaseTotal(lines), receiveAddrId, receiveAddr, receiveAddrName, orderDay: day(1 - ago), comments,
      priceListId: 'PL-PURCHASE', settlementIds: orderType === '2' ? [`SE-${acctId}-0001`] : [], created, createdBy: buyer,
    })
  })
}

/** What the first dealer has ordered from the firm, and what he may still order for. */
export const purchasing: Seeder = (world) => {
  const { store, past } = world
  addresses(store)
  // The 3,453.12 spent on 0001 matches the order of type 2: 66 cases of 24 at 2.18 a piece.
  // Changing that order, the price of 1001 or the purchase level means changing this figure too.
  // What is left, 8,546.88, is computed here.
  for (const [number, activityName, subjectName, orderType, payMoney, overspendAmount, limits] of SETTLEMENTS) {
    store.put('settlement', {
      id: `SE-DL-01-${number}`, fkSettleId: `FX${number}`, acctId: 'DL-01', activityName, subjectName, orderType, comments: '已核销', payMoney, overspendAmount,
      payAmount: payMoney - overspendAmount, limits, created: past(20, '15:00'),
    })
  }
  orders(world)
}
