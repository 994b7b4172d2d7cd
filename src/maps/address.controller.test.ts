/*
 * Checks which map apps a tap offers and which link it opens, per kind of client. A global phone
 * object says which apps are installed and records what is opened, and the geocoder is mocked, so
 * no map app or network is needed. The helper show opens the screen and waits until the answers
 * are in, since a tap offers just the apps found so far.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { ROOT } from '@/app/config'
import { dialogs } from '@/platform/dialogs'
import { open, reply, said, settled } from '@/test.kit'
import { mapController, type AddressMap, type AddressOpener } from './address.controller'

const placeOf = vi.hoisted(() => vi.fn())
vi.mock('@/services/geocoder', () => ({ placeOf }))
const opened = vi.fn()
afterEach(() => vi.unstubAllGlobals())

async function show(client: typeof ROOT.CLIENT_TYPE, installed: string[]) {
  ROOT.CLIENT_TYPE = client
  opened.mockClear()
  placeOf.mockResolvedValue({ lng: 118.7, lat: 32.1 })
  vi.stubGlobal('phone', { hasApp: async (id: string) => installed.includes(id), openApp: opened })
  const screen = open<AddressMap & AddressOpener>(mapController, { accntItem: { city: '南京市', address: 'A&B路1号' } })
  await settled()
  return screen
}

/**
 * City and address joined in the controller's order, then encoded: the & becomes %26 and can't
 * split the link's query.
 */
const ADDRESS = encodeURIComponent('南京市A&B路1号')

test.each([
  ['android', 'com.autonavi.minimap', `androidamap://keywordNavi?sourceApplication=PexaCRM&keyword=${ADDRESS}&style=2`],
  ['iphone', 'baidumap://', `baidumap://map/geocoder?address=${ADDRESS}&src=QUOR|PexaCRM`],
] as const)('%s: the only app opens at once', async (client, app, link) => {
  const screen = await show(client, [app])
  screen.showMapApp()
  expect(opened).toHaveBeenCalledExactlyOnceWith(link)
})

test('of two apps the user chooses one', async () => {
  const screen = await show('ipad', ['iosamap://', 'baidumap://'])
  screen.showMapApp()
  expect(dialogs.at(-1)!.buttons).toEqual(['百度地图', '高德地图', '取消'])
  // Cancelling must open nothing, and the sheet can be opened again afterwards.
  reply('取消')
  await settled()
  expect(opened).not.toHaveBeenCalled()
  screen.showMapApp()
  reply('高德地图')
  await settled()
  expect(opened).toHaveBeenCalledExactlyOnceWith(`iosamap://poi?sourceApplication=PexaCRM&name=${ADDRESS}&dev=0`)
})

// android has a list of apps but none installed, weixin has no list; both end in the same message.
test.each(['android', 'weixin'] as const)('%s without such an app, and an address without a place: both are told', async (client) => {
  const screen = await show(client, [])
  screen.showMapApp()
  expect([said(), opened.mock.calls]).toEqual([['请安装百度或高德地图后再使用此功能'], []])
  placeOf.mockResolvedValue(null)
  open<AddressMap & AddressOpener>(mapController, { accntItem: {} })
  await settled()
  expect(said().at(-1)).toBe('您选择地址没有解析到结果!')
})
