import { getNowDateLong } from '@/app/helpers'
import { root } from '@/app/state'
import { isStillSignedIn } from '@/services/auth'
import { database, DatabaseFailure, type DatabaseRow, type Statement } from '@/platform/database'
import type { Exchange } from '@/platform/exchange'
import { IS_UNSENT, ORDERS } from './kinds'
import { columnsOf, createTables, DATA_TABLES, growTables, type Table } from './tables'

// The way into the offline store. Before anything is read or written the store is checked once: it
// holds one user's data at a time, and orders that exist nowhere else.

const db = database('qzapp.db')

/** Says in the user's words why the store did not do what it was asked. */
export class StoreFailure extends Error {
  constructor(cause: unknown) {
    super(explain(cause), { cause })
  }
}

const NO_ROOM = '手机存储空间不足，请清理后重试！'

const REASONS: Partial<Record<DatabaseFailure['reason'], string>> = {
  busy: '离线数据正在另一个窗口中使用，请关闭那个窗口后再试！',
  unavailable: '当前浏览器不支持保存离线数据！',
  full: NO_ROOM,
  noRoom: `Transaction ERROR: ${NO_ROOM}`,
  damaged: '离线数据已损坏，未上传的订单无法读出，离线功能暂停使用。如需重新开始，请在设置中清空离线数据！',
}

const explain = (error: unknown): string =>
  (error instanceof DatabaseFailure && REASONS[error.reason]) || `Transaction ERROR: ${(error as Error).message}`

const isDamaged = (error: unknown) => error instanceof DatabaseFailure && error.reason === 'damaged'

const sql = (text: string): Statement => ({ sql: text })
const CREATE = createTables().map(sql)
const COLUMNS = sql('SELECT t.name AS "table", c.name AS "column" FROM sqlite_schema t JOIN pragma_table_info(t.name) c')
const CLEAR = DATA_TABLES.map((table) => sql(`DELETE FROM ${table}`))
const DROP = DATA_TABLES.map((table) => sql(`DROP TABLE IF EXISTS ${table}`))

const UNSENT = '(SELECT id FROM pxa_unsent)'
const ORDER_TABLES: string[] = Object.values(ORDERS).flatMap(({ head, line }) => [head, line])
/** The rows that exist nowhere else: unsent orders with their lines, and the notes of them. */
const UNSENT_ROWS: { table: string; columns: readonly string[]; where: string }[] = [
  ...Object.values(ORDERS).flatMap(({ head, line, lineHead, lineTempHead }) => [
    { table: head, columns: columnsOf(head), where: IS_UNSENT },
    { table: line, columns: columnsOf(line), where: `iif(${lineHead} = '', ${lineTempHead}, ${lineHead}) IN ${UNSENT}` },
  ]),
  { table: 'pxa_unsent', columns: ['id', 'onServer'], where: 'true' },
]

const setAside = (login: string): Statement[] =>
  UNSENT_ROWS.map(({ table, columns, where }) => ({
    sql: `INSERT INTO pxa_aside SELECT ?, '${table}', json_object(${columns.map((column) => `'${column}', ${column}`).join()}) FROM ${table} WHERE ${where}`,
    bind: [login],
  }))

const bringBack = (login: string): Statement[] => [
  ...UNSENT_ROWS.map(({ table, columns }) => ({
    sql: `INSERT INTO ${table} (${columns.join()}) SELECT ${columns.map((column, at) => `coalesce(body->>'${column}', body->>${at}, '')`).join()} FROM pxa_aside
      WHERE login = ? AND source = '${table}'`,
    bind: [login],
  })),
  { sql: 'DELETE FROM pxa_aside WHERE login = ?', bind: [login] },
]

/** Takes everything away that came from the server; orders that it doesn't have in this form stay. */
const DROP_DOWNLOADED = [
  ...DATA_TABLES.filter((table) => table !== 'pxa_unsent' && !ORDER_TABLES.includes(table)).map((table) => sql(`DELETE FROM ${table}`)),
  ...Object.values(ORDERS).flatMap(({ head, line, lineHead, lineTempHead }) => [
    sql(`DELETE FROM ${head} WHERE NOT ${IS_UNSENT}`),
    sql(`DELETE FROM ${line} WHERE iif(${lineHead} = '', ${lineTempHead}, ${lineHead}) NOT IN ${UNSENT}`),
  ]),
]

