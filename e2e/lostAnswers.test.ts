import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { signIn as signInTo } from '../server/test.client.ts'
import { loseAnswer, savesTwice, shows, take, type Step } from './lost.ts'
import { enter } from './kept.ts'
import { back, nextSecond, signIn, useWorld } from './world.ts'

const world = useWorld()

const outlet = ['网点', /W100175/]
const vanStock = ['车销', '#库存单据']
const lastLine = (page: Page) => page.locator('.counted-line').last()
const more = (unit: 'first' | 'last') => (page: Page) => lastLine(page).getByRole('button', { name: '增加' })[unit]().click()
const count = (text: string) => (page: Page) => page.getByRole('textbox').first().fill(text)
const liked = (page: Page) => page.locator('article', { hasText: '整理网点资料' }).getByRole('button', { name: '点赞' })
const like = (page: Page) => liked(page).click()
const lastDetails = async (page: Page) => {
  await page.locator('.row', { hasText: '孙丽' }).waitFor()
  await page.getByRole('button', { name: '详情>>' }).last().click()
}
const newSales: Step[] = [...outlet, '#销量信息', '添加销量信息', '添加产品', /^1001/, '确定', ['（箱）', '3'], ['（盒）', '0']]

savesTwice(world, {
  ZHANGWEI: {
    sales: { open: newSales, then: [['（箱）', '5']], save: ['提交'], path: '/saleVolume/insert', find: [...outlet, '#销量信息'], shows: '2 of 2' },
    'stock count': {
      open: [...outlet, '#库存信息', '添加库存', count('37')], then: [count('38')], save: ['提交'], path: '/insertStockInfo',
      find: [...outlet, '#库存信息'], shows: '38箱', not: '37箱',
    },
    batches: {
      open: [...outlet, '#批次管理', '添加批次', /^1003/, '确定', '添加批次', ['批次号', 'NJ-1'], ['数量（箱）', '2']], then: [['批次号', 'NJ-2']],
      save: ['提交'], path: '/batch/insert',
      after: [/^1003/], find: [...outlet, '#批次管理', /^1003/], shows: 'NJ-2', not: 'NJ-1',
    },
    'sale from a van': {
      open: [
        '车销', '新建订单', (page) => page.getByText('网点名称').click(), /W100175/, '添加产品',
        (page) => lastLine(page).getByRole('checkbox').click(), more('first'), '保存',
      ],
      then: [more('last')], save: ['提交', '继续操作'], path: '/carSalesOrder/insert', after: ['返回列表', '#车销订单'], find: ['车销', '#车销订单'], shows: '8 of 8',
    },
    'stock count of a van': {
      open: [...vanStock, '库存盘点', '减少'], then: ['减少'], save: ['提交', '继续操作'], path: '/invTransfer/insert', after: [/^PD/],
      find: [...vanStock, /^PD/], shows: '交易后',
    },
    'money check': {
      open: ['车销', '#销售日报'], save: ['去核对', '是'], path: '/CarSalesDaily/insert', find: ['车销', '#销售日报'],
      shows: (page) => page.getByRole('button', { name: '去核对', disabled: true }),
    },
    'place of the organisation': {
      open: ['菜单', '设置', '组织位置', (page) => page.getByRole('definition').last().getByText('江苏省').waitFor()], save: ['提交当前位置'], path: '/orgTempPosUp',
      after: ['组织位置'], find: ['菜单', '设置', '组织位置'], shows: '审批中',
    },
    password: {
      open: [
        '菜单', '设置', '修改密码',
        ...['原密码', '新密码', '确认新密码'].map((name, at) => (page: Page) => page.getByLabel(name, { exact: true }).fill(at ? 'milk2025' : 'demo123'))
      ],
      save: ['确认修改'], path: '/modifyPassword', after: [(page) => page.waitForURL(/login/)], find: [], shows: '登录',
    },
  },
  LIMING: {
    'approval passed on': {
      open: ['审批', /发起人/, '转送', /^吴敏/], then: [/^郑浩/], save: ['确认转送'], path: '/goApproval', after: ['#已审批流程', /审批中/],
      find: ['审批', '#已审批流程', /审批中/],
      shows: '郑浩', not: '吴敏',
    },
    'participants of a coaching': {
      open: ['协访', '新建临时协访', '添加被协防人', /^孙丽/, '保存', '添加参与人', /^王芳/, /^周强/, '保存'], then: ['删除', '继续操作'], save: ['提交', '继续操作'],
      path: '/batchInsertParticipants', after: [lastDetails], find: ['协访', lastDetails], shows: (page) => page.getByRole('button', { name: '删除' }),
    },
    'temporary audit': {
      open: ['稽核', '新建临时稽核', '经销商网点'], save: [/^W100175/], path: '/visitRecords/insert', after: ['返回'], find: ['稽核'], shows: '顺发烟酒店（珠江路店）',
    },
    like: {
      open: ['日报'], save: [like], path: '/incrFavorAmount', find: ['日报'],
      shows: (page) => page.locator('article', { hasText: '整理网点资料' }).getByRole('button', { name: '点赞', pressed: true }),
    },
  },
})

