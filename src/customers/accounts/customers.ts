import { root } from '@/app/state'
import { addressLine } from '@/components/rowLines'
import type { Action } from '@/forms/actions'
import { passes } from '@/forms/checks'
import { returnTo } from '@/navigation/menus'
import { pick } from '@/pickers/protocol'
import { dial } from '@/platform/dialler'
import { filteredList } from '@/records/filtered'
import { followUps } from '@/records/followUps'
import { REMOVE, SAVE, type ModuleForm, type RecordModule } from '@/records/module'
import { ownAddress } from '@/records/ownAddress'
import { factsOf } from './company'
import { customerFrom, freshCustomer, type Customer, type CustomerForm } from './customer'
import './lookup.controller'

const MENU = 'vrl-account'

/** Dealers and key customers stand out among the ordinary ones. */
const DEALER = { icon: 'organisation', iconLabel: '经销商' }
const KEY = { icon: 'star', iconLabel: '大客户' }
const SIGNS: Record<string, typeof DEALER> = { DEALER1: DEALER, 经销商: DEALER, SUP_DEALER: KEY, 大客户: KEY }
const signOf = (type = '') => SIGNS[type] ?? { icon: 'user' }

/** What the tabs of a customer work on. They ask each time whose they are: "+" hands its record over later. */
function prepare(form: CustomerForm): void {
  form.accntItem = form.record
  if (form.followUps) return
  const inTab = (path: string) =>
    filteredList<object, object>({
      path, waits: true, defaults: () => ({}),
      params: () => ({
        accntId: form.record.id, security: form.security,
        ...(form.record.dataOperationType && { accountOperation: form.record.dataOperationType }),
      }),
    })
  const registered = ownAddress('注册地址')
  const delivery = ownAddress('收货地址')
  Object.assign(form, {
    security: form.list ? form.security : 'my',
    contactList: inTab('/mobile/accntContact/queryContactList'),
    addressList: inTab('/mobile/accntAddress/queryAdressList'),
    emailList: inTab('/mobile/IncomingEmail/queryEmailList'),
    followUps: followUps({ type: 'accnt', id: () => form.record.id, name: () => form.record.acctName, stack: form.recordNavigator }),
    saveAddresses() {
      const { id: acctId, province, city, district, address: addr } = form.record
      if (city === '' || district === '') return
      for (const save of [registered, delivery]) save({ acctId, province, city, district, addr })
    },
  } satisfies Partial<CustomerForm>)
}

async function chooseSalesman(customer: Customer, { recordNavigator }: ModuleForm<Customer>) {
  const chosen = await pick('postn.emp.pick', recordNavigator, { currentSelectEmp: customer.postnId })
  if (chosen) Object.assign(customer, { firstName: chosen.name, postnId: chosen.id, postn: chosen.postnName ?? '', orgName: chosen.orgName ?? '' })
}

async function chooseParent(customer: Customer, { recordNavigator }: ModuleForm<Customer>) {
  const parent = await pick('accnt.pick', recordNavigator, {
    currentSelectAccnt: customer.acctParentId, currentId: customer.id, pickPurpose: 'accntSelectParAccnt',
  })
  if (parent !== undefined) Object.assign(customer, { acctParentId: parent?.id ?? '', acctParentName: parent?.acctName ?? '' })
}

/** A new customer brings his addresses along, and always ends at the list of customers. */
function saves(form: ModuleForm<Customer>): Action {
  const save = form.does({
    text: '提交保存', main: true, always: true, unchecked: true, path: '/mobile/account/upsert', ...SAVE,
    then({ result }) {
      if (form.isNew) return returnTo(MENU)
      // Given to a colleague he may not be one of the list's any more.
      if (result.empId !== form.record.empId) form.list?.reload()
      Object.assign(form.record, result, { dataOperationType: '' })
      form.leave()
    },
  })
  return {
    ...save,
    run() {
      if (!passes(form.record, customers.checks)) return undefined
      if (form.isNew) (form as CustomerForm).saveAddresses()
      return save.run()
    },
  }
}

