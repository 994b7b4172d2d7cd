// @vitest-environment node
import type { FastifyInstance } from 'fastify'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { buildServer } from './app.ts'
import type { Row } from './store.ts'
import { signIn } from './test.client.ts'

type Client = Awaited<ReturnType<typeof signIn>>

let app: FastifyInstance
/** ZHENGHAO works in Suzhou, with DL-03 and its outlets. All others look after customers, outlets and vans elsewhere. */
const users = {} as Record<'ZHENGHAO' | 'ZHANGWEI' | 'LINHUI' | 'CHENJIE' | 'LIMING' | 'WANGFANG', Client>
/**
 * The table below rests on this pair: ZHENGHAO may name this outlet, which belongs to DL-03, but
 * not the next one.
 */
const OUTLET = 'ST-00005'
const STRANGE = 'ST-00006'

// One server with one store in memory serves the whole file, so what a test saves is still there
// for those after it. Hence ids such as C1, G1 and K1 belong to one test each; a new test needs
// ids of its own, or it would meet records that others have left.
beforeAll(async () => {
  app = await buildServer({ dataDir: ':memory:' })
  for (const login of ['ZHENGHAO', 'ZHANGWEI', 'LINHUI', 'CHENJIE', 'LIMING', 'WANGFANG'] as const) users[login] = await signIn(app, login)
})
afterAll(() => app.close())

/**
 * Most cases leave the `id` of the line empty or give a fresh one; one puts the id of an
 * opportunity here to see it refused. The amount equals `afterAmount` of `van`, so a sale and its
 * single line agree.
 */
const goods = (id: string) => [{ id, prodId: 'PR-1001', qty: 1, promoTotalAmount: 1_000_000 }]
const van = { orderType: 'Car Order', orderStatus: 'Closed', repertoryId: 'CAR-DL-03-1', dotId: OUTLET, afterAmount: 1_000_000 }
const move = { storageType: 'CAR TAKE', storageStatus: 'Refer', carId: 'CAR-DL-03-1', warehouseId: 'WH-DL-03', invTransferItem: goods('L') }

