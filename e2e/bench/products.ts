/*
 * Measures the product catalogue in a world of its own: opening it, scrolling until 2,000 products
 * are loaded, and finding single ones. The first and last go through until, which clocks inside
 * the page; scrolling is judged by its longest pauses.
 */
import type { Page } from 'playwright-core'
import { openWorld, signIn } from '../world.ts'
import { gauge, longestPause, median, ms, report } from './measure.ts'

const SLOWED = 4

/** Milliseconds from a step until the page shows what it leads to, with its first picture. */
const until = (page: Page, step: string, shows: string) =>
  page.evaluate(
    async ([action, text]) => {
      const start = performance.now()
      if (action === 'open') [...document.querySelectorAll<HTMLElement>('.grid button')].find((tile) => tile.textContent?.trim() === '产品')?.click()
      else document.querySelector<HTMLElement>('.search .button.main')?.click()
      const isThere = () => {
        const first = document.querySelector('.product')
        // Without a picture in the first product this stays falsy, and the wait goes on.
        return first?.textContent?.includes(text!) && first.querySelector('img')?.complete
      }
      while (!isThere()) await new Promise(requestAnimationFrame)
      return performance.now() - start
    },
    [step, shows],
  )

/** Two thousand products with pictures, on a slow phone: opened, scrolled to the end, searched. */
export async function products(): Promise<void> {
  const world = await openWorld('bulk')
  try {
    const { page } = await world.device()
    await signIn(page, world.url, 'ZHANGWEI')
    const gauged = await gauge(page)
    await gauged.slow(SLOWED)
    report('catalogue with its first picture (processor slowed 4 times)', ms(await until(page, 'open', '1001')), '1000 ms')

    const pauses: number[] = []
    let loaded = 0
    while (loaded < 2000) {
      // Not awaited yet: it watches for three seconds while the swipes below run, whose waits
      // alone take 30 × 80 = 2,400 ms.
      const pause = longestPause(page)
      for (let swipe = 0; swipe < 30; swipe++) {
        await page.evaluate(() => document.querySelector('.menu-content .content')!.scrollBy(0, 1500))
        await page.waitForTimeout(80)
      }
      // With no number to read, parseInt gives NaN, and the last known count stays.
      pauses.push(await pause)
      // While a page is on its way its end tells no number.
      loaded = (await page.evaluate(() => parseInt(document.querySelector('.add_more')?.textContent ?? ''))) || loaded
    }
    report('  longest pause while scrolling through 2,000, as a rule', ms(median(pauses)), '100 ms')
    report('  at worst', ms(Math.max(...pauses)))

    const finds: number[] = []
    // Each text differs from the one found before; otherwise the old result would count as the new
    // one.
    for (const text of ['1999号', '1500号', '1001号']) {
      await page.getByRole('button', { name: '搜索', exact: true }).first().click()
      await page.getByPlaceholder('请输入搜索').fill(text)
      finds.push(await until(page, 'search', text))
    }
    report('  one of them found', ms(median(finds)), '500 ms')
  } finally {
    await world.close()
  }
}
