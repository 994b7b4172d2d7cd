/*
 * Follows one opportunity from the first entry to a submitted order, in a single sign-in. Two
 * products are taken, one gets a lower price, and the total shown at that moment is kept. The
 * order made from it is then read from the server twice, once new and once submitted, and has to
 * carry that total and the same quantities both times. The steps in between build on each other
 * and can't be reordered freely.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { button, shot, signIn, takePhoto, useWorld } from './world.ts'

const world = useWorld()

const tap = (page: Page, name: string) => button(page, name).last().click()
/**
 * A name given as text matches any button that contains it, so part of a row's text is enough.
 * Unlike tap, this takes the first match.
 */
const row = (page: Page, text: string) => page.getByRole('button', { name: text }).first()
const says = async (page: Page, text: string) => {
  await page.getByRole('status').filter({ hasText: text }).waitFor()
  // By then a further tap on the same button counts again.
  await page.getByRole('status').waitFor({ state: 'hidden' })
}

test('an opportunity is written, takes products at agreed prices, and becomes an order with just these', async () => {
  const { page } = await world.device({ size: 'small' })
  await signIn(page, world.url, 'LINHUI')
  await tap(page, '商机')
  await page.locator('.menu-content .row').first().waitFor()
  await shot(page, 'opty-list')
  await tap(page, '新建')
  await page.getByRole('textbox', { name: '商机名称' }).fill('食堂早餐奶')
  await shot(page, 'opty-new')
  // Saved without an amount on purpose: it must be refused, and the form must stay open with the
  // name that was typed, as the test goes on filling it.
  await tap(page, '保存')
  await says(page, '请输入预计销售金额!')
  await shot(page, 'opty-refused')
  await page.getByRole('textbox', { name: '预计销售金额' }).fill('1250.5')
  await page.getByRole('slider').fill('45')
  await page.getByText('请选择客户', { exact: true }).click()
  await row(page, '金陵中学').click()
  await tap(page, '添加产品')
  const goods = page.locator('.row, .quantity-line').filter({ hasText: '促销价' })
  await goods.first().waitFor()
  // These two quantities, 30 and 12, come back as the order's total of 42.
  await goods.nth(0).getByRole('textbox').fill('30')
  await goods.nth(1).getByRole('textbox').fill('12')
  await shot(page, 'opty-goods')
  await tap(page, '添加完成')
  await tap(page, '保存')
  await says(page, '保存成功!')

  // One price is lowered, and nobody has saved it when the order is made.
  await row(page, '食堂早餐奶').click()
  await shot(page, 'opty-stored')
  await page.getByRole('tab', { name: '产品' }).click()
  await page.getByRole('button', { name: '× 30' }).click()
  // 8折 leaves 80 percent of the price. Just the line of 30 is changed, the line of 12 keeps its
  // price.
  await page.getByRole('button', { name: /^8折/ }).click()
  await shot(page, 'opty-price')
  await page.getByRole('button', { name: /^确认/ }).click()
  await shot(page, 'opty-products')
  // Read after the new price was confirmed and before the tab is left, as this is the sum that the
  // order must match.
  const total = (await page.getByText('当前总金额：').locator('strong').textContent())!
  // The activity and the photo also take the test through other tabs, so the unsaved price has to
  // outlast these changes.
  await page.getByRole('tab', { name: '活动' }).click()
  await tap(page, '添加活动')
  await page.getByText('请选择活动类型', { exact: true }).click()
  await row(page, '会议').click()
  await page.getByRole('textbox', { name: '活动内容' }).fill('试饮')
  await shot(page, 'opty-activity')
  await tap(page, '提交保存')
  await row(page, '试饮').waitFor()
  await shot(page, 'opty-activities')
  await page.getByRole('tab', { name: '附件' }).click()
  await takePhoto(page, world.url)
  await shot(page, 'opty-photos')
  await page.getByRole('tab', { name: '基本信息' }).click()
  await tap(page, '生成订单')
  await page.getByRole('heading', { name: '订单详情' }).waitFor()
  // Two lines, one for each product chosen, and none besides.
  await expect.poll(() => page.locator('.counted-line').count()).toBe(2)
  await shot(page, 'opty-order')

  const order = async () => {
    // Requests of the page share its cookies, so the server answers as to the user signed in. The
    // first entry is taken for the order just made.
    const reply = await page.request.get(`${world.url}/action/mobile/order/queryByExamplePage`)
    return ((await reply.json()) as { result: { dotName: string; actualAmount: number; orderTotalQty: number; orderStatus: string }[] }).result[0]!
  }
  const made = await order()
  // Number can't read the currency sign or the commas: ￥1,234.50 has to become 1234.50 first.
  const sum = Number(total.replace(/[￥,]/g, ''))
  expect(made).toMatchObject({ dotName: '金陵中学', actualAmount: sum, orderTotalQty: 42, orderStatus: 'New' })
  await says(page, '订单生成成功!')
  await tap(page, '提交')
  await says(page, '提交成功')
  // The sum is checked again because submitting must not bring back the old price.
  expect(await order()).toMatchObject({ actualAmount: sum, orderTotalQty: 42, orderStatus: 'Submitted' })
})
