import type { Row } from '../store.ts'
import type { Seeder } from './world.ts'

/** What a week in the field has left behind: counted stock, batches near their end, orders. */
export const fieldwork: Seeder = ({ store, between, pick, day, bulk }) => {
  const accounts = (acctType: string) => store.list('account').filter((row) => row.acctType === acctType)
  const outlets = accounts('Store')
  const kaStores = accounts('KAStore')
  if (bulk) {
    // One representative looks after nearly all outlets, so that his phone holds the full size.
    for (const outlet of outlets.slice(400)) store.put('account', { ...outlet, postnId: 'POS-NJ-11', orgId: 'ORG-NJ-1' })
  }

  const priceLines = new Map<unknown, Row[]>()
  for (const line of store.list('priceItem')) {
    const lines = priceLines.get(line.priceListId) ?? []
    priceLines.set(line.priceListId, lines)
    lines.push(line)
  }
  /** Some products that an account can buy, each once. */
  const assortment = (account: Row, count: number) => {
    const lines = priceLines.get(account.priceListId) ?? []
    const from = between(0, Math.max(0, lines.length - count))
    return lines.slice(from, from + count)
  }

  /** What a record in the field carries of its account, its maker and its product. */
  const noted = (account: Row, ago: number) => {
    const created = day(-ago, `${between(8, 17)}:${between(10, 59)}`)
    const { id: acctId, postnId, orgId, primaryPostnEmpName, createdBy } = account
    return { acctId, postnId, orgId, createdBy, recordNameName: primaryPostnEmpName, collectPostnName: primaryPostnEmpName, created, lastUpdated: created }
  }
  const product = ({ prodId, prodCode, prodName, abbreviation, transfer, aliveDays }: Row) => ({
    prodId, prodCode, prodName, abbreviation, transferCount: transfer, aliveDays,
  })

  for (const [stock, batch, visited] of [['stockItem', 'batch', outlets.slice(0, 60)], ['kaStockItem', 'kaBatch', kaStores]] as const) {
    for (const account of visited) {
      for (const line of assortment(account, 4)) {
        const id = `${account.id}-${line.prodCode}`
        const pieces = Number(line.transfer)
        const big = between(0, 6)
        const small = between(0, pieces - 1)
        const units = { maxUnitName: line.prodUnit, minUnitName: line.minUnit }
        const minimumUnitNum = big * pieces + small
        store.put(stock, {
          id: `SK-${id}`, ...noted(account, between(1, 6)), ...product(line), ...units, collectDate: day(-between(1, 6)),
          beforeStockBigUnit: big, beforeStockMinUnit: small, minUnitCount: minimumUnitNum, minimumUnitNum,
        })
        const productDate = day(-between(2, Number(line.aliveDays)))
        store.put(batch, {
          id: `BT-${id}`, ...noted(account, between(1, 6)), ...product(line), productDate, batchNum: `${productDate.replaceAll('-', '')} A01`,
          minUnitCount: between(2, 40), unit1Count: between(0, 3), unit1Name: line.prodUnit, unit2Count: between(0, 11), unit2Name: line.minUnit,
        })
        if (stock === 'stockItem') continue
        const quantityIn = between(20, 90)
        const quantityOut = between(5, quantityIn)
        store.put('kaSaleStorage', {
          id: `PSI-${id}`, ...noted(account, between(1, 6)), ...product(line), acctName: account.acctName, minUnitCount: pieces,
          quantityIn, quantityOut, quantityStock: quantityIn - quantityOut,
        })
      }
    }
  }

  const statuses = { order: ['Submitted', 'Approval', 'Shipment', 'Closed'], directOrder: ['Submitted', 'Y', 'Y', 'N'] }
  const number = (prefix: string, created: string, count: number) =>
    `${prefix}${created.slice(0, 10).replaceAll('-', '')}${String(count).padStart(4, '0')}`

  for (let count = 1; count <= 90; count++) {
    const outlet = outlets[(count * 7) % outlets.length]!
    const id = `SO-${String(count).padStart(4, '0')}`
    const { acctId: dotId, created, ...note } = noted(outlet, Math.floor(count / 13))
    store.put('order', {
      ...note, id, created, lastUpdated: created, orderNo: number('XS', created, count), orderType: count % 15 ? 'Sales Order' : 'Return Sales Order',
      orderStatus: created.startsWith(day(0)) ? 'New' : pick(statuses.order), submiter: outlet.primaryPostnEmpName, createdByName: outlet.primaryPostnEmpName,
      submitDate: created, requiredDate: day(2 - Math.floor(count / 13)), dotId, dotName: outlet.acctName, address: outlet.address,
      contactName: outlet.fstContactName, contactTel: outlet.fstContactPhone,
      acctId: outlet.acctParentId, acctName: outlet.acctParentName, acctCode: outlet.acctParentCode, comments: '',
    })
    for (const line of assortment(outlet, between(1, 4))) {
      const transfer = Number(line.transfer)
      const prodNum = between(1, 8)
      const price = Math.round((Number(line.price) / transfer) * 100) / 100
      const amount = Math.round(price * prodNum * transfer * 100) / 100
      store.put('orderItem', {
        id: `${id}-${line.prodCode}`, orderId: id, headId: id, created, lastUpdated: created, ...product(line),
        prodNum, prodUnit: line.prodUnit, transfer, prodSubNum: 0, prodSubUnit: line.minUnit, subTransfer: 1,
        qty: prodNum * transfer, price, prodTotalAmount: amount, promoTotalAmount: amount,
      })
    }
  }

  for (let count = 1; count <= 40; count++) {
    const kaStore = kaStores[(count * 5) % kaStores.length]!
    const id = `DO-${String(count).padStart(4, '0')}`
    const note = noted(kaStore, Math.floor(count / 6))
    const isToday = note.created.startsWith(day(0))
    store.put('directOrder', {
      ...note, id, orderNo: number('ZY', note.created, count), orderNum: '01', status: isToday ? 'New' : pick(statuses.directOrder),
      orderType: 'Ordinary Order', orderTypeVal: '普通订单', orderMainType: 'Ordinary Order', submitter: kaStore.primaryPostnEmpName,
      submitTime: note.created, submitDate: note.created.slice(0, 10), parentAcctId: kaStore.acctParentId, acctNo: kaStore.acctCode, acctName: kaStore.acctName,
      address: kaStore.address, shipDate: day(2 - Math.floor(count / 6)), comments: '', distributorErpAddrId: kaStore.distributorErpAddrId, xattr7: kaStore.xattr7,
    })
    for (const line of assortment(kaStore, between(1, 5))) {
      const transfer = Number(line.transfer)
      const maxUnitCount = between(1, 12)
      const afterAmount = Math.round(Number(line.price) * maxUnitCount * 100) / 100
      const { logisBill, typeBill, descLogisBill, descTypeBill } = line
      store.put('directOrderItem', {
        id: `${id}-${line.prodCode}`, headId: id, created: note.created, lastUpdated: note.created, ...product(line),
        orgId: note.orgId, orderStatus: 'New', minUnit: line.minUnit, orderQty: maxUnitCount * transfer, shipQty: maxUnitCount * transfer, afterAmount,
        orderQtyUnit: {
          maxUnitName: line.prodUnit, maxUnitCount, maxUnitTransfer: transfer, minUnitName: line.minUnit, minUnitCount: 0, minUnitTransfer: 1,
        },
        logisBill, typeBill, descLogisBill, descTypeBill,
      })
    }
  }
}
