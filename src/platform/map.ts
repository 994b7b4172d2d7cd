import {
  circle, control, CRS, divIcon, GridLayer, latLng, latLngBounds, layerGroup, map, marker, polyline, Projection, tileLayer,
  type CRS as Crs, type LatLng, type LatLngBounds, type Point,
} from 'leaflet'
import 'leaflet/dist/leaflet.css'
import { GPS } from './datum'
import { cluster, type MapCircle, type MapLine, type MapMarker, type MapMove, type MapView, type MarkerSign, type Place } from './places'

interface MapOptions {
  minZoom: number
  maxZoom: number
  /** Address of the tiles, with {x}, {y} and {z}; without one the ground is a plain grid. */
  tiles?: string | undefined
  /** The user has moved or zoomed the map. */
  onMove(move: MapMove, zoomed: boolean): void
  /** Whether the ground shows; tiles can be missing or fail to load. */
  onGround(isShown: boolean): void
  onTap(place: Place): void
  onTapMarker(marker: MapMarker): void
}

interface MapContent {
  markers: MapMarker[]
  circles: MapCircle[]
  lines: (Place[] | MapLine)[]
  /** Up to this zoom, markers that lie close together are shown as one with their number. */
  clusterZoom: number
}

/** What the app needs of a map kit. */
interface DrawnMap {
  look(view: MapView): void
  draw(content: MapContent): void
  zoomBy(steps: number): void
  /** The space for the map has changed. */
  resize(): void
  remove(): void
}

/** Tiles lie where a satellite receiver says; the app's positions are in BD-09. */
const shifted: Crs = Object.assign(Object.create(CRS.EPSG3857) as Crs, {
  projection: {
    ...Projection.SphericalMercator,
    project({ lat, lng }: LatLng) {
      const gcj = GPS.bd_decrypt(lat, lng)
      const gps = GPS.gcj_decrypt_exact(gcj.lat, gcj.lon)
      return Projection.SphericalMercator.project(latLng(gps.lat, gps.lon))
    },
    unproject(point: Parameters<typeof Projection.SphericalMercator.unproject>[0]) {
      const gps = Projection.SphericalMercator.unproject(point)
      const { lat, lon } = GPS.GPSToBaidu(gps.lat, gps.lng)
      return latLng(lat, lon)
    },
  },
})

const Grid = GridLayer.extend({
  createTile: () => Object.assign(document.createElement('div'), { className: 'map-cell' }),
}) as typeof GridLayer

const BLUE = '#0b62b0'
const RED = '#c62b35'
const CLUSTER_REACH = 60
const CLUSTER_SIZE = 44
const FIRST_ZOOM = 15

const PIN = 'M16 31S27 20 27 12.5a11 11 0 0 0-22 0C5 20 16 31 16 31z'
const SIGNS: Record<MarkerSign, { shape: string; className: string }> = {
  pin: { shape: `<path d="${PIN}"/><circle cx="16" cy="12.5" r="4"/>`, className: 'pin' },
  chosen: { shape: `<path d="${PIN}"/><path class="on" d="M11.5 12.5l3.5 3.5 6-7"/>`, className: 'pin chosen' },
  start: { shape: `<path d="${PIN}"/><path class="on" d="M13.5 8l6 4.5-6 4.5z"/>`, className: 'pin start' },
  area: { shape: `<path d="${PIN}"/><circle cx="16" cy="12.5" r="4"/>`, className: 'pin area' },
  end: { shape: `<path d="${PIN}"/><path class="on" d="M12 8.5h8v8h-8z"/>`, className: 'pin end' },
  me: { shape: '<circle cx="16" cy="16" r="9"/>', className: 'me' },
}

/** A marker with its label, in pixels of the whole map. */
interface Label {
  x: number
  element: HTMLElement
  /** Where its first line begins: at the head of the pin, or beside the sign of the phone. */
  top: number
  width: number
  onTop: boolean
  /** How many lines it may stand above or below its pin to find room. */
  reach: number
}

/** From the left, top, right and bottom. */
type Box = readonly [number, number, number, number]

const LABEL_HEIGHT = 24
/** Lines beside a pin, the nearest first. */
const LINES = [0, 1, -1, 2, -2]
const PIN_WIDTH = 24
const PIN_HEIGHT = 30

