import type { Account } from '@/services/account'

/** Rows that the pickers answer, with the fields that screens take over. */

export interface AccountRow extends Account {
  acctAgencyName?: string
  acctLevel?: string
  contactId?: string
  contactName?: string
  /** Who looks after it, and his organisation. */
  salesMan?: string
  orgName?: string
}

export interface DealerRow {
  acctId: string
  acctCode: string
  acctName: string
  agency?: string
  address?: string
  /** Of dealers of the tenant edition: since when they belong to the firm, and their number. */
  xAttr61?: string
  mobilePhone1?: string
}

/** A warehouse, on wheels or not. */
export interface CarRow {
  id: string
  carNumber: string
  warehouseName: string
  acctId?: string
  acctName: string
  inventoryType?: string
}

export interface ProductRow {
  id: string
  prodCode: string
  prodName: string
  /** Shown in place of the name. */
  abbreviation?: string
  modelName?: string
  /** List price and promotion price. */
  price?: number | string
  promoPrice?: number | string
  prodImgUrl?: string
}

export interface QuantityRow extends ProductRow {
  qty?: number | string
  /** 'Y': already among the caller's lines. */
  isSelected?: 'Y'
}

export interface ProductModelRow {
  id: string
  modelName: string
  company?: string
  comments?: string
}

export interface PriceListRow {
  priceListId: string
  priceListName: string
  currency?: string
  isAcctDefault?: string
}

export interface OrderTypeRow {
  orderTypeCode: string
  orderTypeVal: string
  orderMainType: string
}

export interface BigClassRow {
  descLogisBill: string
}

export interface SmallClassRow {
  descTypeBill: string
}

export interface OptyRow {
  id: string
  optyName: string
  optyCode?: string
  org?: string
  typeCd?: string
  accnt?: string
  accntId?: string
  optyAddr?: string
}

export interface ProjectRow {
  id: string
  projName: string
  projManager?: string
  projManagerId?: string
}

export interface ProjectMemberRow {
  id: string
  empId: string
  userName: string
  empNo: string
}

export interface BankOptyRow {
  id: string
  created: string
  stage: string
  optyName: string
  accnt: string
  amount: number | string
}

export interface ContactRow {
  id: string
  contactsName: string
  position?: string
  mobilePhone?: string
}

/** Somebody listed under the first letter of his name. */
export interface Listed {
  firstLetter?: string
  /** The name's initials in Latin letters. */
  enu?: string
}

export interface EmployeeRow extends Listed {
  id: string
  name: string
  tel?: string
  postnId?: string
  postnName?: string
  orgId?: string
  orgName?: string
  managerOrgName?: string
}

/** A sales position with its holder; `id` is the position's. */
export interface PostnRow extends Listed {
  id: string
  empId: string
  name: string
  tel?: string
  postnName?: string
  orgName?: string
}

export interface VisitEmployeeRow {
  id: string
  name: string
  postnId?: string
}

export interface TeamMemberRow {
  id: string
  empName: string
  postnName?: string
  orgName?: string
}

/** An entry of the address book. */
export interface PersonRow extends Listed {
  id: string
  fatName: string
  username: string
  orgName?: string
  posinName?: string
}

export interface OrgRow {
  id: string
  orgId: string
  orgName: string
  orgType?: string
  orgLevelNum?: number | string
  parentOrgId?: string
  salesCenter?: string
  bigRegion?: string
  region?: string
}

export interface MonthRow {
  id: string
  monthName: string
}

export interface ShipDateRow {
  /** yyyy-MM-dd */
  date: string
}

export interface AddressRow {
  id: string
  detailAddress: string
  consignee?: string
  mobilePhone?: string
  addrType?: string
}
