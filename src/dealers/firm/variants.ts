import type { AccountFamily } from '@/services/account'
import { tabs, type DealerTab } from './tabs'

/** What tells the screens of dealers and KA customers apart. */
export interface DealerVariant {
  /** Title of the list where no menu item stands for it. */
  title: string
  acctType: 'Dealer' | 'KA'
  /** Where the pages are. */
  folder: 'html/dealer1' | 'html/DMS/dealer1' | 'html/kaDealer'
  /** The page of a row. */
  item: 'html/dealer1/dealer1.item.main' | 'html/DMS/dealer1/dealer1.item.main' | 'html/kaDealer/kaDealer.item.main'
  server: AccountFamily
  /** Dealers' people see their own company, whichever row they tap. */
  isOwn?: true
  tabs: DealerTab[]
}

const sales: DealerVariant = {
  title: '我的经销商',
  acctType: 'Dealer',
  folder: 'html/dealer1',
  item: 'html/dealer1/dealer1.item.main',
  server: '/qz/accounts',
  tabs: tabs.dealer,
}

export const variants = {
  sales,
  dealer: { ...sales, folder: 'html/DMS/dealer1', item: 'html/DMS/dealer1/dealer1.item.main', isOwn: true },
  ka: { title: '我的KA客户', acctType: 'KA', folder: 'html/kaDealer', item: 'html/kaDealer/kaDealer.item.main', server: '/qz/kaAccounts', tabs: tabs.ka },
} satisfies Record<string, DealerVariant>

export type VariantName = keyof typeof variants
