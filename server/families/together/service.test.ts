// @vitest-environment node
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { FastifyInstance } from 'fastify'
import { buildServer } from '../../app.ts'
import type { Row } from '../../store.ts'
import { signIn } from '../../test.client.ts'

type Client = Awaited<ReturnType<typeof signIn>>

let app: FastifyInstance
// All tests share this server and its store, so each takes ids of its own, such as S1, T1 and T3.
beforeAll(async () => void (app = await buildServer({ dataDir: ':memory:', testSwitches: true })))
afterAll(() => app.close())

const TASKS = { attr10: 'serviceProject', security: 'all' }

test('a request is stored and found by the texts of its status, and deleted while it is new', async () => {
  const { get, post } = await signIn(app, 'LINHUI')
  const { result } = await post('/mobile/service/upsert', { id: 'S1', abstracts: '试喝装换货', acctName: '金陵中学', status: '新建', dataOperationType: 'new' })
  expect(result).toMatchObject({ status: 'New' })
  const found = async (status: string) => (await get<Row[]>('/mobile/service/queryByExamplePage', { status, searchText: '试喝装', security: 'my' })).result.length
  // '全部' lets any status through. '新建' is turned into the code `New` and fits; '已完成' stands for
  // another code.
  expect([await found('全部'), await found('新建'), await found('已完成')]).toEqual([1, 1, 0])
  // Only a request with the status `New` may be deleted, so moving it on is what makes the next
  // call fail.
  await post('/mobile/service/upsert', { ...result, status: 'Process' })
  expect((await get('/mobile/service/deleteById', { id: 'S1' })).success).toBe(false)
})

test('tasks are for the people of their project, registrations for who looks after the customer', async () => {
  const [leader, member, stranger] = await Promise.all([signIn(app, 'ZHAOLEI'), signIn(app, 'ZHANGWEI'), signIn(app, 'HEYAN')])
  const all = async ({ get }: Client, params: Record<string, string> = TASKS) => (await get<Row[]>('/mobile/serviceReg/queryAll', params)).result
  const [task] = (await all(leader)).filter(({ attr02 }) => attr02 === 'PJ-1')
  expect((await all(member)).map(({ id }) => id)).toContain(task!.id)
  expect(await all(stranger)).toEqual([])
  // `task` was read by the leader. The stranger knows its id, and still neither reading nor
  // updating it may work.
  expect((await stranger.get('/mobile/service/queryById', { id: task!.id })).success).toBe(false)
  expect((await stranger.post('/mobile/serviceReg/update', { ...task, status: 'Closed' })).success).toBe(false)
  // Discussions ask for tasks as for requests.
  expect((await member.get('/mobile/service/queryById', { id: task!.id })).result).toMatchObject({ abstracts: task!.abstracts })
  expect((await member.post('/mobile/serviceReg/update', { ...task, status: '待测试' })).result).toMatchObject({ status: 'Test' })

  const repairs = await all(leader, { moduleType: 'ServiceAccept' })
  // Comparing sets also fails on an empty list, which a check of every row would let pass.
  expect(new Set(repairs.map(({ moduleType }) => moduleType))).toEqual(new Set(['ServiceAccept']))
  // Being in a project opens its tasks, but no registrations of customers.
  expect(await all(member, { moduleType: 'ServiceAccept' })).toEqual([])
})

test('a change that comes late does not bring a deleted task back', async () => {
  const { get, post } = await signIn(app, 'ZHAOLEI')
  const { result } = await post('/mobile/serviceReg/upsert', { id: 'T1', attr10: 'serviceProject', abstracts: '测试', status: 'New' })
  await get('/mobile/serviceReg/deleteById', { id: 'T1' })
  // `result` is a full copy of the task, enough to store it anew, so the update has to look for
  // the stored one first.
  expect((await post('/mobile/serviceReg/update', result)).success).toBe(false)
})

test("a tap in a list changes nothing else, and nothing that a colleague has changed since", async () => {
  const [leader, member] = [await signIn(app, 'ZHAOLEI'), await signIn(app, 'ZHANGWEI')]
  const at = (now: string) => app.inject({ method: 'POST', url: '/test/clock', payload: { now } })
  await at('2030-05-20 09:00:00')
  const { result: old } = await leader.post('/mobile/serviceReg/upsert', {
    id: 'T3', attr10: 'serviceProject', attr02: 'PJ-1', abstracts: '旧', status: 'New', attr01: 'EMP-01',
  })
  // Five minutes lie between the two saves, so that `old` is recognisably older than what the
  // member stores.
  await at('2030-05-20 09:05:00')
  await member.post('/mobile/serviceReg/upsert', { ...old, abstracts: '新', attr01: 'EMP-02' })
  const tap = (status: string, before: object) => leader.post('/mobile/serviceReg/update', { ...old, status, before })
  // `before` holds only `status`, and '新建' still matches the stored `New`. So the tap goes through
  // on an old copy, while text and `attr01` stay as the member left them.
  expect((await tap('进行中', { status: '新建' })).result).toMatchObject({ abstracts: '新', attr01: 'EMP-02', status: 'Process' })
  // Here the tapped field itself has moved on: `before` says EMP-01, the store says EMP-02.
  expect(await leader.post('/mobile/serviceReg/update', { ...old, attr01: 'EMP-03', before: { attr01: 'EMP-01' } })).toMatchObject({ success: false, outdated: true })
  await at('')
})

test('a project begins with its manager, who stays, and reports count its tasks', async () => {
  const { get, post } = await signIn(app, 'LINHUI')
  const project = { id: 'P1', projName: '试点', projManagerId: 'EMP-12' }
  await post('/mobile/serviceProject/upsert', project)
  await post('/mobile/serviceProjTeam/insert', { projId: 'P1', empId: 'EMP-01' })
  expect((await post('/mobile/serviceProjTeam/insert', { projId: 'P1', empId: 'EMP-01' })).result).toMatchObject({ userName: '张伟' })
  const team = async () => (await get<Row[]>('/mobile/serviceProjTeam/queryByExamplePage', { projId: 'P1' })).result.map(({ userName }) => userName)
  // Joining twice left one entry. The order goes by `empNo`: QZ01 before QZ12.
  expect(await team()).toEqual(['张伟', '林慧'])
  // The id is made of project and employee, so this names the manager.
  expect((await get('/mobile/serviceProjTeam/deleteById', { id: 'P1-EMP-12' })).success).toBe(false)

  await post('/mobile/serviceReg/upsert', { id: 'T2', attr10: 'serviceProject', abstracts: '甲', status: 'New', attr02: 'P1', respPerson: '张伟' })
  expect((await get('/mobile/report/querysrxyReport', { type: '试点' })).result).toEqual([{ x: '张伟', y: '新建', cnt: 1 }])
  // ZHANGWEI belongs to the team, which lets him change the project but not delete it.
  expect((await (await signIn(app, 'ZHANGWEI')).get('/mobile/serviceProject/deleteById', { id: 'P1' })).success).toBe(false)
  expect((await get('/mobile/serviceProject/deleteById', project)).success).toBe(true)
  expect(await team()).toEqual([])
})
