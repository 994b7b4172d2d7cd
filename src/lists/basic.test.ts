/*
 * Drives the list and item controllers against a mocked `get`, so what a list asks the server for
 * can be read from the arguments of the last call. `openList` lays a list screen over `root` or
 * over another list, and `openItem` lays an item screen over a list, whose fields it can then
 * read. Searches and view changes come in as events, as they do from the header. The tests share
 * one `root` and one effect scope, which are set up before each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, type EffectScope } from 'vue'
import { emit } from '@/app/events'
import { createStack } from '@/app/stack'
import { layer, root } from '@/app/state'
import type { MenuItem } from '@/services/auth'
import { pageInfo, type PageInfo } from '@/services/page'
import { BasicItemController, BasicListController, type ItemScreen, type ListScreen } from './basic'

/**
 * `vi.mock` is moved above the imports, so the function its factory uses has to be hoisted with
 * it.
 */
const { get } = vi.hoisted(() => ({ get: vi.fn() }))
vi.mock('@/services/http', async (load) => ({ ...(await load<object>()), http: { get } }))

interface Credit {
  id: string
  amount?: number
}
interface CreditList extends ListScreen {
  creditPageInfo: PageInfo<Credit>
  creditItem: Credit | undefined
}

/**
 * The order numbers contradict the order of the array on purpose: the first entry, with number 2,
 * has to win.
 */
const views = [
  { name: '下属', securityMode: 'subOrg', orderNum: 2 },
  { name: '我的', securityMode: 'my', orderNum: 1 },
]

let scope: EffectScope
// The reset also empties the record of calls, so that a test can count its own from zero.
beforeEach(() => {
  scope = effectScope(true)
  get.mockReset().mockResolvedValue({ success: true, result: [{ id: 'A' }] })
  // Has to be there before a list is opened: the controller reads the menu item once, while it is
  // set up.
  root.currentMenu = { name: '信用申请', securityMenuList: views } as MenuItem
})
afterEach(() => scope.stop())

function openList(title?: string, below: object = root): CreditList {
  const screen = layer<CreditList>(below)
  scope.run(() => {
    screen.creditPageInfo = pageInfo('/credits', { status: 'New' })
    BasicListController(screen, {
      currentDataVar: 'creditPageInfo',
      currentItemDataVar: 'creditItem',
      currentsearchModel: 'creditList',
      ItemPagePath: 'html/dot/dot.item.main',
      ...(title && { title }),
    })
    screen.initData()
  })
  return screen
}

/** The page of a row, over the list. */
function openItem(list: object, defaultItemInfo?: () => Credit) {
  const screen = layer<ItemScreen & Pick<CreditList, 'creditItem'>>(list)
  scope.run(() => BasicItemController(screen, { currentItemDataVar: 'creditItem', ...(defaultItemInfo && { defaultItemInfo }) }))
  return screen
}

const asked = () => {
  const { searchText, security, status } = get.mock.lastCall![1]
  return { searchText, security, status }
}

// Without a menu item there is no view to choose, so both fields stay undefined.
test.each([
  [{ name: '信用申请', securityMenuList: views }, '下属', 'subOrg', 2],
  [{ name: '信用申请', securityMenuList: [] }, '我的信用申请', 'my', 1],
  [undefined, undefined, undefined, 0],
])('the list of %j begins with the view %s', (item, currentvalue, security, count) => {
  root.currentMenu = item as MenuItem | undefined
  const screen = openList()
  expect([screen.currentvalue, screen.security, screen.CURRENT_TOP_SHOW.length]).toEqual([currentvalue, security, count])
})

test('a list with a title of its own has no views, and leaves those of the list below it alone', () => {
  const below = openList()
  const screen = openList('公告', below)
  expect([screen.currentvalue, screen.security, screen.CURRENT_TOP_SHOW]).toEqual(['公告', '', []])
  // Both lists go by the name `creditList`. The upper one ignores the event because it offers no
  // view of that value.
  emit('headertabselect', { topmode: 'creditList', topvalue: '我的' })
  expect([below.CURRENT_TOP_SHOW.length, below.currentvalue, screen.currentvalue]).toEqual([2, '我的', '公告'])
})

test('what a list is narrowed by for the time being ends with a search or another view', () => {
  const screen = openList()
  const filters = () => get.mock.lastCall![1] as Record<string, unknown>
  screen.narrow({ month: '2024-03' })
  screen.narrow({ year: '2024' })
  // The second call first puts `month` back to what it was before the first, which is undefined,
  // and then sets `year`.
  expect([filters().month, filters().year]).toEqual([undefined, '2024'])
  screen.reload()
  expect(filters().year).toBe('2024')
  emit('runsearch', { model: 'creditList', searchText: '城西' })
  expect([filters().year, filters().searchText, filters().status]).toEqual([undefined, '城西', 'New'])
})

test('a search keeps view and filters, another view clears the search, and other lists are not meant', () => {
  const screen = openList()
  expect(asked()).toEqual({ searchText: '', security: 'subOrg', status: 'New' })
  emit('runsearch', { model: 'creditList', searchText: '城西' })
  expect(asked()).toEqual({ searchText: '城西', security: 'subOrg', status: 'New' })

  emit('runsearch', { model: 'dotList', searchText: '城东' })
  emit('headertabselect', { topmode: 'dotList', topvalue: '我的' })
  emit('headertabselect', { topmode: 'creditList', topvalue: '没有的' })
  // One call from opening and one from the search; the three events after it ask for nothing.
  expect(get).toHaveBeenCalledTimes(2)

  emit('headertabselect', { topmode: 'creditList', topvalue: '我的' })
  expect(asked()).toEqual({ searchText: '', security: 'my', status: 'New' })
  expect(screen.currentvalue).toBe('我的')
})

test('a record opened from the list is the list\'s own, a new one is made by its page', async () => {
  const list = openList()
  // Rows arrive asynchronously, and the next step needs the first one.
  await vi.waitFor(() => expect(list.creditPageInfo.list).toHaveLength(1))
  const stack = createStack()
  list.gotoItemPage(stack, list.creditPageInfo.list[0]!)
  // The default is not used, since the list has passed on a record. The amount is written to the
  // row itself.
  openItem(list, () => ({ id: 'NEW' })).creditItem!.amount = 500
  expect(list.creditPageInfo.list[0]).toEqual({ id: 'A', amount: 500 })

  list.newItemPage(stack)
  expect(openItem(list).creditItem).toBeUndefined()
  expect(openItem(list, () => ({ id: 'NEW' })).creditItem).toEqual({ id: 'NEW' })
  // The new record was set on the layer of the item screen, so the list below doesn't see it.
  expect(list.creditItem).toBeUndefined()
  expect(stack.pages.map(({ path }) => path)).toEqual(['html/dot/dot.item.main', 'html/dot/dot.item.main'])
})

test('whether a record can be edited is for its own screen to say', () => {
  const list = openList()
  const closed = layer<ItemScreen & { creditItem: Credit }>(list)
  closed.ItemPageIsReadOnly = true
  scope.run(() => BasicItemController(closed, { currentItemDataVar: 'creditItem' }))
  expect(closed.ItemPageIsReadOnly).toBe(true)
  // This screen lies over `closed` and would read true from it; only a flag of its own counts, so
  // it gets false.
  expect(openItem(closed).ItemPageIsReadOnly).toBe(false)
})
