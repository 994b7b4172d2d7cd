import { isBlank } from '../../body.ts'
import type { Call } from '../../call.ts'
import { refuse } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import { cents } from '../../goods.ts'
import { accountsOf, inPeriod, openAmounts, receivable } from '../../receivables.ts'
import { mayChange } from '../../rights.ts'
import { nextNumber, save } from '../../saving.ts'
import { accountOwner } from '../../scope.ts'
import { page, reaches, select, type Selection } from '../../selection.ts'
import type { Row } from '../../store.ts'
import { OF_DEALER, stockOf, warehouseOf } from '../../vanStock.ts'
import { VAN_ORDER } from './vanSales.ts'

// The dealer's money and goods: what outlets owe him, what they paid, what he has in stock and has sold.

const outletOf = (id: unknown, call: Call): Row => {
  const outlet = call.store.get('account', id)
  return outlet && reaches(accountOwner, call)(outlet) ? outlet : refuse('网点不存在或无权查看')
}

/** Who owes most comes first. */
const receivables = (call: Call) => {
  const accounts = accountsOf(call)
  const outlets: Selection = {
    kind: 'account', scope: accountOwner, where: ({ acctType }) => String(acctType).endsWith('Store'), filters: { parentAcctId: 'acctParentId' },
    search: ['acctName', 'acctCode', 'address'], sort: 'acctCode',
  }
  return select(outlets, call).map((outlet) => receivable(outlet, accounts)).sort((one, other) => other.oweAmount - one.oweAmount)
}

function sums(call: Call) {
  const rows = receivables(call)
  const of = (field: 'receivabelAmount' | 'receivedAmount' | 'oweAmount') => cents(rows.reduce((total, row) => total + row[field], 0))
  return { receivabelAmount: of('receivabelAmount'), receivedAmount: of('receivedAmount'), oweAmount: of('oweAmount') }
}

const soldTo = (call: Call) =>
  openAmounts(call, outletOf(call.params.dotId, call).id)
    .filter((order) => inPeriod(order, call) && (call.params.isArrearsFlag !== 'true' || order.uncheckedCash !== 0))
    .reverse()

/** Whoever may see the order or the outlet may see what was paid. */
const isVisible = ({ orderId, storeId }: Row, call: Call): boolean => {
  const [order, outlet] = [call.store.get('vanOrder', orderId), call.store.get('account', storeId)]
  return Boolean((order && reaches(VAN_ORDER.scope, call)(order)) || (outlet && reaches(accountOwner, call)(outlet)))
}

/** A receipt with the names that its voucher shows. */
const complete = (row: Row, { store }: Call): Row => {
  const outlet = store.get('account', row.storeId)
  return { ...row, dealerName: row.dealerName || outlet?.acctParentName, payeeName: row.payeeName || store.get('emp', row.createdBy)?.name, comments: row.comments ?? '' }
}

/** The outlet and the dealer of a receipt are those of its order, or of the outlet that was named; an order has one at the most. */
function saveReceipt(call: Call): Row {
  const { body: sent, store } = call
  const order = sent.orderId ? store.get('vanOrder', sent.orderId) : undefined
  if (sent.orderId && (!order || !mayChange(order, VAN_ORDER.scope, call))) return refuse('订单不存在或无权收款')
  const old = order ? store.find('receipt', (row) => row.orderId === order.id) : store.get('receipt', sent.id)
  if (old && !isVisible(old, call)) refuse('无权修改该收款')
  if (old) return ['receiptAmount', 'payAmount'].every((field) => Number(old[field]) === Number(sent[field])) ? old : refuse('该收款已存在，金额未修改')
  if (Number.isNaN(Number(sent.receiptAmount)) || Number.isNaN(Number(sent.payAmount))) refuse('请输入正确的金额')
  // An outlet that is gone has still paid.
  const outlet: Row = order ? (
    store.get('account', order.dotId) ?? { id: String(order.dotId), acctName: order.dotName, address: order.address, acctParentName: order.acctName }
  ) : outletOf(sent.storeId, call)
  const { id: storeId, acctName: storeName, address: storeAddr, acctParentName: dealerName } = outlet
  const dealerId = order?.acctId ?? outlet.acctParentId
  // What the phone calls them doesn't count: the outlet of a van's order may be a colleague's.
  return save({ ...sent, storeId: '', dealerId: '' }, {
    kind: 'receipt', scope: isVisible,
    check: (row, _call, other) => void Object.assign(other ? refuse('该收款已存在') : row, {
      storeId, storeName, storeAddr, dealerId, dealerName, receiptNo: nextNumber('SK', 'receipt', 'receiptNo', call),
    }),
  }, call)
}

