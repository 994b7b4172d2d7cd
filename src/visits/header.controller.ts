import { onScopeDispose } from 'vue'
import { showAlert } from '@/app/alert'
import { on } from '@/app/events'
import { oneAtATime } from '@/app/guard'
import { correctedNow, getNowDate, getNowDateShort, isEmpty, isEmptyObject } from '@/app/helpers'
import { createStack, type PageStack } from '@/app/stack'
import { root, type PageData } from '@/app/state'
import type { Account } from '@/outlets/account'
import { ask } from '@/platform/dialogs'
import { runAction } from '@/services/action'
import { getId, getServiceTime, measureClock } from '@/services/base'
import { http } from '@/services/http'
import { getlov } from '@/services/lov'
import { hideWaitModal, showWaitModal } from '@/services/waitMask'
import { gotoMenu } from '@/shell/menus'
import type { Content, VisitKind } from './kinds'
import type { OpenVisit, RequirementSet, Step, Visit } from './records'
import { lacksSteps, minutesLeft, passes } from './rules'

/** An application for a cost at the outlet, which the visitor reports on. */
export interface CostApply {
  id: string
  activityName?: string
  activityType?: string
  activitySubType?: string
  status?: string
  activityStartDate?: string
  activityEndDate?: string
  linkStoreId?: string
  acctParentId?: string
  acctClass?: string
}

export interface CostFeedback {
  id: string
  applyId: string
  status: string
}

/** The hub of a visit. The pages on its stack read its state. */
export interface VisitHeader extends OpenVisit {
  /** Which way the sign map signs, and the time text that it shows. */
  isChecked: 'checkIn' | 'checkOut'
  checkTime: string
  dailyStepItem: Step
  costApplyList: CostApply[]
  costItem: CostApply
  feedbackItem: CostFeedback
  /** Where the form of a new order finds its outlet, and leaves to. */
  currentNavigator: PageStack

  checkType(type: 'checkIn' | 'checkOut'): Promise<void>
  gotoStepDetail(step: Step): void
  goContent(content: Content): void
  /** Offers products on the stack of a content screen. */
  goProductList(stack: PageStack): void
  addBack(): void
  createFeedback(apply: CostApply): Promise<void>
  goNewDirectOrder(): Promise<void>
}

