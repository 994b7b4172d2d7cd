import type { BrowserContext, ElementHandle, Page } from 'playwright-core'
import { signIn, type World } from '../world.ts'
import { weakLine } from './line.ts'
import { gauge, kb, median, ms, report, untilPainted } from './measure.ts'

const SLOWED = 4
const RUNS = 7

/** Start of the login page, the home screen and a first list, also on a weak line; long lists; pages opened and closed. */
export async function frame(world: World): Promise<void> {
  await starts(world)
  await firstList(world)
  await longList(world)
  await manyPages(world)
}

async function starts(world: World) {
  const times = { login: [] as number[], home: [] as number[], list: [] as number[] }
  const sizes = { login: 0, home: 0 }
  const login = await world.device()
  await signIn(login.page, world.url, 'ZHANGWEI')
  const state = await login.context.storageState()
  await login.context.close()

  const start = async (device: Device, path: string, selector: string, tap?: string) => {
    const gauged = await gauge(device.page)
    await gauged.slow(SLOWED)
    const time = await untilPainted(device.page, world.url + path, selector, tap)
    const { code } = gauged.bytes()
    await device.context.close()
    return { time, code }
  }
  for (let run = 0; run < RUNS; run++) {
    const onLogin = await start(await world.device(), '/login.html', '.login form')
    const onHome = await start(await signedIn(world, state), '/index.html', '.grid button')
    const onList = await start(await signedIn(world, state), '/index.html', '.row', '网点')
    times.login.push(onLogin.time)
    times.home.push(onHome.time)
    times.list.push(onList.time)
    Object.assign(sizes, { login: onLogin.code, home: onHome.code })
  }
  report('login form usable (processor slowed 4 times)', ms(median(times.login)))
  report('  compressed script and style', kb(sizes.login), '60 KB')
  report('home grid usable', ms(median(times.home)))
  report('  compressed script and style', kb(sizes.home), '120 KB')
  report('first list usable, from the start of the app', ms(median(times.list)), '1000 ms')
}

type Device = Awaited<ReturnType<World['device']>>

/** A device with an empty cache on which the user is signed in already. */
async function signedIn(world: World, state: Awaited<ReturnType<BrowserContext['storageState']>>) {
  const device = await world.device()
  await device.context.addCookies(state.cookies)
  const stored = state.origins[0]?.localStorage ?? []
  await device.context.addInitScript((items) => {
    for (const { name, value } of items) localStorage.setItem(name, value)
  }, stored)
  return device
}

const openOutlets = (page: Page) =>
  page.evaluate(() => {
    const tiles = [...document.querySelectorAll<HTMLElement>('.grid button')]
    tiles.find((tile) => tile.textContent?.trim() === '网点')?.click()
  })

/** For a user with reports on the home screen, on a phone that has nothing of the app yet. */
async function firstList(world: World) {
  const line = await weakLine(world.url)
  for (const seconds of [0, 1, 5]) {
    const times: number[] = []
    for (let run = 0; run < RUNS; run++) {
      // After some seconds the app begins to keep all its files, on the same line.
      const { page, context } = await world.device({ keepsFiles: true })
      context.setDefaultTimeout(60_000)
      await (await gauge(page)).slow(SLOWED)
      await signIn(page, line.url, 'LIMING')
      await page.waitForTimeout(1000 * seconds)
      const began = performance.now()
      await openOutlets(page)
      await page.locator('.row-block').first().waitFor()
      times.push(performance.now() - began)
      await context.close()
    }
    report(`first list at 400 kbit/s, tapped after ${seconds} s`, ms(median(times)), '3000 ms')
  }
  line.close()
}

async function longList(world: World) {
  const { page, context } = await world.device()
  let asked = 0
  await page.route('**/queryAllAcctPage*', (route) => {
    const number = ++asked
    const result = Array.from({ length: 20 }, (_, i) => ({
      id: `${number}-${i}`, acctName: `网点${number}-${i}`, province: '江苏省', city: '南京市', address: '中山路1号', pageSize: 20,
    }))
    return route.fulfill({ json: { success: true, result } })
  })
  await signIn(page, world.url, 'ZHANGWEI')
  await openOutlets(page)
  // Looked up once: a search through thousands of rows would count as the list's own work.
  const footer = (await page.waitForSelector('.add_more')) as Footer
  await page.waitForTimeout(1500)
  const gauged = await gauge(page)
  for (const loaded of [100, 5000]) {
    await appendUntil(footer, loaded)
    const costs: number[] = []
    for (let i = 0; i < 9; i++) {
      await page.waitForTimeout(200)
      const before = await gauged.work()
      await appendUntil(footer, loaded + 20 * (i + 1))
      costs.push((await gauged.work()) - before)
    }
    report(`20 rows appended to ${loaded}, work of the main thread`, ms(median(costs)), '16 ms')
  }
  await context.close()
}

type Footer = ElementHandle<HTMLElement>

/** Taps the list's footer until that many rows are loaded and drawn. */
const appendUntil = (footer: Footer, rows: number) =>
  footer.evaluate(async (footer, wanted) => {
    const frame = () => new Promise((resolve) => requestAnimationFrame(resolve))
    const loaded = () => parseInt(footer.textContent ?? '')
    while (loaded() < wanted) {
      const before = loaded()
      footer.click()
      while (!(loaded() > before)) await frame()
    }
    await frame()
  }, rows)

async function manyPages(world: World) {
  const { page, context } = await world.device()
  await signIn(page, world.url, 'ZHANGWEI')
  await openOutlets(page)
  await page.locator('.row').first().waitFor()
  // The back button takes one tap a second; here a second passes with every look at the clock.
  await page.evaluate(() => {
    const { now } = Date
    let ahead = 0
    Date.now = () => now() + 1000 * ahead++
  })
  const openAndClose = async (times: number) => {
    for (let i = 0; i < times; i++) {
      // On the way back the list is asked for anew.
      await page.locator('button.row').first().waitFor()
      await page.evaluate(() => document.querySelector<HTMLElement>('button.row')?.click())
      await page.locator('.stacked .toolbar').waitFor()
      await page.evaluate(() => document.querySelector<HTMLElement>('.stacked .toolbar .tool')?.click())
      await page.locator('.stacked').waitFor({ state: 'detached' })
    }
  }
  const gauged = await gauge(page)
  await openAndClose(10)
  const before = await gauged.heap()
  await openAndClose(100)
  const after = await gauged.heap()
  report('memory in use before 100 pages', kb(before))
  report('memory in use after opening and closing them', kb(after), 'as before')
  await context.close()
}
