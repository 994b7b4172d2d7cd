import { proposePlace } from '../places.ts'
import type { Seeder } from './world.ts'

/** Addresses of the accounts that have been located, and a few positions that wait for approval. */
export const places: Seeder = ({ store, past }) => {
  for (const { id, lng, lat, province, city, district, address } of store.list('account')) {
    if (lng && lat) store.update('account', id, { locateAddr: [province, city, district, address].join('') })
  }
  for (const login of ['ZHANGWEI', 'WANGFANG']) {
    const { id, name, postns: [postnId = ''] } = store.find('emp', (emp) => emp.login === login)!
    const moved = store.list('account').filter((row) => row.lng && row.postnId === postnId && /Store$/.test(String(row.acctType))).at(-4)!
    const place = { lng: Number(moved.lng) + 0.0021, lat: Number(moved.lat) - 0.0014, locateAddr: `${String(moved.locateAddr)}东侧` }
    proposePlace(store, moved, place, { id: `FL-${moved.id}-PLACE`, at: past(1, '11:10'), by: { id, name, postnId } })
  }
}
