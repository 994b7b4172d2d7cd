/*
 * Runs one user through his settings in a single long test: position, home screen, log, password
 * and finally the exit that clears everything. The order counts, as the reload must find the
 * earlier choices again, and the later sign-in works with the password set just before. A direct
 * request at the end checks that the session is over as well.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { back, signIn, useWorld } from './world.ts'

const world = useWorld()

const tap = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).last().click()

async function openSettings(page: Page) {
  await tap(page, '菜单')
  await tap(page, '设置')
  await page.getByRole('heading', { name: '设置' }).waitFor()
}

test('the user arranges his account and leaves it', async () => {
  const { page } = await world.device()
  await signIn(page, world.url, 'ZHANGWEI')
  // Looked up anew at each use, so it can be waited for here and counted after the reload.
  const tile = page.locator('.grid').getByText('考勤', { exact: true })
  await tile.waitFor()

  await openSettings(page)
  await page.getByRole('button', { name: /^切换职位/ }).click()
  await page.getByRole('button', { name: /秦淮建邺/ }).click()
  await tap(page, '切换到所选职位')
  await page.getByRole('button', { name: /^切换职位.*秦淮建邺/ }).waitFor()

  await tap(page, '自定义工作台')
  await page.getByRole('tab', { name: '功能' }).click()
  await page.getByRole('switch', { name: '考勤' }).uncheck()
  await tap(page, '保存')
  await back(page)

  await tap(page, '提交日志')
  await page.getByRole('textbox').fill('地图打不开')
  await tap(page, '提交')
  await page.getByText('提交日志成功！').waitFor()

  // Both outlast a restart of the app.
  await page.reload()
  // Another tile has to be there first. count does not wait, and a grid not yet filled would also
  // give 0.
  await page.locator('.grid').getByText('网点', { exact: true }).waitFor()
  expect(await tile.count()).toBe(0)
  await openSettings(page)
  await page.getByRole('button', { name: /^切换职位.*秦淮建邺/ }).waitFor()

  await tap(page, '修改密码')
  await page.getByLabel('原密码').fill('demo123')
  await page.getByLabel('新密码', { exact: true }).fill('milk2025')
  await page.getByLabel('确认新密码').fill('milk2025')
  await tap(page, '确认修改')
  await page.getByText('修改成功!').waitFor()
  await page.waitForURL(/login\.html$/)
  // After the change the login page must not offer the old password that it had remembered.
  expect(await page.getByPlaceholder('请输入密码').inputValue()).toBe('')

  await signIn(page, world.url, 'ZHANGWEI', 'milk2025')
  await openSettings(page)
  // Opens the offline store, which the exit then has to empty.
  await tap(page, '分类更新数据')
  await tap(page, '更新网点')
  await page.getByRole('button', { name: /^网点 ?20/ }).waitFor()
  await back(page)
  await tap(page, '退出并清除登录信息')
  await page.waitForURL(/login\.html$/)
  expect(await page.getByPlaceholder('请输入密码').inputValue()).toBe('')
  // Sent with the cookies that the browser still has. The session tests use 220 as a sign of an
  // ended session, so leaving has done more than empty the form.
  const reply = await page.request.get(`${world.url}/action/mobile/postn/queryPostn`)
  expect(reply.status()).toBe(220)
})
