/*
 * Answers questions about places from the stored accounts and map places alone, without asking a
 * map service. Requests give coordinates as text, which become a Place and are compared by
 * distance in kilometres. Text that is no number turns into NaN and fails the comparisons, so it
 * leads to an empty or negative answer and not to an exception. The map replies go out through
 * bare, the two lists of nearby places through page.
 */
import type { Call } from '../../call.ts'
import { bare } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import { accountOwner } from '../../scope.ts'
import { page, select } from '../../selection.ts'
import type { Row, Store } from '../../store.ts'

/**
 * Degrees. Either may be NaN where a row or a request has no usable coordinate, so check with
 * isPlace before relying on them.
 */
interface Place {
  lng: number
  lat: number
}

/** Kilometres, near enough for the few of a town. */
const distance = (a: Place, b: Place) =>
  111.2 * Math.hypot(a.lat - b.lat, (a.lng - b.lng) * Math.cos((a.lat * Math.PI) / 180))

/**
 * Number would make 0 of an empty text or null, a real point on the equator. NaN instead keeps
 * such a row out of every radius.
 */
const placeOf = (row: Row): Place => ({ lng: Number(row.lng || NaN), lat: Number(row.lat || NaN) })
/**
 * One NaN or infinite part spoils the sum, so a single check covers both.
 */
const isPlace = ({ lng, lat }: Place) => Number.isFinite(lng + lat)
/**
 * Drops the house number at the end: 中央路1号 becomes 中央路.
 */
const street = (row: Row) => String(row.address).replace(/\d+号$/, '')
const whole = ({ province, city, district, address }: Row) => [province, city, district, address].join('')

/** The rows within the radius of the asked place, the nearest first. */
function around(rows: Row[], { params: { myLongitude, myLatitude, distance: radius } }: Call): Row[] {
  // Without a position in the request this is NaN, every distance is NaN too, and no row passes
  // the filter.
  const centre = { lng: Number(myLongitude), lat: Number(myLatitude) }
  // A missing, zero or unreadable radius counts as 2 kilometres. Filtering comes before sorting,
  // so the sort never meets a NaN.
  return rows
    .map((row) => ({ row, far: distance(centre, placeOf(row)) }))
    .filter(({ far }) => far <= (Number(radius) || 2))
    .sort((a, b) => a.far - b.far)
    .map(({ row }) => row)
}

/** The region is known by its outlets: what is farther from all of them has no address. */
const KNOWN = 10

/** Outlets around a point, and the map services that the app would ask outside. */
export const geocoder: Family = (api) => {
  api.get('/qz/acctAddr/queryNearbyAccountsPage', (call) =>
    page(around(select({ kind: 'account', scope: accountOwner, match: ['acctType', 'acctParentId'] }, call), call), {}, call),
  )
  // What lies there and is no outlet yet.
  api.get('/qz/accounts/queryBaiDuAccount', (call) => {
    // Accounts keep the id of the map place they were made from, and those places are left out.
    const outlets = new Set(call.store.list('account').map(({ dotBaiDuId }) => dotBaiDuId))
    return page(around(call.store.list('mapPlace').filter(({ id }) => !outlets.has(id)), call), {}, call)
  })

  // Works both ways: without a location it looks for the place of an address, with one it
  // describes what is near the point.
  api.get('/geocoder/v2/', ({ store, params: { location, address = '', city = '' } }) => {
    if (!location) {
      const found = locate(store, city + address)
      return bare(found ? { status: 0, result: { location: found } } : { status: 1, msg: '无相关结果' })
    }
    const [lat, lng] = location.split(',').map(Number) as [number, number]
    // The nearest outlet lends the point its address, and up to four are listed as points of
    // interest.
    const near = located(store)
      .map((row) => ({ row, far: distance({ lng, lat }, placeOf(row)) }))
      .sort((a, b) => a.far - b.far)
      .slice(0, 4)
    const nearest = near[0]
    // Written as a negation so that a NaN distance is refused as well; far > KNOWN would let it
    // through.
    if (!nearest || !(nearest.far <= KNOWN)) return bare({ status: 1, msg: '无相关结果' })
    const { country, province, city: town, district } = nearest.row
    return bare({
      status: 0,
      result: {
        location: { lng, lat },
        formatted_address: [province, town, district, street(nearest.row)].join(''),
        addressComponent: { country, province, city: town, district, street: street(nearest.row) },
        pois: near.map(({ row }) => ({ name: row.acctName, addr: row.address })),
      },
    })
  })

  api.get('/staticimage', ({ params: { width, height }, reply }) => {
    reply.type('image/svg+xml')
    return bare(picture(Number(width) || 360, Number(height) || 200))
  })

  api.get('/place/search', ({ store, params: { query = '', location, radius } }) => {
    const [lat = NaN, lng = NaN] = (location ?? '').split(',').map(Number)
    // An empty query finds nothing. The radius is in metres here, hence the factor 1000, and a
    // location sent without one matches no row.
    const found = [...store.list('mapPlace'), ...located(store)]
      .filter((row) => query && [row.province, row.city, row.district, street(row), row.acctName, row.tag].join('').includes(query))
      .filter((row) => !location || distance({ lng, lat }, placeOf(row)) * 1000 <= Number(radius))
    return bare({
      status: 0,
      result: found.slice(0, 10).map((row) => ({
        ...placeOf(row), title: row.acctName, province: row.province, city: row.city, district: row.district, street: street(row),
      })),
    })
  })
  // Along the one street, then along the other.
  api.get('/direction/driving', ({ params: { origin = '', destination = '' } }) => {
    // An empty end splits into a single part that Number makes 0, so it is the missing longitude,
    // NaN, that gets it refused below.
    const [from, to] = [origin, destination].map((end) => {
      const [lat = NaN, lng = NaN] = end.split(',').map(Number)
      return { lng, lat }
    }) as [Place, Place]
    if (!isPlace(from) || !isPlace(to)) return bare({ status: 1, msg: '无相关结果' })
    // The path first keeps the latitude of the start and changes longitude, then goes along the
    // other axis, so its length is the sum of both legs.
    const corner = { lng: to.lng, lat: from.lat }
    const metres = Math.round((distance(from, corner) + distance(corner, to)) * 1000)
    return bare({ status: 0, result: [{ routes: [{ distance: metres, isDriving: true, path: [from, corner, to] }] }] })
  })

  api.get('/direction', ({ params: { origin, destination }, reply }) => {
    reply.type('text/html; charset=utf-8')
    return bare(directions(origin, destination))
  })
}

