import { reasonOf } from '@/app/helpers'
import { root } from '@/app/state'
import { indexedStore } from '@/platform/indexedStore'

/**
 * Small things that the phone remembers for its user until the server knows them: they outlive the page and the sign-in of
 * others. A phone that keeps nothing remembers nothing, and the app goes on without.
 */
export function notes<T>(name: string) {
  const store = indexedStore(name)
  const keyOf = (about: string) => [root.user.login, about]
  return {
    read: (about: string): Promise<T | undefined> => store.get<T>(keyOf(about)).catch(() => undefined),
    write: (about: string, note: T): Promise<unknown> => store.put(keyOf(about), note).catch((error) => console.info(`${name} not kept:`, reasonOf(error))),
    drop: (about: string): Promise<void> => store.delete(keyOf(about)).catch(() => undefined),
  }
}
