/*
 * Takes a position that a user reports for an account. Both routes share one handler, which checks
 * the right to the account first, then its state, then the numbers, and only then passes the
 * proposal to proposePlace inside a store transaction.
 */
import type { Call } from '../../call.ts'
import { refuse } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import { proposePlace } from '../../places.ts'
import { newId } from '../../saving.ts'
import { accountOwner, inScope } from '../../scope.ts'

export const maps: Family = (api) => {
  api.post(['/qz/acctAddr/updatePosition', '/qz/kaAcctAddr/updatePosition'], updatePosition)
}

/**
 * A missing or non-numeric value parses to NaN, and NaN <= limit is false, so it fails like one
 * out of range. With limit 180, '-118.7' passes, as its sign is dropped.
 */
const isDegree = (value: unknown, limit: number) => Math.abs(parseFloat(String(value))) <= limit

/** Whoever sees an account at work may say where it lies; its dealer's people may not. */
function updatePosition({ store, user, clock, body }: Call): void {
  const account = store.get('account', body.acctId)
  if (!account || user.emp_type === 'OUTER_EMP' || !inScope(store, user, '', accountOwner)(account)) {
    return refuse('您没有权限修改该网点的位置')
  }
  if (account.acctStatus === 'INACTIVE') refuse('该网点已申请停用')
  if (account.acctStatus === 'N') refuse('该网点是无效网点')
  if (account.tempLng && account.tempLat) refuse('定位正在审批中！')
  const { tempLng: lng, tempLat: lat, tempLocateAddr: locateAddr } = body
  if (!isDegree(lng, 180) || !isDegree(lat, 90)) refuse('位置信息不正确')
  store.transaction(() =>
    proposePlace(store, account, { lng, lat, locateAddr }, {
      id: newId(), at: clock.text(), by: { id: user.id, name: user.name, postnId: user.postn_id },
    }),
  )
}
