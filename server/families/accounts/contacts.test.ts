// @vitest-environment node
import type { FastifyInstance } from 'fastify'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { buildServer } from '../../app.ts'
import type { Row } from '../../store.ts'
import { signIn } from '../../test.client.ts'

/**
 * Checks contacts, the chart drawn from their parent links, customers made from a scanned card,
 * and follow-up notes, as LINHUI and, for what must stay closed, as CHENJIE. One server in memory
 * serves all the tests and is not reset, so records pile up from test to test: each uses ids of
 * its own, and their order matters where a search counts its hits.
 */
let app: FastifyInstance
beforeAll(async () => void (app = await buildServer({ dataDir: ':memory:' })))
afterAll(() => app.close())

test('a chart shows everybody around a contact, even where two stand above each other', async () => {
  const { get, post } = await signIn(app, 'LINHUI')
  const { result } = await get<Row[]>('/mobile/contact/queryByExamplePage', { security: 'my' })
  const { id, parContactId } = result.find((row) => row.parContactId)!
  const { list } = await get('/mobile/contact/treelist', { id: String(id) })
  // The chart is asked for by the lower contact, yet starts from the one above him and lists him
  // among its children.
  expect(list).toMatchObject({ id: parContactId, children: expect.arrayContaining([expect.objectContaining({ id })]) })
  const head = result.find((row) => row.id === parContactId)!
  // Now each of the two is the other's parent. A climb to the top that did not notice the loop
  // would never end.
  await post('/mobile/contact/contactsInsertOrUpdate', { ...head, parContactId: id })
  expect((await get('/mobile/contact/treelist', { id: String(id) })).success).toBe(true)
  const other = await signIn(app, 'CHENJIE')
  expect((await other.get('/mobile/contact/treelist', { id: String(id) })).success).toBe(false)
})

test('a chart of any depth is answered, with the one who was asked for', async () => {
  const { get, post } = await signIn(app, 'LINHUI')
  // For 0 the spread adds nothing, so T0 has no parent; T1 hangs below T0, T2 below T1, and so on
  // in a single chain.
  const row = (at: number) => ({ id: `T${at}`, contactsName: '某人', ...(at && { parContactId: `T${at - 1}` }) })
  await post('/mobile/contact/contactsInsertOrUpdate', Array.from({ length: 6000 }, (_, at) => row(at)))
  // These are the top, the middle and the bottom of 6000 levels. Only the contact asked for must
  // appear, so the chart may leave out others.
  for (const id of ['T0', 'T3000', 'T5999']) expect(JSON.stringify((await get('/mobile/contact/treelist', { id })).list)).toContain(`"${id}"`)
})

test('a card makes a customer with his contact once, however often it is sent', async () => {
  const { get, post } = await signIn(app, 'LINHUI')
  // The ids are chosen by the sender, which is how the second sending can be matched with the
  // first.
  const sent = { accntId: 'N1', contactId: 'N2', accntName: '金陵便利', acctType: '普通客户', contactsName: '顾文斌', mobilePhone: '13800000001', isEffective: 'Y' }
  for (const _ of [1, 2]) expect((await post('/mobile/account/cardScanNewAccount', sent)).result).toMatchObject({ id: 'N1', acctName: '金陵便利' })
  const { result } = await get<Row[]>('/mobile/contact/queryByExamplePage', { searchText: '顾文斌' })
  // An array must match in length too, so a second copy would fail here. The next test stores
  // another contact of this name and therefore has to come later.
  expect(result).toMatchObject([{ id: 'N2', acctId: 'N1', acctName: '金陵便利' }])
})

test('a contact made of a card comes back with its picture', async () => {
  const { post } = await signIn(app, 'LINHUI')
  // The picture arrives before its contact exists; `parentid` alone ties the two together. The
  // contact is then sent without a `url`, so the one in the answer comes from the server.
  await post('/mobile/image/upsert', { module: 'contact', parentid: 'N3', url: 'data:image/jpeg;base64,AA==' })
  expect((await post<Row>('/mobile/contact/contactsInsertOrUpdate', { id: 'N3', contactsName: '顾文斌' })).result.url).toBeTruthy()
})

test('follow-ups are for those who see the record, and gone only by their author', async () => {
  const mine = await signIn(app, 'LINHUI')
  const other = await signIn(app, 'CHENJIE')
  const query = { type: 'accnt', accntId: 'CU-01' }
  const note = { id: 'F1', accntId: 'CU-01', description: '已约', dt: '2024-05-20 10:00' }
  expect((await other.post('/mobile/flowUp/insert', note)).success).toBe(false)
  await mine.post('/mobile/flowUp/insert', note)
  expect((await other.get<Row[]>('/mobile/flowUp/queryFlowUpList', query)).result).toEqual([])
  // The note was sent without `emp`, so the name of its author is added by the server.
  expect((await mine.get<Row[]>('/mobile/flowUp/queryFlowUpList', query)).result).toContainEqual(expect.objectContaining({ id: 'F1', emp: '林慧' }))
  // The refused attempt comes first, while the note is still there to be deleted.
  expect((await other.get('/mobile/flowUp/deleteById', { id: 'F1' })).success).toBe(false)
  expect((await mine.get('/mobile/flowUp/deleteById', { id: 'F1' })).success).toBe(true)
})
