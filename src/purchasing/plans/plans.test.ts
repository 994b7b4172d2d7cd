import { beforeEach, expect, test, vi } from 'vitest'
import { getDateForNDay } from '@/app/helpers'
import { createStack } from '@/app/stack'
import { root } from '@/app/state'
import { takeLaunch } from '@/pickers/protocol'
import { asked, ok, open, refused, reply, said, server, settled } from '@/test.kit'
import { freshPurchasePlanItemController, type PlanDetail } from './detail.controller'
import { COUNTS, countsOf, creditMark, firstDay } from './lines'
import { requireGoodsPlanController, type Plans } from './list.controller'
import { dmsRequireGoodsPlanProductPickController, type OfferedProduct, type PlanProductPick } from './productPick'
import type { Plan, StoredLine } from './records'
import { requireGoodsPlanNewController, type PlanTask, type PlanWizard } from './wizard.controller'

const gotoMenu = vi.hoisted(() => vi.fn())
vi.mock('@/navigation/menus', async (actual) => ({ ...(await actual<object>()), gotoMenu }))

const WIZARD = 'html/DMS/requireGoodsPlan/require.goods.plan.new'
const line = (prodId: string, more: Partial<StoredLine> = {}): StoredLine => ({
  prodId, prodName: prodId, prodCode: `C-${prodId}`, price: 2, transfer: 12, prodUnit: 'Case', minUnit: 'Box', reportPeriod: 'x+2', reqNumber: 0, ...more,
})
const past = '00:00:00'

beforeEach(() => {
  gotoMenu.mockClear()
  Object.assign(root.user, { acctId: 'D1', acctName: '金穗', addrId: 'A1', priceListId: 'L1', marketingCenter: 'FreshSalesCenter' })
  Object.assign(server.answers, {
    queryAddrById: ok({ addr: '建宁路58号', addressName: '中心仓' }), queryReqLimitTime: ok(null, { reqTime: '无限制' }),
    queryUserBalance: ok(null, { checkFlag: 'Y', accoutBalance: 500, calcBalance: 100 }),
    queryAll: ok([{ id: 'T1', name: '酸奶', mainFlag: 'N' }, { id: 'T2', name: '日常', mainFlag: 'Y' }]),
    queryAllCredit: ok(null, { list: [{ startDate: '2024-05-10', endDate: '2024-05-12 08:00:00' }] }),
    insert: (head: object) => ok({ ...head }), update: (head: object) => ok({ ...head }),
    queryReqItems: ok([line('P1', { reqNumber: 27 }), line('P2')]), updateFreshDmsItems: ok(), submitFreshOrder: ok(), queryByExamplePage: ok([]),
  })
})

async function wizard(task: PlanTask = { status: 'new' }) {
  const screen = open<PlanWizard>(requireGoodsPlanNewController, { pageData: task, requireGoodsPlanNavigator: createStack(), reload: vi.fn() })
  await settled()
  return screen
}
/** In the second step, planned for 1 May 2024. */
async function atLines(task?: PlanTask) {
  const screen = await wizard(task)
  Object.assign(screen.requireOrder, { orderDay: '2024-05-01', busType: 'Channel' })
  await screen.next()
  return screen
}

test('counts are whole and have five digits at most; an emptied one is stepped from 0', () => {
  expect(['12a3', '', '007', '123456'].map(COUNTS.clean)).toEqual(['123', '', '7', '99999'])
  expect([COUNTS.step('0', -1), COUNTS.step(99_999, 1), COUNTS.step('', 1)]).toEqual([0, 99_999, 1])
  expect(said()).toEqual(['数字输入过大，最大数据为99999', '数字输入过大，最大数据为99999'])
  expect(countsOf(line('P1', { transfer: 24, reqNumber: 50 }))).toEqual({ maxReqNumber: 2, minReqNumber: 2 })
})

test('a product is called off as many days later as the firm needs to know', () => {
  expect([firstDay('2024-02-28', { reportPeriod: 'x+2' }), firstDay('2024-02-28', { reportPeriod: 'x' })]).toEqual(['2024-03-01', '2024-02-28'])
})

