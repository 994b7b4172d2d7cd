import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { emit } from '@/app/events'
import type { PageStack } from '@/app/stack'
import { root, type PageData } from '@/app/state'
import { homepageNavigator } from '@/navigation/container'
import type { User } from '@/services/auth'
import type { Position, PositionOutcome } from '@/services/position'
import { visitCheckMapController, type SignMap } from '@/onsite/sign.controller'
import { visitDailyStepController, type StepData } from '@/onsite/step.controller'
import { asked, ok, open, refused, reply, said, server, settled } from '@/test.kit'
import { visitPlanDetailController, type VisitHeader } from './header.controller'
import { kinds, listed } from './kinds'
import { scheduleController, type VisitList } from './list.controller'
import { visitRecordListController } from './members.controller'
import type { Visit } from './records'
import { signingOf } from './signing'
import { stepSource } from './stepSource'
import { visitTempNewController, type TempVisit } from './temp.controller'

const told = vi.hoisted(() => ({ gotoMenu: vi.fn(), outcome: vi.fn<() => Promise<PositionOutcome>>() }))
vi.mock('@/navigation/menus', async (load) => ({ ...(await load<object>()), gotoMenu: told.gotoMenu }))
vi.mock('@/services/position', async (load) => ({
  ...(await load<object>()),
  queryLocationByPosition: told.outcome,
  askPosition: async () => ({ longitude: 118.78, latitude: 32.07 }) as Position,
}))

const header = (fields: Partial<Visit> = {}): Visit => ({
  id: 'V1', visitType: 'Visit', status: 'notVisit', schedule: '2024-03-05', acctId: 'A1', acctType: 'Store', dotName: '好邻居', longitude: 118.78,
  latitude: 32.07, ...fields,
})
const set = (fields = {}) => ({ id: 'SET', limitTimeLength: 600, steps: [], signInTime: '', ...fields })

const tops = (stack: PageStack) => stack.pages.map(({ path }) => path)

beforeEach(() => {
  vi.useFakeTimers({ now: new Date(2024, 2, 5, 10, 9, 30), toFake: ['Date'] })
  Object.assign(root, {
    user: { id: 'U1', postn_id: 'P1', appId: 'qz', visitNormalMinTime: 0, visitFreshMinTime: 1200 } as User,
    currentMenu: { name: '拜访计划', securityMenuList: [] },
    baiduMapScope: 1000,
    security: 'my',
    lov: { QZ_VIS_CONTENT: [] },
  })
  told.outcome.mockResolvedValue({ state: 'found', position: { longitude: 118.78, latitude: 32.071, addr: '湖南路' } as Position })
})
afterEach(() => {
  vi.useRealTimers()
  vi.clearAllMocks()
})

const openHeader = async (visit: Visit, kind: keyof typeof kinds = 'store') => {
  const screen = open<VisitHeader & PageData<Visit>>((state) => visitPlanDetailController(state, kinds[kind]), { pageData: visit })
  await settled()
  return screen
}

