import { radians } from './places'

/** Decimal degrees; in Mercator points the metres north (`lat`) and east (`lon`). */
export interface Point {
  lat: number
  lon: number
}

const PI = Math.PI
const x_pi = (PI * 3000) / 180

/** The Krasovsky 1940 ellipsoid: half its longer axis in metres, and its eccentricity squared. */
const AXIS = 6378245
const ECCENTRICITY = 0.00669342162296594323
const MERCATOR_HALF = 20037508.34
const EARTH_RADIUS = 6371000

const outOfChina = (lat: number, lon: number): boolean =>
  lon < 72.004 || lon > 137.8347 || lat < 0.8293 || lat > 55.8271

/** A pair of waves, as both offset series have three of them. */
const waves = (a: number, at: number, b: number, bt: number) => ((a * Math.sin(at * PI) + b * Math.sin(bt * PI)) * 2) / 3

const transformLat = (x: number, y: number): number =>
  -100 + 2 * x + 3 * y + 0.2 * y * y + 0.1 * x * y + 0.2 * Math.sqrt(Math.abs(x)) +
  waves(20, 6 * x, 20, 2 * x) + waves(20, y, 40, y / 3) + waves(160, y / 12, 320, y / 30)

const transformLon = (x: number, y: number): number =>
  300 + x + 2 * y + 0.1 * x * x + 0.1 * x * y + 0.1 * Math.sqrt(Math.abs(x)) +
  waves(20, 6 * x, 20, 2 * x) + waves(20, x, 40, x / 3) + waves(150, x / 12, 300, x / 30)

/** How far GCJ-02 lies off at the point. */
function delta(lat: number, lon: number): Point {
  const angle = (lat / 180) * PI
  const magic = 1 - ECCENTRICITY * Math.sin(angle) ** 2
  const root = Math.sqrt(magic)
  return {
    lat: (transformLat(lon - 105, lat - 35) * 180) / (((AXIS * (1 - ECCENTRICITY)) / (magic * root)) * PI),
    lon: (transformLon(lon - 105, lat - 35) * 180) / ((AXIS / root) * Math.cos(angle) * PI),
  }
}

function shifted(lat: number, lon: number, sign: 1 | -1): Point {
  if (outOfChina(lat, lon)) return { lat, lon }
  const offset = delta(lat, lon)
  return { lat: lat + sign * offset.lat, lon: lon + sign * offset.lon }
}

const gcj_encrypt = (lat: number, lon: number): Point => shifted(lat, lon, 1)

/** Off by up to a few metres, since it takes the offset at the wrong one of the two points. */
const gcj_decrypt = (lat: number, lon: number): Point => shifted(lat, lon, -1)

function gcj_decrypt_exact(lat: number, lon: number): Point {
  const low = { lat: lat - 0.01, lon: lon - 0.01 }
  const high = { lat: lat + 0.01, lon: lon + 0.01 }
  for (let step = 0; ; step++) {
    const middle = { lat: (low.lat + high.lat) / 2, lon: (low.lon + high.lon) / 2 }
    const guess = gcj_encrypt(middle.lat, middle.lon)
    const error = { lat: guess.lat - lat, lon: guess.lon - lon }
    if ((Math.abs(error.lat) < 1e-9 && Math.abs(error.lon) < 1e-9) || step >= 10_000) return middle
    ;(error.lat > 0 ? high : low).lat = middle.lat
    ;(error.lon > 0 ? high : low).lon = middle.lon
  }
}

function bd_encrypt(lat: number, lon: number): Point {
  const z = Math.hypot(lon, lat) + 0.00002 * Math.sin(lat * x_pi)
  const theta = Math.atan2(lat, lon) + 0.000003 * Math.cos(lon * x_pi)
  return { lat: z * Math.sin(theta) + 0.006, lon: z * Math.cos(theta) + 0.0065 }
}

function bd_decrypt(lat: number, lon: number): Point {
  const x = lon - 0.0065
  const y = lat - 0.006
  const z = Math.hypot(x, y) - 0.00002 * Math.sin(y * x_pi)
  const theta = Math.atan2(y, x) - 0.000003 * Math.cos(x * x_pi)
  return { lat: z * Math.sin(theta), lon: z * Math.cos(theta) }
}

const mercator_encrypt = (lat: number, lon: number): Point => ({
  lat: ((Math.log(Math.tan(((90 + lat) * PI) / 360)) / (PI / 180)) * MERCATOR_HALF) / 180,
  lon: (lon * MERCATOR_HALF) / 180,
})

const mercator_decrypt = (y: number, x: number): Point => ({
  lat: (180 / PI) * (2 * Math.atan(Math.exp((((y / MERCATOR_HALF) * 180) * PI) / 180)) - PI / 2),
  lon: (x / MERCATOR_HALF) * 180,
})

function distance(latA: number, lonA: number, latB: number, lonB: number): number {
  // Rounding would leave the point a few centimetres from itself.
  if (latA === latB && lonA === lonB) return 0
  const a = radians(latA)
  const b = radians(latB)
  const cosine = Math.cos(a) * Math.cos(b) * Math.cos(radians(lonA - lonB)) + Math.sin(a) * Math.sin(b)
  return Math.acos(Math.min(1, Math.max(-1, cosine))) * EARTH_RADIUS
}

function GPSToBaidu(lat: number, lon: number): Point {
  const gcj = gcj_encrypt(lat, lon)
  return bd_encrypt(gcj.lat, gcj.lon)
}

function BaiduToGPS(lat: number, lon: number): Point {
  const gcj = bd_decrypt(lat, lon)
  return gcj_decrypt(gcj.lat, gcj.lon)
}

function BaiduDistance(latA: number, lonA: number, latB: number, lonB: number): number {
  const a = BaiduToGPS(latA, lonA)
  const b = BaiduToGPS(latB, lonB)
  return distance(a.lat, a.lon, b.lat, b.lon)
}

/**
 * Conversion between the datums met in China: WGS-84 (what a receiver gives), GCJ-02 (the national
 * offset datum), BD-09 (in which the app keeps and draws every position) and Web Mercator metres.
 */
export const GPS = {
  PI, x_pi, delta,
  gcj_encrypt, gcj_decrypt, gcj_decrypt_exact,
  bd_encrypt, bd_decrypt,
  mercator_encrypt, mercator_decrypt,
  distance, outOfChina, transformLat, transformLon,
  GPSToBaidu, BaiduToGPS, BaiduDistance,
}
