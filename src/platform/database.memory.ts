import sqlite3InitModule, { type Database } from '@sqlite.org/sqlite-wasm'
import { createEngine, type Files } from './database.engine'
import { answering, type Call, type Message } from './database.protocol'

// The databases without a browser, for tests: the same engine, its files in memory.
//
//     vi.stubGlobal('Worker', MemoryWorker)

/** The files by name; they outlive the page that a test reloads with `vi.resetModules()`. */
export const memoryFiles = new Map<string, Database>()

const sqlite3 = sqlite3InitModule()

const files = (Connection: new (name: string) => Database): Files => ({
  names: () => [...memoryFiles.keys()],
  open(name) {
    const file = memoryFiles.get(name) ?? new Connection(':memory:')
    memoryFiles.set(name, file)
    // Closed for good it would be gone.
    return Object.assign(file, { close: () => file })
  },
  unlink: (name) => void memoryFiles.delete(name),
  copy: (from, to) => void memoryFiles.set(to, memoryFiles.get(from)!),
})

/** Overwrites a table's first page, as a failing phone might. */
export async function damageTable(name: string, table: string, byte: number): Promise<void> {
  const { capi, wasm, oo1 } = await sqlite3
  const file = memoryFiles.get(name)!
  const bytes = capi.sqlite3_js_db_export(file)
  const page = Number(file.selectValue(`SELECT rootpage FROM sqlite_schema WHERE name = '${table}'`))
  const size = Number(file.selectValue('PRAGMA page_size'))
  bytes.fill(byte, (page - 1) * size, page * size)
  const damaged = new oo1.DB(':memory:')
  const { length } = bytes
  const flags = capi.SQLITE_DESERIALIZE_FREEONCLOSE | capi.SQLITE_DESERIALIZE_RESIZEABLE
  capi.sqlite3_deserialize(damaged.pointer!, 'main', wasm.allocFromTypedArray(bytes), length, length, flags)
  memoryFiles.set(name, damaged)
}

export class MemoryWorker {
  onmessage: (event: { data: Message }) => void = () => {}
  private readonly engine = sqlite3.then((api) => createEngine(api, files(api.oo1.DB)))
  private readonly answer = answering(
    () => this.engine,
    (message) => this.onmessage({ data: structuredClone(message) }),
  )

  postMessage(call: Call): void {
    this.answer(structuredClone(call))
  }

  terminate(): void {}
}