describe('the hub of a visit', () => {
  const undone = { id: 'S1', stepId: 'X', stepName: '', requiredFlag: 'Y', dataFlag: 'N' }
  const signed = { signInTime: '2024-03-05 10:00' }
  const busy = (id: string) => ok([{ id: 'V0', dotName: '先' }, { id, dotName: '后' }])

  test.each<[string, 'checkIn' | 'checkOut', Partial<Visit>, typeof server.answers, string]>([
    ['another day', 'checkIn', { schedule: '2024-03-04' }, { queryAll: ok([set()]) }, '只能进行当天的拜访'],
    ['an unknown place', 'checkIn', { longitude: '' }, { queryAll: ok([set()]) }, '请获取定位后再进行拜访'],
    ['not signed in', 'checkOut', {}, { queryAll: ok([set()]) }, '请先签到再执行此操作!'],
    ['too early', 'checkOut', {}, { queryAll: ok([set(signed)]) }, '还有1分可以签退'],
    ['a step missing', 'checkOut', {}, { queryAll: ok([set({ ...signed, limitTimeLength: '', steps: [undone] })]) }, '有必须完成步骤尚未完成'],
    ['no clock', 'checkOut', {}, { queryAll: ok([set(signed)]), getServiceTime: refused() }, '获取服务器时间失败，请检查网络后重试'],
  ])('%s keeps the sign map closed', async (_case, type, visit, answers, text) => {
    Object.assign(server.answers, answers)
    const screen = await openHeader(header(visit))
    await screen.checkType(type)
    expect(said()).toEqual([text])
    expect(tops(screen.currentItemNavigator)).toEqual([])
  })

  test('the visit under way elsewhere is named, the last of several; the own one does not count', async () => {
    server.answers.queryById = ok(set())
    server.answers.queryAll = busy('V2')
    const screen = await openHeader(header({ setId: 'SET' }))
    await screen.checkType('checkIn')
    expect(asked()).toEqual(['请先完成上一个网点：‘后’的拜访'])
    server.answers.queryAll = ok([{ id: 'V1', dotName: '好邻居' }])
    await screen.checkType('checkIn')
    expect(tops(screen.currentItemNavigator)).toEqual(['html/visit/visit.check.map'])
  })

  test('a phone that runs fast does not shorten the visit', async () => {
    server.answers.queryAll = ok([set(signed)])
    server.answers.getServiceTime = ok(new Date().toISOString())
    vi.setSystemTime(new Date(2024, 2, 5, 10, 30))
    const screen = await openHeader(header())
    await screen.checkType('checkOut')
    expect(said().at(-1)).toBe('还有1分可以签退')
  })

  test('a dealer visit takes its least length from the user', async () => {
    server.answers.queryAll = ok([set({ ...signed, salesCenter: 'FreshSalesCenter' })])
    const screen = await openHeader(header(), 'dealer')
    await screen.checkType('checkOut')
    expect(said()).toEqual(['还有11分可以签退'])
    server.answers.queryById = ok(set(signed))
    emit('stepDataSubmit')
    await settled()
    await screen.checkType('checkOut')
    expect(tops(screen.currentItemNavigator)).toEqual(['html/dealerVisit/dealer.visit.check.map'])
  })

  test('a dealer visit can begin before its requirements have come', async () => {
    const signing = async (kind: 'store' | 'dealer') => {
      server.answers.queryAll = ({ visitId }) => (visitId ? new Promise(() => {}) : ok([]))
      const screen = await openHeader(header(), kind)
      await screen.checkType('checkIn')
      return tops(screen.currentItemNavigator)
    }
    expect([await signing('store'), await signing('dealer')]).toEqual([[], ['html/dealerVisit/dealer.visit.check.map']])
  })

  test('without a set the user is led back; a failed refresh keeps what is known', async () => {
    server.answers.queryAll = ok([])
    const lost = await openHeader(header())
    expect(asked()).toEqual(['找不到匹配的要求设置内容，请进行维护'])
    reply('确定')
    await settled()
    expect(told.gotoMenu.mock.calls).toEqual([['schedule']])
    lost.close()
    server.answers.queryAll = ok([set(signed)])
    const screen = await openHeader(header())
    delete server.answers.queryAll
    emit('stepDataSubmit')
    await settled()
    expect(screen.visitStepList).toMatchObject(signed)
    expect(told.gotoMenu).toHaveBeenCalledOnce()
  })

  test('what a lost answer hid is asked for before the visit is signed', async () => {
    server.answers.queryAll = ok([set({ steps: [undone] })])
    const screen = await openHeader(header())
    delete server.answers.queryAll
    emit('stepDataSubmit')
    await settled()
    expect(said()).toEqual([])
    // Meanwhile the server has both the sign-in and the step.
    server.answers.queryAll = ok([set({ ...signed, limitTimeLength: 0, steps: [{ ...undone, dataFlag: 'Y' }] })])
    await screen.checkType('checkIn')
    expect([screen.visitData, tops(screen.currentItemNavigator)]).toMatchObject([{ status: 'visitting', setId: 'SET' }, []])
    await screen.checkType('checkOut')
    expect(tops(screen.currentItemNavigator)).toEqual(['html/visit/visit.check.map'])
  })

  test('a finished visit opens the steps that have data, on any day', async () => {
    server.answers.queryAll = ok([set({ ...signed, steps: [undone, { ...undone, dataFlag: 'Y' }] })])
    const screen = await openHeader(header({ status: 'visited', schedule: '2024-03-01' }))
    screen.visitStepList!.steps!.forEach(screen.gotoStepDetail)
    expect(tops(screen.currentItemNavigator)).toEqual(['html/visit/visit.daily.step'])
    expect(said()).toEqual([])
  })

  test('a cost feedback is made once for a visit, also when its answer got lost', async () => {
    Object.assign(server.answers, { queryAll: ok([]), queryById: ok(set(signed)) })
    const screen = await openHeader(header({ setId: 'SET', status: 'visitting' }))
    await screen.createFeedback({ id: 'FY1', linkStoreId: 'A1' })
    server.answers.insert = ok({ id: 'F1' })
    await screen.createFeedback({ id: 'FY1', linkStoreId: 'A1' })
    const [first, second] = server.sentTo('insert')
    expect(second).toEqual(first)
    expect(first).toMatchObject({ applyId: 'FY1', feedbackType: 'Daily', visitId: 'V1' })
    expect(said()).toEqual(['创建费用反馈出现系统错误'])
    expect(tops(screen.currentItemNavigator)).toEqual(['html/cost/add.cost'])
  })
})

