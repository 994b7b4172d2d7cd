import { ROOT } from '@/app/config'
import type { Place } from '@/platform/places'
import { within, withParams } from './http'

/** The address of a position, in its parts. */
export interface Address {
  /** The whole address in one text. */
  addr: string
  country: string
  province: string
  city: string
  district: string
  street: string
  /** Places nearby. */
  pois: { addr: string }[]
}

interface Reply {
  result?: {
    formatted_address?: string
    addressComponent?: Partial<Omit<Address, 'addr' | 'pois'>>
    pois?: { addr?: string }[]
    location?: Place
  }
}

export const noAddress = (): Address => ({ addr: '', country: '', province: '', city: '', district: '', street: '', pois: [] })

/**
 * The address at a position (BD-09). Null where the service knows none; without a service, or without
 * its answer, undefined.
 */
export async function addressAt({ lat, lng }: Place): Promise<Address | null | undefined> {
  const result = await ask('/geocoder/v2/', { coordtype: 'bd09ll', location: `${lat},${lng}`, output: 'json', pois: 1 })
  if (!result) return result
  const { country = '', province = '', city = '', district = '', street = '' } = result.addressComponent ?? {}
  return {
    addr: result.formatted_address || province + city + district + street,
    country, province, city, district, street,
    pois: (result.pois ?? []).map(({ addr = '' }) => ({ addr })),
  }
}

/** The position (BD-09) of a place given by its name or address; null and undefined as above. */
export async function placeOf(address: string, city = ''): Promise<Place | null | undefined> {
  const result = await ask('/geocoder/v2/', { address, city, output: 'json' })
  if (!result) return result
  const { location } = result
  return location ? { lng: Number(location.lng), lat: Number(location.lat) } : null
}

/** The address of a map picture with a marker in its middle. */
export function mapPicture({ lng, lat }: Place, width: number, height: number): string {
  const { url = '', key } = ROOT.SETTINGS.geocoder ?? {}
  const at = `${lng},${lat}`
  const marker = new URL(`${url}/images/marker_red.png`, location.href).href
  return withParams(`${url}/staticimage`, { ak: key, scale: 2, width, height, center: at, markers: at, markerStyles: `1, ${marker}` })
}

/** A place found by a text. */
export interface FoundPlace extends Place {
  title: string
  province: string
  city: string
  district: string
  street: string
}

/** Places that a text names, everywhere or within metres around one; undefined without an answer. */
export async function findPlaces(query: string, around?: { place: Place; radius: number }): Promise<FoundPlace[] | undefined> {
  const near = around && { location: `${around.place.lat},${around.place.lng}`, radius: around.radius }
  return (await ask<FoundPlace[]>('/place/search', { query, ...near })) ?? undefined
}

interface Route {
  /** Metres. */
  distance: number
  isDriving: boolean
  path: Place[]
}

/** The ways of the best plan to drive from one place to the other; undefined where there is none. */
export async function drive(from: Place, to: Place): Promise<Route[] | undefined> {
  const at = ({ lat, lng }: Place) => `${lat},${lng}`
  const plans = await ask<{ routes: Route[] }[]>('/direction/driving', { origin: at(from), destination: at(to) })
  return plans?.[0]?.routes
}

/** Whoever waits for an address has the position already: it must not hang on a slow network. */
const PATIENCE = 10_000

async function ask<R = Reply['result']>(path: string, params: Record<string, unknown>): Promise<R | null | undefined> {
  const { geocoder } = ROOT.SETTINGS
  if (!geocoder) return undefined
  const address = withParams(geocoder.url + path, { ak: geocoder.key, ...params })
  try {
    const { status, result } = await within(PATIENCE, async (signal) => (await (await fetch(address, { signal })).json()) as { status: number | string; result?: R })
    return Number(status) === 0 && result ? result : null
  } catch {
    return undefined
  }
}
