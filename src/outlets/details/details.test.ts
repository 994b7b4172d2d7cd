import { expect, test } from 'vitest'
import { ROOT } from '@/app/config'
import { root } from '@/app/state'
import type { Account } from '@/services/account'
import { locate, ok, open, refused, said, server, settled } from '@/test.kit'
import type { Outlet } from './account'
import { accountDetailController, type AccountDetail } from './detail.controller'
import { newAccountController, type NewAccount } from './new.controller'
import { variants, type VariantName } from './variants'

const OUTLET: Outlet = {
  id: 'A1', acctType: 'Store', acctName: '福满超市', acctStatus: 'Y', auditFlag: 'Y', acctParentId: 'D1', acctParentName: '金穗', priceListId: 'P1',
  priceListName: '价目表', terminalType: 'CS', fstContactName: '马建国', fstContactPhone: '025-83110001',
  country: '中国', province: '江苏省', city: '南京市', district: '鼓楼区', address: '中央路1号',
}

/** The list that an account lies on. */
function list(security = 'my') {
  const calls: string[] = []
  return { security, calls, backToList: () => void calls.push('backToList') }
}

function detail(given: Partial<Outlet> = {}, name: VariantName = 'sales', below = list()): AccountDetail {
  server.answers.validPostnType ??= ok(false)
  return open<AccountDetail>((screen) => accountDetailController(screen, variants[name]), { dotItem: { ...OUTLET, ...given } }, Object.assign(Object.create(root), below))
}
const tabOf = (screen: AccountDetail, name: string) => screen.variant.tabs.find((tab) => tab.name === name)!

test.each<[name: VariantName, security: string, account: Partial<Outlet>, isReadOnly: boolean]>([
  ['sales', 'my', {}, false],
  ['sales', 'org', {}, true],
  ['ka', 'org', {}, false],
  ['ka', 'team', {}, true],
  ['ka', 'subOrg', {}, true],
  ['dealer', 'my', { auditFlag: '' }, true],
  ['sales', 'my', { acctStatus: 'NEW' }, false],
  ['sales', 'my', { acctStatus: 'ACTIVE' }, true],
  ['ka', 'my', { acctStatus: 'BA' }, true],
])('%s, opened from "%s" with %o: read-only %s', (name, security, account, isReadOnly) => {
  expect(detail(account, name, list(security)).ItemPageIsReadOnly).toBe(isReadOnly)
})

test('a tab is loaded anew at every visit, and after something was recorded for it', async () => {
  server.answers.querybyProd = ok([{ id: 1, pageSize: 2 }, { id: 2, pageSize: 2 }])
  const screen = detail()
  const batches = tabOf(screen, '批次管理')
  const rows = () => screen.batchPageInfo.list.map((row) => (row as { id: number }).id)
  screen.queryTab(batches)
  await settled()
  expect(rows()).toEqual([2, 1])
  server.answers.querybyProd = ok([{ id: 3, pageSize: 2 }])
  screen.searchMore(batches)
  await settled()
  expect(rows()).toEqual([2, 1, 3])

  screen.goNewItemPage(batches)
  expect(screen.currentItemNavigator.pages).toMatchObject([{ path: 'html/visit/add.batch', data: { accntItem: { acctId: 'A1', acctParentId: 'D1' } } }])
  screen.addBack('batch')
  await settled()
  expect([rows(), screen.currentItemNavigator.pages.length]).toEqual([[3], 0])
  expect(server.sentTo('querybyProd').at(-1)).toMatchObject({ acctId: 'A1', currentCount: 0 })

  server.sent = []
  screen.currentItemNavigator.pushPage('html/visit/add.product.list')
  screen.addBack('psi')
  expect([server.sent, screen.currentItemNavigator.pages.length]).toEqual([[], 0])
})

test('each list names the outlet in its own way', async () => {
  const screen = detail()
  const answers = ['queryByExamplePage', 'saleVolumeGroup', 'querybyProd']
  answers.forEach((name) => (server.answers[name] = ok([])))
  screen.variant.tabs.forEach(screen.queryTab)
  await settled()
  const names = server.sent.filter(([path]) => answers.includes(path)).map(([, { currentCount: _, totalFlag: _flag, ...params }]) => params)
  const acctId = 'A1'
  expect(names).toEqual([
    { acctId }, { acctId }, { acctId }, { acctId, type: 'VIE' }, { acctId }, { dotId: acctId }, { linkStoreId: acctId, activityEndDate: 'null' },
    { storeId: acctId }, { acctId, type: 'DEVICCE' }, { acctId, type: 'SOS' }, { acctId, type: 'ITEM' },
  ])
})

test.each<[given: Partial<Outlet>, text: string]>([
  [{ acctName: ' ' }, '请输入网点名称'],
  [{ priceListName: '', terminalType: '' }, '请输选择价目表'],
  [{ fstContactPhone: '' }, '请输入联系人号码'],
  [{ fstContactPhone: '+86138', province: '' }, '请输入正确的手机号或电话号'],
  [{ fstContactPhone: '025-8311-0001' }, '请输入正确的手机号或电话号'],
  [{ address: '' }, '请输入详细地址'],
  [{ acctStatus: 'BA' }, '正在审批中！'],
])('a save stops at what is missing first: %o', async (given, text) => {
  await detail(given).saveNewDot()
  expect([said(), server.sentTo('updateDot')]).toEqual([[text], []])
})

