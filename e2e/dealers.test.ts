/*
 * Three tests, each with a login of its own, work on customers and dealers: one searches a key
 * account and submits its place, one reads the tabs of a dealer and the details behind them, one
 * registers a dealer and submits him for review. `rows` finds the entries of the list, `shownRows`
 * those of the tab in view. Several steps wait for time to pass, because the app counts a quick
 * repeat as the same tap.
 */
import { expect, test } from 'vitest'
import type { Page } from 'playwright-core'
import { back, button, nextSecond, shot, signIn, useWorld } from './world.ts'

const world = useWorld()

const rows = (page: Page) => page.locator('.menu-content .row')
const tab = (page: Page, name: string) => page.getByRole('tab', { name })
/**
 * `:visible` leaves out tabs that aren't in view, so a row from an earlier tab can't pass for one
 * of the present tab.
 */
const shownRows = (page: Page) => page.locator('.tab-body:visible .row')

test('WANGFANG finds one of her key-account customers, looks at it and tells where it lies', async () => {
  const { page } = await world.device({ size: 'small' })
  await signIn(page, world.url, 'WANGFANG')
  await button(page, 'KA客户').click()
  await expect.poll(() => rows(page).count()).toBe(2)
  await shot(page, 'ka-list')
  await button(page, '搜索').click()
  await page.getByPlaceholder(/搜索|请输入/).last().fill('家和')
  await page.keyboard.press('Enter')
  // The list had 2 rows before, so 1 shows that the search has taken effect and first() can be
  // used.
  await expect.poll(() => rows(page).count()).toBe(1)

  await rows(page).first().click()
  await page.getByRole('heading', { name: '家和超市' }).waitFor()
  await button(page, '主要地址信息').click()
  // At the foot of the page, it must not unfold out of sight.
  const bottom = async () => {
    // The box gives the upper edge and the height, so their sum is the lower edge: 600 and 20 make
    // 620, which would clear a bar that begins at 640.
    const { y, height } = (await page.getByText('龙蟠中路168号').last().boundingBox())!
    return y + height
  }
  const bar = (await button(page, '位置信息').boundingBox())!
  // Polled, because the address may still be moving while the section unfolds.
  await expect.poll(bottom).toBeLessThan(bar.y)
  await shot(page, 'ka-facts')
  for (const name of ['地址信息', '网点列表', '拜访活动']) {
    await tab(page, name).click()
    await shownRows(page).first().waitFor()
    await shot(page, `ka-${name}`)
  }

  await tab(page, '基本信息').click()
  await button(page, '位置信息').click()
  await button(page, '获取定位').click()
  await button(page, '提交').click()
  await button(page, '继续操作').click()
  await page.getByText('提交成功').waitFor()
  // The list is there again, whole, and the customer waits for an approval.
  await expect.poll(() => rows(page).count()).toBe(2)
  await rows(page).filter({ hasText: '家和超市' }).click()
  await button(page, '位置信息').click()
  await page.getByText('当前位置信息正在审批').waitFor()
  await shot(page, 'ka-place')
})

test('ZHANGWEI reads the details of a dealer', async () => {
  const { page } = await world.device({ size: 'small' })
  await signIn(page, world.url, 'ZHANGWEI')
  await button(page, '经销商').click()
  await rows(page).filter({ hasText: '南京金穗' }).click()
  await page.getByText('适用价目表').waitFor()
  await shot(page, 'dealer-facts')
  for (const name of ['地址信息', '网点列表', '拜访活动', '库存信息', '目标达成', '订单管理']) {
    await tab(page, name).click()
    // A tab that stays without rows fails here, so this is also the check that it has content.
    await shownRows(page).first().waitFor()
    await shot(page, `dealer-${name}`)
  }
  // Each entry names a tab, the heading of the page behind its first row and a text that has to
  // stand there. `as const` makes them tuples of three, so the type knows that none of the three
  // is absent.
  for (const [name, title, text] of [['订单管理', '订单详情', '产品信息'], ['库存信息', '库存详情', '箱'], ['目标达成', '达成详情', '达成比例']] as const) {
    await tab(page, name).click()
    await shownRows(page).first().click()
    await page.getByRole('heading', { name: title }).waitFor()
    // Asks for a layer within a layer, so the same word on the dealer's page beneath doesn't
    // count.
    await page.locator('.stacked .stacked').getByText(text).first().waitFor()
    await shot(page, `dealer-${title}`)
    // Two steps back within a second are one.
    await page.waitForTimeout(1000)
    await back(page)
    await page.getByRole('heading', { name: title }).waitFor({ state: 'detached' })
  }
})

