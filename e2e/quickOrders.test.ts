/*
 * Enters goods and gifts for one store through the on-screen keys, loses the answer to the first
 * save, saves again and moves on to the next store, whose selection must start empty.
 */
import { test } from 'vitest'
import { shot, signIn, useWorld } from './world.ts'

const world = useWorld()

test('a store is served in one go with goods and gifts, though the first answer gets lost, and then the next one', async () => {
  const { page } = await world.device({ size: 'small' })
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true }).last()
  const says = async (text: string) => {
    await page.getByRole('status').filter({ hasText: text }).waitFor()
    await page.getByRole('status').waitFor({ state: 'hidden' })
  }
  const keys = async (text: string) => {
    // Each character is a key of its own: 30 is a tap on 3 and then one on 0.
    for (const key of text) await button(key).click()
  }
  const counted = (text: string) => page.getByLabel('已选产品').filter({ hasText: text }).waitFor()

  await signIn(page, world.url, 'WANGFANG')
  await button('快速录单').click()
  await page.getByRole('tab').nth(1).click()
  await page.locator('.row').first().waitFor()
  await shot(page, 'quick-stores')
  await page.locator('.row').first().click()
  await page.getByText('订单序号').waitFor()
  await shot(page, 'quick-head')
  await button('添加产品').click()
  await button(/^晨露草莓纯奶1L（盒）/).click()
  await keys('30')
  await counted('1/')
  await shot(page, 'quick-goods')

  await button(/^订单类型/).click()
  await button('赠品订单').click()
  await button(/^核桃乳（箱）/).click()
  await keys('2')
  await counted('1/')
  await shot(page, 'quick-gifts')
  await page.route(/fastInsert/, async (route) => {
    // The request does reach the server and only its answer is dropped. The page reports an error
    // although the order may be stored, so the second save repeats it.
    await route.fetch()
    await route.abort()
  }, { times: 1 })
  await button('保存').click()
  await says('系统错误!')
  await button('保存').click()
  await says('保存成功')
  // One line of goods and one of gifts.
  await page.locator('.row').first().getByText('2 行').waitFor()

  await page.locator('.row').nth(1).click()
  await button('添加产品').click()
  await counted('0/')
})
