/*
 * Runs the report descriptions, the organisation filter and openReport against a scripted server,
 * without rendering a page. A test sets root.user and server.answers first, because a report reads
 * the user and asks as soon as it opens. The helpers then open a report, work its pickers as a
 * user would and wait until things settle. What was asked is checked through server.sentTo, what
 * the user was told through said, and the outcome through the report's state.
 */
import { expect, test } from 'vitest'
import { ROOT } from '@/app/config'
import { createStack } from '@/app/stack'
import { root } from '@/app/state'
import { getDateForNDay } from '@/app/helpers'
import type { Rows } from '@/forms/row'
import { takeLaunch } from '@/pickers/protocol'
import { ok, open, refused, said, server, settled } from '@/test.kit'
import { forecasts, ordersOfStore, productOrders, storeOrders } from './direct'
import { orgFilter, type OrgFilter } from './organisation'
import { byProvince, byType, coverage } from './outlets'
import { achieved } from './own'
import { openReport, type Report, type ReportState } from './report'
import { collectedVisitsController, type CollectedVisits } from './visits.controller'

/**
 * The report is created inside an opened screen, and the first question has been dealt with when
 * this returns, so callers can read rows at once.
 */
async function openAs<Q extends object, R extends object, D>(report: Report<Q, R, D>, data?: D): Promise<ReportState<Q, R>> {
  const screen = open<{ report: ReportState<Q, R> }>((screen) => (screen.report = openReport(report, createStack(), data as D)))
  await settled()
  return screen.report
}

/** Answers the picker that was opened last; without a row the user goes back. */
async function answer(row?: unknown) {
  // Only undefined means going back. null is handed over as an answer, which some tests use to
  // take a choice back.
  if (row === undefined) root.pickNavigator.popPage()
  else open(() => takeLaunch().answer(row))
  await settled()
}
async function chooseOrg(org: OrgFilter, level: number, id: string) {
  // Not awaited: the promise settles only once the picker is answered, so awaiting it here would
  // hang.
  void org.choose(level, createStack())
  // The level number follows from the index: level 3 answers with orgLevelNum 5, which the
  // coverage test expects to see sent.
  await answer({ orgId: id, orgName: `${id}名`, orgLevelNum: level + 2 })
}
async function choose<Q extends object>(rows: Rows<Q>, name: string, query: Q, row?: unknown) {
  // Like chooseOrg, this leaves the pick pending until the answer below. The 'kind' check comes
  // first because not every entry of the rows has one.
  for (const found of rows) if ('kind' in found && found.kind === 'pick' && found.name === name) void found.pick(query)
  await answer(row)
}
/**
 * Values only, in the order of the description; the labels are dropped.
 */
const figures = <Q extends object, R extends object, D>(report: Report<Q, R, D>, { rows }: ReportState<Q, R>) => report.figures!(rows).map(([, value]) => value)

/**
 * Names are known for three levels above, but an id only for the parent. The tests add orgLevel to
 * place this user.
 */
const PERSON = { org_id: 'OWN', org_name: '本组织', marketingCenter: '华东', region: '江苏', area: '南京', parentOrgId: 'UP', parentOrgName: '上级' }

// Each case lists the top and then the levels, with brackets around those open to choice. 'Four'
// has index 3 in WORDS, so the user's own level is 2: two fixed names come before it and one open
// level after. An unknown level shows nothing, unless sales centres are asked for; then the user
// counts as one and the parent fills the level above.
test.each([
  ['One', false, ['本组织', '[华东]', '[江苏]', '[南京]', '[]']],
  ['Two', false, ['总部', '本组织', '[江苏]', '[南京]', '[]']],
  ['Four', false, ['总部', '华东', '江苏', '本组织', '[]']],
  ['Five', true, ['总部', '华东', '江苏', '南京', '本组织', '[]']],
  ['', false, ['', '', '', '', '']],
  ['', true, ['总部', '华东', '江苏', '南京', '上级', '本组织']],
])('at level "%s" what lies below the user is open to choice (sales centres: %s)', (orgLevel, withCentres, rows) => {
  Object.assign(root.user, PERSON, { orgLevel })
  ROOT.SETTINGS = { headquarters: { id: 'HQ', name: '总部' } }
  const { top, levels, chosen } = orgFilter({ withCentres })
  expect([top.name, ...levels.map(({ name, isOpen }) => (isOpen ? `[${name}]` : name))]).toEqual(rows)
  // The user's own organisation is chosen at first in every case, even where no level is shown.
  expect(chosen.id).toBe('OWN')
})

