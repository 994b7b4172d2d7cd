import { expect, test } from 'vitest'
import { button, nextSecond, shot, signIn, useWorld } from './world.ts'

const world = useWorld()

test('value lists that did not come at the start come with the step or the choice that needs them', async () => {
  await world.switch('fault', { path: '/base/staticvalue/queryAll', status: 502 })
  await world.switch('fault', { path: '/qz/brandProd/queryAll', status: 502 })
  const { page } = await world.device({ size: 'small' })
  const tap = async (name: string) => {
    await nextSecond(page)
    await button(page, name).last().click()
  }
  await signIn(page, world.url, 'ZHANGWEI')
  await tap('拜访计划')
  await page.locator('.menu-content > .page .row').first().click()
  await tap('签到')
  await tap('打卡')
  await page.locator('.visit-step', { hasText: '陈列检查' }).click()
  await page.getByText('步骤内容加载失败').waitFor()
  await shot(page, 'lists-step')

  await world.switch('clear')
  await tap('重试')
  await page.getByRole('radio', { name: '4分' }).waitFor()

  await world.switch('fault', { path: '/qz/brandProd/queryAll', status: 502 })
  await page.evaluate(() => localStorage.removeItem('Quor_CG_json_string'))
  await page.reload()
  await tap('网点')
  await page.locator('.row').nth(3).click()
  await page.getByRole('tab', { name: '竞品信息' }).click()
  await tap('添加竞品产品')
  const brand = page.getByText('品牌:', { exact: true }).last()
  await brand.click()
  await page.getByText('选项加载失败').waitFor()
  await shot(page, 'lists-choice')
  await world.switch('clear')
  await nextSecond(page)
  await brand.click()
  await button(page, '北原').click()
  expect(await page.getByText('北原', { exact: true }).count()).toBeGreaterThan(0)
})
