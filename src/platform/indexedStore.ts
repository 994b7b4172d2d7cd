/**
 * A store of the browser's own database. It takes whole records, keys and files included, which outlive the
 * page. Every call rejects where the browser keeps nothing or has no room left.
 */
export function indexedStore(name: string) {
  let opened: Promise<IDBDatabase> | undefined

  const open = (): Promise<IDBDatabase> =>
    (opened ??= new Promise<IDBDatabase>((resolve, reject) => {
      const opening = indexedDB.open(name, 1)
      opening.onupgradeneeded = () => opening.result.createObjectStore(name)
      opening.onsuccess = () => {
        // The system may end the connection of a page that lies in the background.
        opening.result.onclose = () => (opened = undefined)
        resolve(opening.result)
      }
      opening.onerror = () => reject(opening.error)
    }).catch((error) => {
      opened = undefined
      throw error
    }))

  async function request<T>(mode: IDBTransactionMode, ask: (store: IDBObjectStore) => IDBRequest<T>): Promise<T> {
    const database = await open()
    return new Promise((resolve, reject) => {
      // What was reported as kept is there after the battery has run empty, too.
      const transaction = database.transaction(name, mode, { durability: 'strict' })
      const asked = ask(transaction.objectStore(name))
      transaction.oncomplete = () => resolve(asked.result)
      // A failure ends in this, too, and only here its reason is known.
      transaction.onabort = () => reject(transaction.error)
    })
  }

  /** All keys that are lists with this beginning. */
  const below = (start: string) => IDBKeyRange.bound([start], [start, []])

  return {
    get: <T>(key: IDBValidKey) => request<T | undefined>('readonly', (store) => store.get(key)),
    getBelow: <T>(start: string) => request<T[]>('readonly', (store) => store.getAll(below(start))),
    keysBelow: (start: string) => request('readonly', (store) => store.getAllKeys(below(start))),
    put: (key: IDBValidKey, value: unknown) => request('readwrite', (store) => store.put(value, key)),
    /** Rejects when there is a value already. */
    add: (key: IDBValidKey, value: unknown) => request('readwrite', (store) => store.add(value, key)),
    delete: (key: IDBValidKey) => request('readwrite', (store) => store.delete(key)),
    clear: () => request('readwrite', (store) => store.clear()),
  }
}
