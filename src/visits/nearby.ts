import { on } from '@/app/events'
import { oneAtATime } from '@/app/guard'
import { stillOpen } from '@/app/state'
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
  const isOpen = stillOpen()
  on('selectNearDot', (outlet) => {
    if (asker !== me) return
    asker = undefined
    if (outlet) chosen(outlet)
  })
  return oneAtATime(async (security: string, acctType: string) => {
    const query = await nearbyQuery(security, acctType)
    // It would come up over whatever the user has gone to.
    if (!query || !isOpen()) return
    asker = me
    pickService.selectNearDotPick(query, 'selectNearDot')
  })
}
