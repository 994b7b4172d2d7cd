import { watch } from 'vue'
import { emit, on } from '@/app/events'
import type { PageStack } from '@/app/stack'
import { root } from '@/app/state'
import type { PageInfo } from '@/services/page'
import type { ListScreen } from '../basic'

/** An order in which the server can sort the list. */
export interface SortEntry {
  name: string
  /** The server's code for it; 'createOrder' is the list's own order and has no direction. */
  value: string
}

declare module '@/app/events' {
  interface AppEvents {
    executeOrder: { currentsortvalue: SortEntry; upsortflag: boolean }
    /** The organisations' ids, separated by commas. */
    executeOrgFilter: { orgFilterList: string }
  }
}
declare module '@/app/state' {
  interface Shared {
    /** The direction chosen last, on whichever list: ascending, descending or neither. */
    upSortFlag: boolean
    downSortFlag: boolean
    /** Whose organisations below the filter page lists, and whether they begin marked. */
    filterOrgData: { parentid?: string; selectFlag: boolean } | undefined
  }
}
Object.assign(root, { upSortFlag: false, downSortFlag: false })

/** The filters that a list can offer, with their pages. */
const FILTERS = {
  按组织筛选: { icon: 'organisation', page: 'org.filter' },
  按地区筛选: { icon: 'map-pin', page: 'address.filter' },
  按商机状态筛选: { icon: 'flag', page: 'opty.state' },
  按赢单率筛选: { icon: 'percent', page: 'win.rate' },
  按商机来源筛选: { icon: 'inbox', page: 'opty.from' },
  按销售区域筛选: { icon: 'map', page: 'sail.area' },
} as const
export type FilterName = keyof typeof FILTERS

export const filterIcon = (name: FilterName): string => FILTERS[name].icon

/** What the toolbar shows, in the state of the list's screen. */
export interface Sortable {
  orderByItemInfo: SortEntry[]
  /** The name of the current order. */
  currentSortValue: string
  filterItemInfo: FilterName[]
}

/** The same order again turns round; another one begins ascending. */
export function chooseOrder(screen: Sortable, entry: SortEntry): void {
  const hasDirection = entry.value !== 'createOrder'
  const turns = entry.name === screen.currentSortValue && root.upSortFlag
  root.upSortFlag = hasDirection && !turns
  root.downSortFlag = hasDirection && turns
  screen.currentSortValue = entry.name
  emit('executeOrder', { currentsortvalue: entry, upsortflag: root.upSortFlag })
}

/** Opens the page of a filter; it answers by its event. */
export function openFilter(name: FilterName, stack: PageStack): void {
  root.curFilterNavigtor = stack
  root.filterOrgData = { selectFlag: false }
  stack.pushPage(`html/menu/${FILTERS[name].page}`)
}

type Offer = Pick<Sortable, 'orderByItemInfo' | 'filterItemInfo'>

/**
 * Lets the toolbar sort and filter a list, whose field is named. Call it before the list is first loaded:
 * the parameters it has then stay, and every choice takes the place of the one before, search included.
 *
 *     ListToolbarController(screen, 'dealerPageInfo', { orderByItemInfo: […], filterItemInfo: ['按地区筛选'] })
 *     <template #top><ListToolbar :screen :stack /></template>
 */
export function ListToolbarController<S extends ListScreen & Sortable>(screen: S, field: keyof S & string, offer: Offer): void {
  const list = () => screen[field] as PageInfo<unknown>
  const own = { ...list().params }
  const load = (choice: Record<string, string>) => {
    list().params = { ...own, ...choice, security: screen.security }
    screen.reload()
  }
  const filter = (filterType: string, filterParm1: string) => load(filterParm1 ? { filterType, filterParm1 } : {})

  Object.assign(screen, offer, { currentSortValue: '按创建时间排序' })
  // A filter, or a new record, takes the order away.
  watch(() => list().params.sortType ?? 'createOrder', (type) => {
    screen.currentSortValue = offer.orderByItemInfo.find(({ value }) => value === type)?.name ?? screen.currentSortValue
  })
  on('executeOrder', ({ currentsortvalue: { value }, upsortflag }) =>
    load({ sortType: value, sortDirection: upsortflag ? 'asc' : 'desc' }),
  )
  on('executeOrgFilter', ({ orgFilterList }) => load({ filterType: 'orgFilter', filterParms: orgFilterList }))
  on('executeAddrFilter', ({ province, city, county }) =>
    load({ filterType: 'addrFilter', filterParm1: province, filterParm2: city, filterParm3: county }),
  )
  on('optyStatusFilter', ({ optyStatusFilterVar }) => filter('optyStatus', optyStatusFilterVar))
  on('optyRateFilter', ({ optyRateFilterVar }) => filter('optyRate', optyRateFilterVar))
  on('optySourceFilter', ({ optySourceFilterVar }) => filter('optySource', optySourceFilterVar))
  on('optyAreaFilter', ({ optyAreaFilterVar }) => filter('optyArea', optyAreaFilterVar))
}
