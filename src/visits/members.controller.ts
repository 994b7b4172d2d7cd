import { pageInfo, queryNextPageInfo, queryPageInfo, type PageInfo } from '@/services/page'
import type { VisitList } from './list.controller'
import type { Visit } from './records'

interface MemberList {
  memberPageInfo: PageInfo<Visit>
  initData(): void
  searchMore(): void
}

/** A team member's visits of the day, to be looked at. */
export function visitRecordListController(screen: MemberList & VisitList): void {
  const { kind, currentDate, salesManItem } = screen
  const params = { security: '', currentDate, visitType: kind.visitType, postnId: salesManItem.ownerId, sortType: 'visit' }
  screen.memberPageInfo = pageInfo('/qz/visitRecords/queryByExamplePage', params)
  screen.initData = () => void (screen.memberPageInfo = queryPageInfo(screen.memberPageInfo))
  screen.searchMore = () => void (screen.memberPageInfo = queryNextPageInfo(screen.memberPageInfo))
  screen.initData()
}
