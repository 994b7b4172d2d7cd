import type { Family } from '../../family.ts'
import { accountOwner } from '../../scope.ts'
import { reaches } from '../../selection.ts'

/** Mails exchanged with the people of a customer, for those who look after him. */
export const emails: Family = (api) => {
  api.list('/mobile/IncomingEmail/queryEmailList', {
    kind: 'email',
    where({ accntId }, call) {
      const account = accntId === call.params.accntId && call.store.get('account', accntId)
      return account ? reaches(accountOwner, call)(account) : false
    },
  })
}