test.each([
  [false, 'address', '保存成功!'],
  [true, 'fstContactName', '保存成功'],
  [true, 'address', '保存成功,其中网点名称或省市区详细地址的修改需要审批完成后生效'],
] as const)('approvals needed: %s, changed: %s', async (needsApproval, field, text) => {
  Object.assign(server.answers, { validPostnType: ok(needsApproval), updateDot: refused('忙') })
  const below = list()
  const screen = detail({}, 'sales', below)
  // Before the rule is known: what was there at the opening counts.
  screen.dotItem[field] = '新'
  await settled()
  await screen.saveNewDot()
  expect([below.calls, screen.dotItem[field]]).toEqual([[], '新'])
  server.answers.updateDot = ok()
  await screen.saveNewDot()
  expect([said(), below.calls]).toEqual([['保存失败:忙', text], ['backToList']])
})

test('an outlet that is being closed can be neither saved nor closed again', async () => {
  const screen = detail()
  const allowed = () => [screen.variant.canSubmit(screen.dotItem), screen.variant.canDisable(screen.dotItem)]
  server.answers.createDotDisableApproval = refused('无审批人')
  await screen.noUseDot()
  expect(allowed()).toEqual([true, true])
  server.answers.createDotDisableApproval = ok()
  await screen.noUseDot()
  expect([said(), allowed()]).toEqual([['禁用失败:无审批人', '禁用成功，请等待审批'], [false, false]])
  expect(server.sentTo('createDotDisableApproval')[0]).toEqual({ subStrUrl: 'common/dotSubmit', recordId: 'A1', postnId: 'P1' })
})

test('what depends on a changed field goes with it', () => {
  const { dotItem } = detail()
  Object.assign(dotItem, { acctParentId: 'D2', city: '苏州市' })
  expect(dotItem).toMatchObject({ priceListId: '', priceListName: '', province: '江苏省', city: '苏州市', district: '' })
})

function fresh(given: Partial<NewAccount> = {}, kind: 'Store' | 'KAStore' = 'Store') {
  const below = list()
  const screen = open<NewAccount>((screen) => newAccountController(screen, kind), given, Object.assign(Object.create(root), below))
  return { screen, below }
}
const { id: _, acctType: _type, acctStatus: _status, auditFlag: _flag, ...ENTERED } = OUTLET

test('a new outlet is saved once it has a place, and again under the same id', async () => {
  const { screen, below } = fresh()
  screen.getLocation()
  expect(said()).toEqual(['请输入网点名称'])
  Object.assign(screen.dotItem, ENTERED)
  ROOT.CLIENT_TYPE = 'web'
  locate({ lng: 118.7, lat: 32 })
  screen.getLocation()
  await expect.poll(() => screen.currentItemNavigator.pages.map(({ path }) => path)).toEqual(['html/map/location.baidu.maps'])
  expect(root.currentSelectAccntItem).toBe(screen.dotItem)

  await screen.saveNewDot()
  expect(said().at(-1)).toBe('该网点无定位，请先获取网点定位')
  screen.dotItem.locateAddr = '中央路'
  await screen.saveNewDot()
  server.answers.insertDot = ok()
  await screen.saveNewDot()
  const [first, second] = server.sentTo('insertDot')
  expect(second).toEqual(first)
  expect(first).toMatchObject({ acctType: 'Store', acctStatus: 'NEW', isNew: true, accessType: 'Dealstone', orgId: 'O1', empId: 'U1', locateAddr: '中央路' })
  expect([said().slice(-2), below.calls]).toEqual([['系统错误！', '保存成功!'], ['backToList']])
})

test('an outlet made from a place on the map has its name, address and position',  () => {
  const place = {
    id: 'B9', acctType: 'Store', acctName: '好邻居', province: '江苏省', city: '南京市', district: '玄武区', address: '珠江路2号', lng: 118.8,
    lat: 32.1,
  } as Account
  const { screen } = fresh({ pageData: { dotItem: place } })
  const { id, lng, lat, address, ...taken } = place
  expect(screen.dotItem).toMatchObject({ ...taken, dotBaiDuId: id, acctSource: 'BaiDu', tempLng: lng, tempLat: lat, locateAddr: address })
  expect([screen.hasPlace, screen.dotItem.id === id]).toEqual([true, false])
})

test('a new KA store needs no price list', async () => {
  server.answers.insertKAStore = refused('重复')
  const { screen } = fresh({}, 'KAStore')
  await screen.saveNewDot()
  Object.assign(screen.dotItem, ENTERED)
  screen.dotItem.acctParentName = ''
  await screen.saveNewDot()
  Object.assign(screen.dotItem, { acctParentName: '家和', priceListName: '', locateAddr: '中央路' })
  await screen.saveNewDot()
  expect(said()).toEqual(['请输入网点名称', '请选择KA客户', '数据异常，保存失败!:重复'])
})
