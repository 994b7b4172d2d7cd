import { on } from '@/app/events'
import { isEmpty } from '@/app/helpers'
import type { PageFor } from '@/app/pages'
import type { PageStack } from '@/app/stack'
import { root } from '@/app/state'
import { closeToolbarPopovers } from '@/navigation/header'
import type { MenuItem } from '@/services/auth'
import { queryNextPageInfo, queryPageInfo, queryStored, type PageInfo } from '@/services/page'
import type { HeaderView } from './popovers'

/** What every screen of a menu item has: the header view shown and its data scope. */
export interface BasicScreen {
  currentvalue: string
  security: string
  /** The views that its header offers. A list that lies over another one has its own. */
  CURRENT_TOP_SHOW: HeaderView[]
}

/** Offers header views: those of the current menu item unless the screen brings its own. */
export function BasicController(screen: BasicScreen, views = viewsOf(root.currentMenu)): void {
  screen.CURRENT_TOP_SHOW = views
  chooseFirst(screen, views)
}

function viewsOf(item: MenuItem | undefined): HeaderView[] {
  if (!item) return []
  const views = item.securityMenuList ?? []
  return views.length
    ? views.map(({ name, securityMode, orderNum }) => ({ value: name, security: securityMode, orderNum }))
    : [{ value: `我的${item.name}`, security: 'my', orderNum: '1' }]
}

/** The first in the server's order, which is not the order of the choice. */
function chooseFirst(screen: BasicScreen, [first]: HeaderView[]): void {
  if (!first) return
  screen.currentvalue = first.value
  screen.security = first.security
}

/** Shows another header view when the user chooses it for the list that `model` names; `load` gets its rows. */
export function onViewChosen(screen: BasicScreen, model: () => string, load: () => void): void {
  on('headertabselect', ({ topmode, topvalue }) => {
    const view = screen.CURRENT_TOP_SHOW.find(({ value }) => value === topvalue)
    if (topmode !== model() || !view) return
    if (view.open) return view.open()
    screen.currentvalue = topvalue
    screen.security = view.security
    load()
  })
}

/** What tells one list from another. The fields are named, so that the pages pushed on the list find them. */
export interface ListContract<S> {
  /** The field with the list's page state. */
  currentDataVar: keyof S & string
  /** The field with the record of the item page. It and the page are missing where rows open nothing. */
  currentItemDataVar?: keyof S & string
  /** The name under which the list is searched. */
  currentsearchModel: string
  /** The page of a row, and of a new record unless that has one of its own. */
  ItemPagePath?: PageFor
  newItemPath?: PageFor
  /** Title of a list that no menu item stands for, in place of header views. */
  title?: string
  /** Header views of the list's own, in place of the menu item's. */
  views?: HeaderView[]
  /** Rows that the phone keeps itself, in place of the server's. */
  stored?: (params: Record<string, unknown>) => Promise<object[]>
}

export interface ListScreen extends BasicScreen {
  /** Both may change while the list is open. */
  currentsearchModel: string
  ItemPagePath: PageFor
  /** Loads the first page without a search text. */
  initData(): void
  /** Loads the first page with the filters as they are. */
  reload(): void
  /** Loads the first page with filters that end with the next search or header view. */
  narrow(params: Record<string, unknown>): void
  /** Loads the first page of what holds the text. */
  searchFor(text: string): void
  searchMore(): void
  gotoItemPage(stack: PageStack, row: object): void
  newItemPage(stack: PageStack): void
}

/**
 * Behaviour of a list screen: loading, search, header views, opening a row. Create the list's page
 * state first; `initData` then loads it.
 */
export function BasicListController<S extends ListScreen>(screen: S, { title, views, newItemPath, stored, ...contract }: ListContract<S>): void {
  BasicController(screen, title === undefined ? views : [])
  // Not the data scope of the list that it may lie over.
  if (title !== undefined) Object.assign(screen, { currentvalue: title, security: '' })
  Object.assign(screen, contract)
  const { currentDataVar, currentItemDataVar } = contract
  const list = () => screen[currentDataVar] as PageInfo<unknown>
  const load = (params: Record<string, unknown>) => {
    const now = list()
    now.params = { ...now.params, ...params }
    if (stored) return void queryStored(now, () => stored(now.params) as Promise<unknown[]>)
    screen[currentDataVar] = queryPageInfo(now) as S[typeof currentDataVar]
  }
  /** What the filters were before the list was narrowed for the time being. */
  let narrowed: Record<string, unknown> = {}

  screen.searchFor = (searchText) => load({ ...narrowed, searchText, security: screen.security })
  screen.initData = () => screen.searchFor('')
  screen.narrow = (params) => {
    const before = { ...list().params, ...narrowed }
    load({ ...narrowed, ...params })
    narrowed = Object.fromEntries(Object.keys(params).map((name) => [name, before[name]]))
  }
  screen.reload = () => load({})
  screen.searchMore = () => {
    screen[currentDataVar] = queryNextPageInfo(list()) as S[typeof currentDataVar]
  }
  on('runsearch', ({ model, searchText }) => {
    if (model === screen.currentsearchModel) screen.searchFor(searchText)
  })
  // A screen may have put its own in place of it.
  onViewChosen(screen, () => screen.currentsearchModel, () => screen.initData())
  if (currentItemDataVar) openItems(screen, currentItemDataVar, () => undefined, newItemPath)
}

type ItemContract<S> = Required<Pick<ListContract<S>, 'currentItemDataVar'>> &
  Partial<Pick<ListContract<S>, 'ItemPagePath'>> & {
    /** Makes the record of a screen that was opened without one. */
    defaultItemInfo?: () => object
  }

export interface ItemScreen extends BasicScreen {
  /** The record can be looked at and not edited; the screen's own rules decide before this base runs. */
  ItemPageIsReadOnly: boolean
  /** Without one of its own it opens records as the list below does. */
  ItemPagePath: PageFor
  gotoItemPage(stack: PageStack, row: object): void
  newItemPage(stack: PageStack): void
}

/** Behaviour of an item screen: the record the list passed on, or a new one. */
export function BasicItemController<S extends ItemScreen>(screen: S, contract: ItemContract<S>): void {
  const { currentItemDataVar, defaultItemInfo, ItemPagePath } = contract
  // The header views on offer stay those of the list that it lies on.
  chooseFirst(screen, viewsOf(root.currentMenu))
  if (ItemPagePath) screen.ItemPagePath = ItemPagePath
  // What the screen below decided for itself does not concern this one.
  if (!Object.hasOwn(screen, 'ItemPageIsReadOnly')) screen.ItemPageIsReadOnly = false
  if (isEmpty(screen[currentItemDataVar]) && defaultItemInfo) {
    screen[currentItemDataVar] = defaultItemInfo() as S[typeof currentItemDataVar]
  }
  openItems(screen, currentItemDataVar, () => defaultItemInfo?.())
}

function openItems<S extends ItemScreen | ListScreen>(
  screen: S,
  currentItemDataVar: keyof S & string,
  newItem: () => object | undefined,
  newItemPath?: PageFor,
): void {
  const open = (stack: PageStack, item: object | undefined, path = screen.ItemPagePath) => {
    screen[currentItemDataVar] = item as S[typeof currentItemDataVar]
    stack.pushPage(path)
  }
  // The row itself: what the item page changes shows in the list at once.
  screen.gotoItemPage = (stack, row) => open(stack, row)
  screen.newItemPage = (stack) => {
    closeToolbarPopovers()
    open(stack, newItem(), newItemPath)
  }
}
