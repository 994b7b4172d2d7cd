// @vitest-environment node
import type { FastifyInstance } from 'fastify'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { buildServer } from '../../app.ts'
import type { Row } from '../../store.ts'
import { signIn } from '../../test.client.ts'

let app: FastifyInstance
// Each test gets a new server with its own in-memory data, so what one creates or deletes cannot
// disturb another.
beforeEach(async () => void (app = await buildServer({ dataDir: ':memory:' })))
afterEach(() => app.close())

type Person = Awaited<ReturnType<typeof signIn>>
const LIST = '/mobile/product/queryByExamplePage'
/**
 * The large page size keeps the catalogue from being cut off at a default page, which matters
 * where lengths are compared; a query may still override it.
 */
const found = async (who: Person, query: Record<string, string>) => (await who.get<Row[]>(LIST, { pageSize: '100', ...query })).result
const PRODUCT = {
  prodName: '青竹燕麦奶', prodCode: '9001', factoryPrice: '2', price: '3.5', promoPrice: '3', prodGroup: 'Drink', prodMatSeries: 'Drink',
  batteryType: 'New',
}

// Both requests belong to attempt `a`, numbered 1 and 2, but switch different products. The second
// replaces the first, so `one` must be back at N and only `other` at Y.
test('own products are switched as the last try says, once', async () => {
  const { headers, get, post } = await signIn(app, 'WANGFANG')
  await post('/mobile/personalProduct/insertProduct', {})
  const rows = async () => (await get<Row[]>('/mobile/personalProduct/queryAll', { currentCount: '0' })).result
  const before = await rows()
  const [one, other] = before.filter(({ selectStatus }) => selectStatus === 'N')
  for (const [at, row] of [one!, other!].entries()) {
    const payload = [{ id: row.id, selectStatus: 'Y' }]
    await app.inject({ method: 'POST', url: '/action/mobile/personalProduct/batchInsert', headers: { ...headers, 'x-attempt': `a/${at + 1}` }, payload })
  }
  expect(await rows()).toEqual(before.map((row) => (row.id === other!.id ? { ...row, selectStatus: 'Y' } : row)))
})

test('series and price narrow the catalogue, and "所有系列" does not', async () => {
  const who = await signIn(app, 'LINHUI')
  const all = await found(who, { prodSelectPms: '所有系列' })
  const cheap = await found(who, { prodSelectPms: 'Yogurt', prodlowPrice: '4', prodhighPrice: '6' })
  // Comparing with as many `true`s as there are rows would also pass for an empty result, so the
  // next line demands at least one row, and fewer than the whole catalogue.
  expect(cheap.map(({ prodMatSeries, price }) => prodMatSeries === 'Yogurt' && Number(price) >= 4 && Number(price) <= 6)).toEqual(Array(cheap.length).fill(true))
  expect([cheap.length > 0, cheap.length < all.length]).toEqual([true, true])
})

// The steps build on each other: the product is created, its picture fetched, the product renamed,
// a second one with the same code refused, and at last it is deleted.
test('a new product can be ordered like others of its group, and its picture comes back by its address', async () => {
  const [who, dealer] = [await signIn(app, 'LINHUI'), await signIn(app, 'CHENJIE')]
  const prodImgUrl = `data:image/jpeg;base64,${Buffer.from('a picture').toString('base64')}`
  expect((await dealer.post('/mobile/product/upsert', PRODUCT)).success).toBe(false)
  const { result } = await who.post('/mobile/product/upsert', { ...PRODUCT, prodImgUrl, picture: 'posted/other.jpg' })
  expect(result).toMatchObject({ price: 3.5, minUnit: 'Box', descLogisBill: '常温' })
  // The address comes back absolute and with the `/action` prefix, while `raw` is given the path
  // without either.
  const path = new URL(String(result.prodImgUrl)).pathname.replace('/action', '')
  expect((await who.raw(path)).body).toBe('a picture')
  // Saved again with that address it keeps its picture.
  expect((await who.post('/mobile/product/upsert', { ...result, prodName: '燕麦奶' })).result).toMatchObject({ prodImgUrl: result.prodImgUrl, prodName: '燕麦奶' })
  expect((await who.post('/mobile/product/upsert', PRODUCT)).message).toBe('产品编码已存在')

  expect((await dealer.get('/mobile/product/deleteById', { id: result.id })).success).toBe(false)
  // A product that a price list still names is refused even to the user who may delete others.
  expect((await who.get('/mobile/product/deleteById', { id: 'PR-1001' })).message).toBe('产品仍在价目表中')
  expect((await who.get('/mobile/product/deleteById', { id: result.id })).success).toBe(true)
  // Both the first name and the new one contain this text, so an empty result shows that the
  // product is gone, not merely renamed.
  expect(await found(who, { searchText: '燕麦' })).toEqual([])
})

test('what a user chooses of the products is his alone, and the gift pool of his phone', async () => {
  const [who, other] = [await signIn(app, 'WANGFANG'), await signIn(app, 'TANGJING')]
  const path = '/mobile/personalProduct'
  // The same path answers two questions: with `currentCount` it gives the user's own rows to
  // choose from, without it the gift pool of the phone.
  const rows = async (person: Person) => (await person.get<Row[]>(`${path}/queryAll`, { currentCount: '0' })).result
  const gifts = async () => (await who.get<Row[]>(`${path}/queryAll`)).result.map(({ prodId }) => prodId)
  const before = await gifts()
  // Before `insertProduct` the user has no rows of his own, yet the gift pool already holds
  // products; a choice adds to these.
  expect([await rows(who), before.length > 0]).toEqual([[], true])
  await who.post(`${path}/insertProduct`, {})
  const [row] = await rows(who)
  const choice = [{ id: row!.id, prodId: row!.prodId, selectStatus: 'Y' }]
  // Knowing the id of somebody else's row is not enough to switch it: the other user is refused,
  // and the same request from its owner goes through.
  expect((await other.post(`${path}/batchInsert`, choice)).success).toBe(false)
  expect((await who.post(`${path}/batchInsert`, choice)).success).toBe(true)
  expect([(await gifts()).length, await rows(other)]).toEqual([before.length + 1, []])
})

// The request names another price list on purpose; the base price must still come out below the
// sale price.
test('a dealer sees his own prices, whatever lists he asks for', async () => {
  const dealer = await signIn(app, 'CHENJIE')
  const [row] = (await dealer.get<Row[]>('/qz/product/queryDmsShowProdPage', { priceListId: 'PL-KA-01' })).result
  expect(row).toMatchObject({ prodCode: '1001', unit: 'Case', minUnit: 'Box' })
  expect(Number(row!.basePrice)).toBeLessThan(Number(row!.salePrice))
})
