import { agreed, showAlert } from '@/app/alert'
import { ROOT } from '@/app/config'
import { oneAtATime } from '@/app/guard'
import { isEmpty } from '@/app/helpers'
import type { PageStack } from '@/app/stack'
import { root } from '@/app/state'
import { openOutside } from '@/platform/browser'
import { GPS } from '@/platform/datum'
import { readFix, type FixOutcome } from '@/platform/position'
import type { Account } from './account'
import { addressAt, noAddress, type Address } from './geocoder'
import { withParams } from './http'
import { hideWaitModal, showWaitModal } from './waitMask'

/** The area in which a map of a list's records starts. */
export interface MapsInfo {
  country: string
  province: string
  city: string
  district: string
  lng: number
  lat: number
}

/** Where the phone was found last, with its address. */
interface PhonePlace {
  tempLng: number
  tempLat: number
  locateAddr: string
}

/** What the position screen of an account calls on the screens below it. */
export interface PlaceOpener {
  /** Takes the account's page away and loads its list anew: a proposed position was sent. */
  backToList?(): void
  /** Saves a new account with the position that it was given, and takes the position screen away once that is done. */
  saveNewDot?(): void
}

declare module '@/app/state' {
  interface Shared {
    /** The account whose place the position screen shows: the very record of the screen that opened it. */
    currentSelectAccntItem: Account
    myLocationInfo: PhonePlace
    currentMapsInfo: MapsInfo
    /** The stack that the open map screen lies on. */
    mapNavigator: PageStack
  }
}

/** Where the phone is: degrees in BD-09, like every position of the app, and the address there. */
export interface Position extends Address {
  latitude: number
  longitude: number
}

export type PositionOutcome =
  | { state: 'found'; position: Position }
  /** The user does not share the position. */
  | { state: 'refused' }
  /** There is no position service, or it found nothing. */
  | { state: 'unavailable' }

/**
 * Asks for the phone's position, anew at every call. It never fails; without a geocoder, or when that
 * does not answer, the texts of the address are empty.
 */
export async function queryLocationByPosition(): Promise<PositionOutcome> {
  const { testPosition } = ROOT.SETTINGS
  // A desk has no position worth the name: where one is set for the demo, nobody is asked.
  const outcome: FixOutcome =
    testPosition && ROOT.CLIENT_TYPE === 'web' ? { state: 'unavailable' } : await readFix()
  if (outcome.state === 'refused') return outcome
  if (outcome.state === 'found') {
    const { lat, lon } = GPS.GPSToBaidu(outcome.fix.latitude, outcome.fix.longitude)
    return found(lat, lon)
  }
  return testPosition ? found(testPosition.lat, testPosition.lng) : outcome
}

async function found(latitude: number, longitude: number): Promise<PositionOutcome> {
  const address = (await addressAt({ lat: latitude, lng: longitude })) ?? noAddress()
  return { state: 'found', position: { latitude, longitude, ...address } }
}

/** The position for the next step of a screen. Without one the user is told `failed`. */
export async function askPosition(failed: string): Promise<Position | undefined> {
  showWaitModal()
  const outcome = await queryLocationByPosition()
  hideWaitModal()
  if (outcome.state === 'found') return outcome.position
  showAlert(failed)
  return undefined
}

/** The phone's place as accounts take it over. An address is required of them, so its degrees stand in where none is known. */
export const phonePlace = ({ longitude, latitude, addr }: Position): PhonePlace => ({
  tempLng: longitude,
  tempLat: latitude,
  locateAddr: addr || `${longitude.toFixed(6)},${latitude.toFixed(6)}`,
})

/** Opens the place of an account; the phone's own is told through `myLocationInfo` before. */
function goToMap(acctItem: Account, nav: PageStack): void {
  Object.assign(root, { currentSelectAccntItem: acctItem, mapNavigator: nav })
  nav.pushPage('html/map/location.baidu.maps', { acctItem })
}

/** Finds the phone and opens the place of an account. The screens below offer what `PlaceOpener` names. */
export const openAccountMap = oneAtATime(async (acctItem: Account, nav: PageStack) => {
  const position = await askPosition('获取位置信息失败')
  if (!position) return
  root.myLocationInfo = phonePlace(position)
  goToMap(acctItem, nav)
})

/** Opens the map of a list's records. */
function goToListMap(mapsInfo: MapsInfo, nav: PageStack): void {
  Object.assign(root, { currentMapsInfo: mapsInfo, mapNavigator: nav })
  nav.pushPage('html/map/list.baidu.maps')
}

/** Opens the map of a list's records around the phone. */
export const openListMap = oneAtATime(async (nav: PageStack) => {
  const position = await askPosition('获取当前位置信息失败')
  if (!position) return
  const { country, province, city, district, latitude: lat, longitude: lng } = position
  // Without one no place could be chosen on the map.
  goToListMap({ country: country || '中国', province, city, district, lat, lng }, nav)
})

interface Destination {
  lng: number | string
  lat: number | string
  name: string
}

/** Opens walking directions from the phone to the destination. */
export async function goToNavigation({ lng, lat, name }: Destination): Promise<void> {
  const { directions } = ROOT.SETTINGS
  if (!directions) return showAlert('未配置导航服务')
  if (isEmpty(lng) || isEmpty(lat)) return showAlert('目的地没有位置信息')
  const position = await askPosition('获取位置信息失败')
  if (!position) return
  const { latitude, longitude, province } = position
  const address = withParams(`${directions}/direction`, {
    origin: `latlng:${latitude},${longitude}|name:我的位置`,
    destination: `latlng:${lat},${lng}|name:${name}`,
    mode: 'walking',
    region: province,
    output: 'html',
    src: ROOT.APP_ID,
  })
  const open = () => openOutside(new URL(address, location.href).href)
  // A browser opens pages only shortly after a tap, and the position can take longer. Not every one tells beforehand.
  if (navigator.userActivation?.isActive !== false && open()) return
  if (await agreed('已取得当前位置，现在打开导航？', '导航', ['取消', '打开导航'])) open()
}
