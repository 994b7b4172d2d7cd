import { showAlert } from '@/app/alert'
import { on } from '@/app/events'
import { getDateForNDay, getNowDateLong1 } from '@/app/helpers'
import { createStack, type PageStack } from '@/app/stack'
import { root, type PageData } from '@/app/state'
import { thousandths, type Count } from '@/goods/counts'
import { unitsOf, type Product } from '@/goods/products'
import { photosArrived } from '@/photos/unsent'
import type { AtAccount, CollectedAt, CollectingOpener, OfRecord } from '@/records/collecting'
import { because, runAction, type ActionRequest } from '@/services/action'
import type { Envelope } from '@/services/http'
import { getId } from '@/services/ids'
import { runQuery } from '@/services/query'
import {
  batchTwoList, faultOfNew, faultOfStored, settleNumbered, todayInNumber, type Batch, type BatchedProduct,
} from './batches'

/** Batches of a product that is still to be chosen, those of one on the list, or those to be looked at only. */
export type BatchTask = 'new' | 'edit' | 'look'
export type BatchPlace = 'visit' | 'dealerVisit' | 'outlet' | 'kaStore'

/** KA stores give batches a number made of its date, and count them in one unit. */
export const isNumbered = (place: BatchPlace): boolean => place === 'kaStore' || (place === 'visit' && root.user.appId !== 'qz')

export const batchPath = (place: BatchPlace): string => (isNumbered(place) ? '/qz/kaBatch' : '/qz/batch')

export interface BatchScreen extends CollectingOpener, PageData<AtAccount & Partial<OfRecord<BatchedProduct>>> {
  batchItem: BatchedProduct | undefined
  /** Those that were there already, and those begun here. */
  stored: Batch[]
  added: Batch[]
  /** What the books say there is. */
  stockNum: Count
  lastUpdated: string
  state: 'none' | 'loading' | 'failed' | 'loaded'
  ItemPageIsReadOnly: boolean
  addBatchNavigator: PageStack
  /** All batches in the order in which they are shown and sent. */
  batchList(): Batch[]
  totalNum(): number
  chooseProduct(): void
  load(): void
  addBatch(): void
  deleteArr(batch: Batch): void
  save(): Promise<void>
}

