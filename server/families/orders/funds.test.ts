// @vitest-environment node
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { FastifyInstance } from 'fastify'
import { buildServer } from '../../app.ts'
import type { Row } from '../../store.ts'
import { signIn } from '../../test.client.ts'

let app: FastifyInstance
beforeEach(async () => void (app = await buildServer({ dataDir: ':memory:' })))
afterEach(() => app.close())

type Person = Awaited<ReturnType<typeof signIn>>
type Sums = Record<'receivabelAmount' | 'receivedAmount' | 'oweAmount', number>
type Outlet = Sums & { id: string; storeId: string }

const outlets = async (who: Person) => (await who.get<Outlet[]>('/qz/Receivable/queryByExamplePage', { acctType: 'dot', pageSize: '500' })).result
const orders = async (who: Person, dotId: string, more = {}) => (await who.get<Row[]>('/qz/carSalesOrder/queryAll', { dotId, ...more })).result
const open = (rows: Row[]) => rows.reduce((sum, row) => sum + Number(row.uncheckedCash), 0)

test('what an outlet owes is what its orders lack, and a payment lowers both, once', async () => {
  const dealer = await signIn(app, 'CHENJIE')
  const rows = await outlets(dealer)
  const sums = (await dealer.get<Sums>('/qz/Receivable/countAmountOfStore', { acctType: 'dot' })).result
  expect(rows.reduce((sum, row) => sum + row.oweAmount, 0)).toBeCloseTo(sums.oweAmount, 2)

  const { storeId, oweAmount } = rows[0]!
  expect(open(await orders(dealer, storeId))).toBeCloseTo(oweAmount, 2)
  const receipt = { id: 'R1', storeId, receiptAmount: '10.50', payAmount: 10, reliefAmount: 0.5, payMethod: 'Cash', orderId: '' }
  for (const _time of [1, 2]) expect((await dealer.post('/qz/receipt/insert', receipt)).success).toBe(true)
  const now = (await dealer.get<Outlet>('/qz/Receivable/queryById', { Id: storeId })).result
  expect(now.oweAmount).toBeCloseTo(oweAmount - 10.5, 2)
  expect(open(await orders(dealer, storeId))).toBeCloseTo(oweAmount - 10.5, 2)
  expect((await dealer.get('/qz/receipt/queryById', { Id: 'R1' })).result).toMatchObject({
    dealerName: '南京金穗食品贸易有限公司', receiptNo: expect.stringMatching(/^SK\d+/),
  })
})

test('outlets, orders and receipts of another dealer stay his', async () => {
  const [dealer, other] = [await signIn(app, 'CHENJIE'), await signIn(app, 'ZHENGHAO')]
  const [{ storeId }] = await outlets(dealer) as [Outlet]
  await dealer.post('/qz/receipt/insert', { id: 'R1', storeId, receiptAmount: 1, payAmount: 1 })
  const asked = [
    other.get('/qz/Receivable/queryById', { Id: storeId }), other.get('/qz/carSalesOrder/queryAll', { dotId: storeId }),
    other.get('/qz/receipt/queryById', { Id: 'R1' }), other.post('/qz/receipt/insert', { storeId, receiptAmount: 1, payAmount: 1 }),
  ]
  expect((await Promise.all(asked)).map(({ success }) => success)).toEqual([false, false, false, false])
  expect((await other.get<Row[]>('/qz/receipt/queryAll', { storeId })).result).toEqual([])
})

test.each([
  ['monthFilter', '2024-05', '', ['2024-05-31']],
  ['quarterFilter', '2024-04', '2024-06', ['2024-04-01', '2024-05-31', '2024-06-30']],
  ['yearFilter', '2024', '', ['2024-03-31', '2024-04-01', '2024-05-31', '2024-06-30']],
])('%s %s covers its days', async (filterType, filterParm1, filterParm2, days) => {
  const { inPeriod } = await import('../../receivables.ts')
  const all = ['2023-12-31', '2024-03-31', '2024-04-01', '2024-05-31', '2024-06-30']
  expect(all.filter((created) => inPeriod({ id: '', created }, { params: { filterType, filterParm1, filterParm2 } }))).toEqual(days)
})

test('balances of a warehouse come to its stock; sold goods are reported for own customers alone', async () => {
  const dealer = await signIn(app, 'CHENJIE')
  const storages = (await dealer.get<Row[]>('/mobile/stockSellStorage/queryByExamplePage')).result
  const [product] = (
    await dealer.get<{ prodCode: string; balanceList: { bigNum: number; smallNum: number }[] }[]>(
      '/mobile/stockSellStorage/queryProdListByStorageId', { id: storages[0]!.id }
    )
  ).result
  const stock = (await dealer.get<Row[]>('/qz/carStock/queryAll', { headId: storages[0]!.id })).result.find(({ prodCode }) => prodCode === product!.prodCode)!
  const total = product!.balanceList.reduce((sum, { bigNum, smallNum }) => sum + bigNum * Number(stock.maxTransferCount) + smallNum * Number(stock.minTransferCount), 0)
  expect(total).toBe(stock.totalNum)
  const [{ storeId }] = await outlets(dealer) as [Outlet]
  const report = (accntCode: string, qty = '1.5') => dealer.post('/mobile/sellVolume/insert', {
    id: 'V1', dataOperationType: 'new', accntCode, accntName: '网点', prodCode: product!.prodCode, qty,
  })
  expect([(await report(storeId)).success, (await report('DL-03')).success]).toEqual([true, false])
  // The answer was lost, and the dealer corrects himself before he sends it again.
  await report(storeId, '2')
  const saved = (await dealer.get<Row[]>('/mobile/sellVolume/queryByExamplePage')).result.filter(({ id }) => id === 'V1')
  expect(saved.map(({ qty, dataOperationType }) => [qty, dataOperationType])).toEqual([['2', undefined]])
})
