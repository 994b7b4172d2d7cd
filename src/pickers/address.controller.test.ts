import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { on } from '@/app/events'
import { createStack, type PageStack } from '@/app/stack'
import { layer, root, type PageData } from '@/app/state'
import { setItem } from '@/platform/storage'
import type { Region } from '@/services/lov'
import type { PositionOutcome } from '@/services/position'
import {
  addressFilterController, areaText, keepRecent, lovPickOneController, OPEN, placesOf, type AddressFilter, type AddressPick, type Area,
} from './address.controller'
import type { AddressQuestion } from './lovPick'

const told = vi.hoisted(() => ({ showAlert: vi.fn(), ask: vi.fn<() => Promise<number>>(), locate: vi.fn<() => Promise<PositionOutcome>>() }))
vi.mock('@/app/alert', async (load) => ({ ...(await load<object>()), showAlert: told.showAlert }))
vi.mock('@/platform/dialogs', async (load) => ({ ...(await load<object>()), ask: told.ask }))
vi.mock('@/services/position', () => ({ queryLocationByPosition: told.locate }))

const place = (t: Region['t'], n: string, p: string): Region => ({ t, n, p })
const area = (province: string, city = 'c', county = 'd'): Area => ({ province, city, county })
const stored = () => JSON.parse(localStorage.getItem('Quor_LastSelectArea_json_string') ?? 'null') as Area[] | null

let stack: PageStack
beforeEach(() => {
  vi.clearAllMocks()
  told.locate.mockResolvedValue({ state: 'unavailable' })
  stack = createStack()
  stack.pushPath('page')
  Object.assign(root, {
    pickNavigator: stack,
    curFilterNavigtor: stack,
    lov_Province: [place('State', '江苏省', '中国'), place('State', '上海市', '中国')],
    lov_City: [place('City', '南京市', '江苏省'), place('City', '苏州市', '江苏省'), place('City', '上海市', '上海市')],
    lov_County: [place('County', '鼓楼区', '南京市'), place('County', '黄浦区', '上海市')],
  })
})

const FOUR = 'province,city,district,address'
function open(fields = FOUR) {
  const item: Record<string, string> = { address: '旧地址' }
  const screen = Object.assign(layer<AddressPick & PageData<AddressQuestion>>(root), { pageData: { record: item, fields: fields.split(',') } })
  effectScope(true).run(() => lovPickOneController(screen))
  return { screen, item }
}

test('a province with one city goes straight to its counties; the choice clears the street', () => {
  const { screen, item } = open()
  screen.choose('province', '江苏省')
  expect([areaText(screen.selectData), screen.unfolded.city]).toEqual(['江苏省', true])
  screen.choose('province', '上海市')
  expect([areaText(screen.selectData), screen.unfolded.county]).toEqual(['上海市/上海市', true])
  expect(placesOf('county', screen.selectData)).toEqual(['黄浦区'])
  screen.choose('county', '黄浦区')
  expect(item).toEqual({ province: '上海市', city: '上海市', district: '黄浦区', address: '' })
  expect(stack.pages).toHaveLength(0)
  expect(stored()).toEqual([{ province: '上海市', city: '上海市', county: '黄浦区' }])
})

const position = {
  latitude: 1, longitude: 2, addr: '', country: '中国', province: '江苏省', city: '南京市', district: '鼓楼区', street: '中山北路',
  pois: [{ addr: '湖南路1号' }],
}
test.each<[string, fields: string, answer: number, address: string | undefined, pages: number]>([
  ['a place nearby', FOUR, 1, '湖南路1号', 0],
  ['none of the places', FOUR, 2, '', 0],
  ['no field for the street', 'province,city,district', 0, '旧地址', 1],
])('the current position with %s', async (_what, fields, answer, address, pages) => {
  told.locate.mockResolvedValue({ state: 'found', position })
  told.ask.mockResolvedValue(answer)
  const { screen, item } = open(fields)
  await vi.waitFor(() => expect(screen.currentData).toBeDefined())
  await screen.choosePosition()
  expect(item).toEqual({ province: '江苏省', city: '南京市', district: '鼓楼区', address })
  expect(stack.pages).toHaveLength(pages)
  expect(told.showAlert.mock.calls.flat()).toEqual(pages ? ['缺少必须的参数！'] : [])
})

test('without a position its row does nothing', async () => {
  const { screen, item } = open()
  await screen.choosePosition()
  expect(item).toEqual({ address: '旧地址' })
})

const FIVE = ['1', '2', '3', '4'].map((name) => area(name))
test.each<[chosen: string, kept: string[] | null]>([
  ['9', ['9', '1', '2', '3']],
  ['2', null],
  ['4', ['4', '1', '2', '3']],
])('of the areas 1 to 4, choosing %s stores %j', (chosen, kept) => {
  keepRecent(FIVE, area(chosen))
  expect(stored()?.map(({ province }) => province) ?? null).toEqual(kept)
})

test('unreadable recent areas are dropped', () => {
  setItem('Quor_LastSelectArea_json_string', '{')
  expect(open().screen.recent).toEqual([])
  expect(localStorage.getItem('Quor_LastSelectArea_json_string')).toBeNull()
})

test('the filter sends what was chosen, the rest empty, and nothing before a choice', () => {
  const sent: Area[] = []
  on('executeAddrFilter', (payload) => sent.push(payload))
  const screen = layer<AddressFilter>(root)
  addressFilterController(screen, vi.fn())
  expect(screen.selectData.city).toBe(OPEN)
  screen.confirm()
  expect(told.showAlert).toHaveBeenCalledWith('请选择地址!')
  screen.choose('province', '江苏省')
  expect(screen.offered).toBe('city')
  screen.confirm()
  expect(sent).toEqual([{ province: '江苏省', city: '', county: '' }])
  expect(stack.pages).toHaveLength(0)
})
