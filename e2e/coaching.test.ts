/*
 * Plays one day of coaching in the browser: a coach plans it, the coached colleague and a
 * participant look at it on devices of their own, and the coach carries it out at an outlet. The
 * steps build on one another: the plan has to be submitted before the others can find it, and the
 * outlet is read from the server's answer when the plan is opened. The two other pages stay open
 * meanwhile, so that the end can look for the finished outlet there. The coached person's own
 * visit must come out of it untouched.
 */
import type { BrowserContext, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { shot, signIn, useWorld } from './world.ts'

const world = useWorld()

const last = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).last()
const row = (page: Page, text: string) => page.locator('.row', { hasText: text }).last()
const says = (page: Page, text: string) => page.getByRole('status').filter({ hasText: text }).waitFor()
/** By then a further tap on the same button counts again. */
const faded = (page: Page) => page.getByRole('status').waitFor({ state: 'hidden' })

/** Takes the phone to an outlet, whose place is told as the map's vendor has it. */
const goTo = (context: BrowserContext, { longitude, latitude }: { longitude: number; latitude: number }) =>
  context.setGeolocation({ longitude: longitude - 0.01174, latitude: latitude - 0.00396 })

test('a day of coaching: planned, seen by everybody concerned, and carried out beside the visit itself', async () => {
  const { page, context } = await world.device({ size: 'small' })
  let shots = 0
  // The counter is shared by the three phones, so the pictures sort in the order in which the
  // story runs: coaching-01, coaching-02 and so on.
  const look = (which = page) => shot(which, `coaching-${String(++shots).padStart(2, '0')}`)
  // Cuts the present time to the full minute: 10:15:42 becomes 10:15:00.
  await world.switch('clock', { now: new Date(Math.floor(Date.now() / 60_000) * 60_000).toISOString() })
  await signIn(page, world.url, 'LIMING')
  await page.getByRole('main').getByRole('button', { name: '协访', exact: true }).click()
  await row(page, '张伟|南京城区组').waitFor()
  await look()

  // Planning it. Whom he coaches today already is not offered again.
  await last(page, '新建临时协访').click()
  // Tapped too early on purpose: without somebody to coach, a participant is refused.
  await last(page, '添加参与人').click()
  await says(page, '请先添加被协访人')
  await last(page, '添加被协防人').click()
  await row(page, '孙丽').click()
  // count() doesn't wait, but the tap on 孙丽 has already shown that the list is there, so 0 can't
  // come from an empty screen.
  expect(await page.getByRole('button', { name: /^(张伟|李明)/ }).count()).toBe(0)
  await look()
  await last(page, '保存').click()
  // 添加参与人 was refused a moment ago and is tapped again next, so its message has to go first.
  await faded(page)
  await last(page, '添加参与人').click()
  await row(page, '王芳').click()
  await look()
  await last(page, '保存').click()
  await row(page, '王芳|重点客户专员').waitFor()
  await look()
  await last(page, '提交').click()
  await last(page, '继续操作').click()
  await says(page, '新建临时协访成功')
  await row(page, '孙丽|南京城区组').waitFor()
  await look()

  // The others see it on their own phones, and can change nothing.
  const see = async (login: string, module: string, name: string) => {
    // A device for each login leaves the coach's session alone. The page is handed back still
    // signed in, for the check at the end.
    const other = await world.device({ size: 'small' })
    await signIn(other.page, world.url, login)
    await other.page.getByRole('main').getByRole('button', { name: module, exact: true }).click()
    await row(other.page, '孙丽|南京城区组').waitFor()
    await look(other.page)
    await last(other.page, '详情>>').click()
    await other.page.getByText(name).waitFor()
    await look(other.page)
    // The name awaited above proves that the details are drawn; on a page still loading the count
    // would be 0 as well.
    expect(await last(other.page, '添加参与人').count()).toBe(0)
    await last(other.page, '返回').click()
    await row(other.page, '孙丽|南京城区组').click()
    await other.page.getByRole('heading', { name: '孙丽的拜访计划' }).waitFor()
    return other.page
  }
  const coached = await see('SUNLI', '被协访', '王芳|重点客户专员')
  const participant = await see('WANGFANG', '参与协访', '王芳|重点客户专员')

  // Carrying it out at the first outlet.
  const answer = page.waitForResponse(/visitRecords\/queryByExamplePage/)
  // The wait for the answer is set up before this tap, because an answer that came before the wait
  // began would be missed.
  await row(page, '孙丽|南京城区组').click()
  // Takes the first outlet that the server names, with its place, so the test depends on no fixed
  // outlet.
  const [visit] = ((await (await answer).json()) as { result: { dotName: string; longitude: number; latitude: number }[] }).result
  // The phone has to stand there before signing in is tried. An outlet at 118.8 and 32.05 puts it
  // at 118.78826 and 32.04604.
  await goTo(context, visit!)
  await row(page, visit!.dotName).click()
  await page.getByRole('heading', { name: '协访' }).waitFor()
  await look()
  await last(page, '签到').click()
  await page.getByText('在打卡区域范围内，可以打卡', { exact: true }).waitFor()
  await look()
  await last(page, '打卡').click()
  await says(page, '签到成功')
  await faded(page)
  await page.locator('.visit-step').first().click()
  await page.getByRole('radio', { name: '4分' }).first().click()
  await look()
  await last(page, '提交').click()
  await last(page, '继续操作').click()
  await says(page, '提交数据成功')
  await faded(page)
  // Counted from the real time and not from the cut minute, so the new time lies at least two
  // minutes after the one set at the start.
  await world.switch('clock', { now: new Date(Date.now() + 120_000).toISOString() })
  await last(page, '签退').click()
  await page.getByText('当前位置处于签退范围内，请放心签退').waitFor()
  // The same name as before, but the first tap led to the message about the place, and this one
  // signs out.
  await last(page, '签退').click()
  await says(page, '已签退')
  await look()
  await last(page, '返回').click()
  // The outlet must have left the open list first, or the row found under 已协访 could still be the
  // old one.
  await row(page, visit!.dotName).waitFor({ state: 'detached' })
  await page.getByRole('tab', { name: '已协访' }).click()
  await row(page, visit!.dotName).waitFor()
  await look()

  // The others find it where the coach does, and the visit itself is still to be made.
  for (const other of [coached, participant]) {
    await other.getByRole('tab', { name: '已协访' }).click()
    await row(other, visit!.dotName).waitFor()
  }
  // Signs in anew on the page that showed the coaching, to reach the home screen and from there
  // the plan of visits.
  await signIn(coached, world.url, 'SUNLI')
  await coached.getByRole('main').getByRole('button', { name: '拜访计划', exact: true }).click()
  await row(coached, visit!.dotName).click()
  await coached.locator('.visit-step').first().waitFor()
  // A step has been awaited before, so 0 means that none is marked as done, not that none is
  // drawn.
  expect(await coached.locator('.visit-step .good').count()).toBe(0)
  await last(coached, '签到').waitFor()
  await look(coached)
})
