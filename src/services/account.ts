import { runQuery } from './query'

/**
 * A place that the firm sells to or through. The server sends more fields than are named here; they stay
 * in the record and go back with an update.
 */
export interface Account {
  id: string
  /** Outlet, dealer, KA customer, KA store. An outlet's parent is its dealer, a KA store's its KA customer. */
  acctType: 'Store' | 'Dealer' | 'KA' | 'KAStore'
  acctName: string
  acctCode?: string
  /** A code of `QZ_ACC_COOPERATION`; 'Y' is active. */
  acctStatus?: string
  /** 'Y': the phone may edit the record. Anything else, nothing included, forbids it. */
  auditFlag?: string

  acctParentId?: string
  acctParentCode?: string
  acctParentName?: string
  priceListId?: string
  priceListName?: string
  terminalType?: string
  accessType?: string
  dotGrade?: string
  visitedCount?: number | string
  /** Lines of direct orders (the server spells it so). */
  acctDiretOrederCount?: number | string
  primaryPostnEmpName?: string

  fstContactName?: string
  fstContactPhone?: string
  country?: string
  province?: string
  city?: string
  district?: string
  address?: string
  /** The confirmed position, in BD-09 like all positions of the server. */
  lng?: number | string
  lat?: number | string
  locateAddr?: string
  /** A proposed position that waits for approval. */
  tempLng?: number | string
  tempLat?: number | string
  tempLocateAddr?: string
  /** The address row that holds the position. */
  mainAddrId?: string
  /** Not on the server yet. */
  isNew?: boolean
}

/** The server keeps outlets and dealers apart from KA stores and KA customers. */
export type AccountFamily = '/qz/accounts' | '/qz/kaAccounts'

/** The whole record of an account: the rows of the lists leave fields out. Without one the user has been told why. */
export async function fetchAccount(family: AccountFamily, id: string): Promise<Account | undefined> {
  const reply = await runQuery<Account>({
    path: `${family}/queryById`,
    params: { id },
    refused: '请求失败：',
    failed: '请求异常',
  })
  return reply?.result
}
