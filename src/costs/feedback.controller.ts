import { showAlert } from '@/app/alert'
import { on } from '@/app/events'
import { getNowDate, getNowDateShort, getSystemDate, isEmpty, isEmptyObject } from '@/app/helpers'
import { createStack } from '@/app/stack'
import { root, stillOpen } from '@/app/state'
import type { CostFeedback, FeedbackOpener } from '@/onsite/costs'
import type { Signing, SignOpener } from '@/onsite/sign.controller'
import type { StepOpener } from '@/onsite/step.controller'
import { lacksSteps, type Step } from '@/onsite/steps'
import { ask } from '@/platform/dialogs'
import { placeOfRow } from '@/platform/places'
import { runAction, type Answers } from '@/services/action'
import { getServiceTime } from '@/services/clock'
import { http } from '@/services/http'
import { hideWaitModal, showWaitModal } from '@/services/waitMask'
import { stepSource } from './stepSource'

/** The steps that a report takes, and how far it has come. */
interface CostRule {
  id: string
  steps?: Step[]
  startTime?: string
  endTime?: string
}

/** A report on a cost at its outlet, from its beginning to its end. */
export interface FeedbackPage extends FeedbackOpener, SignOpener, StepOpener {
  ruleStepList: CostRule | undefined
  signedFlag: boolean
  /** Whether the report is the user's own; others can only look at it. */
  isResponsibleFlag: boolean
  goStep(step: Step): void
  checkType(type: 'checkIn' | 'checkOut'): void
  startFeedback(): Promise<void>
  endFeedback(): Promise<void>
  leave(): void
}

/** A condition, and what the user is told where it doesn't hold; with an empty text nothing. */
type Gate = [holds: boolean, text: string]

function passes(gates: Gate[]): boolean {
  const closed = gates.find(([holds]) => !holds)
  if (closed?.[1]) showAlert(closed[1])
  return !closed
}

const RANGES: Record<Signing['type'], Signing['range']> = {
  signIn: { Inrange: '在签到区域范围内，可以签到', Outrange: '不在签到区域范围内，不可以签到' },
  signOut: { Inrange: '当前位置处于签退范围内，请放心签退', Outrange: '当前位置处于签退范围外，请谨慎签退' },
}

const always = (text: string): Answers => ({ refused: () => text, failed: (failure) => failure.message || '系统错误' })

