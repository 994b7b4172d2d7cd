import { beforeEach, expect, test } from 'vitest'
import { registerPages } from '@/app/pages'
import { root, type PageData } from '@/app/state'
import { flowPersonController, type FlowPersonPick, type FlowPersonQuestion, type Purpose } from '@/pickers/flowPerson.controller'
import { ok, open, refused, said, server, settled } from '@/test.kit'
import type { ApprovalFlow, InboxOpener } from './flows'
import { approvalFlowController, TABS, type Inbox } from './inbox.controller'
import { approvalFlowItemController, type FlowDetail, type Operation } from './item.controller'
import { fetchShown } from './records'

const FLOW: ApprovalFlow = { id: 'F1', approvalId: 'AP-1', flowObjId: 'R1', flowName: '网点停用', allowTransfer: 'Y', allowEnd: 'Y' }
const NODES = [{ id: 'N1', approvalNodeDesc: '主管' }, { id: 'N2', approvalNodeDesc: '经理' }]

beforeEach(() => {
  Object.assign(server.answers, {
    queryApprovalFlowPendList: ok([FLOW]), queryApprovalFlowYetList: ok([FLOW]), queryApprovalFlowMyList: ok([]), queryNodeByApprovalId: ok(NODES),
    queryByExamplePage: ok([{ approvalNodeId: 'N1', approvalEnd: '2026-05-20 10:11:12', approvalPsnName: '李明' }]),
  })
})

async function openDetail(more: Partial<ApprovalFlow> = {}) {
  const inbox = open<Inbox>(approvalFlowController)
  await settled()
  await inbox.openFlow({ ...FLOW, ...more })
  const detail = open<FlowDetail & InboxOpener>(approvalFlowItemController, {}, inbox)
  await settled()
  server.sent = []
  return { inbox, detail }
}

test('stations that cannot be had are told in the words of their tab, and open nothing', async () => {
  const inbox = open<Inbox>(approvalFlowController)
  for (const [tab, { refused: text, failed }] of TABS.entries()) {
    inbox.selectTab(tab)
    for (const answer of [refused('别的'), undefined]) {
      server.answers.queryNodeByApprovalId = answer
      await inbox.openFlow(FLOW)
    }
    expect(said().splice(-2)).toEqual([text, failed])
  }
  expect(inbox.approvalNavigator.pages).toHaveLength(0)
})

test('what was decided marks its station', async () => {
  const { detail } = await openDetail()
  expect(detail.stations()).toMatchObject([{ isDone: true, date: '2026-05-20', time: '10:11:12', approvalPsnName: '李明' }, { isDone: false }])
})

const params = (name: string) => ({ subStrUrl: `common/${name}`, flowId: 'F1', comments: '同意\n尽快', operateUserId: 'U1' })
const oper = (attr1: string) => ({ flowId: 'F1', comments: '同意\n尽快', userId: 'U1', otherFlowInfo: { attr1 } })

test.each<[Operation, string, object, string, string, string]>([
  ['批准', 'agreeApproval', params('agreeApproval'), '已批准', '批准失败', '批准时遇到系统错误'],
  ['拒绝', 'refuseApproval', params('refuseApproval'), '已拒绝', '拒绝失败', '拒绝时遇到系统错误'],
  ['批准并终止', 'endApproval', oper('Y'), '已批准并终止', '批准失败：原因', '系统错误！'],
])('%s: sent once, and the flow stays open until it was accepted', async (operation, name, sent, done, refusal, failure) => {
  const { inbox, detail } = await openDetail({ appOperateUrl: 'html/approval/approval.end.operate.html' })
  Object.assign(detail, { opinion: '同意\n尽快', switchValue: 'Y' })
  for (const answer of [refused('原因'), undefined, ok()]) {
    expect(inbox.approvalNavigator.pages).toHaveLength(1)
    server.answers[name] = answer
    await Promise.all([detail.operateApproval(operation), detail.operateApproval('拒绝')])
  }
  expect(server.sentTo(name)).toEqual([sent, sent, sent])
  expect(said()).toEqual([refusal, failure, done])
  expect([inbox.approvalNavigator.pages.length, inbox.tab, server.sentTo('queryApprovalFlowPendList').length]).toEqual([0, 0, 1])
})

test('a refusal of blanks is none', async () => {
  const { detail } = await openDetail()
  detail.opinion = ' \n '
  await detail.operateApproval('拒绝')
  expect([said(), server.sent]).toEqual([['请填写审批意见.'], []])
})

