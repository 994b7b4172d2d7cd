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
  status: number | string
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
  const result = await ask({ coordtype: 'bd09ll', location: `${lat},${lng}`, output: 'json', pois: 1 })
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
  const result = await ask({ address, city, output: 'json' })
  if (!result) return result
  const { location } = result
  return location ? { lng: Number(location.lng), lat: Number(location.lat) } : null
}

/** Whoever waits for an address has the position already: it must not hang on a slow network. */
const PATIENCE = 10_000

async function ask(params: Record<string, unknown>): Promise<Reply['result'] | null> {
  const { geocoder } = ROOT.SETTINGS
  if (!geocoder) return undefined
  const address = withParams(`${geocoder.url}/geocoder/v2/`, { ak: geocoder.key, ...params })
  try {
    const { status, result } = await within(PATIENCE, async (signal) => (await (await fetch(address, { signal })).json()) as Reply)
    return Number(status) === 0 && result ? result : null
  } catch {
    return undefined
  }
}
