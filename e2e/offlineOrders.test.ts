import type { BrowserContext, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { shot, signIn, useWorld } from './world.ts'

const world = useWorld()

/** A thumb on one page of the app. */
const thumb = (page: Page) => ({
  tap: async (...names: string[]) => {
    for (const name of names) await page.getByRole('button', { name, exact: true }).last().click()
  },
  says: (text: string) => page.getByRole('status').filter({ hasText: text }).waitFor(),
  row: (text: string) => page.locator('.row', { hasText: text }).last(),
  /** A saved order leads back to the list. */
  saved: (title: string) => page.getByRole('heading', { name: title }).waitFor({ state: 'detached' }),
  /** The store's latest order in the list. */
  order: (store: string) => page.locator('.menu-content .row', { hasText: store }).first(),
})

/** Ends the page as a dead battery would: no code of it runs any more. */
async function kill(context: BrowserContext, page: Page): Promise<void> {
  const crashed = page.waitForEvent('crash')
  void (await context.newCDPSession(page)).send('Page.crash').catch(() => {})
  await crashed
  await page.close()
}

const [FIRST, SECOND, LISTED] = ['家和超市新街口旗舰店', '家和超市成贤街店', '家和超市珠江路店']

/** The number under which a list shows the store's order, once for each. */
const numbers = async (page: Page, store: string) =>
  (await page.locator('.menu-content .row', { hasText: store }).allTextContents()).map((text) => /ZY\d+/.exec(text)?.[0])

test('orders taken without a network outlive the page, and reach the server once, but for the one it refuses', async () => {
  const { page: first, context } = await world.device({ size: 'small', keepsFiles: true })
  await signIn(first, world.url, 'WANGFANG')
  await first.evaluate(() => localStorage.setItem('Quor_user_offline', 'N'))
  await first.reload()
  // Said once the app's own files are on the phone as well.
  await first.getByText('离线数据更新成功').waitFor({ timeout: 60_000 })
  await context.setOffline(true)

  const { tap, row, order, saved } = thumb(first)
  await tap('直营订单')
  for (const [store, product, count] of [[FIRST, '初雪原味乳饮100ml', '45'], [SECOND, '牧场纯牛奶', '2']] as const) {
    await tap('新建')
    await row(store).click()
    await tap('添加产品')
    await row(product).getByRole('button').nth(1).click()
    await tap(...count, '保存')
    await saved('新建订单')
  }
  await order(LISTED).click()
  await first.getByPlaceholder('请填写订单说明').fill('后门卸货')
  await tap('保存')
  await saved('订单详情')
  await kill(context, first)

  // Meanwhile the listed order is submitted from another phone.
  const { page: other } = await world.device({ size: 'small' })
  await signIn(other, world.url, 'WANGFANG')
  const colleague = thumb(other)
  await colleague.tap('直营订单')
  await colleague.order(LISTED).click()
  await other.getByText('订单合计金额').waitFor()
  await colleague.tap('提交', '继续操作')
  await colleague.says('操作成功')

  const page = await context.newPage()
  await page.goto(`${world.url}/index.html`)
  const again = thumb(page)
  await again.tap('直营订单')
  await again.order(FIRST).click()
  await page.getByText('订单合计金额').waitFor()
  // Forty-five bottles are two cases and five.
  expect(await page.getByRole('textbox', { name: /初雪原味乳饮100ml/ }).evaluateAll((all) => all.map((one) => (one as HTMLInputElement).value))).toEqual(['2', '5'])
  await shot(page, 'offline-stored')
  await again.tap('返回')

  await context.setOffline(false)
  await again.tap('全部上传', '继续操作')
  await page.getByRole('alertdialog').getByText(`${LISTED}\n上传失败：`).waitFor()
  await shot(page, 'offline-refused')
  await again.tap('确定')
  await expect.poll(() => numbers(page, FIRST)).toEqual([expect.stringMatching(/^ZY/)])
  await shot(page, 'offline-sent')

  await colleague.tap('菜单')
  await other.getByRole('navigation').getByRole('button', { name: '直营订单' }).click()
  await colleague.order(SECOND).waitFor()
  for (const store of [FIRST, SECOND]) {
    const [own, ...more] = await numbers(page, store)
    expect(more).toEqual([])
    // The server lists those of other days too; numbers begin with the day.
    expect((await numbers(other, store)).filter((number) => number?.startsWith(own!.slice(0, 10)))).toEqual([own])
  }
  // What was refused stays here to be looked at.
  await again.order(LISTED).click()
  await expect.poll(() => page.getByPlaceholder('请填写订单说明').inputValue()).toBe('后门卸货')
  // Given up, it makes room for what the other phone has sent.
  await again.tap('撤销修改', '继续操作')
  await again.order(LISTED).getByText('已提交').waitFor()
}, 120_000)
