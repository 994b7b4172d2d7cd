import { showAlert } from '@/app/alert'
import { emit } from '@/app/events'
import { createStack, type PageStack } from '@/app/stack'
import { root } from '@/app/state'
import { closeToolbarPopovers } from '@/navigation/header'
import { pageInfo, queryPageInfo } from '@/services/page'

declare module '@/app/events' {
  /** One value to which the list of opportunities is narrowed; the empty text stands for all. */
  interface AppEvents {
    optyStatusFilter: { optyStatusFilterVar: string }
    optyRateFilter: { optyRateFilterVar: string }
    optySourceFilter: { optySourceFilterVar: string }
    optyAreaFilter: { optyAreaFilterVar: string }
  }
}

interface Entry {
  /** What the filter sends for it. */
  value: string
  text: string
  /** Has a page of entries below it. */
  opens?: boolean
}

export interface FilterPage {
  title: string
  /** In the server's order. */
  entries: Entry[]
  /** The values that are marked. */
  marked: string[]
  /** The pages of the organisations below. */
  orgFilterNavigator: PageStack
  isAllMarked(): boolean
  mark(value: string): void
  markAll(): void
  open(entry: Entry): void
  confirm(): void
}

interface Behaviour {
  /** Told when nothing is marked. */
  missing: string
  /** What is marked after a tap. */
  tap(marked: string[], value: string): string[]
  changed?(marked: string[]): void
  send(marked: string[]): void
}

function checkList(screen: FilterPage, { missing, tap, changed, send }: Behaviour): void {
  const stack = root.curFilterNavigtor
  const set = (marked: string[]) => {
    screen.marked = marked
    changed?.(marked)
  }
  screen.orgFilterNavigator = createStack()
  screen.isAllMarked = () => screen.marked.length === screen.entries.length
  screen.mark = (value) => set(tap(screen.marked, value))
  screen.markAll = () => set(screen.isAllMarked() ? [] : screen.entries.map(({ value }) => value))
  screen.confirm = () => {
    const marked = screen.entries.map(({ value }) => value).filter((value) => screen.marked.includes(value))
    if (!marked.length) return showAlert(missing)
    closeToolbarPopovers()
    stack.popPage()
    send(marked)
  }
}

interface OrgRow {
  id: string
  orgName: string
  /** How many organisations lie below it. */
  cnt: number | string
}

/** Any number of the organisations below the user's own, or below the one that was opened. */
export function orgFilterPickController(screen: FilterPage): void {
  const { parentid, selectFlag } = root.filterOrgData ?? {}
  Object.assign(screen, { title: '组织选择', entries: [], marked: [] })
  checkList(screen, {
    missing: '您还没有选择任何组织!',
    tap: (marked, value) => (marked.includes(value) ? marked.filter((other) => other !== value) : [...marked, value]),
    send: (marked) => emit('executeOrgFilter', { orgFilterList: marked.join(',') }),
  })
  screen.open = ({ value }) => {
    root.filterOrgData = { parentid: value, selectFlag: screen.marked.includes(value) }
    screen.orgFilterNavigator.pushPage('html/menu/subOrgFilter')
  }
  queryPageInfo<OrgRow>(pageInfo('/mobile/OrgFilter/queryAll', { currentid: root.user.org_id, parentid }), ({ list }) => {
    screen.entries = list.map(({ id, orgName, cnt }) => ({ value: id, text: orgName, opens: Number(cnt) > 0 }))
    if (selectFlag) screen.markAll()
  })
}

const RATES = ['0', '10', '30', '50', '70', '90', '100']

/** The pages that narrow the opportunities to one value: of a value list, or a win rate. */
const CHOICES = {
  'opty.state': { title: '状态选择', list: 'OPTY_STATUS', missing: '请选择状态!', event: 'optyStatusFilter' },
  'win.rate': { title: '赢单率选择', list: undefined, missing: '请选择赢单率 !', event: 'optyRateFilter' },
  'opty.from': { title: '商机来源', list: 'OPTY_SOURCE', missing: '请选择商机来源!', event: 'optySourceFilter' },
  'sail.area': { title: '区域选择', list: 'SALES_AREA', missing: '请选择区域!', event: 'optyAreaFilter' },
} as const
export type ChoiceName = keyof typeof CHOICES

/** What was marked in a value list. It is forgotten when the lists are loaded anew. */
const remembered = new WeakMap<object, string[]>()

export function choiceController(screen: FilterPage, name: ChoiceName): void {
  const { title, list, missing, event } = CHOICES[name]
  const lov = list && root.lov[list]
  screen.title = title
  screen.entries = list ? (lov ?? []).map(({ val, name }) => ({ value: val, text: name })) : RATES.map((value) => ({ value, text: `${value}%` }))
  screen.marked = (lov && remembered.get(lov)) ?? []
  checkList(screen, {
    missing,
    tap: (marked, value) => (marked.length === 1 && marked[0] === value ? [] : [value]),
    changed: (marked) => lov && remembered.set(lov, marked),
    // More than one is marked only by "全部".
    send: (marked) => emit(event, { [`${event}Var`]: marked.length > 1 ? '' : marked[0] } as never),
  })
}
