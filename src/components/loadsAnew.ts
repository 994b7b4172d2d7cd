import { hasInjectionContext, inject, watch } from 'vue'
import { on } from '@/app/events'
import { measureClock } from '@/services/clock'
import { SEEN } from './keys'

/**
 * Loads again what a screen shows of the server, after a page over it has left it in doubt: once the user sees the screen
 * and the server can be reached. Until then everything stays as it is. `ListFooter` does it for its list.
 */
export function loadsAnew(load: () => unknown): void {
  const isSeen = (hasInjectionContext() && inject(SEEN, undefined)) || (() => true)
  let isDue = false
  // Any question would do: it is the answer that counts.
  const ask = () => void (isDue && isSeen() && measureClock())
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
