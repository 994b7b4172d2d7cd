/*
 * Drives the header, sign and step controllers against a prepared server, to pin down where
 * coaching, guide and audit visits differ. `openVisit` builds the header; `sign` and `openStep`
 * then open the next screen above it, so that all of them work on the same visit. Clock, position
 * and server answers are shared state: `beforeEach` sets the usual case, in which the phone stands
 * at the outlet and writes succeed, and a test changes just the answer it is about. An answer has
 * to be in place before the action that asks for it.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { emit } from '@/app/events'
import { root, type PageData } from '@/app/state'
import { visitDailyStepController, type StepData } from '@/onsite/step.controller'
import { visitCheckMapController, type SignMap } from '@/onsite/sign.controller'
import type { User } from '@/services/auth'
import type { Position, PositionOutcome } from '@/services/position'
import { asked, ok, open, refused, reply, said, server, settled } from '@/test.kit'
import { visitPlanDetailController, type VisitHeader } from '../header.controller'
import type { Visit, VisitAssist } from '../records'
import { kinds, type KindName } from './index'

/**
 * Vitest lifts `vi.mock` above the imports. Without `vi.hoisted` its factory could meet this
 * constant before it has a value.
 */
const phone = vi.hoisted(() => ({ outcome: vi.fn<() => Promise<PositionOutcome>>() }))
vi.mock('@/services/position', async (load) => ({ ...(await load<object>()), queryLocationByPosition: phone.outcome }))
// The rest of the module stays real; only the jump to a menu is cut off.
vi.mock('@/navigation/menus', async (load) => ({ ...(await load<object>()), gotoMenu: vi.fn() }))

const TODAY = '2024-03-05'
const SIGNED = { signInTime: `${TODAY} 10:00` }
/**
 * The latitude is fixed, so the longitude alone decides how far the phone is from the outlet.
 */
const at = (longitude: number): PositionOutcome => ({ state: 'found', position: { longitude, latitude: 32.07 } as Position })

beforeEach(() => {
  // Months count from 0, so this is 5 March, the same day as `TODAY`. Only `Date` is faked: timers
  // still run, and nothing that waits on one gets stuck.
  vi.useFakeTimers({ now: new Date(2024, 2, 5, 10, 30), toFake: ['Date'] })
  Object.assign(root, { user: { id: 'U1', postn_id: 'P1', appId: 'qz' } as User, baiduMapScope: 1000, security: 'my', lov: { QZ_VIS_CONTENT: [] } })
  phone.outcome.mockResolvedValue(at(118.78))
  // An empty `queryVisitSign` means no earlier sign, so a sign-out counts as the first unless a
  // test says otherwise.
  Object.assign(server.answers, { upsert: ok(), insertVisitSign: ok(), updateVisitStatus: ok(), batchUpsert: ok(), queryVisitSign: ok([]) })
})
afterEach(() => void vi.useRealTimers())

/** The screen of a visit whose requirement set holds `progress`. */
async function openVisit(kind: KindName, visit: Partial<Visit> = {}, progress: object = SIGNED) {
  // The outlet lies exactly where `at(118.78)` puts the phone. `visit` is spread last, so a test
  // can move the day or blank the longitude.
  const pageData = {
    id: 'V1', status: 'notVisit', schedule: TODAY, acctId: 'A1', acctType: 'KAStore', dotName: '金润发', longitude: 118.78, latitude: 32.07, setId: 'SET', ...visit,
  } as Visit
  // `progress` lands on the requirement set, not on the visit: `SIGNED` stands for a visit begun
  // at 10:00, `{}` for one not begun.
  server.answers.queryById = ok({ id: 'SET', steps: [{ id: 'S1', stepId: 'X', stepName: '陈列', dataFlag: 'N' }], ...progress })
  const given = { pageData, beAssister: { id: 'CO' } as VisitAssist }
  const screen = open<VisitHeader & PageData<Visit>>((state) => visitPlanDetailController(state, kinds[kind]), given)
  await settled()
  server.answers.queryAll = ok([])
  return screen
}

/**
 * Takes the user's way: the header checks first, then the map opens over it and saves. Gives back
 * the last text said, which tells the outcome.
 */
async function sign(above: VisitHeader, type: 'checkIn' | 'checkOut') {
  await above.checkType(type)
  const map = open<SignMap & VisitHeader>(visitCheckMapController, {}, above)
  await settled()
  await map.signSave()
  return said().at(-1)
}

