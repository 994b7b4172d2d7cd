/*
 * Tests orders for stores, begun once from the list of orders and once from a visit. `start` signs
 * a user in on a new device and returns helpers bound to that page. The first order meets a lost
 * network while being saved and has to survive it, so that a second tap saves it without typing
 * anything again. The second has to close after saving and leave the user at the visit.
 */
import { expect, test } from 'vitest'
import { goOffline, shot, signIn, useWorld } from './world.ts'

const world = useWorld()

async function start(user: string) {
  const { page, context } = await world.device({ size: 'small' })
  const tap = async (...names: string[]) => {
    for (const name of names) await page.getByRole('button', { name, exact: true }).last().click()
  }
  const says = (text: string) => page.getByRole('status').filter({ hasText: text }).waitFor()
  const row = (text: string) => page.locator('.row', { hasText: text }).last()
  /** Types a count on the app's own keys. */
  const type = async (product: string, field: number, count: string) => {
    // `field` counts the buttons in the product's row: 0 is for cases, 1 for single bottles. A
    // count of 45 is then tapped as 4 and 5.
    await row(product).getByRole('button').nth(field).click()
    for (const key of count) await page.getByRole('button', { name: key, exact: true }).click()
  }
  await signIn(page, world.url, user)
  return { page, context, tap, says, row, type }
}

test('an order is begun at a store, its goods are typed, and it is saved when the network is back, opened and submitted', async () => {
  const { page, context, tap, says, row, type } = await start('WANGFANG')
  await tap('直营订单')
  await tap('新建')
  await row('家和超市新街口旗舰店').click()
  await tap('添加产品')
  await type('初雪原味乳饮100ml', 1, '45')
  await shot(page, 'direct-keypad')
  // Going to another product also settles the 45 above: 2 cases of 20 and 5 bottles.
  await type('初雪原味乳饮250ml', 0, '2')
  // Forty-five bottles are two cases and five, as soon as the next product has its turn.
  expect(await row('初雪原味乳饮100ml').getByRole('button').allTextContents()).toEqual(['2', '5'])
  await page.getByText('2/1000').waitFor()
  await goOffline(page)
  await tap('Ok', '保存')
  // The failure must be reported before the network returns, or the first save might still get
  // through.
  await says('系统错误!')
  await context.setOffline(false)
  await shot(page, 'direct-unsaved')
  await tap('保存')
  await says('保存成功')

  await row('家和超市新街口旗舰店').click()
  await page.getByText('订单合计金额').waitFor()
  await tap('提交', '继续操作')
  await says('操作成功')
  await row('家和超市新街口旗舰店').filter({ hasText: '已提交' }).waitFor()
  await shot(page, 'direct-submitted')
})

test('from a visit the order leads back to the visit', async () => {
  const { page, tap, says, row, type } = await start('WANGFANG')
  await tap('拜访计划')
  await row('万客来大卖场广州路店').click()
  await tap('直营订单', '添加产品')
  await type('纯牛奶250', 0, '3')
  await tap('保存')
  await says('保存成功')
  // Once the order's page has left the document, the 直营订单 found next has to be the button on the
  // visit.
  await page.getByRole('heading', { name: '新建订单' }).waitFor({ state: 'detached' })
  await page.getByRole('button', { name: '直营订单' }).waitFor()
})
