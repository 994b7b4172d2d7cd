import { afterAll, beforeAll, expect, test } from 'vitest'
import { openWorld, shot, signIn, type World } from './world.ts'

let world: World
beforeAll(async () => void (world = await openWorld()))
afterAll(() => world?.close())

test('a whole call at a KA store: what is reported first is known to the screens after it, and to the record of the store', async () => {
  const { page } = await world.device({ size: 'small' })
  const button = (name: string) => page.getByRole('button', { name, exact: true }).last()
  const tap = async (...names: string[]) => {
    for (const name of names) await button(name).click()
  }
  const says = (text: string) => page.getByRole('status').filter({ hasText: text }).waitFor()
  const title = (text: string) => page.getByRole('heading', { level: 1, name: text, exact: true }).waitFor()
  /** A row of a form on the page on top. */
  const field = (label: string) => page.locator('.form-row', { hasText: label }).last()
  let shots = 0
  const look = () => shot(page, `shopCall-${++shots}`)

  await world.switch('clock', { now: new Date(Math.floor(Date.now() / 60_000) * 60_000).toISOString() })
  await signIn(page, world.url, 'WANGFANG')
  await tap('拜访计划')
  const store = (await page.locator('.menu-content > .page .row strong').first().textContent())!
  await page.locator('.menu-content > .page .row').first().click()
  await tap('签到')
  await page.getByText('在打卡区域范围内，可以打卡', { exact: true }).waitFor()
  await tap('打卡')
  await says('签到成功')

  // Five pieces have come: the stock of the books goes up with them.
  await tap('进销存管理')
  const line = page.locator('.row', { has: page.getByRole('button', { name: '上报' }) }).first()
  const product = (await line.locator('strong').textContent())!
  await line.getByRole('button', { name: '上报' }).click()
  await field('昨日库存').getByText(/[1-9]/).waitFor()
  const stock = parseInt((await field('昨日库存').locator('.field').textContent())!) + 5
  await page.getByRole('textbox', { name: '今日进货' }).fill('5')
  await field('今日库存').getByText(String(stock)).waitFor()
  await look()
  await tap('提交', '继续操作')
  await says('提交成功')
  await tap('返回')

  // The count begins with that stock.
  await tap('库存盘点', '添加库存')
  const counted = page.getByRole('textbox', { name: product })
  await expect.poll(() => counted.inputValue()).toBe(String(stock))
  await counted.fill(String(stock - 1))
  await look()
  await tap('提交')
  await says('新建成功!')
  await tap('返回')

  await tap('品项铺货采集', '添加品项铺货')
  await field('产品').click()
  await page.getByRole('button', { name: product }).last().click()
  await tap('确定')
  await look()
  await tap('提交')
  await says('提交成功')
  await page.locator('.row', { hasText: product }).last().waitFor()
  await tap('返回')

  // What the firm asks for at every visit.
  const photo = await page.request.get(`${world.url}/action/assets/shopfront.jpg`)
  const picture = { name: 'photo.jpg', mimeType: 'image/jpeg', buffer: await photo.body() }
  for (const step of ['门头照片', '陈列检查', '排面与价格']) {
    await page.locator('.visit-step', { hasText: step }).click()
    await title(step)
    if (step === '陈列检查') await page.getByRole('checkbox').first().click()
    else {
      await tap('添加图片')
      const chooser = page.waitForEvent('filechooser')
      await tap('拍照')
      await (await chooser).setFiles(picture)
      await button('查看照片').waitFor()
      await page.getByText('上传中...', { exact: true }).waitFor({ state: 'hidden' })
    }
    await tap('提交')
    await says('提交数据成功')
    // The next step says the same.
    await page.getByRole('status').waitFor({ state: 'hidden' })
  }

  await world.switch('clock', { now: new Date(Date.now() + 180_000).toISOString() })
  await tap('签退')
  await page.getByText('当前位置处于签退范围内，请放心签退').waitFor()
  await tap('签退')
  await says('已签退，拜访成功')

  // The record of the store knows of it.
  await tap('返回', '菜单')
  await page.getByRole('navigation').getByRole('button', { name: 'KA网点' }).click()
  await tap('搜索')
  await page.getByRole('searchbox').fill(store)
  await page.keyboard.press('Enter')
  await page.locator('.row', { hasText: store }).first().click()
  await page.getByRole('tab', { name: '品项铺货' }).click()
  await page.getByRole('tabpanel').locator('.row', { hasText: product }).first().waitFor()
  await look()
})
