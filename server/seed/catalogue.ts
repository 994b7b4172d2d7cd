import { cents } from '../goods.ts'
import type { Seeder } from './world.ts'

/** Displays that shops have built: name, space, style, colour. */
const CASES = [
  ['开学季牛奶堆头', 'Pile', 'Festival', 'Blue'],
  ['冷柜酸奶陈列', 'Cooler', 'Fresh', 'Red'],
  ['收银台小食架', 'Counter', 'Simple', 'Yellow'],
  ['春节礼盒堆头', 'Pile', 'Festival', 'Red'],
  ['纯牛奶主货架', 'Shelf', 'Simple', 'Blue'],
  ['鲜奶冷藏专柜', 'Cooler', 'Simple', 'Green'],
  ['儿童奶乐园', 'Shelf', 'Playful', 'Yellow'],
  ['牧场主题端架', 'Shelf', 'Fresh', 'Green'],
  ['夏日乳饮堆头', 'Pile', 'Playful', 'Yellow'],
  ['早餐奶收银台', 'Counter', 'Fresh', 'Blue'],
] as const

const HIGH_END = /有机|牧场|A2/
const CHILDREN = /儿童/

const seriesOf = (name: string, category: string) => {
  if (HIGH_END.test(name)) return 'HighEnd'
  return CHILDREN.test(name) ? 'Children' : category
}

/** What the catalogue says of products, the displays, and for whom those can order who look after customers. */
export const catalogue: Seeder = ({ store, past, bulk }) => {
  /** Those of a benchmark look like the product that they are copies of. */
  const drawings = new Map<unknown, unknown>()
  for (const product of store.list('product')) {
    const { id, price, abbreviation, prodBigCategory, modelName } = product
    if (!drawings.has(abbreviation)) drawings.set(abbreviation, product.prodCode)
    store.put('product', {
      ...product, factoryPrice: cents(Number(price) * 0.7), prodGroup: prodBigCategory, prodMatSeries: seriesOf(String(abbreviation), String(prodBigCategory)),
      batteryType: id.endsWith('5') ? 'New' : 'Regular', prodModelId: modelName, iseffective: 'Y', drawing: drawings.get(abbreviation),
    })
  }
  if (bulk) {
    const known = store.list('product')
    for (let number = known.length; number < 2000; number++) {
      const model = known[number % known.length]!
      const id = `PR-${10_000 + number}`
      store.put('product', { ...model, id, prodId: id, prodCode: String(10_000 + number), prodName: `${String(model.prodName)} ${number + 1}号` })
    }
  }

  // Those who look after customers order for a few outlets too.
  for (const { id, teamPostnIds = [] } of store.list('account').filter(({ acctType }) => acctType === 'Store').slice(0, 4)) {
    store.update('account', id, { teamPostnIds: [...(teamPostnIds as string[]), 'POS-CRM', 'POS-VRL'] })
  }

  CASES.forEach(([caseName, space, style, color], number) => {
    store.put('caseBase', { id: `CASE-${String(number + 1).padStart(2, '0')}`, caseName, space, style, color, created: past(30 - number, '10:00') })
  })
}
