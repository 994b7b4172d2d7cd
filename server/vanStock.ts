import type { Call } from './call.ts'
import { refuse } from './envelope.ts'
import { reaches } from './selection.ts'
import type { Row, Store } from './store.ts'

// Goods in the dealers' warehouses and vans. A van is a warehouse too.

export const OF_DEALER = { dealer: ['acctId'] }

/** A product in two units, and how much of it there is in the smallest one. */
const inUnits = ({ maxTransferCount, minTransferCount }: Row, totalNum: number) => {
  const [big, small] = [Number(maxTransferCount) || 1, Number(minTransferCount) || 1]
  return { totalNum, maxUnitNum: Math.trunc(totalNum / big), minUnitNum: Math.trunc((totalNum % big) / small) }
}

/** The stock of one product in a warehouse. */
export const stockOf = (store: Store, headId: unknown, prodId: unknown): Row | undefined =>
  store.find('carStock', (row) => row.headId === headId && row.prodId === prodId)

/** Records how much of a product a warehouse has; `newId` for one that it hasn't had yet, unless another record has it. */
export function setStock(store: Store, headId: string, prodId: string, total: number, newId?: string): Row {
  const old = stockOf(store, headId, prodId)
  if (old) return store.put('carStock', { ...old, ...inUnits(old, total) })
  const product = store.get('product', prodId) ?? refuse('产品不存在')
  const units = {
    maxUnit: product.prodUnit, maxTransferCount: product.transfer, minUnit: product.prodSubUnit, minTransferCount: product.subTransfer,
  }
  const id = newId && !store.withId(newId).length ? newId : `${headId}-${prodId}`
  const row = { id, headId, prodId, prodName: product.prodName, prodCode: product.prodCode, ...units }
  return store.put('carStock', { ...row, ...inUnits(row, total) })
}

/** Takes goods out of a warehouse, or brings them in where the quantity is below 0. Never more than there are. */
export function takeOut(store: Store, headId: string, prodId: string, quantity: number): void {
  const left = (Number(stockOf(store, headId, prodId)?.totalNum) || 0) - quantity
  if (left < 0) refuse(`${String(store.get('product', prodId)?.prodName ?? '产品')}库存不足`)
  setStock(store, headId, prodId, left)
}

/** How much of a product there is in a warehouse that the user may deal with. */
export const numberIn = (id: unknown, prodId: unknown, call: Call): number => {
  const found = call.store.get('carInfo', id)
  return found && reaches(OF_DEALER, call)(found) ? Number(stockOf(call.store, found.id, prodId)?.totalNum) || 0 : 0
}

/** The warehouse or van, if the user may deal with it. */
export function warehouseOf(id: unknown, call: Call): Row {
  const found = call.store.get('carInfo', id)
  return found && reaches(OF_DEALER, call)(found) ? found : refuse('该仓库不存在或无权查看')
}

/** Whether a record belongs to the van, or, without one, to any that the user may see. */
export function onVan(id: string | undefined, call: Call): (headId: unknown) => boolean {
  if (id) {
    const van = warehouseOf(id, call)
    return (headId) => headId === van.id
  }
  const isVan = ({ inventoryType }: Row) => inventoryType === 'Dealer Car Werehouse'
  const vans = new Set(call.store.list('carInfo').filter(isVan).filter(reaches(OF_DEALER, call)).map((row) => row.id))
  return (headId) => vans.has(String(headId))
}
