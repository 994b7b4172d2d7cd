/*
 * Drives a map demonstration on one screen object: suggestions for two inputs, tours over fixed
 * places, and a restaurant search around a point. The drawing tasks share the screen's markers,
 * circles and lines, so starting one clears them and takes a new drawing token; a task that comes
 * back from waiting with an old token stops without drawing. The electronic fence switch decides
 * whether a tap moves the search point.
 */
import { showAlert } from '@/app/alert'
import type { MapCircle, MapLine, MapMarker, MapView, Place } from '@/platform/places'
import { drive, findPlaces, type FoundPlace } from '@/services/geocoder'
import { askPosition } from '@/services/position'
import { curveThrough } from './curve'

export type PlaceInput = 'startId' | 'endId'

interface MapDemo {
  view: MapView
  markers: MapMarker[]
  circles: MapCircle[]
  lines: MapLine[]
  inputs: Record<PlaceInput, string>
  /** The input that suggestions are offered for. */
  current: PlaceInput | undefined
  suggestions: FoundPlace[]
  electronicFence: { title: string; isStart: boolean }
  /** Offers suggestions for what stands in the input. */
  autocomplete(input: PlaceInput): Promise<void>
  choose(suggestion: FoundPlace): Promise<void>
  drivingRoutes(): Promise<void>
  toggleSearch(): void
  tapped(place: Place): void
  locate(): Promise<void>
}

const PLACES: Place[] = [
  { lng: 118.7764, lat: 32.0723 }, { lng: 118.7853, lat: 32.0611 }, { lng: 118.8043, lat: 32.0546 },
  { lng: 118.8010, lat: 32.0250 }, { lng: 118.7690, lat: 32.0372 }, { lng: 118.7380, lat: 32.0090 },
]
/** The order of each tour, with the colour and opacity of its roads. */
const TOURS = [
  { order: [0, 1, 2, 3, 4, 5], colour: '#0000ff', opacity: 0.5 },
  { order: [0, 3, 1, 4, 2, 5], colour: '#00005f', opacity: 0.75 },
]
/**
 * The title names what the next tap does, so the running fence carries the text for switching it
 * off.
 */
const FENCE = { on: { title: '关闭电子围栏', isStart: true }, off: { title: '开启电子围栏', isStart: false } }
const RADIUS = 1000
/** How close the map comes to what was chosen. */
const ZOOMS: Record<PlaceInput, number> = { startId: 12, endId: 10 }

export const textOf = ({ province, city, district, street, title }: FoundPlace): string => province + city + district + street + title

