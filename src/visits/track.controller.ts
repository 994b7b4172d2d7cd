import { showAlert } from '@/app/alert'
import type { PageData } from '@/app/state'
import { placeOfRow, type MapMarker, type MapView, type Place } from '@/platform/places'
import { http } from '@/services/http'
import { askPosition } from '@/services/position'
import type { VisitList } from './list.controller'
import type { Visit } from './records'

export interface TrackMap {
  mapTitle: string
  /** The list that the map was opened from: visits to come are marked, past ones are joined in their order. */
  isTrack: boolean
  view: MapView | undefined
  markers: MapMarker[]
  lines: Place[][]
  createMap(): Promise<void>
  /** Shows the day as it was planned, or as it went. */
  changeMap(track: 'planned' | 'made'): Promise<void>
}

/** Which day, and whose. */
export interface DayShown {
  status: string
  currentDate: string
  visitType: string
  security: string
  /** The team member's position. */
  postnId?: string
}

const PLANNED = '计划拜访轨迹'

/** The visits of a day on a map. */
export function visitMapRoadController(screen: TrackMap & VisitList & PageData<DayShown>): void {
  const { kind, pageData } = screen
  const { status, currentDate, visitType, security, postnId } = pageData
  const isTrack = status === 'visited'
  const { list } = postnId ? screen.visitRecordListPageInfo : screen.schedulePageInfo
  let visits: Visit[] = isTrack ? [...list].reverse() : [...list]
  let phone: Place | undefined
  let latest = 0

  function draw() {
    if (!phone) return
    const places = visits.flatMap((visit, i) => {
      const place = placeOfRow({ lng: visit.longitude, lat: visit.latitude })
      return place ? [{ ...place, label: visit.acctName ?? visit.dotName ?? '', number: `(地点${i + 1})` }] : []
    })
    const last = places.length - 1
    const signOf = (i: number) => (!isTrack ? 'pin' : i === 0 ? 'start' : i === last ? 'end' : 'pin')
    screen.markers = [{ ...phone, sign: 'me' }, ...places.map((place, i): MapMarker => ({ ...place, sign: signOf(i), isStop: true }))]
    screen.lines = isTrack && last > 0 ? [places] : []
    screen.view = { ...phone, zoom: 12 }
  }

  async function createMap() {
    const position = await askPosition('定位失败，请检查网络设置')
    if (!position) return
    phone = { lng: position.longitude, lat: position.latitude }
    draw()
  }

  async function changeMap(track: 'planned' | 'made') {
    const mine = ++latest
    if (kind.list.titledTracks) screen.mapTitle = track === 'made' ? '实际拜访轨迹' : PLANNED
    visits = []
    screen.markers = []
    screen.lines = []
    const filter = kind.list.tracks[track]
    const params = { currentDate, status: filter, visitType, ...(postnId && { postnId }), securityModel: security }
    const reply = await http.get<Visit[] | null>('/qz/visitRecords/queryAll', params).catch(() => undefined)
    if (mine !== latest) return
    if (!reply) return showAlert('系统错误!')
    if (!reply.success) return
    const rows = reply.result ?? []
    // Visits of one status come with the latest first.
    visits = filter ? rows.reverse() : rows
    if (visits.length) await createMap()
    else if (phone) screen.view = { ...phone, zoom: 14 }
  }

  Object.assign(screen, {
    isTrack,
    view: undefined,
    markers: [],
    lines: [],
    createMap,
    changeMap,
    ...(kind.list.titledTracks && { mapTitle: PLANNED }),
  })
  void createMap()
}
