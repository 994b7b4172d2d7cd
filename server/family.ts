import { randomBytes } from 'node:crypto'
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify'
import type { Clock } from './clock.ts'
import { Answer, beside, envelope, refuse } from './envelope.ts'
import { claim, inScope, type Ownership, type User } from './scope.ts'
import type { Sessions } from './session.ts'
import type { Row, Store } from './store.ts'

/** One request, as the rules of a family see it. */
export interface Call {
  store: Store
  clock: Clock
  sessions: Sessions
  user: User
  /** Query parameters as texts; a repeated one is joined by commas. */
  params: Record<string, string>
  body: Row
  request: FastifyRequest
  reply: FastifyReply
}

type Rule = (call: Call) => unknown
type Test = (row: Row, value: string, call: Call) => boolean

/** Which records a path answers with. */
export interface Selection {
  kind: string
  /** Parameters that filter by the field of the same name. */
  match?: string[]
  /** Other parameters: the field they filter by, or a test. */
  filters?: Record<string, string | Test>
  /** A condition that always holds. */
  where?: (row: Row, call: Call) => boolean
  /** Fields in which `searchText` looks. */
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

export interface SaveOptions {
  kind: string
  /** Only records within the user's reach can be overwritten. */
  scope?: true | Ownership
  /** Refuses or completes the record before it is stored; `old` is missing for a new one. */
  check?: (row: Row, call: Call, old?: Row) => void
  after?: (row: Row, call: Call, old?: Row) => void
}

export type Family = (api: Api) => void

export const newId = () => randomBytes(8).toString('hex')

/** Registers the paths of the record families below `/action`. */
export class Api {
  constructor(
    private readonly app: FastifyInstance,
    private readonly call: (request: FastifyRequest, reply: FastifyReply) => Call,
  ) {}

  get(path: string | string[], rule: Rule): void {
    this.on('GET', path, rule)
  }

  post(path: string | string[], rule: Rule): void {
    this.on('POST', path, rule)
  }

  put(path: string, rule: Rule): void {
    this.on('PUT', path, rule)
  }

  /** A paged list. */
  list(path: string | string[], options: ListOptions): void {
    this.get(path, (call) => page(select(options, call), options, call))
  }

  /** All records at once. */
  all(path: string | string[], options: Selection): void {
    this.get(path, (call) => shown(select(options, call), options, call))
  }

  /** One record by `id`. */
  one(path: string | string[], options: Pick<Selection, 'kind' | 'scope' | 'map'>): void {
    this.get(path, (call) => {
      const row = call.store.get(options.kind, call.params.id)
      if (!row || !reaches(options.scope, call)(row)) return refuse('记录不存在或无权查看')
      return shown([row], options, call)[0]
    })
  }

  /** Inserts or updates the record of the body, or each record of a list. */
  save(path: string | string[], options: SaveOptions): void {
    this.post(path, (call) =>
      call.store.transaction(() =>
        Array.isArray(call.body) ? call.body.map((row: Row) => save(row, options, call)) : save(call.body, options, call),
      ),
    )
  }

  /** Deletes by `id`, sent as a parameter or in the body. Deleting twice is no error. */
  remove(path: string | string[], options: Pick<SaveOptions, 'kind' | 'scope'> & { check?: (row: Row, call: Call) => void }): void {
    const rule: Rule = (call) => {
      const row = call.store.get(options.kind, call.params.id ?? call.body.id)
      if (!row) return
      if (!reaches(options.scope, call)(row)) refuse('无权删除该记录')
      options.check?.(row, call)
      call.store.remove(options.kind, row.id)
    }
    this.get(path, rule)
    this.post(path, rule)
  }

  private on(method: 'GET' | 'POST' | 'PUT', path: string | string[], rule: Rule): void {
    for (const url of [path].flat()) {
      this.app.route({ method, url, handler: async (request, reply) => envelope(await rule(this.call(request, reply))) })
    }
  }
}

const reaches = (scope: true | Ownership | undefined, call: Call, asked = '') =>
  scope ? inScope(call.store, call.user, asked, scope === true ? {} : scope) : () => true

/** The records a request asks for, in order. */
export function select(options: Selection, call: Call): Row[] {
  const { params } = call
  const tests = [reaches(options.scope, call, params.security || params.securityModel)]
  if (options.where) tests.push((row) => options.where!(row, call))

  const filters = { ...Object.fromEntries((options.match ?? []).map((name) => [name, name])), ...options.filters }
  for (const [name, filter] of Object.entries(filters)) {
    const value = params[name]
    if (!value) continue
    if (typeof filter === 'function') tests.push((row) => filter(row, value, call))
    // A null travels as text and means that nothing was chosen.
    else if (value !== 'null') tests.push((row) => String(row[filter] ?? '') === value)
  }

  const text = params.searchText?.trim().toLowerCase()
  if (text && text !== 'null' && options.search) {
    const fields = options.search
    tests.push((row) => fields.some((field) => String(row[field] ?? '').toLowerCase().includes(text)))
  }

  const rows = call.store.list(options.kind).filter((row) => tests.every((test) => test(row)))
  return options.sort ? sorted(rows, options.sort) : rows.reverse()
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

const shown = (rows: Row[], { map }: Pick<Selection, 'map'>, call: Call): object[] =>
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

function save(sent: Row, options: SaveOptions, call: Call): Row {
  const { store, user, clock } = call
  const id = sent.id ? String(sent.id) : newId()
  const old = store.get(options.kind, id)
  if (old && !reaches(options.scope, call)(old)) refuse('无权修改该记录')
  const row: Row = {
    ...claim(user, options.scope === true ? {} : options.scope),
    ...old,
    ...sent,
    id,
    // What the server itself knows is never taken from the client.
    created: old ? old.created : clock.text(),
    createdBy: old ? old.createdBy : user.id,
    lastUpdated: clock.text(),
    lastUpdatedBy: user.id,
  }
  delete row.dataOperationType
  delete row.isNew
  delete row.pageSize
  options.check?.(row, call, old)
  if (!reaches(options.scope, call)(row)) refuse('无权为他人保存该记录')
  store.put(options.kind, row)
  options.after?.(row, call, old)
  return row
}
