/*
 * Takes orders through their life from both ends: an employee writes one for an outlet, and a
 * dealer moves one from submitted to closed. Both tests break one request on purpose with
 * page.route, once after the server has handled it and once before it gets there. What the server
 * holds, or what the reopened order shows, then decides whether the app coped.
 */
import { expect, test } from 'vitest'
import { button, shot, signIn, useWorld } from './world.ts'

const world = useWorld()

test('an outlet order whose answer gets lost is submitted again and stays one', async () => {
  const { page } = await world.device({ size: 'small' })
  const says = async (text: string) => {
    await page.getByRole('status').filter({ hasText: text }).waitFor()
    // By then a further tap on the same button counts again.
    await page.getByRole('status').waitFor({ state: 'hidden' })
  }
  // Asks the server directly. Requests made through page.request do not pass the handlers of
  // page.route, so the broken submission below does not touch this check.
  const orders = async () => {
    const reply = await page.request.get(`${world.url}/action/mobile/order/queryByExamplePage?dotId=ST-00175`)
    return ((await reply.json()) as { result: { orderStatus: string; orderTotalQty: number }[] }).result
  }
  const goods = (code: string) => page.locator('.counted-line', { hasText: code }).last()
  const heading = (name: string) => page.getByRole('heading', { name, exact: true }).last().waitFor()

  await signIn(page, world.url, 'ZHANGWEI')
  // Counted first, so that the test does not depend on how many orders the outlet starts with.
  const before = (await orders()).length
  await button(page, '网点订单').click()
  await page.locator('.menu-content .row').first().waitFor()
  await shot(page, 'sales-list')
  await button(page, '新建').click()
  // Without an outlet no products can be added, and the form has to say so.
  await button(page, '添加产品').click()
  await says('请先选择下单网点信息')
  await page.getByText('请选择网点', { exact: true }).click()
  await page.getByRole('button', { name: /W100175/ }).click()
  await page.getByText('南京金穗食品贸易有限公司').waitFor()
  await shot(page, 'sales-new')

  await button(page, '添加产品').click()
  // Goods get into the order in different ways: 1001 by its checkbox and a typed quantity, 1002 by
  // a tap on its code and the plus button, 1003 from the suggested order.
  await goods('1001').getByRole('checkbox').click()
  await goods('1001').getByRole('textbox').first().fill('2')
  await goods('1002').getByText('1002').click()
  await goods('1002').getByRole('button', { name: '增加' }).last().click()
  await shot(page, 'sales-goods')
  await button(page, '保存').last().click()
  await button(page, '智能生成').click()
  await heading('建议订单')
  await goods('1003').getByRole('checkbox').click()
  await shot(page, 'sales-suggested')
  await button(page, '保存').last().click()
  await heading('新建订单')
  // The suggestion is added to the lines chosen by hand and does not replace them: 1001, 1002 and
  // 1003.
  await expect.poll(() => page.locator('.counted-line').count()).toBe(3)
  await shot(page, 'sales-lines')
  await goods('1003').getByRole('button', { name: /^删除/ }).click()
  await button(page, '继续操作').click()

  // route.fetch lets the server take the order, and abort then keeps the answer from the page. The
  // app sees a failure although the order exists. With times set to 1, the second submission goes
  // through untouched.
  await page.route(/order\/insert/, async (route) => {
    await route.fetch()
    await route.abort()
  }, { times: 1 })
  await button(page, '提交').click()
  await says('系统错误!')
  await button(page, '提交').click()
  await says('提交成功')
  await heading('我的网点订单')
  const [order, ...others] = await orders()
  // The newest order is expected first. With 4 orders before, there must now be 5, which leaves 4
  // others; a doubled order would leave 5. The total of 49 comes from 1001 and 1002, as 1003 was
  // deleted.
  expect([others.length, order]).toMatchObject([before, { orderStatus: 'Submitted', orderTotalQty: 49 }])
})

test('a dealer takes an order through its statuses, and a refused step leaves it where it was', async () => {
  const { page } = await world.device({ size: 'small' })
  const row = page.locator('.menu-content .row', { hasText: 'XS' }).first()
  const current = page.locator('[aria-current=step]')
  const lines = page.locator('.counted-line')
  await signIn(page, world.url, 'CHENJIE')
  await button(page, '销售订单').click()
  await page.getByRole('tab', { name: '已提交' }).click()
  // Polled because the row of the tab before may still be shown right after the tap.
  await expect.poll(() => row.locator('.tag').first().textContent()).toBe('已提交')
  await shot(page, 'dealer-list')
  // The locator row is looked up anew at each use and may find another order once the statuses
  // change. The number keeps hold of this one.
  const number = (await row.locator('small').first().textContent())!
  await row.click()
  await lines.first().waitFor()
  await shot(page, 'dealer-item')

  const price = lines.first().getByRole('textbox').last()
  await price.fill('1.5')
  await lines.first().scrollIntoViewIfNeeded()
  await shot(page, 'dealer-price')
  // The refusal is made up here and never reaches the server, so the order stays submitted there.
  // It applies once, and the same step succeeds in the loop below.
  await page.route(/confirmOrder/, (route) => route.fulfill({ json: { success: false, message: '库存不足' } }), { times: 1 })
  await button(page, '确认订单').click()
  await button(page, '继续操作').click()
  await page.getByText('操作失败！请检查是否网络错误').waitFor()
  // Neither the status nor the typed price may be lost through the refusal.
  expect([await current.textContent(), await price.inputValue()]).toEqual([expect.stringContaining('已提交'), '1.5'])

  for (const [step, status] of [['确认订单', '已审核'], ['发运订单', '已发货'], ['关闭订单', '已完成']] as const) {
    await button(page, step).click()
    await button(page, '继续操作').click()
    await page.getByText('操作成功！').waitFor()
    // The order is opened again from the list after each step, so the status checked is that of a
    // freshly opened order.
    await page.locator('.menu-content .row', { hasText: number }).click()
    await expect.poll(() => current.textContent()).toContain(status)
    await lines.first().waitFor()
  }
  await shot(page, 'dealer-closed')
  // count does not wait, which is why the lines have to be there first. A closed order offers
  // neither cancelling nor saving.
  expect(await button(page, '取消订单').count() + await button(page, '保存').count()).toBe(0)
})
