/*
 * Lets users find shipping orders within their reach, read the lines and confirm an arrival. Lists
 * of orders and of lines start from the same selection, while reading or confirming a single order
 * goes through one lookup that checks the same scope. Confirming closes the purchase order, marks
 * its lines received, books the goods into the warehouse and sets the shipping order's status, all
 * in one transaction. That status is also what turns a second confirmation away.
 */
import type { Call } from '../../call.ts'
import { beside, refuse } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import { linesOf, type DocumentOptions } from '../../saving.ts'
import { page, reaches, select, type Selection } from '../../selection.ts'
import type { Row } from '../../store.ts'
import { takeOut } from '../../vanStock.ts'
import { change } from '../../versions.ts'

// What the firm has sent to a dealer, and whether it has arrived.

const ITEMS: DocumentOptions['lines'] = { kind: 'shippingOrderItem', field: 'shippingOrderItemList', head: 'headId' }
const OF_DEALER = { dealer: ['acctId'] }

/** Goods under way are found by the day on which they were sent. */
const dayOf = ({ lastUpdated, sentDate }: Row) => String(lastUpdated || sentDate).slice(0, 10)
/**
 * An empty or blank text is contained in everything, so a filter left blank lets every row
 * through.
 */
const has = (field: string) => (row: Row, text: string) => String(row[field]).includes(text.trim())

const ORDERS: Selection = {
  kind: 'shippingOrder', scope: OF_DEALER, match: ['addressId', 'arrivalStatus'],
  filters: {
    // Both ends count: a row of 2024-05-20 09:30 is cut to 2024-05-20 and passes with that day as
    // start and as end. Days in this form sort correctly as text.
    submitStartDate: (row, day) => dayOf(row) >= day, submitEndDate: (row, day) => dayOf(row) <= day,
    shippingOrderCode: has('shippingOrderCode'), salesman: has('salesman'),
  },
}

/**
 * An unknown id and an order out of reach get the same refusal, so the answer does not tell which
 * it was.
 */
const orderOf = (id: unknown, call: Call): Row => {
  const order = call.store.get('shippingOrder', id)
  return order && reaches(OF_DEALER, call)(order) ? order : refuse('发运单不存在或无权查看')
}

function confirm(call: Call): Row {
  const { store, body } = call
  const order = orderOf(body.id, call)
  if (order.arrivalStatus === 'Confirmed') refuse('该发运单已确认到货')
  const lines = linesOf(store, ITEMS, order.id)
  // The sent list serves only to compare the number of lines; the quantities booked below come
  // from the stored ones.
  if (!Array.isArray(body.shippingOrderItemList) || body.shippingOrderItemList.length !== lines.length) refuse('发运单明细不完整，请重新打开后确认')
  return store.transaction(() => {
    store.update('purchaseOrder', String(order.purchaseOrderId), { status: 'Closed' })
    for (const { id, qty } of store.list('purchaseOrderItem').filter(({ headId }) => headId === order.purchaseOrderId)) {
      store.update('purchaseOrderItem', id, { status: 'Received', actualReceiptedAmount: qty })
    }
    // What arrived is in his warehouse from now on.
    const warehouse = store.find('carInfo', ({ acctId, inventoryType }) => acctId === order.acctId && inventoryType === 'Dealer Fixed Werehouse')!
    // The amount is negated because `takeOut` is used here to put in: 24 sent is passed as -24.
    // Lines name their product by code, the stock by id, hence the lookup.
    for (const { prodCode, sendNum } of lines) takeOut(store, warehouse.id, store.find('product', (row) => row.prodCode === prodCode)!.id, -Number(sendNum))
    return change('shippingOrder', order.id, { arrivalStatus: 'Confirmed' }, call)!
  })
}

/** The lines of all orders that the filters let through. */
function sentLines(call: Call) {
  const { store, params: { prodName = '', wareHouse = '' } } = call
  const rows = select(ORDERS, call).flatMap(({ id, shippingOrderCode, salesman, lastUpdated }) =>
    linesOf(store, ITEMS, id).filter((line) => has('prodName')(line, prodName) && has('wareHouse')(line, wareHouse))
      .map((line): Row => ({ ...line, shippingOrderCode, salesman, lastUpdated })))
  // Paging comes after the orders are spread out into lines, so a page counts lines and one order
  // may run over two pages.
  return page(rows, {}, call)
}

export const arrival: Family = (api) => {
  api.list('/dms/shippingOrder/queryByExamplePage', ORDERS)
  api.post('/dms/shippingOrder/arrivalConfirmationUpdate', confirm)
  api.get('/dms/shippingOrderItem/queryAll', (call) => {
    const result = linesOf(call.store, ITEMS, orderOf(call.params.headId, call).id)
    return beside({ result, count: result.length })
  })
  api.get('/dms/shippingOrderItem/queryByExamplePage', sentLines)
}
