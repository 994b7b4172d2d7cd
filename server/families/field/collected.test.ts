// @vitest-environment node
import type { FastifyInstance } from 'fastify'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { buildServer } from '../../app.ts'
import type { Row } from '../../store.ts'
import { signIn } from '../../test.client.ts'

/**
 * Checks that records collected at an outlet can be saved and listed through two families of
 * paths, and that rights and origin hold in both. The tests share one in-memory server without a
 * reset, so NEW-1 from the first test is still there in the second.
 */
let app: FastifyInstance
beforeAll(async () => void (app = await buildServer({ dataDir: ':memory:' })))
afterAll(() => app.close())

const AT = { type: 'SOS', acctId: 'ST-00006' }
type Client = Awaited<ReturnType<typeof signIn>>
/**
 * The defaults ask for one type at one outlet; both go into the query, since the list is narrowed
 * by them.
 */
const list = async ({ get }: Client, family = 'collectInfo', at = AT) => (await get<Row[]>(`/qz/${family}/queryByExamplePage`, at)).result

test('what is collected is found through both families of paths, and stays where and whose it was', async () => {
  const salesman = await signIn(app, 'ZHANGWEI')
  const sent = { ...AT, id: 'NEW-1', pitchNum: '2', dataOperationType: 'new' }
  await salesman.post('/qz/collectInfo/insert', sent)
  // The same id is sent again, as after a lost answer, and must not add a row.
  await salesman.post('/qz/collectInfo/insert', sent)
  const [saved] = (await list(salesman, 'kaCollectInfo')).filter(({ id }) => id === sent.id)
  expect(saved).toMatchObject({ pitchNum: '2', collectPostnName: '张伟', imgFlag: 'N' })

  const supervisor = await signIn(app, 'LIMING')
  // The supervisor may change the figure, but the outlet and the collector's name are taken from
  // the stored row, whatever he sends.
  await supervisor.post('/qz/kaCollectInfo/update', { ...saved, pitchNum: '3', acctId: 'ST-00012', collectPostnName: '李明' })
  // Matching against an array also compares its length, so this proves that the two inserts left a
  // single row.
  expect((await list(salesman)).filter(({ id }) => id === sent.id)).toMatchObject([{ pitchNum: '3', collectPostnName: '张伟' }])
})

test('strangers neither see, change nor delete it, and nobody changes what is not there', async () => {
  const [saved] = await list(await signIn(app, 'ZHANGWEI'))
  const stranger = await signIn(app, 'ZHENGHAO')
  expect(await list(stranger)).toEqual([])
  expect((await stranger.post('/qz/collectInfo/update', { ...saved, pitchNum: '9' })).success).toBe(false)
  expect((await stranger.get('/qz/collectInfo/deleteById', { id: String(saved!.id) })).success).toBe(false)
  // Type and outlet are valid here, which leaves the unknown id as the reason for the refusal.
  expect((await stranger.post('/qz/collectInfo/update', { ...AT, id: 'NONE' })).success).toBe(false)
})

test.each([['ZHANGWEI', 'ST-00006'], ['CHENJIE', 'ST-00006'], ['WANGFANG', 'KS-001']])('%s finds every kind filled', async (login, acctId) => {
  const client = await signIn(app, login)
  for (const type of ['VIE', 'SOS', 'DEVICCE', 'ITEM']) expect(await list(client, 'collectInfo', { type, acctId })).not.toHaveLength(0)
})
