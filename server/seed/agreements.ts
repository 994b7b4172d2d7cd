/*
 * Completes the agreements already on file and then draws up a new one for each opportunity in one
 * of two late stages. Customer, owner and organisation are copied from the opportunity, so
 * opportunities, accounts, employees and products must be stored first. Product lines and demands
 * share one kind of record and are told apart by their type.
 */
import type { Row } from '../store.ts'
import type { Seeder } from './world.ts'

/** What came of the opportunities that were won or nearly so, and some deliveries abroad. */
export const agreements: Seeder = ({ store, between, pick, day, past }) => {
  // What dealers are to sell; with whom they have one is known already.
  for (const { id } of store.list('agreement')) {
    // One draw serves both figures, for example 400 a month and 4800 a year. The loop runs before
    // new agreements are added, so those do not get these values.
    const monthly = between(4, 9) * 100
    store.update('agreement', id, {
      status: 'Signed', area: 'East', province: '江苏省', city: '南京市', entity: 'Nanjing', deposit: '20000', solidMonthly: String(monthly),
      solidAnnual: String(monthly * 12),
      layersMonthly1: '150', layersAnnual1: '1800', projTarget: '600', ebizTarget: '240', storeNum: '3', audSituation: 'Passed',
    })
  }
  const products = store.list('product')
  const stages = ['成交', '谈判/合同']
  const agreed = store.list('opty').filter(({ stage }) => stages.includes(String(stage)))
  agreed.forEach((opportunity: Row, at) => {
    const { accntId, accnt: acctName, id: optyId, optyName, orgId, org: orgName, postnId, emp: fstName, empId } = opportunity
    const id = `AGR-${String(at + 1).padStart(3, '0')}`
    // The second of every five is a foreign one: at 1, 6, 11 and so on.
    const isAbroad = at % 5 === 1
    const busType = pick(['销售', '销售', '租赁'])
    // Agreements lie three days apart, oldest first: of ten, the first is 30 days old and the last
    // 3.
    const created = past((agreed.length - at) * 3, '15:00')
    const stamps = { createdBy: empId, created, lastUpdated: created }
    store.put('agreement', {
      id, agrNumber: `${isAbroad ? 'GJ' : 'GN'}${created.slice(0, 4)}${String(at + 1).padStart(4, '0')}`, agrVersion: 'V1.0',
      accntId, acctName, acctLevel: store.get('account', accntId)?.acctLevel, optyId, optyName, optyAddr: store.get('account', accntId)?.address,
      orgId, orgName, postnId, fstName, empId, empTel: store.get('emp', empId)?.phone, ...stamps,
      ...(isAbroad
        ? { agrCategory: 'InternationalAgr', agrType: pick(['Frame', 'Single']), prodProperties: 'Standard', agrAbstract: '常温奶出口，按季度发货。' }
        : { agrCategory: 'DomesticAgr', busType, floor: String(between(5, 30) * 100), transAmount: String(between(2, 9) * 100), materialsAmount: '680.5' }),
      ...(!isAbroad && busType === '租赁' && { leaseStrdate: day(-30), leaseEnddate: day(335) }),
    })
    // Two neighbouring products, starting at one of the first five: at 8 takes indexes 3 and 4.
    // The second index counts within the slice, so the ids end in -P1 and -P2.
    products.slice(at % 5, (at % 5) + 2).forEach(({ id: prodId, prodName, price }, number) => {
      const terms = isAbroad
        ? { totalPrice: String(between(20, 90) * 1000), estiMcost: '12000', estiLcost: '3500', estiMprofit: '4500', comments: '按季度发货' }
        : { spec: '标准', buildNum: String(between(1, 4)), area: String(between(10, 40)), price: String(price) }
      store.put('agreementItem', { id: `${id}-P${number + 1}`, type: 'agrDetail', agrId: id, prodId, prodName, prodDesc: '', ...terms, ...stamps })
    })
    const demand = isAbroad
      ? { demandItem: '单证', demandDesc: '随货提供产地证和检验报告。' }
      : { paymentType: '预付款', paymentInstr: '签订后七日内支付三成。' }
    store.put('agreementItem', { id: `${id}-D1`, type: 'agrDemand', agrId: id, ...demand, ...stamps })
  })
}
