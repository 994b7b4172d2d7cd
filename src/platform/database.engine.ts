import type { Database as Connection, Sqlite3Static, SqlValue } from '@sqlite.org/sqlite-wasm'
import { readReply } from './database.reply'
import type { ExchangeReply } from './exchange'

export interface Statement {
  sql: string
  bind?: SqlValue[]
  /** Column by which the rows come back in Chinese order; the database itself knows code values alone. */
  chinese?: string
}

export type DatabaseRow = Record<string, SqlValue>

/** A list of rows fetched from the server straight into a temporary table, which stays until it is dropped. */
export interface Load {
  url: string
  init: RequestInit
  /** Field of the reply that holds the rows. */
  rows: string
  /** Name of the temporary table that the rows are put into while they arrive. */
  into: string
  /** Its columns: fields of a row, inner ones as a path such as `unitList.0.count`. */
  fields: string[]
}

/** Where database files live. */
export interface Files {
  names(): string[]
  open(name: string): Connection
  unlink(name: string): void
  /** The copy gets its name when it is complete. */
  copy(from: string, to: string): void
}

/**
 * Each access to a file costs more than the bytes it moves: large pages make a big download
 * much quicker. A cache of more than 8 MB would gain nothing, and a cheap phone has no memory to spare. Temporary tables are
 * refilled with every download and stay in memory,
 * and a journal that is kept spares each save the making and removing of a file.
 */
const SETTINGS = `PRAGMA page_size = 32768; PRAGMA cache_size = -8192;
  PRAGMA temp_store = MEMORY; PRAGMA journal_mode = TRUNCATE`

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
      // Noted first: a file that is no database fails here, and is closed when it is replaced.
      connections.set(file, connection)
      connection.exec(SETTINGS)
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

  function run(connection: Connection, statements: Statement[]): DatabaseRow[][] {
    connection.exec('BEGIN')
    try {
      const answers = statements.map(({ sql, bind, chinese }) => {
        const rows = connection.exec({ sql, ...(bind && { bind }), rowMode: 'object', returnValue: 'resultRows' })
        return chinese ? rows.sort((a, b) => collator.compare(String(a[chinese]), String(b[chinese]))) : rows
      })
      connection.exec('COMMIT')
      return answers
    } catch (error) {
      // Some failures have already ended the transaction.
      if (!sqlite3.capi.sqlite3_get_autocommit(connection)) connection.exec('ROLLBACK')
      throw error
    }
  }

  /** The database takes the rows apart itself: bound one by one, their values would take five times as long. */
  function fill(connection: Connection, { into, fields }: Load, rows: Uint8Array): void {
    const paths = fields.map((field) => `'$.${field.replace(/\.(\d+)/g, '[$1]')}'`)
    connection.exec({
      // The limit keeps the inner values from being looked up anew for each mention.
      sql: `INSERT INTO temp.${into} SELECT ${paths.map((path, at) => textOf(`c${at}`, path)).join()}
        FROM (SELECT value, ${paths.map((path, at) => `value->>${path} AS c${at}`).join()} FROM jsonb_each(CAST(? AS TEXT)) LIMIT -1 OFFSET 0)`,
      bind: [rows],
    })
  }

  return {
    transaction: (file, statements) => run(connect(file), statements),

    async load(file, load, started) {
      const { url, init, rows, into, fields } = load
      let reply: Response
      try {
        reply = await fetch(url, init)
      } catch (error) {
        return { ok: false, status: 0, statusText: String(error), data: undefined }
      }
      const { ok, status, statusText } = reply
      started()
      const connection = connect(file)
      const columns = fields.map((field) => `"${field}" text`).join()
      connection.exec(`DROP TABLE IF EXISTS temp.${into}; CREATE TEMP TABLE ${into} (${columns})`)
      const data = await readReply(reply, rows, (chunk) => fill(connection, load, chunk))
      return { ok, status, statusText, data }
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

/** Stored values are texts, numbers without idle zeros and true as such; whatever is missing, 0 or false becomes the empty one. */
const textOf = (found: string, path: string): string =>
  `CASE WHEN ifnull(${found}, 0) = 0 THEN '' WHEN typeof(${found}) = 'real' THEN printf('%.15g', ${found})
    WHEN ${found} = 1 THEN value->${path} ELSE ${found} END`
