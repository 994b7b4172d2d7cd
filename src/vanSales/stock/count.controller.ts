import { showAlert } from '@/app/alert'
import { oneAtATime } from '@/app/guard'
import { getNowDateLong1 } from '@/app/helpers'
import { createStack, type PageStack } from '@/app/stack'
import { stillOpen } from '@/app/state'
import { isWhole, type Count } from '@/goods/counts'
import { quantity } from '@/goods/quantities'
import { pick } from '@/pickers/protocol'
import { runAction } from '@/services/action'
import { getId } from '@/services/ids'
import { pageInfo, queryInto, type PageInfo } from '@/services/page'
import type { Dashboard } from '../dashboard.controller'
import type { DocumentLine } from './documents'
import type { StockRow } from '../records'

/** A product on the van. `stock` is its row in the books; what they don't have gets one. */
export interface CountLine extends DocumentLine {
  stock: Pick<StockRow, 'id' | 'countId'>
}

export interface StockCount extends Pick<Dashboard, 'carPinNavigator' | 'currentSelectCarInfo' | 'queryInventory'> {
  carPinPageInfo: {
    id: string
    carId: string
    storageType: 'CHECK'
    ownerName: string
    carNumber: string
    expTradingTime: string
    isInventoryCheck: 'Y'
    invTransferItem: CountLine[]
  }
  /** The question for what the books say is on board; nothing can be submitted before it is answered. */
  stockPageInfo: PageInfo<StockRow>
  hasStock: boolean
  countStack: PageStack
  /** Still counted: what was taken off is gone from the van. */
  shownLines(): CountLine[]
  loadStock(): void
  addProduct(): Promise<void>
  remove(line: CountLine): void
  submit(): Promise<void>
}

const total = (line: CountLine, prodNum: Count, prodSubNum: Count) =>
  quantity({ prodNum, transfer: line.bigTransfer, prodSubNum, subTransfer: line.smallTransfer })

const counted = (line: CountLine) => total(line, line.adjustBigNum, line.adjustSmallNum)
const recorded = (line: CountLine) => total(line, line.bigNum, line.smallNum)

/** What the books are to say of a product now. By the former count the server knows whether another one has been made since. */
function stockEntry(line: CountLine, headId: string): object {
  const { stock, prodId, addFlag = false } = line
  const totalNum = counted(line)
  return { ...stock, headId, prodId, addFlag, totalNum, dataOperationType: !totalNum ? 'update' : addFlag ? 'new' : 'old' }
}

/** Counts what is on the van. It lives on its screen until it is submitted. */
export function stockCountController(screen: StockCount): void {
  const { carPinNavigator: below, queryInventory } = screen
  const van = screen.currentSelectCarInfo!
  const stack = (screen.countStack = createStack())
  const isOpen = stillOpen()
  screen.carPinPageInfo = {
    id: getId(), carId: van.id, storageType: 'CHECK', ownerName: van.ownerName ?? '', carNumber: van.carNumber, expTradingTime: getNowDateLong1(),
    isInventoryCheck: 'Y', invTransferItem: [],
  }
  const document = screen.carPinPageInfo
  const fresh = { headId: document.id, dataOperationType: 'new', minNum: 0, adjustMinNum: 0, comments: '' }
  /** Products that were corrected by a count without an answer. */
  const mayBeThere = new Set<string>()
  screen.hasStock = false

  screen.loadStock = () => {
    queryInto(screen, 'stockPageInfo', pageInfo<StockRow>('/qz/carStock/queryAll', { headId: van.id }), ({ list }) => {
      if (!isOpen() || screen.hasStock) return
      screen.hasStock = true
      // What the driver has found while the books could not be had.
      const found = new Map(document.invTransferItem.map((line) => [line.prodId, line]))
      const stocked = list.map((row) => {
        const [bigNum, smallNum] = [row.maxUnitNum || 0, row.minUnitNum || 0]
        const { id, countId } = row
        const { adjustBigNum = bigNum, adjustSmallNum = smallNum, comments = '' } = found.get(row.prodId) ?? {}
        found.delete(row.prodId)
        return {
          ...fresh, id: getId(), stock: { id, countId }, prodId: row.prodId, prodName: row.prodName, bigNum, smallNum, adjustBigNum, adjustSmallNum, comments,
          bigUnit: row.maxUnit, smallUnit: row.minUnit, bigTransfer: row.maxTransferCount, smallTransfer: row.minTransferCount,
        }
      })
      document.invTransferItem = [...stocked, ...found.values()]
    })
  }
  screen.loadStock()
  screen.shownLines = () => document.invTransferItem.filter(({ dataOperationType }) => dataOperationType !== 'del')

  screen.addProduct = async () => {
    const lines = screen.shownLines().map(({ prodId, adjustBigNum, adjustSmallNum }) => ({ prodId, prodNum: adjustBigNum, prodSubNum: adjustSmallNum }))
    const picked = await pick('html/carPin/vehicle.add.product', stack, {}, { dotId: van.acctId ?? '', headId: van.acctId ?? '', lines })
    for (const row of picked ?? []) {
      const counts = { adjustBigNum: Number(row.prodNum) || 0, adjustSmallNum: Number(row.prodSubNum) || 0 }
      const line = document.invTransferItem.find(({ prodId }) => prodId === row.prodId)
      // Taken off before, it was found after all.
      if (line) Object.assign(line, counts, { dataOperationType: 'new' })
      else {
        document.invTransferItem.push({
          ...fresh, ...counts, id: getId(), stock: { id: getId() }, addFlag: true, prodId: row.prodId, prodName: row.prodName ?? '', bigNum: 0, smallNum: 0,
          bigUnit: row.prodUnit ?? '', smallUnit: row.prodSubUnit ?? '', bigTransfer: Number(row.transfer), smallTransfer: Number(row.subTransfer),
        })
      }
    }
  }

  screen.remove = (line) => {
    if (line.addFlag && !mayBeThere.has(line.prodId)) document.invTransferItem = document.invTransferItem.filter((each) => each !== line)
    else Object.assign(line, { adjustBigNum: 0, adjustSmallNum: 0, dataOperationType: 'del' })
  }

  screen.submit = oneAtATime(async () => {
    const lines = document.invTransferItem
    // Without the books every product found would become a second row in them.
    if (!screen.hasStock) return showAlert('库存加载失败，请重新加载后再提交')
    if (!lines.length) return showAlert('请选择产品!')
    if (!lines.every((line) => isWhole(line.adjustBigNum) && isWhole(line.adjustSmallNum))) return showAlert('实际数量输入错误!')
    const changed = lines.filter((line) => counted(line) !== recorded(line) || mayBeThere.has(line.prodId))
    if (!changed.length) return showAlert('没有修改数据！')
    const body = {
      ...document,
      invTransferItem: changed.map(({ stock: _, ...line }) => {
        const [adjustMinNum, minNum] = [counted(line as CountLine), recorded(line as CountLine)]
        return { ...line, minNum, adjustMinNum, transferMinNum: adjustMinNum - minNum }
      }),
      // A product that the books don't have and that isn't there is none of theirs.
      carStock: lines.filter((line) => !line.addFlag || changed.includes(line)).map((line) => stockEntry(line, van.id)),
    }
    const unsure = () => changed.forEach(({ prodId }) => mayBeThere.add(prodId))
    if (!(await runAction({ path: '/qz/invTransfer/insert', body, done: '提交成功!', refused: '新建失败:', failed: '系统错误！', unsure }))) return
    below.popPage()
    queryInventory()
  })
}
