import { isEmpty } from '@/app/helpers'
import type { PageStack } from '@/app/stack'
import { root } from '@/app/state'
import type { Check } from '@/forms/checks'
import type { Rows } from '@/forms/row'
import { homepageNavigator } from '@/navigation/container'
import { pick } from '@/pickers/protocol'
import { isNew, type TenantAccount } from '../tenant/account'

/** A shop of a dealer of the tenant edition. */
export interface TenantStore extends TenantAccount {
  acctParentId?: string
  acctParentName?: string
  /** What it keeps of its dealer: the general dealer, since when he belongs to the firm, phone and fax. */
  xAttr50_bak?: string
  xAttr61_bak?: string
  mobile_bak?: string
  fax_bak?: string
  area?: string
  /** What kind of place it stands in. */
  xAttr50?: string
}

/** Opened from a dealer, a store stays with him. */
const isOfDealer = () => !isEmpty(root.parentObject)

export function storeRows(stack: PageStack): Rows<TenantStore> {
  async function chooseDealer(store: TenantStore) {
    const inputs = { pickDealerListName: '经销商', currentSelectDealer: store.acctParentId }
    const dealer = await pick('dealer.pick', stack, inputs, { acctType: 'DEALER1' })
    if (!dealer) return
    const { acctId: acctParentId, acctName: acctParentName, xAttr61: xAttr61_bak = '', mobilePhone1: mobile_bak = '' } = dealer
    Object.assign(store, { acctParentId, acctParentName, xAttr61_bak, mobile_bak })
  }
  async function chooseOrg(store: TenantStore) {
    const org = await pick('org.pick', homepageNavigator, { currentSelectOrgId: store.orgId })
    if (org) Object.assign(store, { orgId: org.id, orgName: org.orgName })
  }
  async function chooseContact(store: TenantStore) {
    const inputs = { ContactCurrentSelectAccntId: store.id, currentSelectContact: store.contactId, ContactPickRequired: true }
    const contact = await pick('contact.pick', homepageNavigator, inputs)
    if (contact) Object.assign(store, { contactId: contact.id, contactName: contact.contactsName, mobilePhone: contact.mobilePhone ?? '' })
  }
  const isStored = (store: TenantStore) => !isNew(store)

  return [
    { title: '主要信息' },
    { kind: 'text', name: 'acctName', label: '门店名称' },
    { kind: 'pick', name: 'acctParentName', label: '所属经销商', required: true, readOnly: isOfDealer, pick: chooseDealer },
    { kind: 'text', name: 'area', label: '门店面积', required: true, inputmode: 'decimal', unit: '㎡' },
    { kind: 'text', name: 'mobilePhone1', label: '手机号码', required: true, inputmode: 'tel' },
    { kind: 'address', name: 'province', label: '省市区/县' },
    { kind: 'text', name: 'address', label: '详细地址', required: true },
    { title: '基本信息' },
    { kind: 'lov', name: 'xAttr50', label: '位置类型', lovType: 'STORE_LOCATION_TYPE', pickRequired: true },
    { kind: 'pick', name: 'contactName', label: '联系人', pick: chooseContact },
    { kind: 'show', name: 'mobilePhone', label: '联系人电话' },
    { kind: 'pick', name: 'orgName', label: '组织', pick: chooseOrg },
    { kind: 'show', label: '经营品牌', visible: isStored, click: ({ id }) => pick('store.brands.multi.pick', stack, { currentSelectDealerId: id }) },
    { kind: 'show', label: '经营品类', visible: isStored, click: ({ id }) => pick('store.category.multi.pick', stack, { currentSelectDealerId: id }) },
    { kind: 'show', name: 'acctStatus', label: '门店状态', lovType: 'ACCT_STATUS' },
    { title: '经销商信息' },
    { kind: 'show', name: 'xAttr50_bak', label: '总经销商' },
    { kind: 'show', name: 'xAttr61_bak', label: '加盟日期' },
    { kind: 'show', name: 'mobile_bak', label: '电话号码' },
    { kind: 'show', name: 'fax_bak', label: '传真号码' },
  ]
}

/** The texts are as users know them. */
export const storeChecks: Check<TenantStore>[] = [
  { field: 'acctParentName', wrong: ({ acctParentId }) => isEmpty(acctParentId), text: '请选择所属经销商!' },
  { field: 'area', text: '请输入门店面积!' },
  { field: 'mobilePhone1', text: '请输入手机号码!' },
  { field: 'address', text: '请输入门店详细地址!' },
]
