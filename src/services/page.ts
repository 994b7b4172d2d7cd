import { reactive, toRaw } from 'vue'
import { showAlert } from '@/app/alert'
import { on } from '@/app/events'
import { formatRequest, reasonOf } from '@/app/helpers'
import { apiUrl, http, HttpFailure } from './http'
import { hideWaitModal, showWaitModal } from './waitMask'

/** A list on a screen. Only the functions below fill it; the screen keeps the state they return. */
export interface PageInfo<Row> {
  url: string
  /** The screen's filters. */
  params: Record<string, unknown>
  list: Row[]
  /** "0", the exact number of rows, or the rows loaded and "+" while more may come. */
  count: string
  /** Rows loaded: the offset of the next request. */
  currentCount: number
  /** Ask the server for the total. */
  totalFlag: boolean
  isLoadingFlag: boolean
  /** The list's footer. */
  endMessage: string
  /** The first page could not be loaded: that there are no rows says nothing about the records. */
  hasFailed: boolean
  /** Further pages come by themselves while the user scrolls, and no mask holds him meanwhile. */
  scrolls?: true
}

type Query<Row> = Partial<PageInfo<Row>>
type AfterLoad<Row> = (state: PageInfo<Row>) => void
type RowOf<List> = NonNullable<List> extends PageInfo<infer Row> ? Row : never

/** A list that nothing was asked for yet. */
export const pageInfo = <Row>(path: string, params: Record<string, unknown> = {}): PageInfo<Row> => ({
  url: apiUrl(path),
  params,
  list: [],
  count: '0',
  currentCount: 0,
  totalFlag: false,
  isLoadingFlag: false,
  endMessage: '',
  hasFailed: false,
})

/** A search without a hit: to ask for the same again would help nobody. */
export const foundNothing = ({ params, list, isLoadingFlag, hasFailed }: PageInfo<unknown>): boolean =>
  Boolean(params.searchText) && !list.length && !isLoadingFlag && !hasFailed

const NO_ROWS = '无记录'

/** What `ListFooter` is told of rows that come all at once. */
export type LoadState = Pick<PageInfo<unknown>, 'isLoadingFlag' | 'endMessage' | 'hasFailed'>
export const LOADING: LoadState = { isLoadingFlag: true, endMessage: '', hasFailed: false }
export const loaded = (hasFailed: boolean): LoadState => ({ isLoadingFlag: false, endMessage: NO_ROWS, hasFailed })
const NO_URL = '查询URL不能为空，请重试!'
const FAILED = '错误：请求失败,请稍后重试!'

/** States whose screen has asked anew since: a late reply must not act for them. */
const superseded = new WeakSet<object>()
/** Longer than the mask holds the screen: a late reply still fills its list. */
const PATIENCE = 300_000
let latest: AbortController | undefined
on('cancelAllExec', () => latest?.abort())

/** Loads the first page. The returned state is empty at first and fills when the rows arrive. */
export function queryPageInfo<Row>(given: Query<Row>, successFun?: AfterLoad<Row>): PageInfo<Row> {
  superseded.add(toRaw(given))
  given.list = []
  const state = copyOf(given, 0)
  Object.assign(state, { endMessage: '', hasFailed: false })
  const failed = () => {
    // Figures of the rows before would let "more" start behind rows that are gone.
    Object.assign(state, { count: '0', currentCount: 0, endMessage: NO_ROWS, hasFailed: true })
  }
  return load(state, successFun, {
    rows: (rows, total) => begin(state, rows, total),
    refused(message) {
      failed()
      showAlert(message)
    },
    failed,
    cancelled: failed,
  })
}

/**
 * Loads the first page into the field by which a screen shows the list. Use it where the question is a new one each
 * time: what the field showed before is superseded, and a late answer to it does nothing.
 */
export function queryInto<Screen extends object, Field extends keyof Screen>(
  screen: Screen,
  field: Field,
  given: Query<RowOf<Screen[Field]>>,
  successFun?: AfterLoad<RowOf<Screen[Field]>>,
): void {
  const shown = screen[field] as object | undefined
  // A field of the screen below is that one's affair.
  if (shown && Object.hasOwn(screen, field)) superseded.add(toRaw(shown))
  screen[field] = queryPageInfo(given, successFun) as Screen[Field]
}

function begin<Row>(state: PageInfo<Row>, rows: Row[], total?: number): void {
  state.list = rows
  state.hasFailed = false
  state.currentCount = rows.length
  state.count = state.totalFlag ? String(total ?? rows.length) : countOf(state, rows.length === pageSizeOf(rows))
}

