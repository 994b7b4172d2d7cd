/*
 * Drives the visit list, the screen for visits on the spot and the map of a day through their
 * controllers, against a server whose answers each test sets by the name of the request. Screens
 * are nested as in the app: the list opens first, and the others get it as the state they build
 * on. Most checks read what was sent, since the kinds of visit differ mainly in their requests.
 * Date, user, menu and phone position are set anew before each test, and `root` is shared, so a
 * test that changes the user does so on that fresh one.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { ROOT } from '@/app/config'
import { emit } from '@/app/events'
import { root, type PageData } from '@/app/state'
import { AREAS } from '@/pickers/areaFilter'
import type { Account } from '@/services/account'
import type { User } from '@/services/auth'
import { locate, ok, open, refused, said, server, settled } from '@/test.kit'
import { listed, type ListedName } from './kinds'
import { scheduleController, type VisitList } from './list.controller'
import type { Visit } from './records'
import { visitTempNewController, type TempVisit, type TempVisitAt } from './temp.controller'
import { visitMapRoadController, type DayShown, type TrackMap } from './track.controller'

const VIEWS = [{ name: '我的', securityMode: 'my', orderNum: 1 }, { name: '下属', securityMode: 'subOrg', orderNum: 2 }]
const OUTLET: Account = { id: 'A1', acctType: 'KAStore', acctName: '家和', acctParentId: 'KA' }
/**
 * A row is by default planned for the frozen day and has a place, so a test names only the fields
 * it is about.
 */
const visit = (id: string, fields: Partial<Visit> = {}) => ({
  id, schedule: '2024-03-05', status: 'notVisit', acctName: id, longitude: 118.78, latitude: 32.07, ...fields
})

beforeEach(() => {
  // Only `Date` is frozen, at 10:00 on 5 March (months count from 0); real timers and promises go
  // on, which the waiting in the tests needs.
  vi.useFakeTimers({ now: new Date(2024, 2, 5, 10), toFake: ['Date'] })
  Object.assign(root, { user: { id: 'U1', postn_id: 'P1', appId: 'corvel' } as User, currentMenu: { name: '计划', securityMenuList: VIEWS } })
  ROOT.CLIENT_TYPE = 'web'
  locate({ lng: 118.77, lat: 32.06 })
})
afterEach(() => void vi.useRealTimers())

async function openList(kind: ListedName, rows = [visit('V1')]) {
  // The answers are set before the screen opens, so that whatever it asks at once finds them.
  Object.assign(server.answers, { queryByExamplePage: ok(rows), queryVisitGroup: ok([]), countTimeConflict: ok(null, { total: 0 }), queryAllAcctPage: ok([]) })
  const screen = open<VisitList>((state) => scheduleController(state, listed[kind]))
  await settled()
  return screen
}

const openTemp = (list: VisitList, pageData: TempVisitAt = { security: 'my' }) => {
  // Choosing the first entry puts the page on the list's stack; the controller is then opened by
  // hand, with the list as the state beneath it.
  list.selectItem(list.selectAcct[0]!)
  return open<TempVisit & VisitList & PageData<TempVisitAt>>(visitTempNewController, { pageData }, list)
}

const tops = (list: VisitList) => list.scheduleNavigator.pages.map(({ path }) => path)
/**
 * Stands in for a tap on a header tab; `topmode` names the list that is meant, `topvalue` the view
 * by its label.
 */
const choose = (topmode: string, topvalue: string) => emit('headertabselect', { topmode, topvalue })

describe('the list', () => {
  test('of guide visits counts those of a team, and begins anew in the own view', async () => {
    const screen = await openList('guide')
    screen.changeVisitStatus('visited')
    choose('guidePlanList', '下属')
    // The team's view takes over the chosen status, whereas the way back to the own view resets it
    // to `notVisit`, as the next check shows.
    expect(server.sentTo('queryVisitGroup')).toMatchObject([{ visitType: 'Guide', status: 'visited', security: 'subOrg' }])
    choose('guidePlanList', '我的')
    expect(server.sentTo('queryByExamplePage').at(-1)).toMatchObject({ status: 'notVisit', security: 'my' })
  })

  test('of audits is the same in every view, and keeps its status', async () => {
    const screen = await openList('audit')
    screen.changeVisitStatus('visited')
    // Counted before the switch, so that the comparison below proves that changing the view asks
    // nothing about leave again.
    const asked = server.sentTo('countTimeConflict').length
    choose('inspectionPlanList', '下属')
    expect(server.sentTo('queryByExamplePage').at(-1)).toMatchObject({ visitType: 'Inspection', status: 'visited', security: 'subOrg' })
    expect([server.sentTo('queryVisitGroup'), server.sentTo('countTimeConflict').length]).toEqual([[], asked])
  })

  // Both kinds notice the leave, but only guide visits set `isTodayLeaveFlag` by it. When the
  // question itself is refused, only audits tell the user.
  test.each([['guide', true, []], ['audit', false, ['查找当前时间是否请假出现系统错误:维护中']]] as const)('of %s on a day of leave', async (kind, hidesNew, texts) => {
    const screen = await openList(kind)
    server.answers.countTimeConflict = ok(null, { total: 1 })
    screen.reload()
    await settled()
    expect([screen.isLeaveFlag, screen.isTodayLeaveFlag]).toEqual([true, hidesNew])
    server.answers.countTimeConflict = refused('维护中')
    screen.reload()
    await settled()
    expect(said()).toEqual(texts)
  })

  test('of guide visits is loaded anew on the way back, with its status', async () => {
    const screen = await openList('guide', [visit('V1', { status: 'visited' })])
    screen.changeVisitStatus('visited')
    await settled()
    screen.goVisitPlanDetail(screen.schedulePageInfo.list[0]!)
    // Remembering the count leaves just the requests made by going back; the match then demands
    // exactly one, still with `visited`.
    const asked = server.sentTo('queryByExamplePage').length
    screen.backToGuidePlanList!()
    expect(server.sentTo('queryByExamplePage').slice(asked)).toMatchObject([{ status: 'visited' }])
    expect(tops(screen)).toEqual([])
  })
})

