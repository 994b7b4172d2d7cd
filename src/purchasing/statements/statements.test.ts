import { beforeEach, expect, test } from 'vitest'
import { createStack } from '@/app/stack'
import { root } from '@/app/state'
import type { Lov } from '@/services/lov'
import { pageInfo } from '@/services/page'
import { asked, ok, open, refused, reply, said, server, settled } from '@/test.kit'
import type { CostLine, CostStatement } from './cost'
import { costConfirmationController, type CostStatements } from './cost.controller'
import { costConfirmationErrorController, type CostError } from './costError.controller'
import { minus, newReasons, wrongToReject, type FinanceStatement } from './finance'
import { financeController, type FinanceStatements } from './finance.controller'
import { financeErrorController, type FinanceError } from './financeError.controller'

const row = (id: string, status = 'To Confirm', signStatus = 'New', accountMonth = '2024年5月') => ({ id, status, signStatus, accountMonth })

beforeEach(() => {
  root.user.marketingCenter = 'NormalSalesCenter'
  root.WORKSPACE_MENU_ITEMS = []
  root.lov = { QZ_OFFLINE_C_STATUS: [], QZ_BILL_YESNO: [{ val: 'Confirmed', name: '无误' }, { val: 'Rejected', name: '有误' }] as Lov[] }
})

async function costs(rows: CostStatement[], chosen: string[], isFresh = false): Promise<CostStatements> {
  if (isFresh) root.user.marketingCenter = 'FreshSalesCenter'
  server.answers.queryByExamplePage = ok(rows)
  const screen = open<CostStatements>(costConfirmationController)
  await settled()
  for (const one of screen.costConfirmationInfo.list) if (chosen.includes(one.id)) screen.changeSheckStatus(one)
  return screen
}

test.each<[string, CostStatement[], string[], isFresh: boolean, told: string]>([
  ['nothing', [row('A')], [], false, '请先选择费用确认书'],
  ['fresh: a rejected one', [row('A', 'Rejected')], ['A'], true, '不能签署确认有误的费用确认书'],
  ['one that waits', [row('A')], ['A'], false, '请先确认费用确认书'],
  ['a signed one', [row('A', 'System Confirm', 'Confirmed')], ['A'], false, '该费用确认书已被签署'],
  ['two months', [row('A', 'Confirmed'), row('B', 'Confirmed', 'New', '2024年4月')], ['A', 'B'], true, '请选择相同月份的费用确认书'],
  // The first fault in the order of the list.
  ['a signed one before a waiting one', [row('A', 'Confirmed', 'Confirmed'), row('B')], ['A', 'B'], true, '该费用确认书已被签署'],
])('costs are not signed with %s', async (_case, rows, chosen, isFresh, told) => {
  const screen = await costs(rows, chosen, isFresh)
  await screen.savaSignStatusConfirmed()
  expect([said(), server.sentTo('freshSign'), server.sentTo('normalSign')]).toEqual([[told], [], []])
})

test('fresh goods are signed together, others one by one, also when they were rejected', async () => {
  server.answers.freshSign = server.answers.normalSign = ok({ operateUrl: 'https://sign.example/1' })
  const fresh = await costs([row('A', 'Confirmed'), row('B', 'System Confirm'), row('C', 'Confirmed')], ['A', 'B', 'C'], true)
  await fresh.savaStatusConfirmed()
  expect(said()).toEqual(['只能选择一条费用确认书'])
  await fresh.savaSignStatusConfirmed()
  expect(server.sentTo('freshSign')[0]).toMatchObject([{ id: 'A' }, { id: 'B' }, { id: 'C' }])
  expect(fresh.costConfirmationNavigator.pages.at(-1)!.data).toBe('https://sign.example/1')
  root.user.marketingCenter = 'NormalSalesCenter'
  const normal = await costs([row('A', 'Confirmed'), row('B', 'Rejected')], ['A', 'B'])
  await normal.savaSignStatusConfirmed()
  expect(server.sentTo('normalSign')).toMatchObject([{ id: 'B' }])
})

test.each([[undefined], ['javascript:alert(1)']])('the address %s opens no page to sign on', async (operateUrl) => {
  server.answers.normalSign = server.answers.sign = ok({ operateUrl })
  const screen = await costs([row('A', 'Confirmed')], ['A'])
  await screen.savaSignStatusConfirmed()
  const finance = open<FinanceStatements>(financeController)
  await settled()
  finance.changeCheckStatus(finance.financePageInfo.list[0]!)
  await finance.savaSignStatusConfirmed()
  expect(server.sentTo('sign')).toHaveLength(1)
  expect([screen.costConfirmationNavigator.pages, finance.financeNavigator.pages]).toEqual([[], []])
})

