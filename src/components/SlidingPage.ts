import { h, setTransitionHooks, type FunctionalComponent, type TransitionHooks } from 'vue'
import { comeUp, giveFocusBack } from './focus'

const AWAY = { transform: 'translateX(100%)' }
const HERE = { transform: 'none' }
const TIME = { duration: 260, easing: 'cubic-bezier(.32, .72, 0, 1)' }

const slide = (page: HTMLElement, way: Keyframe[]) =>
  matchMedia('(prefers-reduced-motion: reduce)').matches ? undefined : page.animate(way, TIME)

/**
 * A page that leaves has ended by then: its component is unmounted and hears no events. Only its elements
 * stay until they are out of sight.
 */
const hooks: TransitionHooks<HTMLElement> = {
  mode: 'default',
  persisted: false,
  beforeEnter: comeUp,
  enter: (page) => void slide(page, [AWAY, HERE]),
  leave(page, remove) {
    void giveFocusBack(page)
    page.classList.replace('stacked', 'leaving')
    page.setAttribute('inert', '')
    page.setAttribute('aria-hidden', 'true')
    const animation = slide(page, [HERE, AWAY])
    if (animation) animation.onfinish = remove
    else remove()
  },
  clone: () => hooks,
}

/** An element that comes from the right and leaves the same way. */
export const SlidingPage: FunctionalComponent = (_, { attrs, slots }) => {
  const page = h('div', attrs, slots.default?.())
  setTransitionHooks(page, hooks as TransitionHooks)
  return page
}
SlidingPage.inheritAttrs = false
