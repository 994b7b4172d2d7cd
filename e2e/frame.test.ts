import type { Locator, Page } from 'playwright-core'
import { beforeEach, expect, test } from 'vitest'
import { button, nextSecond, signIn, useWorld } from './world.ts'

const world = useWorld()
beforeEach(() => world.switch('reset'))

const rows = (page: Page) => page.locator('.menu-content .row')
const footer = (page: Page) => page.locator('.add_more')
const title = (page: Page, name: string) => page.getByRole('heading', { name, exact: true }).waitFor()
const LIST = '/qz/accounts/queryAllAcctPage'

test('what the home screen and the first page after it need comes while the user types his password', async () => {
  const { page, context } = await world.device()
  await page.goto(`${world.url}/login.html`)
  const files = () => page.evaluate(() => performance.getEntriesByType('resource').map(({ name }) => /assets.(\w+)-/.exec(name)?.[1]))
  await expect.poll(files).toEqual(expect.arrayContaining(['index', 'common', 'routes']))
  await context.close()
})

test('from home to a record and back, by menu, views, search and the device\'s back button', async () => {
  const { page, context } = await world.device({ size: 'small' })
  // The server is newer than the app and offers a module that the app doesn't have.
  await page.route('**/user/login', async (route) => {
    const response = await route.fetch()
    await route.fulfill({ response, body: (await response.text()).replace('questionSurvey/questionSurvey', 'questionSurvey/later') })
  })
  await signIn(page, world.url, 'LIMING')
  await page.locator('.banner img').first().waitFor()
  await page.locator('.grid').getByRole('button', { name: '网点', exact: true }).click()
  await button(page, '下属网点').click()
  await button(page, '我的网点').click()
  await page.getByText('无记录').waitFor()
  await button(page, '我的网点').click()
  await button(page, '下属网点').click()
  await expect.poll(() => footer(page).textContent()).toBe('20 of 20+, 点击加载更多...')
  await button(page, '搜索').click()
  await page.getByRole('searchbox').fill('便利')
  await page.getByRole('searchbox').press('Enter')
  await expect.poll(async () => (await rows(page).locator('strong').allTextContents()).every((name) => name.includes('便利'))).toBe(true)
  await footer(page).click()
  await expect.poll(() => rows(page).count()).toBeGreaterThan(20)

  const row = rows(page).nth(22)
  await row.scrollIntoViewIfNeeded()
  const before = await row.boundingBox()
  const pushed = page.locator('.menu-content .stacked')
  await button(page, '地图模式').click()
  await pushed.waitFor()
  // What the page covers is there for nobody, however it is reached.
  expect(await button(page, '地图模式').count()).toBe(0)
  await page.goBack()
  await pushed.waitFor({ state: 'detached' })
  expect(await row.boundingBox()).toEqual(before)

  const name = (await row.locator('strong').textContent())!
  await row.click()
  await title(page, name)
  await page.goBack()
  await pushed.waitFor({ state: 'detached' })
  // The record may have been changed: the list is asked for anew, and whole.
  await expect.poll(() => rows(page).count()).toBe(20)

  await page.goBack()
  await title(page, '工作台')
  await page.goBack()
  await page.getByText('请再点击一次退出!').waitFor()

  // A module that is not there says so, with the menu at hand.
  await button(page, '菜单').click()
  await page.getByRole('navigation').getByRole('button', { name: '问卷', exact: true }).click()
  await page.getByText('功能尚未开放，敬请期待！').waitFor()
  await button(page, '菜单').waitFor()
  await page.goBack()
  await title(page, '工作台')
  await context.close()
})

test('what opens has the focus and keeps it, Escape closes it, and the focus comes back', async () => {
  const { page } = await world.device()
  await signIn(page, world.url, 'ZHANGWEI')
  const focused = (within: Locator) => expect.poll(() => within.evaluate((element) => element.contains(document.activeElement))).toBe(true)
  const plus = button(page, '新建')
  await plus.click()
  const choices = page.getByRole('dialog', { name: '新建' })
  await focused(choices)
  // Round once, also through what the browser itself has to offer.
  for (let at = (await choices.getByRole('button').count()) + 2; at > 0; at--) await page.keyboard.press('Tab')
  await focused(choices)
  await page.keyboard.press('Escape')
  await focused(plus)

  await plus.click()
  await button(page, '新建工作计划').click()
  await focused(page.getByRole('main', { name: '工作计划' }))
  const kind = page.getByRole('button', { name: /计划类型/ })
  await kind.click()
  await focused(page.getByRole('alertdialog'))
  await page.keyboard.press('Escape')
  await focused(kind)
  // What is being typed is left first.
  const text = page.getByRole('textbox', { name: '工作内容' })
  await text.fill('盘点')
  await page.keyboard.press('Escape')
  expect(await text.inputValue()).toBe('盘点')
  await page.keyboard.press('Escape')
  await title(page, '我的工作计划')
  await focused(page.getByRole('main', { name: '我的工作计划' }))
})

test('a list that fails can be loaded again, one that takes too long can be given up', async () => {
  const { page, context } = await world.device()
  await signIn(page, world.url, 'ZHANGWEI')
  await world.switch('fault', { path: LIST, times: 1, status: 500 })
  await page.locator('.grid').getByRole('button', { name: '网点', exact: true }).click()
  await page.getByText('错误：请求失败,请稍后重试!').waitFor()
  await button(page, '重新加载').click()
  await footer(page).waitFor()

  // From a search that found nothing it leads back to everything.
  await button(page, '搜索').click()
  await page.getByPlaceholder('请输入搜索').fill('没有这家店')
  await button(page, '搜索').last().click()
  await nextSecond(page)
  await button(page, '重新加载').click()
  await footer(page).waitFor()

  await page.clock.install()
  await world.switch('fault', { path: LIST, times: 1, delay: 5000 })
  await footer(page).click()
  await page.clock.runFor(15_500)
  await page.getByText('请求中...').waitFor()
  expect(await button(page, '取消').count()).toBe(0)
  await page.clock.runFor(1000)
  await button(page, '取消').click()
  await expect.poll(() => footer(page).textContent()).toBe('20 of 20+, 点击加载更多...')
  await page.getByText('请求中...').waitFor({ state: 'detached' })
  await context.close()
})

test('a tablet has its menu always in view; whoever signs in first is asked for a new password', async () => {
  const { page, context } = await world.device({ agent: 'ipad', size: 'tablet' })
  await signIn(page, world.url, 'ZHAOLEI')
  await page.getByText('是否需要修改密码?').waitFor()
  await button(page, '放弃').click()

  const menu = page.getByRole('navigation')
  await button(page, '新建').click()
  await button(page, '扫描名片').waitFor()
  // The menu stays in reach, and what lay over the old page goes with it.
  await menu.getByRole('button', { name: '设置' }).click()
  await title(page, '设置')
  expect(await button(page, '扫描名片').count()).toBe(0)
  expect(await menu.isVisible()).toBe(true)

  await page.reload()
  await button(page, '继续').click()
  // The page for it covers the menu as well.
  await expect.poll(() => page.evaluate(() => Boolean(document.elementFromPoint(60, 300)?.closest('.stacked')))).toBe(true)
  await context.close()
})
