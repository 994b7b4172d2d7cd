/*
 * Follows a cost report from its application through signing in and out to the filling in of its
 * steps, against answers scripted in `server.answers`. Pages are opened on top of one another: the
 * map and the step page get the report's screen as their parent, so what they change can be read
 * from that screen. The clock stands still at 10:09:30 on 5 March 2024, and the dates in the data
 * are chosen around that day. Answers must be set before the action that asks for them; a call
 * without one stands for a request that got lost.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { emit } from '@/app/events'
import { createStack, type PageStack } from '@/app/stack'
import { root } from '@/app/state'
import type { CostApply, CostFeedback, FeedbackOpener } from '@/onsite/costs'
import { visitCheckMapController, type SignMap } from '@/onsite/sign.controller'
import { visitDailyStepController, type StepData } from '@/onsite/step.controller'
import { asked, locate, ok, open, refused, reply, said, server, settled } from '@/test.kit'
import { addCostController, type FeedbackPage } from './feedback.controller'
import { costItemController, isInPeriod, type CostItem } from './item.controller'

const TODAY = '2024-03-05'
/**
 * Approved, on the last day of its period and with a known place, so a report can be made unless a
 * test changes a field.
 */
const apply = (fields: Partial<CostApply> = {}): CostApply => ({
  id: 'FY1', activityName: '端架', status: '通过', activityStartDate: '2024-03-01', activityEndDate: TODAY, subjectName: '陈列费', salesCenter: 'Normal',
  linkStoreId: 'A1', acctParentId: 'DL', acctClass: 'Store', acctAgencyName: '好邻居', lng: 118.78, lat: 32.07, ...fields,
})
/**
 * Created today by position `P1`; the tests use `P2` for somebody else's report.
 */
const feedback = (fields: Partial<CostFeedback> = {}): CostFeedback => ({
  id: 'F1', applyId: 'FY1', status: 'New', postnId: 'P1', created: `${TODAY} 09:00:00`, acctAgencyName: '好邻居', ...fields,
})
/**
 * Required and without data, so a report with this step can't be signed out. Tests that need to
 * get past that pass `steps: []`.
 */
const STEP = { id: 'S1', stepId: 'X', stepName: '陈列照片', requiredFlag: 'Y' as const, dataFlag: 'N' as const }
const rule = (fields = {}) => ({ id: 'R1', steps: [STEP], startTime: '', endTime: '', ...fields })
const begun = { startTime: `${TODAY} 09:30:00` }
const tops = (stack: PageStack) => stack.pages.map(({ path }) => path)

