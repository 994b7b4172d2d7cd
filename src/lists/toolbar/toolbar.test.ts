/*
 * Plays the list toolbar and its filter pages, with the alert and the HTTP calls replaced. A host
 * screen stands for the list: a choice reaches it as an event and shows up in the parameters of
 * its next query. The filter pages are driven through their own functions, and `heard` collects
 * the events they send. The sort direction, the navigator and the opened organisation live in
 * `root`, so they are set again before each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, type EffectScope } from 'vue'
import { emit, on, type AppEvents } from '@/app/events'
import { createStack, type PageStack } from '@/app/stack'
import { layer, root } from '@/app/state'
import type { Lov } from '@/services/lov'
import { pageInfo, type PageInfo } from '@/services/page'
import { BasicListController, type ListScreen } from '../basic'
import { choiceController, orgFilterPickController, type ChoiceName, type FilterPage } from './filterPage'
import { chooseOrder, ListToolbarController, openFilter, type Sortable } from './listToolbar'

/**
 * `vi.mock` is moved above the imports, so the mocks that its factories use must be hoisted too.
 */
const told = vi.hoisted(() => ({ showAlert: vi.fn(), get: vi.fn() }))
vi.mock('@/app/alert', async (load) => ({ ...(await load<object>()), showAlert: told.showAlert }))
vi.mock('@/services/http', async (load) => ({ ...(await load<object>()), http: { get: told.get } }))

let scope: EffectScope
let stack: PageStack
beforeEach(() => {
  vi.resetAllMocks()
  // Hosts, filter pages and the listeners of `heard` are set up inside this scope, so that
  // stopping it ends their watchers before the next test.
  scope = effectScope(true)
  stack = createStack()
  root.user = { org_id: 'O1' } as typeof root.user
  Object.assign(root, { upSortFlag: false, downSortFlag: false, curFilterNavigtor: stack, filterOrgData: undefined })
})
afterEach(() => scope.stop())

function heard<E extends keyof AppEvents>(name: E): AppEvents[E][] {
  const payloads: AppEvents[E][] = []
  scope.run(() => on(name, (payload) => payloads.push(payload)))
  return payloads
}

interface Host extends ListScreen, Sortable {
  dealers: PageInfo<{ name: string }>
  dealer: object | undefined
}

const NAME = { name: '按名称排序', value: 'nameOrder' }
const UPDATED = { name: '按更新时间排序', value: 'updateOrder' }
const CREATED = { name: '按创建时间排序', value: 'createOrder' }

function host(): Host {
  const screen = layer<Host>(root)
  scope.run(() => {
    // The parameters must be there before the toolbar is attached, because it copies them as the
    // list's own.
    screen.dealers = pageInfo('/dealers', { acctType: 'Dealer' })
    BasicListController(screen, { currentDataVar: 'dealers', currentItemDataVar: 'dealer', currentsearchModel: 'dealers', ItemPagePath: 'html/dot/dot.item.main' })
    ListToolbarController(screen, 'dealers', { orderByItemInfo: [NAME, UPDATED, CREATED], filterItemInfo: ['按组织筛选'] })
  })
  // Can be set after the toolbar is attached, since `load` reads it anew with every choice.
  screen.security = 'team'
  return screen
}

/** The parameters of the latest query, without those of the paging. */
function asked(): object {
  const { currentCount, totalFlag, ...params } = told.get.mock.lastCall![1] as Record<string, unknown>
  expect([currentCount, totalFlag]).toEqual([0, false])
  return params
}

test('the same order again turns round, another begins ascending, the list\'s own has no direction', () => {
  told.get.mockResolvedValue({ success: true, result: [] })
  const screen = host()
  // The third `NAME` goes up again, because the second cleared `upSortFlag`. The first `UPDATED`
  // goes up although that flag is set, as the name differs; `CREATED` clears both flags and is
  // sent as `desc`.
  const directions = [NAME, NAME, NAME, UPDATED, UPDATED, CREATED, CREATED].map((entry) => {
    chooseOrder(screen, entry)
    expect(asked()).toMatchObject({ sortType: entry.value, sortDirection: root.upSortFlag ? 'asc' : 'desc' })
    return root.upSortFlag ? 'up' : root.downSortFlag ? 'down' : '-'
  })
  expect(directions).toEqual(['up', 'down', 'up', 'up', 'down', '-', '-'])
  expect(screen.currentSortValue).toBe('按创建时间排序')
})

