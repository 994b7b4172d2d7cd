/*
 * Manages projects, their teams and a count of their tasks. Saving a project also puts its manager
 * into the team through `join`, and membership in turn opens the project, its team and its tasks
 * to change. Deleting the project takes the narrower `isOwner`. The tasks themselves are rows of
 * `serviceReg`, which the report only reads.
 */
import type { Call } from '../../call.ts'
import { refuse } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import type { Selection } from '../../selection.ts'
import { nameOf } from '../../seed/valueLists.ts'
import type { Row } from '../../store.ts'
import { concerns, isMember } from './service.ts'

/** Somebody joins a project, once. */
function join(projId: string, empId: unknown, { store, clock, user }: Call): Row {
  const emp = store.get('emp', empId) ?? refuse('员工不存在')
  const id = `${projId}-${emp.id}`
  const member = { id, projId, empId: emp.id, userName: emp.name, empNo: emp.id.replace('EMP-', 'QZ'), createdBy: user.id, created: clock.text() }
  // Who is in already keeps the first record, with its date and who added him. So joining can be
  // repeated without harm to it.
  return store.get('projectMember', id) ?? store.put('projectMember', member)
}

/** Who leads a project or has made it; its members may change it too. */
const isOwner = (project: Row, { user }: Call) => [project.projManagerId, project.createdBy].includes(user.id)
const mayChange = (project: Row, call: Call) => isOwner(project, call) || isMember(project.id, call.user.id, call)

/** How many tasks each person has in each status, of all projects or of the one that `type` names. */
function countTasks(call: Call): object[] {
  const { store, params } = call
  const isAsked = ({ projName }: Row) => !params.type || params.type === '全部任务' || projName === params.type
  const counts = new Map<string, { x: unknown; y: string; cnt: number }>()
  for (const task of store.list('serviceReg')) {
    // `concerns` limits the count to tasks that the caller may see, so two people can get
    // different numbers for one project.
    if (task.attr10 !== 'serviceProject' || !isAsked(task) || !concerns(task, call)) continue
    const cell = { x: task.respPerson || '未分配', y: nameOf('SERVICE_STATUS', task.status), cnt: 0 }
    // As JSON the two parts can't run together: 'ab' with 'c' and 'a' with 'bc' give different
    // keys.
    const key = JSON.stringify([cell.x, cell.y])
    // `cell` has a count of 0; the first task of a pair stores 1, the second reads that and stores
    // 2.
    counts.set(key, { ...cell, cnt: (counts.get(key)?.cnt ?? 0) + 1 })
  }
  return [...counts.values()]
}

/** Projects with the people who work on them. Their tasks are kept with the service registrations. */
export const tasks: Family = (api) => {
  const project: Selection = { kind: 'serviceProject', search: ['projName', 'projManager'] }
  api.list('/mobile/serviceProject/queryByExamplePage', { ...project, where: mayChange })
  // A search looks through the projects of others too.
  api.list('/mobile/serviceProject/queryAllByExample', { ...project, filters: { empId: (row, empId, call) => isMember(row.id, empId, call) } })
  api.save('/mobile/serviceProject/upsert', {
    kind: 'serviceProject', scope: mayChange,
    check(row, { store }) {
      if (!row.projName) refuse('请填写项目名称')
      // The name follows from the id, so a name sent by the client is overwritten.
      row.projManager = store.get('emp', row.projManagerId)?.name ?? refuse('请选择项目经理')
    },
    // Runs after a change of manager too: the new one joins, while the former one stays in the
    // team.
    after: (row, call) => void join(row.id, row.projManagerId, call),
  })
  api.remove('/mobile/serviceProject/deleteById', {
    kind: 'serviceProject', scope: isOwner, lines: { kind: 'projectMember', field: 'members', head: 'projId' },
  })

  api.list('/mobile/serviceProjTeam/queryByExamplePage', {
    kind: 'projectMember', where: ({ projId }, { params }) => projId === params.projId, search: ['userName', 'empNo'], sort: 'empNo',
  })
  api.post('/mobile/serviceProjTeam/insert', (call) => {
    const found = call.store.get('serviceProject', call.body.projId) ?? refuse('请先保存项目')
    return mayChange(found, call) ? join(found.id, call.body.empId, call) : refuse('无权修改该项目的成员')
  })
  api.remove('/mobile/serviceProjTeam/deleteById', {
    kind: 'projectMember',
    scope: (member, call) => isMember(member.projId, call.user.id, call),
    // To take out the manager, the project has to get another one first.
    check: (member, { store }) => void (store.get('serviceProject', member.projId)?.projManagerId === member.empId && refuse('项目经理不能删除')),
  })

  api.get('/mobile/report/querysrxyReport', countTasks)
}
