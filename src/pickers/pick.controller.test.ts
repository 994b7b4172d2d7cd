/*
 * Runs the shared picker controller with real entries of the picker table against a mocked server.
 * `open` sets up the launch, the page and a listener for the answer; a test then taps, searches or
 * confirms and checks what was asked, what was answered and how many pages remain. The stack, the
 * event bus and the layered state are real, so the order of answering and closing is tested too.
 * The last test takes the other way in, where the caller awaits a promise in place of an event.
 */
import { effectScope, type EffectScope } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { emit, on, type AppEvents } from '@/app/events'
import { getNowDateShortn } from '@/app/helpers'
import { createStack, type PageStack } from '@/app/stack'
import { layer, root } from '@/app/state'
import type { User } from '@/services/auth'
import { NONE, pickController, type PickScreen } from './pick.controller'
import { openPicker, pick } from './protocol'
import { pickers } from './table'

type Reply = { success: boolean; message?: string; result?: object[] }
/**
 * Made by `vi.hoisted` because the mock factories run before the rest of this module.
 */
const server = vi.hoisted(() => ({ get: vi.fn<(url: string, params: Record<string, unknown>) => Promise<unknown>>() }))
vi.mock('@/services/http', async (load) => ({ ...(await load<object>()), http: server }))
const told = vi.hoisted(() => ({ showAlert: vi.fn() }))
vi.mock('@/app/alert', async (load) => ({ ...(await load<object>()), showAlert: told.showAlert }))

const PLEASE = '请选择您所需要的数据.'
type Name = keyof typeof pickers
type Screen = PickScreen<{ id?: string; qty?: number; click?: boolean }>

let scope: EffectScope
let stack: PageStack
let answers: unknown[]
/**
 * Compares the whole list, so it also fails on an answer too many; without arguments it says that
 * nothing was answered.
 */
const answered = (...payloads: unknown[]) => expect(answers).toEqual(payloads)

beforeEach(() => {
  vi.clearAllMocks()
  scope = effectScope(true)
  stack = createStack()
  answers = []
  root.user = { id: 'EMP-01', org_id: 'ORG-1', acctId: 'DL-01', marketingCenterType: 'FreshSalesCenter' } as User
  // The usual reply, two rows a and b; a test that needs another one sets it before opening.
  answering({ success: true, result: [{ id: 'a' }, { id: 'b' }] })
})
afterEach(() => scope.stop())

/**
 * Each reply but the last is used once, in order. The last one stays for every later request.
 */
const answering = (...replies: Reply[]) => {
  for (const reply of replies.slice(0, -1)) server.get.mockResolvedValueOnce(reply)
  server.get.mockResolvedValue(replies.at(-1))
}
/**
 * The paging counters are taken out, so that the cases can state just the filters.
 */
const asked = () => {
  const { currentCount: _count, totalFlag: _flag, ...params } = server.get.mock.lastCall?.[1] ?? {}
  return [server.get.mock.lastCall?.[0], params]
}

/** Opens a picker's page over a screen with the given fields, and waits for its rows. */
async function open(name: Name, shared: object = {}, { event = 'testPick', data, host = {} }: { event?: string; data?: object; host?: object } = {}) {
  // The controller picks up the event and the stack from `root` when it starts, so they must be
  // set before it runs.
  Object.assign(root, { selectType: event, pickNavigator: stack }, shared)
  stack.pushPath(`html/pick/${name}`, data)
  const screen = layer<Screen>(Object.assign(layer<object>(root), host))
  // Only data that was passed becomes the screen's own. Otherwise a `pageData` of the host remains
  // visible through the layer, which the controller has to ignore.
  if (data) screen.pageData = data as Record<string, string>
  scope.run(() => {
    on(event as keyof AppEvents, (payload) => {
      // Checked inside the listener, because afterwards the page is gone and the order of the two
      // steps could no longer be seen.
      expect(stack.pages, 'the picker lies there while it answers').toHaveLength(1)
      answers.push(payload)
    })
    pickController(screen, pickers[name])
  })
  // Loading all at once doesn't touch this flag, so tests of such pickers wait once more for their
  // rows or message.
  await vi.waitFor(() => expect(screen.pickPageInfo.isLoadingFlag).toBe(false))
  return screen
}
const search = (model: string, searchText: string) => emit('runsearch', { model, searchText })

/**
 * In order: the picker, fields of `root`, the first request, the list's search name with the
 * filters expected after a search, and how it is opened.
 */
