/*
 * Drives the photo list from taking a picture to its deletion, with uploads that fail, hang or are
 * cut short by a dying page. The tests share one world and one parent record, so photos left by
 * one are still there for the next. What the server holds is read with records, what the list
 * shows with saved and failed, and the two are compared after each step. The pictures are drawn in
 * the browser and handed to the file chooser.
 */
import type { BrowserContext, Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { openComponents } from './pages/open.ts'
import { shot } from './world.ts'

let world: Awaited<ReturnType<typeof openComponents>>
beforeAll(async () => void (world = await openComponents()))
// The question mark covers a world that never opened, so that the first error is not hidden by a
// second one.
afterAll(() => world?.close())

/** A photo as a phone's camera makes them, in one dark colour. */
async function photo(page: Page, color: string) {
  // The function runs in the browser and cannot see variables of the test, hence the colour as an
  // argument. The part of the data address after the comma is the base64 text, which becomes a
  // buffer on this side.
  const data = await page.evaluate((fill) => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 4000, height: 3000 })
    const surface = canvas.getContext('2d')!
    surface.fillStyle = fill
    surface.fillRect(0, 0, 4000, 3000)
    return canvas.toDataURL('image/jpeg').split(',')[1]!
  }, color)
  return { name: 'photo.jpg', mimeType: 'image/jpeg', buffer: Buffer.from(data, 'base64') }
}

async function add(page: Page, way: '拍照' | '从相册获取', colors: string[]) {
  const files = await Promise.all(colors.map((color) => photo(page, color)))
  await page.getByRole('button', { name: '添加图片' }).click()
  // Waiting starts before the tap that opens the chooser, or the event could be missed. It is
  // awaited only after the tap, as it would otherwise never come.
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: way }).click()
  await (await chooser).setFiles(files)
}

/** Ends the page as a dead battery would: no code of it runs any more. */
async function kill(context: BrowserContext, page: Page): Promise<void> {
  const crashed = page.waitForEvent('crash')
  // The command may never be answered, because the page that should answer is gone. It is
  // therefore not awaited, its failure is swallowed, and the crash event tells when it has worked.
  void (await context.newCDPSession(page)).send('Page.crash').catch(() => {})
  await crashed
  await page.close()
}

const records = async (page: Page) => {
  const reply = await page.request.get(`${world.url}/action/mobile/image/queryByExamplePage?module=SOS&parentid=SHELF-1`)
  return ((await reply.json()) as { result: { url: string; source: string; storeName: string }[] }).result
}

/** Size of a stored picture, and whether there is white writing in its upper left corner. */
const look = (page: Page, url: string) =>
  page.evaluate(async (address) => {
    const bitmap = await createImageBitmap(await (await fetch(address)).blob())
    const { width, height } = bitmap
    const surface = Object.assign(document.createElement('canvas'), { width, height }).getContext('2d')!
    surface.drawImage(bitmap, 0, 0)
    const corner = surface.getImageData(0, 0, width / 3, height / 4).data
    // Each pixel has four values, and every fourth from 0 is its red. The test colours have a red
    // of 51 or 85, so a value above 240 can only come from the writing.
    return { width, height, written: corner.some((value, i) => i % 4 === 0 && value > 240) }
  }, url)

const saved = (page: Page) => page.getByRole('button', { name: '查看照片' })
const failed = (page: Page) => page.getByRole('button', { name: '重新上传' })

