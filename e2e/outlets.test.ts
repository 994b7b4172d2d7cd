import { afterAll, beforeAll, expect, test } from 'vitest'
import { openWorld, shot, signIn, type World } from './world.ts'

let world: World
beforeAll(async () => void (world = await openWorld()))
afterAll(() => world?.close())

test.each(['small', 'phone'] as const)('an outlet is found by area and name, and looked at (%s)', async (size) => {
  const { page } = await world.device({ size })
  await signIn(page, world.url, 'ZHANGWEI')
  await page.getByRole('button', { name: '网点', exact: true }).click()
  const rows = page.locator('.menu-content .row')
  await rows.first().waitFor()
  await shot(page, `list-${size}`)

  for (const [tab, place] of [['选择省', '江苏省'], ['选择市', '南京市'], ['选择区', '玄武区']] as const) {
    await page.getByRole('button', { name: tab }).click()
    await page.getByRole('button', { name: place, exact: true }).click()
  }
  await expect.poll(async () => (await rows.allTextContents()).every((text) => text.includes('玄武区'))).toBe(true)
  await shot(page, `area-${size}`)

  const name = (await rows.nth(1).locator('strong').textContent())!
  await rows.nth(1).click()
  await page.getByRole('heading', { name }).waitFor()
  await page.getByText('联系人电话').waitFor()
  await shot(page, `record-${size}`)
  await page.getByRole('button', { name: '返回' }).click()
  await page.getByRole('button', { name: '玄武区', exact: true }).waitFor()

  await rows.first().waitFor()
  await page.locator('.menu-content .content').first().evaluate((element) => element.scrollTo(0, 1e6))
  await shot(page, `end-${size}`)
  await page.getByRole('button', { name: '地图模式' }).click()
  await page.locator('.menu-content .stacked').waitFor()
})

test('each kind of user gets his own list', async () => {
  for (const [login, module, title, button] of [
    ['CHENJIE', '网点', '我的网点', '首页'],
    ['WANGFANG', 'KA网点', '我的KA网点', '地图模式'],
    ['LIMING', '网点', '我的网点', '新建'],
  ] as const) {
    const { page, context } = await world.device({ size: 'small' })
    await signIn(page, world.url, login)
    await page.getByRole('button', { name: module, exact: true }).click()
    await page.getByRole('heading', { name: title }).waitFor()
    await page.locator('.menu-content').getByRole('button', { name: button }).waitFor()
    await page.locator('.menu-content :is(.row, .list-empty)').first().waitFor()
    await shot(page, `user-${login}`)
    await context.close()
  }
})

test('without the server the stored ones are there', async () => {
  const { page } = await world.device({ size: 'small' })
  await signIn(page, world.url, 'WANGFANG')
  await page.evaluate(() => localStorage.setItem('Quor_user_offline', 'N'))
  await page.reload()
  await page.getByText('离线数据更新成功').waitFor()
  await page.getByRole('button', { name: 'KA网点', exact: true }).last().click()
  await page.getByText('36条 ,加载完毕').waitFor()
  await page.route(/\/action\//, (request) => request.abort())
  await shot(page, 'stored')
  const row = page.locator('.menu-content .row').first()
  const name = (await row.locator('strong').textContent())!
  await row.click()
  await page.getByRole('heading', { name }).waitFor()
  await page.getByText('联系人电话').waitFor()
  await page.getByRole('button', { name: '返回' }).click()
  await page.getByRole('heading', { name: '我的KA网点' }).waitFor()
})
