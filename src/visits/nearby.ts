import { on } from '@/app/events'
import { oneAtATime } from '@/app/guard'
import { pickService } from '@/pickers/pickService'
import type { OutletRow } from '@/pickers/rows'
import { askPosition } from '@/services/position'

declare module '@/app/events' {
  interface AppEvents {
    selectNearDot: OutletRow | null
  }
}

/** Several screens lie over each other and hear the answer; it belongs to the one that asked last. */
let asker: object | undefined

/** Lets the user choose an outlet around him. */
export function nearbyPick(chosen: (outlet: OutletRow) => void) {
  const me = {}
  on('selectNearDot', (outlet) => {
    if (asker !== me) return
    asker = undefined
    if (outlet) chosen(outlet)
  })
  return oneAtATime(async (security: string, acctType: string) => {
    const position = await askPosition('定位失败，请检查网络设置')
    if (!position) return
    const { addr: address, longitude: myLongitude, latitude: myLatitude, country, province, city, district } = position
    asker = me
    pickService.selectNearDotPick(
      { security, acctType, myLongitude, myLatitude, distance: '', address, country, province, city, district },
      'selectNearDot',
    )
  })
}
