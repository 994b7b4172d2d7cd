/*
 * Derives one quotation from each opportunity that has a product list, copying customer, position
 * and goods from it. Opportunities and their accounts must therefore be stored first. A running
 * number per position spreads statuses and dates.
 */
import { cents } from '../goods.ts'
import type { Row } from '../store.ts'
import type { Seeder } from './world.ts'

const STATUSES = ['新建', '进行中', '已提交', '已批准', '已拒绝']

/** What was offered for the opportunities that have come far enough to have goods. */
export const quotations: Seeder = ({ store, past, day }) => {
  const numbers = new Map<unknown, number>()
  for (const { id: optyId, optyName, accntId, accnt, postnId, orgId, empId, prodList } of store.list('opty')) {
    if (!prodList) continue
    // Everybody has some of each status.
    const number = numbers.get(postnId) ?? 0
    // Counted only for opportunities with goods, so skipped ones leave no gap in the round of
    // statuses.
    numbers.set(postnId, number + 1)
    const id = `QT-${optyId}`
    const customer = store.get('account', accntId)!
    const lines = (prodList as Row[]).map(({ prodId, prodCode, prodName, price, promoPrice, qty }) =>
      ({ quoteId: id, prodId, prodCode, prodName, price, promoPrice, qty, amount: '', comments: '' }))
    const created = past(number % 20, '10:00')
    // Number 7 of a position is created 7 days ago, has status 已提交 (7 % 5 = 2) and is valid until
    // today; higher numbers up to 19 have run out. The total uses promoPrice, so 10 pieces at 8.55
    // add 85.5.
    store.put('quote', {
      id, quoteName: `${String(optyName)}报价`, acctId: accntId, acctName: accnt, payAcctId: accntId, payAcctName: accnt,
      contact: customer.fstContactName, contactTel: customer.fstContactPhone, newQuoteDate: created.slice(0, 10), validDate: day(7 - (number % 20)),
      isEffective: 'Y', quoteStatus: STATUSES[number % STATUSES.length], quoteVers: '1', postnId, orgId, createdBy: empId, created, lastUpdated: created,
      prodList: lines, quoteTotalAmount: cents(lines.reduce((sum, { promoPrice, qty }) => sum + Number(promoPrice) * Number(qty), 0)),
    })
  }
}
