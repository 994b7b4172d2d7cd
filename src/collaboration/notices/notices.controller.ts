import { createStack, type PageStack } from '@/app/stack'
import { root } from '@/app/state'
import { BasicListController, type ListScreen } from '@/lists/basic'
import { pageInfo, type PageInfo } from '@/services/page'

export interface Notice {
  id: string
  captions: string
  anneStatus: string
  anneType: string
  publishDate: string
  startDate: string
  endDate: string
  /** Markup. */
  contents: string
}

export interface Notices extends ListScreen {
  noticePageInfo: PageInfo<Notice>
  noticeItem: Notice
  noticeNavigator: PageStack
}

/** What the firm announces to the user's organisation. */
export function noticeController(screen: Notices): void {
  screen.noticeNavigator = createStack()
  screen.noticePageInfo = pageInfo('/mobile/notice/queryByExamplePage', { orgId: root.user.org_id })
  BasicListController(screen, {
    currentDataVar: 'noticePageInfo', currentItemDataVar: 'noticeItem', currentsearchModel: '', title: '公告列表', ItemPagePath: 'html/notice/notice.item',
  })
  screen.initData()
}
