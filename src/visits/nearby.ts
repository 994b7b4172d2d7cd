import { on } from '@/app/events'
import { oneAtATime } from '@/app/guard'
import { nearbyQuery } from '@/pickers/nearbyQuery'
import { pickService } from '@/pickers/pickService'
import type { Account } from '@/services/account'

declare module '@/app/events' {
  interface AppEvents {
    selectNearDot: Account | null
  }
}

/** Several screens lie over each other and hear the answer; it belongs to the one that asked last. */
let asker: object | undefined

/** Lets the user choose an outlet around him. */
export function nearbyPick(chosen: (outlet: Account) => void) {
  const me = {}
  on('selectNearDot', (outlet) => {
    if (asker !== me) return
    asker = undefined
    if (outlet) chosen(outlet)
  })
  return oneAtATime(async (security: string, acctType: string) => {
    const query = await nearbyQuery(security, acctType)
    if (!query) return
    asker = me
    pickService.selectNearDotPick(query, 'selectNearDot')
  })
}
