import { getNowDateShort } from '@/app/helpers'
import { root } from '@/app/state'
import type { ModuleRecord } from '@/records/module'
import { getId } from '@/services/ids'
import type { Placed } from '../service/places'

/** Something to be done in a project. */
export interface Task extends ModuleRecord, Placed {
  attr10?: 'serviceProject'
  /** A code, or the text that a percentage stands for. */
  status?: string
  /** How much of it is done: '0' to '100'. */
  attr05?: string
  abstracts?: string
  /** Its kind. */
  attr06?: string
  /** The project. */
  attr02?: string
  projName?: string
  projManagerId?: string
  /** Who does it. */
  attr01?: string
  respPerson?: string
  /** Who asked for it. */
  attr03?: string
  propoundPerson?: string
  priorityLevel?: string
  severityLevel?: string
  country?: string
  created?: string
}

const STEPS: Record<string, { status: string; attr05: string; text: string }> = {
  New: { status: 'Process', attr05: '0', text: '进行中' },
  Process: { status: 'Test', attr05: '100', text: '待测试' },
  Test: { status: 'Closed', attr05: '100', text: '已完成' },
}
const ANEW = { status: 'New', attr05: '0', text: '新建' }

/** Where one tap takes a task; whatever is over or unusual begins anew. */
export const nextStep = ({ status }: Task) => STEPS[status ?? ''] ?? ANEW

/** The status that goes with so many per cent. */
export const statusFor = (done: unknown): string => ({ 100: '待测试', 0: 'New' })[String(done)] ?? '进行中'

const PRIORITIES = ['极低 Lowest', '低 Low', '中 Middle', '高 High']

/** Higher for what comes first. What says nothing of its priority ranks with the highest. */
export function urgency({ priorityLevel }: Task): number {
  const at = PRIORITIES.findIndex((names) => names.split(' ').includes(priorityLevel ?? ''))
  return at < 0 ? PRIORITIES.length : at
}

/** A new one is the user's own, until he names somebody else. */
export function freshTask(project: Pick<Task, 'attr02' | 'projName' | 'projManagerId'> = {}): Task {
  const { id, name } = root.user
  return {
    id: getId(), dataOperationType: 'new', attr10: 'serviceProject', status: 'New', attr05: '0', attr06: '技术开发', created: getNowDateShort(),
    priorityLevel: '中', severityLevel: '中', country: '中国', attr01: id, respPerson: name, attr03: id, propoundPerson: name, ...project,
  }
}
