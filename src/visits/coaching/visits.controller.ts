import { watch } from 'vue'
import { createStack, type PageStack } from '@/app/stack'
import type { PageData } from '@/app/state'
import { pageInfo, queryNextPageInfo, queryPageInfo, spliceOne, type PageInfo } from '@/services/page'
import type { CoachingOpener } from '../header.controller'
import type { Visit, VisitAssist, VisitStatus } from '../records'
import type { CoachingList } from './list.controller'

/** The tabs, and what each changes in the query. */
export const ASSIST_TABS = [
  ['未协访', {}],
  ['协访中', { isAssistFlag: 'N', sortType: 'visit', status: '' }],
  ['已协访', { isAssistFlag: 'Y', sortType: 'visit', status: '' }],
] as const
const TAB_OF: Record<VisitStatus, number> = { notVisit: 0, visitting: 1, visitFail: 1, visited: 2 }

export interface CoachedVisits extends CoachingOpener {
  assistTab: number
  assistVisitPageInfo: PageInfo<Visit>
  scheduleNavigator: PageStack
  changeAssistStatus(tab: number): void
  searchMore(): void
  goVisitPlanDetail(visit: Visit): void
}

/** The coached person's visits on the day of a coaching, by how far the coach has come with them. */
export function assistVisitRecordListController(screen: CoachedVisits & PageData<VisitAssist> & CoachingList): void {
  const stack = createStack()
  screen.beAssister = screen.pageData
  screen.scheduleNavigator = stack
  screen.assistVisitPageInfo = pageInfo('/qz/visitRecords/queryByExamplePage')
  screen.changeAssistStatus = (tab) => {
    screen.assistTab = tab
    const params = { ...screen.assistVisitParams, ...ASSIST_TABS[tab]![1] }
    screen.assistVisitPageInfo = queryPageInfo(Object.assign(screen.assistVisitPageInfo, { params }))
  }
  screen.searchMore = () => void (screen.assistVisitPageInfo = queryNextPageInfo(screen.assistVisitPageInfo))
  screen.goVisitPlanDetail = (visit) => stack.pushPage('html/assistVisit/assist.visit.step', visit)
  // A visit with which the coach has come further lies under another tab, as in the lists of one's own visits.
  watch(
    () => screen.assistVisitPageInfo.list.find(({ coachedStatus }) => coachedStatus && TAB_OF[coachedStatus] !== screen.assistTab),
    (moved) => moved && spliceOne(screen.assistVisitPageInfo, moved.id),
  )
  screen.changeAssistStatus(0)
}
