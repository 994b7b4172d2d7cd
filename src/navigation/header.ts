import { shallowReactive } from 'vue'
import type { PopoverHandle } from '@/platform/dialogs'
import { hasFixedMenu, menu } from './container'

/** What can be open below the header of a page. Whoever makes one of them names it here. */
export const headerPopovers = shallowReactive<Partial<Record<'search' | 'views' | 'order' | 'filter', PopoverHandle>>>({})

export function closeToolbarPopovers(): void {
  headerPopovers.filter?.hide()
  headerPopovers.order?.hide()
}

/** The buttons of the header step back while its search or its views are open. */
export const isChoosing = (): boolean => Boolean(headerPopovers.search?.visible || headerPopovers.views?.visible)

/** Opens or closes the side menu. */
export function PxaMenu(): void {
  closeToolbarPopovers()
  if (hasFixedMenu() || isChoosing()) return
  menu.toggleMenu()
}