test.each(['at hand', 'gone'])('a list shows by itself what was left without an answer, with the network %s', async (network) => {
  const { page, context } = await world.device({ size: 'small' })
  await signIn(page, world.url, 'SUNLI')
  await take(page, '网点', network === 'gone' ? /W100170/ : /W100171/, '#批次管理')
  const rows = page.locator('.tab-body:visible .row')
  await rows.first().waitFor()
  const before = await rows.count()
  await take(page, '添加批次', /^1003/, '确定', '添加批次', ['批次号', 'NJ-1'], ['数量（箱）', '2'])
  const { isLost } = await loseAnswer(page, '/batch/insert')
  await take(page, '提交')
  await isLost
  if (network === 'gone') await context.setOffline(true)
  await back(page)
  if (network === 'gone') {
    await page.waitForTimeout(500)
    expect(await rows.count()).toBe(before)
    await context.setOffline(false)
  }
  await shows(page, (page) => page.locator('.tab-body:visible .row', { hasText: '1003' }))
})

/** Does what it takes, and the answer gets lost. */
async function lose(page: Page, path: string, ...steps: Step[]) {
  const { isLost } = await loseAnswer(page, path)
  await take(page, ...steps)
  await isLost
  await nextSecond(page)
}
const says = (page: Page, text: string) => page.getByRole('status').filter({ hasText: text }).waitFor()

test('a like goes on where the same report is shown, and can be taken back; a flow is decided with the latest opinion', async () => {
  await world.switch('reset')
  const { page } = await world.device({ size: 'small' })
  await signIn(page, world.url, 'SUNLI')
  const isLiked = (is: boolean) => expect.poll(() => liked(page).getAttribute('aria-pressed')).toBe(String(is))
  await take(page, '日报')
  await lose(page, '/incrFavorAmount', like)
  await take(page, (page) => liked(page).locator('..').getByText('查看详情').click(), /^点赞\d/)
  await page.getByRole('button', { name: /^点赞/, pressed: true }).last().waitFor()
  for (const is of [true, false]) {
    await page.reload()
    await take(page, '日报')
    await isLiked(is)
    if (is) await like(page)
    await isLiked(false)
  }

  await signIn(page, world.url, 'ZHANGWEI')
  const opinion = (text: string) => (page: Page) => page.getByPlaceholder('请表述审批意见').fill(text)
  await take(page, '审批', /发起人/, opinion('数量偏多'))
  await lose(page, '/agreeApproval', '批准')
  await take(page, opinion('可以'), '批准')
  await says(page, '已批准')
  await take(page, '#已审批流程', /流程状态/)
  await page.getByText('审批意见：可以').waitFor()
})