test('every choice takes the place of the one before; the list\'s own parameters stay', () => {
  told.get.mockResolvedValue({ success: true, result: [] })
  host()
  const own = { acctType: 'Dealer', security: 'team' }
  emit('executeOrder', { currentsortvalue: NAME, upsortflag: true })
  emit('executeOrgFilter', { orgFilterList: 'O2,O3' })
  expect(asked()).toEqual({ ...own, filterType: 'orgFilter', filterParms: 'O2,O3' })
  emit('executeAddrFilter', { province: '江苏省', city: '南京市', county: '' })
  expect(asked()).toEqual({ ...own, filterType: 'addrFilter', filterParm1: '江苏省', filterParm2: '南京市', filterParm3: '' })
  // The text `0` is truthy, so a win rate of 0% is a real filter, unlike the empty text below,
  // which leaves just the list's own parameters.
  emit('optyRateFilter', { optyRateFilterVar: '0' })
  expect(asked()).toEqual({ ...own, filterType: 'optyRate', filterParm1: '0' })
  emit('optyRateFilter', { optyRateFilterVar: '' })
  expect(asked()).toEqual(own)
})

test('a late reply to an earlier choice leaves the rows of the newer one alone', async () => {
  const replies: ((name: string) => void)[] = []
  // Each call leaves its resolver in `replies`, so the test can answer the second query before the
  // first.
  told.get.mockImplementation(() => new Promise((resolve) => replies.push((name) => resolve({ success: true, result: [{ name }] }))))
  const screen = host()
  chooseOrder(screen, NAME)
  chooseOrder(screen, UPDATED)
  replies[1]!('new')
  replies[0]!('old')
  await vi.waitFor(() => expect(screen.dealers.list).toEqual([{ name: 'new' }]))
  // Gives the old reply a turn to arrive; without this wait the last check could run before it had
  // any effect.
  await new Promise((resolve) => setTimeout(resolve))
  expect(screen.dealers.list).toEqual([{ name: 'new' }])
})

async function organisations(): Promise<FilterPage> {
  const screen = layer<FilterPage>(root)
  scope.run(() => orgFilterPickController(screen))
  await vi.waitFor(() => expect(screen.entries).toHaveLength(3))
  return screen
}

test('organisations are marked one by one or all, and opened with their mark', async () => {
  const orgs = [['O2', 0], ['O3', 2], ['O4', 0]].map(([id, cnt]) => ({ id, orgName: `${id}部`, cnt }))
  told.get.mockResolvedValue({ success: true, result: orgs })
  const lists = heard('executeOrgFilter')
  openFilter('按组织筛选', stack)
  const screen = await organisations()
  expect(asked()).toEqual({ currentid: 'O1' })
  // With nothing marked the alert is shown and the filter page stays on the stack.
  screen.confirm()
  expect([told.showAlert.mock.lastCall, stack.pages.length, lists]).toEqual([['您还没有选择任何组织!'], 1, []])

  screen.markAll()
  screen.mark('O4')
  expect(screen.isAllMarked()).toBe(false)
  // `O3` is still marked when it is opened, which sets `selectFlag`, so the page below marks its
  // entries once they have loaded.
  screen.open(screen.entries[1]!)
  expect(screen.orgFilterNavigator.pages.map(({ path }) => path)).toEqual(['html/menu/subOrgFilter'])
  const below = await organisations()
  expect(asked()).toEqual({ currentid: 'O1', parentid: 'O3' })
  expect(below.isAllMarked()).toBe(true)

  // Off and on again puts `O2` behind `O3` among the marks; `confirm` goes by the order of the
  // entries and still sends `O2,O3`.
  screen.mark('O2')
  screen.mark('O2')
  screen.confirm()
  expect([stack.pages.length, lists]).toEqual([0, [{ orgFilterList: 'O2,O3' }]])
})

function choices(name: ChoiceName): FilterPage {
  // `confirm` pops a page, so one has to be on the stack.
  stack.pushPath(`html/menu/${name}`)
  const screen = layer<FilterPage>(root)
  scope.run(() => choiceController(screen, name))
  return screen
}

test('one value narrows the opportunities, all of them narrow nothing; a value list remembers its mark', async () => {
  const lov = (val: string) => ({ type: 'OPTY_STATUS', val, name: `${val}!` }) as Lov
  root.lov = { OPTY_STATUS: [lov('New'), lov('Won')] }
  const states = heard('optyStatusFilter')
  let screen = choices('opty.state')
  screen.mark('New')
  screen.mark('Won')
  screen.confirm()
  screen = choices('opty.state')
  expect(screen.marked).toEqual(['Won'])
  screen.markAll()
  screen.confirm()
  expect(states).toEqual([{ optyStatusFilterVar: 'Won' }, { optyStatusFilterVar: '' }])
  // The marks were kept under the old array, so the new one starts without them.
  root.lov = { OPTY_STATUS: [lov('New')] }
  expect(choices('opty.state').marked).toEqual([])

  const rates = heard('optyRateFilter')
  screen = choices('win.rate')
  expect(screen.entries[0]).toEqual({ value: '0', text: '0%' })
  screen.mark('0')
  screen.confirm()
  expect(rates).toEqual([{ optyRateFilterVar: '0' }])
  // Win rates come from no value list, so nothing was remembered and `confirm` has nothing to
  // send.
  screen = choices('win.rate')
  screen.confirm()
  expect(told.showAlert.mock.lastCall).toEqual(['请选择赢单率 !'])
})
