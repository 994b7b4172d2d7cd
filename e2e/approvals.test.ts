/*
 * Plays approvals from both ends in a browser: a user asks for something on one device, and the
 * users who decide do so on devices of their own. A changed address goes from changeAddress
 * through openFlow to two approvers or to a refusal, and the salesman's form then shows the
 * outcome. The other tests hand a flow on and submit a refused order again. All share one world,
 * so each test after the first begins by resetting it.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { back, button, nextSecond, shot, signIn, useWorld } from './world.ts'

const world = useWorld()

const CODE = 'W100175'

/**
 * Each call takes a new device, so several users stay signed in side by side. It returns once a
 * first row is there; an empty list would time out.
 */
async function open(login: string, module: string): Promise<Page> {
  const { page } = await world.device({ size: 'small' })
  await signIn(page, world.url, login)
  await button(page, module).click()
  await page.locator('.menu-content .row').first().waitFor()
  return page
}

/** The representative's outlet, with what stands in its form. */
async function openOutlet(page: Page) {
  await page.locator('.menu-content .row', { hasText: CODE }).click()
  await page.locator('.form-row', { hasText: '状态' }).waitFor()
}

/**
 * Must start on the list of outlets. It returns when the request is filed, not when the address
 * has changed: the message awaited last says that approval comes first.
 */
async function changeAddress(page: Page, address: string): Promise<void> {
  await openOutlet(page)
  await page.getByLabel('详细地址').fill(address)
  await button(page, '提交').click()
  await button(page, '继续操作').click()
  await page.getByText('保存成功,其中网点名称或省市区详细地址的修改需要审批完成后生效').waitFor()
}

/**
 * Several rows may bear this title; the topmost is taken.
 */
const openFlow = (page: Page) => page.locator('.menu-content .row', { hasText: '网点资料变更' }).first().click()

test('a change of an outlet is looked at, agreed to by both stations, and arrives at the outlet', async () => {
  const salesman = await open('ZHANGWEI', '网点')
  await changeAddress(salesman, '中央路77号')

  const supervisor = await open('LIMING', '审批')
  await shot(supervisor, 'approvals-inbox')
  await openFlow(supervisor)
  await supervisor.getByText('所含明细数据').click()
  await supervisor.getByText('中央路77号').waitFor()
  await shot(supervisor, 'approvals-record')
  await back(supervisor)
  await supervisor.getByPlaceholder('请表述审批意见').fill('地址已核实')
  await shot(supervisor, 'approvals-flow')
  // Only the next call fails, so the second tap on the same button gets through.
  await world.switch('fault', { path: 'agreeApproval', times: 1, status: 502 })
  await button(supervisor, '批准').click()
  await supervisor.getByText('批准时遇到系统错误').waitFor()
  // The opinion has to outlive the failed call. Nobody types it again, so finding it in the
  // history below proves that the second tap sent it.
  expect(await supervisor.getByPlaceholder('请表述审批意见').inputValue()).toBe('地址已核实')
  await nextSecond(supervisor)
  await button(supervisor, '批准').click()
  // Without exact, any longer text that contains these characters would match too.
  await supervisor.getByText('已批准', { exact: true }).waitFor()
  await supervisor.getByRole('tab', { name: '已审批流程' }).click()
  await openFlow(supervisor)
  await supervisor.getByText('审批意见：地址已核实').waitFor()
  await shot(supervisor, 'approvals-history')

  // One approval isn't enough: the flow now waits with the manager, and his consent completes it.
  const manager = await open('QIANJUN', '审批')
  await openFlow(manager)
  await button(manager, '批准').click()
  await manager.getByText('已批准', { exact: true }).waitFor()

  await nextSecond(salesman)
  await openOutlet(salesman)
  // The form can stand there before its values do, hence the polling.
  await expect.poll(() => salesman.getByLabel('详细地址').inputValue()).toBe('中央路77号')
  await salesman.locator('.form-row', { hasText: '状态' }).getByText('合作中').waitFor()
})

test('a refusal needs a reason, which whoever asked can read, and leaves the outlet as it was', async () => {
  await world.switch('reset')
  const salesman = await open('ZHANGWEI', '网点')
  await changeAddress(salesman, '中央路99号')

  const supervisor = await open('LIMING', '审批')
  await openFlow(supervisor)
  // The opinion is still empty here, so the tap must bring the request for a reason and leave the
  // flow open for the second try.
  await button(supervisor, '拒绝').click()
  await supervisor.getByText('请填写审批意见.').waitFor()
  // Two lines on purpose: the salesman is later checked for the second one, which would be missing
  // if the text were cut at the line break.
  await supervisor.getByPlaceholder('请表述审批意见').fill('门牌号不存在\n请重新核对')
  await nextSecond(supervisor)
  await button(supervisor, '拒绝').click()
  await supervisor.getByText('已拒绝', { exact: true }).waitFor()

  await openOutlet(salesman)
  // Waiting for the status comes first, because the next check reads the address once and would
  // also pass on a field not yet filled.
  await salesman.locator('.form-row', { hasText: '状态' }).getByText('合作中').waitFor()
  expect(await salesman.getByLabel('详细地址').inputValue()).not.toBe('中央路99号')
  await back(salesman)
  await button(salesman, '菜单').click()
  await salesman.getByText('审批', { exact: true }).last().click()
  await salesman.getByRole('tab', { name: '我申请的流程' }).click()
  await openFlow(salesman)
  await salesman.getByText('请重新核对').waitFor()
})

test('a flow is handed to a colleague', async () => {
  await world.switch('reset')
  const page = await open('LIMING', '审批')
  const name = (await page.locator('.menu-content .row strong').first().textContent())!
  await page.locator('.menu-content .row').first().click()
  await button(page, '转送').click()
  await page.getByPlaceholder('支持首字母查询，例如hab').fill('wm')
  await page.locator('.stacked .row', { hasText: '吴敏' }).click()
  await shot(page, 'approvals-transfer')
  await button(page, '确认转送').click()
  await page.getByText('转送成功').waitFor()
  // The title was noted before the transfer; the row that bears it has to leave the inbox.
  await expect.poll(() => page.locator('.menu-content .row', { hasText: name }).count()).toBe(0)
})

test('a guide reads why her order was refused, and submits it again', async () => {
  await world.switch('reset')
  const approver = await open('ZHANGWEI', '审批')
  const order = () => approver.locator('.menu-content .row', { hasText: '发起人 何燕' })
  await order().click()
  await approver.getByPlaceholder('请表述审批意见').fill('数量过多')
  await button(approver, '拒绝').click()
  await approver.getByText('已拒绝', { exact: true }).waitFor()

  const guide = await open('HEYAN', '网点订单')
  await guide.locator('.menu-content .row', { hasText: '新建' }).first().click()
  await button(guide, '提交').click()
  await guide.getByText('提交成功').waitFor()
  await button(guide, '菜单').click()
  await guide.getByText('审批', { exact: true }).last().click()
  await guide.getByRole('tab', { name: '我申请的流程' }).click()
  // Counting starts at 0, so this is the second order flow in the list, the one that must hold the
  // reason for the refusal.
  await guide.locator('.menu-content .row', { hasText: '订单审批' }).nth(1).click()
  await guide.getByText('审批意见：数量过多').waitFor()

  // The submitted order has to be back among those waiting for the approver.
  await approver.getByRole('tab', { name: '待审批流程' }).click()
  await order().waitFor()
})