/** What ZHENGHAO may save, and the field by which he tries to reach further. */
test.each<[what: string, path: string, own: object, strange: object]>([
  ['an outlet of a dealer', '/qz/accounts/insertDot', { acctName: '人民路店', acctParentId: 'DL-03' }, { acctParentId: 'DL-01' }],
  ['the prices of an outlet', '/qz/accounts/insertDot', { acctName: '观前街店', acctParentId: 'DL-03', priceListId: 'PL-DL-03' }, { priceListId: 'PL-KA-01' }],
  [
    'the address of an outlet', '/qz/accounts/insertDot', { acctName: '干将路店', acctParentId: 'DL-03', mainAddrId: `ADDR-${OUTLET}` },
    { mainAddrId: `ADDR-${STRANGE}` },
  ],
  [
    'the team of an outlet', '/qz/accounts/insertDot', { acctName: '广济路店', acctParentId: 'DL-03', teamPostnIds: ['POS-SZ-11'] },
    { teamPostnIds: ['POS-SZ-11', 'POS-NJ-11'] },
  ],
  ['an order', '/mobile/order/upsert', { dotId: OUTLET, salesOrderItem: goods('') }, { dotId: STRANGE }],
  ['an order taken offline', '/mobile/order/offlineOrderInsert', { dotId: OUTLET, salesOrderItem: goods('') }, { dotId: STRANGE }],
  ['a sale from a van', '/qz/carSalesOrder/insert', { ...van, orderItemList: goods('V') }, { dotId: STRANGE }],
  ['the van of a sale', '/qz/carSalesOrder/insert', { ...van, orderItemList: goods('W') }, { repertoryId: 'CAR-DL-01-1' }],
  ['goods from a warehouse', '/qz/invTransfer/insert', move, { warehouseId: 'WH-DL-01' }],
  ['what a document takes them from', '/qz/invTransfer/insert', { ...move, outWarehouseId: 'WH-DL-03', invTransferItem: goods('M') }, { outWarehouseId: 'WH-DL-01' }],
  ['a contact', '/mobile/contact/contactsInsertOrUpdate', { contactsName: '沈老板', acctId: OUTLET }, { acctId: STRANGE }],
  ['whom a contact answers to', '/mobile/contact/contactsInsertOrUpdate', { contactsName: '沈经理', parContactId: 'CT-DL-03' }, { parContactId: 'CT-CU-01' }],
  ['the customer of an opportunity', '/mobile/opty/upsert', { optyName: '早餐奶', accntId: OUTLET }, { accntId: 'CU-01' }],
  ['the person of an opportunity', '/mobile/opty/upsert', { optyName: '早餐奶', contactId: 'CT-DL-03' }, { contactId: 'CT-CU-01' }],
  ['the opportunity of an activity', '/mobile/activity/upsert', { description: '回访' }, { optyId: 'OP-001' }],
  [
    'the customer of a quotation', '/mobile/quote/upsert',
    { quoteName: '报价', acctId: OUTLET, prodList: [{ prodId: 'PR-1001', qty: 1, promoPrice: 1 }] }, { acctId: 'CU-01' },
  ],
  [
    'the customer of a contract', '/mobile/agreement/upsert', { agrNumber: 'H1', agrCategory: 'DomesticAgr', postnId: 'POS-SZ-11', accntId: OUTLET },
    { accntId: 'CU-01' },
  ],
  ['the customer of a request', '/mobile/service/upsert', { abstracts: '换货', acctName: '门店', acctId: OUTLET }, { acctId: 'CU-01' }],
  ['the customer of a plan', '/mobile/workplan/upsert', { dec: '拜访', accntID: OUTLET }, { accntID: 'CU-01' }],
  ['a sign-in for a position', '/mobile/attendance/insert', { postnId: 'POS-SZ-11' }, { postnId: 'POS-NJ-11' }],
  ['a sign-in in an organisation', '/mobile/attendance/insert', { orgId: 'ORG-SZ-1' }, { orgId: 'ORG-NJ' }],
  [
    'a report for a position', '/mobile/CreditApply/commit', { accntName: '甲', phoneNum: '1', applyAmount: 1, certNum: '1' },
    { postnId: 'POS-NJ-11', orgId: 'ORG-SZ-1' },
  ],
  ['the owner of a check', '/qz/freezerCheck/upsert', { ownerPostnId: 'POS-SZ-11', code: 'F1' }, { ownerPostnId: 'POS-NJ-11', code: 'F2' }],
  ['photos of an outlet', '/mobile/image/insert', { module: 'X', parentid: OUTLET, url: 'a.jpg' }, { parentid: STRANGE }],
  ['photos of a person', '/mobile/image/insert', { module: 'contact', parentid: 'CT-DL-03', url: 'a.jpg' }, { parentid: 'CT-CU-01' }],
  // Approvals show the record that they are about to whoever has asked for them.
  ['the id of a record', '/mobile/CreditApply/commit', { accntName: '甲', phoneNum: '1', applyAmount: 1, certNum: '1', opFlag: 'commit' }, { id: 'OP-001' }],
  ['the id of a line', '/mobile/order/upsert', { dotId: OUTLET, salesOrderItem: goods('') }, { salesOrderItem: goods('OP-001') }],
  ['the id of a visit', '/qz/visitRecords/insert', { id: 'MY-VISIT', acctId: OUTLET, schedule: '2024-05-20', visitType: 'Visit' }, { id: STRANGE }],
  ['photos of an opportunity', '/mobile/image/insert', { module: 'Opportunity', parentid: '', url: 'a.jpg' }, { parentid: 'OP-001' }],
])('%s is within the reach of whoever names it', async (_what, path, own, strange) => {
  const { post } = users.ZHENGHAO
  // `strange` is spread last and wins over `own`: an order with dotId ST-00005 goes out with
  // ST-00006. The message must contain 无权, as the one that refuseForeign builds does, so a refusal
  // over a missing field does not pass for this one.
  expect(await post(path, { id: '', ...own, ...strange })).toMatchObject({ success: false, message: expect.stringMatching(/无权/) as string })
  // The same record without the strange value goes through, which shows that nothing else in it
  // was the reason for the refusal.
  expect(await post(path, { id: '', ...own })).toMatchObject({ success: true })
})

