import { expect, test } from 'vitest'
import { goOffline, shot, signIn, takePhoto, useWorld } from './world.ts'

const world = useWorld()

const AT_THE_OUTLETS = { latitude: 32.06834, longitude: 118.76466 }
const ACROSS_THE_RIVER = { latitude: 32.06834, longitude: 118.6 }

test('a visit from the schedule to its repair, with the network gone in the middle', async () => {
  const { page, context } = await world.device({ size: 'small' })
  const button = (name: string) => page.getByRole('button', { name, exact: true }).last()
  const step = (name: string) => page.locator('.visit-step', { hasText: name })
  const says = (text: string) => page.getByRole('status').filter({ hasText: text }).waitFor()
  /** By then a further tap on the same button counts again. */
  const faded = () => page.getByRole('status').waitFor({ state: 'hidden' })
  let shots = 0
  const look = () => shot(page, `visit-${String(++shots).padStart(2, '0')}`)

  // Sign times are whole minutes: begun with one, the visit can't grow old enough by accident.
  await world.switch('clock', { now: new Date(Math.floor(Date.now() / 60_000) * 60_000).toISOString() })
  await signIn(page, world.url, 'ZHANGWEI')
  await button('拜访计划').click()
  const outlet = (await page.locator('.menu-content > .page .row strong').first().textContent())!
  await page.locator('.menu-content > .page .row').first().click()

  // Signing in: across the river it is refused.
  await step('门头照片').click()
  await says('请先签到再执行此操作!')
  await context.setGeolocation(ACROSS_THE_RIVER)
  await button('签到').click()
  await page.getByText('不在打卡区域范围内，不可以打卡').waitFor()
  await page.getByText(/距离: \d+ 米/).waitFor()
  await button('打卡').click()
  await says('不在打卡区域范围内，不可以打卡')
  await look()
  await faded()
  await context.setGeolocation(AT_THE_OUTLETS)
  await button('定位').click()
  await page.getByText('在打卡区域范围内，可以打卡', { exact: true }).waitFor()
  await button('打卡').click()
  await says('签到成功')

  // A photo is a step's value from the moment it is taken, though the page is left, and closed by the phone.
  await step('门头照片').click()
  await takePhoto(page, world.url)
  await look()
  await button('返回').click()
  await step('门头照片').click()
  await button('查看照片').waitFor()
  await world.switch('fault', { path: '/mobile/image/upsert', times: 1, status: 502 })
  await takePhoto(page, world.url, '重新上传')
  await page.reload()
  await button('拜访计划').click()
  await page.getByRole('tab', { name: '拜访中' }).click()
  await page.locator('.menu-content > .page .row', { hasText: outlet }).click()
  await step('门头照片').click()
  await expect.poll(() => page.getByRole('button', { name: /查看照片|重新上传/ }).count()).toBe(2)
  // What waited goes as soon as the server answers again.
  await expect.poll(() => page.getByRole('button', { name: '查看照片' }).count(), { timeout: 15_000 }).toBe(2)
  await look()
  // Nobody has to submit it.
  await button('返回').click()
  await expect.poll(() => step('门头照片').locator('.good').count()).toBe(1)

  // The answer to a save gets lost, then the whole network: what was entered stays, and is stored once.
  await step('陈列检查').click()
  await page.getByRole('checkbox').first().click()
  await page.getByRole('radio', { name: '4分' }).click()
  await page.route(/batchUpsert/, async (route) => {
    await route.fetch()
    await route.abort()
  }, { times: 1 })
  await button('提交').click()
  await says('数据上传出现系统错误，请联系管理员')
  await faded()
  await goOffline(page)
  await button('提交').click()
  await says('数据上传出现系统错误，请联系管理员')
  expect(await page.getByRole('radio', { name: '4分' }).getAttribute('aria-checked')).toBe('true')
  await look()
  await faded()
  await context.setOffline(false)
  await button('提交').click()
  await says('提交数据成功')
  await expect.poll(() => step('陈列检查').locator('.good').count()).toBe(1)
  const requests = (await (await page.request.get(`${world.url}/test/requests`)).json()) as { path: string; body: { id: string }[] }[]
  const [first, second] = requests.filter(({ path, body }) => path.endsWith('batchUpsert') && body.length === 4).map(({ body }) => body)
  expect(second).toEqual(first)

  // The server's clock decides when the visit may end.
  await button('签退').click()
  await says('还有1分可以签退')
  await world.switch('clock', { now: new Date(Date.now() + 120_000).toISOString() })
  await context.setGeolocation(ACROSS_THE_RIVER)
  await button('签退').click()
  await page.getByText(/距离: \d+ 米/).waitFor()
  await look()
  await button('失败签退').click()
  await says('范围外签退成功,失败拜访')
  await faded()

  // Back at the outlet the failed visit is repaired.
  await button('返回').click()
  await page.getByRole('tab', { name: '拜访失败' }).click()
  await page.locator('.menu-content > .page .row', { hasText: outlet }).click()
  await context.setGeolocation(AT_THE_OUTLETS)
  await button('签退').click()
  await page.getByText('当前位置处于签退范围内，请放心签退').waitFor()
  await button('签退').click()
  await says('已签退,拜访成功')
  await faded()
  await button('返回').click()
  await page.getByRole('tab', { name: '已拜访' }).click()
  await page.locator('.menu-content > .page .row', { hasText: outlet }).click()
  await step('门头照片').last().click()
  await expect.poll(() => page.getByRole('button', { name: '查看照片' }).count()).toBe(2)
  await look()
})

test('a temporary visit is made at an account of choice, and leads back to the schedule', async () => {
  const { page } = await world.device()
  await signIn(page, world.url, 'SUNLI')
  await page.getByRole('main').getByRole('button', { name: '拜访计划' }).click()
  await page.getByRole('button', { name: '新建临时拜访' }).click()
  await page.getByRole('button', { name: '经销商', exact: true }).last().click()
  await page.getByRole('button', { name: /南京金穗食品贸易有限公司/ }).click()
  await page.getByText('仓库检查').waitFor()
  await page.getByRole('button', { name: '库存盘点' }).click()
  await page.getByRole('button', { name: '返回' }).click()
  const made = page.locator('.menu-content > .page .row', { hasText: '南京金穗食品贸易有限公司' })
  await made.getByText('临时', { exact: true }).waitFor()
})