test('what stands at the top has no organisations above it, and outlets may be of no known kind', async () => {
  // Missing names must come out as empty text, not as the words null or undefined.
  Object.assign(root.user, PERSON, { orgLevel: 'One', marketingCenter: null, region: undefined, area: null })
  expect(orgFilter().levels.map(({ name }) => name)).toEqual(['', '', '', ''])
  server.answers.queryAccntTypeNum = ok([{ accntType: null, accntNum: 8 }])
  // A row whose kind is null still gets a readable name in the ring's text.
  expect(byType.chart!((await openAs(byType)).rows).text).toContain('其他')
})

test('organisations are chosen from the top down; a choice drops what lay below, and taking it back asks the level above', async () => {
  Object.assign(root.user, PERSON, { orgLevel: 'One' })
  const org = orgFilter({ withCentres: true })
  const shown = () => [org.chosen.id, ...org.levels.map(({ id }) => id)]
  // Starts at level 1, since level 0 lies under the top, which has an id here. The region's name
  // alone is not enough: with no id above, choose only alerts and opens no picker, so it can be
  // awaited.
  for (const level of [1, 2, 3, 4]) await org.choose(level, createStack())
  expect(said()).toEqual(['请先选择营销中心！', '请先选择大区！', '请先选择区域！', '请先选择办事处！'])
  for (const [level, id] of ['A', 'B', 'C'].entries()) await chooseOrg(org, level, id)
  // The last 'B' is the organisation handed to the picker for C, namely the level above it.
  expect([shown(), root.currentSelectOrgId]).toEqual([['C', 'A', 'B', 'C', '', ''], 'B'])
  org.clear(2)
  // With level 2 cleared, the nearest level above that has an id counts again, here B.
  expect(shown()).toEqual(['B', 'A', 'B', '', '', ''])
  await chooseOrg(org, 0, 'D')
  // Choosing D at the first level also empties B below it.
  expect(shown()).toEqual(['D', 'D', '', '', '', ''])
  org.clear(0)
  // No level has an id any more, so the choice falls back to the user's own organisation.
  expect(shown()).toEqual(['OWN', '', '', '', '', ''])
})

test('outlets are counted for whatever organisation is chosen, each answer by itself', async () => {
  Object.assign(root.user, PERSON, { orgLevel: 'Four' })
  // One count is text on purpose: '12' and 8 must add up to 20, and '3' and 8 to 11.
  server.answers.queryAccntTypeNum = ({ queryOrgId }) => ok([{ accntType: 'MS', accntNum: queryOrgId === 'OWN' ? '12' : '3' }, { accntType: '新渠道', accntNum: 8 }])
  const state = await openAs(byType)
  expect(figures(byType, state)).toEqual([20])
  await chooseOrg(state.org!, 3, 'OFFICE')
  expect(figures(byType, state)).toEqual([11])
  // Opens the picker and goes back without a row. The two requests expected below show that this
  // asks nothing.
  void state.org!.choose(3, createStack())
  await answer()
  expect(server.sentTo('queryAccntTypeNum')).toEqual([{ securityModel: 'subOrg', queryOrgId: 'OWN' }, { securityModel: 'subOrg', queryOrgId: 'OFFICE' }])

  // The row in the result is a decoy with 9; a figure of 4 proves that privinceResult was read.
  server.answers.queryAccntTypeNum2 = ok([{ privince: '错', privinceNum: 9 }], { privinceResult: [{ privince: '江苏', privinceNum: '4' }] })
  expect(figures(byProvince, await openAs(byProvince))).toEqual([4])
})

