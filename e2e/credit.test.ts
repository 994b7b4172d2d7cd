/*
 * Applies for a loan with a photo and a guarantor, then finds the application again through the
 * filter and opens it. The world is opened before the test and closed after it. `tap`, `row` and
 * `type` take the last match in the page, which matters once the guarantor's form repeats names of
 * the applicant's.
 */
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, test } from 'vitest'
import { button, openWorld, shot, signIn, takePhoto, type World } from './world.ts'

let world: World
// `void` keeps the hook from returning what it assigned, as Vitest takes a function returned here
// for a clean-up.
beforeAll(async () => void (world = await openWorld()))
// If opening failed, `world` is still undefined, and without the ?. this hook would add an error
// of its own.
afterAll(() => world?.close())

const tap = (page: Page, name: string) => button(page, name).last().click()
const row = (page: Page, text: string) => page.getByRole('button', { name: text }).last()
const type = (page: Page, name: string, text: string) => page.getByRole('textbox', { name }).last().fill(text)

test('a loan is applied for, with a photo and a guarantor, and found again', async () => {
  const { page } = await world.device({ size: 'small' })
  await signIn(page, world.url, 'LIMING')
  await tap(page, '信用申请')
  await row(page, '蒋国平').waitFor()
  await shot(page, 'credit-list')
  await tap(page, '新建')
  await page.getByRole('textbox', { name: '客户名称' }).fill('吴新民')
  // first() means the applicant's number; the guarantor's, under the same name, is filled further
  // down through `type`, which takes the last.
  await page.getByRole('textbox', { name: '手机号' }).first().fill('13851400799')
  await type(page, '申请金额(万元)', '16')
  await page.getByRole('textbox', { name: '证件号' }).first().fill('320102198001010099')
  await shot(page, 'credit-new')
  await takePhoto(page, world.url)
  await shot(page, 'credit-photo')

  await tap(page, '＋新增担保者')
  await page.getByRole('heading', { name: '添加担保者' }).waitFor()
  await type(page, '姓名', '钱志刚')
  await type(page, '手机号', '13851400788')
  await row(page, '证件类型').click()
  await page.getByText('身份证', { exact: true }).last().click()
  await type(page, '证件号', '320102197001010099')
  await shot(page, 'credit-guarantor')
  await tap(page, '提交保存')
  await page.getByRole('heading', { name: '担保者1' }).waitFor()
  await button(page, '删除担保者1').scrollIntoViewIfNeeded()
  await shot(page, 'credit-guarantors')

  await tap(page, '提交征信申请')
  await page.getByRole('status').filter({ hasText: '提交征信申请成功!' }).waitFor()
  await row(page, '吴新民').waitFor()
  await tap(page, '筛选')
  await type(page, '最低金额', '16')
  // Both limits are 16, the amount applied for, so the application just made stays in the list if
  // the limits count as inside, while 蒋国平 has to go.
  await type(page, '最高金额', '16')
  await shot(page, 'credit-filter')
  await tap(page, '确认')
  await row(page, '蒋国平').waitFor({ state: 'detached' })
  await row(page, '吴新民').click()
  await page.getByRole('heading', { name: '担保者1' }).waitFor()
  await shot(page, 'credit-stored')
})
