/*
 * Walks through the outlet screens as several kinds of user: finding an outlet by area, listing
 * one's own, reading stored ones while server calls fail, creating, changing and closing one, and
 * opening the tabs of an account. The tests share one world but open a device for themselves and
 * sign in there. Most steps end by waiting for a text, heading or row, because the next step acts
 * on what that wait has brought up.
 */
import { expect, test } from 'vitest'
import { back, button, shot, signIn, useWorld } from './world.ts'

const world = useWorld()

test.each(['small', 'phone'] as const)('an outlet is found by area and name, and looked at (%s)', async (size) => {
  const { page } = await world.device({ size })
  await signIn(page, world.url, 'ZHANGWEI')
  await page.getByRole('button', { name: '网点', exact: true }).click()
  const rows = page.locator('.menu-content .row')
  await rows.first().waitFor()
  await shot(page, `list-${size}`)

  // The order matters: the city is chosen within the province and the district within the city.
  // The tab is matched loosely, the place exactly.
  for (const [tab, place] of [['选择省', '江苏省'], ['选择市', '南京市'], ['选择区', '玄武区']] as const) {
    await page.getByRole('button', { name: tab }).click()
    await page.getByRole('button', { name: place, exact: true }).click()
  }
  // The rows are replaced some time after the tap, so the texts are read again until none of
  // another district is left.
  await expect.poll(async () => (await rows.allTextContents()).every((text) => text.includes('玄武区'))).toBe(true)
  await shot(page, `area-${size}`)

  // The name is read before the tap, since it is what the heading of the record is compared with.
  // Counting starts at zero, so this is the second row.
  const name = (await rows.nth(1).locator('strong').textContent())!
  await rows.nth(1).click()
  await page.getByRole('heading', { name }).waitFor()
  await page.getByText('联系人电话').waitFor()
  await shot(page, `record-${size}`)
  await page.getByRole('button', { name: '返回' }).click()
  // The area tab still carries the chosen district after the way back, which shows that the filter
  // outlived the visit to the record.
  await page.getByRole('button', { name: '玄武区', exact: true }).waitFor()

  await rows.first().waitFor()
  // The browser limits a scroll position to the greatest possible one, so a million pixels simply
  // means the end of the list.
  await page.locator('.menu-content .content').first().evaluate((element) => element.scrollTo(0, 1e6))
  await shot(page, `end-${size}`)
  await page.getByRole('button', { name: '地图模式' }).click()
  await page.locator('.menu-content .stacked').waitFor()
})

test('each kind of user gets his own list', async () => {
  // The fourth value takes the name of the imported button helper within the loop, so buttons are
  // looked up through the page here.
  for (const [login, module, title, button] of [
    ['CHENJIE', '网点', '我的网点', '首页'],
    ['WANGFANG', 'KA网点', '我的KA网点', '地图模式'],
    ['LIMING', '网点', '下属网点', '地图模式'],
  ] as const) {
    const { page, context } = await world.device({ size: 'small' })
    await signIn(page, world.url, login)
    await page.getByRole('button', { name: module, exact: true }).click()
    await page.getByRole('heading', { name: title }).waitFor()
    await page.locator('.menu-content').getByRole('button', { name: button }).waitFor()
    // Either a row or the note for an empty list will do: the test is about the kind of list, not
    // about its contents.
    await page.locator('.menu-content :is(.row, .list-empty)').first().waitFor()
    await shot(page, `user-${login}`)
    await context.close()
  }
})

