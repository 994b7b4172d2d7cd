/*
 * Walks through the map screens around outlets: proposing a position, finding accounts by
 * district, turning a shop into an outlet, doing without a position, and looking at routes and
 * surroundings. Each test gets a device of its own and enters through openList, which signs in,
 * taps a menu tile and waits until the list has settled. Signs on the map are elements of the
 * page, so they are found by their text. Before a new set of signs is judged, the test often waits
 * for the old one to go.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { button, shot, signIn, useWorld } from './world.ts'

const world = useWorld()

/**
 * Matches the note of an empty list too, so waiting for the first match ends even when there are
 * no rows.
 */
const rows = (page: Page) => page.locator('.menu-content :is(.row, .list-empty)')

async function openList(login: string, menu: string, located = true) {
  const { page } = await world.device({ size: 'small', located })
  await signIn(page, world.url, login)
  // Exact, because 网点 is also part of KA网点.
  await page.locator('.grid').getByRole('button', { name: menu, exact: true }).click()
  await rows(page).first().waitFor()
  return page
}

test('the phone\'s position is proposed for an outlet, which then waits for approval', async () => {
  const page = await openList('ZHANGWEI', '网点')
  // Opens the sixth row both times, so the waiting approval is looked for at the outlet whose
  // position was sent.
  const open = async () => {
    await rows(page).nth(5).click()
    await button(page, '进入地图界面').click()
    await page.getByText('我的位置：').waitFor()
  }
  await open()
  await shot(page, 'place')
  await button(page, '重新定位').click()
  await button(page, '继续操作').click()
  await page.getByText('网点最新定位：').waitFor()
  await world.switch('fault', { path: 'updatePosition', times: 1, status: 500 })
  // The fault holds for one request: the first round meets it, the second gets through with the
  // same taps. A failed attempt must therefore leave the screen ready for another.
  for (const text of ['提交异常', '提交成功']) {
    await button(page, '提交').last().click()
    await button(page, '继续操作').click()
    await page.getByText(text).waitFor()
  }
  await rows(page).first().waitFor()
  await open()
  await page.getByText('当前位置信息正在审批').waitFor()
  // count() doesn't wait, so it is asked after the note about the approval is up; earlier, a 0
  // could just mean that the screen isn't ready.
  expect(await button(page, '重新定位').count()).toBe(0)
  await shot(page, 'place-pending')
})

test('the accounts of a list are found on the map by district', async () => {
  const page = await openList('WANGFANG', 'KA网点')
  await button(page, '地图模式').click()
  // The digit after the colon shows that the district's number has arrived, not just its name.
  await page.locator('.map-sign.area', { hasText: /鼓楼区:\d/ }).waitFor()
  await shot(page, 'city')
  await page.locator('.map-sign.area', { hasText: /玄武区:\d/ }).click()
  await button(page, '玄武区').waitFor()
  await page.locator('.map-cluster').first().waitFor()
  await shot(page, 'district')
  await button(page, '南京市').click()
  await button(page, '苏州市').click()
  // The signs of the city left behind must go, not merely be joined by new ones.
  await page.locator('.map-sign.area', { hasText: /南京|玄武/ }).waitFor({ state: 'detached' })
  await shot(page, 'other-city')
})

test('a shop nearby becomes an outlet', async () => {
  const page = await openList('LIMING', '网点')
  await button(page, '下属网点').click()
  await button(page, '我的网点').click()
  await button(page, '新建').click()
  const place = page.locator('.stacked .row').nth(1)
  // Read before the tap, to be compared with the chosen sign on the map and with the form that
  // follows.
  const name = (await place.locator('strong').textContent())!
  await place.click()
  await page.locator('.map-sign.chosen', { hasText: name }).waitFor()
  await shot(page, 'shops')
  // The last one, as the list's button of the same name can still be in the document.
  await button(page, '新建').last().click()
  await page.getByRole('heading', { name: '新建网点' }).waitFor()
  await page.getByText(name, { exact: true }).last().waitFor()
})

test('without a position the maps say so, and the lists stay', async () => {
  const page = await openList('ZHANGWEI', '网点', false)
  await button(page, '地图模式').click()
  await page.getByText('获取当前位置信息失败').waitFor()
  // The failure has to leave the rows usable. The outlet's own map then fails with a message of
  // its own, and 提交 still appears.
  await rows(page).first().click()
  await button(page, '进入地图界面').click()
  await page.getByText('获取位置信息失败').waitFor()
  await button(page, '提交').waitFor()
})

test('the map shows routes and what lies around a point', async () => {
  const page = await openList('ZHANGWEI', '网点')
  await button(page, '菜单').click()
  await page.getByRole('button', { name: '附近地图' }).last().click()
  await button(page, '查询路线').click()
  await page.locator('.map-sign.end', { hasText: '地点5' }).waitFor()
  await shot(page, 'routes')
  await button(page, '开启电子围栏').click()
  // Without this the wait for any sign would be met by those of the route.
  await page.locator('.map-sign.end').waitFor({ state: 'detached' })
  await page.locator('.map-sign').first().waitFor()
  await shot(page, 'fence')
  await page.getByRole('textbox').first().fill('湖南路')
  await page.locator('.menu-content .row').first().click()
  await page.locator('.map-sign').first().waitFor()
  await shot(page, 'chosen')
})
