/*
 * Two people work on one quotation: the first writes and submits it, the second approves it on a
 * device of his own, and the first turns it into an order. The first page stays open throughout,
 * so its list has to take in a change made elsewhere. The total read before submission is compared
 * with the order on the server at the end.
 */
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { back, button, openWorld, shot, signIn, type World } from './world.ts'

let world: World
beforeAll(async () => void (world = await openWorld()))
afterAll(() => world?.close())

const tap = (page: Page, name: string) => button(page, name).last().click()
const row = (page: Page, text: string) => page.getByRole('button', { name: text }).first()
const type = (page: Page, name: string, text: string) => page.getByRole('textbox', { name }).last().fill(text)
/**
 * Waits until the message has gone too, so that it cannot be mistaken for the next one.
 */
const says = async (page: Page, text: string) => {
  await page.getByRole('status').filter({ hasText: text }).waitFor()
  await page.getByRole('status').waitFor({ state: 'hidden' })
}

test('a quotation is written, submitted, approved from above, and becomes an order', async () => {
  const { page } = await world.device({ size: 'small' })
  await signIn(page, world.url, 'LINHUI')
  await tap(page, '报价')
  await page.locator('.menu-content .row').first().waitFor()
  await shot(page, 'quote-list')
  await tap(page, '新建')
  await type(page, '报价单主题', '食堂早餐奶报价')
  await shot(page, 'quote-new')
  await page.getByText('请选择客户', { exact: true }).click()
  await row(page, '金陵中学').click()
  await type(page, '法人联系人', '王总')
  await type(page, '联系人电话', '02583300000')
  await tap(page, '添加产品')
  const goods = page.locator('.row, .quantity-line').filter({ hasText: '促销价' })
  await goods.first().waitFor()
  await goods.nth(0).getByRole('textbox').fill('30')
  await tap(page, '添加完成')
  await page.getByRole('button', { name: '× 30' }).click()
  await page.getByRole('button', { name: /^8折/ }).click()
  await page.getByRole('button', { name: /^确认/ }).click()
  await page.getByText('更多信息').click()
  await page.getByText('请选择收货地址', { exact: true }).click()
  await page.getByRole('heading', { name: '地址列表' }).waitFor()
  await shot(page, 'quote-addresses')
  await back(page)
  await page.getByText('当前总金额：').scrollIntoViewIfNeeded()
  await shot(page, 'quote-goods')
  // Currency sign and thousands separators are removed before the conversion: ￥1,234.5 would
  // become 1234.5. It has to be read now, while the form is still open.
  const total = Number((await page.getByText('当前总金额：').locator('strong').textContent())!.replace(/[￥,]/g, ''))
  await tap(page, '提交')
  await says(page, '提交成功!')
  // Once submitted, the quotation must leave the list shown here.
  await expect.poll(() => page.getByText('食堂早餐奶报价').count()).toBe(0)

  const above = (await world.device({ size: 'small' })).page
  await signIn(above, world.url, 'QIANJUN')
  await tap(above, '报价')
  await above.getByRole('tab', { name: '已提交' }).click()
  await row(above, '食堂早餐奶报价').click()
  await shot(above, 'quote-submitted')
  await tap(above, '批准')
  await says(above, '已批准!')

  await page.getByRole('tab', { name: '全部' }).click()
  await page.getByRole('tab', { name: '已批准' }).click()
  await row(page, '食堂早餐奶报价').click()
  await shot(page, 'quote-approved')
  await tap(page, '生成订单')
  await page.getByRole('heading', { name: '订单详情' }).waitFor()
  // Only the one product given a quantity may become a line of the order.
  await expect.poll(() => page.locator('.counted-line').count()).toBe(1)
  await shot(page, 'quote-order')
  const reply = await page.request.get(`${world.url}/action/mobile/order/queryByExamplePage`)
  // The order carries over the customer, the quantity of 30 and the total after the discount, but
  // is itself still new.
  expect(((await reply.json()) as { result: object[] }).result[0]).toMatchObject({ dotName: '金陵中学', actualAmount: total, orderTotalQty: 30, orderStatus: 'New' })
})