test('costs are confirmed only after a question, and a refusal leaves them as they were', async () => {
  const screen = await costs([row('A')], ['A'])
  server.answers.Confirmed = refused('已截止')
  for (const answer of ['取消确认', '继续确认']) {
    const confirmed = screen.savaStatusConfirmed()
    expect(asked()).toEqual(['已确认该月费用小结金额核对无误'])
    reply(answer)
    expect(await confirmed).toBe(false)
  }
  expect([server.sentTo('Confirmed').length, screen.costConfirmationInfo.list[0]!.status, said()]).toEqual([1, 'To Confirm', ['请求失败已截止']])
})

async function rejection(lines: CostLine[], statement: Partial<CostStatement> = {}, isFresh = false): Promise<CostError> {
  server.answers.queryItemGroupByCodePage = ok(lines)
  server.answers.Confirmed = ok()
  const given = { isFresh, pageData: { ...row('A'), ...statement }, currentNextNavigator: createStack() }
  const screen = open<CostError>(costConfirmationErrorController, given)
  await settled()
  return screen
}

test('costs are rejected line by line, or as a whole where every line is right', async () => {
  const screen = await rejection([{ id: '1', iswrong: 'Rejected' }, { id: '2' }])
  const [wrong] = screen.costSummaryItemList.list
  await screen.savaStatusConfirmed()
  wrong!.differenceAmount = '-12.346'
  await screen.savaStatusConfirmed()
  expect(server.sentTo('Confirmed')).toMatchObject([
    { status: 'Rejected', differenceAmount: 0, costSummaryItemList: [{ differenceAmount: -12.35 }, { iswrong: 'Confirmed', differenceAmount: 0 }] },
  ])
  wrong!.iswrong = 'Confirmed'
  await screen.savaStatusConfirmed()
  expect(said()).toEqual(['请填写差异金额', '提交成功', '请填写其他差异金额'])
})

test('a rejection says nothing of lines that could not be read', async () => {
  const screen = await rejection([])
  expect(screen.isComplete).toBe(true)
  delete server.answers.queryItemGroupByCodePage
  const failed = open<CostError>(costConfirmationErrorController, { isFresh: false, pageData: row('A'), costSummaryItemList: pageInfo('') })
  await settled()
  expect(failed.isComplete).toBe(false)
})

test.each<[amount: string, reasons: [reason: string, money?: string][], told: string | undefined]>([
  ['', [], '请输入差异金额，输入完成后再提交！'],
  ['1.234', [], '请输入正确的数字格式，最多精确至小数点后二位！'],
  ['01', [], '请输入正确的数字格式，最多精确至小数点后二位！'],
  ['1000', [], undefined],
  ['900.5', [['Return', '50'], ['Rebate', '49.5']], undefined],
  ['900.5', [['Return', '50'], ['Rebate', '40']], '差异金额数值不对，请重新输入'],
  ['999.7', [['Return', '0.1'], ['Rebate', '0.2']], undefined],
  ['1000', [['Return']], undefined],
  ['1000', [['Return', '']], '差异原因和差异金额未一一对应或原因、金额为空，请检查修改'],
  ['999', [['', '1']], '差异原因和差异金额未一一对应或原因、金额为空，请检查修改'],
  ['1000', [['', '']], undefined],
])('a dealer who agrees to %s of 1000 for the reasons %j', (amount, reasons, told) => {
  const rows = newReasons().map((empty, at) => {
    const [reason = '', money] = reasons[at] ?? []
    return { ...empty, reason, ...(money !== undefined && { money }) }
  })
  expect(wrongToReject(amount, minus(1000, amount), rows)).toBe(told)
})

test('amounts are sent as numbers where they are whole, else with two decimals', () => {
  expect([minus(1000, 0.5), minus(1000, 1), minus('1000', ''), minus(0.3, 0.1)]).toEqual(['999.50', 999, 1000, '0.20'])
})

test('a refused rejection leaves the finance statement waiting', async () => {
  const statement: FinanceStatement = { ...row('F'), loanDenomination: 1000 }
  server.answers.Confirmed = refused('已截止')
  const screen = open<FinanceError>(financeErrorController, { financeItem: statement, currentNextNavigator: createStack() })
  screen.shouleLoad = '1000'
  screen.Calculation()
  await screen.submittedConfirmed()
  expect(server.sentTo('Confirmed')).toMatchObject([{ status: 'Rejected', differenceAmount: 0, shouleLoad: '1000' }])
  expect([statement.status, said()]).toEqual(['To Confirm', ['请求失败已截止']])
})

test('a finance statement is signed with the amount that was agreed to', async () => {
  server.answers.queryByExamplePage = ok([{ ...row('F', 'Rejected'), loanDenomination: 1000, differenceAmount: '0.50' }])
  server.answers.sign = ok()
  const screen = open<FinanceStatements>(financeController)
  await settled()
  await screen.savaSignStatusConfirmed()
  screen.changeCheckStatus(screen.financePageInfo.list[0]!)
  await screen.savaSignStatusConfirmed()
  expect([server.sentTo('sign')[0]!.shouleLoad, said()]).toEqual(['999.50', ['请先选择财务对账函！']])
})
