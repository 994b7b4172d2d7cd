/*
 * Sets up approval flows in two passes. The first stores the approval nodes, then requests for
 * leave, changes of outlets and orders, some of them decided at once. The second looks for records
 * whose own status says that they wait, and starts a flow for each, after preparing an opportunity
 * and an audit plan of its own. A flow's id is built from the id of its record, so a record can
 * have only one here. Both passes build on employees, accounts, orders and the like being stored
 * already.
 */
import { APPROVALS, startFlow } from '../approvals.ts'
import type { Kind } from '../kinds.ts'
import type { Employee } from '../scope.ts'
import type { Row } from '../store.ts'
import type { Seeder } from './world.ts'

/** Leave: who, first and last day counted from today, why, and the answer where there is one. */
const LEAVE = [
  ['ZHANGWEI', -24, -23, '参加技能培训', '同意'],
  ['ZHANGWEI', 6, 6, '家中有事'],
  ['SUNLI', 6, 6, '体检'],
  ['ZHOUQIANG', 6, 6, '办理证件'],
  ['ZHENGHAO', 6, 6, '搬家'],
  ['WANGFANG', -15, -15, '陪同就医', '同意'],
  ['WANGFANG', 6, 6, '年假'],
  ['LIMING', -40, -36, '年假', '同意'],
  ['LIMING', 12, 14, '探亲'],
  ['HEYAN', -12, -12, '身体不适', '同意'],
  ['LINHUI', -9, -9, '年假', '同意'],
  ['LINHUI', 12, 12, '参加家长会'],
  ['ZHAOLEI', -30, -28, '年假', '同意'],
  ['ZHAOLEI', 9, 10, '展会期间调休'],
] as const