export function visitPlanDetailController(screen: VisitHeader & PageData<Visit>, kind: VisitKind): void {
  const visit = screen.pageData
  const stack = createStack()
  Object.assign(screen, {
    kind,
    visitData: visit,
    visitStepList: undefined,
    todayVisitFlag: visit.schedule.slice(0, 10) === getNowDateShort(),
    costApplyList: [],
    currentItemNavigator: stack,
  } satisfies Partial<VisitHeader>)

  let isGone = false
  onScopeDispose(() => (isGone = true))
  let latest = 0

  async function visitInitStepList() {
    const mine = ++latest
    const { id: visitId, setId, acctId: dotId, acctType, terminalType } = visit
    const hasSet = !isEmpty(setId)
    const path = `/qz/visitExecuteSteps/${hasSet ? 'queryById' : 'queryAll'}`
    const params = { visitId, queryVisitType: kind.setType, dotId, acctType, terminalType, id: setId ?? '', assistId: kind.assistId(screen) }
    showWaitModal()
    const reply = await http.get<RequirementSet | RequirementSet[] | null>(path, params).catch(() => undefined)
    hideWaitModal()
    if (isGone || mine !== latest) return
    if (!reply?.success) {
      showAlert('查找拜访相关的步骤出错')
      // What is known of the visit still serves; leaving would also drop what lies over this screen.
      if (!screen.visitStepList) gotoMenu(kind.menu)
      return
    }
    const set = Array.isArray(reply.result) ? reply.result[0] : reply.result
    if (!set || isEmptyObject(set)) {
      await ask({ title: '提示', message: '找不到匹配的要求设置内容，请进行维护', buttons: ['确定'] })
      return gotoMenu(kind.menu)
    }
    screen.visitStepList = set
  }

  async function queryAllCostApply() {
    const query = http.get<CostApply[] | null>('/qz/costApply/queryAll', { linkStoreId: visit.acctId, activityStartDate: 'null' })
    const reply = await query.catch(() => undefined)
    if (reply?.success) screen.costApplyList = reply.result ?? []
  }

  async function signIn() {
    if (passes(screen, kind.signIn) && (await kind.isFree(screen))) openSign('checkIn')
  }

  async function signOut() {
    if (!passes(screen, kind.signOut)) return
    // A phone that runs fast must not shorten the visit.
    if (!(await measureClock())) return showAlert('获取服务器时间失败，请检查网络后重试')
    const set = screen.visitStepList!
    const minutes = minutesLeft(set.signInTime, kind.minSeconds(set), correctedNow())
    if (minutes > 0) return showAlert(`还有${minutes}分可以签退`)
    if (lacksSteps(set)) return showAlert('有必须完成步骤尚未完成')
    openSign('checkOut')
  }

  function openSign(type: 'checkIn' | 'checkOut') {
    screen.isChecked = type
    screen.checkTime = getNowDate()
    stack.pushPage(kind.pages.sign)
  }

  async function findFeedback(apply: CostApply): Promise<CostFeedback | undefined> {
    const found = await runAction<CostFeedback[] | null>({
      method: 'GET',
      path: '/qz/costFeedback/queryAll',
      body: { applyId: apply.id, visitId: visit.id },
      refused: '查找相关的反馈内容失败：',
      failed: '查找相关的反馈内容出现系统错误',
    })
    if (!found) return undefined
    if (found.result?.length) return found.result[0]
    if (visit.status === 'visited') return undefined
    if (!passes(screen, [['today', '只能进行当天的费用反馈操作']])) return undefined
    const created = await runAction<CostFeedback>({
      path: '/qz/costFeedback/insert',
      body: {
        id: feedbackId(apply),
        applyId: apply.id,
        storeId: apply.linkStoreId,
        feedbackType: getlov(root.user.positionType, 'POSITION_APPROVE_TYPE') === '稽核人员' ? 'Audit' : 'Daily',
        status: 'New',
        visitId: visit.id,
        dataDealer: apply.acctParentId,
        acctType: apply.acctClass,
      },
      refused: () => '创建费用反馈失败',
      failed: '创建费用反馈出现系统错误',
    })
    return created?.result
  }

  /** A feedback whose answer got lost is sent again under its first id. */
  const feedbackIds = new Map<string, string>()
  function feedbackId({ id }: CostApply): string {
    const kept = feedbackIds.get(id) ?? getId()
    feedbackIds.set(id, kept)
    return kept
  }

  async function newDirectOrder() {
    const account = await runAction<Account & { xattr15?: string; distributorErpAddrId?: string }>({
      method: 'GET',
      path: '/qz/kaAccounts/queryById',
      body: { id: visit.acctId },
      refused: '请求失败：',
      failed: '操作异常',
    })
    if (!account) return
    if (account.result.xattr15 !== 'Y') return showAlert('该网点不能下单！')
    const lines = await runAction<unknown[] | null>({
      method: 'GET',
      path: '/mobile/directOrder/queryLogisticsLine',
      body: { distributorErpAddrId: account.result.distributorErpAddrId },
      refused: '操作失败：',
      failed: '系统错误!',
    })
    if (!lines) return
    if (!lines.result?.length) return showAlert('该网点没有物流路线，不能下单！')
    screen.currentNavigator = stack
    stack.pushPage('html/directOrder/direct.order.new.html', { accntItem: account.result })
  }

  Object.assign(screen, {
    checkType: oneAtATime((type) => (type === 'checkIn' ? signIn() : signOut())),
    gotoStepDetail(step) {
      if (!passes(screen, kind.openStep)) return
      if (kind.isFinished(screen) && step.dataFlag !== 'Y') return
      screen.dailyStepItem = step
      stack.pushPage(kind.pages.step)
    },
    goContent({ page, inventoryType }) {
      if (!passes(screen, kind.openContent)) return
      if (inventoryType) visit.inventoryType = inventoryType
      stack.pushPage(page, { accntItem: visit })
    },
    goProductList(onto) {
      if (passes(screen, kind.openContent)) onto.pushPage(kind.pages.products)
    },
    addBack: stack.popPage,
    createFeedback: oneAtATime(async (apply) => {
      if (!passes(screen, [['signed', '请先签到再进行费用反馈操作!']])) return
      const feedback = await findFeedback(apply)
      if (!feedback) return
      screen.costItem = apply
      screen.feedbackItem = feedback
      stack.pushPage('html/cost/add.cost.html')
    }),
    goNewDirectOrder: oneAtATime(newDirectOrder),
  } satisfies Partial<VisitHeader>)

  on('stepDataSubmit', () => void visitInitStepList())
  void visitInitStepList()
  if (kind.showsCosts) void queryAllCostApply()
  void getServiceTime()
}
