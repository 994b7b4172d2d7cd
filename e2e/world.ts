import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { chromium, type Browser, type BrowserContext, type Locator, type Page } from 'playwright-core'
import { afterAll, beforeAll, beforeEach, expect } from 'vitest'
import { buildServer } from '../server/app.ts'

/** The system's own browser; `CHROMIUM` names it where it isn't on the path. */
function findChromium(): string | undefined {
  const names = ['chromium', 'chromium-browser', 'google-chrome-stable', 'google-chrome', 'chrome']
  const places = (process.env.PATH ?? '').split(delimiter).flatMap((folder) => names.map((name) => join(folder, name)))
  return [process.env.CHROMIUM ?? '', ...places].find((place) => place && existsSync(place))
}

const launch = (): Promise<Browser> => {
  const executablePath = findChromium()
  if (!executablePath) throw new Error('No Chromium found: install it or name it in CHROMIUM.')
  return chromium.launch({
    executablePath, args: ['--disable-quic', '--disable-background-networking', '--disable-component-update', '--use-fake-device-for-media-stream'],
  })
}

const AGENTS = {
  android: 'Mozilla/5.0 (Linux; Android 12; SM-A125F) AppleWebKit/537.36 Chrome/120 Mobile Safari/537.36',
  iphone: 'Mozilla/5.0 (iPhone; CPU iPhone OS 16_0 like Mac OS X) AppleWebKit/605.1.15 Mobile/15E148',
  ipad: 'Mozilla/5.0 (iPad; CPU OS 16_0 like Mac OS X) AppleWebKit/605.1.15 Mobile/15E148',
  weixin: 'Mozilla/5.0 (Linux; Android 12) AppleWebKit/537.36 Mobile MicroMessenger/8.0',
  web: 'Mozilla/5.0 (X11; Linux x86_64) AppleWebKit/537.36 Chrome/120 Safari/537.36',
}

const SIZES = { small: { width: 360, height: 640 }, phone: { width: 390, height: 844 }, tablet: { width: 820, height: 1180 } }

interface Device {
  agent?: keyof typeof AGENTS
  size?: keyof typeof SIZES
  /** Whether the user shares where he is: in the middle of ZHANGWEI's outlets. */
  located?: boolean
  /** Whether the app's own files stay on the phone, as they do for users. */
  keepsFiles?: boolean
}

/** As the phone's receiver tells it (WGS-84). */
const HERE = { latitude: 32.06834, longitude: 118.76466 }

/** A demo server of its own, on a free port, and the app in a browser before it. */
export async function openWorld(seed: 'story' | 'bulk' = 'story', clientDir = process.env.E2E_APP) {
  const server = await buildServer({ dataDir: ':memory:', testSwitches: true, clientDir, seed })
  const url = (await server.listen({ port: 0, host: '127.0.0.1' })).replace('127.0.0.1', 'localhost')
  const browser = await launch()

  return {
    url,
    server,
    /** A phone that nobody has signed in on yet. */
    async device({ agent = 'android', size = 'phone', located = true, keepsFiles = false }: Device = {}): Promise<{ page: Page; context: BrowserContext }> {
      const context = await browser.newContext({
        userAgent: AGENTS[agent],
        viewport: SIZES[size],
        deviceScaleFactor: 2,
        hasTouch: true,
        locale: 'zh-CN',
        serviceWorkers: keepsFiles ? 'allow' : 'block',
        timezoneId: 'Asia/Shanghai',
        ...(located && { permissions: ['geolocation'], geolocation: HERE }),
      })
      context.setDefaultTimeout(10_000)
      // The compiler marks named functions with this helper, also those that are sent to the page.
      await context.addInitScript('globalThis.__name = (named) => named')
      return { context, page: await context.newPage() }
    },
    /** Calls one of the server's switches for tests. */
    async switch(path: string, body: object = {}): Promise<unknown> {
      const reply = await server.inject({ method: 'POST', url: `/test/${path}`, payload: body })
      if (reply.statusCode !== 200) throw new Error(`/test/${path}: ${reply.statusCode} ${reply.body}`)
      return reply.json()
    },
    async close() {
      await browser.close()
      await server.close()
    },
  }
}

export type World = Awaited<ReturnType<typeof openWorld>>

/** One world for the tests of a file; a test that is tried again gets a new one, without what the first try left in it. */
export function useWorld(): Omit<World, 'close'> {
  let world: World | undefined
  const open = async () => {
    await world?.close()
    world = undefined
    world = await openWorld()
  }
  beforeAll(open)
  beforeEach(({ task }) => (task.result?.retryCount ? open() : undefined))
  afterAll(() => world?.close())
  return {
    get url() { return world!.url },
    get server() { return world!.server },
    device: (device) => world!.device(device),
    switch: (path, body) => world!.switch(path, body),
  }
}

/** Signs a demo user in and waits for his home screen. */
export async function signIn(page: Page, url: string, name: string, password = 'demo123'): Promise<void> {
  await page.goto(`${url}/login.html`)
  await page.getByPlaceholder('请输入用户名').fill(name)
  await page.getByPlaceholder('请输入密码').fill(password)
  await page.getByRole('button', { name: '登录', exact: true }).click()
  // A first question may lie over it.
  await page.getByRole('heading', { name: '工作台', includeHidden: true }).waitFor()
}

/** The control with just this name. */
export const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

/** What stands in a row. Before the first frame that shows it, the browser has no text for it. */
export async function readText(row: Locator): Promise<string> {
  let text = ''
  await expect.poll(async () => (text = await row.innerText())).not.toBe('')
  return text
}

/** Waits for the next second of the clock: the app takes two taps on one control within the same second for a double tap. */
export const nextSecond = (page: Page): Promise<void> => page.waitForTimeout(1020 - (Date.now() % 1000))

/** Goes back a page, not as hastily as a machine could. */
export async function back(page: Page): Promise<void> {
  await nextSecond(page)
  await button(page, '返回').last().click()
}

/** Takes a photo for the record that is open, and waits until it is on the server, or can be sent again. */
export async function takePhoto(page: Page, url: string, then: '查看照片' | '重新上传' = '查看照片'): Promise<void> {
  await button(page, '添加图片').last().click()
  const chooser = page.waitForEvent('filechooser')
  await button(page, '拍照').last().click()
  const photo = await page.request.get(`${url}/action/assets/shopfront.jpg`)
  await (await chooser).setFiles({ name: 'photo.jpg', mimeType: 'image/jpeg', buffer: await photo.body() })
  await button(page, then).last().waitFor()
  await page.getByText('上传中...', { exact: true }).waitFor({ state: 'hidden' })
}

/**
 * Takes the network away from a phone that somebody is signed in on, where a message is waited for: one that can't register
 * some seconds after its start says so, over whatever was said just before.
 */
export async function goOffline(page: Page): Promise<void> {
  const isRegistered = () => page.evaluate(() => performance.getEntriesByType('resource').some(({ name }) => name.endsWith('/collectMobile')))
  await expect.poll(isRegistered).toBe(true)
  await page.context().setOffline(true)
}

/** Takes a picture of the page when `SHOTS` names a folder for them. */
export async function shot(page: Page, name: string): Promise<void> {
  if (process.env.SHOTS) await page.screenshot({ path: `${process.env.SHOTS}/${name}.png` })
}
