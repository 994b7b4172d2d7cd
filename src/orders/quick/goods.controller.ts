import { toRaw, watch } from 'vue'
import { closeKeypad, isTyped } from '@/components/Keypad'
import type { GoodsClass } from '@/goods/goodsClass'
import { LINE_FIELDS, settle } from '@/goods/keypadPick'
import type { DirectLine } from '@/goods/orderLines'
import { productFigures, type ProductFigures } from '@/goods/productFigures'
import { isNone } from '@/goods/quantities'
import { inOrder } from '@/goods/shortNames'
import { pageInfo, queryInto, type PageInfo } from '@/services/page'
import { gifts, goods } from '../direct/pickers'
import { isGift } from '../direct/rules'
import type { QuickOrder } from './order.controller'

/** The goods of a store by order type. Each type keeps its counts while the others are looked at. */
export interface QuickGoods {
  orderProdPageInfo: PageInfo<DirectLine>
  prodTypeInfo: GoodsClass
  /** Those of the type and the classes chosen. */
  lines(): DirectLine[]
  /** How many of them have a count: 2/20. */
  orderProdCount(): string
  prodItemInfo(): ProductFigures
  selectProdItem(line: DirectLine): void
  initData(): void
  saveProd(): void
}

/** A row as a line of its own: what the server sent beside the goods stays behind. */
const lineOf = (row: DirectLine): DirectLine =>
  Object.fromEntries([...LINE_FIELDS, 'prodNum', 'prodSubNum'].map((name) => [name, row[name as keyof DirectLine] ?? ''])) as unknown as DirectLine

export function quickRecordProdListController(screen: QuickGoods & QuickOrder): void {
  const order = screen.orderItem
  const figures = productFigures(order.acctId)
  let selected: DirectLine | undefined
  const release = () => {
    if (selected) settle(selected)
    selected = undefined
  }

  screen.prodTypeInfo = { descLogisBill: '', descTypeBill: '' }
  screen.initData = () => {
    closeKeypad()
    const { orderType } = order
    const kind = isGift(order) ? gifts : goods
    const query = pageInfo<DirectLine>(kind.path, { ...kind.params(order), ...screen.prodTypeInfo })
    queryInto(screen, 'orderProdPageInfo', query, ({ list }) => {
      // What was typed for a type stays, however often its goods are asked for.
      if (screen.fastList.some((entry) => entry.orderType === orderType)) return
      const lines = toRaw(list).map((row) => lineOf({ ...row, ...kind.read(row as never), prodId: row.prodId }))
      screen.fastList.push({ orderType, orderItemList: inOrder(lines) })
    })
  }

  screen.lines = () => {
    const { descLogisBill, descTypeBill } = screen.prodTypeInfo
    const all = screen.fastList.find(({ orderType }) => orderType === order.orderType)?.orderItemList ?? []
    if (!descLogisBill) return all
    return all.filter((line) => line.descLogisBill === descLogisBill && (!descTypeBill || line.descTypeBill === descTypeBill))
  }
  screen.orderProdCount = () => {
    const lines = screen.lines()
    return `${lines.filter((line) => !isNone(line)).length}/${lines.length}`
  }
  screen.prodItemInfo = () => figures.shown.of

  screen.selectProdItem = (line) => {
    if (!line.prodId || line === selected) return
    // The keys must not go on writing into counts that are settled.
    if (!isTyped(line, 'prodNum') && !isTyped(line, 'prodSubNum')) closeKeypad()
    release()
    selected = line
    void figures.ask(line.prodId)
  }
  watch(() => order.orderType, () => {
    release()
    screen.initData()
  })
  screen.saveProd = () => {
    release()
    void screen.saveOrder()
  }
  screen.initData()
}
