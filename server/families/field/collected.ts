import type { Call } from '../../call.ts'
import { refuse } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import { hasPhotos } from '../../photos.ts'
import { mayChange, OF_ACCOUNT } from '../../rights.ts'
import type { Row } from '../../store.ts'

/** Other makers' goods, shelf shares, devices (clients spell them so) and item paving. */
const TYPES = ['VIE', 'SOS', 'DEVICCE', 'ITEM']

const info = { kind: 'collectInfo' as const, scope: OF_ACCOUNT }

/** Who collected it, when, and where is settled with the first save. */
function complete(row: Row, { store, user, clock }: Call, old?: Row): void {
  if (!TYPES.includes(String(row.type))) refuse('采集类型不正确')
  if (!store.get('account', row.acctId)) refuse('该网点不存在')
  const { acctId, type, collectPostnName, collectDate } = old ?? { ...row, collectPostnName: user.name, collectDate: clock.text() }
  Object.assign(row, { acctId, type, collectPostnName, collectDate })
}

/** What is seen at outlets and KA stores. Clients insert through one family of paths and may list through the other. */
export const collected: Family = (api) => {
  for (const family of ['/qz/collectInfo', '/qz/kaCollectInfo']) {
    api.list(`${family}/queryByExamplePage`, {
      kind: info.kind,
      match: ['type'],
      where: (row, call) => row.acctId === call.params.acctId && mayChange(row, OF_ACCOUNT, call),
      map: (row, { store }) => ({ ...row, imgFlag: hasPhotos(store, row.id) ? 'Y' : 'N' }),
    })
    api.save(`${family}/insert`, { ...info, check: complete })
    api.save(`${family}/update`, { ...info, check: (row, call, old) => complete(row, call, old ?? refuse('该记录不存在')) })
    api.remove(`${family}/deleteById`, info)
  }
}
