import { reactive } from 'vue'
import { showAlert } from '@/app/alert'
import type { PageStack } from '@/app/stack'
import { root } from '@/app/state'
import { runAction } from '@/services/action'
import { writeFlowUp } from '@/services/flowUp'
import { LOADING, loaded, type LoadState } from '@/services/page'
import { runQuery } from '@/services/query'

/** A dated note on a record. */
interface FollowUp {
  id: string
  dt?: string
  /** Its author. */
  emp?: string
  empId?: string
  description?: string
  /** 'Y': written by the server, and there to stay. */
  is_System?: string
}

/** What notes are written on: its name for the writer, and the field that holds its id. */
const OWNERS = {
  accnt: ['客户', 'accntId'],
  clue: ['线索', 'clueId'],
  opty: ['商机', 'optyId'],
  service: ['服务请求', 'serviceId'],
} as const

interface Owner {
  type: keyof typeof OWNERS
  /** What the writer calls it, where that is another word than for its type. */
  title?: string
  /** Asked each time: both may change while the record is open. */
  id(): string | undefined
  name(): string | undefined
  /** The writer opens here. */
  stack: PageStack
}

export interface FollowUps {
  list: FollowUp[]
  state: LoadState
  /** Quietly, where the notes are not what the user waits for. */
  load(mask?: false): Promise<void>
  write(): void
  remove(row: FollowUp): Promise<void>
}

/**
 * The follow-ups of a record, for its screen to hold and `FollowUps` to show; in a tab `FollowUpsTab` does:
 *
 *     form.followUps = followUps({ type: 'clue', id: () => form.record.id, name: () => form.record.name, stack: form.recordNavigator })
 */
export function followUps({ type, title, id, name, stack }: Owner): FollowUps {
  const [typeName, field] = OWNERS[type]
  let latest: object | undefined
  const notes: FollowUps = reactive({
    list: [],
    state: LOADING,
    async load(mask) {
      const owner = id()
      if (!owner) return void (notes.state = loaded(false))
      const mine = (latest = {})
      const reply = await runQuery<FollowUp[]>({
        path: '/mobile/flowUp/queryFlowUpList', params: { type, [field]: owner }, refused: '查询失败：', failed: '系统错误!', ...(mask === false && { mask }),
      })
      // Without an answer because it was asked again: that is no failure.
      if (mine !== latest) return
      if (reply) notes.list = reply.result
      notes.state = loaded(!reply)
    },
    write: () => writeFlowUp(stack, { titleName: title ?? typeName, titleVal: name() ?? '', [field]: id() }, notes.load),
    async remove(row) {
      if (row.empId !== root.user.id) return showAlert('非本人创建记录，不能删除!')
      const deletion = { method: 'GET', path: '/mobile/flowUp/deleteById', body: { id: row.id } } as const
      const gone = await runAction({ ...deletion, done: '删除成功!', refused: '删除失败:', failed: '系统错误!' })
      if (gone) notes.list = notes.list.filter((each) => each.id !== row.id)
    },
  })
  return notes
}
