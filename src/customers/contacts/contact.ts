import { openActionSheet } from '@/app/alert'
import { isEmpty } from '@/app/helpers'
import type { Action } from '@/forms/actions'
import type { Row } from '@/forms/row'
import type { NewContact } from '@/pickers/newContact'
import { pick } from '@/pickers/protocol'
import { dial } from '@/platform/dialler'
import type { ModuleForm, ModuleRecord } from '@/records/module'

/** A person at a customer or a dealer. */
export interface Contact extends ModuleRecord, NewContact {
  id?: string
  acctName?: string
  position?: string
  department?: string
  fixedPhone?: string
  qqNum?: string
  wechatNum?: string
  fax?: string
  email?: string
  latestPosition?: string
  parContactId?: string
  parContactName?: string
  contactsType?: string
  hobby?: string
  /** The picture of his business card. */
  url?: string
  createdBy?: string
}

/** What he has of the customer whom he belonged to before. */
export const leaveCustomer = (contact: Contact): void => void Object.assign(contact, { parContactId: '', parContactName: '' })

/** His superior can be replaced, not taken away. */
export const superior = ({ recordNavigator: stack }: Pick<ModuleForm<Contact>, 'recordNavigator'>, label: string): Row<Contact> => ({
  kind: 'pick',
  name: 'parContactName',
  label,
  async pick(contact) {
    const chosen = await pick('contact.pick', stack, {
      // Only of his own customer, whoever was asked about before.
      ContactCurrentSelectAccntId: contact.acctId ?? '',
      currentSelectContact: contact.parContactId,
      currentId: contact.id,
      ContactPickRequired: true,
      pickPurpose: 'selectParContact',
    })
    if (chosen) Object.assign(contact, { parContactId: chosen.id, parContactName: chosen.contactsName })
  },
})

/** Calls him; who has two numbers is asked for one. */
export function call({ mobilePhone, fixedPhone }: Contact): Action {
  const numbers = [mobilePhone, fixedPhone].filter((number) => !isEmpty(number))
  const run = () => (numbers.length > 1 ? openActionSheet('请选择拨打的号码', numbers as string[], (index) => numbers[index] && dial(numbers[index])) : dial(numbers[0]))
  return { text: '打电话', run, disabled: !numbers.length, always: true }
}
