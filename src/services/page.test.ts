import { beforeEach, expect, test, vi } from 'vitest'
import { emit } from '@/app/events'
import { HttpFailure, type Envelope } from './http'
import { pageInfo, queryInto, queryNextPageInfo, queryPageInfo, queryWholeList, spliceOne, type PageInfo } from './page'
import { waitMask } from './waitMask'

interface Row {
  id: number
  pageSize: number
}
type Reply = Partial<Envelope<Row[]>>
type Get = (url: string, params: Record<string, unknown>, options: { signal: AbortSignal }) => Promise<Reply>

const { get, showAlert } = vi.hoisted(() => ({ get: vi.fn<Get>(), showAlert: vi.fn() }))
vi.mock('@/app/alert', () => ({ showAlert }))
vi.mock('./http', async (load) => ({ ...(await load<object>()), http: { get } }))

beforeEach(() => vi.resetAllMocks())

const rows = (count: number, from = 0): Row[] => Array.from({ length: count }, (_, i) => ({ id: from + i, pageSize: 20 }))
const page = (count: number, more: Reply = {}): Reply => ({ success: true, result: rows(count), ...more })
const settled = () => new Promise((resolve) => setTimeout(resolve))
const sent = () => get.mock.lastCall![1]
const figures = ({ list, currentCount, count, endMessage }: PageInfo<Row>) => [list.length, currentCount, count, endMessage]

/** A list after the given replies to its first and further pages. */
async function loaded(replies: Reply[], given: Partial<PageInfo<Row>> = {}): Promise<PageInfo<Row>> {
  let state = { ...pageInfo<Row>('/rows'), ...given }
  for (const [i, reply] of replies.entries()) {
    get.mockResolvedValueOnce(reply)
    state = i ? queryNextPageInfo(state) : queryPageInfo(state)
    await settled()
  }
  return state
}

test.each<[string, Reply[], unknown[]]>([
  ['nothing', [page(0)], [0, 0, '0', '无记录']],
  ['no result at all', [{ success: true }], [0, 0, '0', '无记录']],
  ['a short page', [page(7)], [7, 7, '7', '7 of 7, 已经加载完毕']],
  ['a full page', [page(20)], [20, 20, '20+', '20 of 20+, 点击加载更多...']],
  ['more than a page, from a list without pages', [page(35)], [35, 35, '35', '35 of 35, 已经加载完毕']],
  ['a full and a short page', [page(20), page(7)], [27, 27, '27', '27 of 27, 已经加载完毕']],
  ['a full and an empty page', [page(20), page(0)], [20, 20, '20', '20 of 20, 已经加载完毕']],
  ['a refused further page', [page(20), { success: false }], [20, 20, '20+', '20 of 20+, 加载更多数据失败，请稍后重试...']],
])('%s', async (_name, replies, expected) => {
  expect(figures(await loaded(replies))).toEqual(expected)
})

test('a total that the screen asked for stays until all rows are there', async () => {
  const state = await loaded([page(20, { count: 27 }), page(7)], { totalFlag: true, params: { totalFlag: false } })
  expect(figures(state)).toEqual([27, 27, '27', '27 of 27, 已经加载完毕'])
  expect(sent()).toEqual({ currentCount: 20, totalFlag: true })
})

test('a whole list loads its pages by itself, until it is asked for anew', async () => {
  let state!: PageInfo<Row>
  const load = () => queryWholeList(pageInfo<Row>('/rows'), (now) => (state = now))
  get.mockResolvedValueOnce(page(20)).mockResolvedValueOnce(page(20)).mockResolvedValueOnce(page(3))
  load()
  await settled()
  expect([...figures(state), sent().currentCount]).toEqual([43, 43, '43', '43 of 43, 已经加载完毕', 40])

  get.mockResolvedValueOnce(page(20)).mockResolvedValue(page(1))
  load()
  queryPageInfo(state)
  await settled()
  expect(get).toHaveBeenCalledTimes(5)
})

test('a further page is asked for only where there can be one', async () => {
  const empty = await loaded([page(0)])
  const complete = await loaded([page(7)])
  const requests = get.mock.calls.length
  expect([queryNextPageInfo(empty), queryNextPageInfo(complete)]).toEqual([empty, complete])
  get.mockReturnValue(new Promise(() => {}))
  const loading = queryPageInfo(complete)
  expect(queryNextPageInfo(loading)).toBe(loading)
  expect(get).toHaveBeenCalledTimes(requests + 1)
  // A list that was never loaded begins with its first rows.
  queryNextPageInfo({ url: '/rows' })
  expect(sent()).toMatchObject({ currentCount: 0 })
})

test('while the first page loads, neither rows nor footer of the list before are shown', async () => {
  const before = await loaded([page(7)])
  get.mockReturnValue(new Promise(() => {}))
  const state = queryPageInfo(before)
  expect([before.list, state.list, state.endMessage, state.isLoadingFlag]).toEqual([[], [], '', true])
})

