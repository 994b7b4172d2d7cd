import { entry } from './body.ts'
import type { Call } from './call.ts'
import { beside, type Answer } from './envelope.ts'
import type { Kind } from './kinds.ts'
import { inScope, orgsBelow, type Ownership } from './scope.ts'
import type { Row } from './store.ts'

type Test = (row: Row, value: string, call: Call) => boolean

/** Which records a path answers with. */
export interface Selection {
  kind: Kind
  /** Parameters that filter by the field of the same name. */
  match?: string[]
  /** Other parameters: the field they filter by, or a test. */
  filters?: Record<string, string | Test>
  /** A condition that always holds. */
  where?: (row: Row, call: Call) => boolean
  /** Fields in which `searchText` looks, the record's name first: the toolbar sorts by it. */
  search?: string[]
  /** The user sees only what his role permits, narrowed by `security`. */
  scope?: true | Ownership
  /** Field to sort by, '-' before it for descending. Without it the newest come first. */
  sort?: string
  map?: (row: Row, call: Call) => object
}

export interface ListOptions extends Selection {
  pageSize?: number
}

/** A null travels as text and means that nothing was chosen. */
const given = (value: string | undefined): value is string => Boolean(value) && value !== 'null'

export const reaches = (scope: true | Ownership | undefined, call: Call, asked = '') =>
  scope ? inScope(call.store, call.user, asked, scope === true ? undefined : scope) : () => true

/** The records a request asks for, in order. */
export function select(options: Selection, call: Call): Row[] {
  const { params } = call
  const tests = [reaches(options.scope, call, params.security || params.securityModel), ...toolbarFilter(options, call)]
  if (options.where) tests.push((row) => options.where!(row, call))

  const filters = { ...Object.fromEntries((options.match ?? []).map((name) => [name, name])), ...options.filters }
  for (const [name, filter] of Object.entries(filters)) {
    const value = params[name]
    if (!value) continue
    if (typeof filter === 'function') tests.push((row) => filter(row, value, call))
    else if (given(value)) tests.push((row) => String(row[filter] ?? '') === value)
  }

  const text = params.searchText?.trim().toLowerCase()
  if (given(text) && options.search) {
    const fields = options.search
    tests.push((row) => fields.some((field) => String(row[field] ?? '').toLowerCase().includes(text)))
  }

  const rows = call.store.list(options.kind).filter((row) => tests.every((test) => test(row)))
  return toolbarOrder(options.sort ? sorted(rows, options.sort) : rows.reverse(), options, call)
}

function sorted(rows: Row[], sort: string): Row[] {
  const descending = sort.startsWith('-')
  const field = descending ? sort.slice(1) : sort
  const before = descending ? 1 : -1
  return rows.sort((one, other) => {
    const a = one[field] ?? ''
    const b = other[field] ?? ''
    return a === b ? 0 : a < b ? before : -before
  })
}

/** Rows by what they have in a field. */
export function grouped(rows: Iterable<Row>, field: string): Map<unknown, Row[]> {
  const groups = new Map<unknown, Row[]>()
  for (const row of rows) {
    const group = groups.get(row[field])
    if (group) group.push(row)
    else groups.set(row[field], [row])
  }
  return groups
}

/** What the sort menu of a list can ask for. `createOrder` is missing: it means the list's own order. */
const ORDERS: Record<string, (row: Row, name: string) => unknown> = {
  nameOrder: (row, name) => row[name],
  updateOrder: (row) => row.lastUpdated ?? row.created,
  addressOrder: (row) => row.address,
  typeOrder: (row) => row.typeCd ?? row.acctType,
  gradeOrder: (row) => row.optyGrade,
}

/** Sorts Chinese as a reader expects it, by its sound. */
const collator = new Intl.Collator('zh', { numeric: true })

function toolbarOrder(rows: Row[], { search = [] }: Selection, { params }: Call): Row[] {
  const { sortType = '', sortDirection } = params
  const value = entry(ORDERS, sortType)
  if (!value) return rows
  const sign = sortDirection === 'desc' ? -1 : 1
  return rows
    .map((row) => ({ row, text: String(value(row, search[0] ?? '') ?? '') }))
    .sort((one, other) => sign * collator.compare(one.text, other.text))
    .map(({ row }) => row)
}

/** Filters of opportunities, with their fields. */
const OPTY_FILTERS: Record<string, string> = { optyStatus: 'status', optyRate: 'rate', optySource: 'source', optyArea: 'salesArea' }

/** The one filter that the toolbar of a list may have set. Other types are the list's own affair. */
function toolbarFilter({ scope }: Selection, { params, store }: Call): ((row: Row) => boolean)[] {
  const { filterType = '', filterParm1, filterParm2, filterParm3, filterParms } = params
  if (filterType === 'addrFilter') {
    const place = Object.entries({ province: filterParm1, city: filterParm2, district: filterParm3 }).filter(([, name]) => given(name))
    // What has no address of its own lies where its account does.
    const home = (row: Row) => (row.province ? row : (store.get('account', row.accntId ?? row.acctId) ?? row))
    return [(row) => place.every(([field, name]) => home(row)[field] === name)]
  }
  if (filterType === 'orgFilter' && given(filterParms)) {
    const orgs = new Set(filterParms.split(',').flatMap((id) => [...orgsBelow(store, id)]))
    const field = (typeof scope === 'object' && scope.org) || 'orgId'
    return [(row) => orgs.has(String(row[field]))]
  }
  const field = entry(OPTY_FILTERS, filterType)
  return field && given(filterParm1) ? [(row) => String(row[field] ?? '') === filterParm1] : []
}

export const shown = (rows: Row[], { map }: Pick<Selection, 'map'>, call: Call): object[] =>
  map ? rows.map((row) => map(row, call)) : rows

/** The part of the rows that the request asks for, each marked with the page size. */
export function page(rows: Row[], options: Pick<ListOptions, 'map' | 'pageSize'>, call: Call): Answer {
  const { params } = call
  const pageSize = whole(params.pageSize) || options.pageSize || 20
  const from = whole(params.currentCount)
  const part = shown(rows.slice(from, from + pageSize), options, call)
  return beside({
    result: part.map((row) => ({ ...row, pageSize })),
    ...(params.totalFlag === 'true' && { count: rows.length }),
  })
}

const whole = (text: string | undefined) => (/^\d+$/.test(text ?? '') ? Number(text) : 0)
