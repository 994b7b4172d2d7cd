/*
 * Makes a customer out of a lead: the lead is typed in and saved, turned into a customer,
 * completed from the business registry, given a further contact and saved. What was typed for the
 * lead is looked for again on the customer, so the early values decide the later checks.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { button, shot, signIn, useWorld } from './world.ts'

const world = useWorld()

const tap = (page: Page, name: string) => button(page, name).last().click()
const field = (page: Page, name: string) => page.getByRole('textbox', { name }).last()
const row = (page: Page, text: string) => page.getByRole('button', { name: text }).last()

/**
 * Taps the values one after the other, each click waiting until its button is there. So it serves
 * a single choice as well as levels: 江苏省, then 南京市, then 栖霞区.
 */
async function choose(page: Page, label: string, ...values: string[]) {
  await row(page, label).click()
  for (const value of values) await row(page, value).click()
}

test('a lead becomes a customer', async () => {
  const { page } = await world.device({ size: 'small' })
  await signIn(page, world.url, 'LINHUI')
  await tap(page, '线索')
  await row(page, '百家湖商业广场').waitFor()
  await shot(page, 'leads')

  await tap(page, '新建')
  await field(page, '线索名称').fill('幼儿园早餐奶')
  await field(page, '公司名称').fill('燕子幼儿园')
  await field(page, '联系人').fill('何园长')
  await field(page, '电话').fill('13800138000')
  await choose(page, '线索来源', '展会')
  await choose(page, '省、市、区/县', '江苏省', '南京市', '栖霞区')
  await field(page, '详细地址').fill('和燕路20号')
  await tap(page, '提交保存')

  await row(page, '幼儿园早餐奶').click()
  await tap(page, '更多')
  await tap(page, '生成客户')
  await page.getByRole('heading', { name: '燕子幼儿园' }).waitFor()
  // inputValue() may read the field before the lead's contact has arrived, hence the poll.
  await expect.poll(() => field(page, '联系人').inputValue()).toBe('何园长')
  await shot(page, 'customer')

  // The registry knows the rest of him, and his people come with him.
  await tap(page, '工商信息查询')
  await tap(page, '搜索')
  await page.getByRole('searchbox').fill('紫峰')
  // The same name as two steps before: there it led to the search box, here it starts the search.
  await tap(page, '搜索')
  await tap(page, '添加南京紫峰教育咨询有限公司')
  // The lead had 和燕路20号, so an address that begins with 中山路 must come from the registry.
  await expect.poll(() => field(page, '详细地址').inputValue()).toMatch(/^中山路/)
  await page.getByRole('tab', { name: '联系人' }).click()
  await row(page, '何园长').waitFor()
  await tap(page, '新建联系人')
  await tap(page, '直接创建')
  await field(page, '姓名').fill('李会计')
  await field(page, '移动电话').fill('13800138001')
  await tap(page, '提交保存')
  await row(page, '李会计').waitFor()
  // Within the same second a further save counts as the second tap of this one.
  await page.getByText('保存成功!').waitFor({ state: 'hidden' })
  await page.getByRole('tab', { name: '基本信息' }).click()
  await tap(page, '提交保存')
  // The list now has to show the registry's name instead of 燕子幼儿园, the one typed for the lead.
  await row(page, '南京紫峰教育咨询有限公司').waitFor()
  await shot(page, 'customers')
})
