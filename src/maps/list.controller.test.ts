/*
 * Exercises the map of accounts against a fake server and a mocked geocoder. The answer decides
 * the course: with district counts alone the map shows a marker for each district it can place and
 * asks again for a chosen one; when accounts come along, zooming in shows them from that answer.
 * Changes of mapsInfo, taps and zooms drive the screen, and the tests compare markers, view and
 * sent requests after settled has let the answers in.
 */
import { nextTick } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { root } from '@/app/state'
import type { Place } from '@/platform/places'
import { ok, open, refused, said, server, settled } from '@/test.kit'
import { listMapController, type ListMap, type MappedList } from './list.controller'

const geocoder = vi.hoisted(() => ({
  placeOf: vi.fn<(name: string) => Promise<Place | null | undefined>>(),
  addressAt: vi.fn<(place: Place) => Promise<object | null | undefined>>(),
}))
vi.mock('@/services/geocoder', async (load) => ({ ...(await load<object>()), ...geocoder }))

const PLACES: Record<string, Place> = {
  南京市: { lng: 118.8, lat: 32 }, 南京市鼓楼区: { lng: 118.77, lat: 32.07 }, 南京市玄武区: { lng: 118.8, lat: 32.05 }, 苏州市: { lng: 120.6, lat: 31.3 },
}
/**
 * The second account has no coordinates and must never get a marker.
 */
const total = [{ lng: 118.7, lat: 32.1, acctName: '好邻居' }, { lng: '', lat: '', acctName: '没有位置' }]
const disNum = [{ district: '鼓楼区', districtNum: 12 }, { district: '玄武区', districtNum: 3 }]
const few = ok(null, { total, disNum })
const many = ok(null, { disNum })
const ofDistrict = ok(null, { total, disNum: null })

const CENTRE = { lng: 118.79, lat: 32.06 }
const zoom = (to: number) => screen.zoomed({ centre: CENTRE, zoom: to })
const labels = () => screen.markers.flatMap(({ label }) => label ?? [])
/**
 * City and district run together, so a request for the whole city reads as the bare city name.
 */
const asked = () => server.sentTo('queryMapList').map(({ city, district }) => `${city}${district}`)

let screen: ListMap
const show = async () => {
  screen = open<ListMap & MappedList>(listMapController, { security: 'subOrg', currentType: 'Store' })
  await settled()
}
beforeEach(() => {
  vi.clearAllMocks()
  geocoder.placeOf.mockImplementation(async (name) => PLACES[name] ?? null)
  geocoder.addressAt.mockResolvedValue({ city: '南京市', district: '玄武区' })
  // The phone stands away from the city's own place and in a district, so the first test can tell
  // that the view comes from the geocoder and that the district isn't sent.
  root.currentMapsInfo = { country: '中国', province: '江苏省', city: '南京市', district: '鼓楼区', lng: 118.5, lat: 32.5 }
  server.answers.queryMapList = ({ district }) => (district ? ofDistrict : many)
})

test.each([['qz', '/qz/accounts'], ['corvel', '/qz/kaAccounts']])('%s: the city is shown by its districts', async (appId, family) => {
  root.user.appId = appId
  await show()
  expect(server.urls.at(-1)).toContain(`${family}/queryMapList`)
  expect(server.sentTo('queryMapList')).toEqual([{ securityModel: 'subOrg', acctType: 'Store', city: '南京市', district: '' }])
  expect(labels()).toEqual(['鼓楼区:12', '玄武区:3'])
  expect(screen.view).toEqual({ ...PLACES.南京市, zoom: 10 })
})