test.each([
  ['N', '2024-05-11', 'N', 'Y'], ['Y', '2024-05-10', 'N', 'Y'], ['Y', '2024-05-12', 'N', 'Y'], ['Y', '2024-05-13', 'Y', 'N'], [undefined, '2024-05-13', 'Y', 'N'],
] as const)('under credit control %s a line of %s that was marked %s is marked %s', (checkFlag, orderDay, packProp, mark) => {
  expect(creditMark({ orderDay, packProp }, { checkFlag }, [{ startDate: '2024-05-10', endDate: '2024-05-12' }])).toBe(mark)
})

test.each<[PlanTask['status'], string, number]>([['new', past, 1], ['copy', past, 1], ['update', past, 0], ['new', '无限制', 0]])(
  'opened as %s with the end of today’s plans at %s, a plan of today moves by %i days', async (status, reqTime, days) => {
    server.answers.queryReqLimitTime = ok(null, { reqTime })
    const item: Plan = { id: 'R1', orderDay: getDateForNDay(0), status: 'New' }
    const screen = await wizard({ status, ...(status !== 'new' && { item, oldId: 'R1' }) })
    expect([screen.reqTime, screen.requireOrder.orderDay]).toEqual([reqTime, getDateForNDay(days)])
  })

test('the end of the day, told late, does not move a plan that has been saved', async () => {
  let tell = () => {}
  server.answers.queryReqLimitTime = () => new Promise((resolve) => (tell = () => resolve(ok(null, { reqTime: past }))))
  const screen = await wizard()
  screen.requireOrder.busType = 'Channel'
  await screen.next()
  tell()
  await settled()
  expect([screen.reqTime, screen.requireOrder.orderDay]).toEqual([past, getDateForNDay(0)])
})

test('changed twice from its own page, a plan keeps what the first time has saved', async () => {
  const item: Plan = { id: 'R1', status: 'New', orderDay: '2999-01-01', receiveAddr: '建宁路58号', busType: 'Channel', comments: '旧' }
  const detail = open<PlanDetail>(freshPurchasePlanItemController, { pageData: { item } }, open<Plans>(requireGoodsPlanController))
  const change = () => {
    detail.modify()
    return wizard(detail.requireGoodsPlanNavigator.pages.at(-1)!.data as PlanTask)
  }
  const first = await change()
  first.requireOrder.comments = '新'
  await first.next()
  first.requireOrder.comments = '没有保存'
  expect([(await change()).requireOrder.comments, item.comments]).toEqual(['新', '旧'])
})

test('a head that was not accepted stays open, and is stored once when it is sent again', async () => {
  const screen = await wizard()
  expect(screen.requireOrder).toMatchObject({ receiveAddr: '建宁路58号', receiveAddrName: '中心仓', acctName: '金穗', gpType: 'Normal', status: '' })
  await screen.next()
  screen.requireOrder.busType = 'Channel'
  delete server.answers.insert
  await screen.next()
  server.answers.insert = refused('地址停用')
  await screen.next()
  expect([screen.currentStepIndex, screen.requireOrder.status]).toEqual([1, ''])
  expect(said()).toEqual(['请选择业务类型！', '系统错误！', '要货头新建失败:地址停用'])
  server.answers.insert = (head) => ok(head)
  await screen.next()
  expect([screen.currentStepIndex, screen.requireOrder.status, new Set(server.sentTo('insert').map(({ id }) => id)).size]).toEqual([2, 'New', 1])
})

test('another address brings its own prices and its own end of the day; none takes all of it away', async () => {
  const screen = await wizard()
  const choose = async (address: object | null) => {
    const chosen = screen.selectAddress()
    takeLaunch().answer(address)
    await chosen
  }
  await choose({ id: 'A2', addr: '将军大道129号', addressName: '江宁分仓', detailAddress: '江苏省…', priceListId: 'L2' })
  expect(screen.requireOrder).toMatchObject({ receiveAddrId: 'A2', receiveAddr: '将军大道129号', receiveAddrName: '江宁分仓', priceListId: 'L2' })
  expect(server.sentTo('queryReqLimitTime').map(({ attr1 }) => attr1)).toEqual(['A1', 'A2'])
  await choose(null)
  await screen.next()
  expect([screen.requireOrder.priceListId, said()]).toEqual(['', ['请选择收货地址！']])
})

