import type { PageStack } from '@/app/stack'
import { root } from '@/app/state'
import { closeToolbarPopovers, headerPopovers } from '@/navigation/header'
import { createPopover } from '@/platform/dialogs'
import HeaderTab from './HeaderTab.vue'
import Search from './Search.vue'

/** A data scope that a list offers in its header. */
export interface HeaderView {
  value: string
  security: string
  orderNum: number | string
  /** The entry is no view: it leads elsewhere. */
  open?: () => void
}

declare module '@/app/state' {
  interface Shared {
    /** The search model of the list that the search popover is open for. */
    CURRENT_SEARCH_MODE: string
    CURRENT_TOP_VALUE: { topmode: string; topvalue: string }
    /** The header views that the popover offers; a screen's own hide them from the pages over it. */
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

Object.assign(headerPopovers, { search: searchpopover, views: headertabpopover })

/** Opens or closes the search of the list that `searchmodel` names. */
export function showSearch(event: Event, searchmodel: string, lookup = false, stack?: PageStack): void {
  closeToolbarPopovers()
  root.showQiXinBaoButton = Boolean(lookup && stack)
  if (stack) root.qixinbaoNavigator = stack
  root.CURRENT_SEARCH_MODE = searchmodel
  searchpopover.toggle(event)
}

/** Opens or closes the choice of header views of the list that `topmode` names. */
export function showHeaderTab(event: Event, topmode: string, topvalue: string, views: HeaderView[]): void {
  closeToolbarPopovers()
  root.CURRENT_TOP_SHOW = views
  root.CURRENT_TOP_VALUE = { topmode, topvalue }
  headertabpopover.toggle(event)
}