test('a photo is stamped and sent, survives a failure, is shown and deleted', async () => {
  const { page } = await world.device({ size: 'small' })
  await world.show(page, 'photos', 'ZHANGWEI')

  // Only the first upload gets the 500, so the retry below goes through without clearing the
  // fault.
  await world.switch('fault', { path: '/mobile/image/upsert', times: 1, status: 500 })
  await add(page, '拍照', ['#335'])
  await page.getByText('系统错误！').waitFor()
  await failed(page).waitFor()
  expect(await records(page)).toEqual([])
  await shot(page, 'failed')

  await failed(page).click()
  await expect.poll(() => page.locator('output').textContent()).toBe('SHELF-1')
  const [record] = await records(page)
  expect(record).toMatchObject({ source: 'new app', storeName: '苏果便利店（湖南路店）' })
  // The picture of 4000 by 3000 is scaled by 0.375 to 1500 by 1125, which keeps its proportions.
  expect(await look(page, record!.url)).toEqual({ width: 1500, height: 1125, written: true })

  // One that gets no answer leaves the others alone.
  await world.switch('fault', { path: '/mobile/image/upsert', times: 1, delay: 3000 })
  await add(page, '从相册获取', ['#533', '#353', '#553'])
  // One photo is there already and two of the three new ones arrive, which makes 3. The held one
  // follows after its three seconds and makes 4, well within the ten allowed.
  await expect.poll(async () => (await records(page)).length, { timeout: 10_000 }).toBe(3)
  await page.getByText('上传中...').first().waitFor()
  await shot(page, 'sending')
  await expect.poll(async () => (await records(page)).length, { timeout: 10_000 }).toBe(4)

  await page.reload()
  await expect.poll(() => saved(page).count()).toBe(4)
  await saved(page).nth(2).click()
  const viewer = page.locator('.viewer')
  // The third button was tapped, index 2, so the viewer must open at the third picture and not at
  // the first.
  await viewer.locator('[aria-current=true][aria-label=第3张]').waitFor()
  await shot(page, 'viewer')
  await viewer.locator('img').nth(2).click()
  await viewer.waitFor({ state: 'detached' })

  for (let left = 3; left >= 0; left--) {
    await page.getByRole('button', { name: '删除照片' }).first().click()
    await page.getByRole('button', { name: '继续操作' }).click()
    // The count must have dropped before the next round, or the first button could still belong to
    // the photo that is just being deleted.
    await expect.poll(() => saved(page).count()).toBe(left)
  }
  expect(await records(page)).toEqual([])
  expect(await page.locator('output').textContent()).toBe('SHELF-1+S')
})

test('a photo for the object storage goes there, and to the server where that fails', async () => {
  const { page } = await world.device({ agent: 'iphone' })
  await world.show(page, 'photos', 'WANGFANG')
  await add(page, '拍照', ['#335'])
  await expect.poll(async () => (await records(page)).map(({ source }) => source)).toEqual(['app'])
  expect((await look(page, (await records(page))[0]!.url)).written).toBe(true)

  const put = (await records(page))[0]!.url.replace(/.*\/action/, '')
  // Only the upload is aborted. Other requests to the storage, such as reading a picture, go on as
  // usual.
  await page.route(/\/storage\//, (route) => (route.request().method() === 'PUT' ? route.abort() : route.fallback()))
  expect(put).toMatch(/^\/storage\/demo\/SOS\/\d{8}\/WANGFANG\d{14}\.jpg$/)
  await add(page, '拍照', ['#533'])
  // The source tells the way a photo took: app for the storage, new app for the server. The
  // earlier record stays first in the list.
  await expect.poll(async () => (await records(page)).map(({ source }) => source)).toEqual(['app', 'new app'])
})

test('a photo on its way when the page is killed is found again, and sent by itself where no list is open', async () => {
  const { page, context } = await world.device()
  await world.show(page, 'photos', 'ZHANGWEI')
  // Photos of the earlier tests remain, so the counts below are relative to this one.
  const before = (await records(page)).length
  // Without a number of times the fault holds for each upload until it is cleared, so neither
  // photo can arrive before the page is killed.
  await world.switch('fault', { path: '/mobile/image/upsert', delay: 60_000, cut: true })
  // What is on its way has been kept before.
  let underWay = 0
  page.on('request', (request) => void (underWay += Number(request.url().includes('/mobile/image/upsert'))))
  await add(page, '从相册获取', ['#335', '#533'])
  await expect.poll(() => underWay).toBe(2)
  expect(await page.getByText('上传中...').count()).toBe(2)
  await kill(context, page)
  await world.switch('clear')

  // A new page in the same context shares the browser's storage with the killed one, which is
  // where the unsent photos must be found.
  const other = await context.newPage()
  await world.show(other, 'photos', 'WANGFANG')
  await add(other, '拍照', ['#353'])
  await expect.poll(async () => (await records(other)).length, { timeout: 10_000 }).toBe(before + 1)
  // The two unsent photos belong to the other user, so this one must not be offered them.
  expect(await failed(other).count()).toBe(0)
  await other.close()

  const next = await context.newPage()
  await world.show(next, 'photos', 'ZHANGWEI')
  await expect.poll(() => failed(next).count()).toBe(2)
  await shot(next, 'found')
  await failed(next).first().click()
  // One photo came from the second user and one from the retry. The last one left is sent by the
  // screen without a list, which makes three.
  await expect.poll(async () => (await records(next)).length, { timeout: 10_000 }).toBe(before + 2)
  expect(await look(next, (await records(next)).at(-1)!.url)).toMatchObject({ width: 800, written: true })

  await world.show(next, 'unsent', 'ZHANGWEI')
  await expect.poll(async () => (await records(next)).length, { timeout: 10_000 }).toBe(before + 3)
  await world.show(next, 'photos', 'ZHANGWEI')
  await expect.poll(() => saved(next).count()).toBe(before + 3)
  expect(await failed(next).count()).toBe(0)
})
