/*
 * Checks the computed totals on a bare record, then saves agreements through the shared form and
 * list controllers. The second test depends on its order: an agreement is first saved from a new
 * dealer's stack, then another from the list, and the dealer's counter must not move again.
 */
import { expect, test } from 'vitest'
import { createStack } from '@/app/stack'
import { root } from '@/app/state'
import type { Row } from '@/forms/row'
import { moduleFormController, moduleListController, type ModuleForm, type ModuleList } from '@/records/module'
import { openDetail } from '@/records/openDetail'
import { ok, open, said, server } from '@/test.kit'
import { agreements, TARGETS, type Agreement } from './agreement'

test('totals add what is filled in, of one area or of both, and never the typed one', () => {
  // The direct area sums to 100 + 20.5 = 120.5 a year, and the 9 of the other area makes 129.5.
  // wovantAmount is typed in and must not enter the last total.
  const agreement: Agreement = { solidAnnual: '100', envAnnual: '20.5', solidAnnual1: '9', envMonthly1: '7', projTarget: '2', wovantAmount: '1' }
  // Only rows of kind 'show' are kept, from all tabs, as pairs of label and text.
  const shown = Object.values(TARGETS).flatMap((rows) => (rows as Row<Agreement>[]).flatMap((row) => (row.kind === 'show' ? [[row.label, row.as!(agreement)]] : [])))
  expect(Object.fromEntries(shown)).toEqual({
    直营区域月度合计: '', 直营区域年度合计: '120.5', 分销区域月度合计: '7', 分销区域年度合计: '9', 销量指标年度合计: '129.5', 合计: '2',
  })
})

test('a dealer hears once of his agreement, without a message; the list says what was done', async () => {
  Object.assign(server.answers, { upsert: (sent: object) => ok(sent), queryByExamplePage: ok([{ id: 'G2', agrNumber: '2', accntId: 'D' }]) })
  const ofDealer = createStack()
  let heard = 0
  // Set before the form is opened, since this is what makes the dealer row read-only.
  root.parentObject = { dataOperationType: 'new' }
  openDetail('agreement', ofDealer, { dataOperationType: 'new', accntId: 'D', acctName: '甲' }, () => heard++)
  const form = open<ModuleForm<Agreement>>((screen) => moduleFormController(screen, agreements, ofDealer.pages[0]))
  const dealer = form.rows()[0] as Row<Agreement>
  expect((dealer.readOnly as () => boolean)()).toBe(true)
  // Refused for want of a number. The next save succeeds, tells the dealer and closes the page
  // without a message.
  await form.saves().run()
  form.record.agrNumber = '1'
  await form.saves().run()
  expect([heard, ofDealer.pages.length, said()]).toEqual([1, 0, ['请输入合同编号!']])

  const list = open<ModuleList<Agreement>>((screen) => moduleListController(screen, agreements))
  list.gotoItemPage(list.listNavigator, { id: 'G2', agrNumber: '2', accntId: 'D' })
  const own = open<ModuleForm<Agreement>>((screen) => moduleFormController(screen, agreements, list.listNavigator.pages[0]), {}, list)
  await own.saves().run()
  expect([heard, said().at(-1), server.sentTo('queryByExamplePage').length]).toEqual([1, '保存成功!', 2])
})
