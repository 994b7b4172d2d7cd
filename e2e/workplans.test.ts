import type { Page } from 'playwright-core'
import { test } from 'vitest'
import { back, button, nextSecond, shot, signIn, useWorld } from './world.ts'

const world = useWorld()

const tap = (page: Page, name: string) => button(page, name).last().click()
const row = (page: Page, text: string) => page.getByRole('button', { name: text }).last()
const says = (page: Page, text: string) => page.getByRole('status').filter({ hasText: text }).waitFor()

async function fillIn(page: Page, content: string) {
  await row(page, '计划类型').click()
  await tap(page, '会议')
  await page.getByRole('textbox', { name: '工作内容' }).fill(content)
}

test('plans are made from "+" and from their list', async () => {
  const { page } = await world.device({ size: 'small' })
  await signIn(page, world.url, 'ZHANGWEI')
  await tap(page, '新建')
  await tap(page, '新建工作计划')
  await tap(page, '提交保存')
  await says(page, '请选择计划类型!')
  await fillIn(page, '准备季度总结')
  await shot(page, 'plan')
  await nextSecond(page)
  await tap(page, '提交保存')
  await row(page, '准备季度总结').waitFor()
  await shot(page, 'plans')

  await nextSecond(page)
  await tap(page, '新建')
  await fillIn(page, '拜访前的资料准备')
  await tap(page, '提交保存')
  await row(page, '拜访前的资料准备').click()
  await nextSecond(page)
  await tap(page, '删除')
  await tap(page, '继续操作')
  await says(page, '已删除')
  await row(page, '拜访前的资料准备').waitFor({ state: 'hidden' })

  await nextSecond(page)
  await tap(page, '日历')
  await page.getByRole('heading', { name: '日历' }).waitFor()
  await shot(page, 'plan-calendar')
  await back(page)
  await row(page, '准备季度总结').waitFor()
})

test('a partner plans what concerns a customer', async () => {
  const { page } = await world.device({ size: 'small' })
  await signIn(page, world.url, 'ZHAOLEI')
  // The question of a first sign-in.
  await page.locator('.dialog').getByRole('button').first().click()
  await tap(page, '工作计划')
  await row(page, '日计划').waitFor()
  await shot(page, 'partner-plans')
  await tap(page, '新建')
  await fillIn(page, '续约洽谈')
  await tap(page, '提交保存')
  await says(page, '请填写客户!')
  await row(page, '客户名称').click()
  await row(page, '玄武幼儿园').click()
  await shot(page, 'partner-plan')
  await nextSecond(page)
  await tap(page, '提交保存')
  await row(page, '续约洽谈').waitFor()
})
