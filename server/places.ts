import { startFlow } from './approvals.ts'
import type { Row, Store } from './store.ts'

interface Proposal {
  lng: unknown
  lat: unknown
  locateAddr: unknown
}

/** Marks a new position of an account as pending, and puts it to approval. */
export function proposePlace(
  store: Store,
  account: Row,
  place: Proposal,
  { id, at, by }: Omit<Parameters<typeof startFlow>[2], 'approval' | 'title' | 'record'> & { id: string },
): void {
  store.update('account', account.id, { tempLng: place.lng, tempLat: place.lat, tempLocateAddr: place.locateAddr })
  startFlow(store, id, {
    approval: 'place', title: `网点位置变更：${String(account.acctName)}`, record: account.id, at, by,
  })
}
