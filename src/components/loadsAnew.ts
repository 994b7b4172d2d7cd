import { hasInjectionContext, inject, watch } from 'vue'
import { on } from '@/app/events'
import { measureClock } from '@/services/clock'
import { SEEN } from './keys'

/** Any question would do: it is the answer that counts, and one serves all. */
let asking: Promise<unknown> | undefined
const askServer = () => (asking ??= measureClock().finally(() => (asking = undefined)))

/**
 * Loads again what a screen shows of the server, after a page over it has left it in doubt: once the user sees the screen
 * and the server can be reached. Until then everything stays as it is. `ListFooter` does it for its list.
 */
export function loadsAnew(load: () => unknown): void {
  const isSeen = (hasInjectionContext() && inject(SEEN, undefined)) || (() => true)
  let isDue = false
  const ask = () => void (isDue && isSeen() && askServer())
  on('outdated', () => {
    isDue = true
    ask()
  })
  watch(isSeen, ask)
  on('answered', () => {
    if (!isDue || !isSeen()) return
    isDue = false
    load()
  })
}
