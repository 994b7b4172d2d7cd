// @vitest-environment node
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { FastifyInstance } from 'fastify'
import { buildServer } from '../../app.ts'
import { date } from '../../clock.ts'
import type { Row } from '../../store.ts'
import { signIn } from '../../test.client.ts'

let app: FastifyInstance
beforeEach(async () => void (app = await buildServer({ dataDir: ':memory:' })))
afterEach(() => app.close())

const VAN = 'CAR-DL-01-1'
const PRODUCT = 'PR-1001'
const people = async () => ({ driver: await signIn(app, 'ZHANGWEI'), dealer: await signIn(app, 'CHENJIE'), other: await signIn(app, 'ZHENGHAO') })
type Person = Awaited<ReturnType<typeof signIn>>

const stock = async (who: Person, headId = VAN) =>
  Number((await who.get<{ prodId: string; totalNum: number }[]>('/qz/carStock/queryAll', { headId })).result.find(({ prodId }) => prodId === PRODUCT)?.totalNum)

const order = (more: object = {}, qty = 5) => ({
  id: 'V1', orderStatus: 'Closed', orderType: 'Car Order', repertoryId: VAN, dotId: 'ST-00001', payMethod: 'Cash', afterAmount: '14.00', actualAmount: '14.00',
  orderItemList: [{ id: 'V1-1', prodId: PRODUCT, prodName: '纯牛奶', transfer: 24, subTransfer: 1, prodNum: 0, prodSubNum: 5, qty, promoTotalAmount: '14.00' }], ...more,
})

test('a sale takes its goods off the van once, a return brings them back, and neither more than there are', async () => {
  const { driver, dealer, other } = await people()
  const before = await stock(driver)
  expect((await driver.post('/qz/carSalesOrder/insert', order())).success).toBe(true)
  const again = await driver.post('/qz/carSalesOrder/insert', order())
  expect([again.success, await stock(driver)]).toEqual([false, before - 5])
  await driver.post('/qz/carSalesOrder/insert', order({ id: 'V2', orderType: 'Return Car Order', orderItemList: [{ id: 'V2-1', prodId: PRODUCT, qty: -2 }] }))
  expect(await stock(dealer)).toBe(before - 3)
  const tooMany = await driver.post('/qz/carSalesOrder/insert', order({ id: 'V3', orderItemList: [{ id: 'V3-1', prodId: PRODUCT, qty: before }] }))
  expect([tooMany.success, tooMany.message, await stock(driver)]).toEqual([false, '青竹纯牛奶250ml*24库存不足', before - 3])
  expect((await other.post('/qz/carSalesOrder/insert', order({ id: 'V4' }))).success).toBe(false)
  expect((await driver.post('/qz/carSalesOrder/update', order({ orderStatus: 'New' }))).message).toBe('订单已提交，不能再修改')
})

test('an order consists of what was sent last, and its sums follow a line that is removed', async () => {
  const { driver } = await people()
  const line = (id: string, promoTotalAmount: string) => ({
    id, prodId: PRODUCT, transfer: 24, subTransfer: 1, prodSubNum: 1, qty: 1, prodTotalAmount: promoTotalAmount, promoTotalAmount,
  })
  const lines = async () => (await driver.get<Row[]>('/qz/carSalesOrderItem/queryAll', { orderId: 'V1' })).result.map(({ id }) => id)
  const save = (orderItemList: object[]) => driver.post('/qz/carSalesOrder/insert', order({ orderStatus: 'New', orderItemList }))
  await save([line('A', '1.00'), line('B', '2.00'), line('C', '4.00')])
  await save([line('B', '2.00'), line('C', '4.00')])
  expect(await lines()).toEqual(['B', 'C'])
  await driver.get('/qz/carSalesOrderItem/deleteById', { id: 'B' })
  const orders = (await driver.get<Row[]>('/qz/carSalesOrder/queryByExamplePage', { repertoryId: VAN })).result
  expect(orders.find(({ id }) => id === 'V1')).toMatchObject({ actualAmount: '4.00', afterAmount: '4.00' })
})

