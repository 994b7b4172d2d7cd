import { openActionSheet } from '@/app/alert'
import { isPhone } from '@/app/config'
import { getNowDateShort, isEmpty } from '@/app/helpers'
import { root } from '@/app/state'
import type { Row } from '@/forms/row'
import { pickCustomer } from '@/pickers/customer'
import { REMOVE, SAVE, type ModuleRecord, type RecordModule } from '@/records/module'
import { createEvent } from '@/services/flowUp'

/** What somebody means to do. */
export interface WorkPlan extends ModuleRecord {
  /** These three are stored by their texts. */
  type?: string
  status?: string
  periodType?: string
  begin_time?: string
  created?: string
  /** What is to be done. */
  dec?: string
  /** 'Y': the phone's calendar reminds of it, at `warmDt`. */
  isWarm?: 'Y' | 'N'
  warmDt?: string
  /** The customer, and whose plan it is; only the partner edition asks for them. */
  accnt?: string
  accntID?: string
  organization?: string
  orgId?: string
  position?: string
  postnId?: string
  emp?: string
}

const CHOICES = {
  type: ['客户拜访', '市场活动', '会议', '资料整理', '其他'],
  status: ['未开始', '进行中', '已完成'],
  periodType: ['日计划', '周计划', '月计划'],
}

const choice = (name: keyof typeof CHOICES, label: string): Row<WorkPlan> => ({
  kind: 'pick', name, label, required: true, pick: (plan) => openActionSheet(label, CHOICES[name], (index) => (plan[name] = CHOICES[name][index] ?? plan[name])),
})

const fresh = (): WorkPlan => ({
  type: '', status: '未开始', periodType: '周计划', begin_time: getNowDateShort(), created: getNowDateShort(), dataOperationType: 'new',
})

export const plans: RecordModule<WorkPlan> = {
  menu: 'workplan',
  record: 'workPlanItem',
  page: 'html/workplan/workPlanDetail',
  created: 'rightplusmenuNewWorkplan',
  list: {
    path: '/mobile/workplan/queryByExamplePage',
    searchModel: 'workplan',
    lines: ({ dec, status, begin_time, type, periodType, emp, accnt, isWarm, warmDt }) => [
      { text: dec, name: true, end: [{ text: status, tone: 'main' }] },
      { text: accnt },
      { text: begin_time, tags: [type, periodType], end: [emp ?? ''] },
      ...(isWarm === 'Y' ? [{ text: warmDt, icon: 'clock' }] : []),
    ],
  },
  title: '工作计划',
  fresh,
  rows: () => [
    choice('type', '计划类型'),
    choice('status', '计划状态'),
    choice('periodType', '计划周期'),
    { kind: 'date', name: 'begin_time', label: '开始时间', xday: true },
    { kind: 'textarea', name: 'dec', label: '工作内容', required: true, placeholder: '填写计划工作内容' },
    { kind: 'toggle', name: 'isWarm', label: '是否提醒' },
    {
      kind: 'date', name: 'warmDt', label: '提醒时间', dateType: 'datetime', xday: true, required: true, placeholder: '请选择提醒时间',
      visible: ({ isWarm }) => isWarm === 'Y',
    },
  ],
  checks: [
    { field: 'type', text: '请选择计划类型!' },
    { field: 'status', text: '请选择计划状态!' },
    { field: 'periodType', text: '请选择计划周期类型!' },
    { field: 'dec', text: '请填写计划工作内容!' },
    { field: 'warmDt', wrong: ({ isWarm, warmDt }) => isWarm === 'Y' && isEmpty(warmDt), text: '请选择提醒时间!' },
  ],
  save: { ...SAVE, failed: '系统错误!', path: '/mobile/workplan/upsert' },
  // Set once: a later change of the time moves no entry of the calendar.
  saved({ isWarm, dec, warmDt }, isNew) {
    if (isNew && isWarm === 'Y' && isPhone()) void createEvent(`您的工作计划<${dec}>需要完成.`, '', warmDt!)
  },
  remove: { ...REMOVE, path: '/mobile/workplan/deleteById' },
}

/** Partners plan what concerns a customer. */
export const partnerPlans: RecordModule<WorkPlan> = {
  ...plans,
  menu: 'vorlani_workplan',
  page: 'html/workplan/wkPlanDetail',
  created: 'rightplusmenuVorlaniNewWorkplan',
  fresh() {
    const { org_name: organization, org_id: orgId, postn_name: position, postn_id: postnId, name: emp } = root.user
    return { ...fresh(), accnt: '', accntID: '', organization, orgId, position, postnId, emp } as WorkPlan
  },
  rows: (form) => [
    { kind: 'pick', name: 'accnt', label: '客户名称', required: true, pick: (plan) => pickCustomer(plan, ['accntID', 'accnt'], form.recordNavigator) },
    ...plans.rows(form),
    { kind: 'show', name: 'organization', label: '所属组织' },
    { kind: 'show', name: 'position', label: '职位' },
    { kind: 'show', name: 'emp', label: '姓名' },
  ],
  checks: [{ field: 'accnt', text: '请填写客户!' }, ...plans.checks],
}
