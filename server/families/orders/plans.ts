import type { Call } from '../../call.ts'
import { beside, refuse } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import { centreOf, creditAmount, freeDays, isOpen, PLAN, planLine, plannables } from '../../plans.ts'
import { creditLeft, ownAddress } from '../../purchases.ts'
import { linesOf, nextNumber, save, saveWhole } from '../../saving.ts'
import { page, reaches, select, type Selection } from '../../selection.ts'
import type { Row } from '../../store.ts'

// What a dealer expects to call off, day by day, for each of his addresses.

const ofCentre = ({ marketCenter }: Row, { user }: Call) => marketCenter === centreOf(user)

/** A plan as far as the user may see it. */
const planOf = (id: unknown, call: Call): Row | undefined => {
  const plan = call.store.get('plan', id)
  return plan && reaches(PLAN.scope, call)(plan) ? plan : undefined
}

const openPlan = (id: unknown, call: Call): Row => {
  const plan = planOf(id, call) ?? refuse('要货计划不存在或无权修改')
  return isOpen(plan) ? plan : refuse('要货计划已提交，不能再修改')
}

/** Saves the head; what the firm itself knows is not the phone's to say. */
function saveHead(call: Call): Row {
  const { body, store, user } = call
  const old = store.get('plan', body.id) && openPlan(body.id, call)
  const { addressName, addr, priceListId } = ownAddress(body.receiveAddrId, call) ?? refuse('收货地址不存在或无权使用')
  const head = {
    ...body, acctId: user.acctId, acctName: store.get('account', user.acctId)?.acctName, receiveAddrName: addressName, receiveAddr: addr, priceListId,
    marketCenter: centreOf(user), gpCode: old?.gpCode ?? '', submitDate: old?.submitDate ?? '', status: old?.status ?? 'New', copiedFrom: old?.copiedFrom ?? '',
  }
  return save(head, PLAN, call)
}

/** The products of a template, without quantities, and only those that the address has prices for. */
function templateLines(id: unknown, addressId: unknown, call: Call): Omit<Row, 'id'>[] {
  const template = call.store.get('planTemplate', id)
  const priceListId = ownAddress(addressId, call)?.priceListId
  if (!template || !ofCentre(template, call)) return []
  return (template.prodIds as string[]).map((prodId) => planLine(call.store, priceListId, prodId)).filter((line) => line !== undefined)
}

/** The lines of a plan. One that has none yet begins with those of the plan it was copied from, or of a template. */
function planLines(call: Call): Omit<Row, 'id'>[] {
  const { store, body: { headId, attr3: copied, attr4: template, attr5: addressId } } = call
  const plan = planOf(headId, call)
  if (!plan) return []
  const own = linesOf(store, PLAN.lines, plan.id)
  if (own.length) return own
  // Asked again after a step back, the phone no longer says what it copies.
  const source = planOf(copied, call) ?? planOf(plan.copiedFrom, call)
  if (!source) return templateLines(template, addressId, call)
  if (plan.copiedFrom !== source.id) store.update('plan', plan.id, { copiedFrom: source.id })
  return linesOf(store, PLAN.lines, source.id).flatMap(({ prodId, reqNumber, prodComments }) => {
    const line = planLine(store, plan.priceListId, prodId)
    return line ? { ...line, reqNumber, prodComments } : []
  })
}

/** The lines of a plan, all together. Each says when the plan was changed last that they were made for. */
function saveLines(rows: Row[], call: Call): Row {
  const plan = openPlan(rows[0]?.headId, call)
  if (rows.some(({ headId }) => headId !== plan.id)) refuse('明细行属于其他要货计划')
  return saveWhole({ id: plan.id, lastUpdated: rows[0]!.lastUpdated, items: rows }, PLAN, call)
}

function submit(rows: Row[], call: Call): void {
  const { store, clock } = call
  store.transaction(() => {
    const saved = saveLines(rows, call)
    const dealer = store.get('account', saved.acctId)
    if (dealer && creditAmount(call, saved) > (creditLeft(dealer) ?? Infinity)) refuse('可用信控余额不足')
    const gpCode = saved.gpCode || nextNumber('YH', 'plan', 'gpCode', call)
    store.update('plan', saved.id, { status: 'Submitted', gpCode, submitDate: clock.text() })
  })
}

