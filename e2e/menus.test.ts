import axe from 'axe-core'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { PEOPLE } from '../server/seed/people.ts'
import { button, signIn, useWorld } from './world.ts'

const world = useWorld()

/** What users would see in place of a screen. */
const DEAD_END = /尚未开放|敬请期待|加载失败/

/** What keeps people from a screen who can't see it, or don't touch it. */
async function barriers(page: Page): Promise<string[]> {
  await page.locator('.ghosts, .wait-mask').first().waitFor({ state: 'hidden' })
  await page.evaluate(axe.source)
  const { violations } = await page.evaluate(() => (globalThis as unknown as { axe: typeof axe }).axe.run())
  return violations.map(({ help, nodes }) => `${help}: ${nodes[0]?.html}`)
}

/** Opens the home screen anew, taps the n-th entry of a menu, and answers what is wrong with where it leads. */
async function follow(page: Page, entries: string, at: number): Promise<string> {
  await page.goto(`${world.url}/index.html`)
  const isPopover = entries.startsWith('.popover')
  if (isPopover) await button(page, '新建').click()
  const entry = page.locator(entries).nth(at)
  const name = (await entry.innerText()).trim()
  await entry.click()
  // A screen, or a question as to where a picture comes from.
  const hasLeft = () => ![...document.querySelectorAll('h1')].every((title) => title.textContent === '工作台') || document.querySelector('.layer .box') !== null
  const opened = await page.waitForFunction(hasLeft, undefined, { timeout: 20_000 }).catch(() => undefined)
  const text = await page.locator('#app').innerText()
  return opened && !DEAD_END.test(text) ? (await barriers(page)).map((barrier) => `${name}: ${barrier}`).join('\n') : `${name}: ${text.slice(0, 100)}`
}

/** One user for each menu that there is. */
const users = PEOPLE.filter(({ menu }, at) => PEOPLE.findIndex((other) => other.menu === menu) === at).map(({ login }) => login)

test.each(users)('every entry in the menus of %s leads to its screen', async (login) => {
  const { page } = await world.device({ size: 'small' })
  // Colours are judged as they stay.
  await page.emulateMedia({ reducedMotion: 'reduce' })
  const wrong: string[] = []
  page.on('pageerror', ({ message }) => wrong.push(message))
  // Whoever signs in for the first time is asked on every home screen.
  await page.addLocatorHandler(page.getByText('是否需要修改密码?'), () => button(page, '放弃').click())
  await signIn(page, world.url, login)
  await page.locator('.grid button').first().waitFor()
  wrong.push(...(await barriers(page)))
  const tiles = await page.locator('.grid button').count()
  for (let at = 0; at < tiles; at++) wrong.push(await follow(page, '.grid button', at))

  await page.goto(`${world.url}/index.html`)
  const plus = button(page, '新建')
  await page.locator('.grid button').first().waitFor()
  if (await plus.count()) {
    await plus.click()
    await page.locator('.popover button').first().waitFor()
    wrong.push(...(await barriers(page)))
    const created = await page.locator('.popover button').count()
    for (let at = 0; at < created; at++) wrong.push(await follow(page, '.popover button', at))
  }
  expect(wrong.filter(Boolean)).toEqual([])
})