test('lines begin on their first day; one day for all moves only those that it leaves time for', async () => {
  server.answers.queryReqItems = ok([line('P1', { reqNumber: 27 }), line('P2', { reportPeriod: 'x+4' })])
  const screen = await atLines()
  expect(server.sentTo('queryReqItems')).toMatchObject([{ attr1: 'Y', attr2: 'Y', attr3: '', attr4: 'T2', attr5: 'A1', orderDay: '2024-05-01' }])
  expect(screen.planLines).toMatchObject([{ maxReqNumber: 2, minReqNumber: 3, orderDay: '2024-05-03', minDate: '2024-05-03' }, { orderDay: '2024-05-05' }])
  await screen.next()
  screen.dates.rule = '统一日期'
  await screen.next()
  screen.dates.day = '2024-05-04'
  screen.takeCommonDay()
  expect(screen.planLines.map(({ orderDay }) => orderDay)).toEqual(['2024-05-04', '2024-05-05'])
  expect(said()).toEqual(['请选择订单日期规则！', '请选择订单日期规则的日期,再点击确认按钮！'])
})

test('what counts against the credit may reach it and not pass it; then the lines with goods are saved and submitted', async () => {
  const screen = await atLines()
  screen.dates.rule = '不统一日期'
  const [first, second] = screen.planLines as [PlanWizard['planLines'][0], PlanWizard['planLines'][0]]
  const plan = (line: typeof first, cases: number, pieces: number) => screen.counted(Object.assign(line, { maxReqNumber: cases, minReqNumber: pieces }))
  plan(first, 0, 0)
  await screen.next()
  plan(first, 4, 3)
  await screen.next()
  expect([screen.planLines.length, said()]).toEqual([2, ['请添加产品数量！', '合计金额应小于可用信控余额，请调整！']])
  // On a free day it does not count.
  first.orderDay = '2024-05-10'
  expect(screen.creditTotal()).toBe(0)
  first.orderDay = '2024-05-03'
  plan(first, 2, 26)
  plan(second, 0, 0)
  await screen.next()
  const saved = [
    {
      headId: screen.requireOrder.id, acctId: 'D1', prodId: 'P1', prodCode: 'C-P1', price: 2, reqNumber: 50, orderDay: '2024-05-03',
      minDate: '2024-05-03', packProp: 'N', reportPeriod: 'x+2',
    },
  ]
  expect([screen.currentStepIndex, screen.planLines.length, server.sentTo('updateFreshDmsItems')]).toEqual([3, 1, [saved]])

  server.answers.submitFreshOrder = refused('库存不足')
  await screen.submit()
  expect([screen.currentStepIndex, gotoMenu.mock.calls, said().at(-1)]).toEqual([3, [], '要货检查失败:库存不足'])
  server.answers.submitFreshOrder = ok()
  await screen.submit()
  expect([server.sentTo('submitFreshOrder').at(-1), gotoMenu.mock.calls, said().at(-1)]).toEqual([saved, [['requireGoodsPlan']], '提交成功'])
})

test('after a step back the head is changed, not stored again, and lines that could not be read are not replaced', async () => {
  const screen = await atLines({
    status: 'copy',
    item: { id: 'R1', gpCode: 'YH1', status: 'Approved', comments: '旧', receiveAddrId: 'A1', receiveAddr: '建宁路58号', marketCenter: 'Fresh' },
    oldId: 'R1',
  })
  expect(server.sentTo('insert')).toMatchObject([{ gpCode: '', comments: '', marketCenter: 'Fresh' }])
  expect(server.sentTo('queryReqItems')).toMatchObject([{ attr3: 'R1' }])
  await screen.previous()
  await settled()
  server.answers.queryReqItems = refused('服务器繁忙')
  await screen.next()
  screen.dates.rule = '不统一日期'
  await screen.next()
  expect([server.sentTo('insert').length, server.sentTo('update').length, server.sentTo('updateFreshDmsItems'), said()]).toEqual([1, 1, [], ['服务器繁忙', '服务器繁忙']])
  server.answers.queryReqItems = ok([line('P1', { reqNumber: 12, orderDay: '2024-05-09' })])
  await screen.next()
  expect([screen.currentStepIndex, screen.planLines]).toMatchObject([2, [{ orderDay: '2024-05-09', minDate: '2024-05-03' }]])
})

