import { root } from '@/app/state'
import { shortName, unitText } from '@/goods/lines'
import type { CollectedAt } from '@/records/collecting'
import type { Answers } from '@/services/action'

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
  prodBigCategory?: string
  status?: string
  useStatus?: string
  isEffective?: string
}

/** A quantity as counts of a product's two units. */
export interface InUnits {
  maxUnitName?: string
  maxUnitCount?: number | string
  maxUnitTransfer?: number | string
  minUnitName?: string
  minUnitCount?: number | string
  minUnitTransfer?: number | string
}

/** What was reported on a day; the ledgers of outlets count in two units. */
export interface LedgerDay {
  created?: string
  minUnit?: string
  quantityIn?: number | string
  quantityOut?: number | string
  quantityStock?: number | string
  quantityInUnit?: InUnits
  quantityOutUnit?: InUnits
  quantityStockUnit?: InUnits
}

export interface Ledger {
  inventoryType?: string
  products: {
    path: string
    params: (at: CollectedAt) => object
    isValid: (product: Offered) => boolean
    /** What a new line begins with. */
    line: object
    category: (product: Offered) => string | undefined
    name: (product: Offered) => string | undefined
    /** The list says below its rows how many there are. */
    isCounted: boolean
    refused: Answers['refused']
  }
  history: Answers & {
    title: string
    /** Unit, purchases, sales, stock; each for both units where there are two. */
    cells: (day: LedgerDay) => unknown[][]
  }
}

const asked = ({ acctId: dotId }: CollectedAt) => ({ dotId, userId: root.user.id })
const isEffective = (product: Offered) => product.isEffective === 'Y'

/** Of the goods of KA stores. */
const shown = {
  category: ({ descTypeBill }: Offered) => descTypeBill,
  name: shortName,
}

const EMPTY = { yesStock: 0, todayStock: 0, todayIn: 0, todayOut: 0, quantityIn: 0, quantityOut: 0, quantityStock: 0 }
const OWN = 'QZ Product Inventory'
/** Spelt so by the server. */
const PROMOTION = 'Promotian Inventory'

const history: Ledger['history'] = {
  title: '盘点历史(最近30天)',
  refused: '操作失败：',
  failed: '操作异常',
  cells: (day) => [[unitText(day.minUnit)], [day.quantityIn], [day.quantityOut], [day.quantityStock]],
}

/** What tells the ledger of the firm's own products from that of the things given away with them, and from the outlets'. */
export const ledgers = {
  products: {
    inventoryType: OWN,
    products: {
      path: '/qz/product/queryByProdPage',
      params: (at) => ({ ...asked(at), inventoryType: OWN }),
      isValid: ({ status, useStatus }) => status === 'Active' && useStatus === 'Effective',
      line: { ...EMPTY, inventoryType: OWN },
      ...shown,
      isCounted: true,
      refused: () => '网络错误，请返回上一界面并重新添加产品！',
    },
    history,
  },
  promotions: {
    inventoryType: PROMOTION,
    products: {
      path: '/qz/product/queryPromotionProd',
      params: (at) => ({ ...asked(at), orgId: at.orgId, inventoryType: PROMOTION }),
      isValid: isEffective,
      line: { ...EMPTY, inventoryType: PROMOTION },
      ...shown,
      isCounted: false,
      refused: '提交失败',
    },
    history,
  },
  outlet: {
    products: {
      path: '/qz/picker/queryPickerProds',
      params: ({ acctId }) => ({ acctId, userId: root.user.id }),
      isValid: isEffective,
      line: {},
      category: ({ prodBigCategory }) => prodBigCategory,
      name: ({ prodName }) => prodName,
      isCounted: true,
      refused: () => '提交失败',
    },
    history: {
      title: '盘点历史',
      cells: ({ quantityInUnit: came = {}, quantityOutUnit: went = {}, quantityStockUnit: left = {} }) => [
        [unitText(came.maxUnitName), unitText(came.minUnitName)],
        ...[came, went, left].map(({ maxUnitCount, minUnitCount }) => [maxUnitCount, minUnitCount]),
      ],
    },
  },
} satisfies Record<string, Ledger>
export type LedgerName = keyof typeof ledgers
