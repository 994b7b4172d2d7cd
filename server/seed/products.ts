/*
 * Fills the store with products and with price lists that cover them. PRODUCTS and CLASSES are
 * joined into full product records, and that same range then drives the price items, so codes,
 * units and classes agree between the two. Accounts should already be stored, because a price list
 * looks up its owner there. In bulk mode the tables are stretched to 500 products and 200 lists,
 * which makes 100,000 price items.
 */
import { cents } from '../goods.ts'
import type { Seeder } from './world.ts'

/** Code, name, short name, class, size, price of a case, units: big, pieces in it, small. */
const PRODUCTS = [
  ['1001', '青竹纯牛奶250ml*24', '纯牛奶250', 'Normal', '250ml*24盒', 58, 'Case', 24, 'Box'],
  ['1002', '青竹纯牛奶1L*12', '纯牛奶1L', 'Normal', '1L*12盒', 108, 'Case', 12, 'Box'],
  ['1003', '青竹纯牛奶200ml*20袋', '纯牛奶袋装', 'Normal', '200ml*20袋', 38, 'Case', 20, 'Bag'],
  ['1004', '青竹高钙低脂奶250ml*24', '高钙低脂奶', 'Normal', '250ml*24盒', 64, 'Case', 24, 'Box'],
  ['1005', '青竹脱脂牛奶250ml*24', '脱脂牛奶', 'Normal', '250ml*24盒', 64, 'Case', 24, 'Box'],
  ['1006', '青竹有机纯牛奶200ml*12', '有机纯牛奶', 'Normal', '200ml*12盒', 72, 'Case', 12, 'Box'],
  ['1007', '青竹牧场纯牛奶250ml*12', '牧场纯牛奶', 'Normal', '250ml*12盒', 66, 'Case', 12, 'Box'],
  ['1008', '青竹儿童成长奶190ml*12', '儿童成长奶', 'Normal', '190ml*12盒', 48, 'Case', 12, 'Box'],
  ['1009', '青竹中老年高钙奶250ml*12', '中老年高钙奶', 'Normal', '250ml*12盒', 46, 'Case', 12, 'Box'],
  ['1010', '青竹A2纯牛奶250ml*10', 'A2纯牛奶', 'Normal', '250ml*10盒', 78, 'Case', 10, 'Box'],
  ['2001', '青竹鲜牛奶950ml', '鲜牛奶950', 'Fresh', '950ml*8瓶', 112, 'Case', 8, 'Bottle'],
  ['2002', '青竹鲜牛奶450ml', '鲜牛奶450', 'Fresh', '450ml*12瓶', 96, 'Case', 12, 'Bottle'],
  ['2003', '青竹鲜牛奶200ml屋顶包', '鲜牛奶屋顶包', 'Fresh', '200ml*16盒', 64, 'Case', 16, 'Box'],
  ['2004', '青竹巴氏低脂鲜奶450ml', '低脂鲜奶', 'Fresh', '450ml*12瓶', 102, 'Case', 12, 'Bottle'],
  ['3001', '青竹原味酸奶100g*8杯', '原味酸奶', 'Yogurt', '100g*8杯', 72, 'Pack', 8, 'Cup'],
  ['3002', '青竹草莓酸奶100g*8杯', '草莓酸奶', 'Yogurt', '100g*8杯', 74, 'Pack', 8, 'Cup'],
  ['3003', '青竹黄桃果粒酸奶150g', '黄桃果粒酸奶', 'Yogurt', '150g*12杯', 60, 'Case', 12, 'Cup'],
  ['3004', '青竹希腊酸奶205g*12', '希腊酸奶', 'Yogurt', '205g*12盒', 62, 'Case', 12, 'Box'],
  ['3005', '青竹零蔗糖酸奶200g*10', '零蔗糖酸奶', 'Yogurt', '200g*10瓶', 58, 'Case', 10, 'Bottle'],
  ['3006', '青竹老酸奶139g*12', '老酸奶', 'Yogurt', '139g*12碗', 48, 'Case', 12, 'Cup'],
  ['4001', '青竹核桃乳240ml*20', '核桃乳', 'Drink', '240ml*20盒', 52, 'Case', 20, 'Box'],
  ['4002', '青竹红枣牛奶饮品250ml*24', '红枣牛奶', 'Drink', '250ml*24盒', 50, 'Case', 24, 'Box'],
  ['4003', '青竹乳酸菌饮品100ml*20', '乳酸菌饮品', 'Drink', '100ml*20瓶', 36, 'Case', 20, 'Bottle'],
  ['4004', '青竹咖啡牛奶250ml*12', '咖啡牛奶', 'Drink', '250ml*12盒', 45, 'Case', 12, 'Box'],
] as const

/** Classes: transport class with its text, shelf class with its text, days that the goods keep. */
const CLASSES = {
  Normal: ['Ambient', '常温', 'Milk', '纯奶', 180],
  Fresh: ['Chilled', '保鲜', 'FreshMilk', '鲜奶', 15],
  Yogurt: ['Chilled', '保鲜', 'Yogurt', '酸奶', 21],
  Drink: ['Ambient', '常温', 'Drink', '乳饮料', 180],
} as const