/** Shows what the map can do: suggestions, routes, and a search around a point. */
export function baiduMapsController(screen: MapDemo): void {
  const chosen: Partial<Record<PlaceInput, Place>> = {}
  let point = PLACES[0]!
  /** What was asked for before the map was cleared comes too late. */
  let drawing = {}

  const clear = () => {
    // Only identity counts: two empty objects are never equal, so every older token is outdated
    // from here on.
    drawing = {}
    Object.assign(screen, { markers: [], circles: [], lines: [] })
    return drawing
  }
  const label = (at: number): MapMarker => ({ ...PLACES[at]!, label: `地点${at}` })

  const drawTour = async ({ order, colour, opacity }: (typeof TOURS)[number], mine: object) => {
    // slice(1) shifts the index, so order[i] is the place before to: 0, 3, 1 gives the legs 0→3
    // and 3→1. All legs are asked for at once.
    const legs = await Promise.all(order.slice(1).map((to, i) => drive(PLACES[order[i]!]!, PLACES[to]!)))
    // False also ends the loop in drivingRoutes, so an outdated tour doesn't start the next.
    if (mine !== drawing) return false
    for (const route of legs.flatMap((routes) => routes ?? [])) {
      if (route.distance <= 0) continue
      const look = route.isDriving ? { colour, opacity, weight: 6 } : { colour: '#30a208', opacity: 0.75, weight: 4 }
      screen.lines = [...screen.lines, { places: route.path, ...look }]
    }
    const ends: MapMarker[] = [
      ...(legs[0] ? [{ ...label(order[0]!), sign: 'start' as const, onTop: true }] : []),
      ...(legs.at(-1) ? [{ ...label(order.at(-1)!), sign: 'end' as const, onTop: true }] : []),
    ]
    // Labels serve as identity: 地点0 and 地点5 are replaced by their start and end signs rather than
    // marked twice.
    screen.markers = [...screen.markers.filter((one) => !ends.some((end) => end.label === one.label)), ...ends]
    // Without an answer for the last leg the view stays and the next tour isn't begun; legs
    // already answered remain drawn.
    if (!legs.at(-1)) return false
    screen.view = { fit: screen.lines.flatMap(({ places }) => places) }
    return true
  }

  const localSearch = async () => {
    const mine = clear()
    // Fixes the point for this search, as a tap may change it while the answer is awaited.
    const centre = point
    screen.view = { ...centre, zoom: 14 }
    screen.circles = [{ ...centre, radius: RADIUS }]
    const found = await findPlaces('餐馆', { place: centre, radius: RADIUS })
    if (mine !== drawing) return
    screen.markers = (found ?? []).map(({ lng, lat, title }) => ({ lng, lat, label: title }))
    // None found shows 0; only a failed search gets the text.
    showAlert(found ? found.length : '搜索失败，请稍后重试')
  }

  Object.assign(screen, {
    view: { ...point, zoom: 15 }, markers: [], circles: [], lines: [],
    inputs: { startId: '百度', endId: '百度' }, current: undefined, suggestions: [], electronicFence: FENCE.off,
  })
  screen.autocomplete = async (input) => {
    screen.current = input
    const text = screen.inputs[input]
    const found = (await findPlaces(text)) ?? []
    // The answer counts only while the same input is active with the same text; choose resets
    // current, so a late list can't reappear.
    if (screen.current === input && screen.inputs[input] === text) screen.suggestions = found
  }
  screen.choose = async (suggestion) => {
    const input = screen.current
    if (!input) return
    const text = textOf(suggestion)
    screen.inputs[input] = text
    screen.current = undefined
    screen.suggestions = []
    const mine = clear()
    const drawChosen = () => (screen.markers = Object.values(chosen))
    // Clearing took the pins away; those known so far return before the new place is looked up.
    drawChosen()
    const place = (await findPlaces(text))?.[0]
    if (!place || mine !== drawing) return
    chosen[input] = { lng: place.lng, lat: place.lat }
    screen.view = { ...chosen[input], zoom: ZOOMS[input] }
    drawChosen()
  }
  screen.drivingRoutes = async () => {
    const mine = clear()
    screen.markers = PLACES.map((_, at) => label(at))
    screen.lines = [
      { places: PLACES, opacity: 0.75 },
      { places: curveThrough(PLACES), colour: '#0000ff', opacity: 0.75 },
    ]
    screen.view = { fit: PLACES }
    // One tour after the other, as both change the same lines and markers.
    for (const tour of TOURS) if (!(await drawTour(tour, mine))) return
  }
  screen.toggleSearch = () => {
    const { isStart } = screen.electronicFence
    screen.electronicFence = isStart ? FENCE.off : FENCE.on
    if (isStart) clear()
    else void localSearch()
  }
  screen.tapped = (place) => {
    if (!screen.electronicFence.isStart) return
    point = place
    void localSearch()
  }
  screen.locate = async () => {
    const position = await askPosition('获取位置信息失败')
    if (!position) return
    const here = { lng: position.longitude, lat: position.latitude }
    screen.view = here
    // Added beside the search circle; the next clear takes it away.
    screen.circles = [...screen.circles, { ...here, radius: 50 }]
    showAlert(`当前定位地址为：${position.addr}`)
  }
}
