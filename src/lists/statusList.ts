import { watchEffect } from 'vue'
import { root } from '@/app/state'
import { getlovName, hasList } from '@/services/lov'
import type { PageInfo } from '@/services/page'
import { BasicListController, type ListContract, type ListScreen } from './basic'

const ALL = '全部'

/** How documents on their way through statuses are narrowed down. */
export interface StatusContract<S> extends ListContract<S> {
  /** The value list of the statuses, and the filter for one of them. */
  lovType: string
  statusParam: string
  /** Statuses without a tab of their own. */
  hiddenStatuses?: readonly string[]
  /** The filter for a day; it ends with the next tab, search or header view. */
  dayParam: string
  /** What is sent for a day, such as its month. */
  dayText?: (day: string) => string
  /** Searches look within the day. */
  searchKeepsDay?: true
}

export interface StatusListScreen extends ListScreen {
  /** The tabs: all, then each status. */
  PxaHeaderTabItem: string[]
  PxaHeaderTabSelectOne(tab: number): void
  narrowToDay(day: string): void
}

/** A list screen with a tab for each status and a filter for a day. Both filters stand, empty, in the list's page state. */
export function StatusListController<S extends StatusListScreen>(screen: S, kind: StatusContract<S>): void {
  const { lovType, statusParam, hiddenStatuses = [], dayParam, dayText = (day: string) => day, searchKeepsDay, ...contract } = kind
  BasicListController(screen, contract)
  const params = () => (screen[contract.currentDataVar] as PageInfo<unknown>).params
  // The value lists of a first sign-in may still be on their way, or have failed to come.
  void hasList('lov')
  watchEffect(() => (screen.PxaHeaderTabItem = [ALL, ...(root.lov[lovType] ?? []).filter(({ val }) => !hiddenStatuses.includes(val)).map(({ name }) => name)]))
  screen.PxaHeaderTabSelectOne = (tab) => {
    const label = screen.PxaHeaderTabItem[tab]!
    params()[statusParam] = label === ALL ? '' : getlovName(label, lovType)
    screen.initData()
  }
  const ofDay = (day: string) => ({ [dayParam]: dayText(day), searchText: '', security: screen.security })
  if (!searchKeepsDay) {
    screen.narrowToDay = (day) => screen.narrow(ofDay(day))
    return
  }
  const { initData } = screen
  screen.initData = () => {
    params()[dayParam] = ''
    initData()
  }
  screen.narrowToDay = (day) => {
    Object.assign(params(), ofDay(day))
    screen.reload()
  }
}
