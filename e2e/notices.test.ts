/*
 * Takes one order notice on one phone from a contract number to its submission. The contract is
 * read from the list of existing notices, typed into a new one, and brings its products along; one
 * product is added and described, a customer and a salesman are chosen, and the whole is saved,
 * reopened and submitted. Each step works on what the one before has left on the screen, so their
 * order matters. The helpers take the last match, since a screen opened later can lie over one
 * with the same names.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { back, button, nextSecond, shot, signIn, useWorld } from './world.ts'

const world = useWorld()

const tap = (page: Page, name: string) => button(page, name).last().click()
const row = (page: Page, text: string) => page.getByRole('button', { name: text }).last()
const type = (page: Page, name: string, text: string) => page.getByRole('textbox', { name }).last().fill(text)
/**
 * Waits for the message to come and to go again, so that a later wait can't be met by an earlier
 * message.
 */
const told = async (page: Page, text: string) => {
  await page.getByRole('status').filter({ hasText: text }).waitFor()
  await page.getByRole('status').waitFor({ state: 'hidden' })
}

test('a notice takes over the products of its contract, gets one more, and is committed', async () => {
  const { page } = await world.device({ size: 'small' })
  await signIn(page, world.url, 'ZHAOLEI')
  // The question of a first sign-in.
  await page.locator('.dialog').getByRole('button').first().click()
  await tap(page, '下单通知书')
  await page.locator('.menu-content .row').first().waitFor()
  await shot(page, 'notice-list')
  await page.getByRole('tab', { name: '国际下单通知书' }).click()
  // Filled inside the poll below: the assignment is also the polled value, so once the poll
  // passes, this holds the number found. As long as no GJ number is in the list it stays empty and
  // the poll goes on.
  let contract = ''
  // The rows of the other tab may still be on their way out.
  await expect.poll(async () => (contract = /GJ\d+/.exec(await page.locator('.menu-content').innerText())?.[0] ?? '')).not.toBe('')
  await shot(page, 'notice-abroad')
  await tap(page, '新建')
  await type(page, '合同编号', contract)
  // Moves the focus out of the contract number; the contract's products are awaited after that.
  await page.getByRole('textbox', { name: '交货地点' }).click()
  await told(page, '查询出合同编号所关联的产品信息')
  await shot(page, 'notice-new')
  await tap(page, '添加产品')
  await row(page, '牛奶').click()
  await tap(page, '确定')
  // Where it went is seen without a search for it.
  await expect.poll(() => page.locator('.product').last().evaluate((line) => line.getBoundingClientRect().bottom < innerHeight)).toBe(true)
  // The last line is the product just added. The number typed here is looked for at the same
  // position after the notice was stored.
  await page.locator('.product .row').last().click()
  await type(page, '生产令号', 'SC-77')
  await shot(page, 'notice-description')
  await tap(page, '保存')
  // While the description is still on its way out, a last match could land in it instead of the
  // notice.
  await page.getByRole('heading', { name: '产品描述' }).waitFor({ state: 'detached' })
  await page.getByText('客户名称', { exact: true }).last().click()
  await page.getByRole('heading', { name: '客户' }).last().waitFor()
  await shot(page, 'notice-customer')
  await page.locator('.stacked').last().locator('.row').nth(1).click()
  await page.getByText('业务员', { exact: true }).last().click()
  await row(page, '赵磊').click()
  await shot(page, 'notice-filled')
  // Its description was saved by a button of the same name.
  await nextSecond(page)
  await tap(page, '保存')
  await told(page, '保存成功!')

  await page.getByRole('tab', { name: '国际下单通知书' }).click()
  // Counts on the saved notice being the first in the list; with another one on top, SC-77
  // wouldn't be found below.
  await page.getByText(/GJ\d+/).first().click()
  await page.locator('.product .row').last().click()
  await expect.poll(() => page.getByRole('textbox', { name: '生产令号' }).inputValue()).toBe('SC-77')
  await back(page)
  await page.getByRole('heading', { name: '产品描述' }).waitFor({ state: 'detached' })
  await shot(page, 'notice-stored')
  await tap(page, '提交')
  await told(page, '提交成功!')
  // After the submission a notice with a GN number is opened, and the heading at the end proves
  // that it is a domestic one.
  await page.getByText(/GN\d+/).first().click()
  await shot(page, 'notice-domestic')
  await page.getByText('墙板厚', { exact: true }).scrollIntoViewIfNeeded()
  await shot(page, 'notice-domestic-choices')
  expect(await page.getByRole('heading', { name: '国内下单通知书详情' }).count()).toBe(1)
})
