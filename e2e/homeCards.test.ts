import { expect, test } from 'vitest'
import { back, button, nextSecond, shot, signIn, useWorld } from './world.ts'

const world = useWorld()

async function openHome(login: string) {
  const { page, context } = await world.device({ size: 'small' })
  const scripts: string[] = []
  page.on('request', (request) => scripts.push(request.url()))
  await signIn(page, world.url, login)
  return {
    page, context,
    loadsCharts: () => scripts.some((url) => /\/kit-[^/]*\.js$/.test(url)),
    card: (title: string) => page.locator('.home-report section', { hasText: title }),
  }
}

test('cards come below the tiles once these can be used; whoever has none loads nothing for them', async () => {
  const { page, card, loadsCharts } = await openHome('LIMING')
  expect(loadsCharts()).toBe(false)
  await card('本月数据简报(个)').getByText('新增订单').waitFor()
  await card('上周签约情况').getByText('周一').waitFor()
  await card('客户分类统计').getByText('便利店').waitFor()
  expect(loadsCharts()).toBe(true)

  const without = await openHome('ZHANGWEI')
  await without.page.waitForTimeout(3000)
  expect([without.loadsCharts(), await without.page.locator('.home-report').count()]).toEqual([false, 0])
  await shot(page, 'cards')
})

test('figures stay on the phone without its database, and go when another user signs in', async () => {
  const { page, context, card } = await openHome('LIMING')
  const loaded: string[] = []
  context.on('request', (request) => loaded.push(request.url()))
  const kept = () =>
    page.evaluate(async () => {
      const opened = indexedDB.open('app_data')
      await new Promise((resolve) => (opened.onsuccess = resolve))
      const keys = opened.result.transaction('app_data').objectStore('app_data').getAllKeys()
      await new Promise((resolve) => (keys.onsuccess = resolve))
      opened.result.close()
      return keys.result
    })
  await card('本月数据简报(个)').getByText('新增订单').waitFor()
  await expect.poll(kept).toContain('PXA_RPT_appInfo')
  await context.route(/\/report\/query/, (route) => route.abort())
  await page.reload()
  await card('本月数据简报(个)').getByText('新增订单').waitFor()

  await signIn(page, world.url, 'ZHANGWEI')
  expect(await kept()).toEqual([])
  expect(loaded.filter((url) => /sqlite/.test(url))).toEqual([])
})

test('the column of a month leads to its opportunities, which add up to it', async () => {
  const { page, card } = await openHome('LINHUI')
  await card('商机销售漏斗').getByRole('img', { name: /初步接洽 \d+个/ }).waitFor()
  const forecast = card('商机销售预测(万元)')
  await forecast.scrollIntoViewIfNeeded()
  const text = await forecast.getByRole('img', { name: '商机' }).getAttribute('aria-label')
  const [month, sum] = text!.split('：')[1]!.split('，')[0]!.split(' ')
  await shot(page, 'cards-forecast')
  // Beside the column, above its foot.
  const label = (await forecast.getByText(month!, { exact: true }).boundingBox())!
  await page.touchscreen.tap(label.x + 4, label.y - 60)
  await page.getByRole('heading', { name: month! }).waitFor()
  const shown = page.getByText(/^￥[\d,.]+$/)
  await shown.first().waitFor()
  const amounts = (await shown.allTextContents()).map((amount) => Number(amount.replace(/[￥,]/g, '')))
  expect(amounts.reduce((all, amount) => all + amount, 0) / 10_000).toBeCloseTo(Number(sum), 0)
  await shot(page, 'cards-month')
  await back(page)
  await forecast.waitFor()
})

test('a card and a ranked report that could not be loaded can be asked for again', async () => {
  const { page, context, card } = await openHome('LIMING')
  await context.route(/\/report\/query/, (route) => route.abort())
  await card('客户分类统计').getByText('加载失败').waitFor()
  await shot(page, 'cards-failed')
  await button(page, '销售报表').last().click()
  await button(page, '本月产品销售情况').click()
  await page.getByText('加载失败').last().waitFor()
  await context.unroute(/\/report\/query/)
  await nextSecond(page)
  await button(page, '重试').last().click()
  await page.getByRole('img', { name: /牛奶 [\d.]+/ }).waitFor()
  for (const [entry, shown] of [['商机Top 10', /￥[\d.]+万/], ['业绩', '周日']] as const) {
    await back(page)
    await button(page, entry).click()
    await page.getByRole('heading', { name: entry }).waitFor()
    await page.getByText(shown).first().waitFor()
  }
  await shot(page, 'cards-performance')
})
