// @vitest-environment node
import type { FastifyInstance } from 'fastify'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { buildServer } from '../../app.ts'
import type { Row } from '../../store.ts'
import { signIn } from '../../test.client.ts'

/**
 * Runs the count, batch and sales routes against one server that the three tests share, and reads
 * each result back through the matching query. Each test signs in its own user and uses its own
 * record ids, C, B and S, to tell its records from others. Several requests are sent twice on
 * purpose, since a repeated id must end in the same record.
 */
let app: FastifyInstance
beforeAll(async () => void (app = await buildServer({ dataDir: ':memory:' })))
afterAll(() => app.close())

const rows = (reply: { result: unknown }) => reply.result as Row[]

test('a count replaces the stock of its product, and its change is noted once', async () => {
  const user = await signIn(app, 'ZHANGWEI')
  const at = { acctId: rows(await user.get('/qz/accounts/queryAllAcctPage', { acctType: 'Store', security: 'my' }))[0]!.id, prodId: 'PR-1001' }
  const stock = async () => rows(await user.get('/qz/stockItem/queryByExamplePage', at))
  const send = (id: string, maxUnitCount: unknown, minUnitCount: unknown) =>
    user.post('/qz/stockItem/insertStockInfo', { id, acctId: at.acctId, prodList: [{ prodId: at.prodId, maxUnitCount, minUnitCount }] })

  await send('C1', 4, '5')
  // The second sending finds C2-PR-1001 already noted and leaves the earlier counts out, so the
  // change still starts from 4 and 5, not from the 2 and 0 just saved.
  for (let time = 0; time < 2; time++) await send('C2', '2', 0)
  // With 24 small units to a big one, 2 × 24 + 0 gives 48.
  expect(await stock()).toMatchObject([{ beforeStockBigUnit: 2, beforeStockMinUnit: 0, minimumUnitNum: 48 }])
  const changes = rows(await user.get('/qz/stockTrade/queryByExamplePage', at)).filter(({ id }) => id.startsWith('C'))
  expect(changes).toMatchObject([
    { bigUnitTransactionNum: 4 },
    { bigUnitBeforeCount: 4, bigUnitTransactionNum: 2, minUnitBeforeCount: 5, minUnitTransactionNum: 0 },
  ])
  // Only plain digits pass as a count, so empty, fractional and negative ones are refused.
  for (const count of ['', '1.5', -1]) expect(await send('C3', count, 1)).toMatchObject({ success: false })
})

test('batches are saved as their marks say, and only where the user may see the store', async () => {
  const user = await signIn(app, 'WANGFANG')
  const at = { acctId: 'KS-001', prodId: 'PR-4004' }
  const line = { ...at, productDate: '2024-05-01', minUnitCount: '2.5' }
  // B2 has an empty mark and is skipped, which is why only B1 is found below.
  const insert = (by = user) => by.post('/qz/kaBatch/insert', {
    ...at, batchList: [{ ...line, id: 'B1', batchNum: '20240501 A01', dataOperationType: 'new' }, { ...line, id: 'B2', dataOperationType: '' }],
  })
  expect(await insert(await signIn(app, 'CHENJIE'))).toMatchObject({ success: false })
  await insert()
  const batches = async () => rows(await user.get('/qz/kaBatch/queryByExamplePage', at)).filter(({ id }) => /^B\d/.test(id))
  expect(await batches()).toMatchObject([{ id: 'B1', minUnitCount: '2.5', recordName: '王芳', prodCode: '4004' }])
  // The update leaves out batchNum, and the saved one must survive it.
  await user.post('/qz/kaBatch/batchUpdate', [{ ...line, id: 'B1', minUnitCount: 9, dataOperationType: 'update' }])
  expect(await batches()).toMatchObject([{ id: 'B1', minUnitCount: 9, batchNum: '20240501 A01' }])
})

test('what an outlet sold comes back as one group with its lines', async () => {
  const user = await signIn(app, 'CHENJIE')
  const { id: acctId } = rows(await user.get('/qz/accounts/queryAllAcctPage', { acctType: 'Store' }))[0]!
  const saleUnits = [{ unitName: 'Case', unitCount: '3' }, { unitName: 'Box', unitCount: '0' }]
  const sold = { id: 'S1', acctId, startDate: '2024-05-01', endDate: '2024-05-07', remark: '五一', prodList: [{ prodId: 'PR-1001', saleUnits }] }
  for (let time = 0; time < 2; time++) expect(await user.post('/qz/saleVolume/insert', sold)).toMatchObject({ success: true })
  expect(rows(await user.get('/qz/saleVolume/saleVolumeGroup', { acctId }))[0]).toMatchObject({ uniqueVolumeId: 'S1', submitterName: '陈杰', remark: '五一' })
  // One row after two sendings shows that S1-PR-1001 was written over, not doubled.
  expect(rows(await user.get('/qz/saleVolume/queryByExamplePage', { uniqueVolumeId: 'S1' }))).toMatchObject([{ unit1Count: 3, unit1Name: 'Case', unit2Count: 0 }])
})
