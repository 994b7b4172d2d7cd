/*
 * Checks distances on the globe and the gathering of nearby points into groups, against worked
 * numbers.
 */
import { expect, test } from 'vitest'
import { cluster, metresBetween } from './places'

test.each([
  [{ lng: 118.78, lat: 32.07 }, { lng: 118.78, lat: 32.07 }, 0],
  [{ lng: 0, lat: 0 }, { lng: 1, lat: 0 }, 111194.87],
  // Latitudes are held at 74 degrees.
  [{ lng: 10, lat: 80 }, { lng: 10, lat: 75 }, 0],
  [{ lng: 179.5, lat: 0 }, { lng: -179.5, lat: 0 }, 111194.87],
])('metres from %o to %o', (a, b, metres) => expect(metresBetween(a, b)).toBeCloseTo(metres, 1))

test('what lies close together is gathered, also across the cells of the search', () => {
  // With a reach of 60, 62 falls into the next cell yet joins 58, while -3 is 61 from 58 and stays
  // alone.
  const points = [{ x: 58, y: 0 }, { x: 62, y: 0 }, { x: -3, y: 0 }, { x: 300, y: 0 }]
  const groups = cluster(points, (point) => point, 60)
  expect(groups.map(({ members }) => members.length)).toEqual([2, 1, 1])
})