test('a product is on the plan once, and can be taken off it', async () => {
  server.answers.freshReqProdList = ok([])
  const above = await atLines()
  const picker = open<PlanProductPick>(dmsRequireGoodsPlanProductPickController, {}, above)
  const product = (id: string) => ({ ...line(id, { reportPeriod: 'x+3' }), id }) as unknown as OfferedProduct
  for (const id of ['P3', 'P1', 'P3', 'P3']) picker.toggle(product(id))
  // A day for all lines holds for those that come later, where it leaves time for them.
  Object.assign(above.dates, { rule: '统一日期', day: '2024-05-04' })
  above.takeCommonDay()
  picker.toggle(product('P4'))
  picker.toggle({ ...product('P5'), reportPeriod: 'x+9' })
  expect(above.planLines.map(({ prodId, orderDay, reqNumber }) => [prodId, orderDay, reqNumber])).toEqual([
    ['P2', '2024-05-04', 0], ['P3', '2024-05-04', 0], ['P4', '2024-05-04', 0], ['P5', '2024-05-10', 0],
  ])
  expect(server.sentTo('freshReqProdList')).toMatchObject([{ attr1: 'L1', attr2: 'A1', busType: 'Channel', orderDay: '2024-05-01' }])
})

test.each([
  [{ status: 'New', orderDay: getDateForNDay(1) }, past, '', true], [{ status: 'New', orderDay: getDateForNDay(0) }, past, '提报截止时间已过!', false],
  [{ status: 'New', orderDay: getDateForNDay(0) }, '无限制', '', true], [{ status: 'Returned', orderDay: getDateForNDay(1) }, past, '当前计划状态不能修改', true],
  [{ status: 'Approved', orderDay: getDateForNDay(1) }, past, '当前计划状态不能修改', false],
])('plan %o, with the end at %s: the list says "%s", its own page offers to change it: %s', async (item, reqTime, text, offers) => {
  server.answers.queryReqLimitTime = ok(null, { reqTime })
  const list = open<Plans>(requireGoodsPlanController)
  await list.modify({ id: 'R1', ...item })
  expect([said(), list.requireGoodsPlanNavigator.pages.map(({ path }) => path)]).toEqual(text ? [[text], []] : [[], [WIZARD]])
  const detail = open<PlanDetail>(freshPurchasePlanItemController, { pageData: { item: { id: 'R1', ...item } } }, list)
  await settled()
  expect(detail.canModify()).toBe(offers)
})

test('only new plans are deleted, once the user agrees; each menu begins with fresh filters', async () => {
  Object.assign(server.answers, { deleteById: ok(), freshReqReport: ok([]), queryFreshReqDetail: ok([]) })
  const screen = open<Plans>(requireGoodsPlanController)
  await screen.remove({ id: 'R1', status: 'Returned' })
  const removing = screen.remove({ id: 'R2', status: 'New' })
  expect(asked()).toEqual(['你确定要删除吗？'])
  reply('继续操作')
  await removing
  expect([server.sentTo('deleteById'), said(), server.sentTo('queryByExamplePage').length]).toEqual([[{ id: 'R2' }], ['当前计划状态不能删除', '删除成功!'], 2])

  screen.requireGoodsPlan.query.gpCode = 'YH'
  screen.choose(1)
  expect([screen.menus, server.sentTo('queryFreshReqDetail')]).toEqual([['新鲜要货计划', '新鲜要货明细', '新鲜要货报表'], []])
  screen.requireGoodsDeail.find()
  expect(screen.requireGoodsPlanNavigator.pages.map(({ path }) => path)).toEqual(['html/DMS/requireGoodsPlan/fresh.order.min.detail'])
  screen.choose(2)
  screen.choose(0)
  await settled()
  expect([server.sentTo('freshReqReport').length, server.sentTo('queryByExamplePage').at(-1)!.gpCode]).toEqual([1, ''])
})
