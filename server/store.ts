import Database from 'better-sqlite3'
import type { Kind, Kinds } from './kinds.ts'

/** A stored document. Families give their records a narrower type where it helps. */
export interface Row {
  id: string
  [field: string]: unknown
}

/** What an action did to a record: a missing `old` was not there before, a missing `now` is gone. */
export interface Change {
  kind: Kind
  id: string
  old?: Row
  now?: Row
}

const keyOf = ({ kind, id }: Change) => `${kind} ${id}`
const isSame = (one: unknown, other: unknown) => one === other || JSON.stringify(one) === JSON.stringify(other)

/**
 * Records by kind, held in memory for reading and written through to one SQLite file.
 * Rows handed out are the store's own: read them freely, change them only through `put` and `update`.
 */
export class Store {
  private readonly db: Database.Database
  private readonly kinds = new Map<Kind, Map<string, Row>>()
  private readonly lists = new Map<Kind, readonly Row[]>()
  private readonly write: Database.Statement
  private readonly erase: Database.Statement
  private undo: (() => void)[] | undefined
  private changes: Change[] | undefined
  /** Whose request is being answered, and whose wrote each record last since the server started. */
  private writer = ''
  private readonly writers = new Map<string, string>()

  constructor(file: string) {
    this.db = new Database(file)
    this.db.pragma('journal_mode = WAL')
    // `seq` keeps the order of arrival over a restart; an update leaves it.
    this.db.exec(`CREATE TABLE IF NOT EXISTS record (
      seq INTEGER PRIMARY KEY, kind TEXT NOT NULL, id TEXT NOT NULL, body TEXT NOT NULL, UNIQUE (kind, id))`)
    this.write = this.db.prepare(`INSERT INTO record (kind, id, body) VALUES (?, ?, ?)
      ON CONFLICT (kind, id) DO UPDATE SET body = excluded.body`)
    // Pictures stay on the disk: they are too large to be held in memory.
    this.db.exec('CREATE TABLE IF NOT EXISTS file (name TEXT PRIMARY KEY, body BLOB NOT NULL)')
    this.erase = this.db.prepare('DELETE FROM record WHERE kind = ? AND id = ?')
    const saved = this.db.prepare('SELECT kind, id, body FROM record ORDER BY seq')
    for (const { kind, id, body } of saved.iterate() as Iterable<{ kind: Kind; id: string; body: string }>) {
      this.rows(kind).set(id, JSON.parse(body) as Row)
    }
  }

  /** All records of a kind, oldest first. */
  list<K extends Kind>(kind: K): readonly Kinds[K][] {
    let list = this.lists.get(kind)
    if (!list) this.lists.set(kind, (list = [...this.rows(kind).values()]))
    return list as readonly Kinds[K][]
  }

  /** The kinds of which there are records. */
  kindsInUse(): Kind[] {
    return [...this.kinds.keys()]
  }

  get<K extends Kind>(kind: K, id: unknown): Kinds[K] | undefined {
    return this.rows(kind).get(String(id)) as Kinds[K] | undefined
  }

  /** All records with an id, whatever they are: photos, notes and approvals tell no more of what they are about. */
  withId(id: unknown): [Kind, Row][] {
    return this.kindsInUse().flatMap((kind) => {
      const row = this.get(kind, id)
      return row ? [[kind, row]] : []
    })
  }

  find<K extends Kind>(kind: K, test: (row: Kinds[K]) => boolean): Kinds[K] | undefined {
    return this.list(kind).find(test)
  }

  /** Inserts a record, or replaces the one with its id. Each says when it was changed last. */
  put<K extends Kind>(kind: K, given: Kinds[K]): Kinds[K] {
    const row = given.created && !given.lastUpdated ? { ...given, lastUpdated: given.created } : given
    const old = this.get(kind, row.id)
    this.write.run(kind, row.id, JSON.stringify(row))
    this.set(kind, row.id, row)
    this.undo?.push(() => this.set(kind, row.id, old))
    this.note({ kind, id: row.id, old, now: row })
    return row
  }

  update<K extends Kind>(kind: K, id: string, changes: Partial<Kinds[K]>): Kinds[K] | undefined {
    const old = this.get(kind, id)
    return old && this.put(kind, { ...old, ...changes, id })
  }

  remove(kind: Kind, id: string): boolean {
    if (!this.rows(kind).has(id)) return false
    const before = this.undo && new Map(this.rows(kind))
    this.note({ kind, id, old: this.get(kind, id) })
    this.erase.run(kind, id)
    this.set(kind, id, undefined)
    // Putting the row back would move it to the end.
    if (before) this.undo?.push(() => this.kinds.set(kind, before) && this.lists.delete(kind))
    return true
  }

  /** All or nothing, in memory as on disk. Inside another transaction it is part of that one. */
  transaction<T>(work: () => T): T {
    if (this.undo) return work()
    const undo: (() => void)[] = (this.undo = [])
    try {
      return this.db.transaction(work)()
    } catch (error) {
      for (const step of undo.reverse()) step()
      throw error
    } finally {
      this.undo = undefined
    }
  }

  /** Does the work for a user, and tells what it has changed. */
  record<T>(user: string, work: () => T): [T, Change[]] {
    const changes: Change[] = (this.changes = [])
    this.writer = user
    try {
      return [work(), changes]
    } finally {
      this.changes = undefined
      this.writer = ''
    }
  }

  private note(change: Change): void {
    this.changes?.push(change)
    this.writers.set(keyOf(change), this.writer)
  }

  /** The changes whose records are no longer as they left them. */
  private overtaken(changes: Change[]): Change[] {
    const last = new Map(changes.map((change) => [keyOf(change), change]))
    return [...last.values()].filter(({ kind, id, now }) => !isSame(this.get(kind, id), now))
  }

  /** Whether nobody but the user has touched, since those changes, what they are about. */
  isLeftTo(user: string, changes: Change[]): boolean {
    return this.overtaken(changes).every((change) => this.writers.get(keyOf(change)) === user)
  }

  /** Restores what was before the changes; false, and nothing happens, where somebody has changed those records since. */
  takeBack(changes: Change[]): boolean {
    if (this.overtaken(changes).length) return false
    for (const { kind, id, old } of changes.toReversed()) {
      if (old) this.put(kind, old)
      else this.remove(kind, id)
    }
    return true
  }

  putFile(name: string, body: Buffer): void {
    this.db.prepare('INSERT OR REPLACE INTO file VALUES (?, ?)').run(name, body)
  }

  getFile(name: string): Buffer | undefined {
    return this.db.prepare('SELECT body FROM file WHERE name = ?').pluck().get(name) as Buffer | undefined
  }

  removeFile(name: string): void {
    this.db.prepare('DELETE FROM file WHERE name = ?').run(name)
  }

  clear(): void {
    this.db.exec('DELETE FROM record; DELETE FROM file')
    this.kinds.clear()
    this.lists.clear()
  }

  close(): void {
    this.db.close()
  }

  private rows(kind: Kind): Map<string, Row> {
    let rows = this.kinds.get(kind)
    if (!rows) this.kinds.set(kind, (rows = new Map()))
    return rows
  }

  private set(kind: Kind, id: string, row: Row | undefined): void {
    if (row) this.rows(kind).set(id, row)
    else this.rows(kind).delete(id)
    this.lists.delete(kind)
  }
}
