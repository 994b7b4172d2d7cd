import type { Family } from '../family.ts'
import { page, reaches } from '../selection.ts'
import { accountOwner } from './accounts.ts'

/** Mails exchanged with the people of a customer, for those who look after him. */
export const emails: Family = (api) => {
  api.get('/mobile/IncomingEmail/queryEmailList', (call) => {
    const { store, params } = call
    const account = store.get('account', params.accntId)
    const isSeen = account && reaches(accountOwner, call)(account)
    return page(isSeen ? store.list('email').filter(({ accntId }) => accntId === account.id).reverse() : [], {}, call)
  })
}
