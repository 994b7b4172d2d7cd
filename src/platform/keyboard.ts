const field = () => {
  const focused = document.activeElement
  return focused instanceof HTMLElement && focused !== document.body ? focused : undefined
}

/** Puts the on-screen keyboard away: what comes up now must not lie behind it, nor the typing go on below. */
export const leaveField = (): void => field()?.blur()

export const isTyping = (): boolean => field()?.matches('input, textarea') ?? false

/** Not every web view brings the field back into view that a keyboard or a turn of the phone has covered. */
export function keepFieldInView(): void {
  globalThis.visualViewport?.addEventListener('resize', () => {
    // On the app's own keypad the focus moves from key to key.
    const typed = document.querySelector('.Amount-select') ?? (isTyping() ? field() : undefined)
    typed?.scrollIntoView({ block: 'nearest' })
  })
}
