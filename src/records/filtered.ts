import { reactive } from 'vue'
import { pageInfo, queryNextPageInfo, queryInto, type PageInfo } from '@/services/page'

/** Records that a form of filters finds, in a table or in rows. */
interface FilteredList<Row extends object, Query extends object> {
  path: string
  /** The filters as they are at first and after "重置". */
  defaults(): Query
  /** Further parameters, such as the data scope. */
  params?(): object
  /** Asks only on "查询": the filters come first, in place of the rows. */
  waits?: true
  /** What a reset asks again; by default only a list that asks by itself. */
  resets?: 'query' | 'nothing'
  /** Rows that have just arrived. */
  arrived?(rows: Row[]): void
}

export interface Filtered<Row extends object, Query extends object> {
  query: Query
  list: PageInfo<Row>
  /** The rows are on show, not the filters alone. */
  isOpen: boolean
  /** Loads the first page with the filters as they are. */
  find(): void
  more(): void
  reset(): void
  /** From the rows back to the filters; false where there are none to go back from. */
  back(): boolean
}

/**
 * The state of such a list, for the screen to hold and `FilteredRows` to show:
 *
 *     screen.orders = filteredList(PURCHASES)
 */
export function filteredList<Row extends object, Query extends object>(kind: FilteredList<Row, Query>): Filtered<Row, Query> {
  const { path, defaults, params, waits, resets = waits ? 'nothing' : 'query', arrived } = kind
  /** Rows of a further page are new, those before them are not. */
  const came = (from: number) => ({ list }: PageInfo<Row>) => arrived?.(list.slice(from))
  const state = reactive({
    query: defaults(),
    list: pageInfo<Row>(path),
    isOpen: !waits,
    find() {
      state.isOpen = true
      queryInto(state, 'list', pageInfo<Row>(path, { ...(state.query as object), ...params?.() }), came(0))
    },
    more: () => void (state.list = queryNextPageInfo(state.list, came(state.list.list.length))),
    reset() {
      state.query = defaults()
      if (resets === 'query') state.find()
    },
    back() {
      const leads = Boolean(waits) && state.isOpen
      if (leads) state.isOpen = false
      return leads
    },
  }) as Filtered<Row, Query>
  if (!waits) state.find()
  return state
}
