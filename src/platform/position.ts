/** Where the phone is, in the datum of its receiver (WGS-84). */
interface Fix {
  latitude: number
  longitude: number
}

/** "Refused" is the user's word, "unavailable" everything else that leaves the phone without a position. */
export type FixOutcome = { state: 'found'; fix: Fix } | { state: 'refused' } | { state: 'unavailable' }

/** A browser gives positions to encrypted pages only; elsewhere it says "refused" without asking anyone. */
const hasPositionService = (): boolean => isSecureContext && 'geolocation' in navigator

/** For one attempt; some web views never answer, least of all while their question to the user stands. */
const PATIENCE = 60_000

/** Asks the phone anew: a position kept from earlier would prove nothing. */
export async function readFix(): Promise<FixOutcome> {
  if (!hasPositionService()) return { state: 'unavailable' }
  return new Promise((resolve) => {
    setTimeout(() => resolve({ state: 'unavailable' }), PATIENCE + 1000)
    navigator.geolocation.getCurrentPosition(
      ({ coords: { latitude, longitude } }) => resolve({ state: 'found', fix: { latitude, longitude } }),
      ({ code, PERMISSION_DENIED }) => resolve({ state: code === PERMISSION_DENIED ? 'refused' : 'unavailable' }),
      { enableHighAccuracy: true, timeout: PATIENCE, maximumAge: 0 },
    )
  })
}
