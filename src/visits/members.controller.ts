import { pageInfo, queryNextPageInfo, queryWholeList, type PageInfo } from '@/services/page'
import type { VisitList } from './list.controller'
import type { Visit } from './records'

interface MemberList {
  memberPageInfo: PageInfo<Visit>
  /** From morning to evening; the server gives the latest first. */
  visits(): Visit[]
  initData(): void
  searchMore(): void
}

/** A team member's visits of the day, to be looked at. */
export function visitRecordListController(screen: MemberList & VisitList): void {
  const { kind, currentDate, salesManItem } = screen
  const params = { security: '', currentDate, visitType: kind.visitType, postnId: salesManItem.ownerId, sortType: 'visit' }
  screen.memberPageInfo = pageInfo('/qz/visitRecords/queryByExamplePage', params)
  // What has no time yet comes last.
  const time = ({ startDt }: Visit) => startDt || '9'
  screen.visits = () => [...screen.memberPageInfo.list].sort((a, b) => time(a).localeCompare(time(b)))
  // A day's number holds only among all of them.
  screen.initData = () => queryWholeList(screen.memberPageInfo, (state) => void (screen.memberPageInfo = state))
  screen.searchMore = () => void (screen.memberPageInfo = queryNextPageInfo(screen.memberPageInfo))
  screen.initData()
}
