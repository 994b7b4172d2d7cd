import { showAlert } from '@/app/alert'
import { oneAtATime } from '@/app/guard'
import { getDateForNDay, getNowDateShortNm } from '@/app/helpers'
import { createStack, type PageStack } from '@/app/stack'
import { root, stillOpen, type PageData } from '@/app/state'
import { passes, type Check } from '@/forms/checks'
import { cents } from '@/goods/amounts'
import { gotoMenu } from '@/navigation/menus'
import { pick } from '@/pickers/protocol'
import { runAction, type Answers } from '@/services/action'
import { getCreditBalance } from '@/services/credit'
import type { Envelope } from '@/services/http'
import { getId } from '@/services/ids'
import { loaded, LOADING, type LoadState } from '@/services/page'
import { runQuery } from '@/services/query'
import type { DealerAddress } from '../addresses'
import { confirmed, givesUp, says } from '../answers'
import { isOver } from '../cutoff'
import { freshDocument } from '../documents'
import { amountOf, countsOf, creditMark, firstDay, quantityOf } from './lines'
import type { PlanOpener } from './list.controller'
import { queryPlanLimit } from './queries'
import type { FreeDays, Plan, PlanLine, PlanTemplate, StoredLine } from './records'

/** What the wizard is opened with. */
export interface PlanTask {
  status: 'new' | 'update' | 'copy'
  /** The plan to be changed or copied. */
  item?: Plan
  /** Id of the plan copied. */
  oldId?: string
}

/** All lines get one day, or each keeps its own. */
export type DateRule = '' | '统一日期' | '不统一日期'

export interface PlanWizard extends PlanOpener, PageData<PlanTask> {
  requireGoodsPlanNewNavigator: PageStack
  title: string
  /** From 1 to 3. */
  currentStepIndex: number
  requireOrder: Plan
  /** Today's end of plans for the address: "HH:mm:ss", or a text where there is none. */
  reqTime: string
  /** The components of this page have layers of their own: what they write stands in records. */
  templates: { list: PlanTemplate[]; chosen: string }
  planLines: PlanLine[]
  /** How far the stored lines have come. */
  linesState: LoadState
  freeDays: FreeDays[]
  /** `day` is what stands in the field: it counts once it is confirmed. */
  dates: { rule: DateRule; day: string }
  selectAddress(): Promise<void>
  resetToTemplate(): Promise<void>
  /** After a count of the line has changed. */
  counted(line: PlanLine): void
  removeLine(line: PlanLine): void
  clearTicked(): Promise<void>
  takeCommonDay(): void
  /** The days of a line that is added: the first one that it can have, and the one for all where that leaves time for it. */
  daysOf(line: Pick<StoredLine, 'reportPeriod'>): Pick<PlanLine, 'minDate' | 'orderDay'>
  /** What counts against the dealer's credit. */
  creditTotal(): number
  next(): Promise<void>
  previous(): Promise<void>
  submit(): Promise<void>
  goBack(): Promise<void>
}

const FAILED = '系统错误！'
const AS_SAID: Answers = { refused: (reason) => reason, failed: FAILED }

const HEAD: Check<Plan>[] = [
  { field: 'receiveAddr', text: '请选择收货地址！' },
  { field: 'orderDay', text: '请选择下单时间！' },
  { field: 'busType', text: '请选择业务类型！' },
  { field: 'comments', wrong: ({ comments }) => String(comments ?? '').length > 200, text: '备注字段长度太长！' },
]

function planFor({ status, item }: PlanTask): Plan {
  if (status === 'update') return { ...item }
  const fresh: Plan = { id: '', gpCode: '', gpType: 'Normal', gpSource: 'Dealer GP', status: '', comments: '', orderDay: getNowDateShortNm(0) }
  return { ...(status === 'copy' ? item : { ...freshDocument(), marketCenter: 'Fresh', busType: '' }), ...fresh }
}

