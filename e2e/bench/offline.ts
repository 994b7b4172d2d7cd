import { readFile } from 'node:fs/promises'
import type { Browser } from 'playwright-core'
import { openComponents } from '../pages/open.ts'
import type {} from '../pages/offline.vue'
import { gauge, kb, ms, report } from './measure.ts'

const SLOWED = 4

/** The two largest downloads into the phone's store, and whether the screen answers meanwhile. */
export async function offline(): Promise<void> {
  const world = await openComponents('bulk')
  try {
    await download(world, 'about 20,000 outlets', 'Store')
    await download(world, '100,000 price-list lines', 'priceItem')
  } finally {
    await world.close()
  }
}

/**
 * Each on a phone of its own: the browser's driver keeps what a page has loaded before, which no phone does. It also keeps
 * replies below 20 MB, such as that of the outlets, whose memory is some 90 MB less without it.
 */
async function download(world: Awaited<ReturnType<typeof openComponents>>, what: string, type: string): Promise<void> {
  const { page, context } = await world.device()
  await world.show(page, 'offline', 'ZHANGWEI')
  await page.getByRole('heading', { name: '离线数据' }).waitFor()
  await page.evaluate(() => window.offline.initDataBase())
  await (await gauge(page)).slow(SLOWED)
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
  const memory = await rendererMemory(context.browser()!)
  if (memory) report('  most memory that the page and its store ever took', kb(memory))
  await context.close()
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
