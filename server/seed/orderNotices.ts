/*
 * Gives every opportunity a code and an address, then writes an order notice with its items for
 * each contract that has a category. The codes must come first, because the notices read them back
 * from the store. Opportunities, accounts, positions and agreements have to be seeded before.
 */
import type { Seeder } from './world.ts'

/** What was ordered for contracts; opportunities get the numbers that notices name them by. */
export const orderNotices: Seeder = ({ store, day }) => {
  for (const { id, accntId } of store.list('opty')) {
    // `OP-007` gets the code `SJ007`. An account that is missing or has no address leaves the
    // address empty.
    store.update('opty', id, { optyCode: `SJ${id.slice(3)}`, optyAddr: store.get('account', accntId)?.address ?? '' })
  }
  // `at` counts after the filter, so the numbers of the notices have no gaps.
  store.list('agreement').filter(({ agrCategory }) => agrCategory).forEach((contract, at) => {
    const { id: agrId, accntId: acctId, acctName, postnId, orgId, orgName: org, fstName: saleMenName, empId: saleMenId, empTel: saleMenTel } = contract
    const { optyId, optyName, optyAddr, created, createdBy } = contract
    const isAbroad = contract.agrCategory === 'InternationalAgr'
    const id = `ON-${String(at + 1).padStart(3, '0')}`
    const stamps = { createdBy, created, lastUpdated: created }
    // The order number joins the contract's day without dashes and a counter of four digits,
    // `0001` for the first. Every fourth notice is already committed.
    store.put('orderNotice', {
      id, orderNoticeId: `XD${String(created).slice(0, 10).replaceAll('-', '')}${String(at + 1).padStart(4, '0')}`,
      orderNoticeType: isAbroad ? 'International Order' : 'Domestic Order', orderStatus: at % 4 === 3 ? 'Committed' : 'New',
      contractCode: contract.agrNumber, acctId, acctName, saleMenId, saleMenName, saleMenTel, postnId, postn: store.get('postn', postnId)?.postnName, orgId, org,
      optyId, optyName, optyCode: store.get('opty', optyId)?.optyCode, optyAddr, ...stamps,
      ...(isAbroad
        ? { contractType: '国际合同', deliveryDt: day(20), deliverySite: '上海港', installDemand: '冷藏集装箱' }
        : {
          sceneChareName: '周建国', sceneChareTel: '13851477001', serviceType: '销售', placeOrderType: '首次下单', approachDt: day(7),
          completedDt: day(21), wallThickness: '75mm', electricityUsage: '220V',
        }),
    })
    // Only detail lines of this very contract become items, numbered from 1 within the notice, as
    // in `ON-001-1`. Abroad and domestic items carry different fields.
    store.list('agreementItem').filter((item) => item.agrId === agrId && item.type === 'agrDetail').forEach(({ prodId, prodName, spec, buildNum, area }, number) => {
      const text = isAbroad ? { prodOrderNo: `SC${at + 1}-${number + 1}`, prodUnit: '箱', prodNum: '200' } : { specs: spec, ridgepoleNum: buildNum, area }
      store.put('orderNoticeItem', { id: `${id}-${number + 1}`, orderId: id, prodId, prodName, prodComments: '按合同约定供货', ...text, ...stamps })
    })
  })
}