/** A plan, new, changed or copied, in three steps: its head, its products, and a last look before it is submitted. */
export function requireGoodsPlanNewController(screen: PlanWizard): void {
  const { pageData: task, requireGoodsPlanNavigator: below } = screen
  const isOpen = stillOpen()
  const stack = createStack()
  /** Becomes 'update' once there is a head to be changed. */
  let mode = task.status
  /** A new plan keeps its id when its saving has to be repeated, so that there is one and not two. */
  let newId: string | undefined
  let planDay = ''
  /** The day for all lines that was confirmed. */
  let uniformDay = ''
  /** The lines as they were saved, for the submission. */
  let requireOrderItem: object[] = []

  Object.assign(screen, {
    requireGoodsPlanNewNavigator: stack, title: mode === 'update' ? '修改要货' : '新建预报', currentStepIndex: 1, requireOrder: planFor(task),
    reqTime: '', templates: { list: [], chosen: '' }, planLines: [], linesState: LOADING, freeDays: [], dates: { rule: '', day: '' },
  })
  const plan = () => screen.requireOrder

  async function readLimit(address: string | undefined) {
    const limit = await queryPlanLimit(address)
    if (limit === undefined) return
    screen.reqTime = limit
    // A late answer leaves a plan that has been saved by now as it is: its lines are dated from that day.
    if (isOver(limit) && !plan().status && plan().orderDay === getDateForNDay(0)) plan().orderDay = getDateForNDay(1)
  }
  async function readMainAddress() {
    const { addrId } = root.user
    const reply = await runQuery<Pick<DealerAddress, 'addr' | 'addressName'> | null>({
      path: '/dms/pick/queryAddrById', params: { id: addrId }, ...says('查找主要地址失败：', '查找主要地址出错：'),
    })
    // Another one may have been chosen by now.
    if (reply?.result && plan().receiveAddrId === addrId) Object.assign(plan(), { receiveAddr: reply.result.addr, receiveAddrName: reply.result.addressName })
  }
  async function readTemplates() {
    const reply = await runQuery<PlanTemplate[]>({ path: '/dms/reqCommonProdHead/queryAll', ...AS_SAID })
    if (!reply) return
    const main = reply.result.filter(({ mainFlag }) => mainFlag === 'Y').at(-1)
    screen.templates = { list: reply.result, chosen: main?.id ?? '' }
  }

  screen.selectAddress = async () => {
    const address = await pick('html/DMS/purchaseOrder/address.list', stack, {})
    if (address === undefined) return
    const { id = '', addr = '', addressName = '', priceListId = '' } = address ?? {}
    Object.assign(plan(), { receiveAddrId: id, receiveAddr: addr, receiveAddrName: addressName, priceListId })
    if (address) await readLimit(id)
  }

  async function saveHead() {
    if (!passes(plan(), HEAD)) return
    const isFirst = mode !== 'update'
    // Posted as a copy: not accepted, the head can still be changed.
    const body = isFirst ? { ...plan(), id: (newId ??= getId()), row_status: 'New', status: 'New' } : plan()
    const reply = await runAction<Plan>({
      path: `/dms/requireOrder/${isFirst ? 'insert' : 'update'}`, about: screen, body, refused: isFirst ? '要货头新建失败:' : '要货头更新失败:', failed: FAILED,
    })
    if (!reply) return
    screen.requireOrder = reply.result
    // The page below opens its plan again with what was saved, not with what that replaced.
    if (task.status === 'update') Object.assign(task.item!, reply.result)
    planDay = reply.result.orderDay ?? ''
    screen.currentStepIndex = 2
    await Promise.all([readFreeDays(), readLines()])
  }

  async function readFreeDays() {
    const reply = await runQuery<unknown, Envelope & { list?: FreeDays[] }>({
      path: '/dms/creditControl/queryAllCredit', body: { attr1: plan().receiveAddrId }, mask: false, failed: FAILED,
    })
    if (reply) screen.freeDays = reply.list ?? []
  }

  async function readLines() {
    const { id: headId, receiveAddrId: attr5, busType, orderDay } = plan()
    const isFirst = mode !== 'update'
    const body = { headId, attr1: isFirst ? 'Y' : '', attr2: 'Y', attr3: mode === 'copy' ? task.oldId : '', attr4: screen.templates.chosen, attr5, busType, orderDay }
    // These lines have days of their own.
    screen.dates.rule = uniformDay = ''
    screen.linesState = LOADING
    const reply = await runQuery<StoredLine[]>({ path: '/dms/requireOrderItem/queryReqItems', body, ...AS_SAID })
    screen.linesState = loaded(!reply)
    if (!reply) return
    screen.planLines = reply.result.map((line) => {
      const minDate = firstDay(planDay, line)
      return { ...line, ...countsOf(line), minDate, orderDay: (!isFirst && line.orderDay) || minDate }
    })
  }

  async function readTemplateLines() {
    const { receiveAddrId, busType, orderDay } = plan()
    const reply = await runQuery<StoredLine[]>({
      path: '/dms/requireOrderItem/queryProdCommon', body: { headId: screen.templates.chosen, receiveAddrId, busType, orderDay }, ...AS_SAID,
    })
    if (!reply) return
    screen.planLines = reply.result.map((line) => ({ ...line, maxReqNumber: 0, minReqNumber: 0, ...screen.daysOf(line) }))
  }

  const markOf = (line: PlanLine) => creditMark(line, root.acctCreditBalance, screen.freeDays)
  screen.creditTotal = () => amountOf(screen.planLines.filter((line) => markOf(line) !== 'Y'))
  screen.counted = (line) => (line.reqNumber = quantityOf(line))
  screen.removeLine = (line) => (screen.planLines = screen.planLines.filter((each) => each !== line))
  screen.clearTicked = async () => {
    const isTicked = ({ selectedFlag }: PlanLine) => selectedFlag
    if (screen.planLines.some(isTicked) && (await confirmed('确认清除所选产品吗？'))) screen.planLines = screen.planLines.filter((line) => !isTicked(line))
  }
  screen.takeCommonDay = () => {
    uniformDay = screen.dates.day
    for (const line of screen.planLines) if (uniformDay && uniformDay >= firstDay(planDay, line)) line.orderDay = uniformDay
  }

  screen.daysOf = (line) => {
    const minDate = firstDay(planDay, line)
    return { minDate, orderDay: screen.dates.rule === '统一日期' && uniformDay >= minDate ? uniformDay : minDate }
  }

  function refusal(): string | undefined {
    if (!screen.dates.rule) return '请选择订单日期规则！'
    if (screen.dates.rule === '统一日期' && !uniformDay) return '请选择订单日期规则的日期,再点击确认按钮！'
    const [{ checkFlag, calcBalance }, total] = [root.acctCreditBalance, cents(screen.creditTotal())]
    if (checkFlag === 'Y' && total > 0 && total > cents(calcBalance)) return '合计金额应小于可用信控余额，请调整！'
    return screen.planLines.some(({ reqNumber }) => Number(reqNumber)) ? undefined : '请添加产品数量！'
  }

  async function saveLines() {
    // What was not read would be replaced unseen.
    if (screen.linesState.hasFailed) return readLines()
    const reason = refusal()
    if (reason) return showAlert(reason)
    screen.planLines = screen.planLines.filter(({ reqNumber }) => Number(reqNumber))
    requireOrderItem = screen.planLines.map((line) => {
      const { prodId, reqNumber, orderDay, prodComments, reportPeriod, prodCode, price } = line
      return {
        // Of the plan: its lines take the place of those that it had then.
        headId: plan().id, lastUpdated: plan().lastUpdated, acctId: root.user.acctId, prodId, reqNumber,
        orderDay, minDate: orderDay, packProp: markOf(line) ?? 'N', prodComments, reportPeriod, prodCode, price,
      }
    })
    // Read anew after a step back, they are no correction of what was sent before.
    const reply = await runAction({ path: '/dms/requireOrderItem/updateFreshDmsItems', about: screen.linesState, body: requireOrderItem, ...AS_SAID })
    if (reply) screen.currentStepIndex = 3
  }

  async function submit() {
    const reply = await runAction({ path: '/dms/requireOrder/submitFreshOrder', about: screen, body: requireOrderItem, refused: '要货检查失败:', failed: FAILED })
    // After a long wait the user may be elsewhere.
    if (!reply || !isOpen()) return
    gotoMenu('requireGoodsPlan')
    showAlert('提交成功')
  }

  // One lock for all of them: a step back must not meet the lines that a step forward still loads.
  const move = oneAtATime(async (step: () => unknown) => step())
  screen.next = () => move(() => (screen.currentStepIndex === 1 ? saveHead() : saveLines()))
  screen.resetToTemplate = () => move(readTemplateLines)
  screen.submit = () => move(submit)
  screen.previous = () => move(() => {
    screen.currentStepIndex--
    if (screen.currentStepIndex > 1) return
    mode = 'update'
    void readLimit(plan().receiveAddrId)
    void readTemplates()
  })
  screen.goBack = async () => {
    if (!(await givesUp())) return
    below.popPage()
    screen.reload()
  }

  void readMainAddress()
  if (root.user.addrId) void readLimit(root.user.addrId)
  void readTemplates()
  void getCreditBalance()
}
