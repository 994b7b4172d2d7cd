/*
 * Fills the store with promotion items, stock ledger lines for stores and outlets, and daily
 * reports behind each line. Accounts and products must already be there, because the lines are
 * made from what the store lists. The reports are made last, by reading the finished lines back
 * and working towards older days. In bulk mode it stops after the promotion items.
 */
import { OWN, PROMOTION } from '../families/field/ledger.ts'
import type { Row } from '../store.ts'
import type { Seeder } from './world.ts'

/** Code, name, unit, whether it is still given away. */
const PROMOTION_ITEMS = [
  ['Z101', '青竹保温杯', 'Pack', 'Y'],
  ['Z102', '青竹环保购物袋', 'Pack', 'Y'],
  ['Z103', '青竹儿童餐碗', 'Box', 'Y'],
  ['Z104', '青竹试饮装纯牛奶125ml', 'Box', 'Y'],
  ['Z105', '青竹卡通文具套装', 'Box', 'Y'],
  ['Z106', '青竹中秋礼品提袋', 'Pack', 'N'],
] as const

const DAYS = 4

/** Ledgers of KA stores and outlets, with the reports of the last days. */
export const ledger: Seeder = ({ store, between, past, bulk }) => {
  for (const [prodCode, prodName, minUnit, isEffective] of PROMOTION_ITEMS) {
    store.put('promotionItem', { id: `PR-${prodCode}`, prodCode, prodName, abbreviation: '', descTypeBill: '', minUnit, isEffective, created: past(200, '09:00') })
  }
  // Bulk seeding needs only the promotion items from here; the ledgers and their reports are left
  // out.
  if (bulk) return

  const openLine = (account: Row, goods: Row, inventoryType: string) => {
    const { id: acctId, acctName, orgId, postnId, createdBy, primaryPostnEmpName: submitName } = account
    const { prodCode, prodName, abbreviation, minUnit } = goods
    // Rows that carry no `prodId` are named by their own id, as the promotion items above are.
    const prodId = goods.prodId ?? goods.id
    const [quantityIn, quantityOut, yesStock] = [between(0, 40), between(5, 20), between(20, 90)]
    // Cannot go below zero: the smallest opening stock is 20 and at most 20 leave, so the worst
    // case is 20 + 0 - 20 = 0.
    const quantityStock = yesStock + quantityIn - quantityOut
    const created = past(1, '16:20')
    store.put('kaSaleStorage', {
      id: `PSI-${acctId}-${prodCode}`, acctId, acctName, orgId, postnId, createdBy, submitName, inventoryType, prodId, prodCode, prodName, abbreviation, minUnit,
      yesStock, todayIn: quantityIn, todayOut: quantityOut, todayStock: quantityStock, quantityIn, quantityOut, quantityStock, minUnitCount: quantityStock,
      created, lastUpdated: created,
    })
  }
  const products = store.list('product')
  for (const account of store.list('account')) {
    // Stops two short of the end so that the slice below still finds two neighbouring products.
    const from = between(0, products.length - 2)
    if (account.acctType === 'Store') for (const goods of products.slice(from, from + 2)) openLine(account, goods, OWN)
    if (account.acctType === 'KAStore') for (const item of store.list('promotionItem').slice(0, 3)) openLine(account, item, PROMOTION)
  }

  // Backwards from what is left now, so that every day begins with the stock of the one before.
  for (const line of store.list('kaSaleStorage')) {
    const { id, acctId, inventoryType, prodId, minUnit } = line
    let { quantityIn, quantityOut, quantityStock } = line as Row & Record<string, number>
    for (let ago = 1; ago <= DAYS; ago++) {
      const created = past(ago, '16:20')
      // The date in the id keeps the days of one line apart. The first report has the same time
      // and figures as the line itself.
      store.put('kaSaleStorageDay', { id: `${id}-${created.slice(0, 10)}`, acctId, inventoryType, prodId, minUnit, quantityIn, quantityOut, quantityStock, created })
      // Undoes the day's movements to get the closing stock of the day before: 70 left after 10 in
      // and 15 out means 75 before. It must run before new quantities are drawn, or the wrong
      // day's movements would be undone.
      quantityStock = quantityStock! - quantityIn! + quantityOut!
      ;[quantityIn, quantityOut] = [between(0, 20), between(0, 20)]
    }
  }
}