test('filters travel as JSON text, a missing one not at all', async () => {
  await loaded([page(0)], { params: { ids: ['a'], area: null, name: '城西', none: undefined } })
  expect(sent()).toEqual({ ids: '["a"]', area: 'null', name: '城西', none: undefined, currentCount: 0, totalFlag: false })
})

const failure = (data?: object) => new HttpFailure({ method: 'GET', url: '' }, 500, '', data)

test.each([
  ['first', 0, failure(), '错误：请求失败,请稍后重试!', [0, 0, '0', '无记录']],
  ['first', 0, failure({ message: '系统维护中' }), '系统维护中', [0, 0, '0', '无记录']],
  ['next', 1, failure(), '错误：请求失败,请稍后重试!', [20, 20, '20+', '20 of 20+, 加载更多数据失败，请稍后重试...']],
])('the %s page gets no answer', async (_page, more, error, text, expected) => {
  const before = await loaded([page(20)])
  get.mockRejectedValueOnce(error)
  const state = more ? queryNextPageInfo(before) : queryPageInfo(before)
  await settled()
  expect(figures(state)).toEqual(expected)
  expect(state.hasFailed).toBe(!more)
  expect(showAlert.mock.calls).toEqual([[text]])
  expect(waitMask.visible).toBe(false)
  expect((await loaded([page(0)], state)).hasFailed).toBe(false)
})

test('giving up ends the latest query without a word and leaves the others and later failures alone', async () => {
  const untilAborted: Get = (_url, _params, { signal }) =>
    new Promise((_resolve, reject) =>
      signal.addEventListener('abort', () => reject(new HttpFailure({ method: 'GET', url: '' }, 0, '', undefined, true))),
    )
  const full = await loaded([page(20)])
  let answer = (_reply: Reply) => {}
  get.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
  const older = queryPageInfo(pageInfo<Row>('/older'))
  get.mockImplementationOnce(untilAborted)
  const newer = queryNextPageInfo(full)
  emit('cancelAllExec', '')
  answer(page(7))
  await settled()
  expect(figures(newer)).toEqual([20, 20, '20+', '20 of 20+, 点击加载更多...'])
  expect(older.count).toBe('7')
  expect(showAlert).not.toHaveBeenCalled()

  emit('cancelAllExec', '')
  get.mockRejectedValueOnce(failure())
  queryPageInfo(older)
  await settled()
  expect(showAlert).toHaveBeenCalledOnce()
})

test('the late answer to an earlier search does not act for the list', async () => {
  const answers: ((reply: Reply) => void)[] = []
  get.mockImplementation(() => new Promise((resolve) => answers.push(resolve)))
  const [early, late] = [vi.fn(), vi.fn()]
  const first = queryPageInfo(pageInfo<Row>('/rows', { searchText: '城' }), early)
  const second = queryPageInfo(first, late)
  answers[1]!(page(3))
  answers[0]!({ success: false, message: 'late refusal' })
  await settled()
  expect(second.count).toBe('3')
  expect(early).not.toHaveBeenCalled()
  expect(late).toHaveBeenCalledExactlyOnceWith(second)
  expect(showAlert).not.toHaveBeenCalled()
})

test('a new question for the same place supersedes the one before; what the screen below shows is its own', async () => {
  const answers: ((reply: Reply) => void)[] = []
  get.mockImplementation(() => new Promise((resolve) => answers.push(resolve)))
  const [below, early, late] = [vi.fn(), vi.fn(), vi.fn()]
  const under: { rows?: PageInfo<Row> } = {}
  const screen = Object.create(under) as typeof under
  queryInto(under, 'rows', pageInfo('/rows'), below)
  queryInto(screen, 'rows', pageInfo('/rows', { year: 2023 }), early)
  queryInto(screen, 'rows', pageInfo('/rows', { year: 2024 }), late)
  for (const answer of answers.reverse()) answer(page(2))
  await settled()
  expect([below, early, late].map(({ mock }) => mock.calls.length)).toEqual([1, 0, 1])
})

test.each([
  [15, '3', [14, 14, '14', '14 of 14, 已经加载完毕']],
  [20, 3, [19, 19, '20+', '19 of 20+, 点击加载更多...']],
  [1, 0, [0, 0, '0', '无记录']],
  [7, 99, [7, 7, '7', '7 of 7, 已经加载完毕']],
])('of %d rows the one with the id %j is taken away', async (count, id, expected) => {
  const state = await loaded([page(count)])
  expect(spliceOne(state, id)).toBe(state)
  expect(figures(state)).toEqual(expected)
})

test('a list without address says so and asks nothing', () => {
  queryPageInfo({ url: '' })
  expect(showAlert.mock.calls).toEqual([['查询URL不能为空，请重试!']])
  expect(get).not.toHaveBeenCalled()
})
