/*
 * Derives shipping orders and their lines from the standard purchase orders that are closed or
 * delivered. Each shipment takes its id from its order, and the lines hang on that id through
 * `headId`. Orders, accounts, addresses, employees and products must be seeded first, as the
 * lookups assume a hit.
 */
import { cents } from '../goods.ts'
import type { Seeder } from './world.ts'

/** How the orders of dealers that have left the firm were sent: some have arrived, some are still to be confirmed. */
export const shipping: Seeder = ({ store, later }) => {
  const sent = store.list('purchaseOrder').filter(({ status, orderMainType }) => (status === 'Closed' || status === 'Delivered') && orderMainType === 'Standard Order')
  for (const order of sent) {
    const { id: purchaseOrderId, acctId, acctName, receiveAddrId, receiveAddrName, status } = order
    const id = `SH-${purchaseOrderId}`
    const hasArrived = status === 'Closed'
    // `later` counts in minutes, so goods leave five hours after the order.
    const sentDate = later(String(order.created), 300)
    const shippingOrderCode = String(order.orderCode).replace('CG', 'FY')
    const postn = store.get('account', acctId)!.postnId
    // Matches an employee's first position alone; somebody who holds the account's position as a
    // second one is not found.
    const salesman = store.find('emp', ({ postns }) => postns[0] === postn)!.name
    store.put('shippingOrder', {
      id, shippingOrderCode, purchaseOrderId, acctId, accntName: acctName, addressName: receiveAddrName, addressId: store.get('acctAddress', receiveAddrId)!.siebelId,
      // Three days on the road.
      lastUpdated: hasArrived ? later(sentDate, 3 * 24 * 60) : '', sentDate, salesman, arrivalStatus: hasArrived ? 'Confirmed' : 'Unconfirmed',
    })
    for (const line of store.list('purchaseOrderItem').filter(({ headId }) => headId === purchaseOrderId)) {
      const { prodId, prodName, minUnit, discount, afterAmount } = line
      // Big units times pieces per unit: 5 cases of 24 give 120.
      const pieces = Number(line.qty) * Number(line.transfer)
      store.put('shippingOrderItem', {
        id: `${id}-${String(prodId)}`, headId: id, prodCode: store.get('product', prodId)!.prodCode, prodName, shouldSendNum: pieces, sendNum: pieces,
        minimumUnit: minUnit,
        unitPrice: discount, shouldSendMoney: cents(Number(afterAmount)), sendMoney: cents(Number(afterAmount)), wareHouse: '南京常温仓',
        batch: `${sentDate.slice(0, 10).replaceAll('-', '')}A`,
      })
    }
  }
}
