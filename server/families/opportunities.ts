import { recordsIn } from '../body.ts'
import { bare, refuse } from '../envelope.ts'
import type { Call, Family } from '../family.ts'
import { cents, SALES_ORDER } from '../goods.ts'
import { linesOf, mayChange, newId, nextNumber, save, saveDocument } from '../saving.ts'
import { reaches } from '../selection.ts'
import type { Row } from '../store.ts'
import { accountOwner } from './accounts.ts'
import { completeCustomer } from './customers.ts'
import { approvers } from './pickers.ts'

const OPPORTUNITY = { kind: 'opty' as const, scope: true as const }

function check(row: Row, { store }: Call): void {
  if (!row.optyName) refuse('请填写商机名称')
  row.accnt ||= store.get('account', row.accntId)?.acctName ?? ''
  row.emp ||= store.get('emp', row.empId)?.name ?? ''
  // Who approves is asked at every submission.
  delete row.userId
}

/** The opportunity that the request is about, as far as the user may change it. */
function stored(call: Call, refusal: string): Row {
  const saved = call.store.get('opty', call.body.id) ?? refuse('请先保存商机')
  return mayChange(saved, OPPORTUNITY.scope, call) ? saved : refuse(refusal)
}

/** A product line as a line of an order: counted in both units, at the list price and at the price agreed on. */
function orderLine({ prodId, qty, price, promoPrice }: Row, call: Call): Row {
  const { prodCode, prodName, abbreviation, prodUnit, transfer, prodSubUnit, subTransfer } = call.store.get('product', prodId) ?? refuse('产品不存在')
  const count = Math.trunc(Number(qty))
  const agreed = cents(Number(promoPrice))
  const big = Number(transfer) || 1
  return {
    id: newId(), prodId, prodCode, prodName, abbreviation, prodUnit, transfer, prodSubUnit, subTransfer,
    prodNum: Math.trunc(count / big), prodSubNum: (count % big) / (Number(subTransfer) || 1), qty: count,
    price: Number(price), promoPrice: agreed, prodTotalAmount: cents(Number(price) * count), promoTotalAmount: cents(agreed * count),
  }
}

/** Makes an order of the goods agreed on. Asked again for the same ones, it answers the order that is there. */
function generateOrder(call: Call): Row {
  const { store, user, body } = call
  const opportunity = stored(call, '无权生成该商机的订单')
  const customer = store.get('account', body.accntId) ?? refuse('请选择客户')
  if (!reaches(accountOwner, call)(customer)) refuse('无权为该客户下单')
  const goods = recordsIn(body.prodList ?? []).filter(({ qty }) => Math.trunc(Number(qty)) > 0)
  if (!goods.length) refuse('请添加产品')
  // An emptied price is none: only a 0 that somebody entered makes a gift.
  if (goods.some(({ promoPrice }) => !String(promoPrice ?? '').trim() || !(Number(promoPrice) >= 0))) refuse('产品价格无效')
  // The phone leaves the form for the order, so what was typed there is kept here; the organisation stays its own.
  save({ ...body, optyName: body.optyName || opportunity.optyName, orgId: opportunity.orgId }, { ...OPPORTUNITY, check }, call)

  const agreed = JSON.stringify([customer.id, ...goods.map(({ prodId, qty, promoPrice }) => [prodId, Number(qty), Number(promoPrice)])])
  const there = store.find('order', (order) => order.optyId === opportunity.id && order.agreed === agreed && order.orderStatus === 'New')
  if (there) return { ...there, salesOrderItem: linesOf(store, SALES_ORDER.lines, there.id) }
  const { province = '', city = '', district = '', address = '' } = customer
  return saveDocument({
    id: newId(), optyId: opportunity.id, agreed, orderNo: nextNumber('XS', 'order', 'orderNo', call), orderType: 'Sales Order', orderStatus: 'New', orderSource: 'opty',
    dotId: customer.id, dotNo: customer.acctCode, dotName: customer.acctName, acctId: customer.acctParentId ?? '', acctType: customer.acctType,
    contactName: customer.fstContactName, contactTel: customer.fstContactPhone, address: [province, city, district, address].join(''),
    submiter: user.name, createdByName: user.name, salesOrderItem: goods.map((line) => orderLine(line, call)),
  }, SALES_ORDER, call)
}

export const opportunities: Family = (api) => {
  api.list(['/mobile/opty/queryByExamplePage', '/mobile/pick/queryBankingOptyPick'], {
    ...OPPORTUNITY, search: ['optyName', 'accnt'], map: (row, { store }) => ({ ...row, org: store.get('org', row.orgId)?.name }),
  })
  api.save('/mobile/opty/upsert', { ...OPPORTUNITY, check })
  api.remove('/mobile/opty/deleteById', OPPORTUNITY)
  api.post('/mobile/opty/optySubmitUpdate', (call) => {
    const { user, body } = call
    stored(call, '无权提交该商机')
    if (!approvers(call).some(({ id }) => id === body.userId)) {
      return bare({ success: false, mustSelectUser: true, type: 'opty', userId: user.id, nodeId: 'opty-1', message: '请选择审批人员' })
    }
    return save({ ...body, status: 'Submitted', approverId: body.userId, submitDt: call.clock.text() }, { ...OPPORTUNITY, check }, call)
  })
  api.post('/mobile/opty/optyGenerateOrder', generateOrder)
  api.post('/mobile/account/optyToAccount', (call) => {
    const { store, body } = call
    const customer = store.get('account', body.id) ?? refuse('请选择客户')
    return save({ ...customer, acctStatus: 'IMPLEMENTING' }, { kind: 'account', scope: accountOwner, check: completeCustomer }, call)
  })
}