test('many accounts: a district comes by a tap, or by zooming in on it, and goes by zooming out', async () => {
  await show()
  expect(screen.mapsInfo.isBig).toBe(true)
  screen.tapped(screen.markers.find(({ id }) => id === '鼓楼区')!)
  await settled()
  expect(labels()).toEqual(['好邻居'])
  expect(screen.view).toEqual({ ...PLACES.南京市鼓楼区, zoom: 13 })

  // 14 keeps the district, 12 drops it and asks for the city again; 13 then takes the district in
  // which the geocoder puts the map's middle, which is 玄武区 and not the tapped one.
  await zoom(14)
  await zoom(12)
  await settled()
  expect([screen.mapsInfo.district, labels().length]).toEqual(['', 2])
  await zoom(13)
  await settled()
  expect(screen.mapsInfo.district).toBe('玄武区')
  expect(asked()).toEqual(['南京市', '南京市鼓楼区', '南京市', '南京市玄武区'])
})

test('few accounts are there without asking when the user zooms in', async () => {
  server.answers.queryMapList = few
  await show()
  await zoom(13)
  expect([screen.mapsInfo.isBig, labels()]).toEqual([false, ['好邻居']])
  await zoom(11)
  await settled()
  // Zooming in sent nothing; the second request comes from zooming out.
  expect([labels().length, ...asked()]).toEqual([2, '南京市', '南京市'])
})

// Another city, no district, or undefined leaves the choice silently; null is the failure that
// gets a message.
test.each([
  [{ city: '扬州市', district: '广陵区' }, []],
  [{ city: '南京市', district: '' }, []],
  [undefined, []],
  [null, ['获取位置信息失败']],
])('the middle of the map lies in %o: the city stays', async (address, texts) => {
  await show()
  geocoder.addressAt.mockResolvedValue(address)
  await zoom(13)
  await settled()
  expect([screen.mapsInfo.district, said()]).toEqual(['', texts])
})

test('another province asks for nothing until a city is chosen', async () => {
  await show()
  screen.mapsInfo.district = '鼓楼区'
  await settled()
  screen.mapsInfo.province = '浙江省'
  // The change of province empties the dependent fields by the next tick; a request with an empty
  // city would show up in asked below.
  await nextTick()
  expect(screen.mapsInfo).toMatchObject({ city: '', district: '', isBig: false })
  screen.mapsInfo.city = '苏州市'
  await settled()
  expect(asked()).toEqual(['南京市', '南京市鼓楼区', '苏州市'])
})

test('the answer for an earlier city, and places found for it, come too late', async () => {
  // Kept outside so that the test decides when the first city's answer arrives, here after 苏州市 has
  // been shown.
  let answer = (_reply: typeof many) => {}
  server.answers.queryMapList = ({ city }) => (city === '南京市' ? new Promise((resolve) => (answer = resolve)) : ok(null, { total: [], disNum: [] }))
  await show()
  screen.mapsInfo.city = '苏州市'
  await settled()
  answer(many)
  await settled()
  expect([labels(), screen.view]).toEqual([[], { ...PLACES.苏州市, zoom: 10 }])

  let found = (_place: Place) => {}
  // Now places wait while the server answers at once; the account of the district must stand
  // without district counts beside it.
  geocoder.placeOf.mockImplementation(() => new Promise((resolve) => (found = resolve)))
  server.answers.queryMapList = ({ district }) => (district ? ofDistrict : many)
  screen.mapsInfo.city = '南京市'
  await settled()
  screen.mapsInfo.district = '鼓楼区'
  await settled()
  found(CENTRE)
  await settled()
  expect(labels()).toEqual(['好邻居'])
})

test('a district that nobody can place is told once; the others are drawn', async () => {
  // CENTRE also serves for the city itself, so just this one district fails.
  geocoder.placeOf.mockImplementation(async (name) => (name === '南京市鼓楼区' ? null : CENTRE))
  await show()
  expect([labels(), said()]).toEqual([['玄武区:3'], ['获取位置失败']])
})

test('a refused question leaves the map and can be asked again; an answer without lists empties it', async () => {
  await show()
  server.answers.queryMapList = refused('没有权限')
  screen.mapsInfo.district = '鼓楼区'
  await settled()
  // The two district markers stay from the first answer.
  expect([said(), screen.hasFailed, labels().length]).toEqual([['没有权限'], true, 2])
  server.answers.queryMapList = ok()
  await screen.queryAllList()
  expect([screen.hasFailed, labels()]).toEqual([false, []])
})