test('customers, leads, opportunities, contracts and notices are handed on to any colleague', async () => {
  const { get, post } = users.LINHUI
  const colleague = { postnId: 'POS-NJ-21' }
  // The order matters: C3 and C4 name the customer C1, and C5 gives the number H2 that C4 brings.
  // By then C1 has gone to a colleague, yet its maker may still name it, as refuseForeign lets
  // pass what has the user as `createdBy`.
  const given: [string, object][] = [
    ['/mobile/account/upsert', { id: 'C1', acctName: '江北中学' }],
    ['/mobile/clue/clueInsertOrUpdate', { id: 'C2', name: '学生奶', companyName: '江北中学' }],
    // Whoever has made a customer goes on naming him.
    ['/mobile/opty/upsert', { id: 'C3', optyName: '学生奶', accntId: 'C1' }],
    ['/mobile/agreement/upsert', { id: 'C4', agrNumber: 'H2', agrCategory: 'DomesticAgr', accntId: 'C1' }],
    [
      '/mobile/orderNotice/upsert',
      { id: 'C5', orderNoticeType: 'Domestic Order', contractCode: 'H2', saleMenName: '周强', prodList: [{ id: 'C6', prodName: '纯牛奶' }] },
    ],
  ]
  for (const [path, record] of given) {
    // A position counts for isColleague when an INNER_EMP holds it: POS-DL-1 is refused, POS-NJ-21
    // is taken. The path goes along as a message, so a failure in the loop tells which record it
    // was.
    expect(await post(path, { ...record, postnId: 'POS-DL-1' }), path).toMatchObject({ success: false })
    expect(await post(path, { ...record, ...colleague }), path).toMatchObject({ success: true })
  }
  // Handing on costs the maker the sight of the record, while its new owner finds it. Only
  // `postnId` was sent, yet `orgId` has become ORG-NJ-2.
  expect((await get('/mobile/opty/queryById', { id: 'C3' })).success).toBe(false)
  const now = await signIn(app, 'ZHOUQIANG')
  const { result } = await now.get('/mobile/opty/queryById', { id: 'C3' })
  expect(result).toMatchObject({ ...colleague, orgId: 'ORG-NJ-2' })
  // What it named before it keeps, also where its new owner could not choose that.
  expect((await users.ZHENGHAO.post('/mobile/opty/upsert', { ...result, id: 'C7', createdBy: '' })).success).toBe(false)
  // The whole record goes back with one field changed. Its `accntId` equals the stored one, so
  // refuseForeign skips it; the copy as C7 has no older record to compare with, so what it names
  // is checked.
  expect((await now.post('/mobile/opty/upsert', { ...result, optyName: '早餐奶' })).success).toBe(true)
})

test('whoever is given an opportunity passes on and orders what its customer wants, also where a colleague looks after him', async () => {
  const given = { id: 'G1', optyName: '学生奶', accntId: 'CU-01', postnId: 'POS-NJ-21' }
  const prodList = [{ id: 'G2', prodId: 'PR-1001', prodName: '纯牛奶', qty: 12, price: 3, promoPrice: 3 }]
  const notice = { id: 'G3', orderNoticeType: 'Domestic Order', contractCode: 'H4', saleMenName: '周强', optyId: 'G1', acctId: 'CU-01', prodList }
  const { post } = await signIn(app, 'ZHOUQIANG')
  // This has to come before the opportunity is handed over: until then CU-01 is out of reach.
  // Afterwards the same notice passes with `optyId` G1.
  expect((await post('/mobile/orderNotice/upsert', { ...notice, optyId: '' })).success).toBe(false)
  await users.LINHUI.post('/mobile/opty/upsert', given)
  expect((await post('/mobile/orderNotice/upsert', notice)).success).toBe(true)
  expect((await post('/mobile/account/optyToAccount', { id: 'CU-01' })).success).toBe(true)
  // An opportunity opens its own customer and no other: CU-01 is that of G1, CU-03 is not.
  expect((await post('/mobile/account/optyToAccount', { id: 'CU-03' })).success).toBe(false)
  // The answer is sent on as the order itself. CU-01, which was `accntId` in the opportunity, has
  // to come back as `dotId`.
  const { result } = await post('/mobile/opty/optyGenerateOrder', { ...given, prodList })
  expect(await post('/mobile/order/upsert', { ...result, orderStatus: 'Submitted' })).toMatchObject({ success: true, result: { dotId: 'CU-01' } })
})

