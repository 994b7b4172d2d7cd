import { effectScope, nextTick } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { emit } from '@/app/events'
import { layer, root } from '@/app/state'
import { AREAS } from '@/pickers/areaFilter'
import type { User } from '@/services/auth'
import type { PositionOutcome } from '@/services/position'
import { dotController, type DotList } from './dot.controller'
import { lists, type ListName } from './lists'

const server = vi.hoisted(() => ({ get: vi.fn<(url: string, params: Record<string, unknown>) => Promise<unknown>>() }))
vi.mock('@/services/http', async (load) => ({ ...(await load<object>()), http: server }))
const phone = vi.hoisted(() => ({ showAlert: vi.fn(), readFix: vi.fn<() => Promise<unknown>>(), stored: vi.fn<(filter: object) => Promise<object[]>>() }))
vi.mock('@/app/alert', () => ({ showAlert: phone.showAlert }))
vi.mock('@/platform/position', () => ({ readFix: phone.readFix }))
vi.mock('@/services/geocoder', () => ({ addressAt: () => undefined, noAddress: () => ({ addr: '中央路1号', city: '南京市' }) }))
vi.mock('@/offline/queries', () => ({ queryAccntData: phone.stored }))

const rows = (...ids: string[]) => ({ success: true, result: ids.map((id) => ({ id })) })
const asked = () => server.get.mock.lastCall!
const pages = () => screen.currentNavigator.pages.map(({ path }) => path)

let screen: DotList
let scope = effectScope(true)
function open(name: ListName): void {
  screen = layer<DotList>(root)
  scope.run(() => dotController(screen, lists[name]))
}

beforeEach(() => {
  vi.clearAllMocks()
  server.get.mockResolvedValue(rows('a'))
  const views = [['我的网点', 'my'], ['下属网点', 'subOrg']] as const
  root.user = { acctId: 'DL-01', appId: 'qz' } as User
  root.currentMenu = {
    name: '网点',
    securityMenuList: views.map(([name, securityMode], i) => ({ name, securityMode, orderNum: i + 1 })),
  } as typeof root.currentMenu
  scope = effectScope(true)
})
afterEach(() => scope.stop())

test.each<[ListName, path: string, params: object, item: string]>([
  ['sales', '/qz/accounts', { acctType: 'Store' }, 'html/dot/dot.item.main'],
  ['nearby', '/qz/accounts', { acctType: 'Store' }, 'html/dot/dot.item.main'],
  ['dealer', '/qz/accounts', { acctType: 'Store', acctParentId: 'DL-01' }, 'html/DMS/dot/dot.item.main'],
  ['ka', '/qz/kaAccounts', { acctType: 'KAStore' }, 'html/kaStore/kaStore.item.main'],
])('%s: lists its accounts, and opens a row with its whole record', async (name, path, params, item) => {
  open(name)
  expect(asked()[0]).toContain(`${path}/queryAllAcctPage`)
  expect(asked()[1]).toEqual({ ...params, security: 'my', searchText: '', currentCount: 0, totalFlag: false })

  server.get.mockResolvedValue({ success: true, result: { id: 'a', fstContactName: '马建国' } })
  screen.gotoItemPage(screen.currentNavigator, { id: 'a' })
  await vi.waitFor(() => expect(pages()).toEqual([item]))
  expect(asked().slice(0, 2)).toEqual([`${path}/queryById`, { id: 'a' }])
  expect(screen.dotItem).toMatchObject({ fstContactName: '马建国' })
  screen.backToList()
  expect(pages()).toEqual([])
  expect(asked()[0]).toContain('queryAllAcctPage')
})

test.each([
  [{ success: false, message: '记录不存在' }, '请求失败：记录不存在'],
  [new Error(), '请求异常'],
])('a record that cannot be read opens nothing', async (reply, text) => {
  open('sales')
  server.get.mockImplementation(() => (reply instanceof Error ? Promise.reject(reply) : Promise.resolve(reply)))
  screen.gotoItemPage(screen.currentNavigator, { id: 'a' })
  await vi.waitFor(() => expect(phone.showAlert).toHaveBeenCalledWith(text))
  expect(pages()).toEqual([])
})

test('a change of the area clears the levels below it and loads once; views keep it, searches end with them', async () => {
  open('dealer')
  const area = screen.dotAddressInfo
  Object.assign(area, { province: '江苏省', city: '南京市', district: '鼓楼区' })
  await nextTick()
  Object.assign(area, { city: '南京市', district: '鼓楼区' })
  await nextTick()

  server.get.mockClear()
  area.province = '安徽省'
  await nextTick()
  expect(server.get).toHaveBeenCalledTimes(1)
  const narrowed = { acctParentId: 'DL-01', province: '安徽省', city: '', district: '' }
  expect(asked()[1]).toMatchObject(narrowed)

  emit('runsearch', { model: 'dotList', searchText: '超市' })
  expect(asked()[1]).toMatchObject({ ...narrowed, searchText: '超市' })
  emit('headertabselect', { topmode: 'dotList', topvalue: '下属网点' })
  expect(server.get).toHaveBeenCalledTimes(3)
  expect(asked()[1]).toMatchObject({ ...narrowed, searchText: '', security: 'subOrg' })
})

test('a city is chosen among those of the chosen province', () => {
  open('sales')
  root.lov_City = [{ t: 'City', n: '南京市', p: '江苏省' }, { t: 'City', n: '合肥市', p: '安徽省' }]
  screen.chooseArea(AREAS[1])
  expect(phone.showAlert).toHaveBeenCalledWith('请选择省')
  expect(pages()).toEqual([])
  screen.dotAddressInfo.province = '安徽省'
  screen.chooseArea(AREAS[1])
  expect(screen.currentNavigator.pages).toMatchObject([{ path: 'html/pick/address.pick', data: { offered: [{ n: '合肥市' }] } }])
})

const FOUND: PositionOutcome['state'] = 'found'
test.each([
  ['goToListMap', FOUND, 'html/map/list.baidu.maps', ''],
  ['goToListMap', 'refused', '', '获取当前位置信息失败'],
  ['newItemPage', FOUND, 'html/dot/dot.baidu.map', ''],
  ['newItemPage', 'unavailable', '', '定位失败，请检查网络设置'],
] as const)('%s with a position %s', async (action, state, page, text) => {
  open('nearby')
  phone.readFix.mockResolvedValue({ state, fix: { latitude: 32, longitude: 118 } })
  screen[action](screen.currentNavigator)
  await vi.waitFor(() => expect(pages()[0] ?? phone.showAlert.mock.lastCall?.[0]).toBe(page || text))
  expect(pages()).toHaveLength(page ? 1 : 0)
})

test('stored accounts are shown without asking the server', async () => {
  phone.stored.mockResolvedValue([{ id: 'a' }, { id: 'b' }])
  open('storedKaStores')
  await vi.waitFor(() => expect(screen.dotPageInfo.endMessage).toBe('2条 ,加载完毕'))
  expect(phone.stored.mock.lastCall![0]).toMatchObject({ acctType: 'KAStore' })
  screen.gotoItemPage(screen.currentNavigator, { id: 'b' })
  expect([screen.dotItem?.id, ...pages()]).toEqual(['b', 'html/kaStoreOffLine/kaStore.item.main'])
  expect(server.get).not.toHaveBeenCalled()
})
