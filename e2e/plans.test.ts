/*
 * Follows a delivery plan from its head over products and review to submission, then opens and
 * copies it, and separately has a dealer confirm an arrival. The quantities and the remark entered
 * early are looked for again in the review, the detail and the copy, so a change to them must be
 * carried through to the later checks.
 */
import { expect, test } from 'vitest'
import { button, shot, signIn, useWorld } from './world.ts'

const world = useWorld()

test('a plan goes through its steps, one of them back, is submitted, found and copied', async () => {
  const { page, context } = await world.device({ size: 'small' })
  await signIn(page, world.url, 'XUJING')
  /** Two taps on one button within a second are one. */
  const next = async (name = '下一步') => {
    await page.waitForTimeout(1000)
    await button(page, name).click()
  }
  await button(page, '要货计划').click()
  await page.getByText('提交生成编号').first().waitFor()
  await shot(page, 'plans')

  await button(page, '新建预报').click()
  await page.getByText('南京市鼓楼区建宁路58号').waitFor()
  await page.getByText('业务类型', { exact: true }).click()
  await page.getByText('送奶到户', { exact: true }).click()
  await page.getByPlaceholder('请输入备注').fill('请早班送达')
  await shot(page, 'plan-head')
  await button(page, '下一步').click()
  // The line has more than one field: the first and the last are filled differently below. The
  // locator is used again for the copied plan.
  const counts = page.locator('.counted-line', { hasText: '青竹鲜牛奶950ml' }).getByRole('textbox')
  await counts.first().waitFor()
  await button(page, '上一步').click()
  // Stored by now: only the remark can still be changed.
  await expect.poll(() => page.getByText('送奶到户', { exact: true }).evaluate((text) => Boolean(text.closest('button')))).toBe(false)
  // This second remark must win: the detail is later searched for it.
  await page.getByPlaceholder('请输入备注').fill('请晚班送达')
  await next()

  await counts.first().fill('3')
  await counts.last().fill('2')
  await button(page, '添加').click()
  await button(page, '添加青竹希腊酸奶205g*12').click()
  await shot(page, 'plan-products')
  await button(page, '确定').click()
  await page.locator('.counted-line', { hasText: '希腊酸奶' }).getByRole('textbox').first().fill('1')
  await page.getByRole('radio', { name: '不统一日期' }).click()
  await shot(page, 'plan-lines')
  await next()
  // The total fits 3 cases of 8 and 2 single bottles: 3 × 8 + 2 = 26. In the same way one case of
  // the yoghurt, packed by 12, gives the 12盒 of the detail.
  await page.getByText('/ 共 26瓶').waitFor()
  await shot(page, 'plan-review')
  await next('提交订单')
  await page.getByText('提交成功').waitFor()

  const plan = page.locator('.row', { hasText: '送奶到户' })
  await expect.poll(() => plan.innerText()).toMatch(/YH\d{12}\s*已提交/)
  await plan.click()
  await page.getByText('/ 共 12盒').waitFor()
  await page.getByText('请晚班送达', { exact: true }).waitFor()
  await shot(page, 'plan-detail')
  await button(page, '复制').click()
  await page.getByRole('heading', { name: '新建预报' }).waitFor()
  await next()
  await counts.first().waitFor()
  // The copy must bring both quantities along, not just the products.
  expect([await counts.first().inputValue(), await counts.last().inputValue()]).toEqual(['3', '2'])
  await context.close()
})

test('a dealer looks through what has arrived and confirms it', async () => {
  const { page, context } = await world.device({ size: 'small' })
  await signIn(page, world.url, 'CHENJIE')
  await button(page, '收货确认').click()
  const first = page.getByRole('checkbox').first()
  await first.click()
  await shot(page, 'arrival')
  // The label of the checkbox is kept, because it identifies the table row whose state is checked
  // after the confirmation.
  const code = (await first.getAttribute('aria-label'))!
  await button(page, '到货确认').click()
  await page.getByText('已加载全部3条数据').waitFor()
  await shot(page, 'arrival-lines')
  await button(page, '确认到货').click()
  await page.getByText('已确认到货').waitFor()
  await expect.poll(() => page.locator('tr', { hasText: code }).innerText()).toContain('已确认')
  await context.close()
})
