import type { PageStack } from '@/app/stack'

/** What is recorded at an account: the names by which a screen tells its opener which list to ask for anew. */
export type Collected = 'depot' | 'batch' | 'paving' | 'competingGoods' | 'SOS' | 'sales' | 'device' | 'psi'

/** The account, as a visit or the account's own record names it. */
export interface CollectedAt {
  acctId: string
  acctName?: string
  acctParentId?: string
  acctParentName?: string
  orgId?: string
}

/** What the page of a new record, and of a list of them, is opened with. */
export interface AtAccount {
  accntItem: CollectedAt
}

/** What the page of a record that is there already is opened with. The page works on a copy of it. */
export interface OfRecord<R extends object = object> extends AtAccount {
  record: R
}

/** What a screen that records something at an account reads from the one below it. */
export interface CollectingOpener {
  /** The data scope in which the account was opened; only in the user's own can records be changed. */
  security: string
  currentItemNavigator: PageStack
  /** Takes the screen away, and asks for the records of its kind anew. */
  addBack(kind: Collected): void
  /** Offers products for the account on the given stack; they arrive with `addProduct`. */
  goProductList(stack: PageStack): void
}
