import { root } from '@/app/state'

declare module '@/app/events' {
  interface AppEvents {
    /** Products that the user has chosen for the outlet he is at. */
    addProduct: Product[]
  }
}

/** One of the two units that a product is counted in. */
export interface ProductUnit {
  id: string
  /** A code of `QZ_FORC_UNIT_TYPE`. */
  unitName: string
  /** How many of the smallest unit it holds. */
  transferCount: number | string
  created?: string
}

/** A product as it is offered for an outlet. */
export interface Product {
  id: string
  prodId: string
  prodCode: string
  prodName: string
  abbreviation?: string
  prodBigCategory?: string
  isEffective?: string
  brand?: string
  /** Its units, the big one first: the editions name them differently. */
  saleUnits?: ProductUnit[]
  unitList?: ProductUnit[]
}

/** A product in the shopping cart: how many, and at which price it was put there. */
export interface CartLine extends Product {
  qty: number | string | undefined
  proPrice?: number | string
}

export const unitField = (): 'saleUnits' | 'unitList' => (root.user.appId === 'qz' ? 'saleUnits' : 'unitList')

/** The big and the small unit; a product may have fewer. Those offered on visits to dealers are named alike in every edition. */
export const unitsOf = (product: Product): ProductUnit[] => product[unitField()] ?? product.saleUnits ?? []
