/*
 * Runs the list screen of a listed kind: one day's visits under a status tab or, in team views, a
 * count for each member. A change of day, tab or view is written to the screen first and then ends
 * in `load`, which reads it from there; `searchMore` continues from the page info that `load`
 * left. Detail, map and new-visit pages go on the screen's own stack. While they are open, a
 * watcher compares the rows with the tab's status and removes a visit that has moved on.
 */
import { h, onScopeDispose, reactive, watch } from 'vue'
import { on } from '@/app/events'
import { getNowDateShort } from '@/app/helpers'
import { onNewDay } from '@/app/newDay'
import { createStack, type PageStack } from '@/app/stack'
import ChoiceList from '@/components/ChoiceList.vue'
import { BasicController, onViewChosen, type BasicScreen } from '@/lists/basic'
import { createPopover } from '@/platform/dialogs'
import { pageInfo, queryNextPageInfo, queryPageInfo, spliceOne, type PageInfo } from '@/services/page'
import { visitCalendar, type CalendarHost, type VisitCalendar } from './calendar'
import { queryLeaveFlag } from './dayOff'
import type { HeaderOpener } from './header.controller'
import type { AccountKind, ListedKind } from './kinds/kind'
import { nearbyPick } from './nearby'
import type { Visit, VisitStatus } from './records'

export const STATUS_TABS: readonly (readonly [status: VisitStatus, text: string])[] = [
  ['notVisit', '未拜访'],
  ['visitting', '拜访中'],
  ['visitFail', '拜访失败'],
  ['visited', '已拜访'],
]

/** A member of the team, with his visits of the day. */
interface SalesMan {
  /** His position. */
  ownerId: string
  ownerName: string
  ownerPostnName: string
  visitNum: number
}

export interface VisitList extends BasicScreen, CalendarHost, Pick<HeaderOpener, 'backToGuidePlanList'> {
  kind: ListedKind
  status: VisitStatus
  schedulePageInfo: PageInfo<Visit>
  checkSchedulePageInfo: PageInfo<SalesMan>
  /** Today is a day of leave: no new visits. */
  isTodayLeaveFlag: boolean
  calendar: VisitCalendar
  /** At what kinds of account a visit can be made on the spot; the one chosen last is marked. */
  selectAcct: (AccountKind & { selectedFlag: boolean })[]
  currentItem: AccountKind
  /**
   * Set by `gotoVisitListPage`; the member's list and his map both take his position from it.
   */
  salesManItem: SalesMan
  /**
   * Set when the map is opened for a member, not for the user's own day.
   */
  visitRecordListPageInfo: PageInfo<Visit>
  mapTitle: string
  scheduleNavigator: PageStack

  /** Whether it counts the visits of each member of a team. */
  showsTeam(): boolean
  changeVisitStatus(status: VisitStatus): void
  reload(): void
  searchMore(): void
  createVisit(event: Event): void
  selectItem(item: AccountKind): void
  goToNearDotMap(): Promise<void>
  goVisitPlanDetail(visit: Visit): void
  /** The day on a map: the user's own, or that of the member whose list is given. */
  goMapModal(title: string, memberList?: PageInfo<Visit>): void
  gotoVisitListPage(member: SalesMan): void
}

