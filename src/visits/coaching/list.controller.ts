import { getNowDateShort } from '@/app/helpers'
import { onNewDay } from '@/app/newDay'
import { createStack, type PageStack } from '@/app/stack'
import { BasicController, onViewChosen, type BasicScreen } from '@/lists/basic'
import { getId } from '@/services/ids'
import { pageInfo, queryNextPageInfo, queryPageInfo, type PageInfo } from '@/services/page'
import { visitCalendar, type CalendarHost, type VisitCalendar } from '../calendar'
import { queryLeaveFlag } from '../dayOff'
import type { VisitAssist } from '../records'
import type { Role } from './roles'

export const SEARCH_MODEL = 'assistVisitList'

export interface CoachingList extends BasicScreen, CalendarHost {
  role: Role
  assistVisitListPageInfo: PageInfo<VisitAssist>
  calendar: VisitCalendar
  assistVisitListNavigator: PageStack
  /** The coaching that is shown, or being made. */
  assistVisitDetail: VisitAssist
  newAssistTempFlag: boolean
  /** What tells the server which visits belong to the coaching that is opened. */
  assistVisitParams: Record<string, string>

  reload(): void
  searchMore(): void
  createAssist(): void
  gotoAssistDetail(coaching: VisitAssist): void
  gotoAssistVisitList(coaching: VisitAssist): void
}

/** The coachings of one day, as one of their parties sees them. */
export function assistVisitListController(screen: CoachingList, role: Role): void {
  const stack = createStack()
  Object.assign(screen, {
    role,
    security: 'my',
    currentDate: getNowDateShort(),
    isLeaveFlag: false,
    assistVisitListPageInfo: pageInfo<VisitAssist>('/qz/visitAssist/queryByExamplePage'),
    assistVisitListNavigator: stack,
  } satisfies Partial<CoachingList>)

  function load() {
    const { currentDate, security } = screen
    const params = { currentDate, status: 'notVisit', visitType: 'Assistance', searchText: '', security, ...role.params() }
    screen.assistVisitListPageInfo = queryPageInfo(Object.assign(screen.assistVisitListPageInfo, { params }))
  }

  function switchQueryParams(date: string) {
    if (date) screen.currentDate = date
    load()
    void queryLeaveFlag(screen, '查找当前时间是否请假出现系统错误:')
  }

  function open(coaching: VisitAssist, isNew: boolean) {
    screen.assistVisitDetail = coaching
    screen.newAssistTempFlag = isNew
    stack.pushPage(role.pages.detail)
  }

  Object.assign(screen, {
    switchQueryParams,
    reload: load,
    searchMore: () => void (screen.assistVisitListPageInfo = queryNextPageInfo(screen.assistVisitListPageInfo)),
    createAssist: () => open(newCoaching(), true),
    gotoAssistDetail: (coaching) => open({ ...coaching }, false),
    gotoAssistVisitList(coaching) {
      screen.assistVisitParams = {
        currentDate: screen.currentDate,
        status: 'notVisitFailed',
        visitType: 'Visit',
        postnId: coaching.assisterPostnId,
        sortType: 'notVisit',
        assistId: coaching.id,
        isAssistFlag: '',
      }
      stack.pushPage(role.pages.visits, coaching)
    },
  } satisfies Partial<CoachingList>)

  if (role.title === undefined) BasicController(screen)
  else Object.assign(screen, { currentvalue: role.title, security: '', CURRENT_TOP_SHOW: [] })
  screen.calendar = visitCalendar(screen)
  onViewChosen(screen, () => SEARCH_MODEL, load)
  onNewDay(screen.calendar.changeDay)
  switchQueryParams('')
}

const newCoaching = (): VisitAssist => ({
  id: getId(),
  visitDec: '临时协访',
  status: 'notVisit',
  visitType: 'Assistance',
  schedule: getNowDateShort(),
  isTemp: 'Y',
  acctId: '',
  assisterId: '',
  assisterName: '',
  assisterPostnId: '',
  assisterPostnName: '',
  assisterOrgId: '',
  assisterOrgName: '',
  assistedId: getId(),
})
