import { markRaw, watch } from 'vue'
import { showAlert } from '@/app/alert'
import { ROOT } from '@/app/config'
import { isEmpty } from '@/app/helpers'
import { createStack, type PageStack } from '@/app/stack'
import { root } from '@/app/state'
import { emptyBelow } from '@/pickers/areaFilter'
import { placeOfRow, type MapCircle, type MapMarker, type MapMove, type MapView, type Place } from '@/platform/places'
import { addressAt, placeOf } from '@/services/geocoder'
import type { Envelope } from '@/services/http'
import { askPosition, type MapsInfo } from '@/services/position'
import { runQuery } from '@/services/query'

interface Point {
  lng: number | string
  lat: number | string
  acctName?: string
}

interface DistrictCount {
  district: string
  districtNum: number
}

/** The server gives the numbers of a city by district, beside them the accounts where they are few; of a district these alone. */
interface MapList extends Envelope {
  total?: Point[] | null
  disNum?: DistrictCount[] | null
}

/** What the map reads from the list that opened it. */
export interface MappedList {
  security: string
  currentType: string
}

export interface ListMap {
  listMapNavigator: PageStack
  /** The area shown. `isBig`: its accounts are too many to be there at once. */
  mapsInfo: MapsInfo & { isBig: boolean }
  positionInfo: Place
  pointList: Point[]
  areaList: DistrictCount[]
  view: MapView
  markers: MapMarker[]
  circles: MapCircle[]
  /** The last question got no answer. */
  hasFailed: boolean
  queryAllList(): Promise<void>
  zoomed(move: MapMove): Promise<void>
  tapped(marker: MapMarker): void
  getCurrentLocation(): Promise<void>
}

const CITY_ZOOM = 10
const DISTRICT_ZOOM = 13
/** Up to here the map shows districts, closer the accounts. */
const THRESHOLD = 12
const FAILED = '请求失败,请稍后重试!'

/** The accounts of a list on the map: a city by its districts, a district by its accounts. */
export function listMapController(screen: ListMap & MappedList): void {
  const { lng, lat } = root.currentMapsInfo
  Object.assign(screen, {
    listMapNavigator: createStack(),
    mapsInfo: { ...root.currentMapsInfo, district: '', isBig: false },
    positionInfo: { lng, lat },
    pointList: [],
    areaList: [],
    view: { lng, lat, zoom: CITY_ZOOM },
    hasFailed: false,
  })
  const area = screen.mapsInfo
  const family = root.user.appId === 'corvel' ? '/qz/kaAccounts' : '/qz/accounts'
  /** The zoom before the user's next one. */
  let zoom = CITY_ZOOM
  let question = {}
  /** What the map shows now: places found for what it showed before come too late. */
  let shown = {}

  const draw = (records: MapMarker[]) => {
    screen.circles = [{ ...screen.positionInfo, radius: 100 }]
    screen.markers = markRaw([{ ...screen.positionInfo, sign: 'me' }, ...records])
  }
  const drawPoints = () => {
    shown = {}
    draw(screen.pointList.flatMap((row) => {
      const place = placeOfRow(row)
      return place ? [{ ...place, label: row.acctName ?? '' }] : []
    }))
  }
  const drawDistricts = async () => {
    const mine = (shown = {})
    draw([])
    const found = await Promise.all(
      screen.areaList.map(async ({ district, districtNum }): Promise<MapMarker | undefined> => {
        const place = await placeOf(area.city + district)
        return place ? { ...place, id: district, sign: 'area', label: `${district}:${districtNum}` } : undefined
      }),
    )
    if (mine !== shown) return
    const placed = found.filter((marker) => marker !== undefined)
    draw(placed)
    if (placed.length < found.length) showAlert('获取位置失败')
  }
  /** Moves the map to a city or district; where nobody knows its place, to one of its accounts. */
  const look = async (name: string, to: number) => {
    const mine = shown
    const centre = (await placeOf(name)) ?? placeOfRow(screen.pointList[0] ?? {})
    if (!centre || mine !== shown) return
    zoom = to
    screen.view = { ...centre, zoom: to }
  }

  screen.queryAllList = async () => {
    const { city, district } = area
    const mine = (question = {})
    screen.hasFailed = false
    const reply = await runQuery<unknown, MapList>({
      path: `${ROOT.IP}${family}/queryMapList`,
      params: { securityModel: screen.security, acctType: screen.currentType, city, district },
      refused: (reason) => reason || FAILED,
      failed: FAILED,
    })
    if (mine !== question) return
    screen.hasFailed = !reply
    if (!reply) return
    const { total, disNum } = reply
    screen.pointList = markRaw(total ?? [])
    screen.areaList = disNum ?? []
    area.isBig = !(total && disNum)
    if (disNum) {
      void drawDistricts()
      await look(city, CITY_ZOOM)
    } else {
      drawPoints()
      await look(city + district, DISTRICT_ZOOM)
    }
  }

  screen.zoomed = async ({ centre, zoom: now }) => {
    const [wasClose, isClose] = [zoom > THRESHOLD, now > THRESHOLD]
    zoom = now
    if (wasClose === isClose) return
    if (!isClose) {
      area.district = ''
      return screen.queryAllList()
    }
    if (!area.isBig) return drawPoints()
    const address = await addressAt(centre)
    // Meanwhile the user may have gone back, or chosen a district himself.
    if (zoom <= THRESHOLD || area.district) return
    if (address === null) return showAlert('获取位置信息失败')
    if (address?.city === area.city) area.district = address.district
  }
  screen.tapped = ({ id }) => {
    if (id) area.district = id
  }
  screen.getCurrentLocation = async () => {
    const position = await askPosition('获取位置信息失败')
    if (!position) return
    const here = { lng: position.longitude, lat: position.latitude }
    screen.positionInfo = here
    screen.view = here
    draw(screen.markers.slice(1))
  }

  emptyBelow(area)
  watch([() => area.province, () => area.city], () => (area.isBig = false))
  watch(() => area.city, (city) => city && screen.queryAllList())
  watch(() => area.district, (district) => district && screen.queryAllList())
  draw([])
  if (!isEmpty(area.city)) void screen.queryAllList()
}
