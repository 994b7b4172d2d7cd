import { isBlank, recordsIn } from '../../body.ts'
import type { Call } from '../../call.ts'
import { refuse } from '../../envelope.ts'
import { cents, SALES_ORDER } from '../../goods.ts'
import { mayOrderFor } from '../../rights.ts'
import { linesOf, newId, nextNumber, saveDocument } from '../../saving.ts'
import type { Row } from '../../store.ts'

/** The customer whom the user may order for. */
export function customerOf(id: unknown, call: Call): Row {
  const customer = call.store.get('account', id) ?? refuse('请选择客户')
  return mayOrderFor(customer, call) ? customer : refuse('无权为该客户下单')
}

/** The product lines of an opportunity or a quotation that count. */
export function agreedGoods({ prodList }: Row): Row[] {
  const goods = recordsIn(prodList ?? []).filter(({ qty }) => Math.trunc(Number(qty)) > 0)
  if (!goods.length) refuse('请添加产品')
  // An emptied price is none: only a 0 that somebody entered makes a gift.
  if (goods.some(({ promoPrice }) => isBlank(promoPrice) || !(Number(promoPrice) >= 0))) refuse('产品价格无效')
  return goods
}

/** A product line as a line of an order: counted in both units, at the list price and at the price agreed on. */
function orderLine({ prodId, qty, price, promoPrice }: Row, call: Call): Row {
  const { prodCode, prodName, abbreviation, prodUnit, transfer, prodSubUnit, subTransfer } = call.store.get('product', prodId) ?? refuse('产品不存在')
  const count = Math.trunc(Number(qty))
  const big = Number(transfer) || 1
  return {
    id: newId(), prodId, prodCode, prodName, abbreviation, prodUnit, transfer, prodSubUnit, subTransfer,
    prodNum: Math.trunc(count / big), prodSubNum: (count % big) / (Number(subTransfer) || 1), qty: count,
    price: Number(price), promoPrice: cents(Number(promoPrice)),
  }
}

/** Makes an order of the goods. Asked again for the same ones of the same `source`, it answers the order that is there. */
export function orderFor(customer: Row, goods: Row[], source: { orderSource: string; [field: string]: unknown }, call: Call): Row {
  const { store, user } = call
  const agreed = JSON.stringify([source, customer.id, ...goods.map(({ prodId, qty, promoPrice }) => [prodId, Number(qty), Number(promoPrice)])])
  const there = store.find('order', (order) => order.agreed === agreed && order.orderStatus === 'New')
  if (there) return { ...there, salesOrderItem: linesOf(store, SALES_ORDER.lines, there.id) }
  const { province = '', city = '', district = '', address = '' } = customer
  return saveDocument({
    id: newId(), agreed, orderNo: nextNumber('XS', 'order', 'orderNo', call), orderType: 'Sales Order', orderStatus: 'New',
    dotId: customer.id, dotNo: customer.acctCode, dotName: customer.acctName, acctId: customer.acctParentId ?? '', acctType: customer.acctType,
    contactName: customer.fstContactName, contactTel: customer.fstContactPhone, address: [province, city, district, address].join(''),
    submiter: user.name, createdByName: user.name, salesOrderItem: goods.map((line) => orderLine(line, call)), ...source,
  }, SALES_ORDER, call)
}
