import { showAlert } from '@/app/alert'
import { on } from '@/app/events'
import { oneAtATime } from '@/app/guard'
import { getSystemDate, readDate } from '@/app/helpers'
import { createStack } from '@/app/stack'
import { root } from '@/app/state'
import { feedbackMaker, type CostApply, type CostFeedback, type FeedbackOpener } from '@/onsite/costs'
import { pageInfo, queryNextPageInfo, queryPageInfo, type PageInfo } from '@/services/page'
import { runQuery } from '@/services/query'

/** An application, and the reports on it. */
export interface CostItem extends FeedbackOpener {
  /** The data scope of the list. */
  security: string
  /** 0 shows the application, 1 the reports. */
  tab: number
  costFeedbackPageInfo: PageInfo<CostFeedback>
  changeStatus(tab: number): void
  searchMore(): void
  reload(): void
  gotoAddPage(feedback: CostFeedback): void
  addCostFeedback(): Promise<void>
}

/** An activity that starts later today counts from tomorrow on. */
export function isInPeriod({ activityStartDate, activityEndDate }: CostApply): boolean {
  const today = getSystemDate().setHours(0, 0, 0, 0)
  const time = (text: string | undefined, otherwise: number) => readDate(text)?.getTime() ?? otherwise
  return time(activityStartDate, -Infinity) <= today && time(activityEndDate, Infinity) >= today
}

const INSPECTORS = ['稽核人员', 'POSTN_INSPECTOR']

export function costItemController(screen: CostItem): void {
  const apply = screen.costItem
  const stack = createStack()
  const createFeedback = feedbackMaker()
  const isValid = isInPeriod(apply) && apply.status === '通过'

  const reload = () => void (screen.costFeedbackPageInfo = queryPageInfo(screen.costFeedbackPageInfo))
  function changeStatus(tab: number) {
    screen.tab = tab
    if (tab === 1) reload()
  }
  function gotoAddPage(feedback: CostFeedback) {
    screen.feedbackItem = feedback
    stack.pushPage('html/cost/add.cost')
  }

  async function addCostFeedback() {
    if (!isValid) return showAlert('当前费用申请不在有效期内，不能进行反馈')
    const asked = await runQuery({
      path: '/qz/costFeedback/queryFeedbacking',
      refused: () => '查询是否存在反馈中的数据失败',
      failed: '查询是否存在反馈中的数据出现系统错误',
    })
    if (!asked) return
    const feedbackType = INSPECTORS.includes(root.user.positionType ?? '') ? 'Audit' : 'Daily'
    const feedback = await createFeedback(apply, { feedbackType, visitId: '' })
    if (!feedback) return
    gotoAddPage(feedback)
    reload()
  }

  Object.assign(screen, {
    currentItemNavigator: stack,
    feedbackMode: 'map',
    tab: 0,
    costFeedbackPageInfo: pageInfo('/qz/costFeedback/queryByExamplePage', { security: screen.security, applyId: apply.id }),
    changeStatus,
    initChangeStatus: () => changeStatus(screen.tab),
    searchMore: () => void (screen.costFeedbackPageInfo = queryNextPageInfo(screen.costFeedbackPageInfo)),
    reload,
    gotoAddPage,
    addCostFeedback: oneAtATime(addCostFeedback),
  } satisfies Partial<CostItem>)

  on('runsearch', ({ model, searchText }) => {
    if (model !== 'costFeedbackList') return
    screen.costFeedbackPageInfo.params = { ...screen.costFeedbackPageInfo.params, searchText, security: screen.security }
    reload()
  })
}
