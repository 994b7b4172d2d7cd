import { shallowRef, watch } from 'vue'
import { showAlert } from '@/app/alert'
import { ngPromptClick, oneAtATime } from '@/app/guard'
import { getNowDateLong1, isEmpty } from '@/app/helpers'
import { createStack, type PageStack } from '@/app/stack'
import { root, stillOpen } from '@/app/state'
import type { Action } from '@/forms/actions'
import { passes, type Check } from '@/forms/checks'
import type { Rows } from '@/forms/row'
import type { TickRow } from '@/goods/tickPick'
import { pick } from '@/pickers/protocol'
import { runAction } from '@/services/action'
import { getId } from '@/services/ids'
import { pageInfo, queryInto, type PageInfo } from '@/services/page'
import { runQuery } from '@/services/query'
import type { Dashboard } from '../dashboard.controller'
import type { DocumentLine, StockDocument } from './documents'
import { movedQuantity } from './moved'
import type { StockRow } from '../records'

/** Into the van, or out of it. */
export type MoveName = 'take' | 'out'

interface Move {
  storageType: string
  titles: [fresh: string, stored: string]
  /** Where the goods come from, and what the user must choose before he can add some. */
  picker: 'html/carPin/inventory.add.product' | 'html/carPin/car.select.product'
  source(document: StockDocument): string | undefined
  checks: Check<StockDocument>[]
}

const MOVES: Record<MoveName, Move> = {
  take: {
    storageType: 'CAR TAKE', titles: ['新建提货单', '提货单'], picker: 'html/carPin/inventory.add.product', source: ({ warehouseId }) => warehouseId, checks: [],
  },
  out: {
    storageType: 'CAR OUT', titles: ['新建交货申请', '车销交货单'], picker: 'html/carPin/car.select.product', source: ({ carId }) => carId,
    checks: [{ field: 'storageType', text: '请选择仓库类型' }],
  },
}

type Status = 'New' | 'Refer' | 'CANCEL' | 'CONFIRM' | 'REFUSE'

export interface DocumentScreen extends Pick<Dashboard, 'applyItem' | 'carPinNavigator' | 'currentSelectCarInfo' | 'queryInventory' | 'vanEdition'> {
  inventoryTransactionItemTitle: string
  stockHistoryItemPageInfo: StockDocument & { invTransferItem: DocumentLine[] }
  /** The question for its lines. */
  stockHistoryItemPageLineInfo: PageInfo<DocumentLine>
  documentStack: PageStack
  documentRows: Rows<StockDocument>
  /** The lines that are still to be moved. */
  shownLines(): DocumentLine[]
  isEditable(): boolean
  actions(): Action[]
  delete(line: DocumentLine): void
  backToList(): void
}

const FAILED = '系统错误！'

function freshDocument(van: Dashboard['currentSelectCarInfo'], storageType: string): StockDocument & { invTransferItem: DocumentLine[] } {
  return {
    id: getId(), storageCode: '', storageType, storageStatus: 'New', carId: van?.id ?? '', carNumber: van?.carNumber ?? '', carCode: van?.carCode ?? '',
    carName: van?.warehouseName ?? '', acctId: van?.acctId ?? '', acctName: van?.acctName ?? '', ownerName: root.user.name, warehouseId: '', warehouseName: '',
    outWarehouseId: '', outWarehouseName: '', inWarehouseId: '', inWarehouseName: '', expTradingTime: getNowDateLong1(), explain: '', reason: '',
    dataDealer: van?.acctId ?? '', dataOwnership: 'APP', dataOperationType: 'new', isInventoryCheck: '', invTransferItem: [],
  }
}

/** A line with so much of a product in it. */
const freshLine = (headId: string, row: StockRow | TickRow, counts: { big: unknown; small: unknown }): DocumentLine => {
  const isStock = 'maxUnit' in row
  const [bigNum, smallNum] = [Number(counts.big) || 0, Number(counts.small) || 0]
  return {
    id: getId(), headId, prodId: row.prodId, prodCode: row.prodCode ?? '', prodName: row.prodName ?? '', dataOperationType: 'new', addFlag: true,
    bigNum, adjustBigNum: bigNum, smallNum, adjustSmallNum: smallNum,
    bigUnit: (isStock ? row.maxUnit : row.prodUnit) ?? '', smallUnit: (isStock ? row.minUnit : row.prodSubUnit) ?? '',
    bigTransfer: Number(isStock ? row.maxTransferCount : row.transfer), smallTransfer: Number(isStock ? row.minTransferCount : row.subTransfer),
    minNum: 0, adjustMinNum: 0, ...((stock) => (stock === undefined ? {} : { stockNum: stock }))(isStock ? row.totalNum : row.stockNum), comments: '',
  }
}

