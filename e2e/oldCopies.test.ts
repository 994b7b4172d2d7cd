/*
 * Lets two people work on the same record: a page holds an older copy of it while a second client,
 * signed in at the server directly, changes it. The tap on the page that follows must not write
 * the old copy back. For an order the tap is refused until the new state has been loaded; for a
 * task the new status is taken over alone, unless somebody has moved the status on as well. What
 * counts is read from the server, not from the page.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { signIn as signInTo } from '../server/test.client.ts'
import type { Row } from '../server/store.ts'
import { shows, take } from './lost.ts'
import { back, nextSecond, signIn, useWorld } from './world.ts'

const world = useWorld()
const says = (page: Page, text: string) => page.getByRole('status').filter({ hasText: text }).waitFor()

test("a dealer's old copy of an order doesn't undo what the salesman has changed since", async () => {
  const { page } = await world.device({ size: 'small' })
  const { get, post } = await signInTo(world.server, 'ZHANGWEI')
  // One case of 24 makes a qty of 24. The salesman later raises it to 5 cases, 5 * 24 = 120, the
  // total expected on the server.
  const line = { prodId: 'PR-1001', prodCode: '1001', prodName: '纯牛奶', prodNum: 1, transfer: 24, prodSubNum: 0, subTransfer: 1, price: 2, qty: 24 }
  const order = { orderType: 'Sales Order', orderStatus: 'Submitted', dotId: 'ST-00007', dotName: '老门店', comments: '旧备注', salesOrderItem: [line] }
  const { result: first } = await post('/mobile/order/insert', order)

  await signIn(page, world.url, 'CHENJIE')
  await take(page, '销售订单', '#已提交')
  // A locator searches anew at each use, so this one finds the order again after the list was
  // reloaded.
  const row = page.locator('.menu-content .row', { hasText: String(first.orderNo) })
  await row.click()
  // The page must have its copy of the order before the salesman changes it, or there would be no
  // old copy to test.
  await page.locator('.counted-line').waitFor()
  await nextSecond(page)
  // Spreading the server's first answer keeps the order's identity, so this changes it instead of
  // adding another.
  await post('/mobile/order/upsert', { ...first, comments: '新备注', salesOrderItem: [{ ...line, prodNum: 5, qty: 120 }] })
  await take(page, '确认订单', '继续操作')
  await says(page, '已被他人修改')
  const stored = (await get<Row[]>('/mobile/order/queryByExamplePage', { searchText: String(first.orderNo) })).result
  expect(stored).toMatchObject([{ orderStatus: 'Submitted', comments: '新备注', orderTotalQty: 120 }])

  // He finds the new state behind, and goes on with that.
  const reloaded = page.waitForResponse(/order\/queryByExamplePage/)
  // The tap on the row has to wait for the list's new answer, or it could open the old copy again.
  await back(page)
  await reloaded
  await row.click()
  await shows(page, '新备注')
  await take(page, '确认订单', '继续操作')
  await says(page, '操作成功')
})

test('a tap in a list of tasks brings back neither old words nor an old person', async () => {
  const { page } = await world.device({ size: 'small' })
  const { get, post } = await signInTo(world.server, 'ZHANGWEI')
  const { result: task } = await post('/mobile/serviceReg/upsert', {
    id: 'OLD', attr10: 'serviceProject', attr03: 'EMP-12', abstracts: '旧内容', status: 'New', attr01: 'EMP-01', respPerson: '张伟',
  })
  await signIn(page, world.url, 'LINHUI')
  await take(page, '项目任务')
  // Matches the old and the new words, so the same task is found before and after the change.
  const item = page.locator('article', { hasText: /[旧新]内容/ })
  await item.waitFor()
  await nextSecond(page)
  await post('/mobile/serviceReg/upsert', { ...task, abstracts: '新内容', attr01: 'EMP-02', respPerson: '李明' })
  await item.getByRole('button', { name: '进行中' }).click()
  // Polled below, because the tap returns before the server has stored anything.
  const stored = async () => (await get('/mobile/service/queryById', { id: 'OLD' })).result
  await expect.poll(stored).toMatchObject({ abstracts: '新内容', respPerson: '李明', status: 'Process' })

  // What a colleague has moved on meanwhile stays, and is shown.
  await nextSecond(page)
  // Starts from Process, the status that the tap above has stored, and closes the task while the
  // page still shows it in progress.
  await post('/mobile/serviceReg/update', { ...task, status: 'Closed', before: { status: 'Process' } })
  await item.getByRole('button', { name: '待测试' }).click()
  await says(page, '已被他人更新')
  expect(await stored()).toMatchObject({ status: 'Closed' })
  await item.waitFor({ state: 'hidden' })
})