test('all vans together are the vans without the warehouse; a count finds any of the goods', async () => {
  const { driver, dealer } = await people()
  const [all] = (await dealer.get<Row[]>('/qz/carStock/queryCarStockSum', { headId: '' })).result.filter(({ prodId }) => prodId === PRODUCT)
  expect(all!.totalNum).toBe((await stock(dealer)) + (await stock(dealer, 'CAR-DL-01-2')))
  expect((await driver.get<Row[]>('/qz/product/queryByExamplePage', { dotId: 'DL-01' })).result.length).toBeGreaterThan(0)
})

test('an order has one receipt, and the day adds up', async () => {
  const { driver } = await people()
  const today = date(new Date())
  const report = async () => (await driver.get<Record<string, number>[]>('/qz/CarSalesDaily/queryCarSalesDaily', { datePicker: today, repertoryId: VAN })).result
  const before = Number((await report()).at(-1)?.orderTotalAmount ?? 0)
  await driver.post('/qz/carSalesOrder/insert', order())
  await driver.post('/qz/carSalesOrder/insert', order({ id: 'V2', payMethod: 'Acount', orderItemList: [{ id: 'V2-1', prodId: PRODUCT, qty: 1 }], afterAmount: 6 }))
  const first = await driver.post('/qz/receipt/insert', { id: 'R1', orderId: 'V1', receiptAmount: 14, payAmount: 14 })
  expect(first.result).toMatchObject({ id: 'R1', storeId: 'ST-00001' })
  expect((await driver.post('/qz/receipt/insert', { id: 'R2', orderId: 'V1', receiptAmount: 14, payAmount: 14 })).result).toEqual(first.result)
  expect((await driver.post('/qz/receipt/insert', { id: 'R2', orderId: 'V1', receiptAmount: 14, payAmount: 12 })).message).toBe('该收款已存在，金额未修改')
  const rows = await report()
  const last = rows.at(-1)!
  expect(Number(last.orderTotalAmount)).toBeCloseTo(before + 20)
  expect(rows.reduce((all, row) => all + Number(row.orderAmount), 0)).toBeCloseTo(Number(last.orderTotalAmount))
  expect(Number(last.totalCashReceipts) + Number(last.totalOtherReceipts)).toBeCloseTo(Number(last.orderTotalAmount))
  const check = { dateCheck: today, repertoryId: VAN, orderTotalAmount: last.orderTotalAmount }
  expect([
    (await driver.post('/qz/CarSalesDaily/insert', check)).success, (await driver.post('/qz/CarSalesDaily/insert', check)).message,
  ]).toEqual([true, '当日款项已核对'])
  expect((await driver.get('/qz/CarSalesDaily/countByDaily', check as never)).total).toBe(1)
})

test("a driver sells and is paid at a colleague's outlet, at its prices", async () => {
  const { driver } = await people()
  const open = (await driver.get<Row[]>('/qz/carSalesOrder/queryByExamplePage', { orderStatus: 'New' })).result
  expect(open).toHaveLength(2)
  for (const row of open) {
    const { id, dotId, acctId, afterAmount } = row
    const prices = async (dotId: unknown) => (
      await driver.get<Row[]>('/qz/carStock/queryAll', { headId: VAN, dotId: String(dotId) })
    ).result.map(({ salePrice }) => salePrice)
    expect(await prices(dotId)).toEqual(await prices('ST-00001'))
    const orderItemList = (await driver.get<Row[]>('/qz/carSalesOrderItem/queryAll', { orderId: id })).result
    expect((await driver.post('/qz/carSalesOrder/update', { ...row, orderStatus: 'Closed', orderItemList })).success).toBe(true)
    const receipt = { id: `R-${id}`, orderId: id, storeId: 'ST-00005', dealerId: 'DL-03', receiptAmount: afterAmount, payAmount: afterAmount }
    expect((await driver.post('/qz/receipt/insert', receipt)).result).toMatchObject({ storeId: dotId, dealerId: acctId })
  }
})

