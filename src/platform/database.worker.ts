import sqlite3InitModule, { type SAHPoolUtil, type Sqlite3Static } from '@sqlite.org/sqlite-wasm'
import { createEngine, type Engine, type Files } from './database.engine'
import { FOLDER } from './database.folder'
import { answering, type Call, type Failure } from './database.protocol'

// The databases live in the browser's private file system. Its fast file handles belong to one worker
// at a time, and so to one tab.

/** How long an earlier page of the same tab may take to let go. */
const PATIENCE = 4000
const NAME = 'offline-store'

class Refused extends Error {
  constructor(readonly reason: Failure['reason'], cause?: unknown) {
    super(cause instanceof Error ? cause.message : reason, { cause })
  }
}

let engine: Promise<Engine> | undefined

const open = (): Promise<Engine> =>
  (engine ??= start().catch((error) => {
    // The other tab may be gone at the next attempt.
    engine = undefined
    throw error
  }))

async function start(): Promise<Engine> {
  if (!navigator.locks || !navigator.storage?.getDirectory) throw new Refused('unavailable')
  await holdLock()
  const sqlite3 = await sqlite3InitModule()
  const pool = await acquirePool(sqlite3)
  // Former versions kept copies of reports here.
  for (const name of ['/work.dbb1', '/work.dbb1-journal']) pool.unlink(name)
  return createEngine(sqlite3, files(pool))
}

let locked = false

/** Resolves once this worker is the only one; the lock ends with the worker. */
async function holdLock(): Promise<void> {
  if (locked) return
  const patience = new AbortController()
  setTimeout(() => patience.abort(), PATIENCE)
  await new Promise<void>((resolve, reject) => {
    const hold = () => (resolve(), (locked = true), new Promise<never>(() => {}))
    navigator.locks.request(NAME, { signal: patience.signal }, hold).catch(() => reject(new Refused('busy')))
  })
}

async function acquirePool(sqlite3: Sqlite3Static): Promise<SAHPoolUtil> {
  const deadline = Date.now() + PATIENCE
  // The last one, which the library's types leave out, lets it try again after a failure.
  const options = { name: NAME, directory: FOLDER, initialCapacity: 8, forceReinitIfPreviouslyFailed: true }
  for (;;) {
    try {
      return await sqlite3.installOpfsSAHPoolVfs(options)
    } catch (error) {
      const name = error instanceof DOMException ? error.name : ''
      if (name === 'QuotaExceededError') throw new Refused('full', error)
      // The browser frees the files of a closed page a moment after its lock.
      if (name !== 'NoModificationAllowedError') throw new Refused('unavailable', error)
      if (Date.now() > deadline) throw new Refused('busy', error)
      await new Promise((resolve) => setTimeout(resolve, 100))
    }
  }
}

const files = (pool: SAHPoolUtil): Files => ({
  names: () => pool.getFileNames().map((path) => path.slice(1)),
  open: (name) => new pool.OpfsSAHPoolDb(`/${name}`),
  unlink: (name) => void pool.unlink(`/${name}`),
  copy: (from, to) => void pool.importDb(`/${to}`, pool.exportFile(`/${from}`)),
})

const answer = answering(open, (message) => postMessage(message))

addEventListener('message', ({ data }: MessageEvent<Call>) => answer(data))
