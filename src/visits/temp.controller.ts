import { emit, on } from '@/app/events'
import { oneAtATime } from '@/app/guard'
import { getNowDateShort } from '@/app/helpers'
import { root, stillOpen, type PageData } from '@/app/state'
import { fetchAccount, type Account } from '@/services/account'
import { runAction } from '@/services/action'
import { getId } from '@/services/ids'
import { pageInfo, queryNextPageInfo, queryPageInfo, type PageInfo } from '@/services/page'
import { runQuery } from '@/services/query'
import type { VisitList } from './list.controller'
import { nearbyPick } from './nearby'
import type { Visit } from './records'

export interface TempVisit {
  visitDotListPageInfo: PageInfo<Account>
  initData(searchText?: string): void
  searchMore(): void
  /** Opens the account's visit of today, and makes one where there is none. */
  goVisitPlanDetail(row: Account): Promise<void>
  goToNearDotMap(): Promise<void>
}

/** What the list hands over: the data scope, and the outlet when it was chosen on the map. */
export interface TempVisitAt {
  security: string
  dotItem?: Account
}

type Opener = Pick<VisitList, 'kind' | 'scheduleNavigator' | 'security' | 'currentItem'>

export const TEMP_SEARCH = 'visitTempNewList'

/** A visit on the spot, at an account of the user's choice. */
export function visitTempNewController(screen: TempVisit & Opener & Partial<PageData<TempVisitAt | undefined>>): void {
  const { kind, scheduleNavigator: stack } = screen
  const isOpen = stillOpen()
  const choosesKind = Boolean(kind.temp.accounts)
  const { security = screen.security, dotItem } = screen.pageData ?? {}
  const family = !choosesKind || root.user.appId === 'qz' ? '/qz/accounts' : '/qz/kaAccounts'
  const acctType = choosesKind ? screen.currentItem.type : 'dot'

  const visitsToday = (acctId: string) =>
    runQuery<Visit[] | null>({
      path: '/qz/visitRecords/queryAll',
      params: { assistId: '', securityModel: 'my', currentDate: getNowDateShort(), visitType: kind.visitType, acctId },
      refused: () => '查询该网点今天是否已存在拜访失败',
      failed: '查询该网点今天是否已存在拜访出现系统错误',
    })

  /** A visit whose answer got lost is sent again under its first id. */
  const ids = new Map<string, string>()
  async function insert({ id: acctId, acctType, acctParentId }: Account): Promise<Visit | undefined> {
    const id = ids.get(acctId) ?? getId()
    ids.set(acctId, id)
    const reply = await runAction<Visit>({
      path: '/qz/visitRecords/insert',
      body: {
        id,
        visitDec: kind.temp.text,
        status: 'notVisit',
        endDt: '',
        startDt: '',
        visitType: kind.visitType,
        schedule: getNowDateShort(),
        isTemp: 'Y',
        acctId,
        dataDealer: acctParentId,
        acctType,
      },
      ...kind.temp.insert,
    })
    return reply?.result
  }

  const goVisitPlanDetail = oneAtATime(async (row: Account) => {
    const account = choosesKind ? await fetchAccount(family, row.id) : row
    const today = account && (await visitsToday(account.id))
    // Who went back meanwhile wants no visit, and is on another page by now.
    if (!today || !isOpen()) return
    const visit = today.result?.[0] ?? (await insert(account))
    if (!visit) return
    // Also when only the answer to the first attempt got lost.
    if (ids.has(account.id)) emit('createTempVisitSuccess')
    // The visit takes this screen's place: back from it leads to the list.
    stack.popPage()
    stack.pushPage(kind.pages.header, visit)
  })

  const pickNearby = nearbyPick((outlet) => void goVisitPlanDetail(outlet))

  Object.assign(screen, {
    visitDotListPageInfo: pageInfo<Account>(`${family}/queryAllAcctPage`),
    initData(searchText) {
      const params = { acctType, acctStatus: 'N', security, ...(searchText && { searchText }) }
      screen.visitDotListPageInfo = queryPageInfo(Object.assign(screen.visitDotListPageInfo, { params }))
    },
    searchMore() {
      screen.visitDotListPageInfo = queryNextPageInfo(screen.visitDotListPageInfo)
    },
    goVisitPlanDetail,
    goToNearDotMap: () => pickNearby(security, acctType),
  } satisfies TempVisit)

  on('runsearch', ({ model, searchText }) => model === TEMP_SEARCH && screen.initData(searchText))
  if (!dotItem) return screen.initData()
  // After a failure one tap tries again.
  screen.visitDotListPageInfo.list = [dotItem]
  void goVisitPlanDetail(dotItem)
}
