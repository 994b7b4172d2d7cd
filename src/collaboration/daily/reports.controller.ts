import { showAlert } from '@/app/alert'
import { isEmpty } from '@/app/helpers'
import { createStack, type PageStack } from '@/app/stack'
import { root } from '@/app/state'
import { BasicListController, type ListScreen } from '@/lists/basic'
import { runAction } from '@/services/action'
import type { Envelope } from '@/services/http'
import { loaded, LOADING, pageInfo, type LoadState, type PageInfo } from '@/services/page'
import { runQuery } from '@/services/query'

export interface DailyReport {
  id: string
  /** What was done, what went wrong, and what could be better. */
  note: string
  noteTitle?: string
  simpleNote?: string
  publicFlg?: 'Y' | 'N' | ''
  submitDate: string
  userName?: string
  orgName?: string
  imageList?: { id: string; bigurl: string }[]
  favorFlag?: 'Y' | 'N'
  favorNum?: number
  replayNum?: number
}

export interface DailyReports extends ListScreen {
  dailyReportPageInfo: PageInfo<DailyReport>
  dailyReportNavigator: PageStack
  /** The open report: the row itself. */
  dailyItem: DailyReport
  /** "bounce": the user wants to comment on it at once. */
  openedBy: 'bounce' | 'noBounce'
  goReportItem(report: DailyReport, by: DailyReports['openedBy']): void
  shareReport(report: DailyReport): Promise<void>
  favor(report: DailyReport): Promise<void>
}

const PATH = '/qz/daily/queryByExamplePage'
const CIRCLE = '工作圈'
/** These read what their whole organisation shares; under the others the region does, and the district for fresh goods. */
const TOP_TYPES = ['集团', '营销中心', '大区', '总部', 'Group', 'Marketing Center', 'District']

/** The organisation whose shared reports make up the user's work circle; undefined where it can't be found out. */
async function circleOrganisation(): Promise<string | undefined> {
  const { org_id, org_type = '', parentOrgId, marketingCenterType } = root.user
  const isFresh = marketingCenterType === 'FreshSalesCenter'
  if (TOP_TYPES.includes(org_type) || isEmpty(parentOrgId) || (!isFresh && org_type === 'Region')) return org_id
  const reply = await runQuery<never, Envelope & { orgId?: string }>({
    path: '/mobile/user/queryParentOrgId', params: { org_id, org_type: isFresh ? 'District' : 'Region' },
  })
  return reply?.orgId
}

export function dailyReportController(screen: DailyReports): void {
  const stack = createStack()
  Object.assign(screen, {
    dailyReportNavigator: stack,
    dailyReportPageInfo: pageInfo<DailyReport>(PATH),
    goReportItem(report, by) {
      screen.openedBy = by
      screen.gotoItemPage(stack, report)
    },
    async shareReport(report) {
      const publicFlg = report.publicFlg === 'Y' ? 'N' : 'Y'
      const { id } = report
      const done = publicFlg === 'Y' ? '分享成功' : '取消分享成功'
      const reply = await runAction({ path: '/qz/daily/update', body: { id, publicFlg }, refused: () => '分享失败' })
      if (!reply) return
      report.publicFlg = publicFlg
      showAlert(done)
    },
    async favor(report) {
      const body = { moduleName: 'daily', moduleId: report.id, userId: root.user.id }
      const reply = await runAction({ path: '/qz/daily/incrFavorAmount', about: report, body, mask: false, refused: (reason) => reason || undefined })
      if (!reply) return
      const isLiked = report.favorFlag === 'Y'
      report.favorFlag = isLiked ? 'N' : 'Y'
      report.favorNum = (report.favorNum ?? 0) + (isLiked ? -1 : 1)
    },
  } satisfies Partial<DailyReports>)
  BasicListController(screen, {
    currentDataVar: 'dailyReportPageInfo', currentItemDataVar: 'dailyItem', currentsearchModel: 'dailyReportList',
    ItemPagePath: 'html/dailyReport/daily.report.item', newItemPath: 'html/dailyReport/daily.report.new',
  })

  const { searchFor, reload } = screen
  const isCircle = () => screen.currentvalue === CIRCLE
  const show = (orgId: string, text: string) => {
    Object.assign(screen.dailyReportPageInfo.params, { publicFlg: isCircle() ? 'Y' : '', orgId })
    searchFor(text)
  }
  async function showCircle(searchText: string) {
    /** In place of the rows, while it is not known whose they are to be. */
    const wait = (state: LoadState) => {
      screen.dailyReportPageInfo = { ...pageInfo<DailyReport>(PATH, { publicFlg: 'Y', orgId: '', searchText }), ...state }
      return screen.dailyReportPageInfo
    }
    if (isEmpty(root.user.org_type)) {
      wait(loaded(false))
      return showAlert('当前用户的组织类型为空，请正确维护')
    }
    const waiting = wait(LOADING)
    const orgId = await circleOrganisation()
    // Another view may have been chosen meanwhile.
    if (screen.dailyReportPageInfo !== waiting) return
    if (orgId) show(orgId, searchText)
    else wait(loaded(true))
  }
  const begin = (text: string) => void (isCircle() ? showCircle(text) : show(root.user.org_id, text))
  // Without the organisation there is nothing to search in or to load anew.
  const isKnown = () => Boolean(screen.dailyReportPageInfo.params.orgId)
  screen.initData = () => begin('')
  screen.searchFor = (text) => (isKnown() ? searchFor(text) : begin(text))
  screen.reload = () => (isKnown() ? reload() : begin(screen.dailyReportPageInfo.params.searchText as string))
  screen.initData()
}
