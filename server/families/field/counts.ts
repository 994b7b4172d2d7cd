import { date } from '../../clock.ts'
import { recordsIn } from '../../body.ts'
import type { Call } from '../../call.ts'
import { refuse } from '../../envelope.ts'
import type { Api, Family } from '../../family.ts'
import type { Kind } from '../../kinds.ts'
import { mayChange, OF_ACCOUNT } from '../../rights.ts'
import { newId, save } from '../../saving.ts'
import { page, select } from '../../selection.ts'
import type { Row } from '../../store.ts'
import { storeGoods } from '../../storeGoods.ts'
import { warehouseStock } from '../accounts/dealers.ts'

// What is counted at outlets and KA stores: stock, batches near their end, sales. Clients count in a big and a
// small unit at outlets, and in the smallest at KA stores.

const isVisible = (row: Row, call: Call) => mayChange(row, OF_ACCOUNT, call)
const OF_PRODUCT = { match: ['acctId', 'prodId'], where: isVisible, search: ['prodName', 'prodCode', 'abbreviation'] }

/** What a count carries of the place and the goods; the place decides who finds it again. */
function countedAt(acctId: unknown, prodId: unknown, call: Call) {
  const { store, user, clock } = call
  const account = store.get('account', acctId) ?? refuse('该网点不存在')
  if (!isVisible({ id: '', acctId: account.id }, call)) refuse('无权修改该网点的数据')
  const { prodCode, prodName, abbreviation, prodUnit, transfer, minUnit, aliveDays } = store.get('product', prodId) ?? refuse('该产品不存在')
  return {
    acctId: account.id, postnId: account.postnId, orgId: account.orgId, dealerId: account.acctParentId,
    recordName: user.name, recordNameName: user.name, recordTime: clock.text(), collectPostnName: user.name, collectDate: date(clock.now()),
    prodId: String(prodId), prodCode, prodName, abbreviation, transferCount: Number(transfer), aliveDays, minUnit, maxUnit: prodUnit,
  }
}

type Goods = ReturnType<typeof countedAt>

/** A count belongs to those who look after the place, whoever counts there. */
const saveCount = (kind: Kind, goods: Goods, counted: Partial<Row>, call: Call): Row =>
  save({ id: newId(), ...counted }, { kind, scope: OF_ACCOUNT, check: (row) => void Object.assign(row, goods) }, call)

const wholeIn = (line: Row, ...names: string[]): number => {
  const count = names.map((name) => line[name]).find((value) => value !== undefined)
  return /^\d+$/.test(String(count)) ? Number(count) : refuse(`${String(line.prodCode ?? '')}数量不正确`)
}

const decimalIn = (line: Row, name: string): number => {
  const count = Number(line[name])
  return Number.isFinite(count) && String(line[name] ?? '') !== '' ? count : refuse(`${String(line.prodCode ?? '')}数量不正确`)
}

/** A product as it was counted. The count replaces the one before, and the change is noted, once also where it is sent twice. */
function countOutlet(line: Row, head: Row, call: Call): void {
  const { store, clock } = call
  const goods = countedAt(head.acctId, line.prodId, call)
  const { acctId, prodId, maxUnit, minUnit } = goods
  // On visits to dealers the counts have names of their own, beside the stored ones.
  const [big, small] = [wholeIn(line, 'afterStockBigUnit', 'maxUnitCount'), wholeIn(line, 'afterStockMinUnit', 'minUnitCount')]
  const old = store.find('stockItem', (row) => row.acctId === acctId && row.prodId === prodId)
  saveCount('stockItem', goods, {
    ...(old && { id: old.id }), maxUnitName: maxUnit, minUnitName: minUnit, maxUnitCount: big, minUnitCount: small,
    beforeStockBigUnit: big, beforeStockMinUnit: small, minimumUnitNum: big * goods.transferCount + small,
  }, call)
  const id = `${head.id}-${prodId}`
  const before = { bigUnitBeforeCount: old?.beforeStockBigUnit ?? 0, minUnitBeforeCount: old?.beforeStockMinUnit ?? 0 }
  saveCount('stockTrade', goods, {
    ...(!store.get('stockTrade', id) && before), id, changeDate: date(clock.now()), bigUnitTransactionNum: big, minUnitTransactionNum: small,
  }, call)
}

function countKaStore(line: Row, head: Row, call: Call): void {
  const goods = countedAt(head.acctId, line.prodId, call)
  const old = call.store.find('kaStockItem', (row) => row.acctId === goods.acctId && row.prodId === goods.prodId)
  const minimumUnitNum = decimalIn(line, 'minimumUnitNum')
  saveCount('kaStockItem', goods, { ...(old && { id: old.id }), minimumUnitNum, minUnitCount: minimumUnitNum }, call)
}

/** The products that have batches at an account, with whoever recorded the latest. */
function batchProducts(kind: Kind, call: Call): Row[] {
  const products = new Map<unknown, Row>()
  for (const batch of select({ kind, ...OF_PRODUCT, sort: 'created' }, call)) {
    const { acctId, prodId, prodCode, prodName, abbreviation, recordName, recordNameName, recordTime, created, lastUpdated } = batch
    products.set(prodId, {
      id: `${acctId}-${prodId}`, acctId, prodId, prodCode, prodName, abbreviation,
      recordName: recordName ?? recordNameName, recordNameName, recordTime: recordTime ?? created, created, lastUpdated,
    })
  }
  return [...products.values()]
}

