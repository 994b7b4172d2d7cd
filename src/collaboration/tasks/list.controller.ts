import { toRaw } from 'vue'
import { on } from '@/app/events'
import { createStack, whenLeft } from '@/app/stack'
import { root, stillOpen } from '@/app/state'
import { BasicListController, type ListScreen } from '@/lists/basic'
import { closeToolbarPopovers } from '@/navigation/header'
import { pick } from '@/pickers/protocol'
import { showsUnansweredNew, type Opener } from '@/records/module'
import { getlov } from '@/services/lov'
import { pageInfo, spliceOne, type PageInfo } from '@/services/page'
import { ALL, allTasks, projectViews, type ProjectView } from './projects'
import { changeSoon } from './quickChanges'
import { freshTask, nextStep, statusFor, type Task } from './task'

export interface TaskList extends ListScreen {
  servicePageInfo: PageInfo<Task>
  /** The task that the form works on. */
  serviceItem: Task | undefined
  /** The status asked for: the text of a tab, or that of a task that was just saved. */
  serviceStatus: string
  /** The tab that is marked. */
  tab: number
  /** Many tasks at a glance, in place of rows on which they can be moved on. */
  productGrid: boolean
  CURRENT_TOP_SHOW: ProjectView[]
  opener: Opener
  /** The status on show, where the marked tab names another one. */
  otherStatus(): unknown
  PxaHeaderTabSelectOne(tab: number): void
  initService(label: string): void
  SetNextStatus(task: Task): void
  setPercent(task: Task, attr05: string): void
  /** Lets the status follow the percentage. */
  followPercent(task: Task): void
  getRespPerson(task: Task): Promise<void>
}

const MINE = '我的任务'
export const TABS = ['全部', '新建', '进行中', '待测试', '已完成', '待讨论', '已取消', '重新打开', '暂时关闭', '报表'] as const
const REPORTS = { 报表: 'html/serviceProject/report', 进度表: 'html/serviceProject/reportByPercent', 时间表: 'html/serviceProject/reportByPercent' } as const
const isReport = (label: string): label is keyof typeof REPORTS => label in REPORTS

export function taskListController(screen: TaskList): void {
  const isOpen = stillOpen()
  const stack = createStack()
  const fixed: ProjectView[] = [
    allTasks,
    { value: MINE, security: 'all', orderNum: 2 },
    { value: '项目管理', security: 'all', orderNum: 3, open: () => visit('html/serviceProject/ProjectList') },
  ]
  const view = () => screen.CURRENT_TOP_SHOW.find(({ value }) => value === screen.currentvalue)
  const filters = () => ({
    status: screen.serviceStatus, attr10: 'serviceProject', attr02: view()?.id,
    attr01: view()?.id ? undefined : screen.currentvalue === MINE ? root.user.id : '',
  })

  /** A page on which projects or tasks may change: the list then begins anew with all tasks. */
  function visit(page: (typeof REPORTS)[keyof typeof REPORTS] | 'html/serviceProject/ProjectList') {
    stack.pushPage(page)
    whenLeft(stack, () => {
      if (!isOpen()) return
      void offerProjects()
      screen.initData()
    })
  }

  async function offerProjects() {
    Object.assign(screen, { CURRENT_TOP_SHOW: fixed, currentvalue: ALL })
    const views = await projectViews()
    if (isOpen()) screen.CURRENT_TOP_SHOW = [...fixed, ...views]
  }

  // A list that was loaded before the change was saved shows the task as it was.
  on('taskSaved', (task) => {
    if (!stack.pages.length && !toRaw(screen.servicePageInfo.list).includes(toRaw(task))) screen.reload()
  })

  screen.servicePageInfo = pageInfo('/mobile/serviceReg/queryByExamplePage')
  BasicListController(screen, {
    currentDataVar: 'servicePageInfo', currentItemDataVar: 'serviceItem', currentsearchModel: 'serviceList',
    ItemPagePath: 'html/serviceProject/serviceItem', views: fixed,
  })
  const load = screen.initData

  Object.assign(screen, {
    tab: 0,
    productGrid: false,
    opener: {
      stack,
      reload() {
        const label = screen.serviceItem?.status ?? ''
        const tab = TABS.indexOf(label as (typeof TABS)[number])
        if (tab >= 0) screen.tab = tab
        screen.initService(label)
      },
      removed: (id) => void (screen.servicePageInfo = spliceOne(screen.servicePageInfo, id)),
    },
    otherStatus() {
      const text = getlov(screen.serviceStatus, 'SERVICE_STATUS')
      return text === TABS[screen.tab] ? undefined : text
    },
    initData() {
      Object.assign(screen.servicePageInfo.params, filters())
      load()
    },
    initService(label) {
      if (isReport(label)) return visit(REPORTS[label])
      screen.serviceStatus = label
      screen.initData()
    },
    PxaHeaderTabSelectOne(tab) {
      const label = TABS[tab]!
      if (!isReport(label)) screen.tab = tab
      screen.initService(label)
    },
    newItemPage() {
      closeToolbarPopovers()
      const { id, projManagerId, value } = view() ?? allTasks
      screen.gotoItemPage(stack, freshTask(id ? { attr02: id, projName: value, ...(projManagerId && { projManagerId }) } : {}))
    },
    SetNextStatus(task) {
      const { status, attr05 } = nextStep(task)
      void changeSoon(task, { status, attr05 })
    },
    setPercent: (task, attr05) => void changeSoon(task, { attr05 }),
    followPercent: (task) => void changeSoon(task, { status: statusFor(task.attr05) }),
    async getRespPerson(task) {
      const member = await pick('project.team.pick', stack, { currentSelectProjTeam: task.attr01, pickParam: { projId: task.attr02 ?? '' } })
      if (member) await changeSoon(task, { attr01: member.empId, respPerson: member.userName })
    },
  } satisfies Partial<TaskList>)
  showsUnansweredNew(screen)
  void offerProjects()
  screen.PxaHeaderTabSelectOne(TABS.indexOf('新建'))
}
