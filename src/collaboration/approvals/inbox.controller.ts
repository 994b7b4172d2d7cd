import { createStack } from '@/app/stack'
import { pageInfo, queryNextPageInfo, queryPageInfo, type PageInfo } from '@/services/page'
import { runQuery } from '@/services/query'
import type { ApprovalFlow, ApprovalNode, InboxOpener } from './flows'

/** The tabs, and what is said when the stations of one of their flows can't be had. */
export const TABS = [
  { text: '待审批流程', list: 'Pend', refused: '查询待审批节点出错', failed: '查询待审批节点出错' },
  { text: '已审批流程', list: 'Yet', refused: '查询已审批节点出错', failed: '查询已审批节点出错!' },
  { text: '我申请的流程', list: 'My', refused: '查询我申请的审批节点出错', failed: '查询我申请的审批节点出错' },
] as const

export interface Inbox extends InboxOpener {
  tab: number
  /** One list for each tab, from the time that it was chosen. */
  flows: PageInfo<ApprovalFlow>[]
  selectTab(tab: number): void
  searchMore(): void
  openFlow(flow: ApprovalFlow): Promise<void>
}

export function approvalFlowController(screen: Inbox): void {
  const stack = createStack()
  Object.assign(screen, { approvalNavigator: stack, flows: [] })
  screen.selectTab = (tab) => {
    screen.tab = tab
    screen.flows[tab] = queryPageInfo(pageInfo(`/mobile/approvalFlow/queryApprovalFlow${TABS[tab]!.list}List`))
  }
  screen.initApprovalFLowPend = () => screen.selectTab(0)
  screen.searchMore = () => void (screen.flows[screen.tab] = queryNextPageInfo(screen.flows[screen.tab]!))
  screen.openFlow = async (flow) => {
    const { refused, failed } = TABS[screen.tab]!
    Object.assign(screen, { isPending: screen.tab === 0, approvalFlow: flow })
    const reply = await runQuery<ApprovalNode[] | null>({
      path: '/mobile/approvalFlow/queryNodeByApprovalId', params: { approvalId: flow.approvalId }, refused: () => refused, failed,
    })
    if (!reply) return
    screen.approvalNodes = reply.result ?? []
    stack.pushPage('html/approval/approval.item')
  }
  screen.initApprovalFLowPend()
}
