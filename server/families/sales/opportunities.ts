import { renewFlow, runningFlow, submitToChosen } from '../../approvals.ts'
import type { Call } from '../../call.ts'
import { refuse, refuseGone } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import { hasModule, mayChange, mayOrderFor } from '../../rights.ts'
import { save } from '../../saving.ts'
import type { Row } from '../../store.ts'
import { trace } from '../../versions.ts'
import { agreedGoods, customerOf, orderFor } from '../orders/agreedOrders.ts'
import { CUSTOMER_RECORD } from '../accounts/customers.ts'

const OPPORTUNITY = { kind: 'opty' as const, scope: true as const, isHandedOn: true as const, status: 'status', after: renewFlow }

/**
 * How its approval stands is not for phones to say; one that was refused is as new once it has been changed.
 * Partners submit nothing: they choose the status themselves.
 */
function statusOf(sent: unknown, old: Row | undefined, { store, user }: Call): unknown {
  if (old && runningFlow(store, old.id)) return 'Submitted'
  if (hasModule(user, 'vorlani_opty')) return sent
  const status = old?.status ?? 'New'
  return status === '已拒绝' ? 'New' : status
}

function check(row: Row, call: Call, old?: Row): void {
  const { store } = call
  if (!row.optyName) refuse('请填写商机名称')
  row.accnt ||= store.get('account', row.accntId)?.acctName ?? ''
  row.emp ||= store.get('emp', row.empId)?.name ?? ''
  row.status = statusOf(row.status, old, call)
}

/** The opportunity that the request is about, as far as the user may change it. */
function stored(call: Call, refusal: string): Row {
  const saved = call.store.get('opty', call.body.id) ?? refuse('请先保存商机')
  return mayChange(saved, OPPORTUNITY.scope, call) ? saved : refuse(refusal)
}

/**
 * The opportunity of a lead's customer, where it is there already. It is sent without an id, and once more when its answer got
 * lost; what has been done to it since stays.
 */
function madeOfLead({ id, clueId, accntId }: Row, { store, user }: Call): Row | undefined {
  if (id || !clueId) return undefined
  if (!store.get('account', accntId)) refuseGone('该线索生成的客户已被删除，请再次生成商机')
  return store.find('opty', (made) => made.clueId === clueId && made.accntId === accntId && made.createdBy === user.id)
}

/** Makes an order of the goods agreed on. */
function generateOrder(call: Call): Row {
  const { body } = call
  const opportunity = stored(call, '无权生成该商机的订单')
  const customer = customerOf(body.accntId, call)
  const goods = agreedGoods(body)
  // The phone leaves the form for the order, so what was typed there is kept here; the organisation stays its own.
  save({ ...body, optyName: body.optyName || opportunity.optyName, orgId: opportunity.orgId }, { ...OPPORTUNITY, check }, call)
  return orderFor(customer, goods, { orderSource: 'opty', optyId: opportunity.id }, call)
}

export const opportunities: Family = (api) => {
  api.list(['/mobile/opty/queryByExamplePage', '/mobile/pick/queryBankingOptyPick'], {
    ...OPPORTUNITY, search: ['optyName', 'accnt'], map: (row, { store }) => ({ ...row, org: store.get('org', row.orgId)?.name }),
  })
  api.one('/mobile/opty/queryById', OPPORTUNITY)
  api.each('/mobile/opty/upsert', (row, call) => madeOfLead(row, call) ?? save(row, { ...OPPORTUNITY, check }, call))
  api.remove('/mobile/opty/deleteById', OPPORTUNITY)
  api.post('/mobile/opty/optySubmitUpdate', (call) => {
    stored(call, '无权提交该商机')
    return submitToChosen('opty', call, ({ optyName }) => `商机审批：${String(optyName)}`, (sent) =>
      call.store.update('opty', save({ ...sent, submitDt: call.clock.text() }, { ...OPPORTUNITY, check }, call).id, { status: 'Submitted' })!)
  })
  api.post('/mobile/opty/optyGenerateOrder', generateOrder)
  api.post('/mobile/account/optyToAccount', (call) => {
    const { store, body } = call
    const customer = store.get('account', body.id) ?? refuse('请选择客户')
    const saved = save({ ...customer, acctStatus: 'IMPLEMENTING' }, { ...CUSTOMER_RECORD, scope: mayOrderFor }, call)
    trace('account', saved, call, true)
    return saved
  })
}
