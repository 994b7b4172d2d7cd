/*
 * Uses raw touches at measured positions, which do not wait as clicks do, to check that hasty
 * double taps neither open a picker twice nor leave more than one page when a choice is made.
 */
import { expect, test } from 'vitest'
import { button, signIn, useWorld } from './world.ts'

const world = useWorld()

test('fingers that tap twice or in haste do no harm', async () => {
  const { page } = await world.device({ size: 'small' })
  await signIn(page, world.url, 'LINHUI')
  await button(page, '商机').click()
  await button(page, '新建').last().click()
  const pages = page.locator('.stacked')
  const tap = async (name: string, times = 1) => {
    const field = button(page, name).last()
    await field.scrollIntoViewIfNeeded()
    const { x, y, height } = (await field.boundingBox())!
    // Both touches go to the same spot, so the second meets whatever has appeared there by then.
    for (let i = 0; i < times; i++) await page.touchscreen.tap(x + 30, y + height / 2)
  }
  // Loaded once, the page comes up between the two taps.
  await tap('商机来源')
  await expect.poll(() => pages.count()).toBe(2)
  await tap('返回')
  await expect.poll(() => pages.count()).toBe(1)
  await tap('商机来源', 2)
  // A second page would need a moment to come up, so the count is taken only after this pause.
  await page.waitForTimeout(600)
  expect(await pages.count()).toBe(2)
  const choice = pages.last().locator('.row').nth(2)
  const chosen = (await choice.textContent())!.trim()
  await tap(chosen, 2)
  await expect.poll(() => pages.count()).toBe(1)
  expect(await button(page, '商机来源').textContent()).toContain(chosen)

  await tap('添加产品')
  const count = pages.last().getByRole('textbox', { name: '数量' }).nth(1)
  // Once the page has come to rest.
  await count.scrollIntoViewIfNeeded()
  const { x, y, height } = (await count.boundingBox())!
  await page.touchscreen.tap(x + 4, y + height / 2)
  await page.keyboard.type('5')
  // Exactly the typed digit must be there, with nothing before or after it.
  expect(await count.inputValue()).toBe('5')
})
