import { approversAbove, concludeElsewhere, submitForApproval } from '../../approvals.ts'
import type { Call } from '../../call.ts'
import { refuse } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import { cents } from '../../goods.ts'
import { mayChange } from '../../rights.ts'
import { save } from '../../saving.ts'
import type { Row } from '../../store.ts'
import { agreedGoods, customerOf, orderFor } from '../orders/agreedOrders.ts'

const QUOTATION = { kind: 'quote' as const, scope: true as const }
const OPEN = ['新建', '进行中', '已拒绝']

function complete(row: Row, { store }: Call): void {
  if (!row.quoteName) refuse('请填写报价单主题')
  row.acctName = (store.get('account', row.acctId) ?? refuse('请选择客户')).acctName
  row.quoteTotalAmount = cents(agreedGoods(row).reduce((sum, { qty, promoPrice }) => sum + cents(Number(promoPrice)) * Math.trunc(Number(qty)), 0))
}

/** Saves what was typed. The status is never the phone's to say. */
function write(call: Call, status?: string): Row {
  const { store, body } = call
  const old = store.get('quote', body.id)
  if (old && !OPEN.includes(String(old.quoteStatus))) refuse('该报价单当前状态不能修改')
  return save({ ...body, quoteStatus: status ?? old?.quoteStatus ?? '新建' }, { ...QUOTATION, check: complete }, call)
}

function commit(call: Call): Row {
  return call.store.transaction(() => {
    const quotation = write(call, '已提交')
    submitForApproval('quote', `报价审批：${String(quotation.quoteName)}`, quotation.id, call)
    return quotation
  })
}

/** The quotation as it was stored, in the status that the request needs. */
function stored({ store, body }: Call, status: string): Row {
  const quotation = store.get('quote', body.id) ?? refuse('报价单不存在')
  return quotation.quoteStatus === status ? quotation : refuse(`该报价单不是${status}状态`)
}

/** Those above its owner decide on a quotation, and change nothing else of it. */
function decide(call: Call, verdict: 'agreed' | 'refused'): Row {
  const { id, postnId } = stored(call, '已提交')
  if (!approversAbove(call.store, String(postnId)).some(({ emp }) => emp.id === call.user.id)) refuse('需由上级审批')
  concludeElsewhere(id, verdict, call)
  return call.store.get('quote', id)!
}

function generateOrder(call: Call): Row {
  const quotation = stored(call, '已批准')
  if (!mayChange(quotation, QUOTATION.scope, call)) refuse('无权生成该报价单的订单')
  const { id: quoteId, acctId, addr, contact: contactName, contactTel } = quotation
  const source = { orderSource: 'quote', quoteId, contactName, contactTel, ...(Boolean(addr) && { address: addr }) }
  return orderFor(customerOf(acctId, call), agreedGoods(quotation), source, call)
}

export const quotations: Family = (api) => {
  api.list('/mobile/quote/queryByExamplePage', { ...QUOTATION, match: ['quoteStatus'], search: ['quoteName', 'acctName'] })
  api.post('/mobile/quote/upsert', (call) => write(call))
  api.post('/mobile/quote/quoteCommitUpdate', commit)
  api.post('/mobile/quote/quoteCancelUpdate', (call) => write(call, '已取消'))
  api.post('/mobile/quote/quoteRevice', (call) => write(call, '进行中'))
  api.post('/mobile/quote/quoteApprove', (call) => decide(call, 'agreed'))
  api.post('/mobile/quote/quoteReject', (call) => decide(call, 'refused'))
  api.post('/mobile/quote/quoteGenerateOrder', generateOrder)
}
