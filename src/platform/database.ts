import { ask } from './database.connection'
import type { DatabaseRow, Load, Statement } from './database.engine'
import type { Exchange } from './exchange'

export { DatabaseFailure } from './database.connection'
export type { DatabaseRow, Statement } from './database.engine'

/** An SQLite database that is kept on the phone. Nothing of it loads before the first call. */
export const database = (file: string) => ({
  /** All or nothing, and on disk before it answers. Transactions run in the order of the calls. */
  transaction: (statements: Statement[]): Promise<DatabaseRow[][]> => ask('transaction', [file, statements]),

  /** An exchange that puts the rows of the reply into a temporary table while they arrive. */
  load: (load: Omit<Load, 'url' | 'init'>, started: () => void): Exchange =>
    (url, { method, headers, cache, credentials }) =>
      ask('load', [file, { ...load, url, init: { method, headers, cache, credentials } }], started),

  /** Puts a new file, made by the statements, in the place of a damaged one. */
  replace: (statements: Statement[]): Promise<void> => ask('replace', [file, statements]),
})
