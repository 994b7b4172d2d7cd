/*
 * Fills the store with a week of field work, built from the accounts, products and price lists
 * already in it. First come stock counts and batches for outlets and key-account stores, the
 * latter with a storage record as well, then sales orders for outlets and direct orders for the
 * stores. The helpers form one path: assortment picks priced goods, noted supplies owner and
 * dates, and ordered turns goods into a line with quantity and amount. Lines are stored before
 * their order, because its totals are computed from them.
 */
import { cents, directTotal, inUnits, salesTotal } from '../goods.ts'
import type { Row } from '../store.ts'
import type { Seeder } from './world.ts'

/** What a week in the field has left behind: counted stock, batches near their end, orders. */
export const fieldwork: Seeder = ({ store, between, pick, day, past, later, bulk }) => {
  const accounts = (acctType: string) => store.list('account').filter((row) => row.acctType === acctType)
  const outlets = accounts('Store')
  const kaStores = accounts('KAStore')
  if (bulk) {
    // One representative looks after nearly all outlets, so that his phone holds the full size.
    for (const outlet of outlets.slice(400)) store.put('account', { ...outlet, postnId: 'POS-NJ-11', orgId: 'ORG-NJ-1' })
  }

  // Groups the price lines by list once, so that assortment needn't scan them anew for each
  // account.
  const priceLines = new Map<unknown, Row[]>()
  for (const line of store.list('priceItem')) {
    const lines = priceLines.get(line.priceListId) ?? []
    priceLines.set(line.priceListId, lines)
    lines.push(line)
  }
  /** Some products that an account can buy, each once, at its own price. */
  const assortment = (account: Row, count: number) => {
    // An account whose price list has no lines gets no goods, and so no stock or order lines.
    const lines = priceLines.get(account.priceListId) ?? []
    // The picks are neighbours in the price list: with 10 lines and a count of 4 the start is at
    // most 6. A shorter list starts at 0 and yields fewer goods than asked for.
    const from = between(0, Math.max(0, lines.length - count))
    // The list's price is set after the product's fields, so it replaces a price the product may
    // have itself.
    return lines.slice(from, from + count).map(({ prodId, price }) => ({ ...store.get('product', prodId)!, price: Number(price) }) as Goods)
  }

  /** What a record in the field carries of its account and its maker. */
  const noted = (account: Row, created: string) => {
    // The record belongs to whoever created the account, and the account's parent becomes
    // dealerId.
    const { id: acctId, postnId, orgId, acctParentId: dealerId, primaryPostnEmpName, createdBy } = account
    return { acctId, postnId, orgId, dealerId, createdBy, recordNameName: primaryPostnEmpName, collectPostnName: primaryPostnEmpName, created, lastUpdated: created }
  }
  // Hours and minutes start at 10, so both have two digits without padding and the texts sort by
  // time.
  const someTime = (ago: number) => past(ago, `${between(10, 17)}:${between(10, 59)}`)

  // The outlets of the first demo user, and those that the lists of others begin with.
  const countedAt = bulk ? outlets.slice(-60) : outlets.filter(({ postnId }, at) => postnId === 'POS-NJ-11' || at >= outlets.length - 40)
  for (const [stock, batch, visited] of [['stockItem', 'batch', countedAt], ['kaStockItem', 'kaBatch', kaStores]] as const) {
    for (const account of visited) {
      for (const goods of assortment(account, 4)) {
        const id = `${account.id}-${goods.prodCode}`
        const { prodId, prodCode, prodName, abbreviation, prodUnit, minUnit, transfer, aliveDays } = goods
        const product = { prodId, prodCode, prodName, abbreviation, transferCount: transfer, aliveDays, minUnit }
        const units = () => {
          // The small count runs from 1 to below transfer, so the total is never 0 and loose units
          // never fill another big one. With transfer 12, big 3 and small 5, the total is 41.
          const [big, small] = [between(0, 6), between(1, transfer - 1)]
          return { big, small, all: big * transfer + small }
        }
        const counted = units()
        const created = someTime(between(1, 6))
        // minUnitCount differs between the two stores: for stockItem it holds the loose units, for
        // kaStockItem the whole count. With 3 big and 5 small at 12 that is 5 against 41, while
        // minimumUnitNum is 41 in both.
        store.put(stock, {
          id: `SK-${id}`, ...noted(account, created), ...product, collectDate: created.slice(0, 10), maxUnit: prodUnit, maxUnitName: prodUnit, minUnitName: minUnit,
          beforeStockBigUnit: counted.big, beforeStockMinUnit: counted.small, maxUnitCount: counted.big,
          minUnitCount: stock === 'stockItem' ? counted.small : counted.all, minimumUnitNum: counted.all,
        })
        // Made at least a week and at most aliveDays ago, so the oldest batches are at the end of
        // their life.
        const made = day(-between(7, aliveDays))
        // Drawn anew, so what is left of the batch needn't agree with the stock count above.
        const left = units()
        store.put(batch, {
          id: `BT-${id}`, ...noted(account, someTime(between(1, 6))), ...product, productDate: made, batchNum: `${made.replaceAll('-', '')} A01`,
          unit1Name: prodUnit, unit1Transfer: transfer, unit1Count: left.big, unit2Name: minUnit, unit2Transfer: 1, unit2Count: left.small, minUnitCount: left.all,
        })
        if (stock === 'stockItem') continue
        const yesStock = between(20, 90)
        const [quantityIn, quantityOut] = [between(0, 40), between(5, 20)]
        // Yesterday's stock is 20 or more and at most 20 go out, so this can't fall below 0. For
        // example, 50 + 10 - 15 = 45.
        const quantityStock = yesStock + quantityIn - quantityOut
        store.put('kaSaleStorage', {
          id: `PSI-${id}`, ...noted(account, someTime(between(1, 6))), ...product, acctName: account.acctName, submitName: account.primaryPostnEmpName,
          inventoryType: 'QZ Product Inventory', minUnitCount: quantityStock, yesStock, todayIn: quantityIn, todayOut: quantityOut, todayStock: quantityStock,
          quantityIn, quantityOut, quantityStock,
        })
      }
    }
  }

  /** When so many orders of the last days were taken, the oldest first. */
  const times = (count: number, perDay: number) => Array.from({ length: count }, (_, number) => someTime(Math.floor(number / perDay))).sort()
  // The position runs through the whole series, not through one day, so it keeps the numbers
  // unique: the eighth order gets the prefix, eight digits of its date and 0008.
  const number = (prefix: string, created: string, at: number) => `${prefix}${created.slice(0, 10).replaceAll('-', '')}${String(at + 1).padStart(4, '0')}`
  const dayAfter = (created: string, days: number) => {
    // The day helper counts from today, so the date must first become an offset: for an order of
    // three days ago and 2 days, the result is day(2 - 3), yesterday. Both dates are read as
    // midnight UTC, so they lie whole days apart.
    const today = new Date(day(0)).getTime()
    return day(days + Math.round((new Date(created.slice(0, 10)).getTime() - today) / 86_400_000))
  }

  /** A line as order screens hold it; `sign` is -1 for goods that come back. */
  const ordered = (goods: Goods, sign = 1) => {
    const { prodId, prodCode, prodName, abbreviation, prodUnit, transfer, prodSubUnit, subTransfer, minUnit, price } = goods
    const [prodNum, prodSubNum] = [between(1, 8), between(0, 3)]
    // Counted in minUnit: 2 of prodUnit at 12 and 1 of prodSubUnit at 6 make 30, or -30 for a
    // return. Only quantity and amount carry the sign; prodNum and prodSubNum stay positive.
    const quantity = sign * (prodNum * transfer + prodSubNum * subTransfer)
    return {
      quantity, prodTotalAmount: cents(price * quantity),
      line: { prodId, prodCode, prodName, abbreviation, prodUnit, prodNum, transfer, prodSubUnit, prodSubNum, subTransfer, minUnit, price, basePrice: price },
    }
  }

  // The 90 orders reach from today back six days, 13 a day and 12 on the oldest. They come sorted,
  // so order numbers rise with time.
  times(90, 13).forEach((created, at) => {
    const outlet = outlets[(at * 7) % outlets.length]!
    const id = `SO-${String(at + 1).padStart(4, '0')}`
    const isReturn = at % 15 === 14
    const orderStatus = created.startsWith(day(0)) ? 'New' : pick(['Submitted', 'Approval', 'Shipment', 'Closed'])
    // The place in an order's course decides which dates are filled below: Approval is 2, so
    // submitDate and comfirmDate are set and loadingDate stays empty.
    const step = ['New', 'Submitted', 'Approval', 'Shipment', 'Closed'].indexOf(orderStatus)
    const { acctId: dotId, postnId, orgId, createdBy } = noted(outlet, created)
    // The order's acctId is the outlet's parent; the outlet itself goes into dotId.
    const dealer = { acctId: outlet.acctParentId, acctType: 'Store' }
    // The rows that put hands back are kept, since salesTotal computes the order's totals from
    // them.
    const lines = assortment(outlet, between(1, 4)).map((goods) => {
      const { quantity: qty, prodTotalAmount, line } = ordered(goods, isReturn ? -1 : 1)
      return store.put('orderItem', {
        id: `${id}-${line.prodCode}`, orderId: id, headId: id, ...dealer, ...line, qty, prodTotalAmount, promoTotalAmount: prodTotalAmount,
        createdBy, created, lastUpdated: created,
      })
    })
    store.put('order', {
      id, orderNo: number('XS', created, at), orderType: isReturn ? 'Return Sales Order' : 'Sales Order', orderStatus, orderSource: 'mobile',
      submiter: outlet.primaryPostnEmpName, createdByName: outlet.primaryPostnEmpName, postnId, orgId, createdBy, created, lastUpdated: created,
      submitDate: step > 0 ? later(created, 5) : '', comfirmDate: step > 1 ? later(created, 90) : '', loadingDate: step > 2 ? later(created, 600) : '',
      requiredDate: dayAfter(created, 2), dotId, dotNo: outlet.acctCode, dotName: outlet.acctName,
      address: [outlet.province, outlet.city, outlet.district, outlet.address].join(''),
      contactName: outlet.fstContactName, contactTel: outlet.fstContactPhone, priceListId: outlet.priceListId, primaryPostnId: outlet.postnId,
      ...dealer, acctName: outlet.acctParentName, acctCode: outlet.acctParentCode, isGuideFlag: 'N', comments: '', ...salesTotal(lines),
    })
  })

  // Six orders a day for today and the five days before, and four on the oldest day.
  times(40, 6).forEach((created, at) => {
    const kaStore = kaStores[(at * 5) % kaStores.length]!
    const id = `DO-${String(at + 1).padStart(4, '0')}`
    const status = created.startsWith(day(0)) ? 'New' : pick(['Submitted', 'Shipment', 'Shipment', 'Shipment'])
    const { acctId, postnId, orgId, createdBy } = noted(kaStore, created)
    // Unlike a sales order, a direct order has the store itself as its acctId.
    const owner = { acctId, acctType: 'KAStore', orgId, createdBy, created, lastUpdated: created }
    const lines = assortment(kaStore, between(1, 5)).map((goods) => {
      const { quantity: orderQty, prodTotalAmount, line } = ordered(goods)
      const { logisBill, typeBill, descLogisBill, descTypeBill } = goods
      // A line goes no further than Submitted, even where its order is at Shipment. Here
      // prodTotalAmount is text with two decimals, while afterAmount keeps the number.
      return store.put('directOrderItem', {
        id: `${id}-${line.prodCode}`, headId: id, ...owner, ...line, orderStatus: status === 'New' ? status : 'Submitted',
        orderQty, shipQty: orderQty, prodTotalAmount: prodTotalAmount.toFixed(2), afterAmount: prodTotalAmount,
        logisBill, typeBill, descLogisBill, descTypeBill, ...inUnits({ id, orderQty, ...line }),
      })
    })
    store.put('directOrder', {
      id, ...owner, postnId, orderNo: number('ZY', created, at), orderNum: '01', status,
      orderType: 'Ordinary Order', orderTypeVal: '普通订单', orderMainType: 'Ordinary Order', submitter: kaStore.primaryPostnEmpName,
      submitTime: status === 'New' ? '' : later(created, 5), submitDate: status === 'New' ? '' : created.slice(0, 10),
      confirmTime: status === 'Shipment' ? later(created, 90) : '', pushTime: status === 'Shipment' ? later(created, 600) : '',
      parentAcctId: kaStore.acctParentId, acctNo: kaStore.acctCode, acctName: kaStore.acctName, address: kaStore.address,
      primaryPostnId: kaStore.postnId, principalId: kaStore.postnId, marketingCenterType: 'NormalSalesCenter',
      shipDate: dayAfter(created, 2), comments: '', distributorErpAddrId: kaStore.distributorErpAddrId, xattr7: kaStore.xattr7, ...directTotal(lines),
    })
  })
}

/** A product at the price of one account. */
interface Goods extends Row {
  prodCode: string
  prodUnit: string
  prodSubUnit: string
  minUnit: string
  /**
   * How many minUnit make one prodUnit.
   */
  transfer: number
  /**
   * How many minUnit make one prodSubUnit.
   */
  subTransfer: number
  /**
   * Sets how long ago a batch may have been made.
   */
  aliveDays: number
  /**
   * For one minUnit, as it is multiplied by a quantity counted in these.
   */
  price: number
}
