/*
 * Checks the money screens from the plain calculations up to whole pages: moving between periods,
 * statements, sums over outlets, the entry of a receipt, and its printed voucher. The screens run
 * on prepared server answers, and the tests compare the requests sent, the messages shown and the
 * amounts kept. Several cases count requests, because a needless or a missing one would go
 * unnoticed on the screen.
 */
import { expect, test } from 'vitest'
import { emit } from '@/app/events'
import { createStack } from '@/app/stack'
import { ok, open, refused, said, server, settled } from '@/test.kit'
import { cleanAmount, registrationReceiptsController, type ReceiptEntry } from './entry.controller'
import { moved, periodOf } from './period'
import { fundManageController, type Receivables } from './receivables.controller'
import { customerReconciliationController, type CustomerStatement } from './statement.controller'
import { voucher } from './voucher'

// A day that the target month lacks becomes its last: 31 March less one month gives February 2024,
// which has 29 days, so the 29th. A quarter is three months, and going back from January lands in
// October of the year before.
test.each([
  ['2024-03-31', 'monthFilter', -1, '2024-02-29', '2024年02月'],
  ['2024-03-31', 'monthFilter', 1, '2024-04-30', '2024年04月'],
  ['2024-03-31', 'quarterFilter', 1, '2024-06-30', '2024年第二季度'],
  ['2024-01-15', 'quarterFilter', -1, '2023-10-15', '2023年第四季度'],
  ['2024-02-29', 'yearFilter', 1, '2025-02-28', '2025年'],
] as const)('from %s by %s: %d', (date, type, steps, then, label) => {
  const to = moved(date, type, steps)
  expect([to, periodOf(to, type).selectDate]).toEqual([then, label])
})

const outlet = { storeId: 'S1', storeName: '福满便利店', parentAcctId: 'D1', parentAcctName: '金穗' }

test('a statement asks once for each period, and adds amounts with their signs', async () => {
  server.answers.queryAll = ({ dotId }) => ok(
    dotId ? [{ id: '1', orderStatus: 'Closed', afterAmount: '-20', uncheckedCash: 0.1 }, { id: '2', orderStatus: 'New', afterAmount: 5 }] : []
  )
  const screen = open<CustomerStatement>(customerReconciliationController, { fundManageItem: outlet })
  await settled()
  // The expected total holds the closed order's -20 with its sign, but not the 5 of the new one,
  // which would make it -15.00.
  expect(screen.customerReconciliationInfo).toMatchObject({ receivabelAmount: '-20.00', oweAmount: '0.10' })
  screen.setPeriod({ date: '2024-05-15' })
  screen.setPeriod({ date: '2024-05-20' })
  screen.setPeriod({ dateType: 'quarterFilter' })
  screen.showArrears(true)
  screen.showArrears(true)
  screen.showDocuments('receivables')
  await settled()
  // Six calls lead to four requests: 20 May lies in the month already asked for, and the second
  // showArrears(true) changes nothing. The request made on opening is cut off by slice(1).
  expect(server.sent.slice(1).map(([, { filterParm1, filterParm2, isArrearsFlag }]) => [filterParm1, filterParm2, isArrearsFlag])).toEqual([
    ['2024-05', '', false], ['2024-04', '2024-06', false], ['2024-04', '2024-06', true], ['2024-04', '2024-06', undefined],
  ])
  expect(screen.customerReconciliationInfo.receivedAmount).toBe(0)

  // Under another period the total of the one before would be a wrong one.
  server.answers.queryAll = () => { throw new Error('offline') }
  screen.showDocuments('sales')
  await settled()
  expect(screen.customerReconciliationInfo).toMatchObject({ receivabelAmount: '--', oweAmount: '--' })
})

