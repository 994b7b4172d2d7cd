// @vitest-environment node
import type { FastifyInstance } from 'fastify'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { buildServer } from '../../app.ts'
import type { Row } from '../../store.ts'
import { signIn } from '../../test.client.ts'

let app: FastifyInstance
beforeAll(async () => void (app = await buildServer({ dataDir: ':memory:' })))
afterAll(() => app.close())

test('followers are counted from their own records, and only those who still follow can be written to', async () => {
  const { get, post } = await signIn(app, 'LINHUI')
  // The page is large so that the lists hold all the followers; the counts below are compared with
  // their lengths.
  const list = async (fansType: string) => (await get<Row[]>('/mobile/Fans/queryByWeixin', { fansType, pageSize: '500' })).result
  const all = await list('all')
  const { result } = await get('/mobile/Fans/subNum')
  // Compared with the lists instead of fixed numbers, so the test survives a change in the sample
  // data.
  expect(result).toMatchObject({ allNum: all.length, subNum: all.filter(({ follows }) => follows === 'Y').length, activeNum: (await list('active')).length })

  // Takes the first follower with the given state, so the sample data must hold at least one who
  // follows and one who has left.
  const write = (follows: string) => post('/mobile/Fans/sendCustomMsg', { openId: all.find((fan) => fan.follows === follows)!.wxOpenId, msg: '您好' })
  expect([await write('Y'), await write('N')]).toMatchObject([{ success: true }, { success: false, result: '该粉丝已取消关注，无法接收消息' }])
})

test("a dealer's people see neither followers nor what was written to them", async () => {
  // CHENJIE stands for the dealers' people, whom staffOnly turns away.
  const { get } = await signIn(app, 'CHENJIE')
  for (const path of ['queryByWeixin', 'subNum', 'queryCustomMsg?openId=oFAN-01']) {
    expect((await get(`/mobile/Fans/${path}`)).success).toBe(false)
  }
})
