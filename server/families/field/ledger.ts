import { entry } from '../../body.ts'
import type { Call } from '../../call.ts'
import { date } from '../../clock.ts'
import { beside, refuse } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import { inUnits } from '../../goods.ts'
import { mayChange, OF_ACCOUNT } from '../../rights.ts'
import { newId, save } from '../../saving.ts'
import { page, select, shown, type Selection } from '../../selection.ts'
import type { Row } from '../../store.ts'

// The stock ledgers of stores: a line for every product and inventory type, on which each day is reported.

export const OWN = 'QZ Product Inventory'
/** Spelt so by the clients. */
export const PROMOTION = 'Promotian Inventory'
const GOODS: Record<string, 'product' | 'promotionItem'> = { [OWN]: 'product', [PROMOTION]: 'promotionItem' }

const BASE = '/qz/kaSaleStorage'

/** Counts have three decimals, which sums of them must not lose to the machine. */
const thousandths = (value: number) => Math.round(value * 1000) / 1000

/** Outlets count in both units of a product. */
const inBoth = (row: Row, quantity: unknown, { store }: Pick<Call, 'store'>) =>
  inUnits({ ...store.get('product', row.prodId), id: '', orderQty: quantity }).orderQtyUnit

/** The line as a new day finds it: yesterday's stock, and nothing bought or sold yet. */
function today(line: Row, { clock }: Pick<Call, 'clock'>): Row {
  if (String(line.lastUpdated).startsWith(date(clock.now()))) return line
  return { ...line, yesStock: line.todayStock, todayIn: 0, todayOut: 0 }
}

const LINES: Selection = {
  kind: 'kaSaleStorage',
  match: ['inventoryType', 'prodId'],
  filters: { acctId: 'acctId', prodIdLists: (row, ids) => ids.split(',').includes(String(row.prodId)) },
  search: ['prodName', 'prodCode', 'abbreviation'],
  sort: 'prodCode',
  map: (row, call) => {
    const line = today(row, call)
    return { ...line, yesStockUnit: inBoth(line, line.yesStock, call), todayStockUnit: inBoth(line, line.todayStock, call) }
  },
}
const DAYS: Selection = {
  kind: 'kaSaleStorageDay',
  match: ['acctId', 'inventoryType', 'prodId'],
  sort: '-created',
  map: (day, call) => ({
    ...day,
    quantityInUnit: inBoth(day, day.quantityIn, call),
    quantityOutUnit: inBoth(day, day.quantityOut, call),
    quantityStockUnit: inBoth(day, day.quantityStock, call),
  }),
}
const SHOWN_DAYS = 30

const ofStore = (selection: Selection, call: Call) => (mayChange({ id: '', acctId: call.params.acctId }, OF_ACCOUNT, call) ? select(selection, call) : [])

/** Opens the ledger of a product at a store. One that is there already stays: the phone may have missed the answer. */
function open(sent: Row, call: Call): Row {
  const { store } = call
  const { acctId, prodId, inventoryType = OWN } = sent
  const account = store.get('account', acctId) ?? refuse('该网点不存在')
  if (!mayChange(sent, OF_ACCOUNT, call)) refuse('无权修改该网点的库存')
  const kind = entry(GOODS, inventoryType) ?? refuse('库存类型不正确')
  const goods = store.get(kind, prodId) ?? refuse('该产品不存在')
  const old = store.find('kaSaleStorage', (row) => row.acctId === acctId && row.prodId === prodId && row.inventoryType === inventoryType)
  if (old) return old
  const { prodCode, prodName, abbreviation, minUnit } = goods
  const counts = { yesStock: 0, todayIn: 0, todayOut: 0, todayStock: 0, quantityIn: 0, quantityOut: 0, quantityStock: 0, minUnitCount: 0 }
  return save({ id: newId(), acctId, acctName: account.acctName, inventoryType, prodId, prodCode, prodName, abbreviation, minUnit, ...counts }, {
    kind: 'kaSaleStorage', scope: OF_ACCOUNT, check: (row) => void (row.orgId = account.orgId),
  }, call)
}

/** What came and went today. The stock follows from yesterday's, which is the server's to know. */
function report(sent: Row, call: Call): Row {
  const { store, user, clock } = call
  const line = today(store.get('kaSaleStorage', sent.id) ?? refuse('请先添加该产品'), call)
  const [todayIn, todayOut] = [Number(sent.todayIn), Number(sent.todayOut)]
  const todayStock = thousandths(Number(line.yesStock) + todayIn - todayOut)
  if (!Number.isFinite(todayStock)) refuse('数量不正确')
  const day = { quantityIn: todayIn, quantityOut: todayOut, quantityStock: todayStock }
  const saved = save({
    ...line, ...day, todayIn, todayOut, todayStock, minUnitCount: todayStock, submitName: user.name, postnId: user.postn_id,
    // From when the figures are that were changed on the phone. In the field of this name it sends only the day.
    lastUpdated: sent.lastUpdated2,
  }, { kind: 'kaSaleStorage', scope: OF_ACCOUNT }, call)
  const { acctId, inventoryType, prodId, minUnit } = line
  store.put('kaSaleStorageDay', { id: `${line.id}-${date(clock.now())}`, acctId, inventoryType, prodId, minUnit, ...day, created: clock.text() })
  return saved
}

export const ledger: Family = (api) => {
  api.get([`${BASE}/queryAll`, `${BASE}/queryByExamplePage`], (call) => page(ofStore(LINES, call), LINES, call))
  api.get(`${BASE}/querySaleStorage`, (call) => beside({ rows: shown(ofStore(LINES, call), LINES, call) }))
  api.get(`${BASE}/querySaleStorageHistory`, (call) => beside({ rows: shown(ofStore(DAYS, call).slice(0, SHOWN_DAYS), DAYS, call) }))
  api.each(`${BASE}/batchInsert`, open)
  api.each(`${BASE}/insertOrUpdateSaleStorage`, report)
  api.list('/qz/product/queryPromotionProd', { kind: 'promotionItem', search: ['prodName', 'prodCode'], sort: 'prodCode' })
}
