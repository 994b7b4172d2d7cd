/*
 * Leads a service request and a project task from creation through their statuses. The small
 * helpers at the top take the last match on the page and are shared by both tests. The first test
 * also submits a form that lacks its note; the second taps twice in haste and loses the network in
 * the middle of a change. Pauses by nextSecond stand between taps that the app would otherwise
 * take for a repetition.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { back, button, goOffline, nextSecond, shot, signIn, useWorld } from './world.ts'

const world = useWorld()

const tap = (page: Page, name: string) => button(page, name).last().click()
const field = (page: Page, name: string) => page.getByRole('textbox', { name }).last()
/**
 * The text may be a part of the button's name, so "校门口补送" finds the request "校门口补送两箱酸奶".
 */
const row = (page: Page, text: string) => page.getByRole('button', { name: text }).last()
const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true }).click()

/**
 * Opens the row of the label and then taps the offered value, which is itself found as a row. The
 * value has to be part of a button's name.
 */
async function choose(page: Page, label: string, value: string) {
  await row(page, label).click()
  await row(page, value).click()
}

test('a service request is written by "+", followed up and finished', async () => {
  const { page } = await world.device({ size: 'small' })
  await signIn(page, world.url, 'LINHUI')
  await tap(page, '新建')
  await tap(page, '新建服务请求')
  await field(page, '概要').fill('校门口补送两箱酸奶')
  await choose(page, '类型', '配送问题')
  await choose(page, '客户', '金陵中学')
  await shot(page, 'request-new')
  // Sent without a note at first, which the form must refuse while keeping the other entries for
  // the second attempt.
  await tap(page, '提交保存')
  await page.getByText('请输入备注信息!').waitFor()
  await field(page, '备注').fill('上午漏送，学校午后要用')
  await nextSecond(page)
  await tap(page, '提交保存')

  await row(page, '校门口补送').click()
  await shot(page, 'request')
  await tap(page, '写跟进')
  await page.getByRole('textbox').last().fill('已安排13点送到')
  await shot(page, 'request-writer')
  await tap(page, '保存')
  await row(page, '服务跟进').click()
  await page.getByText('已安排13点送到').waitFor()
  await shot(page, 'request-followUps')
  await back(page)

  await choose(page, '状态', '已完成')
  await nextSecond(page)
  await tap(page, '提交保存')
  await tab(page, '已完成')
  await row(page, '校门口补送').click()
  await page.getByText('上午漏送，学校午后要用', { exact: true }).last().waitFor()
  // A finished request can be read but no longer saved.
  expect(await button(page, '提交保存').count()).toBe(0)
  await shot(page, 'request-done')
})

test('a task goes its way in the list, and what a lost network kept from the server is told and taken back', async () => {
  const { page, context } = await world.device({ size: 'small' })
  await signIn(page, world.url, 'ZHAOLEI')
  // The question of a first sign-in.
  await page.locator('.dialog').getByRole('button').first().click()
  await tap(page, '项目任务')
  // Listens for the answer before the change is made, since a quick answer could otherwise be
  // missed. It resolves when both the tap and the server's reply are done.
  const saving = (change: () => Promise<void>) => Promise.all([page.waitForResponse(/serviceReg\/update/), change()])
  await row(page, '确认各校区').waitFor()
  await shot(page, 'tasks')
  await tap(page, '新建')
  await choose(page, '项目', '校园早餐奶上线')
  await field(page, '内容').fill('统计寒假停奶名单')
  await shot(page, 'task-new')
  await tap(page, '提交保存')

  // Looked up anew at each use, so the same locator finds the task on whichever tab it has moved
  // to.
  const mine = page.locator('article', { hasText: '统计寒假停奶名单' })
  // The second tap of an impatient thumb would carry it a step too far.
  await nextSecond(page)
  await mine.getByRole('button', { name: '进行中' }).dblclick()
  // Gone before it is saved.
  await tab(page, '进行中')
  await mine.waitFor()
  await mine.getByRole('button', { name: '进度 0%' }).click()
  await saving(() => mine.getByRole('button', { name: '70%', exact: true }).click())
  await shot(page, 'task-percent')

  await goOffline(page)
  await nextSecond(page)
  await mine.getByRole('button', { name: '待测试' }).click()
  await page.getByText('系统错误！').waitFor()
  // The button for the next step and the 70% must both be back: the failed step is undone, while
  // the progress saved earlier stays.
  await mine.getByRole('button', { name: '待测试' }).waitFor()
  await mine.getByRole('button', { name: '进度 70%' }).waitFor()
  await context.setOffline(false)
  await nextSecond(page)
  // Waits for the server's reply, so the tab opened next is not ahead of the saving.
  await saving(() => mine.getByRole('button', { name: '待测试' }).click())
  await tab(page, '待测试')
  await mine.waitFor()
})
