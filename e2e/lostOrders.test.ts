import type { Page } from 'playwright-core'
import { firstRow, savesTwice } from './lost.ts'
import { button, useWorld } from './world.ts'

const receivable = ['应收款', /欠款/]
/** An order without a number yet, the newest. */
const unnumbered = /^提交生成编号$/
const remark = (text: string) => (page: Page) => page.getByPlaceholder(/^请(输入备注|填写订单说明)$/).fill(text)
/** They lie below the form. */
const forecasts = ['要货预测', async (page: Page) => {
  await page.getByRole('button', { name: /^纯牛奶250/ }).first().waitFor()
  await page.goBack()
}]
const sent = firstRow(/ 已发货 /)
const direct = firstRow(/^ZY.* 新建 /)

async function scan(page: Page) {
  const chooser = page.waitForEvent('filechooser')
  await button(page, '拍照').last().click()
  const photo = await page.request.get(new URL('/action/assets/shopfront.jpg', page.url()).href)
  await (await chooser).setFiles({ name: 'card.jpg', mimeType: 'image/jpeg', buffer: await photo.body() })
  await page.getByRole('heading', { name: '名片详情' }).waitFor()
}

savesTwice(useWorld(), {
  CHENJIE: {
    payment: {
      open: [...receivable, '收款', ['本次收款', '20'], ['实际收款', '10']], then: [['实际收款', '20']], save: ['提交'], path: '/receipt/insert',
      after: ['打印凭证预览', '返回列表', '#收款单据'], find: [...receivable, '#收款单据'], shows: '收款金额：￥20.00', not: '收款金额：￥10.00',
    },
    'purchase order': {
      open: ['采购订单', '新建普通订单', (page) => page.getByText('中心仓', { exact: true }).waitFor(), remark('上午送货')], then: [remark('下午送货')],
      save: ['下一步'], path: '/normalOrder/upsert', after: ['上一步', '取消', unnumbered], find: ['采购订单', unnumbered], shows: '下午送货', not: '上午送货',
    },
    'closed order': {
      open: ['销售订单', sent.open], save: ['关闭订单', '继续操作'], path: '/closeOrder', find: ['销售订单'], shows: (page) => sent.row(page, '已完成'),
    },
  },
  WANGFANG: {
    'submitted order': {
      open: ['直营订单', direct.open, remark('靠门')], then: [remark('靠窗')], save: ['提交', '继续操作'], path: '/directOrder/update',
      after: ['#已提交', direct.again], find: ['直营订单', '#已提交', direct.again], shows: '靠窗',
    },
    // Set to 0, a product is no longer forecast.
    forecast: {
      open: ['要货预测', /^纯牛奶1L（箱）/, '3', 'Ok', /^纯牛奶250（箱）/, '3', 'Ok'], then: [/^纯牛奶250（箱）/, '0', 'Ok'], save: ['提交'],
      path: '/directForecast/batchInsert',
      after: forecasts, find: forecasts, shows: '1个产品',
    },
    // Without its gifts nothing is left of the second order.
    'quick orders': {
      open: ['快速录单', /^KW3035/, '添加产品', /^纯牛奶250（箱）/, '3', /^订单类型/, '赠品订单', /^核桃乳（箱）/, '2'],
      then: ['返回', '添加产品', /^订单类型/, '赠品订单', /^核桃乳（箱）/, '0'], save: ['保存'], path: '/fastInsert',
      find: ['快速录单'], shows: (page) => page.locator('.row', { hasText: 'KW3035' }).filter({ hasText: '1 行' }),
    },
  },
  LINHUI: {
    'picture of a card': {
      open: ['联系人', '新建', '扫描名片', scan], save: ['更多', '保存为联系人'], path: '/image/upsert', after: [/^顾文斌/], find: ['联系人', /^顾文斌/],
      shows: (page) => page.getByAltText('名片').filter({ visible: true }),
    },
    'customer of a lead': {
      open: ['线索', /^新街口写字楼联盟/, '更多'], save: ['生成客户'], path: '/clueToAccount', after: ['返回'], find: ['客户'],
      shows: (page) => page.locator('.row:visible', { hasText: '新街口写字楼联盟' }),
    },
    'order of an opportunity': {
      open: ['商机', / 成交 /], save: ['生成订单'], path: '/optyGenerateOrder', find: ['网点订单'], shows: 'XS',
    },
  },
})
