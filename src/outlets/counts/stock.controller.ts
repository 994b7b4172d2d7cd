import { showAlert } from '@/app/alert'
import { on } from '@/app/events'
import { createStack, type PageStack } from '@/app/stack'
import { root, type PageData } from '@/app/state'
import { isCount, isWhole, SIGNED, type Count } from '@/goods/counts'
import { countIn, countsOf, type Counted, type GoodsLine } from '@/goods/lines'
import { unitsOf, type Product } from '@/goods/products'
import type { AtAccount, CollectedAt, CollectingOpener, OfRecord } from '@/records/collecting'
import { runAction, type Answers } from '@/services/action'
import type { Envelope } from '@/services/http'
import { getId } from '@/services/ids'
import { runQuery } from '@/services/query'
import type { Visited } from './productPick.controller'

/** What there is of a product. */
export interface StockLine extends GoodsLine {
  prodId: string
  maxUnit?: string
  maxUnitName?: string
  bigTransferCount?: number | string
  minUnit?: string
  minUnitName?: string
  minTransferCount?: number | string
  /** What was counted last. */
  beforeStockBigUnit?: Count
  beforeStockMinUnit?: Count
  /** What is counted now; on visits to dealers it has names of its own. */
  maxUnitCount?: Count
  minUnitCount?: Count
  afterStockBigUnit?: Count
  afterStockMinUnit?: Count
  /** At KA stores: in the smallest unit, also below 0. */
  minimumUnitNum?: Count
}

/** How stock is counted, and which lines the server keeps. */
interface Way {
  path: '/qz/stockItem' | '/qz/kaStockItem'
  counts: Counted<StockLine>[]
  /** The line of a count to come, as it stands on the server. */
  begin(line: StockLine): StockLine
  isCounted(count: Count): boolean
}

const inTwoUnits = (big: 'maxUnitCount' | 'afterStockBigUnit', small: 'minUnitCount' | 'afterStockMinUnit'): Way => ({
  path: '/qz/stockItem',
  counts: [
    { name: big, unit: ({ maxUnitName }) => maxUnitName },
    { name: small, unit: ({ minUnitName }) => minUnitName },
  ],
  begin: (line) => ({ ...line, [big]: line.beforeStockBigUnit ?? 0, [small]: line.beforeStockMinUnit ?? 0 }),
  isCounted: isWhole,
})

const AT_OUTLETS = inTwoUnits('maxUnitCount', 'minUnitCount')
const AT_DEALERS = inTwoUnits('afterStockBigUnit', 'afterStockMinUnit')
const AT_KA_STORES: Way = {
  path: '/qz/kaStockItem',
  counts: [{ name: 'minimumUnitNum', unit: () => '提', rule: SIGNED }],
  begin: (line) => ({ ...line, minimumUnitNum: line.minimumUnitNum ?? 0 }),
  isCounted: isCount,
}

const wayAt = (visited: Visited): Way => (visited === 'dealer' ? AT_DEALERS : root.user.appId === 'qz' ? AT_OUTLETS : AT_KA_STORES)

export const countsInUnits = (visited: Visited): boolean => wayAt(visited) !== AT_KA_STORES

/** The list of what was counted at an account. */
export const stockPath = (visited: Visited): string => `${wayAt(visited).path}/queryByExamplePage`

/** A new count of several products, or that of one which is on the list already. */
export type StockTask = 'count' | 'correct' | 'correctAsStored'

const NEW: Answers & { done: string } = { done: '新建成功!', refused: '新建失败:', failed: '系统错误！' }
const CORRECTED: Answers & { done: string } = { done: '操作成功!', refused: '操作失败:', failed: '系统错误！' }

export interface StockCount extends CollectingOpener, PageData<AtAccount & Partial<OfRecord<StockLine>>> {
  depotItem: ReturnType<typeof emptyCount> & { prodList: StockLine[] }
  addDepotNavigator: PageStack
  ItemPageIsReadOnly: boolean
  counts: Counted<StockLine>[]
  chooseProducts(): void
  deleteProd(line: StockLine): void
  addSave(): Promise<void>
}

const emptyCount = ({ acctId, acctName, acctParentId, acctParentName }: CollectedAt) => ({
  id: getId(),
  acctId,
  acctName,
  acctParentId,
  acctParentName,
  dataOperationType: 'new',
  org_id: root.user.org_id,
  org_name: root.user.org_name,
  submitUser: root.user.name,
  explain: '',
  showmore: true,
})

