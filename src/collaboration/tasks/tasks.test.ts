import { beforeEach, expect, test, vi } from 'vitest'
import { emit } from '@/app/events'
import { root } from '@/app/state'
import { ok, open, refused, said, server } from '@/test.kit'
import { newsOf } from './form'
import { TABS, taskListController, type TaskList } from './list.controller'
import { byPerson, crossTable } from './reports'
import { nextStep, urgency, type Task } from './task'

beforeEach(() => {
  vi.useFakeTimers()
  Object.assign(root, {
    lov: {
      SERVICE_STATUS: [['New', '新建'], ['Process', '进行中'], ['Test', '待测试'], ['Closed', '已完成']].map(([val, name]) =>
        ({ val, name, type: 'SERVICE_STATUS' })),
    },
  })
  return () => void vi.useRealTimers()
})
const wait = (ms = 0) => vi.advanceTimersByTimeAsync(ms)

async function openList() {
  const rows: Task[] = [{ id: 'T1', status: 'New', attr05: '0', attr02: 'P1', abstracts: '甲' }]
  server.answers.queryByExamplePage = () => ok(rows)
  server.answers.queryAllByExample = ok([{ id: 'P1', projName: '试点', projManagerId: 'U9' }])
  const list = open<TaskList>(taskListController)
  await wait()
  return { list, task: list.servicePageInfo.list[0]! }
}
const asked = () => server.sentTo('queryByExamplePage').at(-1)!
const choose = (topvalue: string) => emit('headertabselect', { topmode: 'serviceList', topvalue })

test('tasks are asked for by status, person and project', async () => {
  const { list } = await openList()
  expect(asked()).toMatchObject({ status: '新建', attr01: '', attr10: 'serviceProject', security: 'all' })
  expect(TABS[list.tab]).toBe('新建')
  choose('我的任务')
  list.PxaHeaderTabSelectOne(0)
  expect(asked()).toMatchObject({ status: '全部', attr01: 'U1' })
  choose('试点')
  emit('runsearch', { model: 'serviceList', searchText: '甲' })
  expect(asked()).toMatchObject({ attr02: 'P1', searchText: '甲', status: '全部' })
  expect(asked()).not.toHaveProperty('attr01')
  list.newItemPage(list.opener.stack)
  expect(list.serviceItem).toMatchObject({ attr02: 'P1', projName: '试点', projManagerId: 'U9', attr01: 'U1', status: 'New' })
  list.opener.stack.popPage()

  // A report leaves the tab as it was; the way back from it leads to all tasks.
  list.PxaHeaderTabSelectOne(9)
  expect([list.tab, list.opener.stack.pages.at(-1)?.path]).toEqual([0, 'html/serviceProject/report'])
  list.opener.stack.popPage()
  expect(list.currentvalue).toBe('全部任务')
  expect(asked()).toMatchObject({ status: '全部', attr01: '', searchText: '' })
  expect(asked()).not.toHaveProperty('attr02')
})

test('a quick change is saved as it is by then, though its list is gone', async () => {
  const { list, task } = await openList()
  server.answers.update = (sent) => ok(sent)
  list.SetNextStatus(task)
  list.setPercent(task, '30')
  list.PxaHeaderTabSelectOne(2)
  list.close()
  await wait(600)
  expect(server.sentTo('update').map(({ status, attr05 }) => [status, attr05])).toEqual([['Process', '30'], ['Process', '30']])
})

test('a change that the server does not take is told and taken back, later ones stay', async () => {
  const { list, task } = await openList()
  list.setPercent(task, '50')
  await wait(600)
  expect([task.attr05, said()]).toEqual(['0', ['系统错误！']])
  let attempts = 0
  server.answers.update = (sent) => (attempts++ ? ok(sent) : refused('忙'))
  list.setPercent(task, '70')
  await wait(100)
  list.SetNextStatus(task)
  await wait(600)
  expect([task.status, task.attr05, said().at(-1)]).toEqual(['Process', '0', '保存失败:忙'])
})

test('the status follows the percentage, and is a code again once it is saved', async () => {
  const { list, task } = await openList()
  server.answers.update = (sent) => ok({ ...sent, status: 'Test' })
  task.attr05 = '100'
  list.followPercent(task)
  expect([task.status, nextStep(task).text]).toEqual(['待测试', '新建'])
  await wait(600)
  expect([task.status, nextStep(task).text]).toEqual(['Test', '已完成'])
})

test('priorities rank by text or code, and none ranks highest', () => {
  expect(['极高', 'High', '中', 'Low', '极低', ''].map((priorityLevel) => urgency({ priorityLevel }))).toEqual([4, 3, 2, 1, 0, 4])
})

const before: Task = { abstracts: '甲', status: 'New', attr01: 'U2', respPerson: '王芳', attr03: 'U3', propoundPerson: '李明' }
test.each<[changes: Partial<Task>, isNew: boolean, who: string[], text: string]>([
  [{ status: 'Process' }, true, ['U2'], '李明提出了新的任务:甲'],
  [{ status: 'Process', abstracts: '乙' }, false, ['U3', 'U2'], "任务'乙'的状态由'新建'变为了'进行中'"],
  [{ abstracts: '乙', attr01: 'U4' }, false, ['U4'], "任务'甲'变成了'乙'"],
  [{ attr01: 'U4', respPerson: '孙丽' }, false, ['U2', 'U4'], "任务'甲'的责任人由'王芳'变为了'孙丽'"],
  [{ status: 'Test', attr03: 'U1' }, false, ['U2'], "任务'甲'的状态由'新建'变为了'待测试'"],
  [{ priorityLevel: '高' }, false, [], ''],
])('of a changed task hear who it concerns: %o', (changes, isNew, who, text) => {
  expect(newsOf(before, { ...before, ...changes }, isNew)).toEqual(who.map((login) => ({ login, pushNote: `[张伟@了你:]${text}`, type: 'push' })))
})

test('reports put statuses last and in order, and count by person', () => {
  const table = crossTable([{ x: '王芳', y: '已完成', cnt: '2' }, { x: '李明', y: '搁置', cnt: 1 }, { x: '李明', y: '新建', cnt: 3 }])
  expect([table.rows, table.columns, table.value('王芳', '新建'), table.total('新建'), table.total()]).toEqual([['王芳', '李明'], ['搁置', '新建', '已完成'], '', 3, 6])
  const tasks = [['U1', '张伟'], ['U2', '王芳'], ['U1', '张伟'], ['U1', '小张']].map(([attr01, respPerson]) => ({ attr01, respPerson }) as Task)
  expect(byPerson(tasks).map(({ name, count, tasks: own }) => [name, count, own.length])).toEqual([['张伟', 3, 2], ['王芳', 1, 1], ['小张', 3, 1]])
})
