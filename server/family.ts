import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify'
import { isUnderReview } from './approvals.ts'
import { attempt } from './attempts.ts'
import { LARGE, malformed, recordIn, recordsIn } from './body.ts'
import type { Call } from './call.ts'
import { envelope, refuse } from './envelope.ts'
import { mayChange } from './rights.ts'
import { linesOf, save, saveDocument, type DocumentOptions, type SaveOptions } from './saving.ts'
import { page, reaches, select, shown, type ListOptions, type Selection } from './selection.ts'
import type { Row } from './store.ts'
import { trace } from './versions.ts'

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
    this.on('POST', path, (call) => rule({ ...call, body: recordIn(call.body) }))
  }

  /** A rule for each record of the body, one alone or a list of them. One that is refused leaves none. */
  each(path: string | string[], rule: (row: Row, call: Call) => unknown): void {
    this.on('POST', path, (call) =>
      call.store.transaction(() =>
        Array.isArray(call.body) ? recordsIn(call.body).map((row) => rule(row, call)) : rule(recordIn(call.body), call),
      ),
    )
  }

  /** A rule for all records of the body together. */
  together(path: string, rule: (rows: Row[], call: Call) => unknown): void {
    this.on('POST', path, (call) => rule(recordsIn(call.body), call))
  }

  /** Takes a file as it is, or the form that it comes in. */
  file(method: 'POST' | 'PUT', path: string, rule: (file: Buffer, call: Call) => unknown): void {
    this.route(method, path, async (call) => envelope(await rule(Buffer.isBuffer(call.request.body) ? call.request.body : malformed(), call)))
  }

  /** A rule that takes its time, and answers by itself for what comes again. */
  slow(path: string, rule: (call: Call) => Promise<unknown>): void {
    this.route('POST', path, async (call) => envelope(await rule({ ...call, body: recordIn(call.body) })))
  }

  /** A paged list. */
  list(path: string | string[], options: ListOptions): void {
    this.get(path, (call) => page(select(options, call), options, call))
  }

  /** All records at once. */
  all(path: string | string[], options: Selection): void {
    this.get(path, (call) => shown(select(options, call), options, call))
  }

  /** One record by `id`, also for those who decide on it. */
  one(path: string | string[], { kind, scope, map }: Pick<SaveOptions, 'kind' | 'scope'> & Pick<Selection, 'map'>): void {
    this.get(path, (call) => {
      const row = call.store.get(kind, call.params.id)
      if (!row || !(!scope || mayChange(row, scope, call) || isUnderReview(row.id, call))) return refuse('记录不存在或无权查看')
      return shown([row], { map }, call)[0]
    })
  }

  /** Inserts or updates each record of the body. Without a `scope`, users change only what they have made. */
  save(path: string | string[], options: SaveOptions): void {
    this.each(path, (row, call) => save(row, options, call))
  }

  /** Inserts or updates the head of the body with its lines. */
  saveDocument(path: string | string[], options: DocumentOptions): void {
    this.post(path, (call) => saveDocument(call.body, options, call))
  }

  /** The lines of a document, in the order in which they were entered; the parameter is named like their field. */
  lines(path: string | string[], { kind, scope, lines, map }: Pick<DocumentOptions, 'kind' | 'lines'> & Pick<Selection, 'scope' | 'map'>): void {
    this.get(path, (call) => {
      const head = call.store.get(kind, call.params[lines.head])
      return head && (reaches(scope, call)(head) || isUnderReview(head.id, call)) ? shown(linesOf(call.store, lines, head.id), { map }, call) : []
    })
  }

  /** Deletes by `id`, sent as a parameter or in the body, a document with its lines. Rights are those of `save`; deleting twice is no error. */
  remove(path: string | string[], options: RemoveOptions): void {
    const rule: Rule = (call) => {
      const row = call.store.get(options.kind, call.params.id ?? call.body.id)
      if (!row) return
      if (!mayChange(row, options.scope, call)) refuse('无权删除该记录')
      options.check?.(row, call)
      call.store.transaction(() => {
        const { lines } = options
        if (lines) for (const line of linesOf(call.store, lines, row.id)) call.store.remove(lines.kind, line.id)
        call.store.remove(options.kind, row.id)
        trace(options.kind, { ...row, lastUpdated: call.clock.text() }, call)
      })
    }
    this.get(path, rule)
    this.post(path, rule)
  }

  private on(method: 'GET' | 'POST', path: string | string[], rule: Rule): void {
    this.route(method, path, async (call) => attempt(call, rule))
  }

  private route(method: 'GET' | 'POST' | 'PUT', path: string | string[], answer: (call: Call) => Promise<unknown>): void {
    for (const url of [path].flat()) {
      this.app.route({ method, url, bodyLimit: LARGE, handler: (request, reply) => answer(this.call(request, reply)) })
    }
  }
}
