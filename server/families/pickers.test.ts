// @vitest-environment node
import type { FastifyInstance } from 'fastify'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { buildServer } from '../app.ts'
import type { Row } from '../store.ts'
import { signIn } from '../test.client.ts'

let app: FastifyInstance
// One server with its data in memory serves all tests here, so the opportunity submitted below
// stays submitted for whatever runs after it.
beforeAll(async () => void (app = await buildServer({ dataDir: ':memory:' })))
afterAll(() => app.close())

// The values must match in order as well as in content, so a changed sort breaks a row just as
// changed seed data does. The CHENJIE row expects an empty list, not an error.
test.each<[login: string, path: string, query: Record<string, string>, field: string, values: unknown[]]>([
  ['ZHANGWEI', '/qz/picker/queryReportPickerOrgs', { id: 'ORG-JS' }, 'orgId', ['ORG-NJ', 'ORG-SZ']],
  ['LIMING', '/qz/picker/treeOrgnizationList', {}, 'id', ['ORG-NJ', 'ORG-NJ-1', 'ORG-NJ-2', 'ORG-NJ-KA']],
  ['ZHANGWEI', '/mobile/pick/queryEmp', { searchText: 'LM' }, 'name', ['李明']],
  ['ZHANGWEI', '/mobile/pick/queryContact', { accntId: 'DL-01' }, 'contactsName', ['马建国']],
  ['CHENJIE', '/qz/carInfo/queryByExamplePage', { inventoryType: 'Dealer Car Werehouse', acctId: 'DL-02' }, 'id', []],
  ['ZHANGWEI', '/mobile/directOrderItem/queryLogisBill', {}, 'descLogisBill', ['常温', '保鲜']],
  ['ZHANGWEI', '/mobile/pick/queryMultiOrg', { accntId: 'DL-01' }, 'orgName', ['南京区域']],
])('%s finds by %s %j', async (login, path, query, field, values) => {
  const { result } = await (await signIn(app, login)).get<Row[]>(path, query)
  expect(result.map((row) => row[field])).toEqual(values)
})

test('an opportunity is submitted once its approver is known', async () => {
  const user = await signIn(app, 'LINHUI')
  const [opty] = (await user.get<Row[]>('/mobile/opty/queryByExamplePage', { security: 'my' })).result
  // Without a userId the submission is turned down, and mustSelectUser tells the client to ask for
  // an approver and send again.
  const asked = await user.post('/mobile/opty/optySubmitUpdate', opty!)
  expect(asked).toMatchObject({ success: false, mustSelectUser: true, type: 'opty' })
  const [approver] = (await user.get<Row[]>('/mobile/approvalFlow/queryUserSelectPage', { userId: '', nodeId: '' })).result
  // The same opportunity goes in again, now with the first approver on offer, and has to come back
  // as Submitted.
  expect(await user.post('/mobile/opty/optySubmitUpdate', { ...opty, userId: approver!.id })).toMatchObject({ success: true, result: { status: 'Submitted' } })
})
