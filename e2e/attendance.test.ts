/*
 * Checks in for work and asks for leave as one salesman, each on a new device. Both tests send
 * their forms through submit and read the outcome with says from the status message. Each sends
 * twice, to see that a repeated check-in leaves a single record and that a second leave for the
 * same time is turned down.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { back, button, nextSecond, shot, signIn, takePhoto, useWorld } from './world.ts'

const world = useWorld()

/**
 * A page below may hold a button of the same name, so the last one is tapped.
 */
const tap = (page: Page, name: string) => button(page, name).last().click()
const says = (page: Page, text: string) => page.getByRole('status').filter({ hasText: text }).waitFor()

async function submit(page: Page) {
  await nextSecond(page)
  await tap(page, '提交')
  await page.getByText('你确定要提交吗').waitFor()
  await tap(page, '继续操作')
}

test('coming to work: within range with a photo, the second try after a lost answer', async () => {
  const { page } = await world.device({ size: 'small' })
  await signIn(page, world.url, 'ZHANGWEI')
  await tap(page, '考勤')
  await page.getByText(/上次打卡时间：\d/).waitFor()
  await shot(page, 'attendance-home')
  await tap(page, '上班')
  await page.getByText('正在定位...').waitFor({ state: 'hidden' })
  await page.getByRole('textbox', { name: '详细说明' }).fill('早会')
  await takePhoto(page, world.url)
  await shot(page, 'attendance-check')

  // The map looks for the phone anew, and leaves what was written.
  await page.locator('.field.good').click()
  await page.getByText('处在电子打卡区域范围内，请放心打卡').waitFor()
  await shot(page, 'attendance-map')
  await back(page)
  expect(await page.getByRole('textbox', { name: '详细说明' }).inputValue()).toBe('早会')

  // The server receives and handles the first request, but the phone never gets the answer. With
  // times at 1 the second try goes through untouched.
  await page.route(/attendance\/insert/, async (route) => {
    await route.fetch()
    await route.abort()
  }, { times: 1 })
  await submit(page)
  await says(page, '签到失败')
  await page.getByRole('status').waitFor({ state: 'hidden' })
  await submit(page)
  await says(page, '范围内签到')

  await nextSecond(page)
  await tap(page, '打卡记录')
  await page.getByRole('heading', { name: '我的签到' }).waitFor()
  // The Swedish locale writes dates as 2030-05-02. The zone is fixed because the day may differ
  // where the test runs: 23:30 UTC on 1 May is already 2 May in Shanghai.
  const today = new Date().toLocaleDateString('sv', { timeZone: 'Asia/Shanghai' })
  await page.locator('.row', { hasText: today }).first().waitFor()
  // Both tries reached the server, so a count of 2 would mean that the repeated one was stored
  // again.
  expect(await page.locator('.row', { hasText: today }).count()).toBe(1)
  await shot(page, 'attendance-records')
})

test('leave is asked for, and not twice for the same day', async () => {
  const { page } = await world.device({ size: 'small' })
  await signIn(page, world.url, 'ZHANGWEI')
  await tap(page, '考勤')
  await tap(page, '请假')
  await page.getByRole('textbox', { name: '详细说明' }).fill('陪孩子看病')
  await shot(page, 'leave')
  await submit(page)
  await says(page, '提交成功,请在申请历史查看审批状态')

  await nextSecond(page)
  await tap(page, '请假')
  await submit(page)
  await says(page, '申请时间段存在冲突')
  await tap(page, '取消')
  await tap(page, '申请历史')
  await page.locator('.row', { hasText: '陪孩子看病' }).getByText('待审批').waitFor()
  await shot(page, 'leave-records')
})
