/*
 * Turns places into a denser line for the map: twelve points for each gap, starting at its first
 * place, then the last place, so 6 places give 5 × 12 + 1 = 61 points.
 */
import type { Place } from '@/platform/places'

const STEPS = 12

/** A smooth line that passes through all places (Catmull-Rom). */
export function curveThrough(places: readonly Place[]): Place[] {
  // Clamped, so the first and last place serve as their own outer neighbours.
  const at = (i: number) => places[Math.min(Math.max(i, 0), places.length - 1)]!
  const between = (i: number, t: number): Place => {
    const [a, b, c, d] = [at(i - 1), at(i), at(i + 1), at(i + 2)]
    // At t = 0 only b is left, so the line meets each place.
    const mix = (field: 'lng' | 'lat') =>
      0.5 * (2 * b[field] + (c[field] - a[field]) * t
        + (2 * a[field] - 5 * b[field] + 4 * c[field] - d[field]) * t ** 2
        + (3 * b[field] - a[field] - 3 * c[field] + d[field]) * t ** 3)
    return { lng: mix('lng'), lat: mix('lat') }
  }
  const parts = places.slice(1).flatMap((_, i) => Array.from({ length: STEPS }, (_, step) => between(i, step / STEPS)))
  return [...parts, ...places.slice(-1)]
}
