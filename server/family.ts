import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify'
import type { Clock } from './clock.ts'
import { envelope, refuse } from './envelope.ts'
import { linesOf, save, saveDocument, type DocumentOptions, type SaveOptions } from './saving.ts'
import type { User } from './scope.ts'
import { page, reaches, select, shown, type ListOptions, type Selection } from './selection.ts'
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

export type Family = (api: Api) => void

interface RemoveOptions extends Pick<SaveOptions, 'kind' | 'scope'>, Partial<Pick<DocumentOptions, 'lines'>> {
  check?: (row: Row, call: Call) => void
}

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

  /** Inserts or updates the head of the body with its lines. */
  saveDocument(path: string | string[], options: DocumentOptions): void {
    this.post(path, (call) => saveDocument(call.body, options, call))
  }

  /** The lines of a document, in the order in which they were entered; the parameter is named like their field. */
  lines(path: string | string[], { kind, scope, lines, map }: Pick<DocumentOptions, 'kind' | 'scope' | 'lines'> & Pick<Selection, 'map'>): void {
    this.get(path, (call) => {
      const head = call.store.get(kind, call.params[lines.head])
      return head && reaches(scope, call)(head) ? shown(linesOf(call.store, lines, head.id), { map }, call) : []
    })
  }

  /** Deletes by `id`, sent as a parameter or in the body, a document with its lines. Deleting twice is no error. */
  remove(path: string | string[], options: RemoveOptions): void {
    const rule: Rule = (call) => {
      const row = call.store.get(options.kind, call.params.id ?? call.body.id)
      if (!row) return
      if (!reaches(options.scope, call)(row)) refuse('无权删除该记录')
      options.check?.(row, call)
      call.store.transaction(() => {
        const { lines } = options
        if (lines) for (const line of linesOf(call.store, lines, row.id)) call.store.remove(lines.kind, line.id)
        call.store.remove(options.kind, row.id)
      })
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
