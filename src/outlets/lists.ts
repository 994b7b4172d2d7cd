import type { PageFor } from '@/app/pages'
import type { Account, AccountFamily } from '@/services/account'

/** What tells the lists of outlets and KA stores apart. */
export interface AccountList {
  /** Shown until the menu item's first header view takes its place; a stored list keeps it. */
  title: string
  acctType: Account['acctType']
  /** The page of a row. */
  item: PageFor
  /** The server's family of paths. Without one the list shows what is stored on the phone. */
  server?: AccountFamily
  /** Only outlets of the signed-in user's own dealer. */
  ofDealer?: boolean
  /** Can be narrowed to a province, city or district. */
  byArea?: boolean
  /** How a new record begins: with an empty form or on the map of what is near. */
  creates?: 'form' | 'nearby'
  /** Has a button that leads back to the home screen. */
  home?: boolean
}

const outlets: AccountList = {
  title: '我的网点',
  acctType: 'Store',
  item: 'html/dot/dot.item.main',
  server: '/qz/accounts',
  byArea: true,
}

export const lists = {
  sales: { ...outlets, creates: 'form' },
  nearby: { ...outlets, creates: 'nearby' },
  dealer: { ...outlets, item: 'html/DMS/dot/dot.item.main', ofDealer: true, home: true },
  ka: { title: '我的KA网点', acctType: 'KAStore', item: 'html/kaStore/kaStore.item.main', server: '/qz/kaAccounts' },
  storedOutlets: { title: '网点列表', acctType: 'Store', item: 'html/dotOffLine/dot.item.main' },
  storedKaStores: { title: '我的KA网点', acctType: 'KAStore', item: 'html/kaStoreOffLine/kaStore.item.main' },
} satisfies Record<string, AccountList>

export type ListName = keyof typeof lists