type Case = [name: Name, shared: object, first: unknown[], search?: [model: string, params: object], opened?: Parameters<typeof open>[2]]
const ACCOUNTS = '/mobile/pick/queryAccnt'
const OUTLETS = { security: 'team', acctType: 'Store', acctStatus: 'N' }
// The filters of a search are given without its text, which the test adds. They may differ from
// the first ones: opportunities go from 'my' to 'subOrg', and projects lose the user's id.
test.each<Case>([
  ['accnt.pick', {}, [ACCOUNTS, {}], ['accntPickController', {}]],
  ['accnt.pick', {}, [ACCOUNTS, { acctType: 'DEALER1' }], ['accntPickController', { acctType: 'DEALER1' }], { event: 'agrSelectDealer' }],
  [
    'accnt.pick', { currentId: 'me' }, [ACCOUNTS, { parAccntFilterFlag: 'Y', id: 'me' }],
    ['accntPickController', { parAccntFilterFlag: 'Y', id: 'me' }], { event: 'accntSelectParAccnt' },
  ],
  // The data of the screen below is not the picker's.
  ['dot.pick', {}, ['/qz/accounts/queryAllAcctPage', OUTLETS], ['dotPickController', OUTLETS], { host: { pageData: { security: 'all' } } }],
  [
    'dot.pick', {}, ['/qz/accounts/queryAllAcctPage', { ...OUTLETS, security: 'my', acctParentId: 'DL-01' }], undefined,
    { data: { security: 'my' }, host: { carOrderAcctId: 'DL-01' } },
  ],
  ['dealer.pick', {}, ['/qz/picker/queryDealer', { acctType: '' }], ['dealerPickController', { acctType: '' }]],
  [
    'car.pick', {}, ['/qz/carInfo/queryByExamplePage', { inventoryType: 'Dealer Car Werehouse', status: 'In Use', acctId: 'DL-01' }],
    ['carPickController', { inventoryType: 'Dealer Car Werehouse', status: 'In Use', acctId: 'DL-01' }],
  ],
  ['opty.pick', {}, ['/mobile/opty/queryByExamplePage', { security: 'my' }], ['optyPickController', { security: 'subOrg' }]],
  ['project.pick', {}, ['/mobile/serviceProject/queryAllByExample', { empId: 'EMP-01', searchText: '' }], ['pickProjList', {}]],
  [
    'project.team.pick', { pickParam: { projId: 'P1' } }, ['/mobile/serviceProjTeam/queryByExamplePage', { projId: 'P1', searchText: '' }],
    ['pickTeamProjList', { projId: 'P1' }],
  ],
  ['org.report.pick', { currentSelectOrgId: 'R1' }, ['/qz/picker/queryReportPickerOrgs', { id: 'R1' }]],
  ['org.multi.pick', { pickType: 'contactPickOrg', currentSelectContactId: 'C1' }, ['/mobile/pick/queryContactMultiOrg', { accntId: 'C1' }]],
  ['order.type.pick', {}, ['/mobile/directOrder/queryOrderType', { marketCenter: 'FreshSalesCenter' }]],
  ['order.type.small.pick', {}, ['/qz/product/queryProdCategory', { descLogisBill: '' }]],
])('%s with %j asks for %j', async (name, shared, [path, params], searched, opened) => {
  await open(name, shared, opened)
  expect(asked()).toEqual([path, params])
  if (!searched) return
  search('someOtherList', 'x')
  // A search meant for another list must not cause a second request.
  expect(server.get).toHaveBeenCalledTimes(1)
  search(searched[0], 'x')
  // Checked without waiting, so the request has to go out while the event is still being emitted.
  expect(asked()).toEqual([path, { ...searched[1], searchText: 'x' }])
})

test('a tap answers the row, then the page goes', async () => {
  // The preset 'b' marks the second row; the tap goes to the first, so the answer can't come from
  // the preset.
  const screen = await open('accnt.pick', { currentSelectAccnt: 'b' })
  const [first, second] = screen.rows()
  expect([first, second].map((row) => screen.isMarked(row!))).toEqual([false, true])
  screen.tap(first!)
  answered({ id: 'a' })
  expect(stack.pages).toHaveLength(0)
})

test('choosing nothing answers null; it is marked while nothing was chosen', async () => {
  const screen = await open('accnt.pick', { currentSelectAccnt: undefined })
  // An undefined preset falls through to `NONE`, since this picker offers to choose nothing.
  expect(screen.pickMaping).toBe(NONE)
  screen.chooseNone()
  answered(null)
})

