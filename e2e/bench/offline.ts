import { readFile } from 'node:fs/promises'
import type { Browser, Page } from 'playwright-core'
import { openComponents } from '../pages/open.ts'
import type {} from '../pages/offline.vue'
import { gauge, kb, ms, report } from './measure.ts'

const SLOWED = 4

/** The two largest downloads into the phone's store, and whether the screen answers meanwhile. */
export async function offline(): Promise<void> {
  const world = await openComponents('bulk')
  try {
    const { page } = await world.device()
    await world.show(page, 'offline', 'ZHANGWEI')
    await page.getByRole('heading', { name: '离线数据' }).waitFor()
    await page.evaluate(() => window.offline.initDataBase())
    await (await gauge(page)).slow(SLOWED)
    await download(page, 'about 20,000 outlets', 'Store')
    await download(page, '100,000 price-list lines', 'priceItem')
    const memory = await rendererMemory(page.context().browser()!)
    if (memory) report('most memory that the page and its store ever took', kb(memory))
  } finally {
    await world.close()
  }
}

async function download(page: Page, what: string, type: string): Promise<void> {
  const { time, pause } = await page.evaluate(async (type) => {
    const began = performance.now()
    let isDone = false
    let pause = 0
    let last = began
    const watch = () => {
      const now = performance.now()
      pause = Math.max(pause, now - last)
      last = now
      if (!isDone) requestAnimationFrame(watch)
    }
    requestAnimationFrame(watch)
    await window.offline.update(type)
    isDone = true
    return { time: performance.now() - began, pause }
  }, type)
  report(`${what} downloaded and stored`, ms(time))
  report('  longest time the screen did not answer', ms(pause))
}

/** Bytes, where the system tells them. */
async function rendererMemory(browser: Browser): Promise<number> {
  const session = await browser.newBrowserCDPSession()
  const { processInfo } = await session.send('SystemInfo.getProcessInfo')
  const peaks = processInfo
    .filter(({ type }) => type === 'renderer')
    .map(async ({ id }) => {
      const status = await readFile(`/proc/${id}/status`, 'utf8').catch(() => '')
      return 1024 * Number(/VmHWM:\s*(\d+)/.exec(status)?.[1] ?? 0)
    })
  return Math.max(0, ...(await Promise.all(peaks)))
}
