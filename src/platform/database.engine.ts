import type { Database as Connection, Sqlite3Static, SqlValue } from '@sqlite.org/sqlite-wasm'
import type { ExchangeReply } from '@/services/http'
import { readReply } from './database.reply'

export interface Statement {
  sql: string
  bind?: SqlValue[]
  /** Column by which the rows come back in Chinese order; the database itself knows code values alone. */
  chinese?: string
}

export type DatabaseRow = Record<string, SqlValue>

/** A list of rows fetched from the server straight into the database. */
export interface Load {
  url: string
  init: RequestInit
  /** Field of the reply that holds the rows. */
  rows: string
  /** Name of the temporary table that the rows are put into while they arrive. */
  into: string
  /** Its columns: fields of a row, inner ones as a path such as `unitList.0.count`. */
  fields: string[]
  /** Run as one transaction when the reply has come to its end and says `success`. */
  then: Statement[]
}

/** Where database files live. */
export interface Files {
  names(): string[]
  open(name: string): Connection
  unlink(name: string): void
  /** The copy gets its name when it is complete. */
  copy(from: string, to: string): void
}

/** Rows of a reply that are stored in one go; other work gets its turn in between. */
const CHUNK = 500

/** What the page may ask of the databases. Every answer comes after the change is on disk. */
export interface Engine {
  /** Runs the statements in order, all or none of them, and answers the rows of each. */
  transaction(file: string, statements: Statement[]): DatabaseRow[][]
  /** Answers the reply without its rows. An error is the database's; that of the network is part of the answer. */
  load(file: string, load: Load, started: () => void): Promise<ExchangeReply>
  /** Puts a new file, made by the statements, in the place of a damaged one. Until the new one is complete the old one stays. */
  replace(file: string, statements: Statement[]): void
}

export function createEngine(sqlite3: Sqlite3Static, files: Files): Engine {
  const connections = new Map<string, Connection>()
  const collator = new Intl.Collator('zh')

  function connect(file: string): Connection {
    let connection = connections.get(file)
    if (!connection) {
      finishReplacement(file)
      connection = files.open(file)
      // Temporary tables are refilled with every download: on disk they would only wear the phone.
      connection.exec('PRAGMA temp_store = MEMORY')
      connections.set(file, connection)
    }
    return connection
  }

  /** Also at opening: the page may have been closed in the middle of it. */
  function finishReplacement(file: string): void {
    const next = successor(file)
    if (!files.names().includes(next)) return
    const draft = files.open(next)
    const isComplete = draft.selectValue('SELECT count(*) FROM sqlite_schema') !== 0
    draft.close()
    if (isComplete) {
      files.unlink(`${file}-journal`)
      files.unlink(file)
      files.copy(next, file)
    }
    files.unlink(next)
  }

  const run = (connection: Connection, statements: Statement[]): DatabaseRow[][] =>
    atomic(connection, () =>
      statements.map(({ sql, bind, chinese }) => {
        const rows = connection.exec({ sql, ...(bind && { bind }), rowMode: 'object', returnValue: 'resultRows' })
        return chinese ? rows.sort((a, b) => collator.compare(String(a[chinese]), String(b[chinese]))) : rows
      }),
    )

  function atomic<T>(connection: Connection, work: () => T): T {
    connection.exec('BEGIN')
    try {
      const answer = work()
      connection.exec('COMMIT')
      return answer
    } catch (error) {
      // Some failures have already ended the transaction.
      if (!sqlite3.capi.sqlite3_get_autocommit(connection)) connection.exec('ROLLBACK')
      throw error
    }
  }

  function fill(connection: Connection, { into, fields }: Load, rows: object[]): void {
    const paths = fields.map((field) => field.split('.'))
    const insert = connection.prepare(`INSERT INTO temp.${into} VALUES (${fields.map(() => '?').join()})`)
    try {
      atomic(connection, () => {
        for (const row of rows) insert.bind(paths.map((path) => textAt(row, path))).stepReset()
      })
    } finally {
      insert.finalize()
    }
  }

  return {
    transaction: (file, statements) => run(connect(file), statements),

    async load(file, load, started) {
      const { url, init, rows, into, fields, then } = load
      let reply: Response
      try {
        reply = await fetch(url, init)
      } catch (error) {
        return { ok: false, status: 0, statusText: String(error), data: undefined }
      }
      const { ok, status, statusText } = reply
      started()
      const connection = connect(file)
      const columns = fields.map((field) => `"${field}"`).join()
      connection.exec(`DROP TABLE IF EXISTS temp.${into}; CREATE TEMP TABLE ${into} (${columns})`)
      try {
        const data = await readReply(reply, rows, CHUNK, (chunk) => fill(connection, load, chunk))
        if (ok && isSuccess(data)) run(connection, then)
        return { ok, status, statusText, data }
      } finally {
        connection.exec(`DROP TABLE IF EXISTS temp.${into}`)
      }
    },

    replace(file, statements) {
      const next = files.open(successor(file))
      run(next, statements)
      next.close()
      connections.get(file)?.close()
      connections.delete(file)
      finishReplacement(file)
    },
  }
}

const successor = (file: string) => `${file}.new`

const isSuccess = (data: unknown) => (data as { success?: unknown } | undefined)?.success === true

/** Stored values are texts; whatever is missing, 0 or false becomes the empty one. */
function textAt(row: object, path: string[]): string {
  let value: unknown = row
  for (const key of path) value = (value as Record<string, unknown> | null | undefined)?.[key]
  if (!value) return ''
  return typeof value === 'object' ? JSON.stringify(value) : String(value)
}
