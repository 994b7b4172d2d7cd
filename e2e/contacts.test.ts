/*
 * Follows two contacts through one test: one is read from a scanned card, the other is typed in,
 * refused, corrected, changed and deleted. The card stays in a list of its own, where making a
 * contact of it again is refused, while a customer can still be made of it and followed up. Later
 * parts look for names that earlier ones have entered, so their order matters.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { back, button, shot, signIn, useWorld } from './world.ts'

const world = useWorld()

const tap = (page: Page, name: string) => button(page, name).last().click()
/**
 * A string matches part of a button's name, so a person's name is enough to find the whole row;
 * first() takes the topmost where several fit.
 */
const row = (page: Page, text: string) => page.getByRole('button', { name: text }).first()

test('contacts come from a scanned card and by hand, are changed, deleted and followed up', async () => {
  const { page } = await world.device({ size: 'small' })
  await signIn(page, world.url, 'LINHUI')
  await tap(page, '联系人')
  await row(page, '张会芳').waitFor()
  await shot(page, 'contacts')

  // A card that the camera reads.
  await tap(page, '新建')
  await tap(page, '扫描名片')
  const chooser = page.waitForEvent('filechooser')
  await tap(page, '拍照')
  // The picture comes from the server under test and is handed over as if the camera had taken it.
  const photo = await page.request.get(`${world.url}/action/assets/shopfront.jpg`)
  await (await chooser).setFiles({ name: 'card.jpg', mimeType: 'image/jpeg', buffer: await photo.body() })
  await page.getByRole('heading', { name: '名片详情' }).waitFor()
  // Corrected on the card and read again from the contact, to show that the correction goes along.
  await page.getByRole('textbox', { name: '职位', exact: true }).fill('采购总监')
  await shot(page, 'card')
  await tap(page, '更多')
  await tap(page, '保存为联系人')
  await row(page, '顾文斌').click()
  expect(await page.getByRole('textbox', { name: '职位', exact: true }).inputValue()).toBe('采购总监')
  await page.getByAltText('名片').last().waitFor()
  await shot(page, 'contact')
  await back(page)

  // By hand, refused at first.
  await tap(page, '新建')
  await tap(page, '直接创建')
  await page.getByRole('textbox', { name: '姓名' }).fill('梁秋生')
  // Seven digits where eleven are wanted, so the save is refused. The name isn't typed again
  // afterwards, so the form has to keep it.
  await page.getByRole('textbox', { name: '移动电话' }).fill('1380013')
  await tap(page, '提交保存')
  await page.getByText('电话号码格式错误，请输入正确的11位手机号码!').waitFor()
  await shot(page, 'refused')
  // Two saves in a second count as one.
  await page.getByText('电话号码格式错误，请输入正确的11位手机号码!').waitFor({ state: 'hidden' })
  await page.getByRole('textbox', { name: '移动电话' }).fill('13800138000')
  await tap(page, '提交保存')
  await row(page, '梁秋生').click()
  await page.getByRole('textbox', { name: '所在部门' }).fill('后勤部')
  await page.getByText('保存成功!').waitFor({ state: 'hidden' })
  await tap(page, '提交保存')
  await page.getByRole('heading', { name: '联系人详情' }).waitFor({ state: 'detached' })
  await row(page, '梁秋生').click()
  await page.getByRole('button', { name: '删除', exact: true }).click()
  await tap(page, '继续操作')
  await page.getByRole('heading', { name: '联系人详情' }).waitFor({ state: 'detached' })
  // count() reads at once, so the details must have closed before it can tell that the list is
  // without him.
  expect(await row(page, '梁秋生').count()).toBe(0)

  // The card that was scanned is kept, and can't be made a contact twice.
  await page.getByRole('tab', { name: '扫描名片' }).click()
  await row(page, '顾文斌').waitFor()
  await shot(page, 'cards')
  await row(page, '顾文斌').click()
  await tap(page, '更多')
  await tap(page, '保存为联系人')
  await page.getByText('您已经执行过该操作.').waitFor()

  // The customer whom he came from is made of it, and followed up.
  await tap(page, '更多')
  await tap(page, '保存为客户')
  await page.getByRole('tab', { name: '跟进' }).click()
  await tap(page, '添加跟进')
  await page.getByRole('textbox', { name: '跟进内容' }).fill('周五送样品')
  await shot(page, 'follow-up')
  await tap(page, '保存')
  await page.getByText('周五送样品').last().waitFor()
  // The picture waits for the form to go, so that it shows the page beneath with the new
  // follow-up.
  await page.getByRole('heading', { name: '写跟进' }).waitFor({ state: 'detached' })
  await shot(page, 'followed-up')
})
