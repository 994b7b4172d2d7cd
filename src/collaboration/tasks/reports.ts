import { root, stillOpen } from '@/app/state'
import { BasicController, onViewChosen, type BasicScreen } from '@/lists/basic'
import { LOADING, loaded, type LoadState } from '@/services/page'
import { runQuery } from '@/services/query'
import { allTasks, projectViews, type ProjectView } from './projects'
import type { Task } from './task'

export const REPORT = 'serviceReportList'

/** A report on all tasks, or on those of the project that was chosen in its header. */
export interface Report<Row> extends BasicScreen {
  rows: Row[]
  state: LoadState
  load(): void
}

/** `ask` answers the rows, or nothing when they can't be had; before the user has chosen anything there is no view. */
export function reportController<Row>(screen: Report<Row>, ask: (view?: ProjectView) => Promise<Row[] | undefined>): void {
  const isOpen = stillOpen()
  let view: ProjectView | undefined
  let latest: object | undefined
  screen.load = async () => {
    const mine = (latest = {})
    Object.assign(screen, { rows: [], state: LOADING })
    const rows = await ask(view)
    if (mine === latest) Object.assign(screen, { rows: rows ?? [], state: loaded(!rows) })
  }
  BasicController(screen, [allTasks])
  onViewChosen(screen, () => REPORT, () => {
    view = screen.CURRENT_TOP_SHOW.find(({ value }) => value === screen.currentvalue)
    screen.load()
  })
  void projectViews().then((views) => isOpen() && (screen.CURRENT_TOP_SHOW = [allTasks, ...views]))
  screen.load()
}

/** How many tasks there are where a row and a column of the table meet. */
export interface Cell {
  x: string
  y: string
  cnt: number | string
}

export const askCounts = async (view?: ProjectView): Promise<Cell[] | undefined> =>
  (await runQuery<Cell[]>({ path: '/mobile/report/querysrxyReport', params: view ? { type: view.value } : {} }))?.result

const different = (texts: string[]) => [...new Set(texts)]

/** The table of such cells, its statuses last and in their own order. */
export function crossTable(cells: readonly Cell[]) {
  const statuses = (root.lov.SERVICE_STATUS ?? []).map(({ name }) => name)
  const columns = different(cells.map(({ y }) => y))
  return {
    rows: different(cells.map(({ x }) => x)),
    columns: [...columns.filter((y) => !statuses.includes(y)), ...statuses.filter((name) => columns.includes(name))],
    value: (x: string, y: string) => cells.find((cell) => cell.x === x && cell.y === y)?.cnt ?? '',
    total: (y?: string) => cells.reduce((sum, cell) => sum + (y === undefined || cell.y === y ? parseInt(String(cell.cnt), 10) : 0), 0),
  }
}

/** What is still to be done, new tasks first. */
export async function askOpenTasks(view?: ProjectView): Promise<Task[] | undefined> {
  const tasks: Task[] = []
  for (const status of ['New', '进行中']) {
    const params = { searchText: '', security: 'all', status, attr02: view?.id ?? '', attr10: 'serviceProject' }
    const reply = await runQuery<Task[]>({ path: '/mobile/serviceReg/queryAll', params })
    if (!reply) return undefined
    tasks.push(...reply.result)
  }
  return tasks
}

/** The people who do them, in the order of their first tasks. Whoever goes by two names counts under each with all that he has to do. */
export function byPerson(tasks: readonly Task[]): { name: string; count: number; tasks: Task[] }[] {
  const people = new Map<string, Task[]>()
  for (const task of tasks) {
    const key = JSON.stringify([task.attr01, task.respPerson])
    people.set(key, [...(people.get(key) ?? []), task])
  }
  return [...people.values()].map((own) => {
    const { attr01, respPerson } = own[0]!
    return { name: respPerson || '未分配', count: tasks.filter((task) => task.attr01 === attr01).length, tasks: own }
  })
}