describe('a visit on the spot', () => {
  test.each([
    ['guide', { visitDec: '临时拜访', visitType: 'Guide' }, 'html/guideVisit/guide.plan.detail', '新建临时拜访失败'],
    ['audit', { visitDec: '临时稽核', visitType: 'Inspection' }, 'html/inspectionPlan/inspection.plan.step', '新建临时稽核失败'],
  ] as const)('of kind %s is made for today at every choice, but once when the answer gets lost', async (kind, fields, header, failed) => {
    const list = await openList(kind)
    // `queryAll` has an answer that would offer an old visit; the last check shows that it isn't
    // even asked.
    Object.assign(server.answers, { queryById: ok(OUTLET), queryAll: ok([visit('OLD')]) })
    for (const time of [1, 2]) {
      // Moves the list to another day and status, so that its return to today and `notVisit` after
      // the visit is made can be seen.
      list.switchQueryParams('2024-03-20', 'visited', '')
      const temp = openTemp(list)
      // With no answer to `insert` the first attempt fails although it was sent; the second one,
      // on the same screen, succeeds.
      delete server.answers.insert
      await temp.goVisitPlanDetail(OUTLET)
      server.answers.insert = ok(visit(`NEW${time}`))
      await temp.goVisitPlanDetail(OUTLET)
      temp.close()
      expect(list.scheduleNavigator.pages).toMatchObject([{ path: header, data: { id: `NEW${time}` } }])
      expect(server.sentTo('queryByExamplePage').at(-1)).toMatchObject({ currentDate: '2024-03-05', status: 'notVisit' })
      list.scheduleNavigator.popPage()
    }
    const sent = server.sentTo('insert')
    expect(sent[0]).toMatchObject({ ...fields, schedule: '2024-03-05', isTemp: 'Y', acctId: 'A1', dataDealer: 'KA', acctType: 'KAStore' })
    // Each send is mapped to the first one with the same id. `[0, 0, 2, 2]` means that the retry
    // repeats its id, so the server can recognise it, and that the next choice gets a new one.
    expect(sent.map(({ id }) => sent.findIndex((one) => one.id === id))).toEqual([0, 0, 2, 2])
    expect([server.sentTo('queryAll'), said()]).toEqual([[], [failed, failed]])
  })

  test('one choice nearby makes one audit, and leads to it from either screen', async () => {
    const list = await openList('audit')
    Object.assign(server.answers, { queryById: ok(OUTLET), insert: ok(visit('NEW')) })
    const temp = openTemp(list)
    await temp.goToNearDotMap()
    // `null` is a map closed without a choice: it must make no visit, and must not keep the second
    // try from working.
    emit('selectNearDot', null)
    await temp.goToNearDotMap()
    emit('selectNearDot', OUTLET)
    await settled()
    // The new audit's page stands alone on the stack, so going back from it leads to the list and
    // not to the finished choice.
    expect([server.sentTo('insert').length, tops(list)]).toEqual([1, ['html/inspectionPlan/inspection.plan.step']])
    temp.close()
    list.scheduleNavigator.popPage()

    // From the list itself the choice isn't turned into a visit at once: it opens the screen for a
    // visit on the spot, with the outlet as `dotItem`.
    await list.goToNearDotMap()
    emit('selectNearDot', OUTLET)
    expect(list.scheduleNavigator.pages).toMatchObject([{ path: 'html/inspectionPlan/inspection.temp.new', data: { dotItem: { id: 'A1' } } }])
  })

  test('outlets to audit are narrowed by area, with one request for a choice', async () => {
    const temp = openTemp(await openList('audit'))
    const area = temp.dotAddressInfo
    // Without a city there is nothing to choose a district from, so the user is asked for the city
    // first.
    temp.chooseArea(AREAS[2])
    expect(said()).toEqual(['请选择市'])
    // Returns only the requests that one action caused. The tick lets watchers run, which would
    // otherwise send theirs after the count.
    const after = async (act: () => unknown) => {
      const before = server.sentTo('queryAllAcctPage').length
      act()
      await nextTick()
      return server.sentTo('queryAllAcctPage').slice(before)
    }
    await after(() => (area.province = '江苏省'))
    await after(() => (area.city = '南京市'))
    await after(() => (area.district = '鼓楼区'))
    const searched = await after(() => emit('runsearch', { model: 'inspectionTempNewList', searchText: '家和' }))
    expect(searched).toMatchObject([{ searchText: '家和', district: '鼓楼区', acctType: 'KAStore', acctStatus: 'N' }])
    // A new province drops the city and district beneath it and also the search text, yet this
    // must cost one request and not one for each cleared field.
    const moved = await after(() => (area.province = '安徽省'))
    expect(moved).toMatchObject([{ province: '安徽省', city: '', district: '' }])
    expect(moved[0]).not.toHaveProperty('searchText')
  })

  // Only the first pair gives `team`; changing either the edition or the `postnType` falls back to
  // `subOrg`.
  test.each([
    ['corvel', 'YWZG', 'team'], ['corvel', 'YWY', 'subOrg'], ['qz', 'YWZG', 'subOrg'],
  ])('in edition %s a %s audits outlets of scope %s', async (appId, postnType, security) => {
    Object.assign(root.user, { appId, postnType })
    const list = await openList('audit')
    list.selectItem(list.selectAcct[0]!)
    expect(list.scheduleNavigator.pages[0]!.data).toEqual({ security })
  })
})