test.each([
  ['a contract', '/mobile/agreement/upsert', { agrNumber: 'H3', agrCategory: 'DomesticAgr', accntId: 'CU-01', postnId: 'POS-CRM' }],
  ['a request', '/mobile/service/upsert', { abstracts: '换货', acctName: '门店' }],
  ['a registration', '/mobile/serviceReg/upsert', { acctName: '门店' }],
  ['a store', '/mobile/account/upsert', { acctType: 'STORE', acctName: '合肥店', acctParentId: 'COMES-LATER' }],
])('%s may be given to any organisation that is offered', async (_what, path, record) => {
  // The answer must carry ORG-AH as it was sent. COMES-LATER, the parent of the store, is no
  // account yet: refuseForeign finds no row for it and so has nothing to refuse.
  expect(await users.LINHUI.post(path, { id: '', ...record, orgId: 'ORG-AH' })).toMatchObject({ success: true, result: { orgId: 'ORG-AH' } })
})

test('the stock beside the lines of an order is that of a van of the user', async () => {
  const { get, post } = users.ZHENGHAO
  const { result } = await post('/qz/carSalesOrder/insert', { ...van, id: 'S1', orderStatus: 'New', orderItemList: goods('S1-1') })
  const stockNum = async (stockId: string) => (await get<Row[]>('/qz/carSalesOrderItem/queryAll', { orderId: result.id, stockId })).result[0]!.stockNum
  expect(await stockNum('CAR-DL-03-1')).toBeGreaterThan(0)
  // Another's van gives 0 and no error, as the lines are the user's to see but that stock is not.
  // The figure above zero before it shows that 0 is not the answer for every van.
  expect(await stockNum('CAR-DL-01-1')).toBe(0)
})

test("a count of one's own van neither takes nor shows what is others'", async () => {
  const stock = async () => (await users.ZHANGWEI.get<Row[]>('/qz/carStock/queryAll', { headId: 'CAR-DL-01-1' })).result
  const before = await stock()
  // The stock row sent along comes from ZHANGWEI's van, whichever van is counted. So a count of
  // CAR-DL-03-1 tries to overwrite what lies on CAR-DL-01-1, and `before` must still hold after
  // it.
  const count = (id: string, by: Client, carId: string) => by.post('/qz/invTransfer/insert', {
    id, storageType: 'CHECK', carId, carStock: [{ id: before[0]!.id, prodId: 'PR-4004', totalNum: 5 }],
    invTransferItem: [{ id: `${id}-1`, prodId: 'PR-4004', transferMinNum: 5 }],
  })
  expect((await count('K1', users.ZHENGHAO, 'CAR-DL-03-1')).success).toBe(true)
  expect(await stock()).toEqual(before)
  // K1 is by now the id of ZHENGHAO's count, so it is refused here even though the van is the
  // sender's own.
  expect((await count('K1', users.ZHANGWEI, 'CAR-DL-01-1')).success).toBe(false)
})

test('an outlet pays for an order after it is gone', async () => {
  const { get, post } = users.ZHANGWEI
  await post('/mobile/account/upsert', { id: 'GONE', acctName: '流动摊位' })
  await post('/qz/carSalesOrder/insert', { ...van, id: 'V1', repertoryId: 'CAR-DL-01-1', dotId: 'GONE', dotName: '流动摊位', orderItemList: goods('V1-1') })
  // From here on there is no account GONE to look up. The receipt sends neither store nor name, so
  // both have to come from the order V1, which was given them as `dotId` and `dotName`.
  await get('/mobile/account/deleteById', { id: 'GONE' })
  expect((await post('/qz/receipt/insert', { id: 'V2', orderId: 'V1', receiptAmount: 1, payAmount: 1 })).result).toMatchObject({ storeId: 'GONE', storeName: '流动摊位' })
  // In another guise the order would be paid twice.
  expect((await post('/qz/receipt/insert', { id: 'V3', orderId: ['V1'], receiptAmount: 1, payAmount: 1 })).success).toBe(false)
})

test('a picture that another record shows goes with none of a stranger', async () => {
  const { get, post } = users.ZHENGHAO
  const [{ url }] = (await users.LIMING.get<Row[]>('/mobile/image/queryByExamplePage', { module: 'SOS', parentid: SHELF })).result as [Row]
  expect((await post('/mobile/image/insert', { id: 'THEFT', module: 'X', parentid: '', url: String(url).split('/storage/')[1] })).success).toBe(false)
  // Asked for although THEFT was refused: had it been stored, deleting it could take the file from
  // the record that owns it. The picture must still open for LIMING afterwards.
  await get('/mobile/image/deleteById', { id: 'THEFT' })
  expect((await users.LIMING.raw(String(url).split('/action')[1]!)).statusCode).toBe(200)
})

/**
 * The test above reads this only when it runs, after the whole file has loaded. The table below is
 * built during loading, so this has to stand before it.
 */
