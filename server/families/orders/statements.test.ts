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
const COSTS = '/dmsapp/costSummary'
const FINANCE = '/dms/accountStatement'
const listed = async (who: Person, path = COSTS, status = '') => (await who.get<Row[]>(`${path}/queryByExamplePage`, { status })).result

test('statements are those of the own dealer and his own goods, and what they sum up agrees with them', async () => {
  const [dealer, fresh, outsider] = [await signIn(app, 'CHENJIE'), await signIn(app, 'XUJING'), await signIn(app, 'ZHANGWEI')]
  const [ambient, cold] = [await listed(dealer), await listed(fresh)]
  expect(ambient.some(({ id }) => cold.some((row) => row.id === id))).toBe(false)
  expect(await listed(outsider, FINANCE)).toEqual([])
  const refused = await outsider.post(`${COSTS}/Confirmed`, { ...ambient[0]!, status: 'Confirmed' })
  expect(refused).toMatchObject({ success: false, message: '对账单不存在或无权查看' })

  const [statement] = await listed(dealer, FINANCE, 'To Confirm')
  const { deliveryAmount, receiptAmount, discountAmount } = (await dealer.get('/dms/accountStatementItem/queryAccountWithAmounts', { headId: statement!.id })).result
  expect(
    Number(statement!.beginningBalance) + Number(deliveryAmount) - Number(receiptAmount) - Number(discountAmount)
  ).toBeCloseTo(Number(statement!.loanDenomination), 2)
})

test('a rejection keeps what is wrong, and is final', async () => {
  const dealer = await signIn(app, 'CHENJIE')
  const [statement] = await listed(dealer, COSTS, 'To Confirm')
  const lines = async () => (await dealer.get<Row[]>('/dmsapp/costSummaryItem/queryItemGroupByCodePage', { headId: statement!.id })).result
  const [line] = await lines()
  const body = { ...statement, status: 'Rejected' }
  const costSummaryItemList = [{ ...line, iswrong: 'Rejected', differenceAmount: -12.35, differenceReason: '少计' }]
  expect((await dealer.post(`${COSTS}/Confirmed`, { ...body, costSummaryItemList })).success).toBe(true)
  expect((await lines())[0]).toMatchObject({ iswrong: 'Rejected', differenceAmount: -12.35, differenceReason: '少计' })
  expect((await dealer.post(`${COSTS}/Confirmed`, { ...body, status: 'Confirmed' })).message).toBe('该对账单已被确认')
})

test('a statement is signed on its page, by the dealer alone and once', async () => {
  const [dealer, outsider] = [await signIn(app, 'CHENJIE'), await signIn(app, 'ZHANGWEI')]
  const statement = (await listed(dealer, FINANCE, 'Confirmed')).find(({ signStatus }) => signStatus === 'New')!
  const { operateUrl } = (await dealer.post<{ operateUrl: string }>(`${FINANCE}/sign`, statement)).result
  const { pathname, search } = new URL(operateUrl)
  const sign = ({ headers }: Person) =>
    app.inject({ method: 'POST', url: pathname + search, headers: { ...headers, 'content-type': 'application/x-www-form-urlencoded' }, payload: '' })
  expect((await sign(outsider)).json()).toMatchObject({ success: false })
  for (const _time of [1, 2]) expect((await sign(dealer)).body).toContain('已签署')
  expect((await listed(dealer, FINANCE)).find(({ id }) => id === statement.id)).toMatchObject({ signStatus: 'Confirmed', signatory: '陈杰' })
  expect((await dealer.post(`${FINANCE}/sign`, statement)).message).toBe('该对账单已被签署')
})
