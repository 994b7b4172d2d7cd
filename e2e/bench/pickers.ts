/*
 * Measures how fast pickers with very long lists open on a slowed processor. Employees and
 * organisations are made up here and answered by the route handlers, so the server's time for them
 * doesn't count. Each picker is opened three times, and the medians are reported.
 */
import type { Page, Route } from 'playwright-core'
import { openComponents } from '../pages/open.ts'
import { gauge, longestPause, median, ms, report } from './measure.ts'

const SLOWED = 4
/**
 * I, U and V are left out, as no pinyin syllable begins with them.
 */
const letters = 'ABCDEFGHJKLMNOPQRSTWXYZ'

const employees = Array.from({ length: 5000 }, (_, i) => ({
  id: `E${i}`, empId: `E${i}`, name: `员工${i}`, postnName: '业务代表', orgName: `南京城区组${i % 40}`,
  firstLetter: letters[i % letters.length], enu: `YG${i}`, pageSize: 5000,
}))

/** Six levels deep, four below each. */
const organisations = Array.from({ length: 1365 }, (_, i) => ({
  id: `O${i}`, orgId: `O${i}`, orgName: `组织${i}`, parentOrgId: i ? `O${Math.floor((i - 1) / 4)}` : '0', pageSize: 2000,
}))

/** From the tap until the first rows are drawn, and the longest time that the screen didn't answer. */
export async function pickers(): Promise<void> {
  const world = await openComponents()
  try {
    const { page } = await world.device()
    const answer = (result: object[]) => (route: Route) => route.fulfill({ json: { success: true, result } })
    await page.route('**/mobile/pick/queryEmp*', answer(employees))
    await page.route('**/qz/picker/treeOrgnizationList*', answer(organisations))
    await world.show(page, 'longPickers', 'LIMING')
    await page.waitForTimeout(1500)
    await (await gauge(page)).slow(SLOWED)
    for (const [button, what] of [
      ['员工', '5,000 employees'],
      ['区县', 'all counties of the country'],
      ['组织', '1,365 organisations'],
    ] as const) {
      // The calls run one after another, since each has to find the picker closed.
      const runs = [await open(page, button), await open(page, button), await open(page, button)]
      report(`${what}: first rows after`, ms(median(runs.map(({ first }) => first))))
      report('  longest pause while the rest is drawn', ms(median(runs.map(({ pause }) => pause))))
    }
  } finally {
    await world.close()
  }
}

async function open(page: Page, button: string): Promise<{ first: number; pause: number }> {
  const first = await page.evaluate(async (name) => {
    const frame = () => new Promise<number>((resolve) => requestAnimationFrame(resolve))
    const began = performance.now()
    const row = [...document.querySelectorAll<HTMLElement>('button.row')].find((one) => one.textContent === name)
    row?.click()
    // Looks once a frame. A picker still open from the run before would end this loop at once,
    // which is why open closes it and waits before returning.
    while (!document.querySelector('.stacked .row-block button')) await frame()
    return performance.now() - began
  }, button)
  const pause = await longestPause(page)
  await page.evaluate(() => document.querySelector<HTMLElement>('.stacked .toolbar .tool')?.click())
  await page.waitForTimeout(300)
  return { first, pause }
}