const located = (store: Store) => store.list('account').filter((row) => isPlace(placeOf(row)))

/** The outlet with this address, else the middle of the district or town that it names. */
function locate(store: Store, address: string): Place | undefined {
  // Only outlets with coordinates count, since one NaN would spoil the mean.
  const rows = located(store)
  const named = (field: string) => rows.filter((row) => address.includes(String(row[field])))
  const exact = rows.filter((row) => whole(row) === address)
  const district = named('district')
  // The narrowest match wins: 南京市浦口区 is no outlet's full address, so it gives the mean of the
  // outlets in 浦口区, and the town is tried only if no district is named.
  const found = exact.length ? exact : district.length ? district : named('city')
  if (!found.length) return undefined
  const mean = (field: 'lng' | 'lat') => found.reduce((sum, row) => sum + placeOf(row)[field], 0) / found.length
  return { lng: mean('lng'), lat: mean('lat') }
}

/** Some streets, and a marker in the middle. */
const picture = (width: number, height: number): string =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 360 200" preserveAspectRatio="xMidYMid slice">
<path fill="#eef0ea" d="M0 0h360v200H0z"/><path fill="#cfe3c4" d="M20 20h90v60H20z"/><path fill="#bcd9ee" d="M250 130h110v70H250z"/>
<path stroke="#fff" stroke-width="12" fill="none" d="M0 110h360M140 0v200M230 0v200M0 40l360 20"/>
<path fill="#e5484d" d="M180 100c-9-14-16-21-16-31a16 16 0 0 1 32 0c0 10-7 17-16 31z"/><circle cx="180" cy="69" r="6" fill="#fff"/></svg>`

/**
 * Turns markup signs into character references, < into &#60;, so that text from the request shows
 * as text in the page.
 */
const escape = (text: string) => text.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`)

/**
 * Takes ends such as latlng:32.07,118.77|name:A and shows the name above the coordinates. A part
 * that is missing stays blank.
 */
function directions(origin = '', destination = ''): string {
  const ends = [origin, destination].map((end) => {
    const [at = '', name = ''] = end.replace(/^latlng:/, '').split('|name:')
    return `<dd><b>${escape(name)}</b><br>${escape(at)}</dd>`
  })
  return `<!doctype html><html lang="zh-CN"><meta name="viewport" content="width=device-width"><title>步行导航</title>
<style>body{font:18px/1.6 system-ui;margin:24px}dt{color:#4b5a69}dd{margin:0 0 16px}</style>
<h1>步行导航</h1><dl><dt>起点</dt>${ends[0]}<dt>终点</dt>${ends[1]}</dl><p>演示服务器没有路线，只显示起点和终点。</p></html>`
}