test('ZHAOLEI registers a dealer, gives him an address and a store, and submits him for review', async () => {
  const { page } = await world.device({ size: 'small' })
  // The label is matched as a part of the row's text, and last() takes the lowest visible row
  // where several fit.
  const row = (label: string) => page.locator('.form-row:visible', { hasText: label }).last()
  const choose = async (label: string, ...choices: string[]) => {
    await row(label).getByRole('button').first().click()
    // Searches the topmost layer and wants the whole name, so a longer one that contains the
    // choice isn't taken.
    for (const choice of choices) await page.locator('.stacked').last().getByRole('button', { name: choice, exact: true }).click()
    await row(label).getByText(choices.at(-1)!).waitFor()
  }
  const fill = async (fields: Record<string, string>) => {
    for (const [label, text] of Object.entries(fields)) await row(label).getByRole('textbox').fill(text)
  }
  await signIn(page, world.url, 'ZHAOLEI')
  // This login is met by a dialog, which is answered with its first button before the menu is
  // used.
  await page.locator('.dialog').getByRole('button').first().click()
  await button(page, '经销商').click()
  await rows(page).first().waitFor()
  await shot(page, 'tenant-list')

  await button(page, '新建').click()
  await row('简称').waitFor()
  await fill({ 名称: '南京鼓楼乳品经营部' })
  await shot(page, 'tenant-new')
  // Saved with a name but no 简称, to see the refusal. The form stays open, and the next fill adds
  // the rest without repeating the name.
  await button(page, '保存').click()
  await page.getByText('请输入客户简称!').waitFor()
  await fill({ 简称: '鼓楼乳品', 乡镇城市: '湖南路', 经销商姓名: '周立', 经销商身份证信息: '3201', 电话号码: '13800000001', 传真号码: '025-1' })
  await choose('区域', '华东区')
  await choose('省市区/县', '江苏省', '南京市', '鼓楼区')
  await shot(page, 'tenant-filled')
  await row('加盟日期').click()
  await shot(page, 'tenant-date')
  // Confirms the date that the picker offers, without choosing another.
  await button(page, '确定').click()
  // 保存 was tapped before and refused; the next second makes the coming tap count as a new one.
  await nextSecond(page)
  await button(page, '保存').click()
  await page.getByText('保存成功!').waitFor()

  await rows(page).filter({ hasText: '南京鼓楼乳品经营部' }).click()
  await tab(page, '地址').click()
  // No address has been entered in this tab: the one with 鼓楼区 has to come from the region chosen
  // on the first form.
  await shownRows(page).filter({ hasText: '鼓楼区' }).click()
  await page.getByAltText('地址的位置').scrollIntoViewIfNeeded()
  await shot(page, 'tenant-address')
  await fill({ 详细地址: '湖南路18号', 联系人姓名: '周立', 联系人电话: '13800000001' })
  await nextSecond(page)
  // Looked for within the tab in view, as 保存 is a name that several forms here share.
  await page.locator('.tab-body:visible').getByRole('button', { name: '保存', exact: true }).click()
  await shownRows(page).filter({ hasText: '湖南路18号' }).waitFor()
  await shot(page, 'tenant-addresses')

  await tab(page, '门店信息').click()
  await button(page, '添加门店').click()
  await fill({ 门店名称: '湖南路店', 门店面积: '60', 手机号码: '13800000002', 详细地址: '湖南路20号' })
  await shot(page, 'tenant-store')
  await nextSecond(page)
  await button(page, '保存').last().click()
  await shownRows(page).filter({ hasText: '湖南路店' }).waitFor()
  await shot(page, 'tenant-stores')

  await tab(page, '基本信息').click()
  await button(page, '审核保存').click()
  await page.getByText('提交成功!').waitFor()
  // The list shows the chosen region in one piece after the country, so 江苏省, 南京市 and 鼓楼区 are found
  // as 中国江苏省南京市鼓楼区.
  await rows(page).filter({ hasText: '中国江苏省南京市鼓楼区' }).click()
  await row('经销商状态').getByText('审批中').waitFor()
  await shot(page, 'tenant-submitted')
})
