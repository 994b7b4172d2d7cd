import { shallowReactive, shallowRef } from 'vue'
import { ROOT } from '@/app/config'
import { normalPath } from '@/app/pages'
import { createStack, type OpenPage } from '@/app/stack'
import { hidePopovers } from '@/platform/dialogs'
import { forgetAttempts } from '@/services/attempts'

const wide = matchMedia('(min-width: 640px)')
const isWide = shallowRef(wide.matches)
// Old web views know no events of it.
wide.addEventListener?.('change', () => (isWide.value = wide.matches))

/** A tablet has the side menu always in view, unless another app has left it the width of a phone. */
export const hasFixedMenu = (): boolean => ROOT.CLIENT_TYPE === 'ipad' && isWide.value

/** The side menu and the page beside it. */
export const menu = shallowReactive({
  /** The page in the content area. */
  path: ROOT.INDEX_PAGE,
  page: {} as OpenPage,
  /** Counts the pages shown, so that the same path opened again is a new screen. */
  shown: 0,
  isOpen: false,
  setMainPage(path: string) {
    whenReady = []
    hidePopovers()
    forgetAttempts()
    menu.path = path
    menu.page = {}
    menu.shown++
    menu.isOpen = false
  },
  toggleMenu() {
    menu.isOpen = !menu.isOpen
  },
})

let whenReady: (() => void)[] = []

/** Runs once the page that was just loaded listens; never when another one takes its place. */
export const onContentReady = (run: () => void): void => void whenReady.push(run)

export function contentReady(): void {
  const waiting = whenReady
  whenReady = []
  waiting.forEach((run) => run())
}

export const isAtHome = (): boolean => normalPath(menu.path) === normalPath(ROOT.INDEX_PAGE)

/** Pages that cover the whole screen, the side menu included. */
export const homepageNavigator = createStack()
