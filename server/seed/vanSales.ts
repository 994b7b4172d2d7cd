/*
 * Stocks every warehouse and van, then gives each van with outlets a run of orders, receipts and
 * stock documents. Stock is set first because the document lines read it back. The orders and
 * documents are records of the past and do not call `setStock`, so the levels set at the start
 * stand. Products, accounts, employees and warehouses must already be in the store.
 */
import { cents, vanLine, vanTotal } from '../goods.ts'
import { setStock, stockOf } from '../vanStock.ts'
import type { Row } from '../store.ts'
import type { Seeder } from './world.ts'

/** The last days of the dealers' vans: what is on board, what was sold and paid, and goods on their way. */
export const vanSales: Seeder = ({ store, between, pick, past, day }) => {
  // Vans carry the first eight of these. Orders reach no further than the sixth and stock
  // documents take the first three, so what they name is also on board.
  const goods = store.list('product').slice(0, 12)
  for (const warehouse of store.list('carInfo')) {
    const isVan = warehouse.inventoryType === 'Dealer Car Werehouse'
    for (const { id, transfer } of isVan ? goods.slice(0, 8) : goods) {
      // Stock is counted in the smallest unit. A van also has loose pieces: 5 cases of 12 and 3
      // pieces are 63.
      setStock(store, warehouse.id, id, isVan ? between(3, 9) * Number(transfer) + between(0, 5) : between(60, 200) * Number(transfer))
    }
  }

  for (const van of store.list('carInfo').filter(({ inventoryType }) => inventoryType === 'Dealer Car Werehouse')) {
    // Looks through all positions of an employee. There may be no driver, in which case the names
    // and `createdBy` stay undefined.
    const driver = store.find('emp', ({ postns }) => postns.includes(String(van.postnId)))
    const own = {
      acctId: van.acctId, acctCode: store.get('account', van.acctId)?.acctCode, acctName: van.acctName, postnId: van.postnId, orgId: van.orgId,
      createdBy: driver?.id,
    }
    store.put('carInfo', { ...van, carCode: `C-${van.id.slice(-4)}`, ownerName: driver?.name })
    const outlets = store.list('account').filter(({ acctType, acctParentId }) => acctType === 'Store' && acctParentId === van.acctId)
    // Skips the stock documents further down as well, not just the orders.
    if (!outlets.length) continue

    for (let at = 0; at < 7; at++) {
      const outlet = pick(outlets.slice(0, 20))
      // Two orders a day: 0 and 1 are three days old, 2 and 3 two, 4 and 5 one, and 6 is from
      // today. The hours run from 09:20 to 15:20, the padding giving the first its zero.
      const created = past(3 - Math.floor(at / 2), `${9 + at}:20`.padStart(5, '0'))
      const id = `VO-${van.id}-${at}`
      const isReturn = at === 4
      const orderType = isReturn ? 'Return Car Order' : 'Car Order'
      // A sliding window of three products: order 5 starts at index 1 and takes indexes 1 to 3.
      const lines = goods.slice(at % 4, (at % 4) + 3).map(({ id: prodId, prodCode, prodName, transfer, prodUnit, prodSubUnit, salePrice }): Row => {
        const [prodNum, prodSubNum] = [between(0, 2), between(1, 6)]
        // Pieces in all: 2 cases of 12 and 3 loose ones make 27, which is then multiplied by the
        // price of a single piece.
        const qty = prodNum * Number(transfer) + prodSubNum
        const amount = cents(qty * Number(salePrice)).toFixed(2)
        return vanLine({
          id: `${id}-${String(prodCode)}`, orderId: id, prodId, prodCode, prodName, itemType: 'Sales Products', prodUnit, prodNum, transfer, prodSubUnit, prodSubNum,
          subTransfer: 1, price: salePrice, minUnitprice: Number(salePrice).toFixed(2), promoPrice: salePrice, prodTotalAmount: amount, promoTotalAmount: amount,
          qty, created, createdBy: driver?.id,
        }, { id, orderType })
      })
      const total = vanTotal(lines, { id, orderType })
      // Order 2 goes on account and so gets no receipt below.
      const payMethod = at === 2 ? 'Acount' : 'Cash'
      // One is still to be finished.
      const orderStatus = at === 6 ? 'New' : 'Closed'
      for (const line of lines) store.put('vanOrderItem', line)
      store.put('vanOrder', {
        id, ...own, postId: van.postnId, orderNo: `CX${created.slice(0, 10).replaceAll('-', '')}${String(at + 1).padStart(4, '0')}`, orderStatus,
        orderType, prodType: 'Sales Products', payMethod, ...total, checkStatus: 'Uncheck', orderSource: 'mobile', dotId: outlet.id,
        dotNo: outlet.acctCode, dotName: outlet.acctName,
        contactName: outlet.fstContactName, contactTel: outlet.fstContactPhone, address: `${outlet.province}${outlet.city}${outlet.district}${outlet.address}`,
        acctType: outlet.acctType, priceListId: outlet.priceListId, acctParentCode: outlet.acctParentCode, acctParentName: outlet.acctParentName,
        repertoryId: van.id, repertoryName: van.warehouseName, carNumber: van.carNumber, submiter: driver?.name, createdByName: driver?.name, comments: '',
        created, submitDate: orderStatus === 'Closed' ? created : '',
      })
      // Leaves out the order on account and the unfinished one, so five of the seven have a
      // receipt. The return is among them, with `Refund` as its method although the order itself
      // says `Cash`.
      if (orderStatus === 'Closed' && payMethod === 'Cash') {
        store.put('receipt', {
          id: `RC-${id}`, receiptNo: `SK${created.slice(0, 10).replaceAll('-', '')}${van.id.slice(-4)}${at}`, orderId: id, storeId: outlet.id, storeCode: outlet.acctCode,
          storeName: outlet.acctName, storeAddr: outlet.address, dealerId: van.acctId, dealerName: van.acctName, receiptAmount: total.afterAmount,
          payAmount: total.afterAmount, reliefAmount: '0', payMethod: isReturn ? 'Refund' : 'Cash', created, createdBy: driver?.id,
        })
      }
    }

    // The dealer of a van with outlets must have a fixed warehouse, or the first document throws.
    const warehouse = store.find('carInfo', ({ inventoryType, acctId }) => inventoryType === 'Dealer Fixed Werehouse' && acctId === van.acctId)!
    // The last two numbers: big units that each product changed by, and that there were afterwards.
    for (const [at, storageType, storageStatus, ago, moved, after] of [
      [4, 'TRANSFER', 'CONFIRM', 4, 2, 4], [5, 'CHECK', '', 3, -1, 1], [1, 'CAR TAKE', 'CONFIRM', 2, 2, 2], [2, 'CAR OUT', 'Refer', 0, 2, 2],
      [3, 'CAR TAKE', 'New', 0, 2, 2],
    ] as const) {
      const id = `SD-${van.id}-${at}`
      // Loading moves goods from the warehouse to the van. The other types name the van as the
      // source, so a stock check reads the van's own stock.
      const [out, into] = storageType === 'CAR TAKE' ? [warehouse, van] : [van, warehouse]
      store.put('stockDocument', {
        id, ...own, storageCode: `YK${day(-ago).replaceAll('-', '')}${van.id.slice(-4).replaceAll('-', '')}${at}`, storageType, storageStatus,
        carId: van.id, carNumber: van.carNumber, carName: van.warehouseName, ownerName: driver?.name, warehouseId: warehouse.id, warehouseName: warehouse.warehouseName,
        outWarehouseId: out.id, outWarehouseName: out.warehouseName, inWarehouseId: into.id, inWarehouseName: into.warehouseName,
        expTradingTime: `${day(1 - ago)} 08:00:00`, explain: '', reason: '', isInventoryCheck: '', created: past(ago, '08:10'),
      })
      for (const { id: prodId, prodCode, prodName, prodUnit, prodSubUnit, transfer } of goods.slice(0, 3)) {
        // Each line starts from 2 big units. For the check with 12 pieces to a unit, `minNum` is
        // 24, the change -12 and `adjustMinNum` 12.
        const counts = { bigNum: 2, smallNum: 0, adjustBigNum: after, adjustSmallNum: 0, minNum: 2 * Number(transfer), adjustMinNum: after * Number(transfer) }
        store.put('stockDocumentItem', {
          id: `${id}-${String(prodCode)}`, headId: id, prodId, prodCode, prodName, bigUnit: prodUnit, smallUnit: prodSubUnit, bigTransfer: transfer,
          smallTransfer: 1, ...counts,
          transferBigNum: moved, transferSmallNum: 0, transferMinNum: moved * Number(transfer), stockNum: stockOf(store, out.id, prodId)?.totalNum,
          comments: '', created: past(ago, '08:10'),
        })
      }
    }
  }
}