test('the answer to the latest filter counts, and a failure leaves no figures of another one', async () => {
  Object.assign(root.user, PERSON, { orgLevel: 'Four' })
  const replies: Record<string, () => void> = {}
  // Keeps each reply open under its organisation's id, so the test decides in which order they
  // arrive.
  server.answers.queryAccntTypeNum = ({ queryOrgId }) =>
    new Promise((resolve) => (replies[String(queryOrgId)] = () => resolve(queryOrgId === 'BAD' ? refused() : ok([{ accntType: queryOrgId, accntNum: 1 }]))))
  const state = await openAs(byType)
  const arrive = async (id: string) => (replies[id]!(), await settled())
  await chooseOrg(state.org!, 3, 'LATE')
  await chooseOrg(state.org!, 3, 'NEW')
  // They were asked as OWN, LATE, NEW but NEW arrives first. The two older replies come after it
  // and must not replace its rows.
  for (const id of ['NEW', 'OWN', 'LATE']) await arrive(id)
  expect(state.rows).toMatchObject([{ accntType: 'NEW' }])

  await chooseOrg(state.org!, 3, 'BAD')
  await arrive('BAD')
  // The refusal also removes the row of NEW, which belonged to another filter.
  expect(state).toMatchObject({ rows: [], hasFailed: true, isAnswered: false })
  server.answers.queryAccntTypeNum = ok()
  await state.find()
  // An empty answer is still an answer: isAnswered tells it apart from a failure, though both
  // leave no rows.
  expect(state).toMatchObject({ rows: [], hasFailed: false, isAnswered: true })
  expect(said()).toEqual(['获取数据失败'])
})

test('coverage: the month goes as it is shown, with the level of the organisation; days to come are left out', async () => {
  Object.assign(root.user, PERSON, { orgLevel: 'Four', orgLevelNum: 4 })
  // Tomorrow, today and a row without a date; only today may remain.
  server.answers.queryVisitNum = ok([{ dateTime: getDateForNDay(1) }, { dateTime: getDateForNDay(0) }, {}])
  const state = await openAs(coverage)
  expect(state.rows).toEqual([{ dateTime: getDateForNDay(0) }])
  await choose(coverage.filters!(state), 'monthName', state.query, { id: 'M', monthName: '2024年05月' })
  await chooseOrg(state.org!, 3, 'OFFICE')
  // The first request is skipped because its month depends on the clock. Level 4 comes from the
  // user, 5 from the chosen office.
  expect(server.sentTo('queryVisitNum').slice(1)).toEqual([
    { queryOrgId: 'OWN', queryDate: '2024年05月', orgLevelNum: 4 }, { queryOrgId: 'OFFICE', queryDate: '2024年05月', orgLevelNum: 5 },
  ])
})

test('own rates add up what comes as text, and ask nothing without a position', async () => {
  server.answers.queryMonthVisitPer = ok([{ planCount: '9', actualCount: '7', visitRate: '77.780', temporaryCount: '4' }])
  // The texts are shown as they came; only the total is computed, 7 + 4.
  expect(figures(achieved, await openAs(achieved))).toEqual(['9', '7', '77.780%', '4', 11])
  root.user.postn_id = ''
  expect(figures(achieved, await openAs(achieved))).toEqual([undefined, undefined, '', undefined, ''])
  // One request in all, so the second opening asked nothing and only alerted.
  expect([server.sent.length, said()]).toEqual([1, ['当前登陆人无职位Id']])
})

test('direct orders: tomorrow\'s are asked for, every new filter asks again, and amounts are rounded one by one', async () => {
  // Rounded one by one, these give 0.01 + 0.01 + 1.10 = 1.12; adding first would give 1.11.
  const rows = [0.005, 0.005, '1.1'].map((orderStoreAmount) => ({ orderStoreAmount }))
  server.answers.queryStoreDirectCount = ok(rows)
  const state = await openAs(storeOrders)
  const first = { created: '', shipDate: getDateForNDay(1), orderType: 'Ordinary Order1', postnId: 'P1' }
  expect(figures(storeOrders, state)).toEqual([3, '1.12'])
  server.answers.queryStoreDirectCount = ok([])
  const filters = storeOrders.filters!(state)
  await choose(filters, 'orderTypeName', state.query, { orderTypeCode: 'Ordinary Order1', orderTypeVal: '普通订单' })
  // A null row takes the order type back, and its name with it.
  await choose(filters, 'orderTypeName', state.query, null)
  // Written straight into the query, as a date row has no picker to answer; the watcher must
  // notice it.
  state.query.shipDate = ''
  await settled()
  // Three requests for four steps: picking the type that was already set asks nothing.
  expect(server.sentTo('queryStoreDirectCount')).toEqual([first, { ...first, orderType: '' }, { ...first, orderType: '', shipDate: '' }])
  expect([state.query.orderTypeName, ...figures(storeOrders, state)]).toEqual(['', 0, 0])
  server.answers.queryStoreDirectCount = refused('太忙')
  await state.find()
  server.answers.queryStoreDirectCount = undefined
  await state.find()
  // A refusal passes on the server's reason, while a request that fails altogether has words of
  // its own.
  expect(said()).toEqual(['操作失败：太忙', '操作异常'])

  root.user.marketingCenterType = 'NormalSalesCenter'
  expect((await openAs(productOrders)).query.orderType).toBe('Ordinary Order')
})

