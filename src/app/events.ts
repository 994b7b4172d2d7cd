import { onScopeDispose } from 'vue'

/**
 * Events that reach every screen, with what they carry. An area adds its own:
 *
 *     declare module '@/app/events' { interface AppEvents { visitSaved: { id: string } } }
 */
export interface AppEvents {
  /** The user searched; `model` names the list that is meant. */
  runsearch: { model: string; searchText: string }
  /** The user chose a header view; `topmode` names the list that is meant. */
  headertabselect: { topmode: string; topvalue: string }
  /** A page was left on which something was refused, or may have been stored without an answer: what lies below has to ask anew. */
  outdated: undefined
  /** The server has answered a request. */
  answered: undefined
  /** The user gave up waiting for a list. */
  cancelAllExec: ''
}

type Listener<E extends keyof AppEvents> = (payload: AppEvents[E]) => void

const listeners = new Map<keyof AppEvents, Set<Listener<never>>>()

/** Listens until the calling screen is gone, or until the returned function is called. */
export function on<E extends keyof AppEvents>(name: E, listener: Listener<E>): () => void {
  const set = listeners.get(name) ?? new Set()
  listeners.set(name, set)
  set.add(listener)
  const off = () => void set.delete(listener)
  onScopeDispose(off, true)
  return off
}

/** Whether a page that was just opened listens already: on a slow phone its code may still be on the way. */
export const isHeard = (name: keyof AppEvents): boolean => Boolean(listeners.get(name)?.size)

/** Calls the listeners, in the order in which they came, before it returns. */
export function emit<E extends keyof AppEvents>(
  name: E,
  ...payload: undefined extends AppEvents[E] ? [AppEvents[E]?] : [AppEvents[E]]
): void {
  for (const listener of [...(listeners.get(name) ?? [])] as Listener<E>[]) {
    try {
      listener(payload[0] as AppEvents[E])
    } catch (error) {
      // One screen's fault must not keep the news from the others.
      reportError(error)
    }
  }
}
