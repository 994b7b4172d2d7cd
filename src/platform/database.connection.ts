import type { Engine } from './database.engine'
import type { Call, Failure, Message } from './database.protocol'

/** A call that the databases didn't carry out; nothing of it remains. */
export class DatabaseFailure extends Error {
  readonly reason: Failure['reason']

  constructor({ message, reason }: Failure) {
    super(message)
    this.reason = reason
  }
}

interface Waiting {
  resolve(result: never): void
  reject(failure: DatabaseFailure): void
  started: (() => void) | undefined
}

const waiting = new Map<number, Waiting>()
let worker: Worker | undefined
let lastId = 0

/** Asks the databases. Calls are carried out one after the other, in the order in which they were made. */
export function ask<M extends keyof Engine>(
  method: M,
  args: unknown[],
  started?: () => void,
): Promise<Awaited<ReturnType<Engine[M]>>> {
  return new Promise((resolve, reject) => {
    const id = ++lastId
    waiting.set(id, { resolve, reject, started })
    worker ??= startWorker()
    worker.postMessage({ id, method, args } satisfies Call)
  })
}

function startWorker(): Worker {
  // Without it the browser may drop everything when the phone runs short of space.
  void navigator.storage?.persist?.()
  const started = new Worker(new URL('./database.worker.ts', import.meta.url), { type: 'module' })
  started.onmessage = ({ data }: MessageEvent<Message>) => {
    const call = waiting.get(data.id)
    if (!call) return
    if ('started' in data) return call.started?.()
    waiting.delete(data.id)
    if ('failure' in data) call.reject(new DatabaseFailure(data.failure))
    else call.resolve(data.result as never)
  }
  // The worker could not be loaded or has died: the next call tries another.
  started.onerror = ({ message }) => {
    started.terminate()
    worker = undefined
    const calls = [...waiting.values()]
    waiting.clear()
    for (const { reject } of calls) reject(new DatabaseFailure({ message: message || 'worker failed', reason: 'failed' }))
  }
  return started
}
