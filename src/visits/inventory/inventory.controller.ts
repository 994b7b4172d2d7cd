import { onScopeDispose, watchEffect } from 'vue'
import { showAlert } from '@/app/alert'
import { getNowDateShort, isEmpty } from '@/app/helpers'
import { createStack, type PageStack } from '@/app/stack'
import { takeProducts, type ProductLine } from '@/goods/productLines'
import { pick } from '@/pickers/protocol'
import { totalOf } from '@/pickers/quantities'
import { runAction } from '@/services/action'
import { pageInfo, queryNextPageInfo, queryInto, type PageInfo } from '@/services/page'

interface InventoryLine extends ProductLine {
  inventoryId: string
}

/** What a customer holds of the firm's products, as it was found on a visit. */
export interface InventoryRecord {
  /** The visit's. */
  id: string
  acctNo?: string
  inventoryDt?: string
  prodList?: InventoryLine[]
  inventoryTotalAmount?: number
}

/** What the page is opened with. */
export interface InventoryAt {
  inventoryDetail: InventoryRecord
  visitDetailItem: { acctName?: string }
}

export interface InventoryStep {
  inventoryDetail: InventoryRecord
  inventoryDetailNavigator: PageStack
  addProducts(): Promise<void>
  doRemoveItem(prodId: string): void
  insertOrUpdateInventory(): Promise<void>
  showHistory(): void
}

export function inventoryController(screen: InventoryStep & { pageData: InventoryAt }): void {
  const stack = createStack()
  screen.inventoryDetail = screen.pageData.inventoryDetail
  const record = screen.inventoryDetail
  record.inventoryDt = getNowDateShort()
  watchEffect(() => void (record.inventoryTotalAmount = totalOf(record.prodList ?? [])), { flush: 'sync' })

  const clear = () => void Object.assign(record, { prodList: [], inventoryTotalAmount: 0 })
  // The record is the opener's: what was not saved must not lie there the next time.
  onScopeDispose(clear)

  Object.assign(screen, {
    inventoryDetailNavigator: stack,
    async addProducts() {
      const chosen = await pick('product.more.pick', stack, { pickListParamAccountId: null, currentSelectProdList: record.prodList })
      if (!chosen) return
      record.prodList ??= []
      takeProducts(record.prodList, chosen, { inventoryId: record.id })
    },
    doRemoveItem(prodId) {
      const at = record.prodList?.findIndex((line) => line.prodId === prodId) ?? -1
      if (at >= 0) record.prodList!.splice(at, 1)
    },
    async insertOrUpdateInventory() {
      if (isEmpty(record.prodList)) return showAlert('请补充产品信息')
      const { id: visitId, acctNo: accntNo, inventoryDt, prodList } = record
      const saved = await runAction({
        path: '/mobile/inventory/upsert',
        about: record,
        body: { visitId, accntNo, inventoryDt, prodList },
        done: '保存成功!',
        refused: '保存失败:',
        failed: '系统错误！',
      })
      if (saved) clear()
    },
    showHistory: () => stack.pushPage('html/inventory/inventory.history'),
  } satisfies Partial<InventoryStep>)
}

/** A count that was saved before. */
interface SavedInventory {
  id?: string
  inventoryDt?: string
  prodList?: Pick<InventoryLine, 'prodName' | 'qty'>[]
}

interface InventoryHistory {
  saved: PageInfo<SavedInventory>
  load(): void
  searchMore(): void
}

export function inventoryHistoryController(screen: InventoryHistory & Pick<InventoryStep, 'inventoryDetail'>): void {
  const { id: visitId } = screen.inventoryDetail
  screen.load = () => queryInto(screen, 'saved', pageInfo('/mobile/inventory/queryByExamplePage', { visitId, security: 'my' }))
  screen.searchMore = () => void (screen.saved = queryNextPageInfo(screen.saved))
  screen.load()
}