test('a store\'s orders: every class asks, also the same one again, and a big class drops the small one', async () => {
  server.answers.queryStoreDirectDetail = ok([])
  const order = { created: '', shipDate: '2024-05-01', orderType: 'T', orderTypeName: '普通订单' }
  const state = await openAs(ordersOfStore, { ...order, id: 'S1', name: '家和' })
  const pick = (name: string, row?: unknown) => choose(ordersOfStore.filters!(state), name, state.query, row)
  // Several rows may share a name, so only the last one is tried. Without a big class it alerts
  // instead of offering small ones.
  await choose(ordersOfStore.filters!(state).slice(-1), 'descTypeBill', state.query, undefined)
  expect(said()).toEqual(['请选择产品大类'])
  await pick('descLogisBill', { descLogisBill: '常温' })
  await pick('descTypeBill', { descTypeBill: '纯奶' })
  await pick('descTypeBill', { descTypeBill: '纯奶' })
  // The same big class again still drops the small one, as the last pair below shows.
  await pick('descLogisBill', { descLogisBill: '常温' })
  const asked = server.sentTo('queryStoreDirectDetail')
  expect(asked[0]).toEqual({ created: '', shipDate: '2024-05-01', orderType: 'T', descLogisBill: '', descTypeBill: '', acctId: 'S1', postnId: 'P1' })
  // Five requests: the opening and one for each class picked, including the repeated small class.
  expect(asked.map(({ descLogisBill, descTypeBill }) => [descLogisBill, descTypeBill])).toEqual([
    ['', ''], ['常温', ''], ['常温', '纯奶'], ['常温', '纯奶'], ['常温', ''],
  ])
})

// 50 in cases of 24 is 2 cases and 2 left over. With a case size of 0 or none, the total stays in
// the smallest unit.
test.each([[50, 24, '2箱2盒'], [50, 0, '50盒'], [50, undefined, '50盒']])('%s forecast in cases of %s are %s', async (forecastTotalNum, transfer, text) => {
  server.answers.queryDirectReport = ok([{ forecastTotalNum, transfer, minunit: '盒' }])
  const state = await openAs(forecasts)
  expect(forecasts.columns!(state)[1]!.value(state.rows[0]!)).toBe(text)
})

test('collected visits: another organisation drops the chosen employee and asks once; the same one again asks nothing', async () => {
  // The menu entry's securityMode is expected back as securityModel in the first request.
  Object.assign(root.user, PERSON, { orgLevel: 'Four', list: [{ code: 'formVisitCjResultCount', securityMenuList: [{ securityMode: 'subOrg' }] }] })
  server.answers.queryVisitImagePage = ok([])
  const screen = open<CollectedVisits>(collectedVisitsController)
  await settled()
  const pick = (row: unknown) => choose(screen.filters, 'ownerName', screen.query, row)
  // A null answer while no employee is chosen changes nothing and adds no request.
  await pick(null)
  await pick({ id: 'E1', name: '王芳', postnId: 'P2' })
  await chooseOrg(screen.org, 3, 'OFFICE')
  await pick({ id: 'E2', name: '孙丽', postnId: 'P3' })
  // The same office again must keep E2 and send nothing.
  await chooseOrg(screen.org, 3, 'OFFICE')
  screen.org.clear(3)
  // clear opens no picker, so the wait that answer normally brings is needed here.
  await settled()
  const asked = server.sentTo('queryVisitImagePage')
  expect(asked[0]).toMatchObject({
    schedule: getDateForNDay(0), securityModel: 'subOrg', appId: 'qz', orgId: 'OWN', orgName: '本组织', ownerId: '', postnId: '', visitType: '',
  })
  // Each change of organisation appears once, with the employee already gone; no request pairs the
  // new organisation with the former employee.
  expect(asked.map(({ orgId, ownerId, postnId }) => [orgId, ownerId, postnId])).toEqual([
    ['OWN', '', ''], ['OWN', 'E1', 'P2'], ['OFFICE', '', ''], ['OFFICE', 'E2', 'P3'], ['OWN', '', ''],
  ])
})
