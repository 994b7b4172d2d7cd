import type { SubRecord, SubRecords } from '@/records/subRecords'
import type { TenantDealer } from './dealer'

export interface Address extends SubRecord {
  acctId?: string
  addrType?: string
  country?: string
  province?: string
  city?: string
  district?: string
  town?: string
  addr?: string
  consignee?: string
  mobilePhone?: string
  /** 'Y': the dealer's main address. */
  isDefault?: string
  isEffective?: string
  comments?: string
}

export const addresses = (dealer: TenantDealer): SubRecords<Address> => ({
  add: '添加地址',
  item: 'html/dealer/addr.item',
  path: '/mobile/accntAddress',
  keepsRows: true,
  lines: (row) => [[row.province, row.city, row.district].join(''), row.addr ?? ''],
  fresh: () => ({ acctId: dealer.id, isEffective: 'Y' }),
  // The dealer says which one is his main address, whatever the row holds.
  opened: (row) => void (row.isDefault = row.id === dealer.mainAddrId ? 'Y' : 'N'),
  rows: [
    { kind: 'lov', name: 'addrType', label: '地址类型', lovType: 'ADDR_TYPE', required: true, pickRequired: true },
    { kind: 'lov', name: 'country', label: '国家/地区', lovType: 'COUNTRY', pickRequired: true },
    { kind: 'address', name: 'province', label: '省市区/县', fields: { address: 'addr' }, required: true },
    { kind: 'text', name: 'town', label: '乡镇城市', required: true },
    { kind: 'text', name: 'addr', label: '详细地址', required: true },
    { kind: 'text', name: 'consignee', label: '联系人姓名', required: true, clearable: true },
    { kind: 'text', name: 'mobilePhone', label: '联系人电话', required: true, clearable: true, inputmode: 'tel' },
    { kind: 'toggle', name: 'isDefault', label: '是否主要', required: true },
    { kind: 'toggle', name: 'isEffective', label: '是否有效', required: true },
    { kind: 'textarea', name: 'comments', label: '备注', rowNum: 3 },
  ],
  checks: [
    { field: 'addrType', text: '请选择地址类型!' },
    { field: 'province', wrong: ({ province, city, district }) => !province || !city || !district, text: '请选择省市区/县!' },
    { field: 'town', text: '请输入乡镇城市!' },
    { field: 'addr', text: '请输入详细地址!' },
    { field: 'consignee', text: '请输入联系人姓名!' },
    { field: 'mobilePhone', text: '请输入联系人电话!' },
  ],
  // Stored with the dealer's next save.
  saved({ id, isDefault }) {
    if (isDefault === 'Y') Object.assign(dealer, { mainAddrId: id })
    else if (dealer.mainAddrId === id) dealer.mainAddrId = ''
  },
})
