import { onScopeDispose } from 'vue'
import { getNowDateShort } from './helpers'

/** Runs when another day has begun, with the one before: a screen may have been open overnight. */
export function onNewDay(run: (before: string) => void): void {
  let day = getNowDateShort()
  const check = () => {
    const before = day
    day = getNowDateShort()
    if (day !== before) run(before)
  }
  // A sleeping phone has no timers.
  document.addEventListener('visibilitychange', check)
  const timer = setInterval(check, 60_000)
  onScopeDispose(() => {
    clearInterval(timer)
    document.removeEventListener('visibilitychange', check)
  })
}
