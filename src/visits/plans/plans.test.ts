/*
 * Runs the item's controller on top of a list's, as the app nests them, and checks the week worked
 * out for a day and the single row of a plan.
 */
import { expect, test } from 'vitest'
import { open, said } from '@/test.kit'
import { planItemController, planListController, type PlanItem, type PlanList } from './plans.controller'

const openItem = () => {
  // The list has to open a plan first, since the item's controller reads `saleSeeItem` when it
  // starts.
  const list = open<PlanList>(planListController)
  list.open()
  return { list, item: open<PlanItem & PlanList>(planItemController, {}, list) }
}

// The weeks cover a start in the month before, a Sunday that must close its week, and an end in
// the month after.
test.each<[day: Parameters<PlanItem['chooseDay']>, planned: string, weekday: string, week: number[]]>([
  // March 2024 begins on a Friday, February had 29 days.
  [[2024, 3, 2, 31, 29, 5], '2024-03-02', '周六', [26, 27, 28, 29, 1, 2, 3]],
  [[2024, 3, 10, 31, 29, 5], '2024-03-10', '周日', [4, 5, 6, 7, 8, 9, 10]],
  [[2024, 10, 31, 31, 30, 2], '2024-10-31', '周四', [28, 29, 30, 31, 1, 2, 3]],
])('%j lies in its week', (day, planned, weekday, week) => {
  const { item } = openItem()
  item.chooseDay(...day)
  expect([item.saleSeeItem.planSeeTime, item.selectWeekStr, item.calWeekDay]).toEqual([planned, weekday, week])
})

test('a plan that is saved and then submitted is in the list once', () => {
  const { list, item } = openItem()
  item.save()
  item.submit()
  expect(said()).toEqual(['保存成功', '提交成功'])
  // The array must match in length too, so a second row would fail here.
  expect(list.saleSeeList).toMatchObject([{ state: '已提交' }])
})
