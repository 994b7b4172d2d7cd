import { toRaw } from 'vue'
import { words } from '@/app/helpers'
import { root } from '@/app/state'
import { pick } from '@/pickers/protocol'
import { REMOVE, SAVE, type FormKind, type ModuleForm } from '@/records/module'
import { runAction } from '@/services/action'
import { getlov } from '@/services/lov'
import { followedActions, followUpsRow, takeFollowUps, type FollowedForm } from '../service/followed'
import { chooseCustomer, orgRow } from '../service/places'
import { freshTask, type Task } from './task'

interface TaskForm extends ModuleForm<Task>, FollowedForm {
  /** As it was opened: a status that is only typed changes nothing yet. */
  canDelete: boolean
}

const statusText = ({ status }: Task) => getlov(status, 'SERVICE_STATUS')

/** Whom a saved change is news for, and what he reads. Of several changes the first one is told. */
export function newsOf(before: Task, task: Task, isNew: boolean): { login: string; pushNote: string; type: 'push' }[] {
  const { abstracts, respPerson = '', propoundPerson = '', attr01, attr03 } = task
  const changes: [is: boolean, text: string, who: (string | undefined)[]][] = [
    [isNew, words`${propoundPerson}提出了新的任务:${abstracts}`, [attr01]],
    [
      statusText(task) !== statusText(before), words`任务'${abstracts}'的状态由'${statusText(before)}'变为了'${statusText(task)}'`,
      attr03 === attr01 ? [attr01] : [attr03, attr01],
    ],
    [abstracts !== before.abstracts, words`任务'${before.abstracts}'变成了'${abstracts}'`, [attr01]],
    [respPerson !== (before.respPerson ?? ''), words`任务'${abstracts}'的责任人由'${before.respPerson}'变为了'${respPerson}'`, [before.attr01, attr01]],
  ]
  const [, text, who = []] = changes.find(([is]) => is) ?? []
  const { id, name } = root.user
  // Nobody needs to be told what he has just done himself.
  return who.flatMap((login) => (login && login !== id ? [{ login, pushNote: `[${name}@了你:]${text}`, type: 'push' as const }] : []))
}

/** Tasks as they were when they were opened. */
const opened = new WeakMap<Task, Task>()

async function chooseProject(task: Task, { recordNavigator }: ModuleForm<Task>) {
  const project = await pick('project.pick', recordNavigator, { currentSelectProj: task.projName })
  if (project) Object.assign(task, { attr02: project.id, projName: project.projName })
}

/** Somebody of the project, whose id and name the task keeps in these fields. */
async function choosePerson(task: Task, [id, name]: ['attr01', 'respPerson'] | ['attr03', 'propoundPerson'], { recordNavigator }: ModuleForm<Task>) {
  const member = await pick('project.team.pick', recordNavigator, { currentSelectProjTeam: task[id], pickParam: { projId: task.attr02 ?? '' } })
  if (member) Object.assign(task, { [id]: member.empId, [name]: member.userName })
}

const chosen = { kind: 'lov', pickRequired: true } as const

export const taskForm: FormKind<Task> = {
  menu: 'serviceProject',
  record: 'serviceItem',
  page: 'html/serviceProject/serviceItem',
  title: '工作项目',
  discussed: () => 'service',
  fresh: () => freshTask(),
  reloads: true,
  locked: ({ status }) => status === '已取消' || status === '已完成',
  opened(form) {
    takeFollowUps(form, 'html/serviceProject/serviceFlowUp', '工作项目')
    const { followUps, record, isNew } = form as TaskForm
    opened.set(toRaw(record), { ...record })
    Object.assign(form, { canDelete: !isNew && record.status === '未完成' } satisfies Partial<TaskForm>)
    void followUps.load(false)
  },
  rows: (form) => [
    { kind: 'pick', name: 'projName', label: '项目', required: true, pick: (task) => chooseProject(task, form) },
    { ...chosen, name: 'attr06', label: '任务类型', lovType: 'SERVICE_TASK_TYPE', required: true },
    { kind: 'textarea', name: 'abstracts', label: '内容', required: true, rowNum: 3 },
    { kind: 'pick', name: 'respPerson', label: '责任人', required: true, pick: (task) => choosePerson(task, ['attr01', 'respPerson'], form) },
    { ...chosen, name: 'status', label: '状态', lovType: 'SERVICE_STATUS', required: true },
    followUpsRow(form),
    { title: '更多信息', fold: 'open' },
    { kind: 'pick', name: 'propoundPerson', label: '提出人', pick: (task) => choosePerson(task, ['attr03', 'propoundPerson'], form) },
    { ...chosen, name: 'priorityLevel', label: '优先级', lovType: 'SER_PRIORITY_LEVEL' },
    { ...chosen, name: 'severityLevel', label: '严重性', lovType: 'SER_SEVERITY_LEVEL' },
    { kind: 'pick', name: 'acctName', label: '客户', pick: (task) => chooseCustomer(task, form.recordNavigator) },
    orgRow,
    { kind: 'show', label: '进度', as: ({ attr05 }) => `${attr05 || 0}%` },
    { kind: 'show', name: 'created', label: '创建日期' },
  ],
  checks: [
    { field: 'projName', text: '请选择项目!' },
    { field: 'attr06', text: '请选择任务类型!' },
    { field: 'abstracts', text: '请输入内容!' },
    { field: 'attr01', text: '请选择责任人，若未分配人员请先选择自己!' },
    { field: 'status', text: '请选择状态!' },
  ],
  save: { ...SAVE, path: '/mobile/serviceReg/upsert' },
  saved(task, isNew) {
    const news = newsOf(opened.get(toRaw(task)) ?? task, task, isNew)
    if (news.length) void runAction({ path: '/mobile/notice/insertMessage', about: task, body: news, mask: false, failed: '系统错误！' })
  },
  remove: { ...REMOVE, path: '/mobile/serviceReg/deleteById' },
  actions: (form) => followedActions(form, (form as TaskForm).canDelete),
}