const choosePerson = ({ approvalNavigator }: Inbox, purpose: Purpose) => {
  const pageData = approvalNavigator.pages.at(-1)!.data as FlowPersonQuestion
  return open<FlowPersonPick & PageData<FlowPersonQuestion>>((screen) => flowPersonController(screen, purpose), { pageData })
}

test('a transfer names the colleague, and leaves the flow to the user when it fails', async () => {
  const { inbox, detail } = await openDetail()
  server.answers.queryEmp = ok([
    { id: 'E2', name: '胡安波', enu: 'HAB', firstLetter: 'H' }, { id: 'E3', name: '韩冰', enu: 'HB', firstLetter: 'H' },
    { id: 'E4', name: '白虎', enu: 'BHAB', firstLetter: 'B' },
  ])
  detail.opinion = '请代为审批'
  await detail.operateApproval('转送')
  const picker = choosePerson(inbox, 'transfer')
  await settled()
  picker.searchText = 'hab'
  expect(picker.rows()).toMatchObject([{ letter: 'H' }, { id: 'E2' }])
  await picker.confirm()
  picker.chosen = 'E2'
  server.answers.goApproval = refused('：人员已离职')
  await picker.confirm()
  expect(said()).toEqual(['请选择您所需要的数据.', '转送失败：人员已离职'])
  expect(server.sentTo('goApproval')).toEqual([{ ...oper('N'), comments: '请代为审批', userId: 'E2' }])
  expect(inbox.approvalNavigator.pages).toHaveLength(2)
  picker.close()

  server.answers.endApproval = ok()
  await detail.operateApproval('批准并终止')
  expect(server.sentTo('endApproval')).toEqual([{ ...oper('N'), comments: '请代为审批' }])
})

test('who decides next is asked where the server wants to know', async () => {
  const { inbox, detail } = await openDetail()
  server.answers.agreeApproval = { ...refused('请选择审批人员'), mustSelectUser: true, userId: 'U1', nodeId: 'N2', type: 'opty' }
  await detail.operateApproval('批准')
  expect([inbox.approvalNavigator.pages.at(-1)!.path, said()]).toEqual(['html/approval/approval.user.pick', ['请选择审批人员']])
  server.answers.queryUserSelectPage = ok([{ id: 'E9', name: '冯燕' }])
  const picker = choosePerson(inbox, 'next')
  await settled()
  expect(server.sentTo('queryUserSelectPage')).toMatchObject([{ userId: 'U1', nodeId: 'N2' }])
  picker.chosen = 'E9'
  server.answers.agreeApproval = ok()
  await picker.confirm()
  expect(server.sentTo('agreeApproval').at(-1)).toMatchObject({ flowId: 'F1', userId: 'E9' })
})

test('only a page of the app shows the record', async () => {
  registerPages({ 'html/approval/approval.test.detail': { component: {} } })
  for (const [appShowUrl, pages] of [['', 0], ['https://elsewhere.example/', 0], ['html/approval/approval.test.detail.html', 1]] as const) {
    const { detail } = await openDetail({ appShowUrl })
    detail.showRecord()
    expect(detail.recordNavigator.pages).toHaveLength(pages)
  }
  expect(said()).toEqual(['您访问的页面不存在', '您访问的页面不存在'])
})

test.each([
  ['qz', 'accounts', 'acctAddr', ''],
  ['corvel', 'kaAccounts', 'kaAcctAddr', 'ERP-1'],
])('the position of an outlet is asked for where edition %s keeps it', async (appId, accounts, addresses, distributorErpAddrId) => {
  root.user.appId = appId
  server.answers.queryById = (sent) => ok(
    'approveId' in sent ? { id: 'R1', mainAddrId: 'A1', acctName: '福满', oldLng: 1, distributorErpAddrId: 'ERP-1' } : { tempLng: 2 }
  )
  expect(await fetchShown('address', FLOW)).toMatchObject({ acctName: '福满', oldLng: 1, tempLng: 2 })
  expect(server.urls.map((url) => url.split('/').at(-2))).toEqual([accounts, addresses])
  expect(server.sentTo('queryById')).toEqual([{ id: 'R1', approveId: 'F1' }, { id: 'A1', distributorErpAddrId }])
  server.answers.queryById = refused()
  expect([await fetchShown('address', FLOW), said()]).toEqual([undefined, ['查询组织定位审批明细出错']])
})

test('an order whose lines are missing is shown without a word', async () => {
  server.answers.queryById = ok({ id: 'R1', orderNo: 'XS1' })
  expect(await fetchShown('order', FLOW)).toMatchObject({ orderNo: 'XS1' })
  await settled()
  expect([server.sentTo('queryAll'), said()]).toEqual([[{ orderId: 'R1' }], []])
})
