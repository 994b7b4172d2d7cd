import { root } from '@/app/state'
import type { CollectedAt } from '@/records/collecting'
import type { Answers } from '@/services/action'
import type { PageInfo } from '@/services/page'

/** What a store buys, sells and has of a product, as its list shows it. */
export interface LedgerLine {
  id: string
  acctId: string
  acctName?: string
  inventoryType?: string
  prodId: string
  prodCode?: string
  prodName?: string
  /** Shown in place of the name. */
  abbreviation?: string
  orgId?: string
}

/** A product that can be added to a ledger. */
export interface Offered {
  id: string
  prodCode?: string
  prodName?: string
  abbreviation?: string
  descTypeBill?: string
  status?: string
  useStatus?: string
  isEffective?: string
  /** Chosen by the user. */
  selectedFlag?: boolean
}

/** The lists that hold the lines which are there already. */
export interface LedgerOpener {
  psiPageInfo: PageInfo<LedgerLine>
  psiCxPageInfo: PageInfo<LedgerLine>
}

/** What tells the ledger of the firm's own products from that of the things given away with them. */
export interface Ledger {
  inventoryType: string
  list: keyof LedgerOpener
  products: {
    path: string
    params: (at: CollectedAt) => object
    isValid: (product: Offered) => boolean
    /** The list says below its rows how many there are. */
    isCounted: boolean
  }
  refused: Answers['refused']
}

const asked = ({ acctId: dotId }: CollectedAt) => ({ dotId, userId: root.user.id })

export const ledgers = {
  products: {
    inventoryType: 'QZ Product Inventory',
    list: 'psiPageInfo',
    products: {
      path: '/qz/product/queryByProdPage',
      params: asked,
      isValid: ({ status, useStatus }) => status === 'Active' && useStatus === 'Effective',
      isCounted: true,
    },
    refused: () => '网络错误，请返回上一界面并重新添加产品！',
  },
  promotions: {
    // Spelt so by the server.
    inventoryType: 'Promotian Inventory',
    list: 'psiCxPageInfo',
    products: {
      path: '/qz/product/queryPromotionProd',
      params: (at) => ({ ...asked(at), orgId: at.orgId }),
      isValid: ({ isEffective }) => isEffective === 'Y',
      isCounted: false,
    },
    refused: '提交失败',
  },
} satisfies Record<string, Ledger>
export type LedgerName = keyof typeof ledgers
