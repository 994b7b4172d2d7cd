import { effectScope, markRaw, onScopeDispose, shallowReactive, shallowRef, watch } from 'vue'
import type { Handed, PagePath, Pages } from './pages'

/** A page on the screen. */
export interface OpenPage {
  /** The stack that it lies on; none below a page of the side menu. */
  stack?: PageStack
  /** What its screen does when the user goes back, where that is more than taking it away. */
  back?: () => void
}

interface StackedPage extends OpenPage {
  stack: PageStack
  path: string
  data: unknown
  key: number
}

/**
 * Pages that lie over a screen, the last one on top. A screen makes one, shows it with
 * `<PageStack>`, and whatever is pushed on it sees the screen's state.
 */
export interface PageStack {
  readonly id: number
  readonly pages: readonly StackedPage[]
  pushPage<P extends PagePath>(path: P, ...data: Handed<Pages[P]>): void
  /** For a path that the server has named. */
  pushPath(path: string, data?: unknown): void
  /** Without a page to take away it does nothing. */
  popPage(): void
  /** Takes away every page. */
  resetToPage(): void
}

let stacks = 0
let keys = 0
/** Stacks in the order in which their pages were pushed, for the device's back button. */
const history: PageStack[] = []

/** The page on top of all stacks; none over a page of the side menu. */
export const topPage = shallowRef<StackedPage>()
const noteTop = () => void (topPage.value = history.at(-1)?.pages.at(-1))

export function createStack(): PageStack {
  const pages = shallowReactive<StackedPage[]>([])
  let isOpen = true
  const stack: PageStack = markRaw({
    id: ++stacks,
    pages,
    pushPage: (path, ...[data]) => stack.pushPath(path, data),
    pushPath(path, data) {
      if (!isOpen) return
      pages.push({ path, data, key: ++keys, stack })
      history.push(stack)
      noteTop()
    },
    popPage() {
      if (!pages.pop()) return
      history.splice(history.lastIndexOf(stack), 1)
      noteTop()
    },
    resetToPage() {
      while (pages.length) stack.popPage()
    },
  })
  // The back button must not look for pages whose screen is gone, nor a late reply open one there.
  onScopeDispose(() => {
    stack.resetToPage()
    isOpen = false
  }, true)
  return stack
}

/** Goes back from the page that was pushed last, on whichever stack. False when there is none. */
export function popLatestPage(): boolean {
  const stack = history.at(-1)
  if (!stack) return false
  const back = stack.pages.at(-1)?.back ?? stack.popPage
  back()
  return true
}

/** Runs once when the page, by default the one on top now, is taken away; at once where it isn't there. */
export function whenLeft(stack: PageStack, left: () => void, page = stack.pages.at(-1)): void {
  const scope = effectScope(true)
  const isThere = () => page !== undefined && stack.pages.includes(page)
  const check = (there: boolean) => {
    if (there) return
    scope.stop()
    left()
  }
  scope.run(() => watch(isThere, check, { flush: 'sync', immediate: true }))
}