describe('the map of a day', () => {
  async function openMap(kind: ListedName, status: 'notVisit' | 'visited', rows: ReturnType<typeof visit>[]) {
    // All rows get the status that the list is then switched to, so list and map agree on what is
    // shown.
    const list = await openList(kind, rows.map((row) => ({ ...row, status })))
    list.changeVisitStatus(status)
    await settled()
    list.goMapModal('拜访轨迹')
    const pageData = list.scheduleNavigator.pages[0]!.data as DayShown
    const screen = open<TrackMap & VisitList & PageData<DayShown>>(visitMapRoadController, { pageData }, list)
    await settled()
    return screen
  }
  // Leaves out the first marker, which isn't a visit, and joins name, number and sign, as in
  // `甲(地点1)` with `pin`.
  const stops = ({ markers }: TrackMap) => markers.slice(1).map(({ label, number, sign }) => [`${label}${number}`, sign])

  test('shows a plan in its order, and leaves out what has no place', async () => {
    // 乙 has no longitude and gets no marker, but 丙 keeps number 3: the numbers tell the place in
    // the plan, not among the markers.
    const screen = await openMap('audit', 'notVisit', [visit('甲'), visit('乙', { longitude: '' }), visit('丙')])
    expect([stops(screen), screen.lines]).toEqual([[['甲(地点1)', 'pin'], ['丙(地点3)', 'pin']], []])
  })

  // `codes` are the statuses sent for the plan and for the visits made, in this order; `planned`
  // is the order of the stops when the server answers 甲, 乙.
  test.each([
    ['guide', ['', 'visitFailed'], ['甲', '乙']],
    ['audit', ['notVisit', 'visited'], ['乙', '甲']],
  ] as const)('of %s asks for the plan and for what was made of it', async (kind, codes, planned) => {
    const screen = await openMap(kind, 'visited', [visit('丙'), visit('丁')])
    // Visits made are shown in reverse of the rows: 丙, 丁 becomes 丁 as the start and 丙 as the end.
    expect(stops(screen)).toEqual([['丁(地点1)', 'start'], ['丙(地点2)', 'end']])
    server.answers.queryAll = ok([visit('甲'), visit('乙')])
    await screen.changeMap('planned')
    expect(stops(screen)).toEqual([[`${planned[0]}(地点1)`, 'start'], [`${planned[1]}(地点2)`, 'end']])
    await screen.changeMap('made')
    expect(stops(screen)[0]).toEqual(['乙(地点1)', 'start'])
    // Checked before the last change of the map, which sends a third request.
    expect(server.sentTo('queryAll').map(({ status }) => status)).toEqual(codes)
    expect(screen.mapTitle).toBe('拜访轨迹')
    server.answers.queryAll = ok([])
    await screen.changeMap('made')
    // An empty day clears the markers and still leaves the map a view.
    expect([stops(screen), screen.view]).toMatchObject([[], { zoom: 14 }])
  })
})