/** Notes whose store it is, and the position in which he works. */
const ownedBy = ({ login, postn_id }: typeof root.user): Statement[] => [
  sql('DELETE FROM pxa_user_data'),
  { sql: 'INSERT INTO pxa_user_data (login) VALUES (?)', bind: [login] },
  sql('DELETE FROM pxa_position'),
  { sql: 'INSERT INTO pxa_position (postnId) VALUES (?)', bind: [postn_id] },
]

let opened: Promise<void> | undefined
/** A store that breaks again after its repair is left alone: emptying it over and over would help nobody. */
let repaired = false

function forget(): void {
  opened = undefined
  repaired = false
}

const open = (work = claim): Promise<void> =>
  (opened = work().catch((error) => {
    // Another window, a full phone, an engine that did not load: the next attempt may find them gone.
    if (!isDamaged(error)) forget()
    throw error
  }))

/**
 * Makes the store the signed-in user's. What another user has left goes together with his name, but for
 * his unsent orders, which wait for him; what was downloaded for another position of the same user would
 * stand among the rows of the present one.
 */
async function claim(): Promise<void> {
  const { user } = root
  const answers = await db.transaction([...CREATE, COLUMNS, sql('SELECT login FROM pxa_user_data'), sql('SELECT postnId FROM pxa_position')])
  const [columns, [owner], [position]] = answers.slice(CREATE.length) as [Parameters<typeof growTables>[0], DatabaseRow[], DatabaseRow[]]
  const grown = growTables(columns)
  if (grown.length) await db.transaction(grown.map(sql))
  if (owner?.login === user.login) {
    if (position?.postnId === user.postn_id) return
    await db.transaction([...(position ? DROP_DOWNLOADED : []), ...ownedBy(user)])
    return
  }
  const handOver = [...(owner ? setAside(String(owner.login)) : []), ...CLEAR, ...bringBack(user.login), ...ownedBy(user)]
  try {
    await db.transaction(handOver)
  } catch {
    await rebuild()
    await db.transaction(handOver)
  }
}

async function repair(): Promise<void> {
  repaired = true
  await rebuild()
  await claim()
}

/** What exists nowhere else, and whose it is. */
const IRREPLACEABLE: [table: string, where: string][] = [
  ['pxa_user_data', ''],
  ['pxa_aside', ''],
  ...UNSENT_ROWS.map(({ table, where }): [string, string] => [table, `WHERE ${where}`]),
]

/** Carries the rows over into a new store. When they can't be read, all stays as it is. */
async function rebuild(kept = IRREPLACEABLE, more: Statement[] = []): Promise<void> {
  // A page of zeros reads like an empty table: only the check tells that orders are missing.
  const checks = await db.transaction(kept.map(([table]) => sql(`PRAGMA quick_check(${table})`)))
  if (checks.some((found) => found[0]?.quick_check !== 'ok')) {
    throw new DatabaseFailure({ reason: 'damaged', message: 'unsent orders are damaged' })
  }
  const answers = await db.transaction(kept.map(([table, where]) => sql(`SELECT * FROM ${table} ${where}`)))
  const rows = answers.flatMap((found, at) => found.map((row) => insert(kept[at]![0], Object.keys(row), Object.values(row))))
  await db.replace([...CREATE, ...rows, ...more])
}

async function guarded<T>(work: () => Promise<T>): Promise<T> {
  if (!isStillSignedIn()) throw new StoreFailure(new Error('登录用户已切换'))
  const before = opened ?? open()
  try {
    await before
    return await work()
  } catch (error) {
    // Of several that find the damage one begins the repair, and all wait for it.
    const isFirst = opened === before
    if (!isDamaged(error) || (isFirst && repaired)) throw new StoreFailure(error)
    if (isFirst) void open(repair)
    return guarded(work)
  }
}

