import { showAlert } from '@/app/alert'
import { on } from '@/app/events'
import { oneAtATime } from '@/app/guard'
import { getNowDate, getNowDateShort, getSystemDate, isEmpty, isEmptyObject } from '@/app/helpers'
import { createStack, type PageStack } from '@/app/stack'
import { stillOpen, type PageData } from '@/app/state'
import { gotoMenu } from '@/navigation/menus'
import { feedbackMaker, type CostApply, type CostFeedback, type FeedbackOpener } from '@/onsite/costs'
import type { SignOpener } from '@/onsite/sign.controller'
import type { StepOpener } from '@/onsite/step.controller'
import { lacksSteps } from '@/onsite/steps'
import { ask } from '@/platform/dialogs'
import type { Account } from '@/services/account'
import { getServiceTime, measureClock } from '@/services/clock'
import { http } from '@/services/http'
import { runQuery } from '@/services/query'
import { hideWaitModal, showWaitModal } from '@/services/waitMask'
import type { Content, VisitKind } from './kinds/kind'
import type { OpenVisit, RequirementSet, Step, Visit, VisitAssist } from './records'
import { isFinished, isSigned, minutesLeft, passes, recorded } from './rules'
import { signingOf } from './signing'
import { stepSource } from './stepSource'

/** What the screen of a visit reads from the list that opened it. */
export interface HeaderOpener {
  /** The data scope of the list: only in 'my' a visit can be begun and edited. */
  security: string
  /** The stack that the visit's screen lies on, the list's own: what fails to open is taken off it. */
  scheduleNavigator: PageStack
  /** What to do on the way back from the visit, where that is more than taking it away. */
  backToGuidePlanList?(): void
}

/** A list of somebody's visits that are accompanied under one coaching. */
export interface CoachingOpener extends HeaderOpener {
  beAssister: VisitAssist
}

/** The hub of a visit. The pages on its stack read its state. */
export interface VisitHeader extends HeaderOpener, OpenVisit, SignOpener, StepOpener, FeedbackOpener {
  costApplyList: CostApply[]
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

  const isOpen = stillOpen()
  let latest = 0
  /** The server may know more of the visit than this screen: it could not be asked. */
  let isBehind = false

  async function visitInitStepList() {
    const mine = ++latest
    const { id: visitId, setId, acctType, terminalType } = visit
    const path = `/qz/visitExecuteSteps/${isEmpty(setId) ? 'queryAll' : 'queryById'}`
    const params = { visitId, id: setId ?? '', acctType, terminalType, assistId: kind.assistId(screen), ...kind.setQuery(screen) }
    // Where the visit is known already, nobody has to wait for what is new.
    const isAwaited = !screen.visitStepList || isBehind
    if (isAwaited) showWaitModal()
    const reply = await http.get<RequirementSet | RequirementSet[] | null>(path, params).catch(() => undefined)
    if (isAwaited) hideWaitModal()
    if (!isOpen() || mine !== latest) return
    isBehind = !reply?.success
    if (!reply?.success) {
      if (screen.visitStepList) return
      showAlert('查找拜访相关的步骤出错')
      // The list below is still there, also without a network.
      return screen.scheduleNavigator.popPage()
    }
    const set = Array.isArray(reply.result) ? reply.result[0] : reply.result
    if (!set || isEmptyObject(set)) {
      await ask({ title: '提示', message: '找不到匹配的要求设置内容，请进行维护', buttons: ['确定'] })
      return gotoMenu(kind.menu)
    }
    screen.visitStepList = set
    // The answer to a sign may have got lost.
    const status = recorded(set)
    if (status !== 'notVisit' && status !== kind.status(screen) && ['notVisit', 'visitting'].includes(kind.status(screen))) kind.move(screen, status)
  }

  /** Steps that were saved must not count as missing, nor a sign be made twice. */
  async function isUpToDate(): Promise<boolean> {
    if (isBehind) await visitInitStepList()
    if (isBehind) showAlert('查找拜访相关的步骤出错')
    return !isBehind
  }

