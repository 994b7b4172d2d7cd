import { isEmpty } from '@/app/helpers'
import { REMOVE, SAVE, type ModuleRecord, type RecordModule } from '@/records/module'
import { getlov } from '@/services/lov'
import { followedActions, followUpsRow, takeFollowUps } from './followed'
import { chooseCustomer, orgRow, type Placed } from './places'

/** A repair that was taken on, or goods of a contract that were handed over. */
export interface Registration extends ModuleRecord, Placed {
  moduleType?: string
  /** Of a repair: what is done, whether that needs further material, and how far it is. */
  type?: string
  isSupplement?: string
  status?: string
  abstracts?: string
  created?: string
}

const KINDS: Record<string, string> = { 售后服务受理: 'ServiceAccept', 验收交付: 'Acceptance' }
const isRepair = ({ moduleType }: Registration) => moduleType === 'ServiceAccept'
const isDelivery = ({ moduleType }: Registration) => moduleType === 'Acceptance'
const repairLacks = (field: 'type' | 'isSupplement' | 'status') => ({ field, wrong: (row: Registration) => isRepair(row) && isEmpty(row[field]) })

export const registrations: RecordModule<Registration> = {
  menu: 'serviceReg',
  record: 'serviceRegItem',
  page: 'html/serviceReg/serviceRegItem',
  list: {
    path: '/mobile/serviceReg/queryByExamplePage',
    searchModel: 'serviceList',
    tabs: { texts: Object.keys(KINDS), param: 'moduleType', value: (text) => KINDS[text]! },
    lines: (row) => [
      { text: row.acctName, cut: true, tags: isRepair(row) ? [getlov(row.status, 'SERVICE_REG_STATUS')] : [] },
      { text: isRepair(row) ? getlov(row.type, 'SERVICE_REPAIR') : row.contractCode, end: [(row.created ?? '').slice(0, 10)] },
    ],
    create(list) {
      const moduleType = String(list.records.params.moduleType)
      list.openNew({ moduleType, ...(isRepair({ moduleType }) && { status: '未完成' }) })
    },
  },
  title: (row) => (isDelivery(row) ? '验收交付单' : '售后服务受理单'),
  fresh: () => ({ dataOperationType: 'new' }),
  opened(form) {
    takeFollowUps(form, 'html/serviceReg/serviceFlowUp')
  },
  rows: (form) => [
    { kind: 'text', name: 'contractCode', label: '合同号', required: true, clearable: true, visible: isDelivery },
    { kind: 'pick', name: 'acctName', label: '客户', required: true, pick: (row) => chooseCustomer(row, form.recordNavigator) },
    { kind: 'lov', name: 'type', label: '维修内容', lovType: 'SERVICE_REPAIR', required: true, pickRequired: true, visible: isRepair },
    { kind: 'lov', name: 'isSupplement', label: '是否需要增补材料', lovType: 'S_IF', required: true, pickRequired: true, visible: isRepair },
    { kind: 'lov', name: 'status', label: '状态', lovType: 'SERVICE_REG_STATUS', required: true, pickRequired: true, visible: isRepair },
    orgRow,
    followUpsRow(form),
  ],
  checks: [
    { field: 'contractCode', wrong: (row) => isDelivery(row) && isEmpty(row.contractCode), text: '请输入合同号' },
    { field: 'acctName', text: '请选择客户' },
    { ...repairLacks('type'), text: '请选择维修内容' },
    { ...repairLacks('isSupplement'), text: '请选择是否需要增补材料' },
    { ...repairLacks('status'), text: '请选择状态' },
  ],
  save: { ...SAVE, path: '/mobile/serviceReg/upsert' },
  remove: { ...REMOVE, path: '/mobile/serviceReg/deleteById' },
  actions: followedActions,
}
