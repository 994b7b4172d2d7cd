/*
 * Writes what was observed at accounts whose type ends in "Store": two records on competing goods,
 * two on shelf share, two on paving and one on a device. The test is case-sensitive, so "KAStore"
 * passes and "STORE" doesn't. Records go through the local put, which derives the id, copies the
 * account's owner fields and adds a photo where one is due. Accounts and products are read from
 * the store, so they have to be there first.
 */
import type { Row } from '../store.ts'
import type { Seeder } from './world.ts'

const COMPETITORS = [
  ['云岭', '高钙奶', '高钙低脂奶250ml'], ['晨曦', '儿童奶', '儿童早餐奶'], ['北原', '有机奶', '有机纯牛奶200ml'], ['蓝湾', '鲜牛奶', '娟姗鲜牛奶'],
] as const
const PROMOTIONS = [['Pile', '门口堆头，两箱减十元'], ['Discount', '单盒特价，到月底'], ['Gift', '买二赠一，送保温杯'], ['Shelf', '占用两组端架']] as const
const SHELVES = [['常温奶', '纯牛奶'], ['常温奶', '高端奶'], ['低温奶', '鲜牛奶'], ['酸奶', '杯装']] as const
const DEVICES = [['Freezer', '1.2'], ['Rack', '0.9'], ['Counter', '2']] as const

/**
 * Lengths are drawn as whole hundredths and become text only here, so 75 gives "0.75" and shares
 * are computed on exact integers.
 */
const meters = (hundredths: number) => (hundredths / 100).toFixed(2)

/** What was seen at outlets and KA stores: other makers' goods, shelf shares, devices, item paving. */
export const collected: Seeder = ({ store, between, pick, past, bulk, samplePhoto }) => {
  if (bulk) return
  const url = samplePhoto('collected')
  const products = store.list('product')

  for (const account of store.list('account').filter(({ acctType }) => String(acctType).endsWith('Store'))) {
    const { id: acctId, acctParentId, acctParentName, createdBy, primaryPostnEmpName: collectPostnName } = account
    // The id is made of account, type and number, so a number must not come twice for one type at
    // the same account. The given fields are spread last and win over the defaults.
    const put = (type: string, number: number, module: string, fields: Partial<Row>) => {
      // Hours and minutes both start at 10, so they have two digits without padding.
      const created = past(between(1, 20), `${between(10, 16)}:${between(10, 59)}`)
      const id = `CI-${acctId}-${type}-${number}`
      store.put('collectInfo', { id, type, acctId, acctParentId, acctParentName, createdBy, created, collectPostnName, collectDate: created, ...fields })
      if (number === 1) store.put('image', { id: `IMG-${id}`, module, parentid: id, url, createdBy, created })
    }

    const [brand, series, sequences] = pick(COMPETITORS)
    const sizes = between(50, 250)
    const total = between(300, 900)
    // Cuts to two decimals instead of rounding: 127 of 345 gives 3681.15…, then 3681, then
    // "36.81%".
    const percent = (part: number, all: number) => `${Math.trunc((part * 10_000) / all) / 100}%`
    put('VIE', 1, 'competingGoods', {
      brand, series, category: 'NEW', sequences, sizes: meters(sizes), totalSize: meters(total), percent: percent(sizes, total), remark: '陈列在主货架中层',
    })
    const [other, otherSeries] = pick(COMPETITORS)
    const [deviceType, remark] = pick(PROMOTIONS)
    put('VIE', 2, 'competingGoods', { brand: other, series: otherSeries, category: 'SALES', deviceType, remark, sizes: '', totalSize: '', percent: '' })

    for (const number of [1, 2]) {
      const { prodId, prodCode, prodName, abbreviation, unitList } = pick(products)
      const goods = { prodId, prodCode, prodName, abbreviation }
      const [category, shelf] = pick(SHELVES)
      // The ranges don't overlap, so the own part stays below the whole and the share below 100%.
      const [own, all] = [between(60, 300), between(320, 800)]
      put('SOS', number, 'SOS', {
        ...goods, brand: '青竹', category, series: shelf, pitchNum: between(1, 5), totalPitchNum: between(6, 14),
        sizes: meters(own), totalSize: meters(all), percent: percent(own, all),
      })
      const [big, small] = unitList as { unitName: string; transferCount: number }[]
      const [counts, length] = [between(0, 4), between(1, 9)]
      // Here totalSize is a count of small units, not metres: 2 big units of 12 and 5 loose ones
      // make 29.
      put('ITEM', number, 'pavingPhotos', {
        ...goods, counts, length, bigUnitName: big!.unitName, bigTransferCount: big!.transferCount, smallUnitName: small!.unitName,
        smallTransferCount: small!.transferCount, totalSize: counts * big!.transferCount + length, sizes: meters(between(40, 200)), pliesNum: between(1, 4),
      })
    }

    const [device, length] = pick(DEVICES)
    put('DEVICCE', 1, 'devicePhotos', { deviceType: device, existsFlag: 'Y', existsName: '有效', counts: String(between(1, 3)), length, remark: '' })
  }
}
