import { afterAll, beforeAll, expect, test } from 'vitest'
import { openComponents } from './pages/open.ts'
import { shot } from './world.ts'

let world: Awaited<ReturnType<typeof openComponents>>
beforeAll(async () => void (world = await openComponents()))
afterAll(() => world?.close())

test('fingers that tap twice or in haste do no harm', async () => {
  const { page } = await world.device({ size: 'small' })
  await world.show(page, 'pickers', 'ZHANGWEI')
  const order = async () => JSON.parse((await page.locator('output').textContent())!) as Record<string, string>
  const tap = async (name: string, times = 1) => {
    const { x, y, height } = (await page.getByRole('button', { name, exact: true }).boundingBox())!
    for (let i = 0; i < times; i++) await page.touchscreen.tap(x + 30, y + height / 2)
  }
  // Loaded once, the page comes up between the two taps.
  await tap('渠道')
  await page.locator('.stacked .row').first().waitFor()
  await tap('返回')
  await page.waitForTimeout(400)
  await tap('渠道', 2)
  await page.locator('.stacked .row[aria-pressed=true]', { hasText: '超市' }).waitFor()
  expect((await order()).channel).toBe('CS')
  await tap('大卖场', 2)
  await expect.poll(() => page.locator('.stacked').count()).toBe(0)

  await tap('产品')
  const count = page.locator('.stacked .row', { hasText: '1002' }).locator('input')
  // Once the page has come to rest.
  await count.scrollIntoViewIfNeeded()
  const { x, y, height } = (await count.boundingBox())!
  await page.touchscreen.tap(x + 4, y + height / 2)
  await page.keyboard.type('5')
  expect(await count.inputValue()).toBe('5')
})

test('an order is filled by one picker after another', async () => {
  const { page } = await world.device({ size: 'small' })
  await world.show(page, 'pickers', 'ZHANGWEI')
  const open = (name: string) => page.getByRole('button', { name, exact: true }).click()
  const row = (text: string) => page.locator('.stacked .row', { hasText: text }).first()
  const order = async () => JSON.parse((await page.locator('output').textContent())!) as Record<string, string>

  await open('客户')
  await row('不选择').waitFor()
  await page.getByRole('button', { name: '搜索' }).click()
  await page.getByPlaceholder('请输入搜索').fill('金穗')
  await page.keyboard.press('Enter')
  await row('金穗').waitFor()
  await shot(page, 'accounts')
  await row('金穗').click()
  await expect.poll(order).toMatchObject({ id: 'DL-01', account: '南京金穗食品贸易有限公司' })

  await open('联系人')
  await shot(page, 'contacts')
  await row('马建国').click()

  await open('渠道')
  await page.locator('.stacked .row[aria-pressed=true]', { hasText: '超市' }).waitFor()
  await shot(page, 'values')
  await row('便利店').click()

  await open('地址')
  await open('江苏省')
  await open('南京市')
  await shot(page, 'address')
  await open('玄武区')

  await open('产品')
  const line = page.locator('.stacked .row', { hasText: '1001' })
  await line.getByRole('button', { name: '增加' }).click()
  await shot(page, 'quantities')
  await open('添加完成')

  await open('价格')
  await page.getByRole('button', { name: '9折' }).click()
  await shot(page, 'price')
  await page.getByRole('button', { name: '确认(￥45)' }).click()

  await expect.poll(order).toMatchObject({
    contact: '马建国', channel: 'BLD', province: '江苏省', city: '南京市', district: '玄武区', address: '', lines: '1001×1,1002×2', price: '45',
  })
})
