import { showAlert } from '@/app/alert'
import { isEmpty } from '@/app/helpers'
import type { PageData } from '@/app/state'
import { openContent } from '@/navigation/menus'
import { runAction } from '@/services/action'
import { pageInfo, queryNextPageInfo, queryInto, type PageInfo } from '@/services/page'
import { byLetter } from './letters'
import { PLEASE_CHOOSE } from './pick.controller'
import { takeLaunch } from './protocol'
import type { Listed } from './rows'

/** What is done with a flow. */
export interface ApprovalOper {
  flowId: string
  comments: string
  userId: string
  /** Whether the switch that the flow brought is on. */
  otherFlowInfo: { attr1: 'Y' | 'N' }
}

export interface FlowPersonQuestion {
  /** Sent with whoever is chosen. */
  oper: ApprovalOper
  /** Whose people are offered, where somebody decides next. */
  station?: { userId: string; nodeId: string }
}

interface Person extends Listed {
  id: string
  name: string
  tel?: string
  postnName?: string
}

/** Who is chosen for a flow: whoever decides in the user's place, or whoever decides next. Either answer sends the flow on. */
export const PURPOSES = {
  transfer: {
    title: '待转发人员列表', confirm: '确认转送', list: '/mobile/pick/queryEmp', params: () => ({ searchText: '' }), fact: 'tel', whole: false,
    path: '/mobile/approvalFlow/goApproval', done: '转送成功', refused: '转送失败',
  },
  next: {
    title: '待审批人员列表', confirm: '确认审批', list: '/mobile/approvalFlow/queryUserSelectPage',
    params: ({ station }: FlowPersonQuestion) => ({ ...station }), fact: 'postnName', whole: true,
    path: '/mobile/approvalFlow/agreeApproval', done: '已批准', refused: '批准失败',
  },
} as const
export type Purpose = keyof typeof PURPOSES

export interface FlowPersonPick {
  people: PageInfo<Person>
  chosen: string
  searchText: string
  rows(): ReturnType<typeof byLetter<Person>>
  reload(): void
  searchMore(): void
  confirm(): Promise<void>
  back(): void
}

export function flowPersonController(screen: FlowPersonPick & PageData<FlowPersonQuestion>, purpose: Purpose): void {
  const { list, params, whole, path, done, refused } = PURPOSES[purpose]
  const { pageData: question } = screen
  Object.assign(screen, { back: takeLaunch().close, chosen: '', searchText: '' })
  screen.rows = () => (whole ? screen.people.list : byLetter(screen.people.list, screen.searchText))
  screen.reload = () => queryInto(screen, 'people', pageInfo(list, params(question)))
  screen.searchMore = () => void (screen.people = queryNextPageInfo(screen.people))
  screen.reload()

  screen.confirm = async () => {
    if (isEmpty(screen.chosen)) return showAlert(PLEASE_CHOOSE)
    // The flow's own record keeps the user: he may decide otherwise after a refusal.
    const reply = await runAction({ path, about: question.oper.flowId, body: { ...question.oper, userId: screen.chosen }, refused, failed: '系统错误！' })
    if (!reply) return
    // A new inbox begins with what waits now.
    openContent('html/approval/approval')
    showAlert(done)
  }
}