test('what was sold from a van without an answer counts, and a stored order can lose a line between two tries', async () => {
  await world.switch('reset')
  const { page } = await world.device({ size: 'small' })
  await signIn(page, world.url, 'ZHANGWEI')
  await take(page, '车销')
  const sold = () => page.getByText(/^今日销售/).innerText()
  await expect.poll(sold).toContain('元')
  const before = await sold()
  await take(
    page, '新建订单', (page) => page.getByText('网点名称').click(), /W100175/, '添加产品', (page) => lastLine(page).getByRole('checkbox').click(),
    more('first'), '保存'
  )
  await lose(page, '/carSalesOrder/insert', '提交', '继续操作')
  await back(page)
  await expect.poll(sold).not.toBe(before)
  await page.reload()

  const { post } = await signInTo(world.server, 'ZHANGWEI')
  const goods = ['1001', '1002'].map((code) => ({ prodId: `PR-${code}`, prodCode: code, transfer: 24, prodNum: 1, subTransfer: 1, price: 2, qty: 24 }))
  const { result: order } = await post('/mobile/order/insert', { orderType: 'Sales Order', orderStatus: 'New', dotId: 'ST-00007', salesOrderItem: goods })
  await take(page, '网点订单', new RegExp(String(order.orderNo)))
  const lines = page.locator('.stacked .counted-line')
  await expect.poll(() => lines.count()).toBe(2)
  await lose(page, '/order/upsert', '保存')
  await take(page, (page) => lastLine(page).getByRole('button', { name: '删除' }).click(), '继续操作')
  await expect.poll(() => lines.count()).toBe(1)
  await take(page, '保存')
  await says(page, '保存成功')
})

test('new activities and tasks show though no answer came, and a search outlives a refusal', async () => {
  const { page } = await world.device({ size: 'small' })
  await signIn(page, world.url, 'LINHUI')
  const rows = (text = '') => page.locator('.menu-content .row:visible', { hasText: text })
  await take(page, '活动', '搜索', (page) => page.getByPlaceholder('请输入搜索').fill('合同'), '搜索')
  await expect.poll(async () => (await rows().count()) === (await rows('合同').count())).toBe(true)
  await rows().first().click()
  await world.switch('fault', { path: '/activity/upsert', times: 1, text: '{"success":false}' })
  await take(page, '提交保存')
  await says(page, '保存失败:')
  const anew = page.waitForResponse(/queryActivityList/)
  await back(page)
  await anew
  await rows().first().waitFor()
  expect(await rows().count()).toBe(await rows('合同').count())

  await take(page, '新建', (page) => enter(page, { 活动类型: '电话', 活动内容: '无回音' }))
  await lose(page, '/activity/upsert', '提交保存')
  await back(page)
  await rows('无回音').waitFor()
  await page.reload()
  await take(page, '项目任务', '#进行中', '新建', (page) => enter(page, { 项目: '校园早餐奶上线', 内容: '无回音' }))
  await lose(page, '/serviceReg/upsert', '提交保存')
  await back(page)
  await page.locator('.menu-content').getByText('无回音', { exact: true }).waitFor()
})

test('products of another class are no correction of those that were forecast without an answer', async () => {
  const { page } = await world.device({ size: 'small' })
  await signIn(page, world.url, 'WANGFANG')
  const choose = (name: string) => async (page: Page) => {
    await page.locator('.form-row', { hasText: '产品类型' }).locator('.field').click()
    await page.locator('.stacked').getByText(name, { exact: true }).click()
  }
  await take(page, '要货预测', choose('纯奶'), /^纯牛奶250（箱）/, '3', 'Ok')
  await lose(page, '/directForecast/batchInsert', '提交')
  await take(page, choose('乳饮料'), /^核桃乳（箱）/, '4', 'Ok', '提交')
  await says(page, '提交成功')
  await take(page, '要货预测', (page) => page.getByRole('button', { name: /^纯牛奶250（箱）/ }).waitFor())
  await page.goBack()
  await page.getByRole('button', { name: /2个产品/ }).waitFor()
})
