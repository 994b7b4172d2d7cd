/*
 * Drives the search popover's controller through the functions it puts on a screen, then checks
 * that screen, localStorage and the `runsearch` events. Opening a second screen stands for loading
 * the page again: it starts from the stored lists alone, which is how the tests tell kept changes
 * from those held in memory.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import { on, type AppEvents } from '@/app/events'
import { createStack } from '@/app/stack'
import { root } from '@/app/state'
import { searchController, type Search } from './search.controller'

const HISTORY = 'Quor_SearchHistory_json_string'
const FAVOURITES = 'Quor_SearchFavotires_json_string'

const heard: AppEvents['runsearch'][] = []
on('runsearch', (search) => heard.push(search))
// Emptied in place, because the listener above holds on to this array; a new array would stay
// empty.
beforeEach(() => void (heard.length = 0))

/** The popover of a page that was just loaded. */
function open(hide = vi.fn()) {
  const screen = reactive({} as Search)
  searchController(screen, hide)
  return screen
}
const texts = (entries: Search['items']) => entries.map(({ searchText }) => searchText).join('')
const kept = (key: string) => texts(JSON.parse(localStorage.getItem(key) ?? '[]'))

test('the history holds every text once, the newest last, and keeps twenty', () => {
  const screen = open()
  // These are 23 searches for 21 different texts. The repeated `c` and `a` move to the end, so the
  // screen shows 21 entries, while storage takes the last 20 and loses `b`.
  for (const text of 'abcdefghijklmnopqrstuca') screen.doSearch(text)
  expect(texts(screen.items)).toBe('bdefghijklmnopqrstuca')
  expect(kept(HISTORY)).toBe('defghijklmnopqrstuca')
  expect(texts(open().items)).toBe('defghijklmnopqrstuca')
})

test.each(['', '  '])('the search for "%s" shows the whole list again and is not kept', (text) => {
  const hide = vi.fn()
  root.CURRENT_SEARCH_MODE = 'dotList'
  const screen = open(hide)
  screen.searchText = text
  screen.doSearch(text)
  // The blank text is still sent, untrimmed; it is the history that skips it.
  expect(heard).toEqual([{ model: 'dotList', searchText: text }])
  expect([screen.items, screen.searchText]).toEqual([[], ''])
  expect(hide).toHaveBeenCalledOnce()
})

test('favourites', () => {
  const screen = open()
  for (const text of 'abc') screen.doSearch(text)
  screen.AddBookmark('a')
  screen.AddBookmark('b')
  screen.AddBookmark('a')
  // The history goes from `abc` through `bca` and `cab` to `cba`, as a bookmark moves its text to
  // the end there too; the favourites go from `a` through `ab` to `ba`.
  expect([texts(screen.items), kept(FAVOURITES)]).toEqual(['cba', 'ba'])
  screen.TopBookmark('b')
  expect(kept(FAVOURITES)).toBe('ab')
  screen.DeleteBookmark('a')
  screen.clearHistory()
  expect([texts(open().items), texts(open().items2)]).toEqual(['', 'b'])
})

test('a text taken off the history is gone for good with the next search', () => {
  const screen = open()
  for (const text of 'ab') screen.doSearch(text)
  screen.DeleteHistory('a')
  // Storage still holds `ab` here; the search for `c` then writes the screen's list, without `a`.
  expect([texts(screen.items), texts(open().items)]).toEqual(['b', 'ab'])
  screen.doSearch('c')
  expect(texts(open().items)).toBe('bc')
})

test('the look-up of a company opens its page in place of a search', () => {
  root.qixinbaoNavigator = createStack()
  open().doSearch('金穗', true)
  expect(root.qixinbaoNavigator.pages.map(({ path }) => path)).toEqual(['html/accnt/qixinbao/qixinbao'])
  expect([root.qixinbaoFrom, root.qixinbaosearchText, heard]).toEqual(['list', '金穗', []])
})

test('a history that cannot be read is removed', () => {
  localStorage.setItem(HISTORY, '{broken')
  expect(open().items).toEqual([])
  expect(localStorage.getItem(HISTORY)).toBeNull()
})
