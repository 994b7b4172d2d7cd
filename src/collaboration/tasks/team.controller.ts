import { agreed, showAlert } from '@/app/alert'
import { pick } from '@/pickers/protocol'
import type { ProjectMemberRow } from '@/pickers/rows'
import { runAction } from '@/services/action'
import { spliceOne } from '@/services/page'
import type { ProjectForm } from './projects'

export interface Team extends ProjectForm {
  addMember(): Promise<void>
  removeMember(member: ProjectMemberRow): Promise<void>
}

export function teamController(screen: Team): void {
  const { team, recordNavigator } = screen
  Object.assign(screen, {
    async addMember() {
      if (screen.isNew) return showAlert('请保存项目后再添加团队成员!')
      const person = await pick('employee.pick', recordNavigator, { currentSelectEmp: '' })
      if (!person) return
      if (team.list.list.some(({ empId }) => empId === person.id)) return showAlert('团队成员已经存在!请勿重复添加!')
      const body = { projId: screen.record.id, empId: person.id }
      const added = await runAction({
        path: '/mobile/serviceProjTeam/insert', about: `${screen.record.id} ${person.id}`, body, done: '添加成功!', refused: (reason) => reason,
        failed: '系统错误!',
      })
      if (added) team.find()
    },
    async removeMember(member) {
      if (member.empId === screen.record.projManagerId) return showAlert('项目经理不能删除自己!')
      if (!(await agreed('是否删除团队成员?', '操作警告'))) return
      const deletion = { method: 'GET', path: '/mobile/serviceProjTeam/deleteById', body: member } as const
      const gone = await runAction({ ...deletion, done: '删除成功!', refused: (reason) => reason, failed: '系统错误!' })
      if (gone) spliceOne(team.list, member.id)
    },
  } satisfies Partial<Team>)
}
