import { showAlert } from '@/app/alert'
import { isEmpty } from '@/app/helpers'
import { root } from '@/app/state'
import { pickCustomer } from '@/pickers/customer'
import { pick } from '@/pickers/protocol'
import { activityContent, activityRows, freshActivity, type Activity as Planned } from '@/records/activity'
import { REMOVE, SAVE, type ModuleForm, type RecordModule } from '@/records/module'
import { getlov } from '@/services/lov'

/** An activity with the customer whom it is about. */
export interface Activity extends Planned {
  accntId?: string | undefined
  accntName?: string | undefined
  contactId?: string | undefined
  contactsName?: string | undefined
  optyName?: string
  createdBy?: string
}

async function chooseCustomer(activity: Activity, { recordNavigator }: ModuleForm<Activity>) {
  const leave = () => Object.assign(activity, { contactId: '', contactsName: '' })
  const customer = await pickCustomer(activity, ['accntId', 'accntName'], recordNavigator, leave)
  if (customer && isEmpty(activity.contactId)) Object.assign(activity, { contactId: customer.contactId ?? '', contactsName: customer.contactName ?? '' })
}

async function chooseContact(activity: Activity, { recordNavigator }: ModuleForm<Activity>) {
  if (isEmpty(activity.accntId)) return showAlert('请先选择客户.')
  const contact = await pick('contact.pick', recordNavigator, {
    ContactCurrentSelectAccntId: activity.accntId, currentSelectContact: activity.contactId, ContactPickRequired: false,
  })
  if (contact !== undefined) Object.assign(activity, { contactId: contact?.id ?? '', contactsName: contact?.contactsName ?? '' })
}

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
      { text: description, cut: true, end: [getlov(important, 'ACTIVITY_IMPORTANT')] }, getlov(type, 'TUDO_CD'),
    ],
  },
  title: '活动详情',
  fresh: (from) => ({ ...freshActivity(), ...(from === 'plus' && { createdBy: root.user.id }) }),
  rows: (form) => [
    ...activityRows,
    { kind: 'pick', name: 'accntName', label: '客户名称', pick: (activity) => chooseCustomer(activity, form) },
    { kind: 'pick', name: 'contactsName', label: '联系人', pick: (activity) => chooseContact(activity, form) },
    { kind: 'show', name: 'optyName', label: '商机名称', visible: ({ optyId }) => !isEmpty(optyId) },
    activityContent,
  ],
  checks: [
    { field: 'type', text: '请选择活动类型!' },
    { field: 'description', text: '请输入活动内容!' },
  ],
  save: { ...SAVE, path: '/mobile/activity/upsert' },
  remove: { ...REMOVE, path: '/mobile/activity/deleteById' },
}
