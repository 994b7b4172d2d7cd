import type { SubRecord, SubRecords } from '@/records/subRecords'
import { getlov } from '@/services/lov'
import type { TenantStore } from './store'

/** How a store is to be fitted out. */
export interface Design extends SubRecord {
  acctId?: string
  designLocationType?: string
  designAddr?: string
  fitmentProp?: string
  preOpeningDate?: string
}

export const designs = (store: TenantStore): SubRecords<Design> => ({
  add: '添加装修与设计',
  item: 'html/store/store.design.item',
  path: '/mobile/storeDesign',
  lines: (row) => [{ text: row.designAddr, name: true, tags: [getlov(row.fitmentProp, 'STORE_FITMENT_PROP')] }, { text: row.preOpeningDate }],
  fresh: () => ({ acctId: store.id, designLocationType: store.xAttr50 ?? '' }),
  rows: [
    { kind: 'lov', name: 'designLocationType', label: '位置类型', lovType: 'STORE_LOCATION_TYPE', pickRequired: true },
    { kind: 'text', name: 'designAddr', label: '设计地址', required: true },
    { kind: 'lov', name: 'fitmentProp', label: '装修属性', lovType: 'STORE_FITMENT_PROP', required: true, pickRequired: true },
    { kind: 'date', name: 'preOpeningDate', label: '开业时间', required: true },
  ],
  checks: [
    { field: 'designAddr', text: '请输入门店设计地址!' },
    { field: 'fitmentProp', text: '请选择门店装修属性!' },
    { field: 'preOpeningDate', text: '请选择门店开业时间!' },
  ],
})

/** What somebody found who looked at a store. */
export interface Inspection extends SubRecord {
  acctId?: string
  inspectResult?: string
  inspectDesption?: string
}

export const inspections = (store: TenantStore): SubRecords<Inspection> => ({
  add: '添加稽查记录',
  item: 'html/store/store.inspect.item',
  path: '/mobile/storeInspect',
  lines: (row) => [{ text: getlov(row.inspectResult, 'STORE_INSPECT_RESULT'), name: true }, { text: row.inspectDesption }],
  fresh: () => ({ acctId: store.id }),
  rows: [
    { kind: 'lov', name: 'inspectResult', label: '稽查结果', lovType: 'STORE_INSPECT_RESULT', required: true, pickRequired: true },
    { kind: 'textarea', name: 'inspectDesption', label: '稽查说明', required: true, rowNum: 3 },
  ],
  checks: [
    { field: 'inspectResult', text: '请选择稽查结果!' },
    { field: 'inspectDesption', text: '请输入稽查说明!' },
  ],
})
