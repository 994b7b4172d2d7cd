/*
 * Serves what a dealer needs to order from the firm: his addresses, the goods on offer, his orders
 * and the settlements that activity orders are placed against. An order begins as a head stored by
 * the upsert; only then can settlements be tied to it and its goods be sent for pricing, saving or
 * submitting. Submitting leads either straight to acceptance or, for large ordinary orders, to an
 * approval flow. An order code marks an accepted order and closes it to further changes. Prices,
 * sums and status are worked out here from stored data, whatever the phone sends along.
 */
import { submitForApproval, withdrawFlow } from '../../approvals.ts'
import { recordsIn } from '../../body.ts'
import type { Call } from '../../call.ts'
import { beside, refuse } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import { accept, complete, giftsOf, offers, ownAddress, priceOrder, PURCHASE, purchaseTotal, refuseUncovered, settlementsOf } from '../../purchases.ts'
import { mayChange } from '../../rights.ts'
import { linesOf, save, saveWhole } from '../../saving.ts'
import { page, reaches } from '../../selection.ts'
import type { Row } from '../../store.ts'

// What a dealer orders from the firm, and where it is delivered.

/** An order as far as the user may see it. */
const orderOf = (id: unknown, call: Call): Row | undefined => {
  // An order out of the user's reach gives undefined just like an unknown id, so callers answer
  // both alike and do not reveal that it exists.
  const order = call.store.get('purchaseOrder', id)
  return order && reaches(PURCHASE.scope, call)(order) ? order : undefined
}

/** The head without what belongs to it, and with what is not the phone's to say. */
function headOf(sent: Row, old: Row | undefined, call: Call): Row {
  // Lines are stored apart from the head, and settlements are tied only by attach. The phone also
  // sends back what an earlier answer added for it, gifts and question included, which must not
  // end up in the stored row.
  const { normalOrderItems: _lines, settlements: _settlements, giftOrder: _gifts, giftItems: _items, attr4: _text, attr5: _asks, ...head } = sent
  const { user, store } = call
  // Required on every save, because the address decides which price list applies.
  const address = ownAddress(sent.receiveAddrId, call) ?? refuse('收货地址不存在或无权使用')
  if (old && !mayChange(old, PURCHASE.scope, call)) refuse('无权修改该订单')
  // Upsert and transfer both come through here, so neither can touch an order once it has a code.
  if (old?.orderCode) refuse(`订单${String(old.orderCode)}已被受理，不能再修改`)
  // The sent fields come first so that those set here win: a phone that claims another status or
  // account, or sums of 9999, gets the stored or calculated values back.
  return {
    ...head, acctId: user.acctId, acctName: store.get('account', user.acctId)?.acctName, priceListId: address.priceListId, orderCode: '',
    status: old?.status ?? 'To Be Submitted', settlementIds: old?.settlementIds ?? [],
    // The phone counts goods that it has not sent.
    ...purchaseTotal(old ? linesOf(store, PURCHASE.lines, old.id) : []),
  }
}

/** From this amount on somebody has to agree to an order. */
const APPROVED_FROM = 50_000

/**
 * The limit is inclusive and applies to the amount after discounts: 50,000 itself needs approval,
 * 49,999.99 does not. Activity orders are exempt at any amount.
 */
const needsApproval = ({ orderType, afterAmount }: Row) => orderType === '1' && Number(afterAmount) >= APPROVED_FROM

/** An order that waits for approval. What approvers agree to is what was submitted: a change of it is kept only once it is submitted too. */
const isPending = ({ status }: Row) => status === 'To Be Approved'

/** Hands the order over to the back office, or to whoever has to agree to it. */
function submit(order: Row, call: Call): Row {
  const { store } = call
  if (!needsApproval(order)) {
    // The order may have been waiting with a larger amount. Resubmitted with 20 cases instead of
    // 1,500 it needs no approval, and its old flow must not stay open for somebody to agree to.
    withdrawFlow(store, order.id)
    return store.update('purchaseOrder', order.id, accept(order, call))!
  }
  const postnId = store.get('account', order.acctId)?.postnId
  // The approver is whoever holds the position assigned to the dealer's account; if nobody does,
  // the flow starts without one.
  const approver = store.find('emp', ({ postns }) => postns.includes(String(postnId)))
  submitForApproval('purchase', `采购订单审批：${String(order.acctName)}`, order.id, call, { approverId: approver?.id })
  // No order code is given yet, so the dealer can still submit a changed version while it waits.
  return store.update('purchaseOrder', order.id, { status: 'To Be Approved' })!
}