/** The inboxes of the demo users: what waits for them, what they have decided and what they have asked for. */
export const approvals: Seeder = ({ store, day, past, later, person }) => {
  // Ids count from 1 while seq counts from 0, so the first station of leave is AP-leave-1 with seq
  // 0.
  for (const [approval, { stations }] of Object.entries(APPROVALS)) {
    stations.forEach((approvalNodeDesc, seq) =>
      store.put('approvalNode', { id: `AP-${approval}-${seq + 1}`, approvalId: `AP-${approval}`, approvalNodeDesc, seq }),
    )
  }

  const as = ({ id, name, postns }: Employee) => ({ id, name, postnId: postns[0]! })
  // Records a single decision at the first node, hence the -1 in both ids, and ends the flow. The
  // record that the flow is about is left alone, so callers set its status themselves. The flow
  // must name an approver who exists.
  const decide = (flow: Row, opinion: string, approvalView = '') => {
    const approver = store.get('emp', flow.approverId)!
    const approvalEnd = later(String(flow.created), 180)
    store.put('approvalFlowRecord', {
      id: `${flow.id}-1`, flowId: flow.id, approvalNodeId: `${String(flow.approvalId)}-1`, approvalEnd, approvalPsnId: approver.id,
      approvalPsnName: approver.name, approvalOpera: opinion, approvalView, created: approvalEnd,
    })
    store.update('approvalFlow', flow.id, { flowStatus: 'End' })
  }

  LEAVE.forEach(([login, from, to, comments, answer], number) => {
    const emp = person(login)
    const { id: userId, name: userName, postns: [postnId] } = emp
    const id = `LEAVE-${number + 1}`
    // A request is made three days before the leave, but yesterday at the latest: from -24 gives
    // 27 days ago, from 6 gives 1.
    const at = past(Math.max(1, 3 - from), '09:10')
    // Whoever stands in for a manager decides in his place.
    const approverId = login === 'ZHAOLEI' && !answer ? person('LINHUI').id : undefined
    // The flow comes first because the attendance record takes its approver's name from it.
    // Without an approverId the choice is left to startFlow.
    const flow = startFlow(store, `FL-${id}`, { approval: 'leave', title: `${userName}的休假申请`, record: id, by: as(emp), at, approverId })
    store.put('attendance', {
      id, userId, userName, createdBy: userId, postnId, orgId: store.get('postn', postnId)!.orgId, type: 'leave', status: answer ? 'Approved' : 'New',
      comments, startTime: day(from), endTime: day(to),
      leaveTime: at, approver: store.get('emp', flow.approverId)!.name, signDate: '', created: at, lastUpdated: at,
    })
    if (answer) decide(flow, answer)
  })

  // Changes of outlets. The last ones of each representative: those nearby are visited today.
  const stores = (login: string) => store.list('account').filter((row) => row.postnId === person(login).postns[0] && /Store$/.test(String(row.acctType)))
  for (const [login, back] of [['ZHANGWEI', 1], ['SUNLI', 1], ['WANGFANG', 1]] as const) {
    const outlet = stores(login).at(-back)!
    // The ending is kept and 旗舰 put before it, with or without the closing bracket: 珠江路店） becomes
    // 珠江路旗舰店）.
    const acctName = String(outlet.acctName).replace(/店）?$/, (end) => `旗舰${end}`)
    // The new name stands only in the flow's changes; the account keeps the old one. The flow is
    // started before the account is set to BA, so that changes holds the status from before.
    startFlow(store, `FL-${outlet.id}`, {
      approval: 'store', title: `网点资料变更：${String(outlet.acctName)}`, record: outlet.id, by: as(person(login)), at: past(1, '15:20'),
      changes: { acctName, acctStatus: outlet.acctStatus },
    })
    store.update('account', outlet.id, { acctStatus: 'BA' })
  }
  // The last outlet of this representative already has a flow for its change, and a second one
  // would get the same id, so the last but one is taken.
  const closing = stores('ZHANGWEI').at(-2)!
  decide(startFlow(store, `FL-${closing.id}`, {
    approval: 'closing', title: `网点停用：${String(closing.acctName)}`, record: closing.id, by: as(person('ZHANGWEI')), at: past(8, '16:00'),
  }), '拒绝', '该网点上周仍有订单，请再跟进一个月。')

  // Orders of a dealer and of a shopping guide go to the representative of the outlet.
  const approver = person('ZHANGWEI')
  // Hands orders of the approver's position over to somebody else and starts their flows. Each
  // order taken gets a flowStatus and a new postnId, so a later call passes over it. At least one
  // order must match, or there is nothing to leave open.
  const putToApproval = (by: Employee, isTheirs: (order: Row) => boolean) => {
    const made = { createdBy: by.id, createdByName: by.name, submiter: by.name, postnId: by.postns[0] }
    const orders = store.list('order').filter((row) => row.postnId === approver.postns[0] && !row.flowStatus && isTheirs(row))
    const started = (order: Row, flowStatus: string) => {
      store.update('order', order.id, { ...made, isGuideFlag: 'Y', flowStatus })
      return startFlow(store, `FL-${order.id}`, {
        approval: 'order', title: `订单审批：${String(order.orderNo)}`, record: order.id, by: as(by), at: String(order.created), approverId: approver.id,
      })
    }
    // One order stays undecided, a new one if possible, otherwise the last. The next line but one
    // leaves it out and approves up to two others that are not new.
    const open = orders.find(({ orderStatus }) => orderStatus === 'New') ?? orders.at(-1)!
    started(open, 'Running')
    for (const order of orders.filter((row) => row !== open && row.orderStatus !== 'New').slice(0, 2)) decide(started(order, 'End'), '同意')
  }
  const [dealer, guide] = [person('CHENJIE'), person('HEYAN')]
  putToApproval(dealer, ({ acctId }) => acctId === dealer.acctId)
  // An outlet that is unknown or has no team counts as not hers.
  const looksAfter = ({ dotId }: Row) => (store.get('account', dotId)?.teamPostnIds as string[] | undefined)?.includes(guide.postns[0]!) ?? false
  putToApproval(guide, looksAfter)
}

