import { askPosition } from '@/services/position'
import type { NearbyQuery } from './protocol'

/** The search for outlets around the phone. Without a position the user has been told. */
export async function nearbyQuery(security: string, acctType: string): Promise<NearbyQuery | undefined> {
  const position = await askPosition('定位失败，请检查网络设置')
  if (!position) return undefined
  const { longitude: myLongitude, latitude: myLatitude, addr: address, country, province, city, district } = position
  return { security, acctType, myLongitude, myLatitude, distance: '', address, country, province, city, district }
}