/** Appends the next page; answers the given state itself where there is nothing to load. */
export function queryNextPageInfo<Row>(given: Query<Row>, successFun?: AfterLoad<Row>): PageInfo<Row> {
  if (given.isLoadingFlag || (given.currentCount ?? 0) >= Number(given.count ?? NaN)) return given as PageInfo<Row>
  superseded.add(toRaw(given))
  const state = copyOf(given, given.currentCount ?? 0)
  const failed = () => (state.endMessage = footer(state, ', 加载更多数据失败，请稍后重试...'))
  if (state.url) state.endMessage = '正在加载更多数据...'
  return load(state, successFun, {
    rows(rows) {
      state.list = toRaw(state.list).concat(rows)
      state.currentCount = state.list.length
      if (!state.totalFlag) state.count = countOf(state, rows.length >= pageSizeOf(state.list))
    },
    refused() {
      failed()
      showAlert('获取数据失败!')
    },
    failed,
    cancelled: () => (state.endMessage = footer(state, ', 点击加载更多...')),
  }, !state.scrolls)
}

/** Loads all pages, one after the other, where a part of the list would mislead. `show` gets each state that fills, `done` the last one. */
export function queryWholeList<Row>(given: Query<Row>, show: (state: PageInfo<Row>) => void, done?: AfterLoad<Row>): void {
  show(queryPageInfo(given, (state) => queryRest(state, show, done)))
}

/** The same for a list of which some pages are there. */
export function queryRest<Row>(state: PageInfo<Row>, show: (state: PageInfo<Row>) => void, done?: AfterLoad<Row>): void {
  if (hasMore(state)) show(queryNextPageInfo(state, (now) => queryRest(now, show, done)))
  else done?.(state)
}

export const hasMore = ({ count }: Pick<PageInfo<unknown>, 'count'>): boolean => count.endsWith('+')

/** Fills a list with rows that the phone keeps itself, all at once. Those that it shows stay until the new ones are there. */
export async function queryStored<Row>(state: PageInfo<Row>, read: () => Promise<Row[]>): Promise<void> {
  state.isLoadingFlag = true
  try {
    const list = await read()
    const { length } = list
    const endMessage = length ? `${length}条 ,加载完毕` : NO_ROWS
    Object.assign(state, { list, count: String(length), currentCount: length, endMessage, hasFailed: false })
  } catch (failure) {
    if (!state.list.length) Object.assign(state, { endMessage: NO_ROWS, hasFailed: true })
    showAlert(reasonOf(failure))
  } finally {
    state.isLoadingFlag = false
  }
}

/** Takes a deleted row off its list. */
export function spliceOne<Row>(state: PageInfo<Row>, id: unknown): PageInfo<Row> {
  const at = state.list.findIndex((row) => String((row as { id?: unknown }).id) === String(id))
  if (at < 0) return state
  state.list.splice(at, 1)
  state.currentCount--
  // An exact number goes down with the row, or the footer would offer rows that don't exist.
  state.count = state.count.endsWith('+') ? state.count : String(Math.max(0, Number(state.count) - 1))
  state.endMessage = endMessage(state)
  return state
}

function copyOf<Row>(given: Query<Row>, offset: number): PageInfo<Row> {
  const state: PageInfo<Row> = { ...pageInfo<Row>(''), ...toRaw(given) }
  state.params = formatRequest({ ...toRaw(state.params), currentCount: offset, totalFlag: state.totalFlag })
  return reactive(state) as PageInfo<Row>
}

interface Outcome<Row> {
  rows(rows: Row[], total?: number): void
  refused(message?: string): void
  failed(): void
  cancelled(): void
}

function load<Row>(state: PageInfo<Row>, successFun: AfterLoad<Row> | undefined, then: Outcome<Row>, isMasked = true): PageInfo<Row> {
  if (!state.url) {
    showAlert(NO_URL)
    return state
  }
  state.isLoadingFlag = true
  const canceller = (latest = new AbortController())
  if (isMasked) showWaitModal(undefined, true)
  const ended = () => {
    state.isLoadingFlag = false
    if (isMasked) hideWaitModal()
  }
  http.get<Row[]>(state.url, state.params, { signal: canceller.signal, limit: PATIENCE }).then(
    (reply) => {
      ended()
      const isCurrent = !superseded.has(toRaw(state))
      if (!reply.success) {
        if (isCurrent) then.refused(reply.message)
        return
      }
      then.rows(reply.result ?? [], reply.count)
      state.endMessage = endMessage(state)
      if (isCurrent) successFun?.(state)
    },
    (failure: HttpFailure) => {
      ended()
      if (failure.aborted) return then.cancelled()
      then.failed()
      if (!superseded.has(toRaw(state))) showAlert(failure.message || FAILED)
    },
  )
  return state
}

/** Every row says how many make a page. */
const pageSizeOf = (rows: unknown[]) => Number((rows[0] as { pageSize?: unknown } | undefined)?.pageSize)

/** After a full page there may be more. */
const countOf = ({ list }: PageInfo<unknown>, isFull: boolean) => `${list.length}${isFull ? '+' : ''}`

const footer = (state: PageInfo<unknown>, suffix: string) => `${state.currentCount} of ${state.count}${suffix}`

function endMessage(state: PageInfo<unknown>): string {
  if (state.count === '0') return NO_ROWS
  const isPart = hasMore(state) || Number(state.count) > state.currentCount
  return footer(state, isPart ? ', 点击加载更多...' : ', 已经加载完毕')
}