/** Whose price list, its name, and its level against the list price. */
const PRICE_LISTS = [
  ['DL-01', '流通渠道价目表', 1.08],
  ['DL-02', '流通渠道价目表', 1.08],
  ['DL-03', '流通渠道价目表', 1.1],
  ['KA-01', '重点客户价目表', 1.02],
  ['KA-02', '重点客户价目表', 1.03],
  ['PURCHASE', '经销商采购价目表', 0.9],
] as const

export const products: Seeder = ({ store, between, day, past, bulk }) => {
  const created = past(400, '09:00')
  // Rows are unpacked by position, so a new column in PRODUCTS has to be added at the same place
  // here.
  const made = PRODUCTS.map(([prodCode, prodName, abbreviation, category, modelName, casePrice, big, pieces, small]) => {
    const id = `PR-${prodCode}`
    // The class is the key into CLASSES; both tables are constant, so a class without a row there
    // fails type checking.
    const [logisBill, descLogisBill, typeBill, descTypeBill, aliveDays] = CLASSES[category]
    // Screens cut two characters off the time of a unit.
    const units = [
      { id: `${id}-1`, unitName: big, transferCount: pieces, created: `${created}.0` },
      { id: `${id}-2`, unitName: small, transferCount: 1, created: `${created}.0` },
    ]
    // Every price is that of the smallest unit.
    const price = cents(casePrice / pieces)
    // The other prices derive from the price per piece, not from that of the case. For 3001 a pack
    // of 72 with 8 cups gives 9 a cup, hence 8.55 as promoPrice and 9.72 as salePrice. transfer
    // and subTransfer say how many pieces the big and the small unit hold, here 8 and 1.
    return {
      id, prodId: id, prodCode, prodName, abbreviation, modelName, brand: '青竹', prodBigCategory: category,
      logisBill, descLogisBill, typeBill, descTypeBill, aliveDays,
      price, promoPrice: cents(price * 0.95), basePrice: price, salePrice: cents(price * 1.08),
      unit: big, prodUnit: big, transfer: pieces, prodSubUnit: small, subTransfer: 1, minUnit: small, saleUnits: units, unitList: units,
      status: 'Active', useStatus: 'Effective', isEffective: 'Y', prodImgUrl: '', created,
    }
  })
  // Price items are made from this range too, so each product stored below gets a price in each
  // list.
  const range = bulk
    ? Array.from({ length: 500 }, (_, number) => {
        // The 24 real products serve as models in turn: number 24 copies the first again, number
        // 25 the second.
        const model = made[number % made.length]!
        // The story's own products come first: others refer to them.
        if (number < made.length) return model
        // Copies get codes from 5024 to 5499, clear of the codes in the table. Only id, prodId,
        // code and name are replaced, so prices, class and units, with the ids of those units,
        // stay those of the model.
        const id = `PR-${5000 + number}`
        return { ...model, id, prodId: id, prodCode: String(5000 + number), prodName: `${model.prodName} ${number + 1}号` }
      })
    : made
  for (const product of range) store.put('product', product)

  // The six named lists keep their places in bulk mode, and the rest is made up from the index:
  // number 100 becomes owner X100 with level 1.1.
  const lists = bulk
    ? Array.from({ length: 200 }, (_, number) => PRICE_LISTS[number] ?? ([`X${number}`, `区域价目表${number}`, 1 + number / 1000] as const))
    : PRICE_LISTS
  for (const [owner, priceListName, level] of lists) {
    // Purchasing refers to PL-PURCHASE by this id, so the form of the id and that owner name
    // belong together.
    const priceListId = `PL-${owner}`
    // One term is spread into the list and into its items, so that both cover the same days.
    const term = { startDate: day(-365), endDate: '' }
    // An owner for whom no account is found leaves accntId empty instead of failing.
    store.put('priceList', {
      id: priceListId, priceListId, priceListName, accntId: store.get('account', owner)?.id ?? '', currency: '人民币', isAcctDefault: 'Y', ...term,
      created: past(365, '09:00'),
    })
    // Drawn once for each list, so all its items show the same update.
    const lastUpdated = past(between(1, 60), '09:00')
    // The level multiplies the price per piece. At 9 a cup, 3001 costs 9.72 in PL-DL-01 and 8.1 in
    // PL-PURCHASE.
    for (const { prodId, prodCode, prodName, abbreviation, unitList, minUnit, logisBill, typeBill, descLogisBill, descTypeBill, price } of range) {
      store.put('priceItem', {
        id: `${priceListId}-${prodCode}`, priceListId, prodId, prodCode, prodName, abbreviation, unitList, minUnit,
        price: cents(price * level), logisBill, typeBill, descLogisBill, descTypeBill, ...term, lastUpdated,
      })
    }
  }
}