// `toEqual` on the whole array also proves that the set is asked for just once. `CO` comes from
// `beAssister` and `P1` from the signed-in user; an audit asks as a plain `Visit`.
test.each<[KindName, object]>([
  ['coaching', { visitId: 'V1', id: 'SET', queryVisitType: 'Assistance', assistId: 'CO', postnId: 'P1', acctType: 'KAStore' }],
  ['guide', { visitId: 'V1', id: 'SET', queryVisitType: 'Guide', assistId: '', dotId: 'A1', acctType: 'KAStore' }],
  ['audit', { visitId: 'V1', id: 'SET', queryVisitType: 'Visit', assistId: '', dotId: 'A1', acctType: 'KAStore' }],
])('the requirements of a %s are asked for as its own', async (kind, params) => {
  await openVisit(kind)
  expect(server.sentTo('queryById')).toEqual([params])
})

// Each row changes one thing against an outlet in reach today. The third has nothing wrong with
// the visit itself: no answer is prepared for the search for unfinished coachings, so that request
// fails.
test.each<[KindName, 'checkIn' | 'checkOut' | 'step', Partial<Visit>, object, string]>([
  ['coaching', 'checkIn', { schedule: '2024-03-04' }, {}, '只能进行当天的协访'],
  ['coaching', 'checkIn', { longitude: '' }, {}, '请获取网点定位后再进行协访'],
  ['coaching', 'checkIn', {}, {}, '查询是否存在未完成的协防数据出现系统错误'],
  ['coaching', 'checkOut', { schedule: '2024-03-04' }, SIGNED, '只能进行当天的协访签退'],
  ['coaching', 'step', { schedule: '2024-03-04' }, SIGNED, '只能进行当天的协访数据采集'],
  ['guide', 'checkIn', { schedule: '2024-03-04' }, {}, '只能进行当天的拜访'],
  ['guide', 'checkIn', { longitude: '' }, {}, '请获取定位后再进行拜访'],
  ['guide', 'checkOut', { longitude: '' }, SIGNED, '请获取网点定位后再进行拜访'],
  ['audit', 'checkIn', { longitude: '' }, {}, '请获取定位后再进行稽核'],
  ['audit', 'checkOut', {}, {}, '请先签到再执行此操作!'],
])('a %s refuses %s of %o with %o', async (kind, action, visit, progress, text) => {
  const screen = await openVisit(kind, visit, progress)
  if (action === 'step') screen.gotoStepDetail(screen.visitStepList!.steps![0]!)
  else await screen.checkType(action)
  // Exactly one text and no page on the stack: a refusal must not be said twice, nor let the next
  // screen open.
  expect([said(), screen.currentItemNavigator.pages.length]).toEqual([[text], 0])
})

test('a coach finishes at one outlet before he begins at the next', async () => {
  // A total of 1 is a coaching still open elsewhere. It is told in a dialog, hence `asked` and not
  // `said`.
  server.answers.queryExistAssisting = ok(null, { total: 1 })
  const screen = await openVisit('coaching', {}, {})
  await screen.checkType('checkIn')
  expect([asked(), screen.currentItemNavigator.pages.length]).toEqual([['您今天有尚未完成的协防，请先完成'], 0])
})

// The first sign brings the start time, 10:30 by the faked clock; with one sign already there, the
// time is sent empty. The accompanied visit begins as `visited` and must end so, as a coaching has
// its own status.
test.each([
  [0, { signInTime: `${TODAY} 10:30` }], [1, { signInTime: '' }],
])('with %i signs before it, a sign of the coach carries %o and leaves the visit alone', async (total, times) => {
  Object.assign(server.answers, { queryExistAssisting: ok(null, { total: 0 }), queryExistsAssistSign: ok(null, { total }) })
  const screen = await openVisit('coaching', { status: 'visited' }, {})
  expect(await sign(screen, 'checkIn')).toBe('签到成功')
  const [row] = server.sentTo('insertVisitSign')
  expect(row).toMatchObject({ visitId: 'V1', assistId: 'CO', ...times })
  // The set belongs to the accompanied visit, so its id mustn't be in the coach's row.
  expect([row, screen.visitData.status]).toEqual([expect.not.objectContaining({ setId: 'SET' }), 'visited'])
})

