/*
 * Serves the phone's contacts and scanned business cards, and makes a customer together with his
 * first contact. Contact saves share the rules in `contact`, with a check added for those that the
 * phone sends directly. A scanned card and a lead both end in `begin`, which saves the customer
 * under `CUSTOMER_RECORD` and then the person who points to him. A lead first passes `madeBefore`,
 * so a repeated request gets the earlier customer back.
 */
import type { Call } from '../../call.ts'
import { refuse } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import { addressOf } from '../../photos.ts'
import { mayChange, OF_ACCOUNT } from '../../rights.ts'
import { newId, save, type SaveOptions } from '../../saving.ts'
import type { Row } from '../../store.ts'
import { treeOf } from '../../tree.ts'
import { CUSTOMER_RECORD, madeBefore } from './customers.ts'

const contact = { kind: 'contact' as const, scope: OF_ACCOUNT }

/** The picture of the business card that the contact came from. */
function withCard(row: Row, call: Call): Row {
  // The link runs from the image to the contact, by `module` and `parentid`. Without such an image
  // the row goes back as it is.
  const picture = call.store.find('image', ({ module, parentid }) => module === 'contact' && parentid === row.id)
  return picture ? { ...row, url: addressOf(picture.url, call) } : row
}

/** A new customer, and whom one knows there. */
const begin = (customer: Row, person: Row, call: Call): Row =>
  call.store.transaction(() => {
    // The customer goes first because the contact takes its `acctId` and `acctName` from the saved
    // row, after the customer rules have filled it. Both saves share one transaction, so that a
    // refused contact does not leave a customer behind.
    const saved = save(customer, CUSTOMER_RECORD, call)
    save({ ...person, acctId: saved.id, acctName: saved.acctName }, contact, call)
    return saved
  })

export const contacts: Family = (api) => {
  api.list('/mobile/contact/queryByExamplePage', { kind: 'contact', scope: true, search: ['contactsName', 'mobilePhone', 'acctName'], map: withCard })
  const saving: SaveOptions = {
    ...contact,
    // Changes the row as well as judging it: the stored customer's name wins over the one sent,
    // which in turn wins over an empty text. A contact without `acctId` keeps whatever name it
    // came with.
    check(row, { store }) {
      if (!row.contactsName) refuse('请填写联系人姓名')
      // Some screens send the customer's id alone.
      if (row.acctId) row.acctName = store.get('account', row.acctId)?.acctName ?? row.acctName ?? ''
    },
  }
  api.each(['/mobile/contact/contactsInsertOrUpdate', '/mobile/accntContact/upsert'], (row, call) => withCard(save(row, saving, call), call))
  for (const path of ['contact', 'accntContact']) api.remove(`/mobile/${path}/deleteById`, contact)
  api.get('/mobile/contact/treelist', (call) =>
    treeOf(call.params.id, { kind: 'contact', scope: true, above: 'parContactId', shows: ['contactsName', 'position'] }, call))

  // Scanned cards are their owner's alone.
  api.list('/mobile/contact/queryContactCard', { kind: 'businessCard', where: (row, call) => mayChange(row, undefined, call) })
  api.post('/mobile/contact/contactCardInsert', (call) => save(call.body, { kind: 'businessCard' }, call).id)
  api.remove('/mobile/contact/delCardById', { kind: 'businessCard' })

  api.post('/mobile/account/cardScanNewAccount', (call) => {
    // The phone's names differ from the stored ones: `accntId` becomes `id`, `accntName` becomes
    // `acctName`, and the fixed list keeps other sent fields out of both records.
    const { accntId, contactId, accntName, address, acctType, acctStatus, contactsName, mobilePhone, fixedPhone, email, position, isEffective, comments } = call.body
    if (!accntName) refuse('请填写客户名称')
    const id = String(accntId || newId())
    const customer = {
      id, acctCode: id, acctName: accntName, address, acctType, acctStatus, mobilePhone, contactName1: contactsName, mobilePhone1: mobilePhone,
      country: '中国',
    }
    return begin(customer, { id: String(contactId || newId()), contactsName, mobilePhone, fixedPhone, email, position, isEffective, comments }, call)
  })
  api.post('/mobile/account/clueToAccount', (call) => {
    const { contactName: contactsName, mobilePhone } = call.body
    // An earlier customer is answered without saving a second contact. For a new one `id` stands
    // after the spread, so the lead's own id is not taken over by the customer.
    return madeBefore(call.body as Row, call) ?? begin({ ...call.body, id: newId() }, { id: newId(), contactsName, mobilePhone, isEffective: 'Y' }, call)
  })
  api.save('/mobile/BankAccnt/upsert', { kind: 'bankAccount' })
  api.remove('/mobile/BankAccnt/deleteById', { kind: 'bankAccount' })
}
