import { isEmpty } from '@/app/helpers'
import type { PageStack } from '@/app/stack'
import { root } from '@/app/state'
import type { Check } from '@/forms/checks'
import type { Row, Rows } from '@/forms/row'
import { pick } from '@/pickers/protocol'
import { isNew, type TenantAccount } from './account'

/** A dealer of the tenant edition. */
export interface TenantDealer extends TenantAccount {
  simName?: string
  region?: string
  town?: string
  acctAgencyName?: string
  fax?: string
  /** Counted when the dealer is opened. */
  subNum?: number | string
  mainAddrId?: string
  subAcctType?: string
  firstName?: string
  currency?: string
  xAttr49?: string
  /** The general dealer above him. */
  xAttr50?: string
  xAttr51?: string
  xAttr55?: string
  xAttr56?: string
  xAttr57?: string
  xAttr59?: string
  xAttr60?: string
  /** Since when he belongs to the firm. */
  xAttr61?: string
  xAttr62?: string
  xAttr65?: string
  xAttr66?: string
  xAttr67?: string
  xAttr68?: string
  xAttr69?: string
  xAttr70?: string
}

/** What was paid as a deposit, and what is still to be paid. */
export interface Deposit {
  id?: string
  accntId?: string
  type: 'Deposit Account'
  payableAmount?: number | string
  paidAmount?: number | string
  unpaidAmount?: number | string
  dataOperationType?: string
}
export const freshDeposit = (): Deposit => ({ dataOperationType: 'new', type: 'Deposit Account' })

const isStored = (dealer: TenantDealer): boolean => !isNew(dealer)

type Field = keyof TenantDealer
const text = (name: Field, label: string, more = {}): Row<TenantDealer> => ({ kind: 'text', name, label, ...more })
const lov = (name: Field, label: string, lovType: string, more = {}): Row<TenantDealer> => ({ kind: 'lov', name, label, lovType, pickRequired: true, ...more })

export function dealerRows(stack: PageStack): Rows<TenantDealer> {
  async function chooseHead(dealer: TenantDealer) {
    const inputs = { ContactCurrentSelectAccntId: dealer.id, currentSelectContact: dealer.contactId, ContactPickRequired: true }
    const contact = await pick('contact.pick', stack, inputs)
    if (!contact) return
    Object.assign(dealer, { contactId: contact.id, contactName: contact.contactsName })
    // Whoever the contacts tab has marked as the head is it no more.
    root.contactItem = undefined
  }

  const required = { required: true }
  /** Settled with the first save. */
  const settled = { required: true, readOnly: isStored }
  return [
    { title: '主要信息' },
    text('acctName', '名称', required),
    text('simName', '简称', required),
    lov('region', '区域', 'ACCT_REGION', settled),
    { kind: 'address', name: 'province', label: '省市区/县', ...settled },
    text('town', '乡镇城市', settled),
    text('acctAgencyName', '经销商姓名', required),
    text('xAttr57', '经销商身份证信息', required),
    text('mobilePhone1', '电话号码', { ...required, inputmode: 'tel' }),
    text('fax', '传真号码', required),
    { kind: 'date', name: 'xAttr61', label: '加盟日期', ...required },
    { title: '基本信息' },
    text('xAttr49', '授权编号'),
    lov('xAttr69', '城市等级', 'ACCT_CITY_RANK'),
    text('xAttr50', '总经销商'),
    text('xAttr51', '经销关系说明'),
    { kind: 'show', name: 'subNum', label: '门店数量' },
    { kind: 'number', name: 'xAttr55', label: '销量保证金', whole: true },
    text('xAttr56', '缴纳情况/异常说明'),
    { kind: 'pick', name: 'contactName', label: '法人代表', pick: chooseHead },
    { kind: 'show', label: '销售区域', visible: isStored, click: ({ id }) => pick('saleRegion.multi.pick', stack, { currentSelectDealerId: id }) },
    lov('xAttr59', '平台性质', 'ACCT_PLATFORM_NATURE'),
    lov('xAttr60', '销售平台', 'ACCT_SALES_PLATFORM'),
    lov('xAttr70', '类型', 'DEALER_TYPE'),
    { kind: 'toggle', name: 'xAttr68', label: '是否现金客' },
    lov('subAcctType', '子类型', 'SUB_ACCT_TYPE'),
    { kind: 'show', name: 'acctStatus', label: '经销商状态', lovType: 'ACCT_STATUS' },
    text('xAttr62', '加盟档案编号'),
    { kind: 'show', name: 'firstName', label: '创建人' },
    {
      kind: 'show', name: 'orgName', label: '组织', visible: isStored,
      click: ({ id }) => pick('org.multi.pick', stack, { currentSelectDealerId: id, pickType: 'dealerPickOrg' }),
    },
    { kind: 'show', label: '价格表', visible: isStored, click: ({ id }) => pick('priceList.multi.pick', stack, { currentSelectDealerId: id }) },
    lov('currency', '货币', 'CURRENCY'),
    { kind: 'date', name: 'xAttr65', label: '解约日期' },
    text('xAttr66', '解约档案编号'),
    text('xAttr67', '解约原因'),
  ]
}

/** The texts are as users know them. */
export const dealerChecks: Check<TenantDealer>[] = [
  { field: 'acctName', text: '请输入名称!' },
  { field: 'simName', text: '请输入客户简称!' },
  { field: 'region', text: '请选择客户区域!' },
  { field: 'province', wrong: ({ province, city, district }) => [province, city, district].some(isEmpty), text: '请选择省市区/县' },
  { field: 'town', text: '请输入乡镇城市!' },
  { field: 'acctAgencyName', text: '请输入经销商姓名!' },
  { field: 'xAttr57', text: '请输入经销商身份证信息!' },
  { field: 'mobilePhone1', text: '请输入电话号码!' },
  { field: 'fax', text: '请输入传真号码!' },
  { field: 'xAttr61', text: '请选择加盟日期!' },
]
