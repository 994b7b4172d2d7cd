/*
 * Leads a dealer through the order wizard with three obstacles: a total above his credit, a
 * network that fails, and a policy that has changed by the time he submits. Afterwards the same
 * order is opened from the list and changed. Quantities typed before an obstacle must survive it.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { button, openWorld, shot, signIn, type World } from './world.ts'

let world: World
beforeAll(async () => {
  world = await openWorld()
})
afterAll(() => world.close())

test('a dealer orders within his credit though the network fails him, finds his order and changes it', async () => {
  const { page, context } = await world.device({ size: 'small' })
  await signIn(page, world.url, 'CHENJIE')
  const said = (text: string) => page.getByText(text).first().waitFor()
  /** Two taps on one button within a second are one. */
  const next = async (name = '下一步') => {
    await page.waitForTimeout(1000)
    await button(page, name).click()
  }
  const cases = (product: string) => page.locator('.counted-line', { hasText: product }).getByRole('textbox')
  await button(page, '采购订单').click()
  await button(page, '提交生成编号').waitFor()
  await shot(page, 'purchase-list')

  await button(page, '新建普通订单').click()
  await page.getByText('中心仓', { exact: true }).waitFor()
  await page.getByText('收货地址', { exact: true }).click()
  await page.getByText('江宁分仓', { exact: true }).waitFor()
  await shot(page, 'purchase-addresses')
  await page.getByText('浦口前置仓', { exact: true }).click()
  await page.getByPlaceholder('请输入备注').fill('请上午送货')
  await shot(page, 'purchase-head')
  await button(page, '下一步').click()
  await button(page, '新增产品').click()
  await button(page, '添加青竹纯牛奶250ml*24').click()
  await button(page, '添加青竹纯牛奶1L*12').click()
  await shot(page, 'purchase-products')
  await button(page, '确定').click()

  // This amount is meant to exceed the credit, so that submitting is refused and the way back has
  // to be taken.
  await cases('250ml').fill('9999')
  await next()
  await said('折扣后金额合计')
  await button(page, '提交订单').click()
  await said('订单合计金额应小于可用信控余额，请调整！')
  await button(page, '上一步').click()
  await cases('250ml').fill('1500')
  await shot(page, 'purchase-lines')
  // The fault stays until it is cleared, so the step fails for as long as needed. The page must
  // not move on or lose the 1500.
  await world.switch('fault', { path: '/normalOrderToSiebel', cut: true })
  await next()
  await said('网络异常')
  expect(await cases('250ml').inputValue()).toBe('1500')
  await world.switch('clear')
  await next()
  await said('赠品信息')
  await shot(page, 'purchase-review')
  await next('提交订单')
  // The change has to be confirmed before the order goes through.
  await said('政策信息已变更')
  await button(page, '确认').click()
  await said('订单提交成功')

  // Until somebody has agreed to it, it has no number and can be changed.
  await button(page, '提交生成编号').first().click()
  await said('待审批')
  await said('赠品信息')
  await shot(page, 'purchase-detail')
  await button(page, '修改订单').click()
  await page.getByRole('heading', { name: '修改订单' }).waitFor()
  await page.getByText('浦口前置仓', { exact: true }).waitFor()
  await button(page, '下一步').click()
  await cases('250ml').fill('20')
  // The detail below hears of the saved head, and must leave the wizard alone.
  await next()
  await said('折扣后金额合计')
  await next('提交订单')
  await said('订单提交成功')
  const newest = page.locator('tbody tr').first()
  // The cells are separated by breaks and tabs, and the s flag lets the dots run across them. The
  // number and both amounts must appear in this order, and polling allows for the list to be
  // renewed.
  await expect.poll(() => newest.innerText()).toMatch(/CG\d+.*￥1,046.4.*￥1,012.8/s)
  await context.close()
})
