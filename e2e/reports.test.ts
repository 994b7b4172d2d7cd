/*
 * Checks figures of the reports in a browser against rows that the test itself asks the server
 * for, and the handling of a report that fails to load. Every test starts in openReports, which
 * signs in, opens the list of reports and hands back helpers bound to that page. The expected
 * numbers come from the outlet list or the orders of the signed-in user, so they follow the data
 * instead of being written down here. Reports fill in after they open, so figures are polled
 * before a single read is trusted.
 */
import { expect, test } from 'vitest'
import { back, button, nextSecond, shot, signIn, useWorld } from './world.ts'

const world = useWorld()

/** Signs in and opens the list of reports. */
async function openReports(login: string) {
  const { page, context } = await world.device({ size: 'small' })
  await signIn(page, world.url, login)
  await button(page, '报表').last().click()
  return {
    page, context,
    open: (report: string) => button(page, report).last().click(),
    // The label is matched as a part of the paragraph's text, and the number is read once from its
    // b element. Text that is no plain number, such as "1,234", becomes NaN and fails the
    // comparison.
    figure: async (label: string) => Number(await page.locator('.figures p', { hasText: label }).last().locator('b').textContent()),
    /** The outlets that the user's own list has. */
    async outlets(security: string) {
      // page.request shares the cookies of the browser context, so the answer is the list of the
      // user who has just signed in. The large pageSize is there to get the list in one reply, as
      // the tests count its rows.
      const reply = await page.request.get(`${world.url}/action/qz/accounts/queryAllAcctPage`, { params: { acctType: 'dot', acctStatus: 'Y', pageSize: 5000, security } })
      return ((await reply.json()) as { result: { orgId: string; terminalType: string; lng?: number }[] }).result
    },
  }
}

test('a supervisor\'s outlets by channel are those of his list, also below an organisation that he chooses', async () => {
  const { page, open, figure, outlets } = await openReports('LIMING')
  const listed = await outlets('subOrg')
  await open('网点类型分布')
  await expect.poll(() => figure('有效网点总数')).toBe(listed.length)
  const chart = page.getByRole('img', { name: /^网点数量/ })
  const ofChains = listed.filter(({ terminalType }) => terminalType === 'KA').length
  await chart.getByText(`重点客户:${ofChains}`).waitFor()

  await button(page, '请选择办事处').click()
  await page.getByText('南京城区组').last().click()
  // The outlets fetched before the choice serve again, narrowed to the one orgId that belongs to
  // the chosen group.
  await expect.poll(() => figure('有效网点总数')).toBe(listed.filter(({ orgId }) => orgId === 'ORG-NJ-1').length)
  await shot(page, 'reports-office')

  await page.setViewportSize({ width: 640, height: 360 })
  // The chart has to follow the new viewport to its full 640 pixels. It is polled because the
  // redraw comes after the resize, and boundingBox gives null while there is no visible svg.
  await expect.poll(async () => (await chart.locator('svg').boundingBox())?.width).toBe(640)
})

test('a failed report says so and can be asked again', async () => {
  const { page, context, open, figure, outlets } = await openReports('ZHANGWEI')
  const listed = await outlets('my')
  await open('月拜访达成率')
  await page.getByText('拜访总数：').waitFor()
  await back(page)
  await context.setOffline(true)
  await open('网点定位率')
  await page.getByText('加载失败，请重试').waitFor()
  await shot(page, 'reports-failed')
  await context.setOffline(false)
  await nextSecond(page)
  await button(page, '重试').click()
  await expect.poll(() => figure('有效网点数')).toBe(listed.length)
  // An outlet whose lng is missing, null or 0 counts as not located.
  expect(await figure('定位网点数')).toBe(listed.filter(({ lng }) => lng).length)
})

test('what a store has ordered adds up to its line in the report; a filter taken back counts all days', async () => {
  const { page, open, figure } = await openReports('WANGFANG')
  await open('网点开单统计')
  // Rows count from zero, so this is the row below the header. The wait that follows matters, as
  // allTextContents takes what is there at once.
  const line = page.getByRole('row').nth(1)
  await line.waitFor()
  const [store, lines, amount] = await line.getByRole('cell').allTextContents()
  await line.getByRole('button').click()
  await page.getByRole('heading', { name: store!.trim() }).waitFor()
  await expect.poll(() => figure('开单总额(元)')).toBe(Number(amount))
  // The two figures need not be equal, so the line's count serves just as an upper bound.
  expect(await figure('开单品项')).toBeLessThanOrEqual(Number(lines))
  await shot(page, 'reports-store')
  await back(page)

  const reply = await page.request.get(`${world.url}/action/mobile/directOrder/queryByExamplePage`, { params: { security: 'my', pageSize: 5000 } })
  const { result } = (await reply.json()) as { result: { orderType: string; totalPrice: string }[] }
  // Other order types stay out of the sum. totalPrice arrives as a string, hence the Number()
  // below, without which + would join texts.
  const ordinary = result.filter(({ orderType }) => orderType === 'Ordinary Order')
  await button(page, '清空').last().click()
  // The 0 is the start value of the sum, which an empty list would also give. toBeCloseTo keeps
  // its usual two decimals, so a rounding remainder as in 0.1 + 0.2 does no harm.
  await expect.poll(() => figure('网点金额合计')).toBeCloseTo(ordinary.reduce((sum, { totalPrice }) => sum + Number(totalPrice), 0))
})

test('collected visits are narrowed to one employee, whom another tap drops again', async () => {
  const { page, open } = await openReports('LIMING')
  await open('拜访采集结果')
  await page.getByText(/^当日已签到/).first().waitFor()
  await page.getByText('人员选择').click()
  await button(page, '王芳').click()
  await button(page, '清空').last().waitFor()
  await page.getByText(/^当日已签到/).first().waitFor()
  await shot(page, 'reports-visits')
  await button(page, '清空').last().click()
  // This label stood there before anybody was chosen, so its return shows that the choice is gone.
  await page.getByText('人员选择').waitFor()
})