describe('signing', () => {
  const openSign = async (type: 'signIn' | 'signOut', visit = header()) => {
    server.answers.queryById = ok(set())
    const above = await openHeader(Object.assign(visit, { setId: 'SET' }))
    above.currentItemNavigator.pushPath('sign')
    above.signing = signingOf(above, type)
    const screen = open<SignMap & VisitHeader>(visitCheckMapController, {}, above)
    await settled()
    return screen
  }

  test('outside the radius, or without a position, nobody signs in', async () => {
    told.outcome.mockResolvedValueOnce({ state: 'unavailable' })
    const screen = await openSign('signIn')
    await screen.signSave()
    told.outcome.mockResolvedValueOnce({ state: 'found', position: { longitude: 118.9, latitude: 32.07 } as Position })
    await screen.createMap()
    await screen.signSave()
    expect(said()).toEqual(['定位失败，请检查网络设置', '不在打卡区域范围内，不可以打卡', '不在打卡区域范围内，不可以打卡'])
    expect(server.sentTo('upsert')).toEqual([])
  })

  test('a sign-in that is repeated after a lost answer sends the same records', async () => {
    Object.assign(server.answers, { upsert: ok(null), queryFirstSignForVisit: ok(null, { total: 0 }) })
    const screen = await openSign('signIn')
    await screen.signSave()
    expect(screen.visitData.status).toBe('notVisit')
    server.answers.insertVisitSign = ok(null)
    await screen.signSave()
    expect(said()).toEqual(['签到失败,请联系管理员', '签到成功'])
    for (const path of ['upsert', 'insertVisitSign']) expect(server.sentTo(path)[1]).toEqual(server.sentTo(path)[0])
    expect(server.sentTo('upsert')[0]).toMatchObject({ type: 'visit sign', status: 'Inrange', firstVisitSignFlag: 'Y', signDate: '2024-03-05 10:09', address: '湖南路' })
    expect(screen.visitData).toMatchObject({ status: 'visitting', setId: 'SET' })
    expect(screen.currentItemNavigator.pages).toHaveLength(0)
  })

  test('a failed visit is repaired with its first sign-out record, and never without knowing it', async () => {
    const screen = await openSign('signOut', header({ status: 'visitFail' }))
    await screen.signSave()
    expect([said(), server.sentTo('upsert')]).toEqual([['签退失败，请联系管理员'], []])
    Object.assign(server.answers, { queryVisitSign: ok([{ id: 'VS', signId: 'OLD' }]), upsert: ok(null), updateVisitStatus: ok(null) })
    await screen.signSave()
    expect(server.sentTo('upsert')).toMatchObject([{ id: 'OLD', dataOperationType: 'old', comments: '拜访签退' }])
    expect(server.sentTo('updateVisitStatus')).toMatchObject([{ id: 'V1', status: 'visited' }])
    expect(server.sentTo('insertVisitSign')).toEqual([])
    expect([said().at(-1), screen.visitData.status]).toEqual(['已签退,拜访成功', 'visited'])
  })

  test('nobody signs out before the phone is found, or known not to be', async () => {
    Object.assign(server.answers, { queryVisitSign: ok([]), upsert: ok(null), insertVisitSign: ok(null) })
    const screen = await openSign('signOut', header({ status: 'visitting' }))
    let found = (_: PositionOutcome) => {}
    told.outcome.mockReturnValueOnce(new Promise((resolve) => (found = resolve)))
    const looking = screen.createMap()
    await screen.signSave()
    expect(server.sentTo('upsert')).toEqual([])
    found({ state: 'found', position: { longitude: 118.78, latitude: 32.071 } as Position })
    await looking
    await screen.signSave()
    expect(server.sentTo('upsert')).toMatchObject([{ status: 'Inrange' }])
  })

  test('a sign that is stored after the user went back takes no other page away', async () => {
    Object.assign(server.answers, { upsert: ok(null), queryFirstSignForVisit: ok(null, { total: 0 }), insertVisitSign: ok(null) })
    const screen = await openSign('signIn')
    const signing = screen.signSave()
    screen.close()
    await signing
    expect([said(), tops(screen.currentItemNavigator)]).toEqual([['签到成功'], ['sign']])
  })

  test('the first sign-out outside the radius makes the visit a failed one', async () => {
    told.outcome.mockResolvedValue({ state: 'refused' })
    Object.assign(server.answers, { queryVisitSign: ok([]), upsert: ok(null), insertVisitSign: ok(null) })
    const screen = await openSign('signOut', header({ status: 'visitting' }))
    await screen.signSave()
    expect(server.sentTo('insertVisitSign')).toMatchObject([{ signType: 'signOut', signStatus: 'Outrange', setId: 'SET' }])
    expect([said().at(-1), screen.visitData.status]).toEqual(['范围外签退成功,失败拜访', 'visitFail'])
  })
})

