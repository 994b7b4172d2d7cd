/*
 * Derives further figures from stock and batches already in the store. Each stock item gets three
 * stock changes and a sales line, and each batch of either kind gets two older siblings. Sales
 * lines of one outlet share a period, kept in a map while the stock items are walked. In bulk mode
 * nothing is written.
 */
import type { Row } from '../store.ts'
import type { Seeder } from './world.ts'

const REMARKS = ['', '周末促销期间', '学校放假，销量略低', '新增冷柜陈列']

/** What else was counted where stock was: its changes, further batches, and what outlets sold. */
export const counts: Seeder = ({ store, between, pick, day, past, bulk }) => {
  if (bulk) return
  const about = (
    { acctId, postnId, orgId, dealerId, createdBy, prodId, prodCode, prodName, abbreviation, collectPostnName, transferCount, aliveDays, minUnit }: Row
  ) => ({
    acctId, postnId, orgId, dealerId, createdBy, prodId, prodCode, prodName, abbreviation, collectPostnName, recordNameName: collectPostnName,
    transferCount, aliveDays, minUnit,
  })

  // By account id, so the remark is picked once per outlet and its lines agree on dates and
  // submitter.
  const sold = new Map<unknown, Row>()
  for (const stock of store.list('stockItem')) {
    const { maxUnit, minUnit, beforeStockBigUnit, beforeStockMinUnit, collectDate } = stock
    // Changes are written backwards from the counted stock. If 5 big units were counted and 2 are
    // drawn as the count before, the latest change goes from 2 to 5, and the one a week earlier
    // must end at 2.
    let [bigUnitTransactionNum, minUnitTransactionNum] = [beforeStockBigUnit, beforeStockMinUnit]
    for (const ago of [0, 7, 14]) {
      const [bigUnitBeforeCount, minUnitBeforeCount] = [between(0, 6), between(0, 7)]
      const created = past(ago + 1, '15:10')
      store.put('stockTrade', {
        id: `TR-${stock.id}-${ago}`, ...about(stock), maxUnit, created, changeDate: ago ? created.slice(0, 10) : collectDate,
        bigUnitBeforeCount, bigUnitTransactionNum, minUnitBeforeCount, minUnitTransactionNum,
      })
      ;[bigUnitTransactionNum, minUnitTransactionNum] = [bigUnitBeforeCount, minUnitBeforeCount]
    }

    const period = sold.get(stock.acctId) ?? {
      id: `SV-${String(stock.acctId)}`, startDate: day(-8), endDate: day(-2), remark: pick(REMARKS), submitterName: stock.collectPostnName, created: past(1, '16:40'),
    }
    sold.set(stock.acctId, period)
    // The id after the spreads replaces the period's own, which lives on in uniqueVolumeId and
    // ties the outlet's lines together.
    store.put('saleVolume', {
      ...period, ...about(stock), id: `${period.id}-${String(stock.prodCode)}`, uniqueVolumeId: period.id,
      unit1Name: maxUnit, unit1Count: between(1, 12), unit2Name: minUnit, unit2Count: between(0, 7),
    })
  }

  // Goods stand on the shelf from several batches: fresh ones, older ones, and what has to go soon.
  for (const kind of ['batch', 'kaBatch'] as const) {
    // Walks a copy, since the loop puts rows of the same kind and must not take its own additions
    // for batches to extend.
    for (const batch of [...store.list(kind)]) {
      const { id, aliveDays, transferCount } = batch as Row & Record<string, number>
      for (const [at, part] of [0.2, 0.5].entries()) {
        // With 21 days of life the two were made 5 and 11 days ago, as fractions round up.
        const productDate = day(-Math.ceil(aliveDays! * part))
        const [unit1Count, unit2Count] = [between(0, 3), between(1, 7)]
        store.put(kind, {
          ...batch, id: `${String(id)}-${at + 2}`, productDate, batchNum: `${productDate.replaceAll('-', '')} B0${at + 1}`,
          unit1Count, unit2Count, minUnitCount: unit1Count * transferCount! + unit2Count,
        })
      }
    }
  }
}
