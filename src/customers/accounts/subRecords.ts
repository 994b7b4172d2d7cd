import { askNewContact } from '@/pickers/newContact'
import { dial } from '@/platform/dialler'
import type { SubRecord, SubRecords } from '@/records/subRecords'
import { personRows, type PartnerContact } from '../contacts/partner'
import type { CustomerForm } from './customer'

export interface CustomerAddress extends SubRecord {
  acctId?: string
  addrType?: string
  province?: string
  city?: string
  district?: string
  addr?: string
  consignee?: string
  mobilePhone?: string
  fixedPhone?: string
  isEffective?: string
  comments?: string
}

export const addresses = (form: CustomerForm): SubRecords<CustomerAddress> => ({
  add: '添加地址',
  item: 'html/vrl-account/addr.item',
  path: '/mobile/accntAddress',
  save: '提交保存',
  keepsRows: true,
  lines: ({ province, city, district, addrType, addr }) => [{ text: [province, city, district].join(''), cut: true, end: [addrType ?? ''] }, addr ?? ''],
  fresh: () => ({ acctId: form.record.id, isEffective: 'Y', addrType: '' }),
  rows: [
    { kind: 'lov', name: 'addrType', label: '地址类型', lovType: 'ADDR_TYPE', required: true, pickRequired: true },
    { kind: 'address', name: 'province', label: '省市区/县', fields: { address: 'addr' }, required: true },
    { kind: 'text', name: 'addr', label: '详细地址', required: true, clearable: true },
    { kind: 'text', name: 'consignee', label: '收货联系人', clearable: true },
    { kind: 'text', name: 'mobilePhone', label: '移动电话', clearable: true, inputmode: 'tel' },
    { kind: 'text', name: 'fixedPhone', label: '固定电话', clearable: true, inputmode: 'tel' },
    { kind: 'toggle', name: 'isEffective', label: '是否有效' },
    { kind: 'textarea', name: 'comments', label: '备注', rowNum: 3 },
  ],
  checks: [
    { field: 'addrType', text: '请输入地址类型!' },
    { field: 'province', text: '请选择省市区/县!' },
    { field: 'addr', text: '请输入地址!' },
  ],
})

export const people = (form: CustomerForm): SubRecords<PartnerContact> => ({
  add: '新建联系人',
  item: 'html/vrl-account/contact.item',
  path: '/mobile/accntContact',
  save: '提交保存',
  keepsRows: 'deleting',
  lines: ({ contactsName, position, mobilePhone }) => [{ text: contactsName, cut: true, end: [position ?? ''] }, mobilePhone ?? ''],
  fresh: () => ({ acctId: form.record.id, acctName: form.record.acctName, isEffective: 'Y', marry: '', isDicisionMaker: '' }) as PartnerContact,
  create: (open) => askNewContact(open, [], '请选择联系人创建方式'),
  rows: (recordNavigator) => [
    { kind: 'show', name: 'acctName', label: '所属客户', required: true },
    ...personRows({ recordNavigator }),
    { kind: 'textarea', name: 'comments', label: '备注', rowNum: 3 },
  ],
  checks: [
    { field: 'contactsName', text: '请输入联系人名称!' },
    { field: 'mobilePhone', text: '请输入移动电话!' },
  ],
  actions: (contact) => [{ text: '打电话', run: () => dial(contact.mobilePhone), always: true }],
})