describe('a step', () => {
  const details = ok([{ id: 'D1', content: '勾选', prompt: '' }, { id: 'D2', content: '拍照', prompt: '' }])
  const openStep = async (visit = header()) => {
    server.answers.queryById = ok(set())
    const above = await openHeader(Object.assign(visit, { setId: 'SET', dataDealer: 'DL' }))
    above.stepSource = stepSource(above, { id: 'S1', stepId: 'X', stepName: '陈列' })
    above.currentItemNavigator.pushPath('step')
    server.answers.queryAll = details
    const screen = open<StepData & VisitHeader>(visitDailyStepController, {}, above)
    await settled()
    return screen
  }

  test('saves nothing before the saved values are known, and the same rows after a lost answer', async () => {
    const screen = await openStep()
    expect([screen.state, said()]).toEqual(['failed', ['系统错误！']])
    await screen.submitVisitData()
    expect(server.sentTo('batchUpsert')).toEqual([])

    server.answers.queryAllStepContent = ok([{ id: 'OLD', stepType: '拍照', visitStepDetailId: 'D2', photoFlag: 'Y' }])
    const { lov } = root
    root.lov = {}
    delete server.answers.queryAll
    await screen.initStepDetail()
    expect([screen.state, server.urls.some((url) => url.endsWith('/staticvalue/queryAll'))]).toEqual(['failed', true])
    root.lov = lov
    server.answers.queryAll = details
    await screen.initStepDetail()
    await screen.submitVisitData()
    expect(said().at(-1)).toBe('数据上传出现系统错误，请联系管理员')
    server.answers.batchUpsert = ok(null)
    await screen.submitVisitData()
    const [first, second] = server.sentTo('batchUpsert')
    expect(second).toEqual(first)
    expect(first).toMatchObject([
      { visitId: 'V1', visitSetId: 'SET', visitStepId: 'S1', selected: 'N', dataDealer: 'DL', dataOperationType: 'new' },
      { id: 'OLD', photoFlag: 'Y', dataOperationType: 'old' },
    ])
    expect(screen.currentItemNavigator.pages).toHaveLength(0)
  })

  test('photos make their row a value, and take it away with the last one', async () => {
    server.answers.queryAllStepContent = ok([])
    const screen = await openStep()
    const photo = screen.stepDetailList[1]!
    const seen = ['', '+G', '', '+S'].map((sign) => (emit('imageSuccessfulSave', photo.id + sign), photo.value))
    emit('imageSuccessfulSave', 'another')
    expect([...seen, photo.value]).toEqual(['Y', '', 'Y', '', ''])
  })

  test.each([[{ status: 'visited' as const }, 'my'], [{}, 'all']])('%o seen as %s can only be read', async (visit, security) => {
    Object.assign(root, { security })
    server.answers.queryAllStepContent = ok([])
    const screen = await openStep(header(visit))
    await screen.submitVisitData()
    expect(said()).toEqual(['当前处于只读状态，不可编辑'])
  })
})

