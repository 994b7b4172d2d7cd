import { shallowReactive } from 'vue'
import { ROOT } from '@/app/config'
import { root } from '@/app/state'
import type { PageStack } from '@/app/stack'
import { createPopover, type PopoverHandle } from '@/platform/dialogs'
import { menu } from './container'
import HeaderTab from './HeaderTab.vue'
import QuickCreate from './QuickCreate.vue'
import Search from './Search.vue'

/** A data scope that a list offers in its header. */
export interface HeaderView {
  value: string
  security: string
  orderNum: number | string
}

declare module '@/app/state' {
  interface Shared {
    /** The search model of the list that the search popover is open for. */
    CURRENT_SEARCH_MODE: string
    CURRENT_TOP_VALUE: { topmode: string; topvalue: string }
    CURRENT_TOP_SHOW: HeaderView[]
    /** The search popover offers the business-information lookup, which opens on this stack. */
    showQiXinBaoButton: boolean
    qixinbaoNavigator: PageStack | undefined
  }
}

Object.assign(root, {
  CURRENT_SEARCH_MODE: '',
  CURRENT_TOP_VALUE: { topmode: '', topvalue: '' },
  CURRENT_TOP_SHOW: [],
  showQiXinBaoButton: false,
})

export const searchpopover = createPopover(Search)
export const headertabpopover = createPopover(HeaderTab)
export const quickCreatePopover = createPopover(QuickCreate)

/** The popovers of the list toolbars, once a toolbar has made them. */
export const toolbarPopovers = shallowReactive<{ orderbyPopover?: PopoverHandle; filterDialog?: PopoverHandle }>({})

export function closeToolbarPopovers(): void {
  toolbarPopovers.filterDialog?.hide()
  toolbarPopovers.orderbyPopover?.hide()
}

/** Opens or closes the side menu. */
export function PxaMenu(): void {
  closeToolbarPopovers()
  if (ROOT.CLIENT_TYPE === 'ipad' || isChoosing()) return
  menu.toggleMenu()
}

/** The buttons of the toolbar step back while its search or its header views are open. */
export const isChoosing = (): boolean => searchpopover.visible || headertabpopover.visible

/** Opens or closes the search of the list that `searchmodel` names. */
export function showSearch(event: Event, searchmodel: string, lookup = false, stack?: PageStack): void {
  closeToolbarPopovers()
  root.showQiXinBaoButton = Boolean(lookup && stack)
  if (stack) root.qixinbaoNavigator = stack
  root.CURRENT_SEARCH_MODE = searchmodel
  searchpopover.toggle(event)
}

/** Opens or closes the choice of header views of the list that `topmode` names. */
export function showHeaderTab(event: Event, topmode: string, topvalue: string): void {
  closeToolbarPopovers()
  root.CURRENT_TOP_VALUE = { topmode, topvalue }
  headertabpopover.toggle(event)
}