/** All but the batches that are marked, by an empty text, as unchanged. */
function saveBatches(kind: Kind, lines: Row[], head: Partial<Row>, call: Call): void {
  call.store.transaction(() => {
    for (const { batchNum1: _1, batchNum2: _2, batchNum3: _3, tempMinUnitCount: _4, ...line } of lines) {
      if (line.dataOperationType === '') continue
      if (!line.productDate) refuse('请输入生产日期')
      const goods = countedAt(line.acctId ?? head.acctId, line.prodId ?? head.prodId, call)
      saveCount(kind, goods, line, call)
    }
  })
}

/** What an outlet sold in a period: a record for every product, tied together by an id of their own. */
function insertSales({ id, acctId, startDate, endDate, remark, prodList }: Row, call: Call): void {
  const { store, user } = call
  if (!id || !startDate || !endDate) refuse('销量信息不完整')
  store.transaction(() => {
    const period = { uniqueVolumeId: id, startDate, endDate, remark, submitterName: user.name }
    for (const sold of recordsIn(prodList)) {
      const units = recordsIn(sold.saleUnits ?? sold.unitList)
      const counts = units.flatMap((unit, at) => [[`unit${at + 1}Name`, unit.unitName], [`unit${at + 1}Count`, wholeIn(unit, 'unitCount')]])
      const goods = countedAt(acctId, sold.prodId, call)
      saveCount('saleVolume', goods, { ...period, ...Object.fromEntries(counts), id: `${String(id)}-${goods.prodId}` }, call)
    }
  })
}

const salesGroups = (call: Call): Row[] => {
  const groups = new Map<unknown, Row>()
  for (const line of select({ kind: 'saleVolume', ...OF_PRODUCT }, call)) {
    const { uniqueVolumeId, acctId, startDate, endDate, submitterName, remark } = line
    groups.set(uniqueVolumeId, { id: String(uniqueVolumeId), uniqueVolumeId, acctId, startDate, endDate, submitterName, remark })
  }
  return [...groups.values()]
}

function products(api: Api): void {
  const product = { kind: 'product' as const, search: ['prodName', 'prodCode', 'abbreviation'], sort: 'prodCode' }
  api.list('/qz/picker/queryPickerProds', { ...product, match: ['isEffective'] })
  const counted = { ...product, match: ['status', 'useStatus'] }
  // An order asks for a day: then it is the store's price list, whole, since its people look through it by class.
  api.get('/qz/product/queryByProdPage', (call) =>
    call.params.shipDate ? page(storeGoods(call), { pageSize: 1000 }, call) : page(select(counted, call), {}, call))
}

export const counts: Family = (api) => {
  products(api)

  for (const [path, kind, count] of [['/qz/stockItem', 'stockItem', countOutlet], ['/qz/kaStockItem', 'kaStockItem', countKaStore]] as const) {
    // What a warehouse has is asked by the same path.
    api.get(`${path}/queryByExamplePage`, (call) =>
      page(call.params.headId ? warehouseStock(call) : select({ kind, ...OF_PRODUCT, sort: 'prodCode' }, call), {}, call))
    api.post(`${path}/insertStockInfo`, (call) =>
      call.store.transaction(() => recordsIn(call.body.prodList).forEach((line) => count(line, call.body, call))))
  }
  api.list('/qz/stockTrade/queryByExamplePage', {
    kind: 'stockTrade',
    ...OF_PRODUCT,
    filters: {
      startDate: (row, day) => String(row.changeDate) >= day,
      endDate: (row, day) => String(row.changeDate) <= day,
    },
    sort: '-created',
  })

  for (const [path, kind] of [['/qz/batch', 'batch'], ['/qz/kaBatch', 'kaBatch']] as const) {
    api.get(`${path}/querybyProd`, (call) => page(batchProducts(kind, call), {}, call))
    api.list(`${path}/queryByExamplePage`, { kind, ...OF_PRODUCT, sort: 'productDate' })
    api.post(`${path}/insert`, (call) => saveBatches(kind, recordsIn(call.body.batchList), call.body, call))
    api.each(`${path}/batchUpdate`, (line, call) => saveBatches(kind, [line], {}, call))
  }

  for (const path of ['/qz/saleVolume', '/qz/kaSaleVolume']) {
    api.get(`${path}/saleVolumeGroup`, (call) => page(salesGroups(call), {}, call))
    api.list(`${path}/queryByExamplePage`, { kind: 'saleVolume', ...OF_PRODUCT, match: ['uniqueVolumeId'], sort: 'prodCode' })
    api.post(`${path}/insert`, (call) => insertSales(call.body, call))
    api.save(`${path}/batchUpdate`, { kind: 'saleVolume', scope: OF_ACCOUNT, check: (line) => void (wholeIn(line, 'unit1Count'), wholeIn(line, 'unit2Count')) })
  }
}