export const customers: RecordModule<Customer> = {
  menu: MENU,
  record: 'accntItem',
  page: 'html/vrl-account/accnt.item.main',
  created: 'rightplusmenuNewAccnt',
  list: {
    path: '/mobile/account/queryByExamplePage',
    params: { pageSize: 20 },
    searchModel: 'accntList',
    lookup: true,
    lines: ({ acctName, acctType, country, province, city, district, address }) => [
      { text: acctName, ...signOf(acctType), tone: 'main' }, addressLine([country, province, city, district, address], false),
    ],
  },
  title: ({ acctName }) => acctName || '新建客户',
  fresh: freshCustomer,
  waiting() {
    const company = root.qixinbaoAccntItem
    root.qixinbaoAccntItem = undefined
    return company && customerFrom(factsOf(company))
  },
  opened: (form) => prepare(form as CustomerForm),
  rows: (form) => [
    { title: '基本信息' },
    { kind: 'text', name: 'acctCode', label: '客户编码', required: true },
    { kind: 'text', name: 'brandName', label: '品牌名' },
    { kind: 'text', name: 'acctName', label: '客户名称', required: true },
    { kind: 'lov', name: 'acctStatus', label: '客户状态', lovType: 'ACCT_STATUS', required: true, pickRequired: true },
    { kind: 'lov', name: 'acctLevel', label: '客户等级', lovType: 'ACCT_LEVEL', placeholder: '请选择' },
    { kind: 'lov', name: 'acctIndustry', label: '所属行业', lovType: 'VRL_ACCT_INDUSTRY', placeholder: '请选择' },
    { kind: 'lov', name: 'econ_kind', label: '公司类型', lovType: 'ECON_KIND', placeholder: '请选择' },
    { kind: 'lov', name: 'companySize', label: '公司规模', lovType: 'VRL_COMPANY_SIZE', placeholder: '请选择' },
    { kind: 'lov', name: 'currency', label: '货币', lovType: 'CURRENCY', placeholder: '请选择' },
    { kind: 'text', name: 'fax', label: '传真' },
    { kind: 'address', name: 'province', label: '省市区/县', required: true },
    { kind: 'text', name: 'address', label: '详细地址', required: true, clearable: true },
    { kind: 'text', name: 'contactName1', label: '联系人', clearable: true },
    { kind: 'text', name: 'mobilePhone1', label: '联系电话', clearable: true, inputmode: 'tel' },
    { kind: 'pick', name: 'acctParentName', label: '父客户', pick: (customer) => chooseParent(customer, form) },
    {
      kind: 'pick', label: '客户关系图', always: true, disabled: () => form.isNew,
      pick: () => form.recordNavigator.pushPage('html/accnt/accntRelationSchame'),
    },
    { kind: 'pick', name: 'firstName', label: '销售人员', required: true, pick: (customer) => chooseSalesman(customer, form) },
    { kind: 'show', name: 'orgName', label: '组织' },
  ],
  checks: [
    { field: 'acctCode', text: '请输入客户编码!' },
    { field: 'acctName', text: '请输入客户名称!' },
    { field: 'acctStatus', text: '请选择客户状态!' },
    { field: 'province', text: '请选择省市区/县!' },
    { field: 'address', text: '请输入详细地址!' },
    { field: 'firstName', wrong: ({ postnId }) => !postnId, text: '请选择销售人员!' },
  ],
  save: { ...SAVE, path: '/mobile/account/upsert' },
  remove: { ...REMOVE, path: '/mobile/account/deleteById' },
  actions: (form) => [
    { text: '打电话', run: () => dial(form.record.mobilePhone), disabled: form.isNew, always: true },
    { text: '写跟进', run: () => (form as CustomerForm).followUps.write(), disabled: form.isNew },
    form.removes(),
    saves(form),
  ],
  tabs(given) {
    const form = given as CustomerForm
    return [
      { name: '基本信息', iconValue: 'home', url: 'html/vrl-account/accnt.item' },
      { name: '联系人', iconValue: 'user', url: 'html/vrl-account/contact.list', initFunction: form.contactList.find },
      { name: '地址', iconValue: 'map-pin', url: 'html/vrl-account/addr.list', initFunction: form.addressList.find },
      { name: '跟进', iconValue: 'edit', url: 'html/vrl-account/accnt.flow.up', initFunction: form.followUps.load },
      { name: '邮件', iconValue: 'mail', url: 'html/email/incoming.email.list', initFunction: form.emailList.find },
    ]
  },
}
