import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { enter, keeps, keepsForms } from './kept.ts'
import { take, type Step } from './lost.ts'
import { signIn, useWorld } from './world.ts'

const world = useWorld()

/** Goes to the first place of a list of visits, signs in there and starts over: from then on the visit is under way. */
const signedIn = (list: string) => async (page: Page) => {
  const answer = page.waitForResponse(/visitRecords\/queryByExamplePage/)
  await take(page, list)
  const { result } = (await (await answer).json()) as { result: { dotName: string; longitude: number; latitude: number }[] }
  const { dotName, longitude, latitude } = result[0]!
  // The map's vendor has places of its own.
  await page.context().setGeolocation({ longitude: longitude - 0.01174, latitude: latitude - 0.00396 })
  await take(page, new RegExp(dotName), '签到', '打卡')
  await page.getByText('签到成功').waitFor()
  await page.reload()
}
/** Leads to the only visit that is. */
const underWay = (list: string): Step[] => [
  list, '#拜访中', (page) => page.getByText(/^1 of 1/).waitFor(), (page) => page.locator('.menu-content .row').first().click(),
]
const atDealer = underWay('经销商拜访')
const store = ['KA网点', /KW4106/]
const abroad = ['合同', '#国际合同']
const product = (code: RegExp): Step[] => [(page) => page.getByText('请选择产品').click(), code, '确定']

/** A report on what the firm pays for: a lone 0 is none there. */
const costs = (list: string) => {
  const find = [...underWay(list), /^FY/, /陈列情况/]
  return {
    open: [...find.slice(0, -1), '开始', /陈列情况/], save: ['提交'], find,
    values: [{ 排面数: '12', '陈列面积（平方米）': '2.5', 情况说明: '好' }, { 排面数: '', '陈列面积（平方米）': '0', 情况说明: '' }],
  }
}

async function dials(page: Page, number: string) {
  const dialled = page.evaluate(() => new Promise((resolve) => {
    const { navigation } = window as unknown as { navigation: EventTarget }
    navigation.addEventListener('navigate', (event) => {
      event.preventDefault()
      resolve((event as Event & { destination: { url: string } }).destination.url)
    })
  }))
  await take(page, '打电话')
  expect(await dialled).toBe(`tel:${number}`)
}

