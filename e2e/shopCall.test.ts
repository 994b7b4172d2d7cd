/*
 * Plays a salesperson's call at a shop from arrival to departure, with the photo, the counts and
 * the forms in between. arrive does the common beginning, up to the successful check-in, and hands
 * back the page with its helpers. The first test goes through a whole visit and loses the network
 * once; the second follows a stock figure from one form into another. Times depend on the world's
 * clock, which is set before signing in and again before leaving.
 */
import { expect, test } from 'vitest'
import { goOffline, shot, signIn, useWorld } from './world.ts'

const world = useWorld()

/** Signs the user in to the app, and then at the first shop of his day. */
async function arrive(user: string) {
  const { page, context } = await world.device({ size: 'small' })
  // Taps the names one after another, each once the tap before is done, so a call reads as a path
  // through the menus.
  const tap = async (...names: string[]) => {
    for (const name of names) await page.getByRole('button', { name, exact: true }).last().click()
  }
  const says = (text: string) => page.getByRole('status').filter({ hasText: text }).waitFor()
  /** A row of the list on the page on top. */
  const row = (text: string) => page.locator('.row', { hasText: text }).last()
  const field = (label: string) => page.locator('.form-row', { hasText: label }).last()

  // Sets the world's clock to the start of the current minute: 10:15:42 becomes 10:15:00.
  await world.switch('clock', { now: new Date(Math.floor(Date.now() / 60_000) * 60_000).toISOString() })
  await signIn(page, world.url, user)
  await tap('拜访计划')
  const first = page.locator('.menu-content > .page .row').first()
  // Read before the row is tapped; the first test uses it at the end to find the shop among those
  // visited.
  const shop = (await first.locator('strong').textContent())!
  await first.click()
  await tap('签到')
  await page.getByText('在打卡区域范围内，可以打卡', { exact: true }).waitFor()
  await tap('打卡')
  await says('签到成功')
  return { page, context, tap, says, row, field, shop }
}

/**
 * Counts on across the calls of look and is raised before use, so the first picture is shopCall-1.
 */
let shots = 0
test('a whole call at a shop: arrive, count, collect, take a photo and leave, with the network gone for a while', async () => {
  const { page, context, tap, says, row, field, shop } = await arrive('ZHANGWEI')
  const look = () => shot(page, `shopCall-${++shots}`)
  /** Two taps on the same action within a second count as one. */
  const pause = () => page.getByRole('status').waitFor({ state: 'hidden' })
  // Searches just the last page for the offered value, because the form below it may hold the same
  // text.
  const choose = async (label: string, offered: string) => {
    await field(label).click()
    await page.locator('.page').last().locator('.row', { hasText: offered }).first().click()
  }

  // The stock is counted from what there was the last time. The network fails the first save, and nothing typed is lost.
  await tap('库存盘点', '添加库存')
  const cases = page.getByRole('textbox', { name: '（箱）' }).first()
  await cases.fill('37')
  await goOffline(page)
  await tap('提交')
  await says('系统错误！')
  await look()
  await context.setOffline(false)
  // The message of the failed attempt has to be gone, or the second tap on the same button would
  // not count.
  await pause()
  expect(await cases.inputValue()).toBe('37')
  await tap('提交')
  await says('新建成功!')
  await row('37箱').waitFor()
  await tap('返回')

  await tap('临期品批次采集', '添加批次')
  await row('1003').click()
  await tap('确定', '添加批次')
  await page.getByRole('textbox', { name: '批次号' }).fill('NJ-0520')
  await page.getByRole('textbox', { name: '数量（箱）' }).fill('2')
  await look()
  await tap('提交')
  await says('新建成功!')
  await row('1003').waitFor()
  await tap('返回')

  await tap('竞品信息采集', '添加竞品产品')
  await choose('品牌', '云岭')
  await choose('系列', '纯牛奶')
  await choose('类型', '新品')
  await page.getByRole('textbox', { name: '新品名称' }).fill('早餐核桃奶')
  await page.getByRole('textbox', { name: '总长度' }).fill('3')
  // The expected shares fit one unit in the total typed in: 1 of 3 is 33.33% here, and 1 of 8 is
  // 12.5% in the SOS form below.
  await page.getByText('33.33%').waitFor()
  await look()
  await tap('提交')
  await says('新建成功!')
  await row('早餐核桃奶').waitFor()
  await tap('返回')

  await tap('SOS信息采集', '添加SOS')
  await choose('类型', '常温奶')
  await choose('产品系列', '纯牛奶')
  await page.getByRole('textbox', { name: '总长度' }).fill('8')
  await look()
  await tap('提交')
  await says('新建成功!')
  await row('12.5%').waitFor()
  await tap('返回')

  // What the firm asks for at every visit.
  await page.locator('.visit-step', { hasText: '门头照片' }).click()
  await tap('添加图片')
  // The picture comes from the world's own server and is handed to the page as if the camera had
  // taken it.
  const photo = await page.request.get(`${world.url}/action/assets/shopfront.jpg`)
  // Waited for from before the tap, as the event would be missed otherwise. It is awaited only
  // after the tap that causes it.
  const chooser = page.waitForEvent('filechooser')
  await tap('拍照')
  await (await chooser).setFiles({ name: 'photo.jpg', mimeType: 'image/jpeg', buffer: await photo.body() })
  await page.getByRole('button', { name: '查看照片' }).waitFor()
  // The form is submitted after the upload has ended, so that the photo belongs to it.
  await page.getByText('上传中...', { exact: true }).waitFor({ state: 'hidden' })
  await look()
  await tap('提交')
  await says('提交数据成功')
  await pause()
  await page.locator('.visit-step', { hasText: '陈列检查' }).click()
  await page.getByRole('checkbox').first().click()
  await tap('提交')

  // Moves the clock 180,000 ms, three minutes, ahead of the present. As the check-in was not later
  // than the real time, the visit lasts at least that long without the test waiting for it.
  await world.switch('clock', { now: new Date(Date.now() + 180_000).toISOString() })
  await tap('签退')
  await page.getByText('当前位置处于签退范围内，请放心签退').waitFor()
  await tap('签退')
  await says('已签退，拜访成功')
  await tap('返回')
  await page.getByRole('tab', { name: '已拜访' }).click()
  await row(shop).waitFor()
  await look()
})

test('at a KA store the count begins with the stock that the books have since the last delivery', async () => {
  const { page, tap, says, field } = await arrive('WANGFANG')
  await tap('进销存管理')
  const line = page.locator('.row', { has: page.getByRole('button', { name: '上报' }) }).first()
  const product = (await line.locator('strong').textContent())!
  await line.getByRole('button', { name: '上报' }).click()
  // Waits for a digit other than zero, so an empty field or a 0 shown before the stock has loaded
  // is not read. A product without stock would end in a timeout.
  await field('昨日库存').getByText(/[1-9]/).waitFor()
  // parseInt stops at the first character that is no digit, so a unit behind the number does not
  // disturb it: "12箱" gives 12, and with the 5 delivered 17 is expected.
  const stock = parseInt((await field('昨日库存').locator('.field').textContent())!) + 5
  await page.getByRole('textbox', { name: '今日进货' }).fill('5')
  await field('今日库存').getByText(String(stock)).waitFor()
  await tap('提交', '继续操作')
  await says('提交成功')
  await tap('返回', '库存盘点', '添加库存')
  // The new count has to start from the stock just reported, found by the product's name, which is
  // also the name of its textbox.
  await expect.poll(() => page.getByRole('textbox', { name: product }).inputValue()).toBe(String(stock))
})
