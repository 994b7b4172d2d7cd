import { showAlert } from '@/app/alert'
import { oneAtATime } from '@/app/guard'
import { isEmpty } from '@/app/helpers'
import { findPage, normalPath, type PageFor } from '@/app/pages'
import { createStack, type PageStack } from '@/app/stack'
import { root } from '@/app/state'
import type { ApprovalOper, FlowPersonQuestion } from '@/pickers/flowPerson.controller'
import { openChooser } from '@/pickers/protocol'
import { runAction, type ServerAction } from '@/services/action'
import type { Envelope } from '@/services/http'
import { pageInfo, queryPageInfo, type PageInfo } from '@/services/page'
import type { ApprovalNode, ApprovalRecord, InboxOpener } from './flows'

/** The switches that flows may name, with what they say. */
const SWITCHES: Record<string, string> = { 'html/approval/approval.end.operate': '通知申请人' }

/** A station, and who has decided there when. */
export interface Station extends ApprovalNode {
  date?: string | undefined
  time?: string | undefined
  isDone: boolean
}

export type Operation = '拒绝' | '转送' | '批准' | '批准并终止'

export interface FlowDetail {
  opinion: string
  /** What the flow's own switch says, where it has one, and how it stands. */
  switchText: string | undefined
  switchValue: 'Y' | 'N'
  records: PageInfo<ApprovalRecord>
  recordNavigator: PageStack
  stations(): Station[]
  operations(): Operation[]
  showRecord(): void
  operateApproval(operation: Operation): Promise<void>
}

export function approvalFlowItemController(screen: FlowDetail & InboxOpener): void {
  const { approvalFlow: flow, approvalNavigator, initApprovalFLowPend } = screen
  const stack = createStack()
  const approvalOper: ApprovalOper = { flowId: flow.id, comments: '', userId: root.user.id, otherFlowInfo: { attr1: 'N' } }
  Object.assign(screen, {
    opinion: '', recordNavigator: stack, switchText: SWITCHES[normalPath(flow.appOperateUrl ?? '')], switchValue: 'N',
    records: queryPageInfo(pageInfo('/mobile/approvalFlowRecord/queryByExamplePage', { flowId: flow.id })),
  })

  screen.stations = () => screen.approvalNodes.map((node) => {
    const record = screen.records.list.find(({ approvalNodeId }) => approvalNodeId === node.id)
    const [date, time] = record?.approvalEnd?.split(' ') ?? []
    return { ...node, ...(record && { approvalPsnName: record.approvalPsnName ?? '' }), date, time, isDone: Boolean(record) }
  })
  screen.operations = () => [
    '拒绝', ...(flow.allowTransfer === 'Y' ? ['转送' as const] : []), '批准', ...(flow.allowEnd === 'Y' ? ['批准并终止' as const] : []),
  ]
  screen.showRecord = () => {
    // The server names the page: only one of the app's own is opened.
    if (!flow.appShowUrl || !findPage(flow.appShowUrl)) return showAlert('您访问的页面不存在')
    stack.pushPath(flow.appShowUrl)
  }

  /** Agreeing may need to know who decides next. */
  function agreeRefused(reason: string, reply: Envelope): string {
    const { mustSelectUser, userId, nodeId } = reply as Envelope & { mustSelectUser?: boolean; userId: string; nodeId: string }
    if (!mustSelectUser) return '批准失败'
    choosePerson('html/approval/approval.user.pick', { userId, nodeId })
    return reason
  }

  function choosePerson(page: PageFor<FlowPersonQuestion>, station?: FlowPersonQuestion['station']): void {
    approvalOper.comments = screen.opinion
    openChooser(approvalNavigator, page, { oper: approvalOper, ...(station && { station }) })
  }

  async function decide(action: ServerAction, done: string): Promise<void> {
    if (!(await runAction(action))) return
    initApprovalFLowPend()
    approvalNavigator.popPage()
    showAlert(done)
  }

  const answer = (name: string) => ({
    method: 'GET' as const, path: `/mobile/approvalFlow/${name}`, about: flow.id,
    body: { subStrUrl: `common/${name}`, flowId: flow.id, comments: screen.opinion, operateUserId: root.user.id },
  })
  const operations: Record<Operation, () => unknown> = {
    批准: () => decide({ ...answer('agreeApproval'), refused: agreeRefused, failed: '批准时遇到系统错误' }, '已批准'),
    拒绝: () =>
      isEmpty(screen.opinion)
        ? showAlert('请填写审批意见.')
        : decide({ ...answer('refuseApproval'), refused: () => '拒绝失败', failed: '拒绝时遇到系统错误' }, '已拒绝'),
    转送: () => (flow.allowTransfer === 'Y' ? choosePerson('html/approval/approval.emp.pick') : showAlert('当前审批不允许转发')),
    批准并终止() {
      if (flow.appOperateUrl) approvalOper.otherFlowInfo.attr1 = screen.switchValue
      approvalOper.comments = screen.opinion
      return decide({ path: '/mobile/approvalFlow/endApproval', about: flow.id, body: approvalOper, refused: '批准失败：', failed: '系统错误！' }, '已批准并终止')
    },
  }
  // One decision at a time: a second one would be refused, and read as if the first had been.
  screen.operateApproval = oneAtATime(async (operation) => void (await operations[operation]()))
}