test('goods move when the dealer agrees, once; the driver can not agree himself', async () => {
  const { driver, dealer } = await people()
  const before = [await stock(driver), await stock(driver, 'WH-DL-01')]
  const document = (storageStatus: string, line = {}) => ({
    id: 'D1', storageType: 'CAR TAKE', storageStatus, carId: VAN, warehouseId: 'WH-DL-01',
    invTransferItem: [{ id: 'D1-1', prodId: PRODUCT, bigTransfer: 24, smallTransfer: 1, minNum: 30, ...line }],
  })
  // Corrected, a line still bears what it moved before.
  const { result } = await driver.post<{ invTransferItem: object[] }>('/qz/invTransfer/insert', document('New', { minNum: 48 }))
  await driver.post('/qz/invTransfer/updateBill', document('Refer', { ...result.invTransferItem[0], minNum: 30 }))
  expect((await driver.post('/qz/invTransfer/invHeadAndItemUpsert', document('CONFIRM'))).message).toBe('无权审核该单据')
  expect([await stock(driver), await stock(driver, 'WH-DL-01')]).toEqual(before)
  for (const success of [true, false]) expect((await dealer.post('/qz/invTransfer/invHeadAndItemUpsert', document('CONFIRM'))).success).toBe(success)
  expect([await stock(driver), await stock(driver, 'WH-DL-01')]).toEqual([before[0]! + 30, before[1]! - 30])
  expect((await driver.post('/qz/invTransfer/updateBill', document('CANCEL'))).message).toBe('单据状态已变化，请返回列表重新打开')
  const [line] = (await driver.get<object[]>('/qz/invTransferItem/queryAll', { headId: 'D1' })).result
  expect(line).toMatchObject({ transferBigNum: 1, transferSmallNum: 6 })
})

test.each(['constructor', ''])('a document has no status "%s"', async (storageStatus) => {
  const { driver } = await people()
  const document = { id: 'D2', storageType: 'CAR TAKE', storageStatus, carId: VAN, warehouseId: 'WH-DL-01', invTransferItem: [] }
  expect(await driver.post('/qz/invTransfer/insert', document)).toMatchObject({ success: false, message: '单据状态不正确' })
})

test('a count corrects what the books said when it began, and leaves alone what has been sold since', async () => {
  const { driver } = await people()
  const before = await stock(driver)
  await driver.post('/qz/carSalesOrder/insert', order())
  const units = { bigTransfer: 24, smallTransfer: 1 }
  const count = {
    id: 'C1', storageType: 'CHECK', carId: VAN,
    invTransferItem: [
      { id: 'C1-1', prodId: PRODUCT, ...units, minNum: before, adjustMinNum: before - 2, transferMinNum: -2, dataOperationType: 'del' },
      { id: 'C1-2', prodId: 'PR-4004', ...units, minNum: 0, adjustMinNum: 7, transferMinNum: 7 },
    ],
    carStock: [{ id: `${VAN}-${PRODUCT}`, headId: VAN, prodId: PRODUCT, totalNum: before - 2 }, { id: 'N1', headId: VAN, prodId: 'PR-4004', totalNum: 7 }],
  }
  expect((await driver.post('/qz/invTransfer/insert', count)).success).toBe(true)
  const rows = (await driver.get<{ id: string; totalNum: number }[]>('/qz/carStock/queryAll', { headId: VAN })).result
  expect([await stock(driver), rows.find(({ id }) => id === 'N1')?.totalNum]).toEqual([before - 5 - 2, 7])
  expect((await driver.get<Row[]>('/qz/invTransferItem/queryAll', { headId: 'C1' })).result).toHaveLength(2)
  // Begun before on another phone, it would take the same goods off once more; begun since, it finds others missing.
  expect(await driver.post('/qz/invTransfer/insert', { ...count, id: 'C2' })).toMatchObject({ success: false, outdated: true })
  expect(await driver.post('/qz/invTransfer/insert', { ...count, id: 'C3', carStock: rows, invTransferItem: [{ id: 'C3-1', prodId: PRODUCT, transferMinNum: -2 }] })).toMatchObject({ success: true })
  expect(await stock(driver)).toBe(before - 5 - 4)
})