/** The visits of one day, and the day's choice. */
export function scheduleController(screen: VisitList, kind: ListedKind): void {
  const { list, pages } = kind
  const stack = createStack()
  const accounts = kind.temp.accounts?.() ?? []
  Object.assign(screen, {
    kind,
    currentvalue: '',
    security: 'my',
    currentDate: getNowDateShort(),
    status: 'notVisit',
    isLeaveFlag: false,
    isTodayLeaveFlag: false,
    schedulePageInfo: pageInfo<Visit>('/qz/visitRecords/queryByExamplePage'),
    checkSchedulePageInfo: pageInfo<SalesMan>('/qz/visitRecords/queryVisitGroup'),
    selectAcct: accounts.map((account, i) => ({ ...account, selectedFlag: i === 0 })),
    scheduleNavigator: stack,
  } satisfies Partial<VisitList>)

  // Both are needed: a kind without a `members` page lists plain visits even in the view `team`.
  const showsTeam = () => Boolean(pages.members) && ['team', 'subOrg'].includes(screen.security)

  function load() {
    const { currentDate, status: chosen, security } = screen
    // Visits not yet made have an order of their own; the other three tabs share `visit`.
    const sortType = chosen === 'notVisit' ? chosen : 'visit'
    const params = { currentDate, status: chosen, visitType: kind.visitType, security, sortType, searchText: '' }
    // The params are replaced in the page info, so a later `searchMore` asks with the same ones.
    if (showsTeam()) screen.checkSchedulePageInfo = queryPageInfo(Object.assign(screen.checkSchedulePageInfo, { params }))
    else screen.schedulePageInfo = queryPageInfo(Object.assign(screen.schedulePageInfo, { params }))
  }

  // An empty argument keeps the present choice, so two empty ones are a plain reload.
  function switchQueryParams(date: string, status: string) {
    if (date) screen.currentDate = date
    if (status) screen.status = status as VisitStatus
    load()
    // The list doesn't wait for this answer. It can only raise the flag; lowering it is left to
    // the new day.
    void queryLeaveFlag(screen, list.leaveFailed).then((today) => today && !list.ignoresLeave && (screen.isTodayLeaveFlag = true))
  }

  function selectHeadTabFn() {
    // Where no view counts, all of them show the same list.
    if (!pages.members) return load()
    // A team view keeps the tab. Any other view starts again at the visits still to be made.
    switchQueryParams('', showsTeam() ? '' : 'notVisit')
  }

  // `dotItem` is passed on only for an outlet picked nearby; from the popover the page gets the
  // scope alone.
  function openTemp(item: AccountKind, dotItem?: object) {
    screen.currentItem = item
    stack.pushPage(pages.temp, { security: item.security, ...(dotItem && { dotItem }) })
  }

  const popover = createPopover(() =>
    h(ChoiceList<AccountKind>, {
      items: screen.selectAcct.map((item) => ({ item, text: item.name, current: item.selectedFlag })),
      choose: screen.selectItem,
    }),
  )
  // Otherwise a choice still open could outlast the screen it belongs to.
  onScopeDispose(popover.hide)
  // Undefined for a kind without accounts, as for dealers: `createVisit` then skips the popover,
  // and `goToNearDotMap` does nothing.
  const nearest = accounts[0]
  const pickNearby = nearbyPick((outlet) => nearest && openTemp(nearest, outlet))

  Object.assign(screen, {
    switchQueryParams,
    showsTeam,
    changeVisitStatus: (status) => switchQueryParams('', status),
    reload: () => switchQueryParams('', ''),
    searchMore() {
      if (showsTeam()) screen.checkSchedulePageInfo = queryNextPageInfo(screen.checkSchedulePageInfo)
      else screen.schedulePageInfo = queryNextPageInfo(screen.schedulePageInfo)
    },
    ...(list.reloads && {
      // Exists only for kinds with `reloads`; spreading undefined adds no method.
      backToGuidePlanList() {
        switchQueryParams('', '')
        stack.popPage()
      },
    }),
    createVisit(event) {
      if (nearest) popover.show(event)
      else stack.pushPage(pages.temp)
    },
    selectItem(item) {
      // Marks by type, so two kinds of account in one list must differ in it. Choosing `Dealer`
      // unmarks `Store`.
      for (const choice of screen.selectAcct) choice.selectedFlag = choice.type === item.type
      popover.hide()
      openTemp(item)
    },
    goToNearDotMap: async () => nearest && pickNearby(nearest.security, nearest.type),
    goVisitPlanDetail: (visit) => stack.pushPage(pages.header, visit),
    goMapModal(title, memberList) {
      const { status, currentDate, security } = screen
      const common = { currentDate, visitType: kind.visitType }
      screen.mapTitle = title
      if (!memberList) return stack.pushPage(pages.track, { ...common, status, security })
      screen.visitRecordListPageInfo = memberList
      // For a member the tab and view don't count: his visits made are shown, found by position
      // with an empty scope. `salesManItem` must be set by then, or reading `ownerId` throws.
      stack.pushPage(pages.track, { ...common, status: 'visited', postnId: screen.salesManItem.ownerId, security: '' })
    },
    gotoVisitListPage(member) {
      // Comes before the push, since the member's list reads his position as soon as it opens.
      screen.salesManItem = member
      if (pages.members) stack.pushPage(pages.members)
    },
  } satisfies Partial<VisitList>)

  BasicController(screen)
  screen.calendar = visitCalendar(screen)
  onViewChosen(screen, () => list.searchModel, selectHeadTabFn)
  on(kind.temp.created, screen.calendar.changeToCurrent)
  onNewDay((before) => {
    // Yesterday's leave says nothing about today, and no later answer would take the flag back.
    screen.isTodayLeaveFlag = false
    screen.calendar.changeDay(before)
  })
  /** A visit made on the spot is open before it is in the list, as a record of its own. */
  const statusOf = (row: Visit) => {
    // The top page may hold other data, such as the map's params; without an `id` these match no
    // row. `reactive` lets the watcher below notice a change of status on that record.
    const open = stack.pages.at(-1)?.data as Visit | undefined
    return open?.id === row.id ? reactive(open).status : row.status
  }
  // A visit that went on lies under another tab. Taking it off keeps the user's place, also without a network.
  watch(
    () => screen.schedulePageInfo.list.find((row) => statusOf(row) !== screen.schedulePageInfo.params.status),
    (moved) => moved && spliceOne(screen.schedulePageInfo, moved.id),
  )
  // The first load, once the screen has its methods, calendar and listeners.
  switchQueryParams('', '')
}