/** Runs the statements as one transaction and answers the rows of each. Calls run in the order in which they come. */
export const transact = (statements: Statement[]): Promise<DatabaseRow[][]> => guarded(() => db.transaction(statements))

/** The rows of one SELECT. */
export const select = async <R = DatabaseRow>(text: string, bind: string[] = [], chinese?: string): Promise<R[]> =>
  (await transact([{ sql: text, bind, ...(chinese && { chinese }) }]))[0] as R[]

/** As `transact`, on a store whose tables may have been dropped since it was opened. */
export const transactAnew = async (statements: Statement[]): Promise<DatabaseRow[][]> =>
  (await transact([...CREATE, ...statements])).slice(CREATE.length)

/** An exchange whose rows go into the store: when all have arrived, the statements of `then` take them over. */
export const loadInto =
  (load: Parameters<typeof db.load>[0], then: () => Statement[], started: () => void): Exchange =>
  (url, init) =>
    guarded(async () => {
      try {
        const reply = await db.load(load, started)(url, init)
        if (reply.ok && (reply.data as { success?: unknown } | undefined)?.success === true) await db.transaction([...CREATE, ...then()])
        return reply
      } finally {
        // It would go with the page, too.
        db.transaction([sql(`DROP TABLE IF EXISTS temp.${load.into}`)]).catch(console.info)
      }
    })

const insert = (table: string, columns: readonly string[], bind: Statement['bind']): Statement => ({
  sql: `INSERT INTO ${table} (${columns.join()}) VALUES (${columns.map(() => '?').join()})`,
  bind: bind!,
})

/** Stores a record of a screen: the fields that have a column, as text. */
export const insertRecord = (table: Table, record: object): Statement => {
  const columns = columnsOf(table)
  return insert(table, columns, columns.map((column) => text((record as Record<string, unknown>)[column])))
}

/** A count of 0 is a value; null, false and what is missing are none. */
const text = (value: unknown): string => (value || value === 0 ? String(value) : '')

const outcome = (work: Promise<unknown>): Promise<boolean> =>
  work.then(
    () => true,
    (error: Error) => (console.info(error.message), false),
  )

let emptied = 0

/** Grows whenever downloaded rows are taken away: an answer to an earlier question no longer fits what is left. */
export const timesEmptied = () => emptied

/** Creates the tables that are missing. */
export const initDataBase = () => outcome(transact(CREATE))

/** Empties the store; it stays the user's. */
export function clearDataBase(): Promise<boolean> {
  emptied++
  return outcome(transact(CLEAR))
}

/**
 * Drops all tables with data. Since the user wants the data gone, a damaged store is replaced by an empty one; what
 * waits for other users is not his to give up, and goes only where it can't be read.
 */
export function deleteDataBase(): Promise<boolean> {
  emptied++
  return outcome(
    transact(DROP).catch(async (error: StoreFailure) => {
      if (!isDamaged(error.cause)) throw error
      const owned = ownedBy(root.user)
      await rebuild([['pxa_aside', '']], owned).catch(() => db.replace([...CREATE, ...owned]))
      forget()
    }),
  )
}

export const queryUserData = () => select<{ login: string }>('SELECT * FROM pxa_user_data')

export const insertUser = () => outcome(transact(ownedBy(root.user)))

/** Notes when a kind of data was downloaded. */
export const downloadedAt = (type: string, time: string): Statement[] => [
  { sql: 'DELETE FROM pxa_downLoad_date WHERE type = ?', bind: [type] },
  insert(
    'pxa_downLoad_date',
    ['type', 'last_upd', 'download', 'created', 'createdBy', 'last_upd_by'],
    [type, time, time, time, root.user.id, root.user.id],
  ),
]

/** After a change of position: the next download of each kind brings everything. */
export function followPosition(): Promise<boolean> {
  emptied++
  forget()
  return outcome(transact([]))
}

export const insertUpdateTime = (type: string) => outcome(transact(downloadedAt(type, getNowDateLong())))