test('a coaching that was ended too far away is ended again, and can then be read only', async () => {
  // At this latitude 0.12 degrees of longitude are about 11 km, far out of range.
  phone.outcome.mockResolvedValue(at(118.9))
  const screen = await openVisit('coaching')
  expect(await sign(screen, 'checkOut')).toBe('范围外签退成功')
  expect(kinds.coaching.status(screen)).toBe('visitFail')
  phone.outcome.mockResolvedValue(at(118.78))
  // From here on the server knows an earlier sign, which makes the next sign-outs repeated ones.
  server.answers.queryVisitSign = ok([{ id: 'VS', signId: 'OLD' }])
  server.answers.updateVisitStatus = refused('已锁定')
  // The server's reason is joined to the text. The attempt may be made again, as the next lines
  // do.
  expect(await sign(screen, 'checkOut')).toBe('签退失败已锁定')
  server.answers.updateVisitStatus = ok()
  expect(await sign(screen, 'checkOut')).toBe('已签退')
  expect(server.sentTo('updateVisitStatus').at(-1)).toMatchObject({ id: 'CO', endDt: `${TODAY} 10:30` })
  expect(kinds.coaching.status(screen)).toBe('visited')
})

// The visit keeps the day it was planned for, since this kind has no `newDay`; compare the audits
// below.
test('a guide visit that was begun yesterday is ended today', async () => {
  const screen = await openVisit('guide', { schedule: '2024-03-04', status: 'visitting' })
  expect(await sign(screen, 'checkOut')).toBe('已签退，拜访成功')
  expect([screen.visitData.status, screen.visitData.schedule]).toEqual(['visited', '2024-03-04'])
})

// Planned for the 4th, the sign carries the 5th, to which the audit moves; planned for today, it
// carries an empty day. Either way the visit ends up on today.
test.each([['2024-03-04', TODAY], [TODAY, '']])('an audit planned for %s is signed with the day %o', async (schedule, sent) => {
  const screen = await openVisit('audit', { schedule }, {})
  expect(await sign(screen, 'checkIn')).toBe('签到成功')
  expect(server.sentTo('insertVisitSign')).toMatchObject([{ setId: 'SET', assistId: '', schedule: sent }])
  expect(screen.visitData).toMatchObject({ status: 'visitting', schedule: TODAY })
})

describe('a step', () => {
  const openStep = async (kind: KindName, visit?: Partial<Visit>) => {
    Object.assign(server.answers, { queryAllStepContent: ok([]) })
    const above = await openVisit(kind, visit)
    // Replaces the empty answer left by `openVisit`, and must do so before the step screen opens
    // and loads its contents.
    server.answers.queryAll = ok([{ id: 'D1', content: '拍照', prompt: '货架' }])
    above.gotoStepDetail(above.visitStepList!.steps![0]!)
    const screen = open<StepData & VisitHeader>(visitDailyStepController, {}, above)
    await settled()
    return screen
  }

  /** A coach is asked first. */
  const submit = (screen: StepData) => {
    // Not awaited here: the submission stays pending until the coach's question is answered, so
    // waiting first would never end.
    const sent = screen.submitVisitData()
    if (asked().length) reply('继续操作')
    return sent
  }

  // No photo event is sent, so all three kinds submit without one. Two are refused, and the single
  // `batchUpsert` is the audit's, with `photoFlag` `N`.
  test('a photo that was not taken is a value of audits alone', async () => {
    for (const kind of ['guide', 'coaching', 'audit'] as const) await submit(await openStep(kind))
    expect(said()).toEqual(['未采集数据或者图片正在上传中', '未采集数据或者图片正在上传中', '提交数据成功'])
    expect(server.sentTo('batchUpsert')).toMatchObject([[{ photoFlag: 'N' }]])
  })

  test('the values of a coach go under his coaching', async () => {
    const screen = await openStep('coaching')
    // Stands for a finished upload. The event carries the id of the step's content, which turns
    // its `photoFlag` to `Y`.
    emit('imageSuccessfulSave', screen.stepDetailList[0]!.id)
    await submit(screen)
    expect(server.sentTo('batchUpsert')).toMatchObject([[{ assistId: 'CO', visitId: 'V1', photoFlag: 'Y' }]])
    expect(server.sentTo('queryAllStepContent')).toMatchObject([{ assistId: 'CO' }])
  })

  test('a late audit stays open until it has moved to its day', async () => {
    const screen = await openStep('audit', { schedule: '2024-03-01' })
    // The values themselves are stored; it is the move to today that fails.
    server.answers.updateVisitStatus = refused()
    await screen.submitVisitData()
    // One page still open and the old day kept, so that the user can submit again.
    expect([screen.currentItemNavigator.pages.length, screen.visitData.schedule]).toEqual([1, '2024-03-01'])
    server.answers.updateVisitStatus = ok()
    await screen.submitVisitData()
    // `toEqual` holds the request to these two fields: moving the day must not touch the visit's
    // status.
    expect(server.sentTo('updateVisitStatus').at(-1)).toEqual({ id: 'V1', schedule: TODAY })
    expect([screen.currentItemNavigator.pages.length, screen.visitData.schedule]).toEqual([0, TODAY])
  })
})
