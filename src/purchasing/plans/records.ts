import type { Count } from '@/goods/counts'
import type { DealerDocument } from '../documents'

/** What a dealer expects to call off for one of his addresses. Its status is empty until the head has been saved. */
export interface Plan extends DealerDocument {
  /** Given when the plan is submitted. */
  gpCode?: string
  gpType?: string
  gpSource?: string
  row_status?: string
  lastUpdated?: string
  busType?: string
}

/** A product that can be planned. */
export interface PlannedProduct {
  prodName: string
  prodCode?: string
  /** Per smallest unit. */
  price: number
  /** Smallest units in a big one. */
  transfer: number
  prodUnit: string
  minUnit: string
  /** 'x+2': two days ahead. */
  reportPeriod: string
}

/** A line as the server has it. */
export interface StoredLine extends PlannedProduct {
  prodId: string
  /** In smallest units. */
  reqNumber: number
  orderDay?: string
  /** 'Y': it does not count against the dealer's credit. */
  packProp?: 'Y' | 'N'
  prodComments?: string
}

/** A line while it is being edited. */
export interface PlanLine extends StoredLine {
  maxReqNumber: Count
  minReqNumber: Count
  orderDay: string
  /** The earliest day that can be chosen. */
  minDate: string
  selectedFlag?: boolean
}

/** Products that the dealer plans again and again. */
export interface PlanTemplate {
  id: string
  name: string
  mainFlag: 'Y' | 'N'
}

/** Days on which what is called off does not count against the credit. */
export interface FreeDays {
  startDate: string
  endDate: string
}