beforeEach(() => {
  // Just `Date` is faked, so real timers still run and the waits can end. Months count from 0, so
  // 2 is March.
  vi.useFakeTimers({ now: new Date(2024, 2, 5, 10, 9, 30), toFake: ['Date'] })
  vi.stubGlobal('isSecureContext', false)
  Object.assign(root, { baiduMapScope: 1000, security: 'my', lov: { QZ_VIS_CONTENT: [] } })
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

// The bounds are held against the day, not the time: a start at 08:00 today doesn't count yet
// although it is past ten, while an end at 00:00 today still does. A missing bound sets no limit.
test.each<[from: string | undefined, to: string | undefined, holds: boolean]>([
  ['2024-03-05', '2024-03-05', true],
  ['2024-03-01 00:00:00', '2024-03-05 00:00:00', true],
  ['2024-03-05 08:00:00', '2024-03-09', false],
  ['2024-03-01', '2024-03-04 23:59:59', false],
  [undefined, undefined, true],
])('an activity from %s to %s is under way: %s', (activityStartDate, activityEndDate, holds) => {
  expect(isInPeriod({ id: '', activityStartDate, activityEndDate } as CostApply)).toBe(holds)
})

describe('an application', () => {
  const openItem = (item = apply()) => open<CostItem>(costItemController, { costItem: item, security: 'my' })

  // The cases stop at successive points. The first two never need the server; the next two fail at
  // the query for a report under way; the last passes it with an empty list and fails at the
  // insert.
  test.each<[string, Partial<CostApply>, typeof server.answers, string]>([
    ['not approved', { status: '待审批' }, {}, '当前费用申请不在有效期内，不能进行反馈'],
    ['over', { activityEndDate: '2024-03-04' }, {}, '当前费用申请不在有效期内，不能进行反馈'],
    ['unanswered', {}, {}, '查询是否存在反馈中的数据出现系统错误'],
    ['refused', {}, { queryFeedbacking: refused() }, '查询是否存在反馈中的数据失败'],
    ['refused at last', {}, { queryFeedbacking: ok([]), insert: refused() }, '创建费用反馈失败'],
  ])('that is %s gets no new report', async (_case, fields, answers, text) => {
    Object.assign(server.answers, answers)
    const screen = openItem(apply(fields))
    await screen.addCostFeedback()
    expect([said(), tops(screen.currentItemNavigator)]).toEqual([[text], []])
  })

  test('gets a report whatever else is under way, and one for a lost answer', async () => {
    root.user.positionType = 'POSTN_INSPECTOR'
    // A report is already under way, yet the inspector gets a new one.
    server.answers.queryFeedbacking = ok([feedback()])
    const screen = openItem()
    // No answer to `insert` is scripted yet, so this one is lost.
    await screen.addCostFeedback()
    server.answers.insert = ok(feedback())
    await screen.addCostFeedback()
    await screen.addCostFeedback()
    const [lost, again, next] = server.sentTo('insert')
    // The repeated attempt sends the same record, id included; with a new id, a first insert that
    // did arrive would leave two reports. After a success the next report gets an id of its own.
    expect(again).toEqual(lost)
    expect(again).toMatchObject({ applyId: 'FY1', storeId: 'A1', feedbackType: 'Audit', status: 'New', visitId: '', dataDealer: 'DL', acctType: 'Store' })
    expect(next!.id).not.toBe(again!.id)
    // The opened report is the record the server answered with, not the one that was sent.
    expect(screen.feedbackItem.id).toBe('F1')
  })

  test('loads its reports each time they are shown, and when one of them is left', async () => {
    const screen = openItem()
    screen.initChangeStatus!()
    // As long as the reports aren't shown, `initChangeStatus` asks for nothing. Once they are, the
    // three actions below bring three requests.
    expect(server.sentTo('queryByExamplePage')).toEqual([])
    screen.changeStatus(1)
    screen.initChangeStatus!()
    emit('runsearch', { model: 'costFeedbackList', searchText: '张' })
    await settled()
    expect(server.sentTo('queryByExamplePage')).toMatchObject([{ applyId: 'FY1', security: 'my' }, { applyId: 'FY1' }, { searchText: '张' }])
  })
})

/** The page of a report on the stack of whoever opened it. */
async function openFeedback(fields: Partial<CostFeedback> = {}, more: Partial<FeedbackOpener> = {}, loaded: object | null = rule()) {
  // `below` is the stack of the opener and already holds the report's page, so a test sees the
  // report close when that stack empties. The report's own stack is a different one, where the map
  // and the steps go.
  const below = createStack()
  below.pushPath('feedback')
  // `null` must stay `null` and not become a list holding it, since it stands for a rule that
  // wasn't found.
  const found = ok(loaded && [loaded])
  Object.assign(server.answers, { queryCostRule: found, queryById: ok(loaded) })
  const above = { costItem: apply(), feedbackItem: feedback(fields), feedbackMode: 'map' as const, currentItemNavigator: below, ...more }
  const screen = open<FeedbackPage>(addCostController, above)
  await settled()
  return { screen, below }
}

describe('a report', () => {
  const yesterday = { created: '2024-03-04 09:00:00' }
  const away = { costItem: apply({ lng: '' }) }

  // Several cases break more than one condition and so fix the order of the checks. Signing out
  // looks at the begin, then the day, the place, the owner and last the steps: the case begun
  // yesterday also lacks a place but reports the day. Signing in looks at the owner before the
  // day. Somebody else's report stops without a message.
  test.each<[string, 'checkIn' | 'checkOut', Partial<CostFeedback>, Partial<FeedbackOpener>, object, string[]]>([
    ['yesterday', 'checkIn', yesterday, {}, rule(), ['只能进行当天的反馈']],
    ['an unknown place', 'checkIn', {}, away, rule(), ['请获取网点定位后再进行拜访']],
    ["another's", 'checkIn', { postnId: 'P2', ...yesterday }, {}, rule(), []],
    ['not begun', 'checkOut', yesterday, {}, rule(), ['请先签到再执行此操作!']],
    ['begun yesterday', 'checkOut', yesterday, away, rule(begun), ['只能进行当天的签退']],
    ['an unknown place', 'checkOut', { postnId: 'P2' }, away, rule(begun), ['请获取网点定位后再进行签退']],
    ["another's", 'checkOut', { postnId: 'P2' }, {}, rule(begun), []],
    ['a step missing', 'checkOut', {}, {}, rule(begun), ['有必须完成步骤尚未完成']],
  ])('%s: %s leads to no map', async (_case, type, fields, more, loaded, texts) => {
    const { screen } = await openFeedback(fields, more, loaded)
    screen.checkType(type)
    expect([said(), tops(screen.currentItemNavigator)]).toEqual([texts, []])
  })

  test('is signed in at the outlet only, and fails when it is signed out elsewhere, until it is repaired', async () => {
    const { screen } = await openFeedback({}, {}, rule({ steps: [] }))
    // The position has to be set before the map opens, and the map must have settled before it can
    // save.
    const sign = async (type: 'checkIn' | 'checkOut', lat: number) => {
      locate({ lng: 118.78, lat })
      screen.checkType(type)
      const map = open<SignMap & FeedbackPage>(visitCheckMapController, {}, screen)
      await settled()
      await map.signSave()
      map.close()
    }
    // Tells begin from end by the field that was sent. The last character of the sent end date is
    // passed back, and the `Z` expected below shows that it was an ISO time.
    server.answers.update = ({ startDate, endDate }) => ok(startDate ? { startDate: 'server begin' } : { endDate: `server end ${String(endDate).slice(-1)}` })
    await sign('checkIn', 32.2)
    // 32.2 lies about 14 km north of the outlet at 32.07, so nothing is sent.
    expect([said(), server.sentTo('update')]).toEqual([['不在签到区域范围内，不可以签到'], []])
    // A refused signature leaves the map on the stack, so it is taken off by hand before the next
    // try.
    screen.currentItemNavigator.popPage()
    // 0.001 degrees of latitude are about 111 m, which is within range. The start time shown
    // afterwards is the server's.
    await sign('checkIn', 32.071)
    expect([screen.feedbackItem.status, screen.ruleStepList!.startTime]).toEqual(['Feedbacking', 'server begin'])
    await sign('checkOut', 32.2)
    // Signing out from afar is accepted, unlike signing in, but marks the report as failed.
    // Signing out again at the outlet turns it into `FeedbackOver`.
    expect([screen.feedbackItem.status, said().at(-1)]).toEqual(['FeedbackFailure', '签退成功'])
    await sign('checkOut', 32.07)
    expect([screen.feedbackItem.status, screen.ruleStepList!.endTime]).toEqual(['FeedbackOver', 'server end Z'])
    // The clock stands still, so the time now equals the one sent at sign-in.
    expect(server.sentTo('update')[0]).toEqual({ id: 'F1', ruleId: 'R1', startDate: new Date().toISOString(), status: 'Feedbacking' })
    expect(tops(screen.currentItemNavigator)).toEqual([])
  })

  // Within a visit an earlier day blocks both the begin and the end; an audit may do both.
  test.each<[FeedbackOpener['feedbackMode'], string[]]>([
    ['visit', ['只能进行当天的反馈', '只能结束当天的反馈']],
    ['audit', ['请开始反馈', '反馈已结束']],
  ])('of an earlier day within a %s: %s', async (feedbackMode, texts) => {
    server.answers.update = ok({ startDate: begun.startTime, endDate: begun.startTime })
    const { screen } = await openFeedback(yesterday, { feedbackMode }, rule({ steps: [] }))
    await screen.startFeedback()
    // Set by hand so that the end is tried as for a report that has begun, even where the begin
    // was refused.
    screen.signedFlag = true
    await screen.endFeedback()
    expect(said()).toEqual(texts)
  })

  test('without a rule, or without knowing it, the page closes; once known it stays', async () => {
    const { below } = await openFeedback({}, {}, null)
    // Without a matching rule the page waits for the user's confirmation before it closes.
    expect([asked(), tops(below)]).toEqual([['没有匹配到相关的规则，请维护'], ['feedback']])
    reply('确定')
    await settled()
    expect(tops(below)).toEqual([])

    // A report that already names its rule has it loaded by id, not matched anew.
    const known = await openFeedback({ ruleId: 'R1' })
    expect(server.sentTo('queryById')).toMatchObject([{ id: 'R1', marketingCenter: 'Normal', subjectName: '陈列费', feedbackId: 'F1' }])
    delete server.answers.queryById
    emit('stepDataSubmit')
    await settled()
    // The rule was known before the reload failed, so there is a message but the page stays.
    expect([said(), tops(known.below)]).toEqual([['查找相关的步骤出错'], ['feedback']])
    delete server.answers.queryCostRule
    const lost = createStack()
    lost.pushPath('feedback')
    // Opened directly, because `openFeedback` would script the deleted answer again. With no rule
    // loaded at all, the page closes.
    open<FeedbackPage>(addCostController, { costItem: apply(), feedbackItem: feedback(), feedbackMode: 'map', currentItemNavigator: lost })
    await settled()
    expect(tops(lost)).toEqual([])
  })
})

describe('a step of a report', () => {
  const openStep = async (
    fields: Partial<CostFeedback> = {}, details: object[] = [{ id: 'D1', content: '数量', prompt: '' }, { id: 'D2', content: '文本', prompt: '' }]
  ) => {
    const { screen: above } = await openFeedback(fields, {}, rule(begun))
    // The stored content belongs to `D2`, so `D1` is the one without a value.
    Object.assign(server.answers, { queryStepDetail: ok(details), queryAllStepContent: ok([{ id: 'OLD', stepDetailId: 'D2', dataType: '文本', dataContent: '门口' }]) })
    above.goStep(above.ruleStepList!.steps![0]!)
    const screen = open<StepData & FeedbackPage>(visitDailyStepController, {}, above)
    await settled()
    return screen
  }

  test('keeps each value in one field, and has the rule asked for again only when something was sent', async () => {
    const screen = await openStep()
    // A quantity without stored content starts at 0 and counts as new; the stored text keeps its
    // id and counts as old.
    expect(screen.stepDetailList).toMatchObject([{ value: 0, dataOperationType: 'new' }, { id: 'OLD', value: '门口', dataOperationType: 'old' }])
    screen.stepDetailList[0]!.value = '6'
    server.answers.batchUpsert = ok(null)
    await screen.submitVisitData()
    const ofStep = { feedbackId: 'F1', ruleId: 'R1', stepId: 'S1', acctType: 'Store', dataDealer: 'DL' }
    // The untouched text is sent along with the changed quantity.
    expect(server.sentTo('batchUpsert')).toMatchObject([[
      { ...ofStep, stepDetailId: 'D1', dataType: '数量', dataContent: '6', dataOperationType: 'new' },
      { ...ofStep, id: 'OLD', dataContent: '门口', dataOperationType: 'old' },
    ]])
    screen.close()
    await settled()
    // One request for opening the report and one after the submitted step closed. Opening the next
    // report makes three, and closing its step with nothing sent adds none.
    expect(server.sentTo('queryCostRule')).toHaveLength(2)
    ;(await openStep()).close()
    await settled()
    expect(server.sentTo('queryCostRule')).toHaveLength(3)
  })

  // Somebody else's report and one of an earlier day can't be edited, but an `inspectId` lifts the
  // limit to the day.
  test.each<[Partial<CostFeedback>, boolean]>([
    [{}, false],
    [{ postnId: 'P2' }, true],
    [{ created: '2024-03-04 09:00:00' }, true],
    [{ created: '2024-03-04 09:00:00', inspectId: 'V1' }, false],
  ])('of %o can only be read: %s', async (fields, isReadOnly) => {
    expect((await openStep(fields)).ItemPageIsReadOnly).toBe(isReadOnly)
  })

  test('that asks for nothing says so and closes', async () => {
    const screen = await openStep({}, [])
    // An empty stack shows that the step's page was taken off again.
    expect([said(), tops(screen.currentItemNavigator)]).toEqual([['该步骤项没有内容，请联系管理员维护'], []])
  })
})
