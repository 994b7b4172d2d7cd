/** A product that the firm offers the dealer, with its price per smallest unit. */
export interface Offer {
  id: string
  prodName: string
  price: number
  minUnit: string
  prodUnit: string
  /** Smallest units in a big one. */
  transfer: number
  prodBigCategory: string
}
