import { ROOT } from '@/app/config'
import { root } from '@/app/state'
import { database, DatabaseFailure, type Statement } from '@/platform/database'

// Texts by key, for what is too large for the browser's own key-value storage. They are copies of server
// data: a failure costs a request and is not worth a message.

/** The key under which the user is kept whose texts the table holds. */
const OWNER = 'owner'

const PUT = 'INSERT OR REPLACE INTO app_data (pubkey, pubvalue, expired) VALUES (?, ?, ?)'

/** Creates the table where it is missing, and empties it when another user has signed in since. */
function prepared(statements: Statement[]): Statement[] {
  const { login } = root.user
  return [
    { sql: 'CREATE TABLE IF NOT EXISTS app_data (id INTEGER PRIMARY KEY, pubkey TEXT, pubvalue TEXT, expired TEXT)' },
    { sql: 'CREATE UNIQUE INDEX IF NOT EXISTS app_data_u1 ON app_data (pubkey)' },
    {
      sql: 'DELETE FROM app_data WHERE NOT EXISTS (SELECT 1 FROM app_data WHERE pubkey = ? AND pubvalue = ?)',
      bind: [OWNER, login],
    },
    ...statements,
    { sql: 'INSERT OR IGNORE INTO app_data (pubkey, pubvalue) VALUES (?, ?)', bind: [OWNER, login] },
  ]
}

async function run(statement: Statement) {
  const { transaction, replace } = database(`${ROOT.DB_NAME}b1`)
  try {
    return (await transaction(prepared([statement])))[3]
  } catch (error) {
    console.info('app_data', error)
    if (error instanceof DatabaseFailure && error.reason === 'damaged') await replace(prepared([])).catch(console.info)
    return undefined
  }
}

interface StoredItem {
  pubvalue: string
  /** The instant, in milliseconds since 1970, after which the text is stale; empty for one that never is. */
  expired: string
}

export async function dbGetItem(key: string): Promise<StoredItem | undefined> {
  const rows = await run({ sql: 'SELECT pubvalue, expired FROM app_data WHERE pubkey = ?', bind: [key] })
  return rows?.[0] as StoredItem | undefined
}

export async function dbSetItem(key: string, value: string, expired: number | '' = ''): Promise<void> {
  await run({ sql: PUT, bind: [key, value, String(expired)] })
}

export async function dbRemoveItem(key: string): Promise<void> {
  await run({ sql: 'DELETE FROM app_data WHERE pubkey = ?', bind: [key] })
}
