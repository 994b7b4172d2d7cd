import { indexedStore } from './indexedStore'

// Texts by key, for what is too large for the browser's own key-value storage. They are copies of server
// data: a failure costs a request and is not worth a message.

const store = indexedStore('app_data')
const ignore = (error: unknown) => console.info('app_data', error)

export const dbGetItem = (key: string): Promise<string | void> => store.get<string>(key).catch(ignore)

export async function dbSetItem(key: string, value: string): Promise<void> {
  await store.put(key, value).catch(ignore)
}

export const dbRemoveItem = (key: string): Promise<void> => store.delete(key).catch(ignore)

export const dbClear = (): Promise<void> => store.clear().catch(ignore)
