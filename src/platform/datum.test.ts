/*
 * Checks the datum conversions against fixed values, at the borders of the offset area and on the
 * way there and back, with `near` comparing both coordinates to a number of digits.
 */
import { expect, test } from 'vitest'
import { GPS, type Point } from './datum'

/**
 * Eight digits allow 5e-9 degrees, about half a millimetre north or south.
 */
const near = (point: Point, lat: number, lon: number, digits: number) => {
  expect(point.lat).toBeCloseTo(lat, digits)
  expect(point.lon).toBeCloseTo(lon, digits)
}

test('a point of Beijing in each datum', () => {
  near(GPS.gcj_encrypt(39.908, 116.397), 39.909403354, 116.403243379, 8)
  near(GPS.GPSToBaidu(39.908, 116.397), 39.915744474, 116.409616429, 8)
  const gcj = GPS.gcj_encrypt(39.908, 116.397)
  near(GPS.gcj_decrypt(gcj.lat, gcj.lon), 39.907999277, 116.396999488, 8)
  near(GPS.gcj_decrypt_exact(gcj.lat, gcj.lon), 39.9080000007, 116.3969999994, 10)
})

test('the exact way back is better by far', () => {
  const [lat, lon] = [31.2304, 121.4737]
  const gcj = GPS.gcj_encrypt(lat, lon)
  const miss = ({ lat: a, lon: b }: Point) => GPS.distance(lat, lon, a, b)
  expect(miss(GPS.gcj_decrypt(gcj.lat, gcj.lon))).toBeGreaterThan(1)
  // The search itself ends far closer; `distance` takes an arc cosine near 1, where rounding alone
  // makes steps of about 0.1 m.
  expect(miss(GPS.gcj_decrypt_exact(gcj.lat, gcj.lon))).toBeLessThan(0.2)
})

test.each(['gcj_encrypt', 'gcj_decrypt', 'gcj_decrypt_exact'] as const)('%s leaves Paris alone', (member) => {
  expect(GPS[member](48.8566, 2.3522)).toEqual({ lat: 48.8566, lon: 2.3522 })
})

// The limits themselves still count as inside.
test.each([
  [0.8293, 72.004, false],
  [55.8271, 137.8347, false],
  [0.8292, 100, true],
  [55.8272, 100, true],
])('(%d, %d) is outside: %s', (lat, lon, outside) => expect(GPS.outOfChina(lat, lon)).toBe(outside))

// At 85.05 degrees north, the metres north equal those east at 180, which makes the map a square.
test('Mercator metres and back', () => {
  near(GPS.mercator_encrypt(0, 180), 0, 20037508.34, 8)
  near(GPS.mercator_decrypt(20037508.34, 20037508.34), 85.0511287798, 180, 9)
})

test('distances', () => {
  expect(GPS.distance(0, 0, 0, 1)).toBeCloseTo((6371000 * Math.PI) / 180, 5)
  expect(GPS.BaiduDistance(32.07, 118.77, 32.07, 118.77)).toBe(0)
})