  async function queryAllCostApply() {
    const query = http.get<CostApply[] | null>('/qz/costApply/queryAll', { linkStoreId: visit.acctId, activityStartDate: 'null' })
    const reply = await query.catch(() => undefined)
    if (reply?.success) screen.costApplyList = reply.result ?? []
  }

  async function signIn() {
    if (!(await isUpToDate()) || isSigned(screen)) return
    if (passes(screen, kind.signIn) && (await kind.isFree(screen))) openSign('signIn')
  }

  async function signOut() {
    if (!(await isUpToDate()) || !passes(screen, kind.signOut)) return
    // A phone that runs fast must not shorten the visit.
    if (!(await measureClock())) return showAlert('获取服务器时间失败，请检查网络后重试')
    const set = screen.visitStepList!
    const minutes = minutesLeft(set.signInTime, kind.minSeconds(set), getSystemDate())
    if (minutes > 0) return showAlert(`还有${minutes}分可以签退`)
    if (lacksSteps(set)) return showAlert('有必须完成步骤尚未完成')
    openSign('signOut')
  }

  function openSign(type: 'signIn' | 'signOut') {
    screen.checkTime = getNowDate()
    screen.signing = signingOf(screen, type)
    stack.pushPage(kind.pages.sign)
  }

  const createFeedback = feedbackMaker()
  async function findFeedback(apply: CostApply, { begin, visitField, type, search }: NonNullable<VisitKind['costs']>) {
    const found = await runQuery<CostFeedback[] | null>({
      path: '/qz/costFeedback/queryAll',
      params: { applyId: apply.id, [visitField]: visit.id },
      ...search,
    })
    if (!found) return undefined
    if (found.result?.length) return found.result[0]
    if (!passes(screen, begin)) return undefined
    return createFeedback(apply, { feedbackType: type(), [visitField]: visit.id })
  }

  async function newDirectOrder() {
    const account = await runQuery<Account & { xattr15?: string; distributorErpAddrId?: string }>({
      path: '/qz/kaAccounts/queryById',
      params: { id: visit.acctId },
      refused: '请求失败：',
      failed: '操作异常',
    })
    if (!account) return
    if (account.result.xattr15 !== 'Y') return showAlert('该网点不能下单！')
    const lines = await runQuery<unknown[] | null>({
      path: '/mobile/directOrder/queryLogisticsLine',
      params: { distributorErpAddrId: account.result.distributorErpAddrId },
      refused: '操作失败：',
      failed: '系统错误!',
    })
    if (!lines) return
    if (!lines.result?.length) return showAlert('该网点没有物流路线，不能下单！')
    screen.currentNavigator = stack
    stack.pushPage('html/directOrder/direct.order.new', { accntItem: account.result })
  }

  Object.assign(screen, {
    checkType: oneAtATime((type) => (type === 'checkIn' ? signIn() : signOut())),
    gotoStepDetail(step) {
      if (!passes(screen, kind.openStep)) return
      if (isFinished(screen) && step.dataFlag !== 'Y') return
      screen.stepSource = stepSource(screen, step)
      stack.pushPage(kind.pages.step)
    },
    goContent({ page, inventoryType }) {
      if (!passes(screen, kind.openContent)) return
      if (inventoryType) visit.inventoryType = inventoryType
      stack.pushPage(page, { accntItem: visit })
    },
    goProductList(onto) {
      const { products } = kind.pages
      if (products && passes(screen, kind.openContent)) onto.pushPage(products)
    },
    addBack: stack.popPage,
    createFeedback: oneAtATime(async (apply) => {
      if (!kind.costs || !passes(screen, [['signed', '请先签到再进行费用反馈操作!']])) return
      const feedback = await findFeedback(apply, kind.costs)
      if (!feedback) return
      screen.costItem = apply
      screen.feedbackItem = feedback
      screen.feedbackMode = kind.costs.mode
      stack.pushPage('html/cost/add.cost')
    }),
    goNewDirectOrder: oneAtATime(newDirectOrder),
  } satisfies Partial<VisitHeader>)

  on('stepDataSubmit', () => void visitInitStepList())
  void visitInitStepList()
  if (kind.costs) void queryAllCostApply()
  void getServiceTime()
}
