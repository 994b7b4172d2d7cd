/*
 * Shows an account's address on a map and hands it to a map app on the phone. On opening, the
 * controller asks for the installed apps and for the address's coordinates side by side; the map
 * stays without view and markers until the coordinates come. showMapApp needs no coordinates, for
 * it passes the address as text.
 */
import { openActionSheet, showAlert } from '@/app/alert'
import { ROOT } from '@/app/config'
import type { MapMarker, MapView } from '@/platform/places'
import { hasApp, openApp } from '@/platform/otherApps'
import type { Account } from '@/services/account'
import { placeOf } from '@/services/geocoder'
import { hideWaitModal, showWaitModal } from '@/services/waitMask'

/** The record whose address is shown, as the screen below names it. */
export interface AddressOpener {
  accntItem: Pick<Account, 'province' | 'city' | 'district' | 'address'>
}

export interface AddressMap {
  view: MapView | undefined
  markers: MapMarker[]
  /** Lets an app on the phone lead to the address. */
  showMapApp(): void
}

interface MapApp {
  name: string
  /** By which the phone knows it. */
  id: string
  link(address: string): string
}

const ANDROID: MapApp[] = [
  { name: '百度地图', id: 'com.baidu.BaiduMap', link: (address) => `bdapp://map/geocoder?address=${address}&src=QUOR|PexaCRM` },
  { name: '高德地图', id: 'com.autonavi.minimap', link: (address) => `androidamap://keywordNavi?sourceApplication=PexaCRM&keyword=${address}&style=2` },
]
const IOS: MapApp[] = [
  { name: '百度地图', id: 'baidumap://', link: (address) => `baidumap://map/geocoder?address=${address}&src=QUOR|PexaCRM` },
  { name: '高德地图', id: 'iosamap://', link: (address) => `iosamap://poi?sourceApplication=PexaCRM&name=${address}&dev=0` },
]
/**
 * A client without an entry here, such as weixin, gets an empty list and so the message to install
 * an app.
 */
const APPS: Partial<Record<typeof ROOT.CLIENT_TYPE, MapApp[]>> = { android: ANDROID, iphone: IOS, ipad: IOS }

export function mapController(screen: AddressMap & AddressOpener): void {
  const { province = '', city = '', district = '', address = '' } = screen.accntItem
  const whole = province + city + district + address
  const known = APPS[ROOT.CLIENT_TYPE] ?? []
  const found = new Set<MapApp>()
  for (const app of known) void hasApp(app.id).then((isThere) => isThere && found.add(app))

  screen.view = undefined
  screen.markers = []
  screen.showMapApp = () => {
    // Filtering known keeps the listed order, whichever answer came first.
    const apps = known.filter((app) => found.has(app))
    // Encoded because an & in the address would otherwise end the parameter.
    const open = (app: MapApp) => openApp(app.link(encodeURIComponent(whole)))
    // A single app opens without asking; a choice whose index has no app opens nothing.
    if (apps.length > 1) return openActionSheet('请选择导航方式', apps.map(({ name }) => name), (index) => apps[index] && open(apps[index]))
    if (apps[0]) open(apps[0])
    else showAlert('请安装百度或高德地图后再使用此功能')
  }

  showWaitModal()
  void placeOf(whole).then((place) => {
    // Before the check, so that the mask goes in both cases.
    hideWaitModal()
    if (!place) return showAlert('您选择地址没有解析到结果!')
    screen.view = { ...place, zoom: 15 }
    screen.markers = [place]
  })
}
