/*
 * Supplies reference data that doesn't depend on who asks: value lists, places, product series and
 * order types, and also batches of new ids and codes. Places and order types are flattened into
 * rows once, when the module loads, and the routes then filter or return them. lastUpd is set at
 * the same moment, so after a restart clients see a newer date.
 */
import { entry } from '../body.ts'
import { dateTime } from '../clock.ts'
import type { Family } from '../family.ts'
import { newId } from '../saving.ts'
import areas from '../seed/areas.json' with { type: 'json' }
import { valueLists } from '../seed/valueLists.ts'

type Area = [level: string, name: string, parent: string]

/**
 * A province P with a city C and the counties 'A B' becomes State P, City C under P, and County A
 * and B under C. County names are split at spaces, so none may contain one.
 */
const addresses = (Object.entries(areas) as [string, Record<string, string>][])
  .flatMap(([province, cities]): Area[] => [
    ['State', province, '中国'],
    ...Object.entries(cities).flatMap(([city, counties]): Area[] => [
      ['City', city, province],
      ...counties.split(' ').map((county): Area => ['County', county, city]),
    ]),
  ])
  .map(([t, n, p]) => ({ t, n, p }))

/** Series by brand, of other makers' goods, and by category, of the shelves they share. */
const SERIES: Record<string, Record<string, string>> = {
  vie: { 云岭: '纯牛奶 高钙奶 酸奶', 晨曦: '纯牛奶 儿童奶', 北原: '有机奶 鲜牛奶 酸奶', 蓝湾: '鲜牛奶 乳酸菌饮品' },
  sos: { 常温奶: '纯牛奶 高端奶 儿童奶', 低温奶: '鲜牛奶 低脂鲜奶', 酸奶: '杯装 瓶装 盒装', 含乳饮料: '核桃乳 乳酸菌饮品' },
}

/** Direct-order types by sales centre: code, text, main type. */
const ORDER_TYPES = {
  NormalSalesCenter: [
    ['Ordinary Order', '普通订单', 'Ordinary Order'],
    ['Compensation Loss', '补损订单', 'Ordinary Order'],
    ['Simulated Loss1', '模拟损耗', 'Ordinary Order'],
    ['Gift Order', '赠品订单', 'Gift Order'],
  ],
  FreshSalesCenter: [
    ['Ordinary Order1', '低温普通订单', 'Ordinary Order'],
    ['Compensation Loss1', '低温补损订单', 'Ordinary Order'],
    ['Gift Order1', '低温赠品订单', 'Gift Order'],
  ],
}

/**
 * Each type carries its centre, which queryOrderType filters by and then takes out of its reply.
 */
export const orderTypes = Object.entries(ORDER_TYPES).flatMap(([center, types]) =>
  types.map(([orderTypeCode, orderTypeVal, orderMainType]) => ({ center, orderTypeCode, orderTypeVal, orderMainType })),
)

/** The lists are read once, when the server starts: so that is when they may have changed. */
const lastUpd = dateTime(new Date())

/** The lists that every client keeps a copy of. */
export const reference: Family = (api) => {
  api.get('/base/staticvalue/queryAll', () => valueLists)
  // The country goes in front as the root: the State rows name it as their parent, and its own
  // parent is empty.
  api.get('/base/address/queryAddress', () => [{ t: 'Country', n: '中国', p: '' }, ...addresses])

  // An unknown type gives an empty list. The id joins brand and series because a series name such
  // as 纯牛奶 occurs under more than one brand.
  api.get('/qz/brandProd/queryAll', ({ params }) =>
    Object.entries(entry(SERIES, params.type) ?? {}).flatMap(([brand, series]) =>
      series.split(' ').map((name) => ({ id: `${brand}-${name}`, brand, series: name })),
    ),
  )

  api.get('/mobile/system/getLoadDataFlag', () => ['LOV', 'ADDRESS', 'SOS', 'CG'].map((type) => ({ type, lastUpd })))

  api.get('/mobile/directOrder/queryOrderType', ({ params }) =>
    orderTypes.filter(({ center }) => center === params.marketCenter).map(({ center: _, ...type }) => type))

  api.post('/mobile/image/getId', () => Array.from({ length: 50 }, newId))
  // The code is a P followed by the first eight characters of a new id, in capitals.
  api.post('/mobile/image/getProdCode', () => Array.from({ length: 10 }, () => `P${newId().slice(0, 8).toUpperCase()}`))
}
