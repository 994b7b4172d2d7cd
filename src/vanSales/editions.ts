import { root } from '@/app/state'

/** Who looks at the vans: the driver at his own, the dealer's administrator at all of them. */
export interface VanEdition {
  folder: 'html/carPin' | 'html/DMS/carPinManage'
  isDriver: boolean
  /** Parameters that narrow a list to the user's vans, and those that go with the query for one van. */
  scope(): object
  dealer(): object
  stock: string
}

const dealer = () => ({ acctId: root.user.acctId })

export const EDITIONS = {
  driver: { folder: 'html/carPin', isDriver: true, scope: () => ({ security: 'my' }), dealer: () => ({}), stock: '/qz/carStock/queryAll' },
  administrator: { folder: 'html/DMS/carPinManage', isDriver: false, scope: dealer, dealer, stock: '/qz/carStock/queryCarStockSum' },
} satisfies Record<string, VanEdition>

export type EditionName = keyof typeof EDITIONS
