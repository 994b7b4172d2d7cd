import { BasicController, type BasicScreen } from '@/lists/basic'
import { pickController, type PickerKind, type PickScreen, type Ticked } from '@/pickers/pick.controller'
import type { Opens } from '@/pickers/protocol'
import type { Counted } from './lines'
import { mergeGoods, orderCounts, type OrderLine, type Picked, type SalesLine } from './orderLines'
import type { ProductUnit } from './products'
import { isNone, NUMBERS } from './quantities'

// Choosing goods for an order by ticking them, each with counts in two units.

/** A product as the picker shows it. Without units nothing of it can be ordered. */
export type TickRow = Picked<SalesLine> & Ticked & { id: string }

/** Whom the goods are for, and what he has ordered of them so far. */
export interface GoodsQuestion {
  dotId: string
  lines: readonly SalesLine[]
}

/** How the counts of the picker are typed and stepped; `question` is the page's data. */
type Counts<Q> = (question: Q) => readonly Counted<OrderLine>[]

/** The picker of an order: it answers the ticked goods. */
export type OpensGoods = Opens<TickRow[], never, never, GoodsQuestion>

/** Where the goods come from, and how their rows are read. */
export interface TickKind<Row extends object = never, Q extends GoodsQuestion = never> {
  title: string
  path: string | ((question: Q) => string)
  /**
   * Filters of the list in place of those of an outlet's goods, and the name under which it is searched. `searched`
   * holds the data scope of the menu item once there is a search.
   */
  params?(question: Q, searched: { security?: string }): Record<string, unknown>
  searchModel?: string
  counts?: Counts<Q>
  /** More of a product, below its name. */
  note?(row: Row): string
  hides?(row: Row): boolean
  /** Rows that the phone itself has, in place of the server's; they are not searched. */
  local?(question: GoodsQuestion): Promise<object[]>
  /** What stands below rows that are all there at once. */
  footer?(count: number): string
  read(row: Row): Partial<TickRow>
  /** The rows suggest counts, which are added to what the order has. */
  suggests?: true
}

/** A product of a price list, with its big and its small unit. */
export function inUnitsOf([big, small]: readonly ProductUnit[] = []): Partial<TickRow> {
  return big && small
    ? { prodUnit: big.unitName, transfer: big.transferCount, prodSubUnit: small.unitName, subTransfer: small.transferCount }
    : {}
}

/** Rows that have just arrived. Those of goods that are on the order are ticked and show its counts. */
function prepareTicks<Row extends object>(rows: readonly Row[], { read, suggests }: Pick<TickKind<Row>, 'read' | 'suggests'>, lines: readonly SalesLine[]): void {
  const known = new Map(suggests ? [] : lines.map((line) => [line.prodId, line]))
  for (const row of rows as (Row & TickRow)[]) {
    Object.assign(row, { prodNum: 0, prodSubNum: 0, click: false }, read(row))
    const line = known.get(row.prodId)
    if (line && row.prodUnit) Object.assign(row, { prodNum: line.prodNum, prodSubNum: line.prodSubNum, click: true })
  }
}

const TAKEN = [
  'prodId', 'prodCode', 'prodName', 'prodUnit', 'prodNum', 'transfer', 'prodSubUnit', 'prodSubNum', 'subTransfer', 'price', 'stockNum',
] as const

/** Puts what the picker has answered into the lines of the order. */
export function takeTicked(lines: SalesLine[], rows: readonly TickRow[], fresh: (goods: Picked<SalesLine>, index: number) => Partial<SalesLine>, adds = false): void {
  const picked = rows.map((row) => Object.fromEntries(TAKEN.map((name) => [name, row[name]])) as unknown as Picked<SalesLine>)
  mergeGoods(lines, picked, fresh, adds)
}

export interface TickPick extends PickScreen<TickRow>, BasicScreen {
  /** Ticks what has got a count. At 0 only a product stays ticked that is on the order: its line is to change. */
  counted(row: TickRow): void
  pageData: GoodsQuestion
  tickCounts: readonly Counted<OrderLine>[]
  tickNote?: (row: TickRow) => string
  tickKind: PickerKind<TickRow>
}

/** The goods of the server: a search names the data scope of the menu item, suggestions always do. */
function online<Row extends object>(kind: TickKind<Row>, question: never, security: string): Pick<PickerKind<TickRow>, 'path' | 'params' | 'searchModel'> {
  const { path, suggests, params, searchModel = 'orderProdPage' } = kind
  const { dotId } = question as GoodsQuestion
  return {
    path: typeof path === 'string' ? path : path(question),
    searchModel,
    params({ searchText }) {
      const searched = searchText === undefined ? {} : { security }
      return params?.(question, searched) ?? { dotId, ...(suggests && { searchText: '', security }), ...searched }
    },
  }
}

const COUNTS = orderCounts(NUMBERS)

export function tickPickController<Row extends object>(screen: TickPick, kind: TickKind<Row>): void {
  const question = screen.pageData as never
  const { lines } = screen.pageData
  const { title, local, footer, hides, note, counts } = kind
  const arrived = (rows: object[]) => (prepareTicks(rows as Row[], kind, lines), rows as TickRow[])
  BasicController(screen)
  screen.tickCounts = counts?.(question) ?? COUNTS
  screen.counted = (row) => {
    row.click = !isNone(row) || (row.click! && lines.some(({ prodId }) => prodId === row.prodId))
  }
  screen.tickNote = note as TickPick['tickNote']
  screen.tickKind = {
    title,
    tap: 'tick',
    texts: { confirm: '保存', nothing: '请至少选择一条产品信息' },
    shows: ({ prodName }) => [prodName ?? ''],
    ...(local ? { path: '', local: async () => arrived(await local(question)) } : { ...online(kind, question, screen.security), arrived }),
    ...(footer && { footer }),
    ...(hides && { hides: hides as (row: object) => boolean }),
  }
  pickController(screen, screen.tickKind)
}
