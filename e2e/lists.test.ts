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

test('a page that could not ask says so, and asks again', async () => {
  const { page } = await world.device({ size: 'small' })
  await signIn(page, world.url, 'ZHANGWEI')
  const opens: [menu: string, path: string, shown: string, again?: string][] = [
    ['通讯录', 'queryAddressBookList', '王芳'],
    ['冰柜巡检', 'getExtConfig', '冰柜', '重新加载'],
    ['车销', 'carInfo/queryByExamplePage', '库存单据'],
  ]
  for (const [menu, path, shown, again = '重试'] of opens) {
    await world.switch('fault', { path, status: 502 })
    await page.goto(world.url)
    await page.locator('.grid').getByRole('button', { name: menu, exact: true }).click()
    await page.locator('.notice').getByText('加载失败').waitFor()
    await shot(page, `failed-${path.slice(0, 5)}`)
    expect(await page.getByText(/无记录|没有车辆/).count()).toBe(0)
    await world.switch('clear')
    await nextSecond(page)
    await button(page, again).click()
    await page.locator('.menu-content').getByText(shown).first().waitFor()
    await shot(page, `again-${path.slice(0, 5)}`)
  }
})