/** How the lists of plans are narrowed. */
const PLANS: Selection = {
  kind: 'plan', scope: PLAN.scope, where: ofCentre, match: ['receiveAddrId', 'status', 'gpType', 'gpSource'],
  filters: {
    orderStartDay: (row, day) => String(row.orderDay) >= day, orderEndDay: (row, day) => String(row.orderDay) <= day,
    submitStartDate: (row, day) => String(row.submitDate) >= day, submitEndDate: (row, day) => Boolean(row.submitDate) && String(row.submitDate).slice(0, 10) <= day,
    gpCode: (row, text) => String(row.gpCode).includes(text.trim()),
  },
}

/** The lines of all plans that the filters let through, each with what its head says. */
function allLines(call: Call) {
  const { store, params: { prodId } } = call
  const rows = select(PLANS, call).flatMap(({ id, gpCode, receiveAddrName, status, gpSource, orderDay: planDay }) =>
    linesOf(store, PLAN.lines, id).filter((line) => !prodId || line.prodId === prodId)
      .map((line): Row => ({ ...line, gpCode, receiveAddrName, status, gpSource, planDay })))
  return page(rows, {}, call)
}

const DAY = 86_400_000
const MOST_DAYS = 62

/** For which days and addresses plans have been submitted. */
function report(call: Call) {
  const { store, user, params: { orderStartDay = '', orderEndDay = '', receiveAddrId, submitStatus } } = call
  const [from, to] = [Date.parse(orderStartDay || orderEndDay), Date.parse(orderEndDay || orderStartDay)]
  const days = Array.from({ length: Math.min(MOST_DAYS, Math.max(0, (to - from) / DAY + 1 || 0)) }, (_, at) => new Date(from + at * DAY).toISOString().slice(0, 10))
  const addresses = store.list('acctAddress').filter(({ id, acctId }) => acctId === user.acctId && (!receiveAddrId || id === receiveAddrId))
  const submitted = new Set(
    store.list('plan').filter((plan) => ofCentre(plan, call) && plan.submitDate).map((plan) => `${String(plan.orderDay)} ${String(plan.receiveAddrId)}`)
  )
  const rows = days.flatMap((orderDay) => addresses.map(({ id, addressName }): Row => {
    const key = `${orderDay} ${id}`
    return { id: key, orderDay, receiveAddrName: addressName, submitStatus: submitted.has(key) ? 'submit' : 'unSubmit' }
  }))
  return page(rows.filter((row) => !submitStatus || row.submitStatus === submitStatus), {}, call)
}

export const plans: Family = (api) => {
  api.post('/dms/reqTime/queryReqLimitTime', (call) => beside({ reqTime: ownAddress(call.body.attr1, call)?.orderLimitTime ?? '无限制' }))
  api.post('/dms/creditControl/queryAllCredit', (call) => beside({ list: freeDays(call, call.user.acctId) }))
  api.all('/dms/reqCommonProdHead/queryAll', { kind: 'planTemplate', where: ofCentre, sort: 'id' })
  api.get('/dmsapp/product/freshReqProdList', (call) => page(plannables(call), {}, call))

  api.list('/dms/requireOrder/queryByExamplePage', { ...PLANS, sort: '-orderDay' })
  api.post(['/dms/requireOrder/insert', '/dms/requireOrder/update'], saveHead)
  api.remove('/dms/requireOrder/deleteById', { ...PLAN, check: (plan) => void (plan.status !== 'New' && refuse('当前计划状态不能删除')) })
  api.together('/dms/requireOrder/submitFreshOrder', submit)
  api.get('/dms/requireOrder/freshReqReport', report)

  api.post('/dms/requireOrderItem/queryReqItems', planLines)
  api.post('/dms/requireOrderItem/queryProdCommon', (call) => templateLines(call.body.headId, call.body.receiveAddrId, call))
  api.together('/dms/requireOrderItem/updateFreshDmsItems', saveLines)
  api.get('/dms/requireOrderItem/queryFreshReqDetail', allLines)
}
