import { toRaw } from 'vue'
import { emit } from '@/app/events'
import { told } from '@/services/action'
import { http, type Envelope } from '@/services/http'
import type { Task } from './task'

type Quick = Partial<Pick<Task, 'status' | 'attr05' | 'attr01' | 'respPerson'>>

declare module '@/app/events' {
  interface AppEvents {
    taskSaved: Task
  }
}

/** Time for a second tap to correct the first. */
const DELAY = 500

interface Pending {
  /** What the server has of the fields that were changed. */
  stored: Quick
  /** Changes that are not saved yet. */
  waiting: number
  /** The save before: an earlier state must not arrive after a later one. */
  last: Promise<unknown>
}
const pending = new Map<Task, Pending>()

const fieldsOf = (task: Task, like: Quick): Quick => Object.fromEntries(Object.keys(like).map((name) => [name, task[name as keyof Quick] ?? '']))

/**
 * Changes a task where it is listed and saves it a moment later, as it is then, wherever the user has gone meanwhile. What
 * can't be saved is told, and taken back.
 */
export async function changeSoon(task: Task, changes: Quick): Promise<void> {
  const key = toRaw(task)
  const state = pending.get(key) ?? { stored: {}, waiting: 0, last: Promise.resolve() }
  state.stored = { ...fieldsOf(task, changes), ...state.stored }
  Object.assign(task, changes)
  if (!task.id) return
  pending.set(key, state)
  state.waiting++
  await new Promise((resolve) => setTimeout(resolve, DELAY))
  await (state.last = state.last.then(() => save(task, state)))
  if (!state.waiting) pending.delete(key)
}

async function save(task: Task, state: Pending): Promise<void> {
  // The row may be old: of it only what was changed counts.
  const sent = { ...task, before: state.stored }
  const reply = await told<Envelope<Task>>(
    () => http.post('/mobile/serviceReg/update', sent), { refused: '保存失败:', failed: '系统错误！' }, () => state.waiting--,
  )
  if (reply) {
    state.stored = fieldsOf(sent, state.stored)
    // The server knows a status by its code.
    if (task.status === sent.status) task.status = reply.result?.status ?? task.status
    emit('taskSaved', task)
  } else if (!state.waiting) {
    Object.assign(task, state.stored)
    // Mostly a colleague was faster: the list shows what he did.
    emit('outdated')
  }
}
