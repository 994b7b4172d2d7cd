/*
 * Fills a search screen with two lists read from storage and with the functions that change them.
 * The favourites are written back with each change; the history is written by a search and removed
 * by clearing, so in between the screen can be ahead of storage. A search goes one of two ways:
 * out as a `runsearch` event, or to the lookup page with its text left in the shared state.
 */
import { emit } from '@/app/events'
import { getNowDateLong, isEmpty } from '@/app/helpers'
import { root } from '@/app/state'
import { readJson, removeItem, setItem, type StorageKey } from '@/platform/storage'

interface SearchEntry {
  dt: string
  searchText: string
}

declare module '@/app/state' {
  interface Shared {
    /** What the business-information lookup page starts with. */
    qixinbaoFrom: string
    qixinbaosearchText: string
  }
}

/** The search popover: what is typed, the history and the favourites, newest last. */
export interface Search {
  searchText: string
  items: SearchEntry[]
  items2: SearchEntry[]
  doSearch(text: string, lookup?: boolean): void
  clearHistory(): void
  AddBookmark(text: string): void
  DeleteHistory(text: string): void
  TopBookmark(text: string): void
  DeleteBookmark(text: string): void
}

const HISTORY = 'Quor_SearchHistory_json_string'
const FAVOURITES = 'Quor_SearchFavotires_json_string'
const KEPT = 20

const without = (entries: SearchEntry[], text: string) => entries.filter(({ searchText }) => searchText !== text)
/**
 * Taking the text out before adding it keeps it unique and makes a repeat the newest: `a`, `b`,
 * `c` with `a` becomes `b`, `c`, `a`.
 */
const newest = (entries: SearchEntry[], text: string) => [
  ...without(entries, text),
  { dt: getNowDateLong(), searchText: text },
]
const store = (key: StorageKey, entries: SearchEntry[]) => setItem(key, JSON.stringify(entries))

export function searchController(screen: Search, hide: () => void): void {
  screen.searchText = ''
  screen.items = readJson(HISTORY, Array.isArray) ?? []
  screen.items2 = readJson(FAVOURITES, Array.isArray) ?? []

  screen.doSearch = (text, lookup = false) => {
    if (!isEmpty(text)) {
      screen.items = newest(screen.items, text)
      // A negative start counts from the newest end, so of 21 entries the first is not stored. The
      // screen itself keeps them all until it is set up again.
      store(HISTORY, screen.items.slice(-KEPT))
    }
    if (lookup) {
      // Both are set before the page is pushed, so that it can find them when it starts.
      root.qixinbaoFrom = 'list'
      root.qixinbaosearchText = text
      root.qixinbaoNavigator?.pushPage('html/accnt/qixinbao/qixinbao')
    } else emit('runsearch', { model: root.CURRENT_SEARCH_MODE, searchText: text })
    hide()
    screen.searchText = ''
  }
  screen.clearHistory = () => {
    removeItem(HISTORY)
    screen.items = []
  }
  screen.AddBookmark = (text) => {
    screen.items = newest(screen.items, text)
    if (!isEmpty(text)) screen.items2 = newest(screen.items2, text)
    store(FAVOURITES, screen.items2)
  }
  // The kept history follows with the next search.
  screen.DeleteHistory = (text) => (screen.items = without(screen.items, text))
  screen.TopBookmark = (text) => {
    // The top is the end of the array; a text that was not a favourite becomes one.
    screen.items2 = newest(screen.items2, text)
    store(FAVOURITES, screen.items2)
  }
  screen.DeleteBookmark = (text) => {
    screen.items2 = without(screen.items2, text)
    store(FAVOURITES, screen.items2)
  }
}
