import { isUnderReview, renewFlow, submitToChosen } from '../../approvals.ts'
import type { Call } from '../../call.ts'
import { refuse, refuseChanged } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import { save, type SaveOptions } from '../../saving.ts'
import { page, reaches, select, type Selection } from '../../selection.ts'
import { codeOf } from '../../seed/valueLists.ts'
import type { Row } from '../../store.ts'
import { isOutdated } from '../../versions.ts'

export const isMember = (projId: unknown, empId: unknown, { store }: Pick<Call, 'store'>): boolean =>
  Boolean(projId) && Boolean(store.find('projectMember', (member) => member.projId === projId && member.empId === empId))

const isTask = ({ attr10 }: Row) => attr10 === 'serviceProject'

/** Everybody in a project works on its tasks. A registration is for those who look after its customer. */
export const concerns = (row: Row, call: Call, asked = ''): boolean =>
  isTask(row)
    ? [row.attr01, row.attr03, row.createdBy].includes(call.user.id) || isMember(row.attr02, call.user.id, call)
    : reaches(true, call, asked)(row)

/** A service request, a registration or a task: what is noted on them, and discussed, names only the id. */
export function served(id: unknown, call: Call): { row: Row; isSeen: boolean } | undefined {
  const request = call.store.get('service', id)
  if (request) return { row: request, isSeen: reaches(true, call)(request) }
  const row = call.store.get('serviceReg', id)
  return row && { row, isSeen: concerns(row, call) || isUnderReview(row.id, call) }
}

/** Phones ask for a status by its text or its code. */
const filters: Selection['filters'] = { status: (row, status) => status === '全部' || row.status === codeOf('SERVICE_STATUS', status) }

/** The most urgent tasks first; those without a priority count among them. */
const PRIORITIES = ['高', '中', '低', '极低']
const rank = (row: Row) => (isTask(row) ? PRIORITIES.indexOf(String(row.priorityLevel)) : 0)

const REGISTERED: Selection = {
  kind: 'serviceReg', match: ['moduleType', 'attr01', 'attr02', 'attr10'], filters, search: ['abstracts', 'acctName', 'contractCode', 'projName', 'respPerson'],
  where: (row, call) => concerns(row, call, call.params.security),
}

function complete(row: Row, { store }: Call): void {
  if (!isTask(row)) return void (row.acctName || refuse('请选择客户'))
  if (!row.abstracts) refuse('请输入内容')
  row.status = codeOf('SERVICE_STATUS', row.status)
  row.projName = store.get('serviceProject', row.attr02)?.projName ?? row.projName
}

const QUICK = ['status', 'attr05', 'attr01', 'respPerson']

/**
 * A task with what was tapped in a list, whose copy of it may be old: nothing but the change itself is taken from that.
 * `before` holds what stood there.
 */
function quicklyChanged(sent: Row, call: Call): Row {
  const task = call.store.get('serviceReg', sent.id) ?? refuseChanged('该任务已被删除')
  const before = (sent.before ?? sent) as Row
  const fields = QUICK.filter((field) => field in before)
  const isAsBefore = (field: string) => String(codeOf('SERVICE_STATUS', before[field]) ?? '') === String(task[field] ?? '')
  if (sent.before && isOutdated('serviceReg', sent, call) && !fields.every(isAsBefore)) refuseChanged('该任务已被他人更新，本次修改未保存')
  return { ...task, ...Object.fromEntries(fields.map((field) => [field, sent[field]])) }
}

/** What customers ask for, and what is done about it. */
export const service: Family = (api) => {
  const request = { kind: 'service' as const, scope: true as const, choosesOrg: true as const }
  api.list('/mobile/service/queryByExamplePage', { ...request, filters, search: ['abstracts', 'acctName', 'comments'] })
  api.get('/mobile/service/queryById', (call) => {
    const found = served(call.params.id, call)
    return found?.isSeen ? found.row : refuse('记录不存在或无权查看')
  })
  api.save('/mobile/service/upsert', {
    ...request,
    check(row) {
      if (!row.abstracts || !row.acctName) refuse('请填写概要和客户')
      row.status = codeOf('SERVICE_STATUS', row.status)
    },
  })
  api.remove('/mobile/service/deleteById', { ...request, check: ({ status }) => void (status === 'New' || refuse('只有新建的服务请求可以删除')) })

  api.get('/mobile/serviceReg/queryByExamplePage', (call) =>
    page(select(REGISTERED, call).sort((one, other) => rank(one) - rank(other)), REGISTERED, call))
  api.all('/mobile/serviceReg/queryAll', REGISTERED)
  const registered: SaveOptions = { kind: 'serviceReg', choosesOrg: true, scope: concerns, status: 'status', check: complete, after: renewFlow }
  api.save('/mobile/serviceReg/upsert', registered)
  api.post('/mobile/serviceReg/serviceRegCommitUpdate', (call) =>
    submitToChosen('service', call, ({ abstracts, acctName }) => `服务登记审批：${String(abstracts || acctName)}`, (sent) => save(sent, registered, call)))
  api.each('/mobile/serviceReg/update', (sent, call) => save(quicklyChanged(sent, call), registered, call))
  api.remove('/mobile/serviceReg/deleteById', { kind: 'serviceReg', scope: concerns })
}
