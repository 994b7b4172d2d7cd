import { showAlert } from '@/app/alert'
import { isEmpty } from '@/app/helpers'
import { root } from '@/app/state'
import { placeOfRow, type MapCircle, type MapMarker, type MapMove, type MapView, type Place } from '@/platform/places'
import { queryNextPageInfo, queryInto, type PageInfo } from '@/services/page'
import { askPosition } from '@/services/position'

/** A row that has its place on the map. */
export interface NearRow {
  id: string
  acctName: string
  lng?: number | string
  lat?: number | string
}

/** What the screen of a map of nearby outlets brings along. */
interface NearbyList<Row extends NearRow> {
  dotPageInfo: PageInfo<Row>
  /** The filters of its query, beside place and radius. */
  nearbyParams(): Record<string, unknown>
}

export interface NearbyMap<Row extends NearRow> extends NearbyList<Row> {
  /** The id of the marked outlet, and the outlet itself. */
  pickMaping: string
  selectDot: Row | undefined
  /** The phone, or the place where the search began. */
  positionInfo: Place
  view: MapView
  markers: MapMarker[]
  circles: MapCircle[]

  /** Shows the map around the place of the search and asks for the outlets there. */
  initMap(): void
  initData(): void
  searchMore(): void
  moved(move: MapMove): void
  zoomed(move: MapMove): void
  getCurrentLocation(): Promise<void>
  click(row: Row): void
  /** The marked outlet, when it is still among those listed; otherwise the user is told to choose. */
  chosen(): Row | undefined
}

/** The scale of the map at the levels 1 to 19. */
const countZoom = [10000, 5000, 2000, 1000, 500, 200, 100, 50, 25, 20, 10, 5, 2, 1, 0.5, 0.2, 0.1, 0.05, 0.02]

/** The search radius at a level of the map. */
export const radiusAt = (zoom: number): number => (countZoom[zoom - 1] ?? 0.5) * 4

export const MIN_ZOOM = 12
export const MAX_ZOOM = 19
const FIRST_ZOOM = 15

/** Outlets around a place, on a map and in a list: whoever moves the map searches there. */
export function nearbyMap<Row extends NearRow>(screen: NearbyMap<Row>): void {
  const query = () => root.queryDotParams
  const searchAt = ({ lng, lat }: Place) => Object.assign(query(), { myLongitude: lng, myLatitude: lat })
  const rows = () => screen.dotPageInfo.list as Row[]

  const addMyMarker = (place: Place) => {
    screen.positionInfo = place
    screen.circles = [{ ...place, radius: 100 }]
    addMarkers()
  }
  const addMarkers = () => {
    const outlets = rows().flatMap((row): MapMarker[] => {
      const place = placeOfRow(row)
      const isChosen = row.id === screen.pickMaping
      return place ? [{ ...place, label: row.acctName, sign: isChosen ? 'chosen' : 'pin', onTop: isChosen }] : []
    })
    screen.markers = [{ ...screen.positionInfo, sign: 'me' }, ...outlets]
  }

  screen.pickMaping = ''
  screen.selectDot = undefined
  screen.initMap = () => {
    const { myLongitude, myLatitude } = query()
    const place = { lng: Number(myLongitude), lat: Number(myLatitude) }
    query().distance = radiusAt(FIRST_ZOOM)
    screen.view = { ...place, zoom: FIRST_ZOOM }
    addMyMarker(place)
    screen.initData()
  }
  screen.initData = () => {
    const { myLongitude, myLatitude, distance } = query()
    const state = screen.dotPageInfo
    state.params = {
      ...screen.nearbyParams(), myLongitude, myLatitude, distance: isEmpty(distance) ? 2 : distance,
    }
    queryInto(screen, 'dotPageInfo', state as PageInfo<Row>, addMarkers)
  }
  screen.searchMore = () => {
    screen.dotPageInfo = queryNextPageInfo(screen.dotPageInfo as PageInfo<Row>, addMarkers)
  }
  screen.moved = ({ centre }) => {
    searchAt(centre)
    screen.initData()
  }
  screen.zoomed = ({ centre, zoom }) => {
    searchAt(centre)
    query().distance = radiusAt(zoom)
    screen.initData()
  }
  screen.getCurrentLocation = async () => {
    const position = await askPosition('获取位置信息失败')
    if (!position) return
    const { longitude: lng, latitude: lat } = position
    searchAt({ lng, lat })
    addMyMarker({ lng, lat })
    screen.view = { lng, lat }
    screen.initData()
  }
  screen.click = (row) => {
    screen.selectDot = row
    screen.pickMaping = row.id
    addMarkers()
  }
  screen.chosen = () => {
    const row = rows().find(({ id }) => id === screen.pickMaping)
    if (!row) showAlert('请选择您所需要的数据.')
    return row
  }
}