/** A document that moves goods between a warehouse and a van: the driver writes it, the dealer's administrator decides. */
export function documentController(screen: DocumentScreen, name: MoveName): void {
  const move = MOVES[name]
  const { applyItem, vanEdition, carPinNavigator: below, queryInventory, currentSelectCarInfo: van } = screen
  const { isDriver } = vanEdition
  const isStored = Boolean(applyItem)
  const stack = (screen.documentStack = createStack())
  const isOpen = stillOpen()
  Object.assign(screen, {
    stockHistoryItemPageInfo: applyItem ? { ...applyItem, invTransferItem: [] } : freshDocument(van, move.storageType),
    stockHistoryItemPageLineInfo: pageInfo(''),
    inventoryTransactionItemTitle: move.titles[applyItem ? 1 : 0],
  })
  const document = () => screen.stockHistoryItemPageInfo
  const hasLines = shallowRef(!applyItem)

  screen.backToList = () => {
    below.popPage()
    queryInventory()
  }
  screen.shownLines = () => document().invTransferItem.filter(({ dataOperationType }) => !isDriver || dataOperationType !== 'del')
  screen.isEditable = () => isDriver && hasLines.value && document().storageStatus === 'New'

  /** Reads a stored document with its lines; nothing can be changed before both are there. */
  async function initData() {
    hasLines.value = false
    const reply = await runQuery<StockDocument>({ path: '/qz/invTransfer/queryById', params: { id: applyItem!.id }, refused: '请求失败', failed: FAILED })
    if (!isOpen()) return
    if (!reply) return screen.backToList()
    const ofVan = isDriver && !isEmpty(van?.acctId) ? { acctId: van!.acctId!, acctName: van!.acctName } : {}
    screen.stockHistoryItemPageInfo = { ...reply.result, ...(isDriver && { dataOperationType: 'old' }), ...ofVan, invTransferItem: [] }
    initItemData()
  }
  function initItemData() {
    const { id: headId, storageType } = document()
    queryInto(screen, 'stockHistoryItemPageLineInfo', pageInfo<DocumentLine>('/qz/invTransferItem/queryAll', { headId, storageType }), ({ list }) => {
      document().invTransferItem = list.map((line) => ({ ...line, addFlag: false }))
      hasLines.value = true
    })
  }

  /** What is given back is, to begin with, all that is on the van. */
  async function takeStock() {
    const reply = await runQuery<StockRow[]>({
      path: '/qz/carStock/queryAll', params: { headId: van?.id }, refused: '请求失败:', failed: '请求异常', name: 'stock to return',
    })
    if (!reply || !isOpen()) return
    const known = new Set(document().invTransferItem.map(({ prodId }) => prodId))
    for (const row of reply.result) {
      if (row.totalNum && !known.has(row.prodId)) document().invTransferItem.push(freshLine(document().id, row, { big: row.maxUnitNum, small: row.minUnitNum }))
    }
  }
  if (applyItem) void initData()
  else if (name === 'out') void takeStock()
  // What another warehouse has is not what this one had.
  else watch(() => document().warehouseId, () => (document().invTransferItem = []))

  async function selectWarehouse() {
    const { acctId, warehouseId } = document()
    if (isEmpty(acctId)) return showAlert('请选择经销商')
    const warehouse = await pick('warehouse.pick', stack, {
      currentSelectwarehouse: warehouseId, pickParams: { id: acctId!, inventoryType: 'Dealer Fixed Werehouse', status: 'In Use' },
    })
    if (warehouse) Object.assign(document(), { warehouseId: warehouse.id, warehouseName: warehouse.warehouseName })
  }

  async function goProductList() {
    const source = move.source(document())
    if (isEmpty(source)) return showAlert('请选择仓库！')
    const lines = screen.shownLines().map(({ prodId, bigNum, smallNum }) => ({ prodId, prodNum: bigNum, prodSubNum: smallNum }))
    const picked = await pick(move.picker, stack, {}, { dotId: '', headId: source!, lines })
    for (const row of picked ?? []) {
      const line = document().invTransferItem.findLast(({ prodId }) => prodId === row.prodId)
      const [bigNum, smallNum] = [row.prodNum, row.prodSubNum]
      if (!line) document().invTransferItem.push(freshLine(document().id, row, { big: bigNum, small: smallNum }))
      // Taken off before, it is wanted again.
      else Object.assign(line, { bigNum, adjustBigNum: bigNum, smallNum, adjustSmallNum: smallNum, dataOperationType: line.addFlag ? 'new' : undefined })
    }
  }

  screen.delete = (line) => {
    if (!line.addFlag) return void Object.assign(line, { adjustBigNum: 0, adjustSmallNum: 0, dataOperationType: 'del' })
    document().invTransferItem = document().invTransferItem.filter((each) => each !== line)
  }

  const checks: Check<StockDocument>[] = [
    ...move.checks,
    ...(isDriver ? [{ field: 'warehouseName', wrong: ({ warehouseId }: StockDocument) => isEmpty(warehouseId), text: '请选择仓库' } as const] : []),
    { field: 'expTradingTime', text: '请选择时间' },
    { wrong: ({ invTransferItem }) => !invTransferItem?.length, text: '请添加产品' },
    { wrong: ({ invTransferItem = [] }) => invTransferItem.some((line) => !movedQuantity(line)), text: '添加产品数量不能为0；' },
  ]

  /** The lines as they are sent, with their quantities. */
  const counted = (): DocumentLine[] =>
    document().invTransferItem.map((line) => {
      const minNum = movedQuantity(line)
      return {
        ...line, ...(isStored && { adjustBigNum: line.bigNum, adjustSmallNum: line.smallNum }), minNum, adjustMinNum: minNum,
        ...(!isDriver && { transferMinNum: minNum }),
      }
    })

  /** Where a new document's goods come from and go to. */
  function ends({ warehouseId, warehouseName, carId, carName }: StockDocument) {
    const [warehouse, onVan] = [[warehouseId, warehouseName], [carId, carName]]
    const [out, into] = name === 'take' ? [warehouse, onVan] : [onVan, warehouse]
    return { outWarehouseId: out[0], outWarehouseName: out[1], inWarehouseId: into[0], inWarehouseName: into[1] }
  }

  const send = oneAtATime(async (status: Status, reason?: string) => {
    if (!passes(document(), checks)) return
    const path = status === 'CONFIRM' ? 'invHeadAndItemUpsert' : isStored ? 'updateBill' : 'insert'
    let isRefused = false
    const reply = await runAction({
      path: `/qz/invTransfer/${path}`,
      // A copy: until the server agrees the document stays what it is.
      body: {
        ...document(), ...(!isStored && ends(document())), ...(reason !== undefined && { reason }), isInventoryCheck: '', storageStatus: status, invTransferItem: counted(),
      },
      refused: (message) => ((isRefused = true), `操作失败:${message}`),
      failed: FAILED,
    })
    if (reply) {
      screen.backToList()
      return showAlert('操作成功!')
    }
    // Somebody else may have been quicker.
    if (isRefused && (!isDriver || status === 'CANCEL')) await initData()
  })

  function refuse() {
    void ngPromptClick('请输入拒绝理由', (reason) => (reason === '' ? showAlert('请填写拒绝理由') : send('REFUSE', reason)))
  }

  screen.actions = () => {
    const { storageStatus } = document()
    if (screen.stockHistoryItemPageLineInfo.hasFailed) return [{ text: '重新加载', run: initItemData, always: true }]
    if (storageStatus === 'New' && isDriver) {
      return [{ text: '添加产品', run: goProductList }, { text: '保存', run: () => send('New') }, { text: '提交', run: () => send('Refer') }]
    }
    if (storageStatus !== 'Refer' || !hasLines.value) return []
    return isDriver
      ? [{ text: '撤回', run: () => send('CANCEL'), always: true }]
      : [{ text: '拒绝', run: refuse, always: true }, { text: '确认', run: () => send('CONFIRM', ''), always: true }]
  }

  const isFixed = isStored || !isDriver
  screen.documentRows = [
    { title: '基本信息', fold: 'open' },
    { kind: 'show', name: 'storageCode', label: '库存交易编码', visible: !isDriver },
    { kind: 'show', name: 'carNumber', label: '车牌号' },
    { kind: 'show', name: 'ownerName', label: '负责人' },
    { kind: 'show', name: 'acctName', label: '所属经销商' },
    { kind: 'show', name: 'storageType', label: '库存交易类型', lovType: 'QZ_WH_DEAL_TYPE' },
    { kind: 'pick', name: 'warehouseName', label: '移库仓库', pick: selectWarehouse, placeholder: '请选择', required: !isFixed, readOnly: isFixed },
    {
      kind: 'date', name: 'expTradingTime', label: '期望移库日期', dateType: 'datetime2', min: true, xday: true, placeholder: '请选择',
      required: () => screen.isEditable(),
    },
  ]
}
