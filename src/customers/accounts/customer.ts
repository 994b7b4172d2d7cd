import { root } from '@/app/state'
import type { ModuleForm, ModuleRecord } from '@/records/module'
import type { Filtered } from '@/records/filtered'
import type { FollowUps } from '@/records/followUps'
import { getId } from '@/services/ids'

/** A customer of those who don't sell to shops. */
export interface Customer extends ModuleRecord, CompanyFacts {
  acctCode?: string
  acctName?: string
  brandName?: string
  acctType?: string
  acctStatus?: string
  acctLevel?: string
  acctIndustry?: string
  companySize?: string
  currency?: string
  fax?: string
  country?: string
  province?: string
  city?: string
  district?: string
  address?: string
  contactName1?: string
  mobilePhone1?: string
  /** As the server has it: the number to call. */
  mobilePhone?: string
  acctParentId?: string
  acctParentName?: string
  /** Who looks after him. */
  firstName?: string
  postnId?: string
  postn?: string
  orgId?: string
  orgName?: string
  empId?: string
  createdBy?: string
  priceListId?: string
}

/** What the business registry knows of a company, as customers keep it. */
interface CompanyFacts {
  regist_capi?: string
  start_date?: string
  manage_status?: string
  econ_kind?: string
  scope?: string
  org_no?: string
}

export interface CustomerForm extends ModuleForm<Customer> {
  accntItem: Customer
  security: string
  contactList: Filtered<object, object>
  addressList: Filtered<object, object>
  emailList: Filtered<object, object>
  followUps: FollowUps
  /** Sends the addresses that a new customer has from the start. */
  saveAddresses(): void
}

/** What every new customer has. */
function begun(): Customer {
  const { org_id: orgId, org_name: orgName, id: empId, name: firstName, postn_id: postnId } = root.user
  const id = getId()
  return { id, acctCode: id, dataOperationType: 'new', country: '中国', orgId, orgName, empId, createdBy: empId, firstName, postnId } as Customer
}

/** The others start as ordinary customers. */
const ORDINARY = { acctType: '普通客户', acctStatus: '正常', acctLevel: 'A' }

export const freshCustomer = (from: 'list' | 'plus'): Customer => ({
  ...begun(),
  priceListId: '101',
  ...(from === 'plus'
    ? ORDINARY
    : {
        acctStatus: 'NORMAL', acctLevel: '', currency: 'CNY', acctIndustry: '', companySize: '', acctName: '', province: '', address: '',
        regist_capi: '', start_date: '', manage_status: '', econ_kind: '', scope: '', org_no: '',
      }),
})

/** A new customer that was found in the business registry. */
export const customerFrom = (facts: Customer): Customer => ({ ...begun(), ...ORDINARY, ...facts })
