/*
 * Tests the freezer inspections, whose screens are built from descriptions that the server sends.
 * The first test follows one record: refused while a field is missing, filled in, saved with a
 * photo, found by search and deleted. The second replaces the template and spoils one setting on
 * their way to the page, then checks that the rest still works and no planted script ran. `row`
 * finds a form row by its label, and `pick` uses it both to open the choices and to see the chosen
 * one arrive.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { button, shot, signIn, useWorld } from './world.ts'

const world = useWorld()

/**
 * The label is matched whole and within the row's title, so a value that happens to contain the
 * same words doesn't count.
 */
const row = (page: Page, label: string) => page.locator('.form-row', { has: page.locator('.mytitle').getByText(label, { exact: true }) })

async function open(page: Page) {
  await signIn(page, world.url, 'ZHANGWEI')
  await page.getByRole('main').getByRole('button', { name: '冰柜巡检' }).click()
  await page.locator('.row', { hasText: 'BG2000' }).waitFor()
}

/**
 * Takes the first choice that fits, then polls until the row shows it. A pattern such as /店/
 * accepts whichever outlet comes first, so the test needs no particular one.
 */
async function pick(page: Page, label: string, choice: string | RegExp) {
  await row(page, label).getByRole('button').click()
  await page.locator('.stacked .row', { hasText: choice }).first().click()
  await expect.poll(() => row(page, label).textContent()).toMatch(choice)
}

test('a freezer is inspected on screens that only the server knows', async () => {
  const { page } = await world.device({ size: 'small' })
  await open(page)
  await shot(page, 'list')

  await button(page, '新建').click()
  await button(page, '保存').click()
  await page.getByText('网点名称必输!').waitFor()
  await shot(page, 'required')

  await pick(page, '网点名称', /店/)
  await pick(page, '供货客户', /店/)
  await pick(page, '联系人', /./)
  // Nobody types this number: it has to come with the contact picked above, as 11 digits beginning
  // with 1. The row must have no input to change it.
  await expect.poll(() => row(page, '联系电话').textContent()).toMatch(/1\d{10}$/)
  expect(await row(page, '联系电话').locator('input').count()).toBe(0)

  await row(page, '所在地区').getByRole('button').click()
  for (const place of ['江苏省', '南京市', '玄武区']) await button(page, place).click()
  await row(page, '冰柜编号').locator('input').fill('BG9001')
  await pick(page, '设备类型', '货架')
  await row(page, '通电情况').getByRole('switch').click()
  await row(page, '柜内温度').locator('input').fill('12')
  // fill() leaves the field in focus; leaving it ends the entry, after which the result has to
  // turn to 待维修.
  await row(page, '柜内温度').locator('input').blur()
  await expect.poll(() => row(page, '巡检结果').textContent()).toContain('待维修')
  await shot(page, 'filled')
  await pick(page, '主陈列品', /奶/)

  await row(page, '巡检日期').getByRole('button').click()
  await button(page, '确定').click()
  await row(page, '报修时间').getByRole('button').click()
  await button(page, '确定').click()
  await pick(page, '巡检人', '张伟')
  await pick(page, '负责组织', '南京城区组')
  await row(page, '说明').locator('textarea').focus()
  // The test types nothing here: the field has to start by itself with the freezer's number
  // entered above and a colon.
  await expect.poll(() => row(page, '说明').locator('textarea').inputValue()).toBe('BG9001：')

  await button(page, '添加图片').click()
  // Listens before the tap that opens the chooser, or the event could pass unheard.
  const chooser = page.waitForEvent('filechooser')
  await button(page, '拍照').click()
  // A screenshot of the page serves as the photo, so no picture file is needed.
  await (await chooser).setFiles({ name: 'photo.png', mimeType: 'image/png', buffer: await page.screenshot() })
  await page.locator('.photo-frame.saved').waitFor()
  await button(page, '更多').click()
  await button(page, '写跟进').waitFor()
  await shot(page, 'buttons')

  await button(page, '保存').click()
  const saved = page.locator('.row', { hasText: 'BG9001' })
  await saved.waitFor()
  // [^] matches line breaks too, so the state and the 货架 12℃ after it may stand on different
  // lines.
  expect(await saved.textContent()).toMatch(/待维修[^]*货架 12℃/)
  await shot(page, 'saved')

  await button(page, '搜索').click()
  await page.getByPlaceholder('请输入搜索').fill('BG9001')
  await page.keyboard.press('Enter')
  await expect.poll(() => page.locator('.row').count()).toBe(1)
  await saved.click()
  await page.locator('.photo-frame.saved').waitFor()
  await button(page, '删除').click()
  await page.getByText('无记录').waitFor()
})

test('a wrong or hostile description harms nothing but itself', async () => {
  const { page } = await world.device({ size: 'small' })
  // Both routes have to be in place before open() signs in, as they catch just the requests that
  // come after them. The template tries several ways to set a global named hacked, among them
  // event handlers, a script element and an expression in braces.
  await page.route('**/template/freezer.html', (route) =>
    route.fulfill({
      contentType: 'text/html',
      body: `<img src=x onerror="hacked=1"><b onclick="hacked=1">{{replace1}}</b><svg><script>hacked=1</script></svg>
        <math><mtext><table><mglyph><style><!--</style><img title="--&gt;&lt;img src=x onerror=hacked=1&gt;">
        {{ item.constructor.constructor('hacked=1')() }}{{replace4}}`,
    }),
  )
  await page.route(/getExtConfig.*objCode=freezer&/, async (route) => {
    const items = (await (await route.fetch()).json()) as { name: string; readOnly?: string }[]
    // The server's own list is passed on with one change, so the damage has to show in the row of
    // this field, while 冰柜编号 still shows its value.
    items.find(({ name }) => name === 'mobilePhone')!.readOnly = "window.open('/')"
    await route.fulfill({ json: items })
  })
  await open(page)
  expect(await page.locator('.row img, .row script, .row svg').count()).toBe(0)

  await page.locator('.row', { hasText: 'BG2000' }).click()
  await row(page, '联系电话').getByText('此项配置有误，无法显示').waitFor()
  await row(page, '冰柜编号').getByText('BG2000', { exact: true }).waitFor()
  await shot(page, 'broken')
  await button(page, '更多').click()
  await button(page, '看跟进').click()
  await page.getByText('跟进记录 1').waitFor()
  await button(page, '写跟进').click()
  await shot(page, 'writer')
  // Asked last, after the list, the form and the follow-ups have been drawn, so a script that ran
  // in one of them would have left its mark.
  expect(await page.evaluate(() => 'hacked' in globalThis)).toBe(false)
})
