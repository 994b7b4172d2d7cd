import { root } from '@/app/state'
import type { HeaderView } from '@/lists/popovers'
import { pick } from '@/pickers/protocol'
import type { ProjectMemberRow, ProjectRow } from '@/pickers/rows'
import { filteredList, type Filtered } from '@/records/filtered'
import { SAVE, type ModuleForm, type ModuleRecord, type RecordModule } from '@/records/module'
import { getId } from '@/services/ids'
import { runQuery } from '@/services/query'

interface Project extends ModuleRecord {
  projCode?: string
  projName?: string
  projManager?: string
  projManagerId?: string
}

export interface ProjectForm extends ModuleForm<Project> {
  team: Filtered<ProjectMemberRow, object>
}

export const ALL = '全部任务'

/** A header view with the tasks of one project, or with all. */
export interface ProjectView extends HeaderView {
  id?: string
  projManagerId?: string | undefined
}

export const allTasks: ProjectView = { value: ALL, security: 'all', orderNum: 1 }

/** A view for each project of the user; none where they can't be had. */
export async function projectViews(): Promise<ProjectView[]> {
  const reply = await runQuery<ProjectRow[]>({ path: '/mobile/serviceProject/queryAllByExample', params: { empId: root.user.id }, mask: false })
  return (reply?.result ?? []).map(({ id, projName, projManagerId }, at) => ({ id, projManagerId, value: projName, security: 'all', orderNum: at + 10 }))
}

async function chooseManager(project: Project, { recordNavigator }: ModuleForm<Project>) {
  const manager = await pick('employee.pick', recordNavigator, { currentSelectEmp: project.projManagerId })
  if (manager) Object.assign(project, { projManagerId: manager.id, projManager: manager.name })
}

function fresh(): Project {
  const id = getId()
  return { id, projCode: id, projManager: root.user.name, projManagerId: root.user.id, dataOperationType: 'new' }
}

export const projects: RecordModule<Project> = {
  menu: 'serviceProject',
  record: 'projectItem',
  page: 'html/serviceProject/projectItemMain',
  list: {
    path: '/mobile/serviceProject/queryByExamplePage',
    searchModel: 'projectList',
    lines: (row) => [row.projName ?? '', `项目经理：${row.projManager ?? ''}`],
  },
  title: ({ projName }) => projName || '新建项目',
  fresh,
  reloads: true,
  opened(form) {
    const team = filteredList<ProjectMemberRow, object>({
      path: '/mobile/serviceProjTeam/queryByExamplePage', waits: true, defaults: () => ({}), params: () => ({ projId: form.record.id }),
    })
    Object.assign(form, { team } satisfies Partial<ProjectForm>)
  },
  rows: (form) => [
    { kind: 'text', name: 'projName', label: '项目名称', required: true, clearable: true },
    { kind: 'pick', name: 'projManager', label: '项目经理', required: true, pick: (project) => chooseManager(project, form) },
    { kind: 'show', name: 'projCode', label: '项目编号' },
  ],
  checks: [
    { field: 'projName', text: '项目名称必输!' },
    { field: 'projManager', text: '项目经理必选!' },
  ],
  save: { path: '/mobile/serviceProject/upsert', done: '保存成功!请对应责任人查看任务!', refused: (reason) => reason, failed: SAVE.failed },
  remove: {
    path: '/mobile/serviceProject/deleteById', done: '删除成功', refused: () => '删除失败,请重试!', failed: '系统错误!', body: (project) => project,
  },
  tabnum: 2,
  tabs: (form) => [
    { name: '基本信息', iconValue: 'home', url: 'html/serviceProject/projectItem' },
    { name: '团队成员', iconValue: 'user', url: 'html/serviceProject/projectTeam', initFunction: () => (form as ProjectForm).team.find() },
  ],
}
