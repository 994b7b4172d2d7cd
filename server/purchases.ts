import type { Call } from './call.ts'
import { refuse } from './envelope.ts'
import { cents, sum } from './goods.ts'
import { linesOf, newId, nextNumber, type DocumentOptions } from './saving.ts'
import type { Row, Store } from './store.ts'

// What dealers order from the firm: its prices, its gifts, and what pays for it.

const whole = (value: unknown) => Math.max(0, Math.trunc(Number(value) || 0))

/** From so many cases of a product on there is a discount, and for every so many a few pieces for nothing. */
const DISCOUNT = { from: 20, rate: 0.97 }
const GIFTS = { every: 10, pieces: 6 }

/** A line at the firm's prices, whatever the phone says. */
export function priced(line: Row, price: number): Row {
  const [qty, transfer] = [whole(line.qty), Number(line.transfer) || 1]
  const discount = qty >= DISCOUNT.from ? cents(price * DISCOUNT.rate) : price
  const [beforeAmount, afterAmount] = [price, discount].map((each) => cents(qty * transfer * each))
  return { ...line, qty, minQty: whole(line.minQty), basePrice: price, discount, beforeAmount, afterAmount }
}

/** One of the signed-in dealer's own addresses. */
export const ownAddress = (id: unknown, { store, user }: Call): Row | undefined => {
  const address = store.get('acctAddress', id)
  return address && user.acctId && address.acctId === user.acctId ? address : undefined
}

/** A product of a price list; its price is that of the smallest unit. */
export function offer(store: Store, priceListId: unknown, prodId: unknown): Row | undefined {
  const item = store.find('priceItem', (row) => row.priceListId === priceListId && row.prodId === prodId)
  const product = store.get('product', prodId)
  if (!item || !product) return undefined
  const { prodName, minUnit, prodUnit, transfer, prodBigCategory } = product
  return { id: product.id, siebelId: `S-${product.id}`, prodName, price: item.price, minUnit, prodUnit, transfer, prodBigCategory }
}

/** The goods of a transport class that the request looks for, at the prices of an address of the dealer. */
export function offers({ store, user, params }: Call, transport: '常温' | '保鲜'): Row[] {
  const lists = [user.priceListId, ...store.list('acctAddress').filter(({ acctId }) => acctId === user.acctId).map(({ priceListId }) => priceListId)]
  const list = user.acctId && lists.includes(params.attr1) ? params.attr1 : user.priceListId
  const rows = store.list('product').filter(({ descLogisBill, prodName }) => descLogisBill === transport && String(prodName).includes(params.prodName?.trim() ?? ''))
  return rows.flatMap(({ id }) => offer(store, list, id) ?? [])
}

function checkLine(line: Row, head: Row, { store }: Call): void {
  delete line.selectedFlag
  const product = offer(store, head.priceListId, line.prodId) ?? refuse(`${String(line.prodName)}不在价目表中`)
  const { siebelId: siebelProdId, prodName, price, minUnit, prodUnit, transfer } = product
  Object.assign(line, priced({ ...line, siebelProdId, prodName, minUnit, prodUnit, transfer, itemType: '1', acctId: head.acctId }, Number(price)))
}


export const purchaseTotal = (lines: readonly Row[]) => ({ beforeAmount: sum(lines, 'beforeAmount'), afterAmount: sum(lines, 'afterAmount') })

export const PURCHASE = {
  kind: 'purchaseOrder',
  scope: { dealer: ['acctId'] },
  lines: { kind: 'purchaseOrderItem', field: 'normalOrderItems', head: 'headId', check: checkLine },
  total: purchaseTotal,
} satisfies DocumentOptions

/** The order of gifts that goes with an order. */
export function giftsOf(order: Row, lines: readonly Row[]): Row | undefined {
  const normalOrderItems = lines.filter(({ qty }) => Number(qty) >= GIFTS.every).map((line) => ({
    ...line, id: `${line.id}-Z`, itemType: '2', qty: 0, minQty: Math.floor(Number(line.qty) / GIFTS.every) * GIFTS.pieces, beforeAmount: 0, afterAmount: 0,
  }))
  return normalOrderItems.length ? { id: `${order.id}-Z`, orderCode: order.orderCode ? `${String(order.orderCode)}-Z` : '', normalOrderItems } : undefined
}

/** What an activity order is placed against. */
export const settlementsOf = ({ store }: Pick<Call, 'store'>, order: Row | undefined): Row[] =>
  ((order?.settlementIds ?? []) as string[]).flatMap((id) => store.get('settlement', id) ?? [])

/** The order as it would be with these lines, at the firm's prices. */
export function priceOrder(order: Row, sent: readonly Row[], call: Call): [order: Row, lines: Row[]] {
  const lines = sent.map((line) => ({ ...line, id: line.id || newId(), headId: order.id }))
  for (const line of lines) checkLine(line, order, call)
  return [{ ...order, ...purchaseTotal(lines) }, lines]
}

/** The order as phones get it. */
export function complete(order: Row, call: Call, lines = linesOf(call.store, PURCHASE.lines, order.id)): Row {
  const gifts = giftsOf(order, lines)
  return { ...order, normalOrderItems: lines, settlements: settlementsOf(call, order), giftOrder: gifts ? [gifts] : [] }
}

/** Takes the order's amount from its settlements, one after the other. */
function spend({ store }: Call, order: Row): void {
  let rest = Number(order.beforeAmount)
  for (const { id, payAmount, overspendAmount } of settlementsOf({ store }, order)) {
    const part = Math.min(rest, Number(payAmount))
    store.update('settlement', id, { payAmount: cents(Number(payAmount) - part), overspendAmount: cents(Number(overspendAmount) + part) })
    rest = cents(rest - part)
  }
}

/** What a dealer's credit has left; nothing where he has no limit. */
export const creditLeft = ({ creditLimit, creditUsed }: Row): number | undefined =>
  creditLimit ? cents(Number(creditLimit) - Number(creditUsed ?? 0)) : undefined

/** Money must be there when an order is submitted, and again when somebody agrees to it. */
export function refuseUncovered(order: Row, call: Call): void {
  if (order.orderType === '1') {
    if (Number(order.afterAmount) > (creditLeft(call.store.get('account', order.acctId)!) ?? Infinity)) refuse('信控余额不足')
    return
  }
  const left = settlementsOf(call, order).reduce((total, { payAmount }) => total + Number(payAmount), 0)
  if (Number(order.beforeAmount) > left) refuse('费用小结剩余金额不足')
}

/** The back office takes an order on and counts its money: what changes of the order. */
export function accept(order: Row, call: Call): object {
  const { store, clock } = call
  refuseUncovered(order, call)
  if (order.orderType === '1') {
    const dealer = store.get('account', order.acctId)!
    store.update('account', dealer.id, { creditUsed: Number(dealer.creditUsed ?? 0) + Number(order.afterAmount) })
  } else spend(call, order)
  return { status: 'Submitted', orderCode: nextNumber('CG', 'purchaseOrder', 'orderCode', call), submitDate: clock.text() }
}
