import { createStack, type PageStack } from '@/app/stack'
import { root } from '@/app/state'
import type { Account } from '@/services/account'
import { pageInfo } from '@/services/page'
import { nearbyMap, type NearbyMap } from './nearby'

export interface DotMap extends NearbyMap<Account> {
  dotBaiDuNavigator: PageStack
  /** Makes an outlet of the marked place. */
  confirm(): void
  /** Makes one from nothing. */
  goCreateDot(): void
}

/** The places around the phone that may become outlets. */
export function dotBaiDuMapController(screen: DotMap): void {
  const stack = createStack()
  screen.dotBaiDuNavigator = stack
  screen.dotPageInfo = pageInfo('/qz/accounts/queryBaiDuAccount')
  screen.nearbyParams = () => {
    const { security, acctType } = root.queryDotParams
    return { security, acctType }
  }
  nearbyMap(screen)
  screen.confirm = () => {
    const dotItem = screen.chosen()
    if (dotItem) stack.pushPage('html/dot/dot.baidu.new', { dotItem })
  }
  screen.goCreateDot = () => stack.pushPage('html/dot/dot.baidu.new')
  screen.initMap()
}
