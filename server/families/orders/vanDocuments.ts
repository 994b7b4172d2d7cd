import { entry, recordsIn } from '../../body.ts'
import type { Call } from '../../call.ts'
import { refuse, refuseChanged } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import { mayChange } from '../../rights.ts'
import { nextNumber, saveDocument, saveWhole, type DocumentOptions } from '../../saving.ts'
import { page, select } from '../../selection.ts'
import type { Row } from '../../store.ts'
import { onVan, setStock, stockOf, takeOut, warehouseOf } from '../../vanStock.ts'

// Documents that move goods between a dealer's warehouse and his vans, and counts of a van's stock.

/** What a line moves or, in a count, has changed, in both units. A line that was corrected still bears what it moved before. */
function change(line: Row, { storageType }: Row): void {
  const [big, small] = [Number(line.bigTransfer) || 1, Number(line.smallTransfer) || 1]
  const moved = Number(storageType === 'CHECK' ? line.transferMinNum : line.minNum) || 0
  Object.assign(line, { transferMinNum: moved, transferBigNum: Math.trunc(moved / big), transferSmallNum: Math.trunc((moved % big) / small) })
}

const DOCUMENT = {
  kind: 'stockDocument',
  scope: { dealer: ['acctId'] },
  lines: { kind: 'stockDocumentItem', field: 'invTransferItem', head: 'headId', check: change },
} satisfies DocumentOptions

const isAdministrator = ({ user }: Call) => user.postnType === 'JXSGLY'

/** From which statuses each can be reached, and whether it takes the dealer's administrator. */
const STEPS: Record<string, { from: (string | undefined)[]; administrator?: true }> = {
  New: { from: [undefined, 'New'] },
  Refer: { from: [undefined, 'New', 'Refer'] },
  CANCEL: { from: ['Refer'] },
  CONFIRM: { from: ['Refer'], administrator: true },
  REFUSE: { from: ['Refer'], administrator: true },
}

/**
 * A count corrects the books by what it found too much or too little: goods that have come or gone since it began stay in them.
 * What another count has corrected since it can't correct: both may have found the same goods missing.
 */
function saveCount(sent: Row, call: Call): Row {
  const { store } = call
  const van = warehouseOf(sent.carId, call)
  const { carStock, ...count } = sent
  if (store.get('stockDocument', sent.id)) refuse('该盘点已提交，不能再修改')
  // Goods that are gone are marked for deletion by the phone. The document tells of them all the same.
  const lines = recordsIn(count.invTransferItem).map((line) => ({ ...line, dataOperationType: 'new' }) as Row)
  const books = new Map(recordsIn(carStock).map((row) => [row.prodId, row]))
  return store.transaction(() => {
    for (const { prodId, transferMinNum } of lines) {
      const row = stockOf(store, van.id, prodId)
      const seen = books.get(prodId)
      if (row?.countId !== seen?.countId) refuseChanged('该车库存已有新的盘点，请返回列表查看后重新盘点')
      const total = (Number(row?.totalNum) || 0) + (Number(transferMinNum) || 0)
      const { id } = setStock(store, van.id, String(prodId), Math.max(total, 0), seen?.id)
      store.update('carStock', id, { countId: sent.id })
    }
    const { acctId, acctName, warehouseName: carName } = van
    const storageCode = nextNumber('PD', 'stockDocument', 'storageCode', call)
    return saveDocument({ ...count, id: sent.id, acctId, acctName, carName, storageCode, invTransferItem: lines }, DOCUMENT, call)
  })
}

function save(call: Call): Row {
  const { body: sent, store } = call
  if (sent.storageType === 'CHECK') return saveCount(sent, call)
  const old = store.get('stockDocument', sent.id)
  if (old && !mayChange(old, DOCUMENT.scope, call)) refuse('无权处理该单据')
  const status = String(sent.storageStatus)
  const step = entry(STEPS, status) ?? refuse('单据状态不正确')
  if (step.administrator && !isAdministrator(call)) refuse('无权审核该单据')
  if (!step.from.includes(old?.storageStatus as string | undefined)) refuseChanged('单据状态已变化，请返回列表重新打开')
  const van = warehouseOf(sent.carId, call)
  const warehouse = warehouseOf(sent.warehouseId, call)
  const [out, into] = sent.storageType === 'CAR TAKE' ? [warehouse, van] : [van, warehouse]
  const document = {
    ...sent, acctId: van.acctId, acctName: van.acctName, storageCode: old?.storageCode ?? nextNumber('YK', 'stockDocument', 'storageCode', call),
  }
  return store.transaction(() => {
    const saved = saveWhole(document, DOCUMENT, call)
    if (status === 'CONFIRM') {
      for (const { prodId, minNum } of recordsIn(saved.invTransferItem)) {
        takeOut(store, out.id, String(prodId), Number(minNum) || 0)
        takeOut(store, into.id, String(prodId), -(Number(minNum) || 0))
      }
    }
    return saved
  })
}

export const vanDocuments: Family = (api) => {
  api.get('/qz/invTransfer/queryByExamplePage', (call) => {
    const isHere = onVan(call.params.carId, call)
    return page(select({ ...DOCUMENT, where: ({ carId }) => isHere(carId) }, call), {}, call)
  })
  api.one('/qz/invTransfer/queryById', DOCUMENT)
  api.lines('/qz/invTransferItem/queryAll', DOCUMENT)
  api.post(['/qz/invTransfer/insert', '/qz/invTransfer/updateBill', '/qz/invTransfer/invHeadAndItemUpsert'], save)
}