export function addCostController(screen: FeedbackPage): void {
  const { costItem: apply, feedbackItem: feedback, feedbackMode, currentItemNavigator: below } = screen
  const stack = createStack()
  const isOpen = stillOpen()
  const isMap = feedbackMode === 'map'
  const isResponsible = feedback.postnId === root.user.postn_id
  const isOfToday = feedback.created?.slice(0, 10) === getNowDateShort()
  let latest = 0

  async function initRuleStepList() {
    const mine = ++latest
    showWaitModal()
    const reply = await http
      .get<CostRule | CostRule[] | null>(`/qz/costRule/${isEmpty(feedback.ruleId) ? 'queryCostRule' : 'queryById'}`, {
        marketingCenter: apply.salesCenter,
        subjectRole: root.user.positionType,
        subjectName: apply.subjectName,
        ...(!isEmpty(feedback.ruleId) && { id: feedback.ruleId }),
        acctType: apply.acctClass,
        feedbackId: feedback.id,
      })
      .catch(() => undefined)
    hideWaitModal()
    if (!isOpen() || mine !== latest) return
    if (!reply?.success) {
      showAlert('查找相关的步骤出错')
      // What is known already can still be worked with.
      return screen.ruleStepList ?? below.popPage()
    }
    const rule = Array.isArray(reply.result) ? reply.result[0] : reply.result
    if (!rule || isEmptyObject(rule)) {
      await ask({ title: '提示', message: '没有匹配到相关的规则，请维护', buttons: ['确定'] })
      if (isOpen()) below.popPage()
      return
    }
    show(rule)
  }

  function show(rule: CostRule) {
    screen.ruleStepList = rule
    screen.signedFlag = !isEmpty(rule.startTime)
    // The answer to the beginning may have got lost.
    if (screen.signedFlag && feedback.status === 'New') feedback.status = 'Feedbacking'
  }

  /** Tells the server how far the report has come. The times shown are the server's. */
  async function move(status: CostFeedback['status'], answers: Answers): Promise<boolean> {
    const rule = screen.ruleStepList!
    const now = getSystemDate()
    const reply = await runAction<Partial<CostFeedback> | null>({
      path: '/qz/costFeedback/update',
      about: feedback,
      body: { id: feedback.id, ...(status === 'Feedbacking' ? { ruleId: rule.id, startDate: now } : { endDate: now }), status },
      ...answers,
    })
    if (!reply) return false
    const { startDate, endDate } = reply.result ?? {}
    // What was stored at the first try counts, where its answer got lost.
    feedback.status = reply.result?.status ?? status
    show({ ...rule, ...(status === 'Feedbacking' ? { startTime: startDate } : { endTime: endDate }) })
    return true
  }

  function sign(type: Signing['type'], title: string) {
    const { lng, lat } = placeOfRow(apply)!
    screen.checkTime = getNowDate()
    screen.signing = {
      type,
      title,
      outlet: { lng, lat, name: apply.acctAgencyName ?? '' },
      range: RANGES[type],
      async save(range) {
        const ended = range === 'Inrange' ? 'FeedbackOver' : 'FeedbackFailure'
        const saved = await move(type === 'signIn' ? 'Feedbacking' : ended, always(`${title}失败`))
        if (saved) showAlert(`${title}成功`)
        return saved
      },
    }
    stack.pushPage('html/cost/cost.check.map')
  }

  const isLoaded = (): Gate => [screen.ruleStepList !== undefined, '正在请求执行步骤，请稍后...']
  const isPlaced = placeOfRow(apply) !== undefined
  const isComplete = (): Gate => [!lacksSteps(screen.ruleStepList ?? { id: '' }), '有必须完成步骤尚未完成']

  function checkType(type: 'checkIn' | 'checkOut') {
    if (type === 'checkIn') {
      const gates: Gate[] = [[isResponsible, ''], [isOfToday, '只能进行当天的反馈'], [isPlaced, '请获取网点定位后再进行拜访'], isLoaded()]
      if (passes(gates)) sign('signIn', '签到')
      return
    }
    const gates: Gate[] = [
      [screen.signedFlag, '请先签到再执行此操作!'],
      [isOfToday, '只能进行当天的签退'],
      [isPlaced, '请获取网点定位后再进行签退'],
      [isResponsible, ''],
      isComplete(),
    ]
    if (passes(gates)) sign('signOut', '签退')
  }

  /** Within an audit a report can be made on any day. */
  const isInTime = feedbackMode !== 'visit' || isOfToday

  async function startFeedback() {
    if (!passes([[isResponsible, ''], [isInTime, '只能进行当天的反馈'], isLoaded()])) return
    if (await move('Feedbacking', { refused: () => '开始失败', failed: '系统错误' })) showAlert('请开始反馈')
  }

  async function endFeedback() {
    const gates: Gate[] = [[isResponsible, ''], [screen.signedFlag, '请先点击开始再进行此操作!'], [isInTime, '只能结束当天的反馈'], isComplete()]
    if (!passes(gates)) return
    if (await move('FeedbackOver', { refused: () => '结束失败', failed: '系统错误' })) showAlert('反馈已结束')
  }

  Object.assign(screen, {
    ruleStepList: undefined,
    signedFlag: false,
    isResponsibleFlag: isResponsible,
    currentItemNavigator: stack,
    goStep(step) {
      if (!passes([[screen.signedFlag, isMap ? '请先签到再执行此操作!' : '请先点击开始再进行此操作!']])) return
      if (feedback.status === 'FeedbackOver' && step.dataFlag !== 'Y') return
      screen.stepSource = stepSource(screen, screen.ruleStepList!, step, isResponsible && (isOfToday || !isEmpty(feedback.inspectId)))
      stack.pushPage('html/cost/cost.activity.step')
    },
    checkType,
    startFeedback,
    endFeedback,
    leave() {
      below.popPage()
      screen.initChangeStatus?.()
    },
  } satisfies Partial<FeedbackPage>)

  on('stepDataSubmit', () => void initRuleStepList())
  void initRuleStepList()
  void getServiceTime()
}
