// @vitest-environment node
import type { FastifyInstance } from 'fastify'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { buildServer } from '../../app.ts'
import type { Row } from '../../store.ts'
import { signIn } from '../../test.client.ts'

let app: FastifyInstance
let user: Awaited<ReturnType<typeof signIn>>
beforeAll(async () => {
  // Both tests share this one server and its records, so the second removes the contract it adds.
  app = await buildServer({ dataDir: ':memory:' })
  user = await signIn(app, 'LINHUI')
})
afterAll(() => app.close())

const LIST = '/mobile/agreement/queryByExamplePage'
/**
 * The default for who is read at each call, so it finds the user that beforeAll has signed in by
 * then.
 */
const rows = async (path: string, params = {}, who = user) => (await who.get<Row[]>(path, params)).result

test('contracts are found by the text and by the code of their category, and dealers\' agreements without one', async () => {
  const byText = await rows(LIST, { agrCategory: '国内合同', security: 'my' })
  // Without this, two empty lists would pass the comparison below.
  expect(byText).not.toHaveLength(0)
  expect(await rows(LIST, { agrCategory: 'DomesticAgr', security: 'my' })).toEqual(byText)
  const partner = await signIn(app, 'ZHAOLEI')
  for (const who of [user, partner]) {
    // Reducing the codes to a set shows two things at once: something was found, and nothing of
    // another category came with it.
    const abroad = await rows(LIST, { agrCategory: '国际合同', security: 'my' }, who)
    expect([...new Set(abroad.map(({ agrCategory }) => agrCategory))]).toEqual(['InternationalAgr'])
  }
  // No category is asked for here, so only agreements that have none themselves can match.
  expect(await rows(LIST, { accntId: 'TD-2' }, partner)).toMatchObject([{ id: 'AG-TD-2' }])
})

test('a contract takes its products and demands with it, and only its own people reach them', async () => {
  const [customer] = await rows('/mobile/account/queryByExamplePage')
  const contract = { id: 'AGR-N', agrCategory: 'DomesticAgr', agrNumber: 'N1', accntId: customer!.id }
  // The salesman is checked last, so this message also shows that number, category and customer
  // were accepted.
  expect(await user.post('/mobile/agreement/upsert', { ...contract, postnId: '' })).toMatchObject({ success: false, message: '请选择业务员' })
  // A colleague's contract stays in sight of whoever wrote it.
  expect(await user.post('/mobile/agreement/upsert', { ...contract, postnId: 'POS-NJ-11' })).toMatchObject({ success: true })
  expect((await rows(LIST, { agrCategory: '国内合同', security: 'my' }))[0]).toMatchObject({ id: 'AGR-N' })

  // Only agrDetail needs a product name, so an empty demand is valid.
  const parts = { agrDetail: { prodName: '牛奶' }, agrDemand: {} }
  const other = await signIn(app, 'ZHENGHAO')
  for (const [path, part] of Object.entries(parts)) {
    expect((await user.post(`/mobile/${path}/upsert`, { ...part, agrId: 'AGR-N' })).success).toBe(true)
    expect(await other.post(`/mobile/${path}/upsert`, { ...part, agrId: 'AGR-N' })).toMatchObject({ success: false })
    // An empty part matches any row, but the array still has to hold exactly one.
    expect(await rows(`/mobile/${path}/queryByExamplePage`, { agrId: 'AGR-N' })).toMatchObject([part])
    expect(await rows(`/mobile/${path}/queryByExamplePage`, { agrId: 'AGR-N' }, other)).toEqual([])
  }
  // The refused attempt has to come first, while the contract is still there to be refused.
  expect((await other.get('/mobile/agreement/deleteById', { id: 'AGR-N' })).success).toBe(false)
  expect((await user.get('/mobile/agreement/deleteById', { id: 'AGR-N' })).success).toBe(true)
  for (const path of Object.keys(parts)) expect(await rows(`/mobile/${path}/queryByExamplePage`, { agrId: 'AGR-N' })).toEqual([])
})