export function batchController(screen: BatchScreen, task: BatchTask, place: BatchPlace): void {
  const { accntItem, record } = screen.pageData
  const numbered = isNumbered(place)
  const path = batchPath(place)
  const stack = createStack()

  Object.assign(screen, {
    batchItem: record && { ...record },
    stored: [],
    added: [],
    stockNum: 0,
    lastUpdated: '',
    state: 'none',
    ItemPageIsReadOnly: task === 'look' || (task === 'edit' && Boolean(screen.ItemPageIsReadOnly)),
    addBatchNavigator: stack,
    // Who looks for a number finds the latest first; where batches have none they follow each other.
    batchList: () => (numbered ? [...screen.added, ...screen.stored] : [...screen.stored, ...screen.added]),
    totalNum: () => thousandths(screen.batchList().reduce((sum, { minUnitCount }) => sum + (Number(minUnitCount) || 0), 0)),
    chooseProduct: () => screen.goProductList(stack),
    load: () => void (screen.batchItem && show(screen.batchItem)),
    addBatch() {
      if (!screen.batchItem) return showAlert('请选择产品;')
      if (screen.state === 'loaded') screen.added[numbered ? 'unshift' : 'push'](begin(screen.batchItem))
    },
    deleteArr: (batch) => void (screen.added = screen.added.filter((each) => each !== batch)),
    save,
  } satisfies Partial<BatchScreen>)

  /** Shows the batches of a product. One whose batches can't be had is not taken over; the one before it stays. */
  async function show(product: BatchedProduct) {
    screen.state = 'loading'
    const reply = await runQuery<Batch[] | null>({
      path: `${path}/queryAll`,
      params: { prodId: product.prodId, acctId: accntItem.acctId },
      refused: () => '系统错误!',
      failed: '系统错误!',
    })
    if (!reply) return void (screen.state = task !== 'new' ? 'failed' : screen.batchItem ? 'loaded' : 'none')
    const mark = task === 'new' && !numbered ? { dataOperationType: 'update' as const } : undefined
    const stored = (reply.result ?? []).map((batch) => ({ ...batch, tempMinUnitCount: batch.minUnitCount, ...mark }))
    Object.assign(screen, { state: 'loaded', batchItem: product, stored, added: [] })
    if (numbered) void askBooks(product.prodId)
  }

  async function askBooks(prodId: string) {
    Object.assign(screen, { stockNum: 0, lastUpdated: '' })
    const reply = await runQuery<unknown, Envelope & { rows?: { todayStock?: Count; lastUpdated?: string }[] }>({
      path: '/qz/kaSaleStorage/querySaleStorage',
      params: { acctId: accntItem.acctId, prodIdLists: [prodId] },
    })
    const [line] = reply?.rows ?? []
    if (line) Object.assign(screen, { stockNum: line.todayStock ?? 0, lastUpdated: line.lastUpdated ?? '' })
  }

  function begin(product: BatchedProduct): Batch {
    const today = getDateForNDay(0)
    const line = { id: getId(), prodId: product.prodId, batchNum: '', dataOperationType: 'new' as const }
    if (place === 'dealerVisit') return { ...line, productDate: '', ...product.units }
    const begun = { ...line, productDate: today, minUnitCount: '0' }
    if (!numbered) return { ...begun, ...product.units }
    const number = { batchNum1: todayInNumber(), batchNum2: batchTwoList[0], batchNum3: '' }
    return { ...begun, ...number, ...(task === 'edit' ? { tempMinUnitCount: '', ...carriedOver(product) } : { tempMinUnitCount: '0' }) }
  }

  function lack(batches: Batch[]): string | undefined {
    if (task === 'new' && !screen.batchItem) return '请添加产品!'
    if (task === 'new' && !batches.length) return '请添加批次!'
    if (numbered) return settleNumbered(batches, task === 'new' ? '请完整填写批次号' : '请补全批次号', task === 'edit')
    return task === 'new' ? faultOfNew(batches) : faultOfStored(batches)
  }

  async function save() {
    const batches = screen.batchList()
    const text = lack(batches)
    if (text) return showAlert(text)
    // Batches that are not there yet would be begun a second time.
    if (screen.state !== 'loaded') return showAlert('系统错误!')
    if (!photosArrived(...batches.map(({ id }) => id))) return
    const { stockNum, lastUpdated } = screen
    const request: ActionRequest =
      task === 'edit'
        ? { path: `${path}/batchUpdate`, body: batches, done: '修改成功!', refused: because('修改失败'), failed: '修改失败' }
        : {
            path: `${path}/insert`,
            body: { ...headOf(accntItem, screen.batchItem!), ...(numbered && { stockNum, lastUpdated }), batchList: batches },
            done: '新建成功!',
            refused: '新建失败:',
            failed: '系统错误！',
          }
    if (await runAction({ ...request, about: screen.stored })) screen.addBack('batch')
  }

  if (task !== 'new') return screen.load()
  on('addProduct', ([product]) => product && void show(chosen(product)))
  // Nothing can be recorded before a product is chosen.
  if (place === 'visit') screen.chooseProduct()
}

/** A product as it was chosen, with its units as batches name them. */
function chosen(product: Product): BatchedProduct {
  const { prodId, prodCode, prodName, abbreviation = '' } = product
  const units = unitsOf(product).slice(0, 2).flatMap(({ id, unitName, transferCount }, at) =>
    Object.entries({ Id: id, Name: unitName, Transfer: transferCount, Count: '0' }).map(([name, value]) => [`unit${at + 1}${name}`, value]))
  return { prodId, prodCode, prodName, abbreviation, units: Object.fromEntries(units) as Partial<Batch> }
}

function headOf({ acctId, acctParentId, acctParentName }: CollectedAt, { prodId, prodCode, prodName, abbreviation }: BatchedProduct): object {
  return {
    id: '', acctId, acctParentId, acctParentName, org_name: root.user.org_name, recordName: root.user.name, explain: '',
    recordTime: getNowDateLong1(), dataSource: 'App', dataOperationType: 'new', prodId, prodCode, prodName, abbreviation, category: '', showmore: true,
  }
}

const CARRIED = [
  'prodName', 'acctAcctId', 'acctAcctName', 'dataDealer', 'dataOwnership', 'orgId', 'acctId', 'basicOrgId', 'basicPostnId', 'recordName',
]

/** What a batch added to those of a product takes over from them. */
const carriedOver = (product: BatchedProduct): object => ({
  ...Object.fromEntries(CARRIED.map((name) => [name, product[name]])),
  recordTime: getNowDateLong1(),
  dataSource: 'App',
})