/** What else waits for somebody: the records that say so of themselves, and an audit plan. */
export const submissions: Seeder = ({ store, day, past, person }) => {
  // Starts a flow for each record of a kind that the test accepts. Maker and position come from
  // the record or, where it lacks them, from its linked outlet.
  const submit = (approval: keyof typeof APPROVALS, kind: Kind, what: string, name: string, isWaiting: (row: Row) => boolean) => {
    for (const row of store.list(kind).filter(isWaiting)) {
      const outlet = store.get('account', row.linkStoreId)
      const emp = store.get('emp', row.createdBy ?? outlet?.createdBy)
      // Any position of an employee may match, not just the first. A record without principalId
      // finds nobody, and the approver is then left to startFlow.
      const approver = store.find('emp', ({ postns }) => postns.includes(String(row.principalId)))
      if (!emp) continue
      startFlow(store, `FL-${row.id}`, {
        approval, title: `${what}：${String(row[name])}`, record: row.id, by: { id: emp.id, name: emp.name, postnId: String(row.postnId ?? outlet?.postnId) },
        at: String(row.created ?? past(9, '09:00')), approverId: approver?.id,
      })
    }
  }
  submit('quote', 'quote', '报价审批', 'quoteName', ({ quoteStatus }) => quoteStatus === '已提交')
  submit('directOrder', 'directOrder', '直营订单审批', 'orderNo', ({ status }) => status === 'Approve')
  submit('credit', 'creditApply', '信用申请', 'accntName', ({ isApply }) => isApply === '查询中')
  submit('cost', 'costApply', '费用申请', 'acctAgencyName', ({ status }) => status === '待审批')
  submit('purchase', 'purchaseOrder', '采购订单审批', 'acctName', ({ status }) => status === 'To Be Approved')

  const { id: makerId } = person('LINHUI')
  const own = (row: Row) => row.createdBy === makerId
  const opportunity = store.list('opty').find((row) => own(row) && row.stage === '谈判/合同' && row.status === 'New')!
  // This comes before submit, which lists the records anew and then picks this one by its id.
  store.update('opty', opportunity.id, { status: 'Submitted', submitDt: opportunity.created })
  submit('opty', 'opty', '商机审批', 'optyName', ({ id }) => id === opportunity.id)
  // Found by its creator, which new agreements take from their opportunity; at least one of this
  // maker's must exist by now.
  const contract = store.list('agreement').find(own)!
  submit('agreement', 'agreement', '合同审批', 'agrNumber', ({ id }) => id === contract.id)

  const { id: ownerId, name: ownerName, postns: [postnId] } = person('WANGFANG')
  const { orgId } = store.get('postn', postnId)!
  const created = past(0, '08:10')
  const owner = { postnId, orgId, createdBy: ownerId, created }
  // Up to three stores that have coordinates; a blank lng is falsy and drops out.
  const stores = store.list('account').filter((row) => row.postnId === postnId && row.acctType === 'KAStore' && row.lng).slice(0, 3)
  // The visits lie inside the plan itself, one an hour from 13:00, each 40 minutes long.
  store.put('visitPlan', {
    id: 'JH-0001', planStatus: 'New', planName: '重点客户门店稽核', ownerName, attr1: 'Manual', planType: 'Inspection', planCycle: 'Month',
    period: day(12).slice(0, 7), lineName: '玄武区KA线路',
    planExplain: '检查端架与临期产品。', agency: '南京重点客户组', region: '南京区域', bigRegion: '江苏大区', marketingCenter: '华东营销中心', ...owner,
    visits: stores.map(({ id: acctId }, at) => ({
      id: `VP-JH-0001-${at + 1}`, acctId, ...owner, visitType: 'Inspection', visitDec: '', isTemp: 'N', status: 'notVisit', setId: '', schedule: day(12),
      startDt: `${day(12)} ${13 + at}:00:00`, endDt: `${day(12)} ${13 + at}:40:00`,
    })),
  })
  // Every plan on file is accepted, not only the one just stored.
  submit('visitPlan', 'visitPlan', '稽核计划', 'planName', () => true)
}
