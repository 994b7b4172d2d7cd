import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { button, shot, signIn, useWorld } from './world.ts'

const world = useWorld()

const tap = (page: Page, name: string) => button(page, name).last().click()

test('an outlet nearby is found by moving the map and chosen', async () => {
  const { page } = await world.device({ size: 'small' })
  await signIn(page, world.url, 'LIMING')
  await tap(page, '稽核')
  await tap(page, '附近网点')
  const rows = page.locator('.stacked .row')
  await rows.first().waitFor()
  await page.locator('.map-sign').nth(1).waitFor()

  const search = (act: () => Promise<void>) => {
    const reply = page.waitForResponse(/queryNearbyAccountsPage/)
    return act().then(async () => new URL((await reply).url()).searchParams)
  }
  const zoomed = await search(() => page.getByRole('button', { name: '放大' }).click())
  expect(Number(zoomed.get('distance'))).toBeCloseTo(0.8)

  const box = (await page.locator('.near-map').boundingBox())!
  const [x, y] = [box.x + box.width / 2, box.y + box.height / 2]
  const dragged = await search(async () => {
    await page.mouse.move(x, y)
    await page.mouse.down()
    await page.mouse.move(x - 100, y, { steps: 5 })
    await page.waitForTimeout(100)
    await page.mouse.up()
  })
  expect(Number(dragged.get('myLongitude'))).toBeGreaterThan(Number(zoomed.get('myLongitude')))
  expect(dragged.get('distance')).toBe(zoomed.get('distance'))

  const back = await search(() => page.getByRole('button', { name: '定位' }).click())
  expect(Number(back.get('myLongitude'))).toBeCloseTo(118.7764, 4)
  const name = await rows.first().locator('strong').textContent()
  await rows.first().click()
  await page.locator('.map-sign.chosen', { hasText: name! }).waitFor()
  await shot(page, 'near')
  await tap(page, '确定')
  await page.getByText('临时稽核', { exact: true }).waitFor()
  await page.getByText(name!).last().waitFor()
})

test('the names on a map hide neither one another nor below what lies over it', async () => {
  const { page } = await world.device({ size: 'small' })
  await page.addInitScript(() => addEventListener('DOMContentLoaded', () => (document.documentElement.style.fontSize = '125%')))
  await signIn(page, world.url, 'WANGFANG')
  await tap(page, '拜访计划')
  await tap(page, '附近网点')
  const names = page.locator('.map-sign span:visible')
  await names.first().waitFor()
  const hidden = () => page.locator('.map-view').evaluate((map) => {
    const over = [...map.querySelectorAll('.map-sign span:not([hidden]), .map-cluster, .map-view > :not(.map-ground)')]
    const boxes = over.map((element) => ({ text: element.textContent, box: element.getBoundingClientRect() }))
    const meet = (a: DOMRect, b: DOMRect) => a.left < b.right - 1 && b.left < a.right - 1 && a.top < b.bottom - 1 && b.top < a.bottom - 1
    return boxes.flatMap(({ text, box }, at) => boxes.slice(at + 1).filter((other) => meet(box, other.box)).map((other) => `${text} / ${other.text}`))
  })
  await expect.poll(hidden).toEqual([])
})

async function openOrganisation(page: Page) {
  await signIn(page, world.url, 'ZHANGWEI')
  await tap(page, '菜单')
  await tap(page, '设置')
  await tap(page, '组织位置')
}

test('a user who keeps his position to himself is taken at his word', async () => {
  const { page } = await world.device({ located: false })
  await openOrganisation(page)
  await page.getByText('定位失败，请检查网络设置').waitFor()
  await tap(page, '提交当前位置')
  await page.getByText('请重新定位').waitFor()
  await shot(page, 'refused')
})

test('at a desk the place set for the demo serves, and can be proposed', async () => {
  const { page } = await world.device({ agent: 'web', located: false })
  await openOrganisation(page)
  await page.getByRole('definition').last().getByText('江苏省南京市鼓楼区').waitFor()
  await tap(page, '提交当前位置')
  await page.getByText('提交成功').waitFor()
})