keepsForms(world, {
  ZHANGWEI: {
    'stock at a dealer': {
      open: [signedIn('经销商拜访'), ...atDealer, '库存盘点', '添加库存'], save: ['提交'], find: [...atDealer, '库存盘点', '添加库存'],
      values: [{ '鲜牛奶950（箱）': '9', '鲜牛奶950（瓶）': '0' }, { '鲜牛奶950（箱）': '0', '鲜牛奶950（瓶）': '3' }],
    },
    batches: {
      open: [...atDealer, '临期品批次采集', '添加批次', ...product(/^1004/), '添加批次'], save: ['提交'], find: [...atDealer, '临期品批次采集', /^1004/],
      values: [{ 生产日期: '2026-12-01', 批次号: 'NJ-1', '数量（箱）': '5', '数量（盒）': '1' }, { '数量（箱）': '0', '数量（盒）': '2' }],
    },
    'costs in a visit': costs('拜访计划'),
    'return from a van': {
      open: ['车销', '#库存单据', '新建交货申请'], save: ['保存'],
      // By its number, too: the button has the other words.
      find: ['车销', '#库存单据', /^YK.*新建.*交货/],
      values: [
        { 移库仓库: '南京中心仓', '青竹纯牛奶250ml*24（箱）': '2', '青竹纯牛奶250ml*24（盒）': '0' },
        { '青竹纯牛奶250ml*24（箱）': '0', '青竹纯牛奶250ml*24（盒）': '1' },
      ],
    },
  },
  HEYAN: {
    'stock at an outlet of others': {
      open: ['网点', /W100049/, '#库存信息', /1008/], save: ['提交'], find: ['网点', /W100049/, '#库存信息', /1008/],
      values: [{ '儿童成长奶（箱）': '9', '儿童成长奶（盒）': '0' }, { '儿童成长奶（箱）': '0', '儿童成长奶（盒）': '3' }],
    },
  },
  TANGJING: {
    device: {
      open: [...store, '#设备管理', '添加设备'], save: ['提交'], find: [...store, '#设备管理', /冰柜/],
      values: [{ 设备类别: '冰柜', 数量: '3', '长度(m)': '1.5' }, { '设备状态:': '无效', 数量: '0', '长度(m)': '0' }],
    },
    'share of shelf': {
      open: [...store, '#SOS信息', '添加SOS信息'], save: ['提交'], find: [...store, '#SOS信息', /纯牛奶/],
      values: [{ 类型: '常温奶', 产品系列: '纯牛奶', Corvel节数: '2', 总节数: '5' }, { Corvel节数: '0', 总节数: '0' }],
    },
    'goods on the shelf': {
      open: [...store, '#品项铺货', '添加品项铺货', ...product(/^1004/)], save: ['提交'], find: [...store, '#品项铺货', /1004/],
      values: [{ 箱: '4', 盒: '0', '层数:': '2', '长度(m)面积(m2):': '1.50' }, { 箱: '0', 盒: '7', '层数:': '0', '长度(m)面积(m2):': '0.00' }],
    },
    "others' goods": {
      open: [...store, '#竞品信息', '添加竞品产品', (page) => enter(page, { '品牌:': '云岭', '系列:': '高钙奶', '类型:': '促销', '促销形式:': '堆头' })],
      save: ['提交'], find: [...store, '#竞品信息', /云岭/], values: [{ 说明: 'a' }, { 说明: '' }],
    },
    'stock and sales of the day': {
      open: [...store, '#产品进销存', '添加产品', /^1003/, '确定', '上报'], save: ['提交', '继续操作'], find: [...store, '#产品进销存', '上报'],
      values: [{ 今日进货: '12', 今日销售: '5.5' }, { 今日进货: '0', 今日销售: '-2' }],
    },
  },
  LIMING: {
    'costs in an audit': { ...costs('稽核'), open: [signedIn('稽核'), ...costs('稽核').open] },
    coaching: {
      open: ['协访', '新建临时协访', '添加被协防人', /^孙丽/, '保存', '添加参与人', /^王芳/, /^周强/, '保存'], values: [{}], save: ['提交', '继续操作'],
      find: ['协访', (page) => page.locator('.row', { hasText: '孙丽' }).waitFor(), (page) => page.getByRole('button', { name: '详情>>' }).last().click()],
      also: (page) => page.getByText('周强|江北业务代表').waitFor(),
    },
  },
  SUNLI: {
    'temporary visit': {
      open: [
        '拜访计划', '新建临时拜访', '经销商', /南京金穗/, (page) => page.getByText('仓库检查').waitFor(), (page) => page.reload(),
        signedIn('拜访计划'), ...underWay('拜访计划'), /仓库检查/,
      ],
      save: ['提交'], find: [...underWay('拜访计划'), /仓库检查/],
      values: [{ 临期产品件数: '12', 是否先进先出: 'Y' }, { 临期产品件数: '0', 是否先进先出: 'N' }],
    },
  },
  CHENJIE: {
    receipt: {
      open: ['应收款', (page) => page.locator('.outlet', { hasText: 'W100126' }).getByRole('button', { name: '收款' }).click()],
      save: ['提交'], find: ['应收款', /W100126/, '#收款单据', /SK/], values: [{ 本次收款: '10.50', 实际收款: '10.00', 备注: '现收' }],
    },
  },
  LINHUI: {
    customer: {
      open: ['客户', '新建'], save: ['提交保存'], find: ['客户', /^测试学校/],
      values: [
        {
          客户名称: '测试学校', 客户等级: 'A级', 传真: '025-1', '省市区/县': ['江苏省', '南京市', '鼓楼区'], 详细地址: '广州路1号',
          联系人: '王主任', 联系电话: '13800000001',
        },
        { 客户等级: '', 传真: '0', 联系人: '', 联系电话: '' },
      ],
    },
    'contract abroad': {
      open: [...abroad, '新建'], save: ['提交保存'], find: [...abroad, /GJ-1/],
      values: [{ 合同编号: 'GJ-1', 合同版本: 'V1', 客户名称: '金陵中学', 业务员姓名: '林慧', 合同摘要: 'a' }, { 合同版本: '0', 合同摘要: '' }],
    },
    'goods of a contract': {
      open: [...abroad, /GJ-1/, /合同摘要明细/, '新建'], save: ['提交保存'], find: [...abroad, /GJ-1/, /合同摘要明细/, /鲜奶类/],
      values: [{ 产品名称或分类: '鲜奶类', 总售价: '1000.5', 预估边际利润: '-5', 备注: 'a' }, { 总售价: '0', 预估边际利润: '', 备注: '' }],
    },
  },
  ZHAOLEI: {
    dealer: {
      open: ['放弃', '经销商', /江北/], save: ['保存'], find: ['放弃', '经销商', /江北/], also: (page) => dials(page, '13900000002'),
      values: [
        { 城市等级: '二线城市', 电话号码: '13900000001', 传真号码: '0', 总经销商: '', 销量保证金: '5', 是否现金客: 'Y', 加盟日期: '2025-03-04' },
        { 电话号码: '13900000002', 销量保证金: '0', 是否现金客: 'N' },
      ],
    },
    "a dealer's address": {
      open: ['放弃', '经销商', /江北/, '#地址', '添加地址'], save: ['保存'], find: ['放弃', '经销商', /江北/, '#地址', /大桥北路1号/],
      values: [
        {
          地址类型: '收货地址', '省市区/县': ['江苏省', '南京市', '浦口区'], 乡镇城市: '泰山', 详细地址: '大桥北路1号',
          联系人姓名: '徐', 联系人电话: '1', 是否主要: 'Y', 备注: 'a',
        },
        { 是否主要: 'N', 备注: '' },
      ],
    },
    opportunity: {
      open: ['放弃', '商机', '新建'], save: ['保存'], find: ['放弃', '商机', /^校庆用奶/],
      values: [
        { 商机名称: '校庆用奶', 客户名称: '紫金物业', 商机状态: '审批中', license单价: '100.5', 预计成单日期: '2026-12-01', 风险评估: '高', 备注: 'a' },
        { 商机状态: '已拒绝', license单价: '0', 备注: '' },
      ],
    },
  },
})

test('a customer who was given to a colleague leaves the list, and the colleague changes him', async () => {
  const { page } = await world.device({ size: 'small' })
  await signIn(page, world.url, 'LINHUI')
  await take(page, '客户', /^河西商务中心/)
  await enter(page, { 销售人员: '赵磊' })
  await take(page, '提交保存')
  await page.locator('.row', { hasText: '河西商务中心' }).waitFor({ state: 'detached' })

  await signIn(page, world.url, 'ZHAOLEI')
  const find = ['放弃', '客户', /^河西商务中心/]
  await keeps(page, 'customer', { open: find, save: ['提交保存'], find, values: [{ 传真: '1', 联系电话: '2' }, { 传真: '0', 联系电话: '' }] })
})
