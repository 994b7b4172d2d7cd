import { root } from '@/app/state'
import { REMOVE, SAVE, type ModuleForm, type ModuleRecord, type RecordModule } from '@/records/module'
import { getId } from '@/services/ids'
import { getlov } from '@/services/lov'
import { followedActions, followUpsRow, takeFollowUps, type FollowedForm } from './followed'
import { chooseCustomer, orgRow, type Placed } from './places'

/** Something that a customer wants to be done. */
export interface ServiceRequest extends ModuleRecord, Placed {
  abstracts?: string
  type?: string
  status?: string
  priorityLevel?: string
  severityLevel?: string
  posName?: string
  postnId?: string
  country?: string
  comments?: string
  createdBy?: string
  created?: string
}

interface RequestForm extends ModuleForm<ServiceRequest>, FollowedForm {
  /** As it was opened: a status that is only typed changes nothing yet. */
  canDelete: boolean
}

const freshOwn = () => ({ id: getId(), createdBy: root.user.id, orgId: root.user.org_id, postnId: root.user.postn_id })
const isOver = ({ status }: ServiceRequest) => status === 'Cancelled' || status === 'Closed'
const chosen = { kind: 'lov', pickRequired: true } as const

export const requests: RecordModule<ServiceRequest> = {
  menu: 'service',
  record: 'serviceItem',
  page: 'html/service/serviceItem',
  created: 'rightplusmenuNewService',
  list: {
    path: '/mobile/service/queryByExamplePage',
    searchModel: 'serviceList',
    tabs: { texts: ['全部', '新建', '进行中', '已完成', '已取消'], param: 'status' },
    lines: (row) => [
      { text: row.abstracts, cut: true, tags: [{ text: getlov(row.status, 'SERVICE_STATUS'), tone: row.status === 'Closed' ? 'good' : undefined }] },
      { text: row.acctName, cut: true, end: [getlov(row.type, 'SERVICE_TYPE')] },
    ],
  },
  title: '服务请求',
  discussed: () => 'service',
  fresh: (from) => ({
    ...(from === 'plus' && freshOwn()), dataOperationType: 'new', status: '新建', priorityLevel: '中', severityLevel: '中', country: '中国',
  }),
  locked: isOver,
  opened(form) {
    takeFollowUps(form, 'html/service/serviceFlowUp')
    const { followUps, record, isNew } = form as RequestForm
    Object.assign(form, { canDelete: !isNew && record.status === 'New' } satisfies Partial<RequestForm>)
    void followUps.load(false)
  },
  rows: (form) => [
    { kind: 'textarea', name: 'abstracts', label: '概要', required: true, rowNum: 2, unbroken: true },
    { ...chosen, name: 'type', label: '类型', lovType: 'SERVICE_TYPE', required: true },
    { ...chosen, name: 'status', label: '状态', lovType: 'SERVICE_STATUS', required: true },
    { kind: 'pick', name: 'acctName', label: '客户', required: true, pick: (request) => chooseCustomer(request, form.recordNavigator) },
    { kind: 'textarea', name: 'comments', label: '备注', required: true, rowNum: 3 },
    followUpsRow(form),
    { title: '更多信息', fold: 'open' },
    { ...chosen, name: 'priorityLevel', label: '优先级', lovType: 'SER_PRIORITY_LEVEL' },
    { ...chosen, name: 'severityLevel', label: '严重性', lovType: 'SER_SEVERITY_LEVEL' },
    { kind: 'text', name: 'posName', label: '职位' },
    orgRow,
    { kind: 'address', name: 'province', label: '省、市、区/县', fields: { address: 'street' } },
    { kind: 'text', name: 'street', label: '地址', clearable: true },
  ],
  checks: [
    { field: 'abstracts', text: '请输入概要!' },
    { field: 'type', text: '请选择类型!' },
    { field: 'status', text: '请选择状态!' },
    { field: 'acctName', text: '请选择客户!' },
    { field: 'comments', text: '请输入备注信息!' },
  ],
  save: { ...SAVE, path: '/mobile/service/upsert' },
  remove: { ...REMOVE, path: '/mobile/service/deleteById' },
  actions: (form) => followedActions(form, (form as RequestForm).canDelete),
}
