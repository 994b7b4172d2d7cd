import { toRaw } from 'vue'
import { showAlert } from '@/app/alert'
import type { PageStack } from '@/app/stack'
import { closeKeypad, isTyped } from '@/components/Keypad'
import { pageInfo, queryNextPageInfo, queryInto, type PageInfo } from '@/services/page'
import type { GoodsClass } from './goodsClass'
import { mergeGoods, type DirectLine } from './orderLines'
import { figureTexts, productFigures } from './productFigures'
import { carried, isNone, quantity } from './quantities'
import { inOrder } from './shortNames'

// Choosing goods for a direct order: each product gets its counts by the keypad, and what has one becomes a line.

/** A product with its units, its price and what is ordered of it. */
export interface PickRow extends DirectLine {
  /** By which its figures are asked for, where that isn't `prodId`. */
  figuresId?: string
}

interface PickedOrder {
  id: string
  acctId: string
  status: string
  orderItemList: DirectLine[]
}

/** What the picker needs of the order's screen, which shows it on that stack. */
export interface PickOpener<Order extends PickedOrder = PickedOrder> {
  orderItem: Order
  currentNextNavigator: PageStack
  saveOrder(status: string): unknown
}

/** Where the products come from, and how their rows are read. */
export interface KeypadKind<Order extends PickedOrder = PickedOrder, Row extends object = never> {
  path: string
  params(order: Order): Record<string, unknown>
  /** The product, units, price and first counts of a row. Goods without units are shown and can't be ordered. */
  read(row: Row): Partial<PickRow>
  /** The rows suggest counts, which are added to what the order has. */
  suggests?: true
  /** What a new line has beside what its row says. */
  fresh(order: Order, index: number): Partial<DirectLine>
}

export interface KeypadPick {
  orderProdPageInfo: PageInfo<PickRow>
  prodTypeInfo: GoodsClass
  /** How many of the products have a count: 2/20. */
  orderProdCount(): string
  /** How the product tapped last goes at the store. */
  prodItemInfo(): [label: string, text: string][]
  selectProdItem(row: PickRow): void
  initData(): void
  searchMore(): void
  saveProd(): void
}

/** As many big units as the counts fill. What comes to nothing reads as empty. */
export function settle(row: PickRow): void {
  Object.assign(row, isNone(row) ? { prodNum: '', prodSubNum: '' } : carried(row))
}

/** Rows that have just arrived: those of products in the order show its counts. */
export function prepare<Row extends object>(
  rows: readonly Row[], { read, suggests }: Pick<KeypadKind<never, Row>, 'read' | 'suggests'>, lines: readonly DirectLine[]
): void {
  const known = new Map(suggests ? [] : lines.map((line) => [line.prodId, line]))
  for (const row of rows as (Row & PickRow)[]) {
    Object.assign(row, { prodNum: '', prodSubNum: '' }, read(row))
    const line = known.get(row.prodId)
    if (line && row.prodUnit) Object.assign(row, { prodNum: line.prodNum, prodSubNum: line.prodSubNum })
  }
}

/** The fields of a row that its line takes over. */
export const LINE_FIELDS = [
  'prodId', 'prodCode', 'prodName', 'abbreviation', 'prodUnit', 'prodSubUnit', 'transfer', 'subTransfer', 'price',
  'logisBill', 'typeBill', 'descLogisBill', 'descTypeBill', 'minUnit',
] as const

/** Puts the rows with a count into the lines of an order. False when there are none. */
export function takeRows<Order extends PickedOrder>(rows: readonly PickRow[], order: Order, { fresh, suggests }: Pick<KeypadKind<Order>, 'fresh' | 'suggests'>): boolean {
  const picked = rows.filter((row) => !isNone(row)).map((row) => {
    const fields = Object.fromEntries(LINE_FIELDS.map((name) => [name, row[name]])) as unknown as PickRow
    return { ...fields, ...carried(row) }
  })
  if (!picked.length) {
    showAlert('请至少选择一条产品信息')
    return false
  }
  const lines = order.orderItemList
  const known = new Set(lines.map(({ prodId }) => prodId))
  // Made before any line is touched: where no id can be had, the order stays as it is.
  const made = new Map(picked.filter(({ prodId }) => !known.has(prodId)).map(({ prodId }, index) => [prodId, fresh(order, index)]))
  for (const line of mergeGoods(lines, picked, ({ prodId }) => made.get(prodId)!, suggests)) line.shipQty = quantity(line)
  return true
}

export function keypadPickController<Order extends PickedOrder, Row extends object>(
  screen: KeypadPick & PickOpener<Order>,
  kind: KeypadKind<Order, Row>,
): void {
  const order = screen.orderItem
  const figures = productFigures(order.acctId)
  let tapped: PickRow | undefined

  const arrived = (from: number) => (info: PageInfo<PickRow>) => {
    const rows = toRaw(info.list)
    prepare(rows.slice(from).map(toRaw) as unknown as Row[], kind, order.orderItemList)
    info.list = inOrder(rows)
  }

  screen.prodTypeInfo = { descLogisBill: '', descTypeBill: '' }
  screen.initData = () => {
    closeKeypad()
    tapped = undefined
    const params = { ...kind.params(order), ...screen.prodTypeInfo }
    queryInto(screen, 'orderProdPageInfo', pageInfo<PickRow>(kind.path, params), arrived(0))
  }
  screen.searchMore = () => {
    screen.orderProdPageInfo = queryNextPageInfo(screen.orderProdPageInfo, arrived(screen.orderProdPageInfo.list.length))
  }
  screen.orderProdCount = () => {
    const { list } = screen.orderProdPageInfo
    return `${list.filter((row) => !isNone(row)).length}/${list.length}`
  }
  screen.prodItemInfo = () => figureTexts(figures.shown.of)

  screen.selectProdItem = (row) => {
    if (!row.prodId || (row === tapped && !kind.suggests)) return
    // The keys must not go on writing into counts that are settled.
    if (!isTyped(row, 'prodNum') && !isTyped(row, 'prodSubNum')) closeKeypad()
    if (tapped && !kind.suggests) settle(tapped)
    tapped = row
    void figures.ask(row.figuresId ?? row.prodId)
  }
  screen.saveProd = () => {
    if (tapped && !kind.suggests) settle(tapped)
    if (!takeRows(screen.orderProdPageInfo.list, order, kind)) return
    screen.currentNextNavigator.popPage()
    // What awaits approval goes with the verdict.
    if (order.status !== 'Approve') screen.saveOrder('New')
  }
  screen.initData()
}
