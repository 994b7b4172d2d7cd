import type { Call } from '../call.ts'
import { beside, refuse } from '../envelope.ts'
import type { Family } from '../family.ts'
import { creditLeft } from '../purchases.ts'
import { newId } from '../saving.ts'
import { accountOwner, inScope } from '../scope.ts'

const banners = ({ request }: Call) =>
  [1, 2, 3].map((number) => ({ id: `BN-${number}`, url: `http://${request.headers.host}/action/assets/banner-${number}.svg` }))

/** Stores what a client tells about itself, with the user who sent it. */
const noted = (kind: 'clientLog' | 'loginLog') => ({ store, user, clock, body }: Call) => {
  store.put(kind, { ...body, id: newId(), userId: user.id, created: clock.text() })
}

/** What the home screen shows, and what the client reports at its start. */
export const home: Family = (api) => {
  api.get(['/mobile/image/queryIndexCarouselImage', '/base/scrollImg/queryAllActive'], banners)

  api.post('/dms/pick/queryUserBalance', ({ store, user, body }) => {
    const { id = user.acctId, addressId } = body as { id?: string; addressId?: string }
    const dealer = store.find('account', (row) => row.acctType === 'Dealer' && row.id === (addressId ? store.get('acctAddress', addressId)?.acctId : id))
    if (dealer && !inScope(store, user, '', accountOwner)(dealer)) refuse('无权查看该经销商的信控余额')
    const left = dealer && creditLeft(dealer)
    if (left === undefined) return beside({ checkFlag: 'N', creditMode: 0, accoutBalance: '无需信控校验', calcBalance: '' })
    // Phones check orders against the first and plans against the second: both are what a submission is held to.
    return beside({ checkFlag: 'Y', creditMode: 0, accoutBalance: left, calcBalance: left })
  })

  api.post('/mobile/log/insert', noted('clientLog'))
  api.post('/mobile/log/createLoginLog', noted('loginLog'))

  api.post('/mobile/mobileInfo/collectMobile', ({ store, user, clock, body }) => {
    store.put('device', { ...body, id: `${user.id}-${body.uuid}`, userId: user.id, created: clock.text() })
  })
}
