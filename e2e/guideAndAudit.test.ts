import type { BrowserContext, Page } from 'playwright-core'
import { beforeEach, expect, test } from 'vitest'
import { shot, signIn, takePhoto, useWorld } from './world.ts'

const world = useWorld()
// Sign times are whole minutes: begun with one, a visit can't grow old enough by accident.
beforeEach(async () => void (await world.switch('clock', { now: new Date(Math.floor(Date.now() / 60_000) * 60_000).toISOString() })))

interface Visit {
  dotName: string
  longitude: number
  latitude: number
}

/** What a user does and sees on his phone; `name` is that of the pictures taken. */
function hands(page: Page, context: BrowserContext, name: string) {
  let shots = 0
  const tap = (text: string) => page.getByRole('button', { name: text, exact: true }).last().click()
  const step = (text: string) => page.locator('.row', { hasText: text }).last()
  /** By the time the text has gone a further tap on the same button counts again. */
  const says = async (text: string) => {
    await page.getByRole('status').filter({ hasText: text }).waitFor()
    await page.getByRole('status').waitFor({ state: 'hidden' })
  }
  return {
    tap,
    step,
    says,
    look: () => shot(page, `${name}-${String(++shots).padStart(2, '0')}`),
    /** The visits that the list shows after this. */
    async listed(act: () => Promise<unknown>): Promise<Visit[]> {
      const answer = page.waitForResponse(/visitRecords\/queryByExamplePage/)
      await act()
      return ((await (await answer).json()) as { result: Visit[] }).result
    },
    /** Takes the phone to an outlet, whose place is told as the map's vendor has it. */
    goTo: ({ longitude, latitude }: Visit, away = 0) =>
      context.setGeolocation({ longitude: longitude - 0.01174 + away, latitude: latitude - 0.00396 }),
    async fill(name: string) {
      await step(name).click()
      await page.getByRole('radio', { name: '4分' }).click()
      await tap('提交')
      await says('提交数据成功')
    },
    async photograph(name: string) {
      await step(name).click()
      await takePhoto(page, world.url)
      const sent = page.waitForRequest(/batchUpsert/)
      await tap('提交')
      // The photo has stored its row already.
      expect((await sent).postDataJSON()).toContainEqual(expect.objectContaining({ photoFlag: 'Y', dataOperationType: 'old' }))
      await says('提交数据成功')
    },
  }
}

test('a guide visit, ended too far away and repaired at the outlet', async () => {
  const { page, context } = await world.device({ size: 'small' })
  const { tap, step, says, look, listed, goTo, fill, photograph } = hands(page, context, 'guide')
  await signIn(page, world.url, 'WANGFANG')
  const [visit] = await listed(() => tap('导购拜访'))
  await goTo(visit!)
  await page.locator('.row', { hasText: visit!.dotName }).first().click()
  await step('门头照片').waitFor()
  await look()
  await tap('签到')
  await page.getByText('在打卡区域范围内，可以打卡', { exact: true }).waitFor()
  await look()
  await tap('打卡')
  await says('签到成功')
  await photograph('门头照片')
  await tap('签退')
  await says('还有1分可以签退')
  await world.switch('clock', { now: new Date(Date.now() + 120_000).toISOString() })
  await tap('签退')
  await says('有必须完成步骤尚未完成')
  await fill('陈列检查')
  await look()

  await goTo(visit!, 0.2)
  await tap('签退')
  await page.getByText(/距离: \d+ 米/).waitFor()
  await tap('失败签退')
  await says('范围外签退成功,失败拜访')
  await goTo(visit!)
  await tap('签退')
  await page.getByText('当前位置处于签退范围内，请放心签退').waitFor()
  await tap('签退')
  await says('已签退,拜访成功')
  await look()
  // What was recorded can be looked at, and nothing else be opened.
  await step('客情记录').click()
  await step('门头照片').click()
  await tap('查看照片')
  await look()
})

test('an audit planned for tomorrow is made today, and then belongs to today', async () => {
  const { page, context } = await world.device({ size: 'small' })
  const { tap, step, says, look, listed, goTo, fill, photograph } = hands(page, context, 'audit')
  await signIn(page, world.url, 'LIMING')
  await tap('稽核')
  await tap('月计划')
  const tomorrow = new Date(Date.now() + 86_400_000)
  if (tomorrow.getDate() === 1) await tap('下个月')
  const day = new Intl.DateTimeFormat('sv').format(tomorrow)
  const [visit] = await listed(() => tap(day))
  await look()
  await goTo(visit!)
  // On a phone lying on its side a month is higher than the screen.
  await page.setViewportSize({ width: 640, height: 360 })
  await page.locator('.row', { hasText: visit!.dotName }).first().click()
  await page.setViewportSize({ width: 360, height: 640 })
  await step('门头照片').waitFor()
  await tap('签到')
  await page.getByText('在打卡区域范围内，可以打卡', { exact: true }).waitFor()
  await tap('打卡')
  await says('签到成功')
  await photograph('门头照片')
  await fill('陈列检查')
  await look()
  await world.switch('clock', { now: new Date(Date.now() + 120_000).toISOString() })
  await tap('签退')
  await page.getByText('当前位置处于签退范围内，请放心签退').waitFor()
  await look()
  await tap('签退')
  await says('已签退，拜访成功')
  await look()
  await tap('返回')
  await tap('今天')
  await page.getByRole('tab', { name: '已拜访' }).click()
  const made = page.locator('.menu-content > .page .row', { hasText: visit!.dotName })
  await expect.poll(() => made.count()).toBe(1)
  await look()
})
