import type { Page } from 'playwright-core'
import { button, nextSecond, signIn, type World } from '../world.ts'
import { gauge, kb, median, ms, report } from './measure.ts'

const SLOWED = 4
const RUNS = 5
/** Nobody finds his report at once. */
const READING = 1000

/** Milliseconds from the tap on a report until its chart stands there. */
const untilDrawn = (page: Page, name: string) =>
  page.evaluate(async (wanted) => {
    const start = performance.now()
    const rows = [...document.querySelectorAll<HTMLElement>('button.row')]
    rows.find((row) => row.textContent?.trim() === wanted)?.click()
    while (!document.querySelector('.chart svg path')) await new Promise(requestAnimationFrame)
    return performance.now() - start
  }, name)

/** A first report, for which the code of the charts has to come, and one after it. */
export async function reports(world: World): Promise<void> {
  const times = { first: [] as number[], second: [] as number[] }
  let code = 0
  for (let run = 0; run < RUNS; run++) {
    const { page, context } = await world.device()
    await signIn(page, world.url, 'ZHANGWEI')
    const gauged = await gauge(page)
    await gauged.slow(SLOWED)
    await button(page, '报表').last().click()
    await button(page, '网点定位率').waitFor()
    await page.waitForTimeout(READING)
    times.first.push(await untilDrawn(page, '网点定位率'))
    code = gauged.bytes().code
    await nextSecond(page)
    await button(page, '返回').last().click()
    await page.locator('.chart').waitFor({ state: 'detached' })
    times.second.push(await untilDrawn(page, '月拜访达成率'))
    await context.close()
  }
  report('first report drawn (processor slowed 4 times)', ms(median(times.first)), '1000 ms')
  report('  compressed script and style since the home screen', kb(code))
  report('a second one', ms(median(times.second)), '300 ms')
}