test('a row without an id is refused and the page stays', async () => {
  // An empty key can't tell one row from another, so `confirm` treats it as nothing chosen.
  answering({ success: true, result: [{ id: '' }] })
  const screen = await open('accnt.pick')
  screen.tap(screen.rows()[0]!)
  expect(told.showAlert).toHaveBeenCalledWith(PLEASE)
  expect(stack.pages).toHaveLength(1)
  answered()
})

test('a picker opened meanwhile changes neither the event nor the stack of this one', async () => {
  const screen = await open('product.pick')
  const other = createStack()
  // This overwrites the event and the stack in `root`. The first picker took its own when it
  // started, so its answer and its closing still go to the right place.
  openPicker('org.pick', 'pickOrg' as never, other, { currentSelectOrgId: 'o' })
  screen.tap(screen.rows()[1]!)
  answered({ id: 'b' })
  expect([stack.pages.length, other.pages.length]).toEqual([0, 1])
})

test('ticks made on one page outlast the next; only new rows take over the list of the caller', async () => {
  const page = (...ids: string[]) => ({ success: true, result: ids.map((id) => ({ id, pageSize: 2 })) })
  answering(page('a', 'b'), page('c'))
  const screen = await open('accnt.multi.pick', { currentSelectAccntList: [{ acctNo: 'a', lineNo: 7 }, { acctNo: 'c', lineNo: 8 }] })
  expect(screen.rows()).toMatchObject([{ click: true, lineNo: 7 }, { id: 'b' }])
  screen.tap(screen.rows()[0]!)
  screen.searchMore()
  await vi.waitFor(() => expect(screen.rows()).toHaveLength(3))
  screen.confirm()
  answered([expect.objectContaining({ id: 'c', lineNo: 8 })])
})

test('several are confirmed only when one is ticked', async () => {
  const screen = await open('team.list.multi.pick')
  // Nothing is ticked yet, so this gives the alert and leaves the page open for the second
  // attempt.
  screen.confirm()
  expect(told.showAlert).toHaveBeenCalledWith(PLEASE)
  // The method can be passed on by itself, because it works on variables of the controller and not
  // on `this`.
  screen.rows().forEach(screen.tap)
  screen.confirm()
  // All ticked rows come in one answer, in the order of the list.
  expect((answers[0] as object[]).map((row) => (row as { id: string }).id)).toEqual(['a', 'b'])
})

test.each<[string, Reply | 'broken', text: string | undefined]>([
  ['the full record', { success: true, result: { id: 'a', priceListId: 'PL' } as never }, undefined],
  ['nothing when it is refused', { success: false, message: '已停用' }, '请求失败：已停用'],
  ['nothing when it cannot be had', 'broken', '请求异常'],
])('the outlet picker answers %s', async (_what, reply, text) => {
  // Opened while the usual reply still holds, so the list loads and only the request for the full
  // record gets the reply under test.
  const screen = await open('dot.pick')
  if (reply === 'broken') server.get.mockRejectedValueOnce(new Error())
  else answering(reply)
  screen.tap(screen.rows()[0]!)
  // A tap returns before the record has come, so the test waits for whichever sign the case
  // expects, an alert or an answer.
  await vi.waitFor(() => expect(text ? told.showAlert.mock.calls : answers).toHaveLength(1))
  answered(...(text ? [] : [{ id: 'a', priceListId: 'PL' }]))
  if (text) expect(told.showAlert).toHaveBeenCalledWith(text)
  // A failed request keeps the page, so that the user can choose another outlet.
  expect(stack.pages).toHaveLength(text ? 1 : 0)
})

test('going back while the record is fetched answers nothing and leaves the page below alone', async () => {
  const screen = await open('dot.pick')
  // A second page makes the fault visible: going back takes one page off, and a late answer that
  // closed again would leave none.
  stack.pushPath('another page')
  screen.tap(screen.rows()[0]!)
  screen.back()
  scope.stop()
  // A timer runs after the promise callbacks that are already waiting, so the late record has been
  // dealt with by then.
  await new Promise((resolve) => setTimeout(resolve))
  answered()
  expect(stack.pages).toHaveLength(1)
})

