import { ROOT } from '@/app/config'
import { readFix, type FixOutcome } from '@/platform/position'
import { GPS } from './datum'
import { addressAt, noAddress, type Address } from './geocoder'

/** Where the phone is: degrees in BD-09, like every position of the app, and the address there. */
export interface Position extends Address {
  latitude: number
  longitude: number
}

export type PositionOutcome =
  | { state: 'found'; position: Position }
  /** The user does not share the position. */
  | { state: 'refused' }
  /** There is no position service, or it found nothing. */
  | { state: 'unavailable' }

/**
 * Asks for the phone's position, anew at every call. It never fails; without a geocoder, or when that
 * does not answer, the texts of the address are empty.
 */
export async function queryLocationByPosition(): Promise<PositionOutcome> {
  const { testPosition } = ROOT.SETTINGS
  // A desk has no position worth the name: where one is set for the demo, nobody is asked.
  const outcome: FixOutcome =
    testPosition && ROOT.CLIENT_TYPE === 'web' ? { state: 'unavailable' } : await readFix()
  if (outcome.state === 'refused') return outcome
  if (outcome.state === 'found') {
    const { lat, lon } = GPS.GPSToBaidu(outcome.fix.latitude, outcome.fix.longitude)
    return found(lat, lon)
  }
  return testPosition ? found(testPosition.lat, testPosition.lng) : outcome
}

async function found(latitude: number, longitude: number): Promise<PositionOutcome> {
  const address = (await addressAt({ lat: latitude, lng: longitude })) ?? noAddress()
  return { state: 'found', position: { latitude, longitude, ...address } }
}
