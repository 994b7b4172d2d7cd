/*
 * Follows visits and audits that nobody planned from their creation to the lists where they must
 * turn up. The first test creates a guide visit on one device and looks for it on a second one,
 * signed in as the supervisor; the second starts an audit from the outlets nearby. In both, the
 * name read from the chosen row ties the steps together, as later lists are searched by it.
 */
import { expect, test } from 'vitest'
import { shot, signIn, useWorld } from './world.ts'

const world = useWorld()

test('a guide visit made on the spot is in the list of the day, on its map, and among what the supervisor sees', async () => {
  // Each call opens a device of its own, so two users can be signed in side by side. The exact
  // flag matters for names given as strings; Playwright ignores it for a RegExp.
  const phone = async (login: string) => {
    const { page } = await world.device({ size: 'small' })
    await signIn(page, world.url, login)
    return { page, button: (name: string | RegExp) => page.getByRole('button', { name, exact: true }).last() }
  }
  const { page, button } = await phone('WANGFANG')
  await button('导购拜访').click()
  await button('新建临时拜访').click()
  await button('KA网点').click()
  const store = page.locator('.row', { hasText: 'KW3030' }).last()
  // Read before the tap, while the row is still on the screen.
  const name = (await store.locator('strong').first().textContent())!
  await store.click()
  await page.getByText('临时拜访', { exact: true }).waitFor()
  await button('返回').click()
  await page.locator('.menu-content > .page .row', { hasText: name }).getByText('临时', { exact: true }).waitFor()
  await button('地图模式').click()
  // Where stores lie close together, the map leaves labels out that would cover others.
  await page.getByText(`${name}(地点1)`).waitFor({ state: 'attached' })
  const label = page.locator('.map-sign span:not([hidden])')
  // label.all() does not wait. Without this line an empty set of labels would pass the check below
  // at once.
  await label.first().waitFor()
  // Measured again until the page has come to rest.
  const outside = async () => {
    // boundingBox gives null for a label that is not visible, and the filter counts that as
    // outside too. On a page 360 wide, a label at x 300 with a width of 80 ends at 380 and is
    // reported.
    const boxes = await Promise.all((await label.all()).map((one) => one.boundingBox()))
    return boxes.filter((box) => !box || box.x < 0 || box.x + box.width > page.viewportSize()!.width)
  }
  await expect.poll(outside).toEqual([])
  await shot(page, 'rounds-map')

  const supervisor = await phone('LIMING')
  await supervisor.button('导购拜访').click()
  await supervisor.button(/王芳/).click()
  await supervisor.page.locator('.row', { hasText: name }).getByText('临时拜访').waitFor()
})

test('an outlet chosen nearby is audited at once, and the way back leads to the audits', async () => {
  const { page } = await world.device({ size: 'small' })
  const button = (name: string) => page.getByRole('button', { name, exact: true }).last()
  await signIn(page, world.url, 'LIMING')
  await button('稽核').click()
  await button('附近网点').click()
  // Matches a row with a code of W1 and five more digits, such as W100175.
  const outlet = page.locator('.row', { hasText: /W1\d{5}/ }).last()
  const name = (await outlet.locator('strong').first().textContent())!
  await outlet.click()
  await button('确定').click()
  await page.getByText('临时稽核', { exact: true }).waitFor()
  await shot(page, 'rounds-audit')
  await button('返回').click()
  const made = page.locator('.menu-content > .page .row', { hasText: name }).filter({ hasText: '临时' })
  // Exactly one row: the audit is saved, and the way through the outlet list has not made it
  // twice.
  await expect.poll(() => made.count()).toBe(1)
})
