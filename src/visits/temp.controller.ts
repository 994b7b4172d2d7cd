import { emit, on } from '@/app/events'
import { oneAtATime } from '@/app/guard'
import { getNowDateShort } from '@/app/helpers'
import { createStack } from '@/app/stack'
import { root, stillOpen, type PageData } from '@/app/state'
import { filterByArea, type AreaFilter } from '@/pickers/areaFilter'
import { fetchAccount, type Account } from '@/services/account'
import { runAction } from '@/services/action'
import { getId } from '@/services/ids'
import { pageInfo, queryNextPageInfo, queryInto, type PageInfo } from '@/services/page'
import { runQuery } from '@/services/query'
import type { VisitList } from './list.controller'
import { nearbyPick } from './nearby'
import type { Visit } from './records'

export interface TempVisit extends AreaFilter {
  visitDotListPageInfo: PageInfo<Account>
  /** Lists the accounts, those of the chosen area where the kind offers that. */
  initData(searchText?: string): void
  reload(): void
  searchMore(): void
  /** Opens the account's visit of today, and makes one where there is none; for some kinds always. */
  goVisitPlanDetail(row: Account): Promise<void>
  goToNearDotMap(): Promise<void>
}

/** What the list hands over: the data scope, and the outlet when it was chosen on the map. */
export interface TempVisitAt {
  security: string
  dotItem?: Account
}

type Opener = Pick<VisitList, 'kind' | 'scheduleNavigator' | 'security' | 'currentItem' | 'backToGuidePlanList'>

/** A visit on the spot, at an account of the user's choice. */
export function visitTempNewController(screen: TempVisit & Opener & Partial<PageData<TempVisitAt | undefined>>): void {
  const { kind, scheduleNavigator: stack } = screen
  const isOpen = stillOpen()
  const choosesKind = Boolean(kind.temp.accounts)
  const { security = screen.security, dotItem } = screen.pageData ?? {}
  const family = !choosesKind || root.user.appId === 'qz' ? '/qz/accounts' : '/qz/kaAccounts'
  const acctType = choosesKind ? screen.currentItem.type : 'dot'

  async function visitsToday(acctId: string): Promise<Visit[] | undefined> {
    const reply = await runQuery<Visit[] | null>({
      path: '/qz/visitRecords/queryAll',
      params: { assistId: '', securityModel: 'my', currentDate: getNowDateShort(), visitType: kind.visitType, acctId },
      refused: () => '查询该网点今天是否已存在拜访失败',
      failed: '查询该网点今天是否已存在拜访出现系统错误',
    })
    return reply && (reply.result ?? [])
  }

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
    const today = account && (kind.temp.anew ? [] : await visitsToday(account.id))
    // Who went back meanwhile wants no visit, and is on another page by now.
    if (!today || !isOpen()) return
    const visit = today[0] ?? (await insert(account))
    if (!visit) return
    // Also when only the answer to the first attempt got lost.
    if (ids.has(account.id)) emit(kind.temp.created)
    // The visit takes this screen's place: back from it leads to the list.
    stack.popPage()
    stack.pushPage(kind.pages.header, visit)
  })

  const pickNearby = nearbyPick((outlet) => void goVisitPlanDetail(outlet))

  let area = {}
  const load = (list: PageInfo<Account>) => queryInto(screen, 'visitDotListPageInfo', list)

  Object.assign(screen, {
    currentNavigator: createStack(),
    visitDotListPageInfo: pageInfo<Account>(`${family}/queryAllAcctPage`),
    initData(searchText) {
      const params = { acctType, acctStatus: 'N', security, ...area, ...(searchText && { searchText }) }
      load(Object.assign(screen.visitDotListPageInfo, { params }))
    },
    reload: () => load(screen.visitDotListPageInfo),
    searchMore() {
      screen.visitDotListPageInfo = queryNextPageInfo(screen.visitDotListPageInfo)
    },
    goVisitPlanDetail,
    goToNearDotMap: () => pickNearby(security, acctType),
  } satisfies Partial<TempVisit>)

  if (kind.temp.byArea) {
    filterByArea(screen, (chosen) => {
      area = chosen
      screen.initData()
    })
  }
  on('runsearch', ({ model, searchText }) => model === kind.temp.searchModel && screen.initData(searchText))
  if (!dotItem) return screen.initData()
  // After a failure one tap tries again.
  screen.visitDotListPageInfo.list = [dotItem]
  void goVisitPlanDetail(dotItem)
}
