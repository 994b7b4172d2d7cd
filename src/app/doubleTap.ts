/** Milliseconds and pixels within which two taps are one double tap. */
const SOON = 350
const NEAR = 24

/**
 * Drops the second tap of a double tap when the first one has put another page there: it would choose
 * something that the user has not even seen.
 */
export function watchDoubleTaps(): void {
  let first: { at: number; x: number; y: number; met: Element } | undefined
  let isStray = false

  const isThere = ({ x, y, met }: NonNullable<typeof first>) => met.contains(document.elementFromPoint(x, y))

  document.addEventListener(
    'pointerdown',
    ({ pointerType, timeStamp: at, clientX: x, clientY: y, target }) => {
      const isSecond = first && pointerType === 'touch' && at - first.at < SOON && Math.hypot(x - first.x, y - first.y) < NEAR
      isStray = Boolean(isSecond && !isThere(first!))
      const met = target as Element
      if (!isStray) first = { at, x, y, met: met.closest('button, label, a') ?? met }
    },
    true,
  )
  document.addEventListener(
    'click',
    (event) => {
      if (!isStray) return
      isStray = false
      event.preventDefault()
      event.stopImmediatePropagation()
    },
    true,
  )
}
