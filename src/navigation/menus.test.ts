import { beforeEach, expect, test, vi } from 'vitest'
import type { MenuItem } from '@/services/auth'

const item = (code: string, more: Partial<MenuItem> = {}): MenuItem => ({
  code, name: `模块${code}`, path: `html/${code}.html`, type: 'menu', display: 'Y', menuSource: 'QZ_APP', orderNum: 1, ...more,
})
const dot = item('dot')
const dotOffline = item('dot', { type: 'menu2', path: 'html/dotOffLine/dot.html' })
const ext = item('freezer', { path: 'html/ext/ext.list.html' })

/** The shell as it comes up on a line, for a user with the given menu. */
async function start(line: 'Y' | 'N' | '', list: MenuItem[], client = 'android') {
  vi.resetModules()
  localStorage.setItem('Quor_user_offline', line)
  const { root } = await import('@/app/state')
  const { ROOT } = await import('@/app/config')
  const menus = await import('./menus')
  const { menu } = await import('./container')
  ROOT.CLIENT_TYPE = client as typeof ROOT.CLIENT_TYPE
  root.user = { list } as typeof root.user
  menus.LoadDefaultSetting()
  return { root, menu, ...menus }
}

beforeEach(() => localStorage.clear())

const COPY = 'Quor_workspace_json_string'

test.each<[string, Partial<MenuItem>, string, 0 | 1]>([
  ['shown by the server, hidden by the user', {}, '[{"name":"模块dot","display":"N"},{"name":"模块dot","display":"Y"}]', 0],
  ['hidden by the server, shown by the user', { display: 'N' }, '[{"name":"模块dot","display":"Y"}]', 0],
  ['new to the user', {}, '[{"name":"别的","display":"N"}]', 1],
  ['beside a copy that cannot be read', {}, '[{', 1],
  ['of another app', { menuSource: 'CRM' }, '', 0],
])('an item %s', async (_case, more, copy, shown) => {
  localStorage.setItem(COPY, copy)
  const { root } = await start('Y', [{ ...dot, ...more }])
  expect(root.WORKSPACE_MENU_ITEMS).toHaveLength(shown)
  expect(JSON.parse(localStorage.getItem(COPY)!)).toEqual(root.WORKSPACE_ITEMS)
})

test('each kind has its list, in the order of the server', async () => {
  const kinds = ['fun', 'report', 'mobileCarPin', 'menu', 'menu2', 'menu'] as const
  const { root } = await start('Y', kinds.map((type, i) => item(String(i), { type, orderNum: -i })))
  const { WORKSPACE_FUNC_ITEMS, WORKSPACE_REPORT_ITEMS, WORKSPACE_MOBILECARPIN_ITEMS, WORKSPACE_MENU_ITEMS, WORKSPACE_MENU_ITEMS2 } = root
  const lists = [WORKSPACE_FUNC_ITEMS, WORKSPACE_REPORT_ITEMS, WORKSPACE_MOBILECARPIN_ITEMS, WORKSPACE_MENU_ITEMS, WORKSPACE_MENU_ITEMS2]
  expect(lists.map((list) => list.map(({ code }) => code).join())).toEqual(['0', '1', '2', '3,5', '4'])
})

test.each([
  ['Y', 'dot', 'html/dot.html'],
  ['', 'dot', 'html/dot.html'],
  ['N', 'dot', 'html/dotOffLine/dot.html'],
  ['N', 'freezer', 'html/ext/ext.list.html'],
  ['Y', 'set', 'html/system/system.html'],
  ['Y', 'unknown', 'html/main/main.html'],
] as const)('on the line "%s" the code %s opens %s', async (line, code, path) => {
  const list = [dotOffline, dot, ext]
  for (const way of ['gotoMenu', 'gomenu'] as const) {
    const shell = await start(line, list)
    shell[way](code)
    expect(shell.menu.path).toBe(path)
  }
})

test('on the offline line the grid keeps the module itself as the current one, the side menu its variant', async () => {
  const { root, gotoMenu, gomenu } = await start('N', [dotOffline, dot])
  gotoMenu('dot')
  expect(root.currentMenu).toEqual(dot)
  gomenu('dot')
  expect(root.currentMenu).toEqual(dotOffline)
})

test('a fixed entry of the side menu leaves the current module, and only the side menu knows the products', async () => {
  const { root, menu, gomenu, gotoMenu } = await start('Y', [dot])
  gomenu('dot')
  gomenu('product')
  expect([menu.path, root.currentMenu?.code]).toEqual(['html/product/person.product.html', 'dot'])
  gotoMenu('dmsProduct')
  expect(menu.path).toBe('html/product/person.product.html')
})

test.each([
  ['android', 'dot', 1],
  ['ipad', 'dot', 2],
  // Many modules share this page.
  ['android', 'freezer', 2],
])('on %s the entry %s tapped twice loads its page %d times', async (client, code, loads) => {
  const { menu, gomenu, goHome } = await start('Y', [dot, ext], client)
  gomenu(code)
  menu.isOpen = true
  gomenu(code)
  expect([menu.shown, menu.isOpen]).toEqual([loads, false])
  goHome()
  gomenu(code)
  expect(menu.shown).toBe(loads + 2)
})

test('a form without a list below it returns to its module, or home where the user has none', async () => {
  const { menu, returnTo } = await start('Y', [dot])
  returnTo('dot')
  expect(menu.path).toBe('html/dot.html')
  returnTo('clue')
  expect(menu.path).toBe('html/main/main.html')
})
