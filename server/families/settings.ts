import { isBlank } from '../body.ts'
import type { Call } from '../call.ts'
import { refuse } from '../envelope.ts'
import type { Family } from '../family.ts'
import { positionsOf } from '../session.ts'
import type { Row, Store } from '../store.ts'

const own = (row: Row, { user }: Call) => row.createdBy === user.id

/** Somebody as the address book shows him. */
export function addressEntry(emp: Row, store: Store) {
  const postn = store.get('postn', positionsOf(emp)[0])
  const { id, name, login, phone, enu } = emp
  return {
    id, fatName: name, username: login, phone, enu, firstLetter: String(login)[0],
    posinName: postn?.postnName, orgName: store.get('org', postn?.orgId)?.name,
  }
}

export const settings: Family = (api) => {
  const feedback = { kind: 'feedback' as const }
  api.save('/mobile/system/insert', { ...feedback, check: (row) => void (isBlank(row.suggest) && refuse('请填写反馈内容！')) })
  api.list('/mobile/system/queryByExamplePage', { ...feedback, where: own, search: ['suggest'] })
  api.remove('/mobile/system/deleteById', feedback)

  api.all('/mobile/addressBook/queryAddressBookList', {
    kind: 'emp',
    sort: 'login',
    map: (emp, { store }) => addressEntry(emp, store),
  })
}
