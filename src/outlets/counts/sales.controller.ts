import { showAlert } from '@/app/alert'
import { on } from '@/app/events'
import { getDateForNDay, isEmpty, timeText } from '@/app/helpers'
import { createStack, type PageStack } from '@/app/stack'
import { root, type PageData } from '@/app/state'
import { isCounted, type GoodsLine, type UnitCounts } from '@/goods/lines'
import { unitField, unitsOf, type Product } from '@/goods/products'
import type { AtAccount, CollectingOpener, OfRecord } from '@/records/collecting'
import { because, runAction } from '@/services/action'
import { getId } from '@/services/ids'
import { pageInfo, queryWholeList, type PageInfo } from '@/services/page'

/** What an outlet sold in a period. */
export interface Sales {
  startDate: string
  endDate: string
  remark: string
}

/** How much it sold of a product, in its two units. */
interface SalesLine extends GoodsLine, UnitCounts {
  prodId: string
}

/** Whether sales can be sent; tells the user what is missing. */
function isReady({ startDate, endDate }: Sales, lines: SalesLine[], wrong: string, linesFirst: boolean): boolean {
  const uncounted = lines.find((line) => !isCounted(line))
  const ofLines = uncounted && `${uncounted.prodCode ?? ''}${wrong}`
  const ofDates = isEmpty(startDate) ? '请选择开始时间' : isEmpty(endDate) ? '请选择结束时间' : undefined
  const lack = linesFirst ? (ofLines ?? ofDates) : (ofDates ?? ofLines)
  if (lack) showAlert(lack)
  return !lack
}

export interface NewSales extends CollectingOpener, PageData<AtAccount> {
  saleVolume: Sales
  prodList: (SalesLine & { product: Product })[]
  addSalesNavigator: PageStack
  deleteProd(line: SalesLine): void
  addSave(): Promise<void>
}

export function newSalesController(screen: NewSales): void {
  const { acctId, acctParentId, acctParentName } = screen.pageData.accntItem
  const { appId, org_name, name: submitUser } = root.user
  const today = getDateForNDay(0)
  const head = { id: getId(), acctId, acctParentId, acctParentName, org_name, submitUser, dataOperationType: 'new' }

  Object.assign(screen, {
    saleVolume: { startDate: today, endDate: today, remark: '' },
    prodList: [],
    addSalesNavigator: createStack(),
    deleteProd: (line) => void (screen.prodList = screen.prodList.filter((each) => each !== line)),
    async addSave() {
      const { saleVolume, prodList } = screen
      if (!prodList.length) return showAlert('请添加产品!')
      if (!isReady(saleVolume, prodList, '数据输入错误', true)) return
      if (saleVolume.startDate > saleVolume.endDate) return showAlert('开始时间不能大于结束时间')
      const saved = await runAction({
        path: appId === 'qz' ? '/qz/saleVolume/insert' : '/qz/kaSaleVolume/insert',
        body: { ...head, ...saleVolume, showmore: true, prodList: prodList.map(soldProduct) },
        done: '提交成功',
        refused: () => '提交失败，请重新提交',
        failed: '提交失败，系统错误，请联系管理员',
      })
      if (saved) screen.addBack('sales')
    },
  } satisfies Partial<NewSales>)

  on('addProduct', (products) => {
    const known = new Set(screen.prodList.map(({ prodId }) => prodId))
    screen.prodList.push(...products.filter(({ prodId }) => !known.has(prodId)).map(toLine))
  })
}

function toLine(product: Product): SalesLine & { product: Product } {
  const { prodId, prodCode, prodName } = product
  const [big, small] = unitsOf(product)
  return { product, prodId, prodCode, prodName, unit1Name: big?.unitName, unit1Count: '', unit2Name: small?.unitName, unit2Count: '' }
}

/** The product as it was chosen, with a count in each of its units. */
function soldProduct({ product, unit1Count, unit2Count }: SalesLine & { product: Product }): object {
  const counts = [unit1Count, unit2Count]
  // The server writes a tenth of a second behind the time and doesn't read it.
  const units = unitsOf(product).map(({ created, ...unit }, at) => ({ ...unit, created: created && timeText(created), unitCount: counts[at] }))
  return { ...product, [unitField()]: units }
}

/** The sales of one period, as their list shows them. */
export interface SalesGroup extends Sales {
  uniqueVolumeId: string
  submitterName?: string
}

export interface StoredSales extends CollectingOpener, PageData<OfRecord<SalesGroup>> {
  salesItemPageInfo: SalesGroup
  salesDetailPageInfo: PageInfo<SalesLine>
  ItemPageIsReadOnly: boolean
  load(): void
  save(): Promise<void>
}

export function storedSalesController(screen: StoredSales): void {
  const { uniqueVolumeId } = screen.pageData.record
  Object.assign(screen, {
    salesItemPageInfo: { ...screen.pageData.record },
    salesDetailPageInfo: pageInfo('/qz/saleVolume/queryByExamplePage', { uniqueVolumeId }),
    ItemPageIsReadOnly: Boolean(screen.ItemPageIsReadOnly),
    load: () => queryWholeList(screen.salesDetailPageInfo, (lines) => void (screen.salesDetailPageInfo = lines)),
    async save() {
      const { salesItemPageInfo: sales, salesDetailPageInfo: lines } = screen
      // A part of the lines would be saved for the whole.
      if (lines.hasFailed || lines.isLoadingFlag || lines.count.endsWith('+')) return showAlert('系统错误！')
      if (!isReady(sales, lines.list, '数据错误', false)) return
      const saved = await runAction({
        path: '/qz/saleVolume/batchUpdate',
        about: uniqueVolumeId,
        body: lines.list.map((line) => ({ ...line, remark: sales.remark })),
        done: '修改成功!',
        refused: because('修改失败'),
        failed: '修改失败',
      })
      if (saved) screen.addBack('sales')
    },
  } satisfies Partial<StoredSales>)
  screen.load()
}
