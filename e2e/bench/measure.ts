import type { CDPSession, Page } from 'playwright-core'

/** A page's view from the browser's own instruments. */
interface Gauge {
  cdp: CDPSession
  slow(times: number): Promise<void>
  /** Compressed bytes received since the last `restart`, all and of scripts and styles alone. */
  bytes(): { all: number; code: number }
  restart(): void
  /** Milliseconds of the processor that the main thread took so far: other programs don't count. */
  work(): Promise<number>
  /** Bytes in use after a thorough clean-up. */
  heap(): Promise<number>
}

export async function gauge(page: Page): Promise<Gauge> {
  const cdp = await page.context().newCDPSession(page)
  await cdp.send('Network.enable')
  await cdp.send('Performance.enable', { timeDomain: 'threadTicks' })
  const kinds = new Map<string, string>()
  const received = { all: 0, code: 0 }
  cdp.on('Network.responseReceived', ({ requestId, type }) => kinds.set(requestId, type))
  cdp.on('Network.loadingFinished', ({ requestId, encodedDataLength }) => {
    received.all += encodedDataLength
    if (['Script', 'Stylesheet'].includes(kinds.get(requestId) ?? '')) received.code += encodedDataLength
  })
  return {
    cdp,
    slow: async (rate) => void (await cdp.send('Emulation.setCPUThrottlingRate', { rate })),
    bytes: () => ({ ...received }),
    restart: () => void Object.assign(received, { all: 0, code: 0 }),
    async work() {
      const { metrics } = await cdp.send('Performance.getMetrics')
      return 1000 * (metrics.find(({ name }) => name === 'TaskDuration')?.value ?? 0)
    },
    async heap() {
      await cdp.send('HeapProfiler.collectGarbage')
      await cdp.send('HeapProfiler.collectGarbage')
      return (await cdp.send('Runtime.getHeapUsage')).usedSize
    },
  }
}

/**
 * Milliseconds from the start of the page until an element is painted; `tap` names one to tap as soon
 * as it is there. The page itself reports, since every look from outside would cost it time.
 */
export async function untilPainted(page: Page, address: string, selector: string, tap?: string): Promise<number> {
  await page.addInitScript(
    ([wanted, tapped]) => {
      let isTapped = !tapped
      const look = () => {
        if (!isTapped) {
          const tile = [...document.querySelectorAll<HTMLElement>('.grid button')].find((one) => one.textContent?.trim() === tapped)
          tile?.click()
          isTapped = tile !== undefined
        }
        if (document.querySelector(wanted!)) requestAnimationFrame(() => console.log(`painted:${performance.now()}`))
        else requestAnimationFrame(look)
      }
      requestAnimationFrame(look)
    },
    [selector, tap],
  )
  const painted = page.waitForEvent('console', (message) => message.text().startsWith('painted:'))
  await page.goto(address, { waitUntil: 'commit' })
  return Number((await painted).text().split(':')[1])
}

/** The longest time that the screen didn't answer during the next three seconds, as while the rest of a list is drawn. */
export const longestPause = (page: Page): Promise<number> =>
  page.evaluate(async () => {
    const frame = () => new Promise<number>((resolve) => requestAnimationFrame(resolve))
    let pause = 0
    const end = performance.now() + 3000
    for (let last = performance.now(); last < end; ) {
      const now = await frame()
      pause = Math.max(pause, now - last)
      last = now
    }
    return pause
  })

export const median = (values: number[]): number => [...values].sort((a, b) => a - b)[values.length >> 1] ?? NaN

export function report(what: string, value: string, aim = ''): void {
  console.log(`${what.padEnd(52)} ${value.padStart(12)}${aim && `   aim: ${aim}`}`)
}

export const kb = (bytes: number): string => `${(bytes / 1024).toFixed(0)} KB`
export const ms = (time: number): string => `${time.toFixed(time < 20 ? 1 : 0)} ms`
