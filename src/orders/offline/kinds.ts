import { showAlert } from '@/app/alert'
import { reasonOf } from '@/app/helpers'
import type { PageFor } from '@/app/pages'
import type { PageStack } from '@/app/stack'
import type { Line } from '@/components/rowLines'
import type { Check } from '@/forms/checks'
import type { Rows } from '@/forms/row'
import type { Counted } from '@/goods/lines'
import type { OrderLine } from '@/goods/orderLines'
import { ORDERS, type Keys, type OrderKind } from '@/offline/kinds'

export type Store = typeof import('@/offline/sqliteService')

/** The phone's store, with the database behind it, loads when it is first used. */
export const store = (): Promise<Store> => import('@/offline/sqliteService')

/** An order that was taken on this phone, or that it has from the server. */
export interface PhoneOrder extends Keys {
  created?: string
}

/** What tells the orders of KA stores from those of outlets while there is no network. */
export interface OfflineKind<O extends object = PhoneOrder> {
  /** As the phone's store knows them. */
  kind: OrderKind
  menu: string
  /** The value list of the statuses. */
  lovType: string
  /** The filters of the store for them and for a day. */
  statusParam: string
  dayParam: string
  item: PageFor
  fresh: PageFor
  /** Names of the store's operations for heads, lines, and for fetching both from the server. */
  heads: 'queryDirectOrderData' | 'querySaleOrderData'
  lines: 'queryDirectOrderItemData' | 'querySaleOrderItemData'
  fetchHeads: 'downDirectOrderData' | 'downSaleOrderData'
  fetchLines: 'downDirectOrderItemData' | 'downSaleOrderItemData'

  /** A row of the list. */
  shows(order: O): Line[]
  /** The form of an order: new ones are filled in on pages over it. */
  newRows(stack: PageStack): Rows<O>
  storedRows(stack: PageStack): Rows<O>
  /** A new order has no strip of statuses where this is missing. */
  hasStatusFromStart?: true
  counts: readonly Counted<OrderLine>[]
  /** Goods are shown by their whole names. */
  full?: true

  /** A new order under the phone's own id. `screen` is what the form lies on. */
  begin(id: string, screen: object): O
  statusOf(order: O): string
  /** Of new orders, those that the server has in this form. */
  mayEdit(order: O): boolean
  checks(order: O, isNew: boolean): Check<O>[]
  /** Keeps quantities and amounts true. */
  sum(order: O): void
  sums?(order: O): [label: string, value: string][]
  addGoods(order: O, stack: PageStack): unknown
  /** The order as it is saved. The screen's own stays as it is: the save may fail. */
  saved(order: O): O
  /** Takes a line off a stored order. Answers the lines that remain; none when it could not be done. */
  remove(order: O, line: OrderLine): Promise<OrderLine[] | undefined>
}

/** Keeps the type of the order within its own description. */
export const offlineKind = <O extends object>(kind: OfflineKind<O>): OfflineKind => kind as unknown as OfflineKind

/** The lines stand in the order, in a field that each kind names differently. */
export const linesOf = (order: object, { kind }: Pick<OfflineKind, 'kind'>): OrderLine[] => (order as Record<string, OrderLine[]>)[ORDERS[kind].lines]!

export function setLines(order: object, { kind }: Pick<OfflineKind, 'kind'>, lines: OrderLine[]): void {
  Object.assign(order, { [ORDERS[kind].lines]: lines })
}

/** Saves an order with its lines on the phone. False when that failed: the user has been told why. */
export async function keep(kind: OrderKind, order: object): Promise<boolean> {
  try {
    await (await store()).saveOrder(kind, order, linesOf(order, { kind }))
    return true
  } catch (failure) {
    showAlert(reasonOf(failure))
    return false
  }
}