test('without the server the stored ones are there', async () => {
  const { page } = await world.device({ size: 'small' })
  await signIn(page, world.url, 'WANGFANG')
  // The setting is written before the reload, so that the page starts with it; the message awaited
  // next tells that the offline data has been updated.
  await page.evaluate(() => localStorage.setItem('Quor_user_offline', 'N'))
  await page.reload()
  await page.getByText('离线数据更新成功').waitFor()
  await page.getByRole('button', { name: 'KA网点', exact: true }).last().click()
  // A count such as 12条 matches and 0条 does not, so at least one outlet is there before the server
  // is cut off.
  await page.getByText(/^[1-9]\d*条 ,加载完毕$/).waitFor()
  // From here on every request of the page to an action address fails, so the record opened below
  // cannot come from a fresh answer.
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

test('a new outlet gets its place on the map, is changed, and is closed', async () => {
  const { page } = await world.device({ size: 'small' })
  const row = (label: string) => page.locator('.form-row', { hasText: label })
  // Opens the picker of a form row, taps the choice in the topmost page and waits until the row
  // shows it. Without that last wait the next picker could be opened too early, as with province,
  // city and district below.
  const choose = async (label: string, choice: string) => {
    await row(label).getByRole('button').click()
    await page.locator('.stacked').last().getByRole('button', { name: choice }).click()
    await row(label).getByText(choice).waitFor()
  }
  const agree = async (action: string) => {
    await button(page, action).click()
    await button(page, '继续操作').click()
  }
  await signIn(page, world.url, 'ZHANGWEI')
  await button(page, '网点').click()
  await button(page, '新建').click()
  await page.getByLabel('网点名称').fill('新光便利店')
  await choose('经销商名称', '南京金穗食品贸易有限公司')
  await choose('适用价目表', '流通渠道价目表')
  await choose('终端类型', '便利店')
  await page.getByLabel('联系人姓名').fill('李小明')
  await page.getByLabel('联系人电话').fill('13800000000')
  await choose('省/直辖市', '江苏省')
  await choose('地级市', '南京市')
  await choose('区/县', '鼓楼区')
  await page.getByLabel('详细地址').fill('中山北路1号')
  await shot(page, 'new-outlet')
  await button(page, '进入地图界面').click()
  await button(page, '获取定位').click()
  await agree('提交')
  await page.getByText('保存成功!').waitFor()
  await page.getByRole('heading', { name: '我的网点' }).waitFor()

  // Until the office has agreed to it nothing more can be done with it: another one is changed.
  await page.locator('.menu-content .row', { hasText: '新光便利店' }).click()
  await row('状态').getByText('新建').waitFor()
  // With force the click skips Playwright's own checks, such as whether the button is enabled, so
  // that the app's refusal is what gets tested.
  await button(page, '停用网点').click({ force: true })
  await page.getByText('当前不允许执行该操作！').waitFor()
  await back(page)
  // A locator is looked up anew at each use, so the same one still finds the outlet after the list
  // has been left and shown again.
  const other = page.locator('.menu-content .row', { hasText: 'W100175' })
  await other.click()
  await page.getByLabel('联系人姓名').fill('新店长')
  await agree('提交')
  await page.getByText('保存成功', { exact: true }).waitFor()
  await other.click()
  await expect.poll(() => page.getByLabel('联系人姓名').inputValue()).toBe('新店长')
  await agree('停用网点')
  await page.getByText('禁用成功，请等待审批').waitFor()
  await row('状态').getByText('申请停用').waitFor()
  await shot(page, 'closed-outlet')
})

test.each([
  ['ZHANGWEI', '网点', 'W100175', 12],
  ['CHENJIE', '网点', 'W100182', 12],
  ['WANGFANG', 'KA网点', 'KW3035', 11],
] as const)('%s sees what belongs to an account, tab by tab, and opens an order', async (login, module, code, count) => {
  const { page } = await world.device({ size: 'small' })
  const faults: string[] = []
  // Uncaught errors are gathered from before the sign-in and compared at the very end, so one
  // thrown in any tab fails the test even if the screen looks right.
  page.on('pageerror', ({ message }) => faults.push(message))
  await signIn(page, world.url, login)
  await button(page, module).click()
  await page.locator('.menu-content .row', { hasText: code }).click()
  const tabs = page.locator('.detail-tabs').getByRole('tab')
  await tabs.first().waitFor()
  expect(await tabs.count()).toBe(count)
  // Starts with the second tab, as the first needs no tap. With a count of 12 the index runs from
  // 1 to 11, and body i belongs to tab i.
  for (let i = 1; i < count; i++) {
    await tabs.nth(i).click()
    await page.locator('.tab-body').nth(i).locator(':is(.row, .list-empty)').first().waitFor()
    await shot(page, `tab-${login}-${i}`)
  }
  await tabs.filter({ hasText: '订单信息' }).click()
  // Bodies of other tabs can stay in the document, so only the visible one may be searched for the
  // order.
  await page.locator('.tab-body:visible .row').first().click()
  await page.getByRole('heading', { name: '订单详情' }).waitFor()
  await page.locator('.stacked .stacked .row').first().waitFor()
  expect(faults).toEqual([])
})