export function stockCountController(screen: StockCount, task: StockTask, visited: Visited): void {
  const { accntItem, record } = screen.pageData
  const way = wayAt(visited)
  const { path, counts, begin, isCounted } = way
  const isNew = task === 'count'
  const stack = createStack()
  const begun = record && [task === 'correct' ? begin(record) : { ...record }]
  Object.assign(screen, {
    depotItem: { ...emptyCount(accntItem), prodList: begun ?? [] },
    addDepotNavigator: stack,
    ItemPageIsReadOnly: false,
    counts,
    chooseProducts: () =>
      stack.pushPage(visited === 'dealer' ? 'html/dealerVisit/dealer.add.product.list.more' : 'html/visit/add.product.list.more'),
    deleteProd: (line) => void (screen.depotItem.prodList = screen.depotItem.prodList.filter((each) => each !== line)),
    addSave,
  } satisfies Partial<StockCount>)
  const count = screen.depotItem

  const missing = (lines: StockLine[]) => lines.filter(({ prodId }) => count.prodList.every((line) => line.prodId !== prodId))
  if (isNew) {
    on('addProduct', (products) => void count.prodList.unshift(...missing(products.map((product) => begin(lineOf(product, way))))))
    // What the user has added meanwhile stays as it is.
    void storedLines(accntItem.acctId, way).then((lines) => count.prodList.push(...missing(lines)))
  }

  async function addSave() {
    if (!count.prodList.length) return showAlert('请添加产品!')
    const uncounted = count.prodList.find((line) => countsOf(line, counts).some((each) => !isCounted(countIn(line, each))))
    if (uncounted) return showAlert(lackOf(uncounted, way, isNew))
    const saved = await runAction({ path: `${path}/insertStockInfo`, about: count, body: sent(count, way, isNew), ...(isNew ? NEW : CORRECTED) })
    if (saved) screen.addBack('depot')
  }
}

function lackOf({ prodCode = '' }: StockLine, way: Way, isNew: boolean): string {
  if (way !== AT_KA_STORES) return `${prodCode}数据输入错误`
  return isNew ? `${prodCode}数据不能为空` : '产品数量不能为空！'
}

/** KA stores are told their counts as texts, and of a corrected one no more than that. */
function sent({ prodList, ...count }: StockCount['depotItem'], way: Way, isNew: boolean): object {
  if (way !== AT_KA_STORES) return { ...count, prodList }
  const lines = prodList.map((line) => ({ ...line, minimumUnitNum: String(line.minimumUnitNum) }))
  if (isNew) return { ...count, prodList: lines }
  const { id, acctId, acctParentId, dataOperationType, explain, org_id } = count
  return {
    id, acctId, acctParentId, dataOperationType, explain, org_id,
    prodList: lines.map(({ prodId, prodCode, minimumUnitNum }) => ({ prodId, prodCode, minimumUnitNum })),
  }
}

function lineOf(product: Product, way: Way): StockLine {
  const { prodId, prodCode, prodName, abbreviation = '' } = product
  const line = { prodId, prodCode, prodName, ...(way !== AT_DEALERS && { abbreviation }) }
  if (way === AT_KA_STORES) return line
  const [big, small] = unitsOf(product)
  return {
    ...line,
    ...(big && { maxUnit: big.id, maxUnitName: big.unitName, bigTransferCount: big.transferCount }),
    ...(small && { minUnit: small.id, minUnitName: small.unitName, minTransferCount: small.transferCount }),
  }
}

/** What was there the last time; of KA stores the ledger may know more. */
async function storedLines(acctId: string, way: Way): Promise<StockLine[]> {
  const stored = await runQuery<StockLine[] | null>({
    path: `${way.path}/queryAll`,
    params: { acctId },
    refused: '获取数据失败：',
    failed: ({ message }) => `系统错误!${message}`,
  })
  const lines = (stored?.result ?? []).map(way.begin)
  if (way !== AT_KA_STORES || !lines.length) return lines
  const ledger = await runQuery<unknown, Envelope & { rows?: { prodId: string; todayStock?: Count }[] }>({
    path: '/qz/kaSaleStorage/querySaleStorage',
    params: { acctId, prodIdLists: lines.map(({ prodId }) => prodId) },
    refused: '获取数据失败：',
  })
  const stock = new Map(ledger?.rows?.map(({ prodId, todayStock }) => [prodId, todayStock]))
  return lines.map((line) => ({ ...line, minimumUnitNum: stock.get(line.prodId) ?? line.minimumUnitNum }))
}
