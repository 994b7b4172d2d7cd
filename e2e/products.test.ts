/*
 * Takes one product from search through the cart into an order. The cart is read straight from
 * local storage, so the test sees what is kept and not only what is drawn. A refused submission
 * must leave it as it was, and only a successful one may empty it.
 */
import { expect, test } from 'vitest'
import { button, shot, signIn, useWorld } from './world.ts'

const world = useWorld()

test('a product is found, put into the cart and ordered; the cart lets go of it once the order is saved', async () => {
  const { page } = await world.device({ size: 'small' })
  // Waits for the message to vanish as well. Otherwise the second of two equal messages would be
  // taken for seen while the first is still showing.
  const says = async (text: string) => {
    await page.getByRole('status').filter({ hasText: text }).waitFor()
    await page.getByRole('status').waitFor({ state: 'hidden' })
  }
  const heading = (name: string) => page.getByRole('heading', { name, exact: true }).last().waitFor()
  const inCart = () => page.evaluate(() =>
    (
      JSON.parse(localStorage.getItem('PXA_SHOP_CART_LIST') ?? '[]') as { prodCode: string; qty: number }[]
    ).map(({ prodCode, qty }) => [prodCode, qty]))

  await signIn(page, world.url, 'ZHANGWEI')
  await button(page, '产品').click()
  await page.locator('.product').first().waitFor()
  await shot(page, 'products')
  await button(page, '筛选').click()
  await button(page, '酸奶系列').click()
  await shot(page, 'products-sift')
  await button(page, '确定').click()
  await page.getByText('希腊酸奶').first().waitFor()
  await button(page, '搜索').first().click()
  await page.getByPlaceholder('请输入搜索').fill('核桃')
  await page.getByPlaceholder('请输入搜索').press('Enter')
  await expect.poll(() => page.locator('.product').count()).toBe(1)
  await page.locator('.product').click()
  await heading('产品详情')
  await page.waitForTimeout(400)
  await shot(page, 'products-detail')
  await button(page, '加入购物车').click()
  await says('添加成功')
  await button(page, '加入购物车').click()
  await says('添加成功')

  // The product was added twice, yet the button counts kinds, so it says 1.
  await button(page, '购物车，1种产品').last().click()
  await heading('购物车')
  await button(page, '生成订单').click()
  await says('请选择产品')
  await page.getByRole('checkbox', { name: /核桃乳/ }).click()
  await button(page, '增加').click()
  // Two additions and one increase make 3 pieces, and 3 × 2.47 is 7.41.
  await page.getByText('￥7.41').waitFor()
  await shot(page, 'products-cart')
  await button(page, '生成订单').click()
  await heading('新建订单')
  await page.locator('.counted-line', { hasText: '核桃乳' }).waitFor()
  await page.getByText('请选择网点', { exact: true }).click()
  await page.getByRole('button', { name: /W100175/ }).click()
  await page.getByText('南京金穗食品贸易有限公司').waitFor()
  await shot(page, 'products-order')

  // The first submission is answered here and never reaches the server. The route then expires, so
  // the second one is really saved.
  await page.route(/order\/insert/, (route) => route.fulfill({ json: { success: false, message: '额度不足' } }), { times: 1 })
  await button(page, '提交').click()
  await says('提交失败：额度不足')
  expect(await inCart()).toEqual([['4001', 3]])
  await button(page, '提交').click()
  await says('提交成功')
  expect(await inCart()).toEqual([])
  const reply = await page.request.get(`${world.url}/action/mobile/order/queryByExamplePage?dotId=ST-00175`)
  expect(((await reply.json()) as { result: object[] }).result[0]).toMatchObject({ orderStatus: 'Submitted', orderTotalQty: 3 })
})
