/*
 * Lists, saves and deletes contacts; writing needs the right to the customer named in `acctId`,
 * whereas the list has a scope of its own.
 */
import { refuse } from '../envelope.ts'
import type { Family } from '../family.ts'
import { follows } from '../saving.ts'
import { accountOwner } from './accounts.ts'

/** Who looks after a customer looks after the people there. */
const contact = { kind: 'contact' as const, scope: follows('account', 'acctId', accountOwner) }

export const contacts: Family = (api) => {
  api.list('/mobile/contact/queryByExamplePage', { kind: 'contact', scope: true, search: ['contactsName', 'mobilePhone', 'acctName'] })
  api.save('/mobile/contact/contactsInsertOrUpdate', {
    ...contact,
    // An empty name is refused as well as a missing one; `void` drops the value, since the check
    // answers by refusing.
    check: (row) => void (row.contactsName || refuse('请填写联系人姓名')),
  })
  api.remove('/mobile/contact/deleteById', contact)
}