const SHELF = `CI-${STRANGE}-SOS-1`

test.each<[what: string, path: string, params: Record<string, string>, owner: keyof typeof users]>([
  ['the people of an outlet', '/mobile/pick/queryContact', { accntId: STRANGE }, 'ZHANGWEI'],
  ['addresses', '/mobile/pick/queryAddr', { accntId: STRANGE }, 'CHENJIE'],
  ["a dealer's regions", '/mobile/pick/queryMultiSaleRegion', { accntId: 'DL-01' }, 'CHENJIE'],
  ['what a dealer trades in', '/mobile/pick/queryAccntLov1', { accntId: 'DL-01' }, 'LIMING'],
  ['price lists', '/mobile/pick/queryMultiPriceList', { accntId: 'DL-01' }, 'ZHANGWEI'],
  ['the prices of a chain', '/qz/picker/queryPriceListItem', { priceListId: 'PL-KA-01' }, 'WANGFANG'],
  ['photos', '/mobile/image/queryByExamplePage', { module: 'SOS', parentid: SHELF }, 'LIMING'],
])('%s are shown to those concerned alone', async (_what, path, params, owner) => {
  // The owner asks first, with the same parameters: an empty list for ZHENGHAO proves something
  // only where there are rows to hide.
  expect((await users[owner].get<Row[]>(path, params)).result.length).toBeGreaterThan(0)
  expect((await users.ZHENGHAO.get<Row[]>(path, params)).result).toEqual([])
})

test("what belongs to a new record may arrive after that has become a colleague's, from its maker alone", async () => {
  const { post } = users.LINHUI
  // At the first call the account D1 does not exist yet, and an address may come before it. The
  // `post` of the last parameter hides the outer one, so another client can send the same address.
  const address = (id: string, addrType: string, { post }: Client = users.LINHUI) => post('/mobile/accntAddress/upsert', { id, acctId: 'D1', addrType, city: '南京市' })
  expect((await address('D2', '收货地址')).success).toBe(true)
  await post('/mobile/account/upsert', { id: 'D1', acctName: '浦口中学', postnId: 'POS-NJ-21' })
  // D1 now belongs to POS-NJ-21, but the sender has made it, and that is enough. ZHENGHAO has not,
  // and is refused.
  expect((await address('D3', '注册地址')).success).toBe(true)
  expect((await address('D4', '收货地址', users.ZHENGHAO)).success).toBe(false)
  const { result } = await (await signIn(app, 'ZHOUQIANG')).get<Row[]>('/mobile/account/queryByExamplePage', { searchText: '浦口中学' })
  expect(result).toMatchObject([{ id: 'D1', mainAddrId: 'D3' }])
  // A photo of a visit waited on the phone while its user took up another position.
  const traveller = await signIn(app, 'ZHANGWEI')
  await traveller.post('/qz/visitRecords/insert', { id: 'D5', acctId: STRANGE, schedule: '2024-05-20', visitType: 'Visit' })
  // Has to follow the visit: D5 is made in one position, and its photo D6 is sent from another.
  await traveller.post('/mobile/postn/changeLoginPostn', { postnId: 'POS-NJ-12' })
  const photo = (client: Client, id: string) => client.post('/mobile/image/insert', { id, module: 'visitExecuteDetail', parentid: 'D5', url: 'a.jpg' })
  expect([(await photo(traveller, 'D6')).success, (await photo(users.ZHENGHAO, 'D7')).success]).toEqual([true, false])
})

test("goods on a van are offered at no stranger's prices, and nobody reads the figures of another's store", async () => {
  const prices = async (dotId: string) => (
    await users.ZHENGHAO.get<Row[]>('/qz/carStock/queryAll', { headId: 'CAR-DL-03-1', dotId })
  ).result.map(({ salePrice }) => salePrice)
  // A strange outlet is not refused but answered with the prices that hold without any outlet. The
  // next line guards this one: if OUTLET gave the same prices too, the equality would prove
  // nothing.
  expect(await prices('KS-001')).toEqual(await prices(''))
  expect(await prices(OUTLET)).not.toEqual(await prices(''))
  const figures = { acctId: 'KS-001', prodId: 'PR-1001' }
  const read = async (client: Client) => (await client.get('/mobile/directOrderItem/queryOrderProductData', figures)).success
  expect([await read(users.WANGFANG), await read(users.ZHENGHAO)]).toEqual([true, false])
})