// For the first position the offer depends on there being a van in the list. For the second it
// depends on the user's 'my' setting and not on the vans.
test.each<[user: Partial<User>, vans: object[], shown: boolean]>([
  [{ postnType: 'JXSGLY' }, [], false],
  [{ postnType: 'JXSGLY' }, [{ id: 'V1' }], true],
  [{ postnType: 'YWY', dmsSecurityMoudle: 'my' }, [], true],
  [{ postnType: 'YWY' }, [{ id: 'V1' }], false],
])('"all vans" for %j with %j: %s', async (user, result, shown) => {
  // Copied with the case's fields over it, so the ids set before each test remain.
  root.user = { ...root.user, ...user }
  answering({ success: true, result })
  const screen = await open('car.pick', { currentSelectCar: '' })
  expect(screen.offersNone()).toBe(shown)
  // Called even where the row isn't offered: `offersNone` decides only what is shown. The answer
  // is the picker's own record for all vans, not null.
  screen.chooseNone()
  answered({ id: '', carNumber: '', warehouseName: '全部', acctName: '' })
})

// A refusal is told only where the picker has a text for it, with the server's message behind it.
// A broken request is told for the picker that loads all at once, whatever that text is.
test.each<[Name, Reply | 'broken', texts: string[]]>([
  ['order.type.pick', { success: false, message: '无权' }, []],
  ['order.type.big.pick', { success: false, message: '无权' }, ['操作失败：无权']],
  ['order.type.big.pick', 'broken', ['系统错误!']],
])('%s after %j tells %j and still lets the user choose nothing', async (name, reply, texts) => {
  if (reply === 'broken') server.get.mockRejectedValue(new Error())
  else answering(reply)
  const screen = await open(name)
  // The message is the last thing set after loading, so with it the state is complete.
  await vi.waitFor(() => expect(screen.pickPageInfo).toMatchObject({ endMessage: '无记录', hasFailed: true }))
  expect(told.showAlert.mock.calls.flat()).toEqual(texts)
  screen.chooseNone()
  answered(null)
})

// In a picker that loads all at once an empty key counts as choosing nothing, whereas a paged one
// refuses such a row.
test('an entry without a class stands for none', async () => {
  answering({ success: true, result: [{ descLogisBill: '' } as object] })
  const screen = await open('order.type.big.pick')
  await vi.waitFor(() => expect(screen.rows()).toHaveLength(1))
  screen.tap(screen.rows()[0]!)
  answered(null)
})

test('ship dates are the three days after today and need no server', async () => {
  // Even local rows are awaited, so they aren't there yet when the controller returns.
  const screen = await open('date.pick')
  await vi.waitFor(() => expect(screen.rows()).toHaveLength(3))
  expect(server.get).not.toHaveBeenCalled()
  expect(screen.rows()).toEqual([1, 2, 3].map((days) => ({ date: getNowDateShortn(days) })))
})

test('a project is marked by its name and answered by its id', async () => {
  answering({ success: true, result: [{ id: '1', projName: 'P1' }, { id: '2', projName: 'P2' }] })
  // The preset is a name and matches through `currentKey`. After the tap the mark is an id, and
  // the row is looked up by that.
  const screen = await open('project.pick', { currentSelectProj: 'P1' })
  expect(screen.rows().map(screen.isMarked)).toEqual([true, false])
  screen.tap(screen.rows()[1]!)
  answered({ id: '2', projName: 'P2' })
})

// The promise tells three ends apart: the row when one was chosen, null when the user chose
// nothing, and undefined when he left.
test('who asks without an event gets the choice himself, or nothing when the user goes back', async () => {
  const ask = () => pick('accnt.pick', stack, { currentSelectAccnt: null, pickPurpose: 'agrSelectDealer' })
  const openAsked = () => {
    const screen = layer<Screen>(root)
    scope.run(() => pickController(screen, pickers['accnt.pick']))
    // The comma expression makes the wait return the screen once both rows are there.
    return vi.waitFor(() => (expect(screen.rows()).toHaveLength(2), screen))
  }
  const chosen = ask()
  const screen = await openAsked()
  // The purpose travels apart from an event name and still decides the filter.
  expect(asked()[1]).toEqual({ acctType: 'DEALER1' })
  screen.tap(screen.rows()[1]!)
  expect([await chosen, stack.pages.length]).toEqual([{ id: 'b' }, 0])

  const none = ask()
  ;(await openAsked()).chooseNone()
  expect(await none).toBeNull()

  // Also when its page never came up.
  const left = ask()
  // No controller has run for this page, so removing it from the stack must by itself settle the
  // promise; otherwise the caller would wait for ever.
  stack.popPage()
  expect(await left).toBeUndefined()
})
