import { showAlert } from '@/app/alert'
import { getNowDateLongNoSS, isEmpty } from '@/app/helpers'
import { root } from '@/app/state'
import { pick } from '@/pickers/protocol'
import { REMOVE, SAVE, type ModuleForm, type ModuleRecord, type RecordModule } from '@/records/module'
import { getId } from '@/services/ids'
import { getlov } from '@/services/lov'

/** What somebody plans to do or has done: a call, a visit, a meeting. */
export interface Activity extends ModuleRecord {
  type?: string
  important?: string
  status?: string
  planStartDt?: string
  planEndDt?: string
  actlStartDt?: string
  actlEndDt?: string
  accntId?: string | undefined
  accntName?: string | undefined
  contactId?: string | undefined
  contactsName?: string | undefined
  optyId?: string
  optyName?: string
  description?: string
  empId?: string
  orgId?: string
  postnId?: string
  createdBy?: string
}

async function chooseCustomer(activity: Activity, { recordNavigator }: ModuleForm<Activity>) {
  const customer = await pick('accnt.pick', recordNavigator, { currentSelectAccnt: activity.accntId })
  if (customer === undefined) return
  Object.assign(activity, { accntId: customer?.id ?? '', accntName: customer?.acctName ?? '' })
  // Whoever was chosen before stays.
  if (customer && isEmpty(activity.contactId)) Object.assign(activity, { contactId: customer.contactId, contactsName: customer.contactName })
}

async function chooseContact(activity: Activity, { recordNavigator }: ModuleForm<Activity>) {
  if (isEmpty(activity.accntId)) return showAlert('请先选择客户.')
  const contact = await pick('contact.pick', recordNavigator, {
    ContactCurrentSelectAccntId: activity.accntId, currentSelectContact: activity.contactId, ContactPickRequired: false,
  })
  if (contact !== undefined) Object.assign(activity, { contactId: contact?.id ?? '', contactsName: contact?.contactsName ?? '' })
}

const time = { kind: 'date', dateType: 'datetime', xday: true } as const

export const activities: RecordModule<Activity> = {
  menu: 'activity',
  record: 'activityItem',
  page: 'html/activity/activity.item',
  created: 'rightplusmenuNewActivity',
  reloads: true,
  list: {
    path: '/mobile/activity/queryActivityList',
    searchModel: 'activityList',
    lookup: true,
    tabs: { texts: ['未开始', '进行中', '已完成', '全部'], param: 'status' },
    lines: ({ description, important, type }) => [
      { text: description, cut: true, end: [String(getlov(important, 'ACTIVITY_IMPORTANT') ?? '')] }, String(getlov(type, 'TUDO_CD') ?? ''),
    ],
  },
  title: '活动详情',
  fresh(from) {
    const { id: empId, org_id: orgId, postn_id: postnId } = root.user
    return {
      id: getId(), dataOperationType: 'new', status: '未开始', important: '中', orgId, postnId, planStartDt: getNowDateLongNoSS(), empId,
      ...(from === 'plus' && { createdBy: empId }),
    } as Activity
  },
  rows: (form) => [
    { kind: 'lov', name: 'type', label: '活动类型', lovType: 'TUDO_CD', required: true, pickRequired: true, placeholder: '请选择活动类型' },
    { kind: 'lov', name: 'important', label: '重要性', lovType: 'ACTIVITY_IMPORTANT', required: true, pickRequired: true, placeholder: '请选择重要性' },
    { kind: 'lov', name: 'status', label: '活动状态', lovType: 'EVT_STAT_CD', required: true, pickRequired: true, placeholder: '请选择活动状态' },
    { ...time, name: 'planStartDt', label: '计划开始时间' },
    { ...time, name: 'planEndDt', label: '计划结束时间' },
    { ...time, name: 'actlStartDt', label: '实际开始时间' },
    { ...time, name: 'actlEndDt', label: '实际结束时间' },
    { kind: 'pick', name: 'accntName', label: '客户名称', pick: (activity) => chooseCustomer(activity, form) },
    { kind: 'pick', name: 'contactsName', label: '联系人', pick: (activity) => chooseContact(activity, form) },
    { kind: 'show', name: 'optyName', label: '商机名称', visible: ({ optyId }) => !isEmpty(optyId) },
    { kind: 'textarea', name: 'description', label: '活动内容', rowNum: 3, required: true, placeholder: '填写活动内容' },
  ],
  checks: [
    { field: 'type', text: '请选择活动类型!' },
    { field: 'description', text: '请输入活动内容!' },
  ],
  save: { ...SAVE, path: '/mobile/activity/upsert' },
  remove: { ...REMOVE, path: '/mobile/activity/deleteById' },
}
