/** Menu entries by user group: code, name, page, icon, colour. */
type Entry = readonly [code: string, name: string, path: string, icon: string, iconColor: string]

const VIEWS = {
  my: [['我的', 'my']],
  manager: [['我的', 'my'], ['下属', 'subOrg']],
} as const

const sales: Entry[] = [
  ['dot', '网点', 'html/dot/dot.html', 'store', '#3b7dd8'],
]
const dealer: Entry[] = [
  ['dot', '网点', 'html/DMS/dot/dot.html', 'store', '#3b7dd8'],
]
const ka: Entry[] = [
  ['kaStore', 'KA网点', 'html/kaStore/kaStore.html', 'shopping-cart', '#3b7dd8'],
]
const MENUS: Record<string, Entry[]> = { sales, supervisor: sales, dealer, ka, partner: sales }

/** The menu items of a user group as the login reply carries them. */
export function menuOf(group: string) {
  const views = group === 'supervisor' ? VIEWS.manager : VIEWS.my
  return (MENUS[group] ?? []).map(([code, name, path, icon, iconColor], index) => ({
    id: `${group}-${code}`, code, name, path, icon, iconColor, type: 'menu', display: 'Y', menuSource: 'QZ_APP', orderNum: index + 1,
    securityMenuList: views.map(([title, securityMode], at) => ({ name: title + name, securityMode, orderNum: at + 1 })),
  }))
}