/** The foot of a pin is its place; the sign of the phone lies around it. */
const pinBox = ({ x, y }: { x: number; y: number }, sign?: MarkerSign): Box =>
  sign === 'me' ? [x - 10, y - 10, x + 10, y + 10] : [x - PIN_WIDTH / 2, y - PIN_HEIGHT, x + PIN_WIDTH / 2, y]
const overlap = (a: Box, b: Box) => a[0] < b[2] && b[0] < a[2] && a[1] < b[3] && b[1] < a[3]

const toPlace = ({ lat, lng }: LatLng): Place => ({ lng, lat })

/** Draws a map into the element. */
export function drawMap(element: HTMLElement, options: MapOptions): DrawnMap {
  const { minZoom, maxZoom, tiles } = options
  const drawn = map(element, {
    crs: tiles ? shifted : CRS.EPSG3857,
    minZoom, maxZoom, zoomControl: false, attributionControl: false, trackResize: false,
  })
  control.scale({ position: 'bottomright', imperial: false }).addTo(drawn)
  new Grid({ minZoom, maxZoom }).addTo(drawn)
  if (tiles) {
    tileLayer(tiles, { minZoom, maxZoom })
      .on({ tileload: () => options.onGround(true), tileerror: () => options.onGround(false) })
      .addTo(drawn)
  } else options.onGround(false)
  const ground = layerGroup().addTo(drawn)
  const signs = layerGroup().addTo(drawn)
  let content: MapContent = { markers: [], circles: [], lines: [], clusterZoom: 0 }
  let own = false
  let zoomed = false
  /** Around what the user sees: thousands of markers beyond it would only make the map slow. */
  let covered: LatLngBounds | undefined
  let pins: Box[] = []
  let labels: Label[] = []

  /** Moves that the program makes are not the user's. */
  const byProgram = (move: () => void) => {
    own = true
    move()
    own = false
    zoomed = false
  }

  drawn.on('zoomend', () => {
    zoomed = true
    drawMarkers()
  })
  drawn.on('moveend', () => {
    const afterZoom = zoomed
    zoomed = false
    if (covered?.contains(drawn.getBounds())) placeLabels()
    else drawMarkers()
    if (!own) options.onMove({ centre: toPlace(drawn.getCenter()), zoom: drawn.getZoom() }, afterZoom)
  })
  drawn.on('click', ({ latlng }) => options.onTap(toPlace(latlng)))

  function drawMarkers(): void {
    signs.clearLayers()
    const { markers, clusterZoom } = content
    const seen = (covered = drawn.getBounds().pad(0.25))
    const isSeen = ({ lat, lng }: Place) => seen.contains([lat, lng])
    const isFar = drawn.getZoom() <= clusterZoom
    // The phone is none of the records that are counted, and an area stands for many already.
    const isGathered = ({ sign }: MapMarker) => isFar && sign !== 'me' && sign !== 'area'
    const groups = cluster(markers.filter(isGathered), (one) => drawn.project([one.lat, one.lng]), CLUSTER_REACH)
    const alone = groups.flatMap(({ members }) => (members.length > 1 ? [] : members))
    const single = [...markers.filter((one) => !isGathered(one)), ...alone].filter(isSeen)
    const gathered = groups.filter(({ members }) => members.length > 1 && members.some(isSeen))
    pins = [...gathered.map(({ members }) => drawCluster(members)), ...single.map((one) => pinBox(drawn.project([one.lat, one.lng]), one.sign))]
    labels = single.map(drawMarker).filter((label) => label !== undefined)
    for (const label of labels) label.width = label.element.offsetWidth
    labels.sort((a, b) => Number(b.onTop) - Number(a.onTop))
    placeLabels()
  }

  /**
   * A label stands beside its pin, where it covers no other and is seen whole; without room it waits until the user
   * moves the map or zooms in. Those on top come first, and always show.
   */
  function placeLabels(): void {
    const { min, max } = drawn.getPixelBounds() as { min: Point; max: Point }
    const taken = [...pins, ...coveredParts(min)]
    const isWhole = ([left, top, right, bottom]: Box) => left >= min.x && top >= min.y && right <= max.x && bottom <= max.y
    for (const { x, top: head, width, element, onTop, reach } of labels) {
      const spots = LINES.filter((line) => Math.abs(line) <= reach).flatMap((line) => {
        const top = head + line * LABEL_HEIGHT
        const box = (left: number): Box => [left, top, left + width, top + LABEL_HEIGHT]
        return [
          { line, side: '', box: box(x + PIN_WIDTH / 2) },
          { line, side: 'left', box: box(x - PIN_WIDTH / 2 - width) },
        ]
      })
      const whole = spots.filter(({ box }) => isWhole(box))
      const free = whole.find(({ box }) => !taken.some((other) => overlap(box, other))) ?? (onTop ? (whole[0] ?? spots[0]) : undefined)
      if (free) taken.push(free.box)
      element.hidden = !free
      element.classList.toggle('left', free?.side === 'left')
      element.style.top = `${(free?.line ?? 0) * LABEL_HEIGHT}px`
    }
  }

  /** Where buttons and notes lie over the map. */
  function coveredParts({ x, y }: Point): Box[] {
    const { left, top } = element.getBoundingClientRect()
    return [...element.parentElement!.children, element.querySelector('.leaflet-control')!]
      .filter((over) => over !== element)
      .map((over) => over.getBoundingClientRect())
      .map((box): Box => [x + box.left - left, y + box.top - top, x + box.right - left, y + box.bottom - top])
  }

  function drawMarker(one: MapMarker): Label | undefined {
    const { sign = 'pin', label, number } = one
    const { shape, className } = SIGNS[sign]
    const html = document.createElement('div')
    html.innerHTML = `<svg viewBox="0 0 32 32" width="32" height="32">${shape}</svg>`
    const element = document.createElement('span')
    element.append(Object.assign(document.createElement('b'), { textContent: label }), number ?? '')
    if (label) html.append(element)
    marker([one.lat, one.lng], {
      icon: divIcon({ html, className: `map-sign ${className}`, iconSize: [32, 32], iconAnchor: sign === 'me' ? [16, 16] : [16, 31] }),
      keyboard: false,
      zIndexOffset: one.onTop ? 10_000 : 0,
    })
      .on('click', () => options.onTapMarker(one))
      .addTo(signs)
    const { x, y } = drawn.project([one.lat, one.lng])
    return label ? {
      x, top: y - (sign === 'me' ? 16 : PIN_HEIGHT), element, width: 0, onTop: one.onTop ?? false,
      reach: one.onTop || one.isStop || sign === 'area' ? 2 : 0,
    } : undefined
  }

  function drawCluster(members: MapMarker[]): Box {
    const bounds = latLngBounds(members.map(({ lat, lng }) => [lat, lng]))
    const { x, y } = drawn.project(bounds.getCenter())
    const half = CLUSTER_SIZE / 2
    marker(bounds.getCenter(), {
      icon: divIcon({ html: String(members.length), className: 'map-cluster', iconSize: [CLUSTER_SIZE, CLUSTER_SIZE] }),
      keyboard: false,
    })
      // Members at one and the same place come apart only above the zoom that gathers them.
      .on('click', () => drawn.setView(bounds.getCenter(), Math.max(drawn.getZoom() + 1, drawn.getBoundsZoom(bounds))))
      .addTo(signs)
    return [x - half, y - half, x + half, y + half]
  }

  return {
    look(view) {
      byProgram(() => {
        if ('fit' in view) {
          const bounds = latLngBounds(view.fit.map(({ lat, lng }) => [lat, lng]))
          if (bounds.isValid()) drawn.fitBounds(bounds, { padding: [48, 48], maxZoom: 16, animate: false })
        } else {
          const zoom = view.zoom ?? (drawn.getZoom() as number | undefined) ?? FIRST_ZOOM
          drawn.setView([view.lat, view.lng], zoom, { animate: false })
        }
      })
    },
    draw(given) {
      content = given
      ground.clearLayers()
      for (const { lat, lng, radius } of given.circles) {
        circle([lat, lng], { radius, color: BLUE, weight: 1, opacity: 0.5, fillOpacity: 0.15, interactive: false }).addTo(ground)
      }
      for (const line of given.lines) {
        const { places, colour = RED, weight = 4, opacity = 0.5 } = Array.isArray(line) ? { places: line } : line
        polyline(places.map(({ lat, lng }) => [lat, lng]), { color: colour, weight, opacity, interactive: false }).addTo(ground)
      }
      drawMarkers()
    },
    zoomBy: (steps) => void drawn.setZoom(drawn.getZoom() + steps),
    resize: () => byProgram(() => drawn.invalidateSize(false)),
    remove: () => void drawn.remove(),
  }
}
