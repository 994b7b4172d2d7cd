/*
 * Takes one competitor's product at an outlet from its entry through a change to its deletion. The
 * answer to the first insert is lost on purpose, and the repeated one must leave a single row. The
 * percentages shown on the way are checked against the totals typed in.
 */
import { expect, test } from 'vitest'
import { shot, signIn, useWorld } from './world.ts'

const world = useWorld()

test("other makers' goods are recorded at an outlet, changed and deleted, though an answer gets lost", async () => {
  const { page } = await world.device({ size: 'small' })
  const button = (name: string) => page.getByRole('button', { name, exact: true }).last()
  const says = (text: string) => page.getByRole('status').filter({ hasText: text }).waitFor()
  const choose = async (label: string, value: string) => {
    await page.getByText(label, { exact: true }).last().click()
    await button(value).click()
    // Waits until the choices are gone, so that the next label isn't tapped while they still lie
    // over the form.
    await button(value).waitFor({ state: 'detached' })
  }
  const row = page.getByRole('tabpanel').getByRole('button', { name: /有机早餐奶/ })

  await signIn(page, world.url, 'ZHANGWEI')
  await button('网点').click()
  // The first ones are closed to changes.
  await page.locator('.row').nth(3).click()
  await page.getByRole('tab', { name: '竞品信息' }).click()
  await button('添加竞品产品').click()
  await choose('品牌:', '北原')
  await choose('系列:', '有机奶')
  await choose('类型:', '新品')
  await page.getByLabel('新品名称:').fill('有机早餐奶')
  await page.getByLabel('总长度(M)或总面积(M2):').fill('3')
  // A total of 3 gives 33.33%, and the 4 typed later gives 25%: one part in three, then one in
  // four.
  await page.getByText('33.33%').waitFor()
  await shot(page, 'collected-new')

  await page.route(/collectInfo\/insert/, async (route) => {
    // fetch() lets the server receive and answer the request, then abort() keeps that answer from
    // the page. The app sees a failure, though the server has had the record; the repeat isn't
    // intercepted.
    await route.fetch()
    await route.abort()
  }, { times: 1 })
  await button('提交').click()
  await says('新建异常!')
  await page.getByRole('status').waitFor({ state: 'hidden' })
  await button('提交').click()
  await says('新建成功!')
  await page.getByRole('status').waitFor({ state: 'hidden' })
  await row.waitFor()
  // Had both attempts been stored, there would be 2 rows here.
  expect(await row.count()).toBe(1)

  await row.click()
  await page.getByLabel('总长度(m)/总面积(m²)').fill('4')
  await button('提交').click()
  await says('修改成功!')
  await row.click()
  await page.getByText('25%').last().waitFor()
  await shot(page, 'collected-stored')
  await button('删除').click()
  await button('继续操作').click()
  await says('删除成功!')
  await row.waitFor({ state: 'detached' })
})
