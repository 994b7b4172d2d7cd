import { radians } from '@/platform/places'
import { readNumber } from './numbers'

const EARTH_RADIUS = 6378137
/** 24,901 miles of circumference at 1,609 metres. */
const METRES_PER_DEGREE = (24901 * 1609) / 360

/** Whole metres between two positions; 0 when one of them is unknown. */
export function GET_DISTANCE(lat1: unknown, lng1: unknown, lat2: unknown, lng2: unknown): number {
  const from = radians(readNumber(lat1))
  const to = radians(readNumber(lat2))
  const across = radians(readNumber(lng1) - readNumber(lng2))
  const chord = Math.sin((from - to) / 2) ** 2 + Math.cos(from) * Math.cos(to) * Math.sin(across / 2) ** 2
  // Rounding can lift the chord of opposite points above 1.
  return Math.round(2 * Math.asin(Math.sqrt(Math.min(chord, 1))) * EARTH_RADIUS) || 0
}

export interface Bounds {
  MinLat: number
  MinLng: number
  MaxLat: number
  MaxLng: number
}

/** The box around a circle of `radius` metres; an empty record when a value is no number. */
export function GET_RROUND_LAT(latitude: unknown, longitude: unknown, radius: unknown): Bounds | Record<string, never> {
  const lat = readNumber(latitude)
  const lng = readNumber(longitude)
  const dLat = readNumber(radius) / METRES_PER_DEGREE
  if (Number.isNaN(lat + lng + dLat)) return {}
  const dLng = dLat / Math.cos(radians(lat))
  return { MinLat: lat - dLat, MinLng: lng - dLng, MaxLat: lat + dLat, MaxLng: lng + dLng }
}
