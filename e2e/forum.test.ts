import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { back, button, goOffline, nextSecond, shot, signIn, takePhoto, useWorld } from './world.ts'

const world = useWorld()

const tap = (page: Page, name: string) => button(page, name).last().click()
const type = (page: Page, name: string, text: string) => page.getByRole('textbox', { name }).last().fill(text)
const told = async (page: Page, text: string) => {
  await page.getByRole('status').filter({ hasText: text }).waitFor()
  await page.getByRole('status').waitFor({ state: 'hidden' })
}

test('a post is written for some colleagues, survives a lost connection, and is found by whoever was named', async () => {
  const { page, context } = await world.device({ size: 'small' })
  await signIn(page, world.url, 'LIMING')
  await tap(page, '讨论')
  await page.locator('.post').first().waitFor()
  await shot(page, 'forum-list')
  await tap(page, '发帖')
  await type(page, '标题', '周六谁能值班')
  await type(page, '内容', '上午两家店要补货。')
  await shot(page, 'forum-write')
  await tap(page, '参与者')
  await page.getByRole('button', { name: '张伟' }).click()
  await tap(page, '确认')
  await page.getByText('@张伟(EMP-01)').waitFor()
  await takePhoto(page, world.url)
  await shot(page, 'forum-written')

  await goOffline(page)
  await tap(page, '发送')
  await told(page, '系统错误!')
  expect(await page.getByRole('textbox', { name: '标题' }).last().inputValue()).toBe('周六谁能值班')
  await context.setOffline(false)
  await nextSecond(page)
  await tap(page, '发送')
  await page.getByRole('button', { name: '周六谁能值班' }).waitFor()
  await shot(page, 'forum-sent')

  await tap(page, '我的帖子')
  await button(page, '删除周六谁能值班').waitFor()
  await shot(page, 'forum-mine')
  await page.getByRole('tab', { name: '我的回帖' }).click()
  await back(page)

  const other = (await world.device({ size: 'small' })).page
  await signIn(other, world.url, 'ZHANGWEI')
  await tap(other, '讨论')
  await other.getByRole('button', { name: '周六谁能值班' }).waitFor()
  await shot(other, 'forum-found')
})

test('an opportunity is discussed where it stands', async () => {
  const { page } = await world.device({ size: 'small' })
  await signIn(page, world.url, 'LINHUI')
  await tap(page, '商机')
  const first = page.locator('.menu-content .row').first()
  const name = (await first.locator('strong').first().textContent())!
  await first.click()
  await tap(page, '讨论')
  await shot(page, 'forum-menu')
  await tap(page, '创建讨论')
  await expect.poll(() => page.getByRole('textbox', { name: '标题' }).last().inputValue()).toContain(name)
  await shot(page, 'forum-about')
  await type(page, '内容', '校方要求七点前送到。')
  await tap(page, '商机详情')
  await page.getByRole('heading', { name: '商机详情' }).waitFor()
  await back(page)
  expect(await page.getByRole('textbox', { name: '内容' }).last().inputValue()).toBe('校方要求七点前送到。')
  await tap(page, '发送')
  await told(page, '已创建讨论组,请到讨论组列表中查看!')
  await tap(page, '讨论')
  await tap(page, '查看讨论列表')
  await page.locator('.post').first().waitFor()
  await shot(page, 'forum-of-record')
  expect(await page.locator('.post').count()).toBe(1)
  await back(page)
  await page.getByRole('heading', { name }).waitFor()
})