/**
 * Prices the sent goods on an order that already has a head, then saves it or, if attr1 is
 * 'Submit', submits it. Everything that can refuse or ask is settled on the priced proposal before
 * the store is touched.
 */
function transfer(call: Call): Row {
  const { body: sent, store } = call
  const old = orderOf(sent.id, call) ?? refuse('订单不存在或无权修改')
  const submits = sent.attr1 === 'Submit'
  // Stored fields that the phone left out survive; the id is always that of the stored order.
  const head = { ...old, ...headOf(sent, old, call), id: old.id }
  const [proposed, lines] = priceOrder(head, recordsIn(sent.normalOrderItems), call)
  // Comes before the question so that nobody is asked to agree to an order that would be refused
  // anyway. Merely saving is not held to the credit.
  if (submits) refuseUncovered(proposed, call)
  // The user is asked first whether he agrees to a changed policy.
  const asks = submits && needsApproval(proposed) && sent.attr2 !== 'Y'
  // When there is nothing to ask this is false, and spreading it below adds no fields. The phone
  // repeats the request with attr2 'Y' once the user agrees.
  const question = asks && { attr4: '政策信息已变更：单笔满5万元的订单需要审批，是否继续提交？', attr5: 'Y' }
  // The lines are passed along because the store still holds those that were submitted.
  if (isPending(old) && (asks || !submits)) return complete({ ...proposed, ...question }, call, lines)
  // Head, lines and approval flow change together or not at all.
  return store.transaction(() => {
    const { id } = saveWhole({ ...head, normalOrderItems: sent.normalOrderItems }, PURCHASE, call)
    const order = store.get('purchaseOrder', id)!
    // An order that raises the question is saved as well, with its status unchanged; the question
    // goes only into the answer, not into the store.
    return complete(submits && !asks ? submit(order, call) : { ...order, ...question }, call)
  })
}

/** Ties an activity order to what it is placed against. */
function attach(call: Call): void {
  const { body, store, user } = call
  const order = orderOf(body.id, call) ?? refuse('订单不存在或无权修改')
  if (order.orderCode) refuse('订单已被受理，不能再修改')
  // Only the ids are taken from the request; amounts are read from the stored settlements.
  const settlementIds = recordsIn(body.settlements).map(({ id }) => id)
  // An empty list passes, and so unties whatever was tied before.
  const areOwn = settlementIds.every((id) => store.get('settlement', id)?.acctId === user.acctId)
  if (!areOwn) refuse('费用小结不存在或无权使用')
  store.update('purchaseOrder', order.id, { settlementIds })
}

/** Lines of all orders with their heads, as far as the filters let them through. */
function lineStatistics(call: Call) {
  const { store, params } = call
  const { orderDay, orderEndDay, orderCode, deliveryOrderCode, receiveAddrId, status, prodName } = params
  // A filter that is absent or blank becomes '', which every text contains, so it lets all rows
  // through.
  const has = (value: unknown, text: string | undefined) => String(value ?? '').includes(text?.trim() ?? '')
  // Days are compared as text, which works for the form 2024-05-20, and both ends of the range
  // count. The status filter looks at the line, not at its order.
  const rows = store.list('purchaseOrder').filter(reaches(PURCHASE.scope, call)).reverse()
    .filter((order) => (!orderDay || String(order.orderDay) >= orderDay) && (!orderEndDay || String(order.orderDay) <= orderEndDay))
    .filter((order) => has(order.orderCode, orderCode) && (!receiveAddrId || order.receiveAddrId === receiveAddrId))
    .flatMap(({ orderCode, orderDay, receiveAddrName, receiveAddr, comments, orderSource, orderMainType, id }) =>
      linesOf(store, PURCHASE.lines, id).map((line): Row => ({ ...line, orderCode, orderDay, receiveAddrName, receiveAddr, comments, orderSource, orderMainType })))
    .filter((line) => has(line.deliveryOrderCode, deliveryOrderCode) && has(line.prodName, prodName) && (!status || line.status === status))
  return page(rows, {}, call)
}

