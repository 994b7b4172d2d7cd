import { expect, test } from 'vitest'
import { button, nextSecond, shot, signIn, useWorld } from './world.ts'

const world = useWorld()

test('a follower is found and written to, and a customer has his mails', async () => {
  const { page } = await world.device({ size: 'small' })
  await signIn(page, world.url, 'LINHUI')
  await button(page, '粉丝').click()
  await button(page, '发消息').first().waitFor()
  await shot(page, 'fans')
  await button(page, '搜索').click()
  await page.getByRole('searchbox').fill('小满')
  await nextSecond(page)
  await button(page, '搜索').last().click()
  await expect.poll(() => page.locator('.row strong').allInnerTexts()).toContain('小满')
  await page.locator('.follower').filter({ has: page.getByText('小满', { exact: true }) }).getByRole('button', { name: '发消息' }).click()
  await page.getByText('好的，谢谢！').waitFor()
  await page.getByPlaceholder('请输入内容...').fill('周末有试饮')
  await button(page, '发送').click()
  await page.locator('.own').filter({ hasText: '周末有试饮' }).waitFor()
  await shot(page, 'fans-chat')

  await page.goto(world.url)
  await button(page, '客户').click()
  await page.getByRole('button', { name: '东南大学后勤集团' }).click()
  await page.getByRole('tab', { name: '邮件' }).click()
  await page.getByRole('button', { name: /周五早餐奶加单.*今天/ }).click()
  await page.locator('b', { hasText: '20箱' }).waitFor()
  await button(page, '返回').last().click()
  await page.getByRole('button', { name: /年度供货协议/ }).click()
})
