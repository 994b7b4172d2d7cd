import { isNotEmpty } from '@/app/helpers'
import { root } from '@/app/state'
import { takeLaunch } from '@/pickers/protocol'
import type { Account } from '@/services/account'
import { pageInfo } from '@/services/page'
import { goToNavigation } from '@/services/position'
import { nearbyMap, type NearbyMap } from './nearby'

export interface NearPick extends NearbyMap<Account> {
  /** Set by the screen below: only this dealer's outlets are offered. */
  carOrderAcctId?: string
  confirm(): void
  navigate(): void
  back(): void
}

/** Chooses an outlet near a place. Unlike other pickers it also answers, with null, when the user goes back. */
export function dotNearController(screen: NearPick): void {
  const launch = takeLaunch()
  screen.dotPageInfo = pageInfo('/qz/acctAddr/queryNearbyAccountsPage')
  screen.nearbyParams = () => {
    const { security, acctType } = root.queryDotParams
    const acctParentId = screen.carOrderAcctId
    return { security, acctType, ...(isNotEmpty(acctParentId) && { acctParentId }) }
  }
  nearbyMap(screen)

  screen.confirm = () => {
    const row = screen.chosen()
    if (row) launch.answer(row)
  }
  screen.navigate = () => {
    const { lng = '', lat = '', acctName = '' } = screen.selectDot ?? {}
    void goToNavigation({ lng, lat, name: acctName })
  }
  screen.back = () => launch.answer(null)
  screen.initMap()
}