/** Warehouses and vans of the dealer. */
const storages = (call: Call) =>
  select({ kind: 'carInfo', scope: OF_DEALER, search: ['warehouseName', 'carNumber'], sort: 'id' }, call)
    .map((row) => ({ ...row, prodCount: call.store.list('carStock').filter(({ headId, totalNum }) => headId === row.id && Number(totalNum) > 0).length }))

const inBoth = (total: number, { maxUnit, maxTransferCount, minUnit, minTransferCount }: Row) => {
  const [big, small] = [Number(maxTransferCount) || 1, Number(minTransferCount) || 1]
  return { bigNum: Math.trunc(total / big), bigUnit: maxUnit, smallNum: Math.trunc((total % big) / small), smallUnit: minUnit }
}

/** What a warehouse has of each product: what it may still give away, and what others have asked for. */
function storedProducts(call: Call) {
  const { store, params } = call
  const warehouse = warehouseOf(params.id, call)
  const leaving = new Set(store.list('stockDocument').filter((row) => row.storageStatus === 'Refer' && row.outWarehouseId === warehouse.id).map(({ id }) => id))
  const promised = (prodId: unknown) =>
    store.list('stockDocumentItem').reduce((all, line) => all + (leaving.has(String(line.headId)) && line.prodId === prodId ? Number(line.transferMinNum) || 0 : 0), 0)
  const rows = store.list('carStock').filter(({ headId }) => headId === warehouse.id).map((row) => {
    const asked = Math.min(promised(row.prodId), Number(row.totalNum))
    const balanceList = [{ balanceName: '可用库存', ...inBoth(Number(row.totalNum) - asked, row) }, { balanceName: '待出库', ...inBoth(asked, row) }]
    return { id: row.id, prodCode: row.prodCode, prodName: row.prodName, balanceList }
  })
  return page(rows, {}, call)
}

/** Every product that was moved or counted, the latest first. */
function transactions(call: Call) {
  const { store, params } = call
  const text = params.searchText?.trim() ?? ''
  const done = store.list('stockDocument').filter((row) =>
    reaches(OF_DEALER, call, params.security)(row) && (row.storageStatus === 'CONFIRM' || row.storageType === 'CHECK'))
  const heads = new Map(done.map((row) => [row.id, row]))
  const rows = store.list('stockDocumentItem').flatMap((line) => {
    const head = heads.get(String(line.headId))
    if (!head || ![head.storageCode, line.prodName].some((field) => String(field).includes(text))) return []
    const stock = stockOf(store, head.outWarehouseId, line.prodId)
    const { storageCode, storageType, outWarehouseName, inWarehouseName, created } = head
    return [{
      id: line.id, storageCode, storageType, outWarehouseName, inWarehouseName, created, prodCode: line.prodCode, prodName: line.prodName,
      bigNum: line.transferBigNum, bigUnit: line.bigUnit ?? stock?.maxUnit, smallNum: line.transferSmallNum, smallUnit: line.smallUnit ?? stock?.minUnit,
    }]
  })
  return page(rows.sort((one, other) => (String(one.created) < String(other.created) ? 1 : -1)) as Row[], {}, call)
}

export const funds: Family = (api) => {
  api.get('/qz/Receivable/queryByExamplePage', (call) => page(receivables(call), {}, call))
  api.get('/qz/Receivable/countAmountOfStore', sums)
  api.get('/qz/Receivable/queryById', (call) => receivable(outletOf(call.params.Id, call), accountsOf(call)))
  api.get('/qz/carSalesOrder/queryAll', soldTo)

  api.all('/qz/receipt/queryAll', { kind: 'receipt', match: ['orderId', 'storeId'], where: (row, call) => isVisible(row, call) && inPeriod(row, call), map: complete })
  api.get('/qz/receipt/queryById', (call) => {
    const row = call.store.get('receipt', call.params.Id)
    return row && isVisible(row, call) ? complete(row, call) : refuse('收款不存在或无权查看')
  })
  api.post('/qz/receipt/insert', saveReceipt)

  api.get('/mobile/stockSellStorage/queryByExamplePage', (call) => page(storages(call), {}, call))
  api.get('/mobile/stockSellStorage/queryProdListByStorageId', storedProducts)
  api.get('/mobile/transaction/queryByExamplePage', transactions)
  api.list('/mobile/sellVolume/queryByExamplePage', { kind: 'sellVolume', scope: OF_DEALER, search: ['accntName', 'prodName', 'prodCode'] })
  api.post('/mobile/sellVolume/insert', (call) => {
    const { accntCode, prodCode, qty } = call.body
    outletOf(accntCode, call)
    if (!call.store.find('product', (row) => row.prodCode === prodCode)) refuse('产品不存在')
    if (isBlank(qty) || Number.isNaN(Number(qty))) refuse('无效的数量')
    // Its id is that of the form: sent again after a lost answer, it counts once.
    return save({ ...call.body, acctId: call.user.acctId }, { kind: 'sellVolume', scope: OF_DEALER }, call)
  })
}
