/*
 * Drives the offline store behind window.offline through crashes, lost answers, a second tab, a
 * change of user, damaged bytes and a full phone. The world is opened once for the file, while
 * each test gets a browser context, and with it a storage, of its own. Closing a page and calling
 * open() keeps that storage, which is how the tests see what survives. The variable page is
 * shared: save, orders and kill work on whatever it holds, so a test that opens another page has
 * to assign it.
 */
import type { BrowserContext, Page } from 'playwright-core'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import type {} from './pages/offline.vue'
import { openComponents } from './pages/open.ts'

let world: Awaited<ReturnType<typeof openComponents>>
let context: BrowserContext
let page: Page

beforeAll(async () => {
  world = await openComponents('bulk')
})
// The world is undefined if opening it failed, and the question mark keeps that first error from
// being followed by a second.
afterAll(() => world?.close())

beforeEach(async () => {
  context = (await world.device()).context
  page = await open()
  // Vitest runs a function returned from beforeEach after the test, so the context goes with its
  // pages and files.
  return () => context.close()
})

async function open(login = 'WANGFANG'): Promise<Page> {
  const opened = await context.newPage()
  await world.show(opened, 'offline', login)
  await opened.getByRole('heading', { name: '离线数据' }).waitFor()
  return opened
}

/** Ends the page as a dead battery would: no code of it runs any more. */
async function kill(): Promise<void> {
  // The wait starts before the command, or the event could pass unheard. The command itself isn't
  // awaited, because a crashed page may never answer it, and its failure is swallowed.
  const crashed = page.waitForEvent('crash')
  void (await context.newCDPSession(page)).send('Page.crash').catch(() => {})
  await crashed
  await page.close()
}

/**
 * Stores one new order with a single line for KS-001. The id serves as tempId as well, and the
 * line refers to it twice; for '1' the line's own tempId is '10'. The sv locale writes the time as
 * year-month-day and hours, with leading zeros.
 */
const save = (id: string) =>
  page.evaluate((id) => {
    const order = { id, tempId: id, status: 'New', upd_status: 'N', created: new Date().toLocaleString('sv'), acctId: 'KS-001' }
    return window.offline.saveOrder('direct', order, [{ tempId: `${id}0`, headId: id, tempHeadId: id, orderQty: '12' } as object])
  }, id)

/**
 * Answers pairs of order id and number of lines, such as ['1', 1], for KS-001 alone. Orders of
 * other accounts don't show up here.
 */
const orders = () =>
  page.evaluate(async () => {
    const heads = await window.offline.queryDirectOrderData({ acctId: 'KS-001' })
    return Promise.all(heads.map(async ({ id }) => [id, (await window.offline.queryDirectOrderItemData({ id })).length]))
  })

test('what was reported as saved is there after the page was killed in the middle of a save', async () => {
  const saved: string[] = []
  // The array lives in the test's process, not in the page, so the reports outlast the crash.
  await page.exposeFunction('saved', (id: string) => void saved.push(id))
  await page.evaluate(() => {
    // Each save starts when the one before has been reported, and nothing ends the chain but the
    // crash. That makes it likely that the crash falls into a save.
    const next = async (number: number): Promise<void> => {
      const id = String(number)
      const order = { id, tempId: id, acctId: 'KS-001' }
      const lines = Array.from({ length: 40 }, (_, at) => ({ tempId: `${id}-${at}`, headId: id }))
      await window.offline.saveOrder('direct', order, lines)
      window.saved(id)
      return next(number + 1)
    }
    // Not awaited, or evaluate would never return.
    void next(1000)
  })
  await expect.poll(() => saved.length, { timeout: 20_000 }).toBeGreaterThan(3)
  await kill()
  page = await open()
  const found = Object.fromEntries(await orders())
  // The store may hold more than was reported, as a save can finish just before its report is
  // sent, but never less.
  expect(Object.keys(found)).toEqual(expect.arrayContaining(saved))
  // Each order found has all its 40 lines, the unreported one too: a save is there as a whole or
  // not at all.
  expect(new Set(Object.values(found))).toEqual(new Set([40]))
})

test('a download that is cut off leaves the data as it was, and the next one brings all', async () => {
  const count = () => page.evaluate(async () => (await window.offline.queryPriceListItemData({ acctId: 'KS-001', shipDate: '2030-01-01' })).length)
  // The starting time comes from the store itself, so the second download also shows whether the
  // one cut off has left a wrong time behind.
  const download = () =>
    page.evaluate(async () => {
      const time = await window.offline.queryDownLoadTime('KAPriceItem')
      return window.offline.downPriceListItemData({ type: 'KAPriceItem', lastUpdated: time })
    })
  await page.evaluate(() => window.offline.downAccntData({ type: 'KAStore', acctType: 'KAStore', lastUpdated: '' }))
  const arriving = page.waitForResponse(/queryPriceListItem/)
  download().catch(() => {})
  // A response is announced with its headers, so the lines themselves can still be arriving when
  // the page is killed.
  await arriving
  await kill()

  page = await open()
  expect(await count()).toBe(0)
  // The screen reads and saves while 100,000 lines are on their way.
  const all = download()
  expect(await save('1716170400000')).toBe('success')
  expect(await all).toBe(true)
  expect(await count()).toBe(500)
})

