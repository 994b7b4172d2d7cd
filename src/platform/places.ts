/** A position in BD-09, as the server and the position service give them. */
export interface Place {
  lng: number
  lat: number
}

/** 'pin' is the standard marker, 'chosen' the one that stands out, 'me' the phone, 'area' stands for all that lies there. */
export type MarkerSign = 'pin' | 'chosen' | 'me' | 'start' | 'end' | 'area'

export interface MapMarker extends Place {
  sign?: MarkerSign
  /** Shown beside the marker, always as text. */
  label?: string
  /** Behind the label, and never cut short with it. */
  number?: string
  /** Lies over the others. */
  onTop?: boolean
  /** Belongs to a round: rather than wait for room beside its pin, the label stands a line or two away. */
  isStop?: true
  /** Told apart by this when tapped. */
  id?: string
}

export interface MapCircle extends Place {
  /** Metres. */
  radius: number
}

/** Joins its places in order. */
export interface MapLine {
  places: Place[]
  colour?: string
  weight?: number
  opacity?: number
}

/** Where the map looks: at a point, at its present zoom unless one is named, or at all of some points. */
export type MapView = (Place & { zoom?: number }) | { fit: Place[] }

/** What the map shows after the user has moved or zoomed it. */
export interface MapMove {
  centre: Place
  zoom: number
}

export const radians = (degrees: number): number => (degrees * Math.PI) / 180

const EARTH_RADIUS = 6370996.81
const held = (lat: number) => radians(Math.min(74, Math.max(-74, lat)))

/** Metres between two places, as sign-in ranges are measured. */
export function metresBetween(a: Place, b: Place): number {
  const [latA, latB] = [held(a.lat), held(b.lat)]
  const cosine = Math.sin(latA) * Math.sin(latB) + Math.cos(latA) * Math.cos(latB) * Math.cos(radians(b.lng - a.lng))
  // Rounding leaves equal points a hair's breadth apart.
  return a.lng === b.lng && a.lat === b.lat ? 0 : EARTH_RADIUS * Math.acos(Math.min(1, Math.max(-1, cosine)))
}

/** The place of a record's `lng` and `lat`, or none where one of them is missing. */
export function placeOfRow(row: { lng?: unknown; lat?: unknown }): Place | undefined {
  const place = { lng: Number(row.lng || NaN), lat: Number(row.lat || NaN) }
  return Number.isFinite(place.lng + place.lat) ? place : undefined
}

interface Cluster<M> {
  members: M[]
  x: number
  y: number
}

/** Gathers what lies closer than `reach` pixels around the first of a group. */
export function cluster<M>(markers: M[], at: (marker: M) => { x: number; y: number }, reach: number): Cluster<M>[] {
  const cells = new Map<string, Cluster<M>[]>()
  const clusters: Cluster<M>[] = []
  for (const marker of markers) {
    const { x, y } = at(marker)
    const [column, line] = [Math.floor(x / reach), Math.floor(y / reach)]
    const near = [-1, 0, 1].flatMap((i) => [-1, 0, 1].flatMap((j) => cells.get(`${column + i} ${line + j}`) ?? []))
    const found = near.find((group) => Math.max(Math.abs(group.x - x), Math.abs(group.y - y)) < reach)
    if (found) {
      found.members.push(marker)
      continue
    }
    const group = { members: [marker], x, y }
    clusters.push(group)
    const cell = `${column} ${line}`
    cells.set(cell, [...(cells.get(cell) ?? []), group])
  }
  return clusters
}
