import type { PagePath } from '@/app/pages'
import type { AccountFamily } from '@/services/account'
import type { Outlet } from './account'
import { tabs, type ListTab } from './tabs'

/** What tells the details of outlets and KA stores apart. */
export interface DetailVariant {
  /** Where the pages of its tabs are. */
  folder: string
  /** The page of the account's own form. */
  form: PagePath
  server: AccountFamily
  /** Opened from these views an account can only be looked at. */
  isForeign(security: string): boolean
  /** Whether the user may change the account, and ask to close it. */
  canSubmit(account: Outlet): boolean
  canDisable(account: Outlet): boolean
  hasMembers?: true
  tabs: ListTab[]
}

const never = () => false

const sales: DetailVariant = {
  folder: 'html/dot',
  form: 'html/dot/dot.item',
  server: '/qz/accounts',
  isForeign: (security) => security !== 'my',
  canSubmit: ({ auditFlag, acctStatus }) => auditFlag === 'Y' && acctStatus === 'Y',
  canDisable: ({ acctStatus }) => acctStatus === 'Y',
  tabs: tabs.sales,
}

export const variants = {
  sales,
  dealer: { ...sales, folder: 'html/DMS/dot', form: 'html/DMS/dot/dot.item', canSubmit: never, canDisable: never, tabs: tabs.dealer },
  ka: {
    folder: 'html/kaStore',
    form: 'html/kaStore/kaStore.item',
    server: '/qz/kaAccounts',
    isForeign: (security) => ['team', 'subOrg'].includes(security),
    canSubmit: never,
    canDisable: never,
    hasMembers: true,
    tabs: tabs.ka,
  },
} satisfies Record<string, DetailVariant>

export type VariantName = keyof typeof variants