test('an order whose answer was lost is sent again and exists once on the server', async () => {
  const upload = () => page.evaluate(() => window.offline.uploadOrders('direct', () => window.offline.update('directOrder')))
  const path = '/mobile/directOrder/offlineInsert'
  const onServer = () =>
    page.evaluate(async () => {
      const reply = await (await fetch('/action/mobile/directOrder/queryAll?securityModel=my')).json()
      return (reply.result as { tempId?: string }[]).filter(({ tempId }) => tempId === '1716170400001').length
    })
  await save('1716170400001')
  // The server stores the order, the phone hears nothing of it.
  await page.route(`**${path}`, async (route) => (await route.fetch(), route.abort()), { times: 1 })
  // The route above holds for one request and is used up here. The server has the order now, while
  // the phone still keeps it with its line.
  await upload()
  expect(await onServer()).toBe(1)
  expect(await orders()).toEqual([['1716170400001', 1]])

  await upload()
  expect(await onServer()).toBe(1)
  expect(await page.evaluate(() => window.offline.countUnsentOrders())).toBe(0)
  // The copy under the phone's own id gives way to one under another id, which is recognised by
  // its single line.
  await expect.poll(orders, { timeout: 10_000 }).not.toContainEqual(['1716170400001', 1])
  await expect.poll(async () => (await orders()).some(([, lines]) => lines === 1), { timeout: 10_000 }).toBe(true)
})

test('a second tab is told so, and takes over when the first is closed', async () => {
  await save('1')
  // Keeps hold of the first tab, because page and with it orders() now mean the second.
  const first = page
  page = await open()
  await expect(orders()).rejects.toThrow('离线数据正在另一个窗口中使用')
  await first.close()
  // The second tab isn't reloaded; the same call that was refused has to work once the first tab
  // is gone.
  expect(await orders()).toEqual([['1', 1]])
})

test('another user finds nothing of the one before him', async () => {
  await save('1')
  // Closed first, since a page still open would keep the store to itself. The context stays, so
  // both users share one browser storage.
  await page.close()

  page = await open('ZHANGWEI')
  expect(await orders()).toEqual([])
})

test('a damaged file is rebuilt around the unsent orders', async () => {
  await save('1')
  await page.evaluate(() => window.offline.downAccntData({ type: 'KAStore', acctType: 'KAStore', lastUpdated: '' }))
  await page.close()
  page = await open()
  await page.evaluate(async () => {
    const directory = async (from: FileSystemDirectoryHandle, name: string) => from.getDirectoryHandle(name)
    const files = await directory(await directory(await navigator.storage.getDirectory(), '.offline-store'), '.opaque')
    for await (const file of (files as unknown as { values(): AsyncIterable<FileSystemFileHandle> }).values()) {
      const bytes = new Uint8Array(await (await file.getFile()).arrayBuffer())
      // Latin1 turns each byte into one character, so a position in the text is the same position
      // in the file.
      const text = new TextDecoder('latin1').decode(bytes)
      // The names of the pool's files tell nothing; each begins with the path it stands for, ended
      // by a zero byte.
      if (!text.startsWith('/qzapp.db\0')) continue
      // Without keepExistingData the writer would start from an empty file and lose the pages that
      // are to stay intact.
      const changes = await file.createWritable({ keepExistingData: true })
      // Every page that holds an account; pages begin after the pool's own header.
      const pageSize = bytes[4096 + 16]! * 256 + bytes[4096 + 17]!
      for (const { index } of text.matchAll(/KS-0\d\dERP-C/g)) {
        // Rounds down to the start of the page around the match. With pages of 4096 bytes a match
        // at 13000 lies 8904 behind the header, which is in page 2 counted from 0, so writing
        // starts at 4096 + 2 * 4096 = 12288. Several matches in one page just overwrite it again.
        const start = 4096 + Math.floor((index - 4096) / pageSize) * pageSize
        await changes.write({ type: 'write', position: start, data: new Uint8Array(pageSize).fill(255) })
      }
      // What was written reaches the file on close, not before.
      await changes.close()
    }
  })
  const accounts = () => page.evaluate(async () => (await window.offline.queryAccntData({ acctType: 'KAStore' })).length)
  // The downloaded accounts are given up in the rebuilding, the unsent order is not. The second
  // opening below shows that the rebuilt file lasts.
  expect(await accounts()).toBe(0)
  expect(await orders()).toEqual([['1', 1]])
  await page.close()
  page = await open()
  expect(await orders()).toEqual([['1', 1]])
})

test('a full phone is told in words, and keeps what it has', async () => {
  expect(await save('1716170400000')).toBe('success')
  const protocol = await context.newCDPSession(page)
  // The two dots stand for the slashes, and the match ends before the next one, which leaves
  // scheme, host and port.
  const [origin] = /^https?:..[^/]+/.exec(page.url())!
  await protocol.send('Storage.overrideQuotaForOrigin', { origin, quotaSize: 1 })
  // Each order brings 500 lines with a name of 300 characters, so the file soon has to grow beyond
  // the quota. They belong to KS-002 and therefore stay out of orders().
  const fill = page.evaluate(async () => {
    for (let id = 1; id < 50; id++) {
      const lines = Array.from({ length: 500 }, (_, at) => ({ tempId: `${id}-${at}`, headId: `${id}`, prodName: '纯牛奶'.repeat(100) }))
      await window.offline.saveOrder('direct', { id: `${id}`, tempId: `${id}`, acctId: 'KS-002' } as object, lines)
    }
  })
  await expect(fill).rejects.toThrow('Transaction ERROR: 手机存储空间不足，请清理后重试！')
  // Without a quotaSize the override is lifted.
  await protocol.send('Storage.overrideQuotaForOrigin', { origin })
  expect(await orders()).toEqual([['1716170400000', 1]])
})
