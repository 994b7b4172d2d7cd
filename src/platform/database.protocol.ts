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
   * room to begin with. `damaged`: the file can't be read. `failed`: anything else.
   */
  reason: 'busy' | 'unavailable' | 'full' | 'damaged' | 'failed'
}

export type Message = { id: number } & ({ started: true } | { result: unknown } | { failure: Failure })

/** SQLite's codes for a corrupt file and for one that is no database. */
const DAMAGED = [11, 26]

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
        const found = DAMAGED.includes((error.resultCode ?? 0) & 0xff) ? 'damaged' : 'failed'
        post({ id, failure: { message: error.message, reason: error.reason ?? found } })
      })
  }