test('a payment refreshes the outlets, their sums and an open statement', async () => {
  server.answers.queryByExamplePage = ok([outlet])
  server.answers.countAmountOfStore = ok({ receivabelAmount: 9, receivedAmount: 4, oweAmount: 5 })
  server.answers.queryById = ok({ ...outlet, oweAmount: 5 })
  server.answers.queryAll = ok([])
  const list = open<Receivables>(fundManageController)
  emit('runsearch', { model: 'fundManage', searchText: '福满' })
  expect(server.sentTo('countAmountOfStore').at(-1)).toMatchObject({ searchText: '福满', securityModel: 'team' })
  list.searchFor('')
  expect(server.sentTo('countAmountOfStore').at(-1)).toMatchObject({ searchText: '' })
  list.fundManageItem = outlet
  const statement = open<CustomerStatement>(customerReconciliationController, {}, list)
  // Forgets the requests so far, so that the next check sees only what the event sets off.
  server.sent = []
  emit('initFundManageFlag', true)
  await settled()
  // One event reloads the list with its sums and also the open statement, which asks for its
  // documents and its outlet; each request goes out once.
  expect(server.sent.map(([path]) => path).sort()).toEqual(['countAmountOfStore', 'queryAll', 'queryByExamplePage', 'queryById'])
  expect(server.sentTo('queryByExamplePage')[0]!.searchText).toBe('')
  expect([statement.fundManageItem.oweAmount, list.fundManageHeadInfo.oweAmount]).toEqual([5, 5])
  server.answers.countAmountOfStore = undefined
  list.reload()
  await settled()
  // The sums are emptied before they are asked for, so a failed request leaves them undefined and
  // not at the earlier 5.
  expect(list.fundManageHeadInfo.oweAmount).toBeUndefined()
})

// Only the first point counts, and digits after later ones move up: "1.2.3" becomes 1.23. Surplus
// decimals are cut, not rounded, and "1." keeps its point so that typing can go on.
test.each([['12.345', '12.34'], ['1..2', '1.2'], ['1.2.3', '1.23'], ['012', '12'], ['a7元', '7'], ['1.', '1.'], ['', '']])('typed %j leaves %j', (typed, left) => {
  expect(cleanAmount(typed)).toBe(left)
})

const entry = () => open<ReceiptEntry>(registrationReceiptsController, { fundManageItem: outlet, fundManageNavigator: createStack() })

// Whole amounts are sent as numbers, others as text. With 100 received, ".5" is not yet a plain
// number and leaves the relief at 0; saving turns it into "0.50", and 100 less 0.50 gives 99.5.
test.each([
  ['1.15', '1.10', '1.15', '1.10', 0.05],
  ['100', '120', 100, 120, -20],
  // Left half typed.
  ['100', '.5', 100, '0.50', 99.5],
  ['5.', undefined, '5.00', '5.00', 0],
])('received %s and paid %s', async (received, paid, receiptAmount, payAmount, reliefAmount) => {
  server.answers.insert = ok()
  const screen = entry()
  // Typed first on purpose: the received amount overwrites the paid one, so this 3 must not show
  // up in any request. A paid amount that differs has to be typed afterwards.
  screen.typeAmount('payAmount', '3')
  screen.typeAmount('receiptAmount', received)
  if (paid) screen.typeAmount('payAmount', paid)
  await screen.save()
  expect(server.sentTo('insert')).toMatchObject([{ receiptAmount, payAmount, reliefAmount, payMethod: 'Cash', storeId: 'S1', payeeName: '张伟' }])
})

test('a payment without amounts is not sent, and one that failed goes again under its id', async () => {
  const screen = entry()
  // A zero counts as no amount, and a lone point is turned into empty text on saving.
  for (const nothing of ['0', '.']) {
    screen.typeAmount('receiptAmount', nothing)
    await screen.save()
  }
  screen.typeAmount('receiptAmount', '8')
  for (const answer of [refused('已关账'), undefined, ok()]) {
    server.answers.insert = answer
    await screen.save()
  }
  expect(said()).toEqual(['请输入本次收款', '请输入本次收款', '新建失败:已关账', '系统错误！', '提交成功!'])
  // The id is drawn when the page opens and not on saving, so all three attempts carry the same
  // one.
  expect(new Set(server.sentTo('insert').map(({ id }) => id)).size).toBe(1)
  // Only the attempt that succeeded opens the voucher.
  expect(screen.registrationReceiptsNavigator.pages).toHaveLength(1)
})

test('a voucher is printed twice on one page, with nothing in place of what is unknown', () => {
  const { elements, page } = voucher({ id: 'R', dealerName: '金穗食品店', payAmount: '150.00', payMethod: 'Cash' })
  // Two copies of fifteen elements each: index 15 begins the second copy and index 29 ends it.
  expect([elements.length, page.height]).toEqual([30, 1600])
  expect([elements[0]!.x_start, elements[1]!.x_start, elements[15]!.y_start, elements[29]!.y_start]).toEqual([200, 175, 850, 1550])
  expect(elements.some((element) => 'text' in element && element.text.includes('undefined'))).toBe(false)
  // The receipt has no receiptAmount here, so nothing stands between the label and the unit.
  expect(elements[8]).toMatchObject({ text: '本次收款： 元', is_bold: true, y_start: 390 })
})
