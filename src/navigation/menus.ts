import { ROOT } from '@/app/config'
import { root } from '@/app/state'
import { getItem, readJson, setItem } from '@/platform/storage'
import type { MenuItem } from '@/services/auth'
import { hasFixedMenu, isAtHome, menu } from './container'

declare module '@/app/state' {
  interface Shared {
    /** The app's menu items, and what the user sees of them by kind. */
    WORKSPACE_ITEMS: MenuItem[]
    WORKSPACE_FUNC_ITEMS: MenuItem[]
    WORKSPACE_REPORT_ITEMS: MenuItem[]
    /** The chart cards of the home screen. */
    homeReportListNum: string[]
    WORKSPACE_MOBILECARPIN_ITEMS: MenuItem[]
    WORKSPACE_MENU_ITEMS: MenuItem[]
    WORKSPACE_MENU_ITEMS2: MenuItem[]
    /** The menu item whose screen was opened last. */
    currentMenu: MenuItem | undefined
  }
}

/** The line that the user signed in on; it holds for the life of the page. */
export const offline = getItem('Quor_user_offline')

const COPY = 'Quor_workspace_json_string'

/**
 * Builds the menu lists from the user's items and the display choices kept on the phone. The user
 * can hide what the server shows, never the other way round.
 */
export function LoadDefaultSetting(): void {
  const kept = readJson<Partial<MenuItem>[]>(COPY, Array.isArray) ?? []
  const choices = new Map<unknown, MenuItem['display'] | undefined>()
  for (const item of kept) if (item && !choices.has(item.name)) choices.set(item.name, item.display)
  const items = root.user.list
    .filter(({ menuSource }) => menuSource === 'QZ_APP')
    .map((item) => ({ ...item, display: item.display === 'Y' ? (choices.get(item.name) ?? 'Y') : item.display }))
  setItem(COPY, JSON.stringify(items))

  const shown = (type: MenuItem['type']) => items.filter((item) => item.type === type && item.display === 'Y')
  root.WORKSPACE_ITEMS = items
  root.WORKSPACE_FUNC_ITEMS = shown('fun')
  root.WORKSPACE_REPORT_ITEMS = shown('report')
  root.homeReportListNum = shown('homeReport').map(({ code }) => code)
  root.WORKSPACE_MOBILECARPIN_ITEMS = shown('mobileCarPin')
  root.WORKSPACE_MENU_ITEMS = shown('menu')
  root.WORKSPACE_MENU_ITEMS2 = shown('menu2')
}

export const byOrder = <T extends { orderNum: number | string }>(items: T[]): T[] =>
  [...items].sort((a, b) => Number(a.orderNum) - Number(b.orderNum))

const FIXED_PAGES: Record<string, string> = {
  home: ROOT.INDEX_PAGE,
  baiduMaps: 'html/map/baidu.maps.html',
  notice: 'html/notice/notice.list.html',
  message: 'html/message/message.list.html',
  set: 'html/system/system.html',
  chartDemo: 'html/report/chart.demo.html',
}

/** The side menu knows two more. */
const SIDE_MENU_PAGES: Record<string, string> = {
  ...FIXED_PAGES,
  product: 'html/product/person.product.html',
  dmsProduct: 'html/product/dmsProduct.list.html',
}

/** The code that the side menu opened last: tapped again it only closes the menu. */
let lastMenu = ''

/** On the offline line a module's offline variant comes first. */
function itemOf(code: string): MenuItem | undefined {
  const find = (items: MenuItem[]) => items.find((item) => item.code === code)
  return (offline === 'N' ? find(root.WORKSPACE_MENU_ITEMS2) : undefined) ?? find(root.WORKSPACE_MENU_ITEMS)
}

/** Opens the module of a menu code; a code that the user doesn't have opens nothing. */
export function gotoMenu(code: string): void {
  root.currentMenu = root.WORKSPACE_MENU_ITEMS.find((item) => item.code === code)
  lastMenu = ''
  if (!(code in FIXED_PAGES)) root.forumModel = undefined
  const path = FIXED_PAGES[code] ?? itemOf(code)?.path
  if (path) menu.setMainPage(path)
}

/** Opens an entry of the side menu. */
export function gomenu(code: string): void {
  const isShared = menu.path.includes('ext.list')
  if (code === lastMenu && !hasFixedMenu() && !isShared) return menu.toggleMenu()
  lastMenu = code
  const fixed = SIDE_MENU_PAGES[code]
  if (fixed) return menu.setMainPage(fixed)
  root.forumModel = undefined
  const item = itemOf(code)
  if (!item) return
  root.currentMenu = item
  menu.setMainPage(item.path)
}

/** Opens the module that a form without a list below it belongs to; home for a user who doesn't have it. */
export function returnTo(code: string): void {
  if (itemOf(code)) gotoMenu(code)
  else goHome()
}

export function goHome(): void {
  lastMenu = ''
  menu.setMainPage(ROOT.INDEX_PAGE)
}

/** Loads a page that no menu item stands for. */
export function openContent(path: string): void {
  lastMenu = ''
  menu.setMainPage(path)
}

/** False on the home screen, where there is nothing to go back to. */
export function backToHome(): boolean {
  if (isAtHome()) return false
  goHome()
  return true
}