describe('the day', () => {
  const openList = async () => {
    Object.assign(server.answers, { queryByExamplePage: ok([header(), header({ id: 'V2' })]), queryVisitGroup: ok([]), countTimeConflict: ok(null, { total: 0 }) })
    const screen = open<VisitList>((state) => scheduleController(state, listed.store))
    await settled()
    return screen
  }

  test('the visits of a team member are counted from morning to evening', async () => {
    const list = await openList()
    list.salesManItem = { ownerId: 'P2', ownerName: '李明', ownerPostnName: '', visitNum: 2 }
    server.answers.queryByExamplePage = ok(['', '14:00', '09:30'].map((time) => header({ id: time, startDt: time && `2024-03-05 ${time}:00` })))
    const members = open<Parameters<typeof visitRecordListController>[0]>(visitRecordListController, {}, list)
    await settled()
    expect(members.visits().map(({ id }) => id)).toEqual(['09:30', '14:00', ''])
  })

  test('a team view keeps the status, an own view and a new visit begin with what is to come', async () => {
    Object.assign(root, {
      currentMenu: { name: '拜访计划', securityMenuList: [{ name: '我的', securityMode: 'my', orderNum: 1 }, { name: '下属', securityMode: 'subOrg', orderNum: 2 }] },
    })
    const screen = await openList()
    screen.changeVisitStatus('visited')
    emit('headertabselect', { topmode: 'scheduleList', topvalue: '下属' })
    expect(server.sentTo('queryVisitGroup')).toMatchObject([{ status: 'visited', sortType: 'visit', security: 'subOrg' }])
    emit('headertabselect', { topmode: 'scheduleList', topvalue: '我的' })
    expect(server.sentTo('queryByExamplePage').at(-1)).toMatchObject({ status: 'notVisit', sortType: 'notVisit', security: 'my' })
    screen.switchQueryParams('2024-03-09', 'visited', '')
    emit('createTempVisitSuccess')
    expect(server.sentTo('queryByExamplePage').at(-1)).toMatchObject({ status: 'notVisit', currentDate: '2024-03-05' })
  })

  test('a list left open overnight shows the new day, one of another day stays', async () => {
    const screen = await openList()
    const days = () => [screen.currentDate, screen.calendar.title]
    const sleepUntil = (day: number) => {
      vi.setSystemTime(new Date(2024, 2, day, 7))
      document.dispatchEvent(new Event('visibilitychange'))
    }
    screen.isTodayLeaveFlag = true
    sleepUntil(6)
    expect([...days(), screen.isTodayLeaveFlag]).toEqual(['2024-03-06', '2024年03月06日', false])
    screen.switchQueryParams('2024-03-20', '', '')
    sleepUntil(7)
    expect([screen.currentDate, screen.calendar.today]).toEqual(['2024-03-20', '2024-03-07'])
  })

  test('leave is shown for the day it belongs to; leave today stays known', async () => {
    const screen = await openList()
    server.answers.countTimeConflict = ok(null, { total: 1 })
    screen.switchQueryParams('2024-03-05', '', '')
    server.answers.countTimeConflict = ok(null, { total: 0 })
    screen.switchQueryParams('2024-03-06', '', '')
    await settled()
    expect([screen.isLeaveFlag, screen.isTodayLeaveFlag]).toEqual([false, true])
  })

  test('a visit that went on leaves its tab without asking the server', async () => {
    const screen = await openList()
    const asked = server.sent.length
    screen.schedulePageInfo.list[0]!.status = 'visitting'
    await nextTick()
    expect(screen.schedulePageInfo.list.map(({ id }) => id)).toEqual(['V2'])
    expect([screen.schedulePageInfo.endMessage, server.sent.length]).toEqual(['1 of 1, 已经加载完毕', asked])
  })

  test('an outlet chosen nearby goes to the screen that asked for it', async () => {
    const screen = await openList()
    screen.selectItem(screen.selectAcct[1]!)
    expect(screen.scheduleNavigator.pages.at(-1)).toMatchObject({ path: 'html/visit/visit.temp.new', data: { security: 'org' } })
    server.answers.queryAllAcctPage = ok([])
    const temp = open<TempVisit & VisitList & PageData<{ security: string }>>(visitTempNewController, { pageData: { security: 'org' } }, screen)
    server.answers.queryById = ok({ id: 'A1', acctType: 'Dealer' })
    server.answers.queryAll = ok([header({ status: 'visited' }), header({ id: 'V2' })])
    await temp.goToNearDotMap()
    emit('selectNearDot', { id: 'A1', acctType: 'Dealer', acctName: '' })
    await settled()
    // The visit that exists already takes the place of the choice.
    expect(screen.scheduleNavigator.pages).toMatchObject([{ path: 'html/visit/visit.plan.detail', data: { id: 'V1' } }])
    expect(server.sentTo('insert')).toEqual([])
  })

  test('a temporary visit is made once, however often the answer gets lost', async () => {
    const screen = await openList()
    Object.assign(server.answers, { queryById: ok({ id: 'A1', acctType: 'Store', acctParentId: 'DL' }), queryAll: ok([]), queryAllAcctPage: ok([]) })
    screen.selectItem(screen.selectAcct[0]!)
    const temp = open<TempVisit & VisitList>((state) => visitTempNewController(state), {}, screen)
    const row = { id: 'A1', acctType: 'Store' as const, acctName: '' }
    await temp.goVisitPlanDetail(row)
    server.answers.insert = ok(header({ id: 'NEW' }))
    await temp.goVisitPlanDetail(row)
    const [first, second] = server.sentTo('insert')
    expect(second).toEqual(first)
    expect(first).toMatchObject({ isTemp: 'Y', visitDec: '临时拜访', schedule: '2024-03-05', dataDealer: 'DL', startDt: '' })
    expect(screen.scheduleNavigator.pages).toMatchObject([{ data: { id: 'NEW' } }])
  })

  test('who goes back while the server or the phone is asked stays where he went', async () => {
    const screen = await openList()
    Object.assign(server.answers, { queryById: ok({ id: 'A1' }), queryAll: ok([]), queryAllAcctPage: ok([]), insert: ok(header()) })
    screen.selectItem(screen.selectAcct[0]!)
    const temp = open<TempVisit & VisitList>((state) => visitTempNewController(state), {}, screen)
    homepageNavigator.resetToPage()
    const waiting = [temp.goVisitPlanDetail({ id: 'A1', acctType: 'Store', acctName: '' }), temp.goToNearDotMap()]
    temp.close()
    await Promise.all(waiting)
    expect(server.sentTo('insert')).toEqual([])
    expect(tops(screen.scheduleNavigator)).toEqual(['html/visit/visit.temp.new'])
    expect(tops(homepageNavigator)).toEqual([])
  })
})

