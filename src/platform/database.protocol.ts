import type { Engine } from './database.engine'

/** What the page and the worker with the databases send each other. */
export interface Call {
  id: number
  method: keyof Engine
  args: unknown[]
}

export interface Failure {
  message: string
  /**
   * `busy`: another tab has the databases. `unavailable`: this browser can't keep any. `full`: there is no
   * room to begin with. `noRoom`: there was none left for a change. `damaged`: the file can't be read.
   * `failed`: anything else.
   */
  reason: 'busy' | 'unavailable' | 'full' | 'noRoom' | 'damaged' | 'failed'
}

export type Message = { id: number } & ({ started: true } | { result: unknown } | { failure: Failure })

/** SQLite's codes for a corrupt file and for one that is no database. */
const DAMAGED = [11, 26]

/** No room: by its own code, or as what the browser's file system makes of it, a failure in general or of a write. */
const FULL = [13, 10, 778]

/** Carries out the page's calls on the engine, which the first one opens. */
export const answering =
  (open: () => Promise<Engine>, post: (message: Message) => void) =>
  ({ id, method, args }: Call): void => {
    const started = () => post({ id, started: true })
    // The engine waits for nothing but the network, so that calls run in the order in which they came.
    open()
      .then((engine) => (engine[method] as (...args: unknown[]) => unknown)(...args, started))
      .then((result) => post({ id, result }))
      .catch((error: Error & { resultCode?: number; reason?: Failure['reason'] }) => {
        const { message, resultCode = 0 } = error
        const found = DAMAGED.includes(resultCode & 0xff) ? 'damaged' : FULL.includes(resultCode) ? 'noRoom' : 'failed'
        post({ id, failure: { message, reason: error.reason ?? found } })
      })
  }