export const purchasing: Family = (api) => {
  // The addresses of the signed-in dealer, whatever the parameters say.
  api.list('/dms/pick/queryByAccntIdPage', {
    kind: 'acctAddress', where: ({ acctId }, { user }) => Boolean(user.acctId) && acctId === user.acctId, search: ['addressName', 'detailAddress'], sort: 'id',
  })
  api.get('/dms/pick/queryAddrById', (call) => ownAddress(call.params.id, call))
  // An address that is not the dealer's own gets the same answer as one without a limit.
  api.get('/dms/reqTime/queryOrderLimitTime', (call) => ownAddress(call.params.attr1, call)?.orderLimitTime ?? '无限制')
  api.get('/dmsapp/product/partnerOrderProdList', (call) => page(offers(call, '常温'), {}, call))

  api.list('/dmsapp/normalOrder/queryByExamplePage', {
    kind: 'purchaseOrder', scope: PURCHASE.scope, match: ['receiveAddrId', 'status', 'orderSource'],
    filters: {
      // Both days are included in the range.
      orderDay: (row, day) => String(row.orderDay) >= day, orderEndDay: (row, day) => String(row.orderDay) <= day,
      orderCode: (row, text) => String(row.orderCode).includes(text.trim()),
    },
  })
  api.post('/dmsapp/normalOrder/upsert', (call) => {
    // Read without regard to scope, so that headOf can refuse another dealer's order; through
    // orderOf it would pass for a new one.
    const old = call.store.get('purchaseOrder', call.body.id)
    const head = headOf(call.body, old, call)
    // headOf has run by now, so its refusals hold for a waiting order too, though nothing of the
    // new head is kept.
    return old && isPending(old) ? old : save(head, { kind: 'purchaseOrder', scope: PURCHASE.scope }, call)
  })
  api.post('/dmsapp/normalOrder/normalOrderToSiebel', transfer)
  api.lines('/dmsapp/normalOrderItem/queryAll', PURCHASE)
  api.get('/dmsapp/normalOrderItem/queryOrderWithItem', (call) => {
    // For an order that the user may not see, the lines are empty and the gifts null.
    const order = orderOf(call.params.headId, call)
    const result = order ? linesOf(call.store, PURCHASE.lines, order.id) : []
    return beside({ result, giftOrder: order ? (giftsOf(order, result) ?? null) : null })
  })
  api.get('/dmsapp/normalOrderItem/queryNormalOrderDetail', lineStatistics)

  const settlement = { kind: 'settlement', scope: PURCHASE.scope } as const
  api.list('/dmsapp/settlement/queryByExamplePage', {
    ...settlement, filters: { orderTypeCode: 'orderType', activityName: (row, text) => String(row.activityName).includes(text.trim()) },
  })
  api.post('/dmsapp/settlement/settleOfActiveOrderInsert', attach)
  api.post('/dmsapp/settlement/querySettleByOrderId', (call) => settlementsOf(call, orderOf(call.body.id, call)))
  api.together('/dmsapp/settlement/checkProd', (rows, { store }) => {
    const limits = rows.map(({ id }) => JSON.stringify(store.get('settlement', id)?.limits))
    // True only if all the chosen settlements allow the same goods, compared as JSON text. With
    // none chosen the set is empty and the answer is false.
    return beside({ checkFlag: new Set(limits).size === 1 })
  })
  api.post('/dmsapp/settlement/queryProductRangeFromSiebel', (call) => {
    // A settlement that is unknown or out of reach gives an empty range, not an error.
    const row = call.store.get('settlement', call.body.id)
    return row && reaches(PURCHASE.scope, call)(row) ? row.limits : []
  })
  api.get('/dmsapp/settlement/queryOrderBySettleId', (call) =>
    call.store.list('purchaseOrder').filter((order) => reaches(PURCHASE.scope, call)(order) && (order.settlementIds as string[]).includes(call.params.id!)))
}
