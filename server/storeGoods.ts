import { createHash } from 'node:crypto'
import type { Call } from './call.ts'
import { refuse } from './envelope.ts'
import { inUnits } from './goods.ts'
import { accountOwner } from './scope.ts'
import { reaches, select } from './selection.ts'
import type { Row } from './store.ts'

// What KA stores can order directly, and how it sells there.

/** A store of which the user knows. */
export function kaStoreOf(id: unknown, call: Call): Row {
  const account = call.store.get('account', id)
  return account?.acctType === 'KAStore' && reaches(accountOwner, call)(account) ? account : refuse('该网点不存在或无权下单')
}

const CLASSES = ['descLogisBill', 'descTypeBill']

interface Unit {
  unitName: string
  transferCount: number
}

/** The price list of a store as it holds on a day. */
export function storeGoods(call: Call): Row[] {
  const { dotId, acctId, shipDate = '' } = call.params
  const { priceListId } = kaStoreOf(dotId ?? acctId, call)
  const holds = ({ startDate, endDate }: Row) => String(startDate) <= shipDate && (!endDate || String(endDate) >= shipDate)
  return select({ kind: 'priceItem', match: CLASSES, sort: 'prodCode', where: (row) => row.priceListId === priceListId && holds(row) }, call).map(
    ({ prodId, prodCode, prodName, abbreviation, unitList, minUnit, price, logisBill, typeBill, descLogisBill, descTypeBill }) => ({
      id: String(prodId), prodId, prodCode, prodName, abbreviation, minUnit, basePrice: price, logisBill, typeBill, descLogisBill, descTypeBill,
      unitList: (unitList as Unit[]).map(({ unitName, transferCount }) => ({ unitName, transferCount })),
    }),
  )
}

/** Everybody may give away the same few products. They count with what the store's price list says, where it has them. */
export const gifts = (call: Call): Row[] => {
  const prices = new Map(storeGoods(call).map(({ prodId, basePrice }) => [prodId, basePrice]))
  return select({ kind: 'product', match: CLASSES, sort: 'prodCode', where: ({ prodBigCategory }) => prodBigCategory === 'Drink' }, call)
    .map((row) => ({ ...row, basePrice: prices.get(row.id) ?? 0 }))
}

/** Pieces sold a day: made up, but always the same for a product in a store. */
const soldDaily = (acctId: unknown, prodId: unknown, day: string) =>
  createHash('sha1').update([acctId, prodId, day].join()).digest()[0]! % 40

const quantityIn = (units: Unit[], orderQty: number) => {
  const [big, small] = units as [Unit, Unit]
  return inUnits({ id: '', orderQty, prodUnit: big.unitName, transfer: big.transferCount, prodSubUnit: small.unitName, subTransfer: small.transferCount }).orderQtyUnit
}

const SUGGESTED = 25

/** What a store needs until the next delivery, of the goods that sell best there. */
export function suggestions(call: Call): object[] {
  const { acctId } = call.params
  return storeGoods(call)
    .map((goods) => ({ goods, daily: soldDaily(acctId, goods.prodId, 'average') }))
    .sort((one, other) => other.daily - one.daily)
    .slice(0, SUGGESTED)
    .map(({ goods: { id: _, basePrice: price, unitList, ...goods }, daily }) => ({
      ...goods, price, intelligentOrderUnit: quantityIn(unitList as Unit[], daily * 2),
    }))
}

export function figuresOf(call: Call): object {
  const { store, params: { acctId, prodId } } = call
  kaStoreOf(acctId, call)
  const goods = store.get('product', prodId) ?? store.get('priceItem', prodId) ?? refuse('该产品不存在')
  const sold = (day: string) => quantityIn(goods.unitList as Unit[], soldDaily(acctId, prodId, day))
  const ledger = store.find('kaSaleStorage', (row) => row.acctId === acctId && row.prodId === prodId)
  return {
    todayStock: ledger?.todayStock ?? 0, yesterdaySalesUnit: sold('yesterday'), lastWeekSalesUnit: sold('last week'), weekAvgUnit: sold('average'),
  }
}
