/*
 * Makes 120 opportunities for the accounts of one customer type, with stage, amounts and owner.
 * The owner, position and organisation are copied from the customer, so accounts and products must
 * be seeded first. Those that have come far enough also carry a list of agreed goods.
 */
import { cents } from '../goods.ts'
import type { Row } from '../store.ts'
import type { Seeder } from './world.ts'

/** Stages with their chance in percent; most opportunities are young. */
const STAGES = [
  ['初步接洽', 10], ['初步接洽', 10], ['初步接洽', 30], ['需求确定', 30], ['需求确定', 50], ['方案/报价', 50], ['方案/报价', 70], ['谈判/合同', 90], ['成交', 100],
] as const
const PLANS = ['学生奶采购', '员工早餐奶项目', '自动售货机合作', '会议用奶年度框架', '酸奶专柜入场']

/** What was agreed on in an opportunity that has come far enough: some goods at nine tenths of their price. */
const agreedGoods = (optyId: string, products: readonly Row[]) =>
  products.map(({ id: prodId, prodCode, prodName, price, transfer }, at) => ({
    optyId, prodId, prodCode, prodName, price, promoPrice: cents(Number(price) * 0.9), qty: Number(transfer) * (at + 2), amount: '', comments: '',
  }))

export const opportunities: Seeder = ({ store, between, pick, day, past, later }) => {
  // At least one such account is needed, since the loop below takes a customer for every number.
  const customers = store.list('account').filter(({ acctType }) => acctType === '普通客户')
  const products = store.list('product')
  for (let number = 1; number <= 120; number++) {
    const id = `OP-${String(number).padStart(3, '0')}`
    // Goes round the customers in turn, so they get almost equally many opportunities.
    const customer = customers[number % customers.length]!
    const [stage, rate] = pick(STAGES)
    // Higher numbers are newer: number 1 is 89 days old, from 119 * 0.75 rounded down, and number
    // 120 is from today.
    const created = past(Math.floor((120 - number) * 0.75), '11:00')
    const qty = between(50, 900) * 100
    const price = between(24, 60) / 10
    // Kept as text with two decimals: 5000 pieces at 2.4 give `12000.00`.
    const amount = (qty * price).toFixed(2)
    const { id: accntId, acctName: accnt, postnId, postn, orgId, empId, firstName: emp } = customer
    // Goods appear from a chance of 50 on; below that `prodList` is missing altogether. Number 7
    // gets the three products from index 2, as 7 % 5 is 2.
    store.put('opty', {
      id, optyName: `${String(accnt)}${pick(PLANS)}`, accntId, accnt, stage, rate: String(rate),
      status: stage === '成交' ? 'Committed' : 'New', source: pick(['Visit', 'Referral', 'Exhibition']), typeCd: '普通商机', optyGrade: pick(['A', 'B', 'C']),
      salesArea: pick(['North', 'South']),
      // The total is worked out from the forecast whenever the form opens.
      qty, price, totalAmount: amount, dayPrice: '0', dayAmount: '0', dayTotal: '0.00', amount,
      startDt: day(between(5, 120)), optyDt: created.slice(0, 10), contactId: `CT-${accntId}`, contact: customer.fstContactName,
      ...(rate >= 50 && { prodList: agreedGoods(id, products.slice(number % 5, (number % 5) + 3)) }),
      postnId, postn, orgId, org: customer.orgName, empId, emp, managerId: empId, managerName: emp, managerOrgName: customer.orgName,
      createdBy: empId, created, lastUpdated: later(created, between(0, 20_000)),
    })
  }
}
