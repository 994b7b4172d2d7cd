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
}
