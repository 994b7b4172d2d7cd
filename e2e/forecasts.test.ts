import { expect, test } from 'vitest'
import { shot, signIn, useWorld } from './world.ts'

const world = useWorld()

test('a delivery is forecast on the keypad, found again, and corrected on the same day', async () => {
  const { page } = await world.device({ size: 'small' })
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true }).last()
  const keys = async (text: string) => {
    for (const key of text) await button(key).click()
  }
  const count = (unit: string) => button(new RegExp(`^纯牛奶250（${unit}）`))

  await signIn(page, world.url, 'WANGFANG')
  await button('要货预测').click()
  await count('箱').click()
  await keys('1')
  await count('盒').click()
  await keys('30')
  await shot(page, 'forecast-typed')
  await button('Ok').click()
  await button('提交').click()
  await page.getByRole('status').filter({ hasText: '提交成功' }).waitFor()
  await page.getByRole('status').waitFor({ state: 'hidden' })

  await button('要货预测').click()
  await expect.poll(() => count('箱').textContent()).toContain('2')
  await count('盒').click()
  await keys('7')
  await button('Ok').click()
  await button('提交').click()
  await page.getByRole('heading', { name: '工作台' }).waitFor()

  await button('要货预测').click()
  await count('箱').waitFor()
  // The list lies below the form.
  await page.goBack()
  await shot(page, 'forecast-list')
  await page.getByRole('button', { name: /1个产品/ }).click()
  await page.getByText('2箱7盒').last().waitFor()
  await shot(page, 'forecast-detail')
  await button('继续添加').click()
  await page.getByRole('heading', { name: '我的预报' }).waitFor()
})
