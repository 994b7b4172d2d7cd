import { on } from '@/app/events'
import { pickService } from '@/pickers/pickService'
import type { Id } from '@/pickers/protocol'

/** A record whose fields only its description knows. */
export type ConfRecord = Record<string, unknown> & { id: string }

interface RecordPicker {
  /** Opens the picker. What the expression doesn't give is taken from the record. */
  open(record: ConfRecord, ...given: Id[]): void
  /** The event that brings the chosen row. */
  event: 'pickOrg' | 'pickAccount' | 'accntSelectParAccnt' | 'pickContact' | 'pickParentContact' | 'pickEmployee' | 'pickPostnEmployee' | 'pickProduct'
  /** Fields of the record, with the fields of the row that fill them. */
  fields: Record<string, string>
}

const id = (value: unknown) => value as Id

/** Forms show the organisation under either name. */
const ORG_NAMES = { org: 'orgName', orgName: 'orgName' }

const PICKERS: Record<string, RecordPicker> = {
  pickOrg: { open: ({ orgId }) => pickService.pickOrg(id(orgId)), event: 'pickOrg', fields: { orgId: 'id', ...ORG_NAMES } },
  pickAccount: {
    open: (record, account = record.id) => pickService.pickAccount(account),
    event: 'pickAccount',
    fields: { acctId: 'id', acctName: 'acctName' },
  },
  pickParentAccount: {
    open: (record, parent = id(record.acctParentId), account = record.id) => pickService.pickParentAccount(parent, account),
    event: 'accntSelectParAccnt',
    fields: { acctParentId: 'id', acctParentName: 'acctName' },
  },
  pickContact: {
    open: (record, account = record.id, contact = id(record.contactId)) => pickService.pickContact(account, contact),
    event: 'pickContact',
    fields: { contactId: 'id', contactName: 'contactsName', mobilePhone: 'mobilePhone' },
  },
  pickParentContact: {
    // Contacts are listed by their account; a record that is an account itself names it by its own id.
    open: (record, contact = record.id, parent = id(record.parContactId)) =>
      pickService.pickParentContact(id(record.acctId) || contact, parent),
    event: 'pickParentContact',
    fields: { parContactId: 'id', parContactName: 'contactsName' },
  },
  pickEmployee: {
    open: (record, employee = id(record.empId)) => pickService.pickEmployee(employee),
    event: 'pickEmployee',
    fields: { empId: 'id', emp: 'name', postnId: 'postnId', postn: 'postnName', orgId: 'orgId', ...ORG_NAMES },
  },
  pickPostnEmployee: {
    open: (record, employee = id(record.empId)) => pickService.pickPostnEmployee(employee),
    event: 'pickPostnEmployee',
    fields: { empId: 'empId', emp: 'name', postnId: 'id', postn: 'postnName' },
  },
  pickProduct: {
    open: (record, product = id(record.prodCode)) => pickService.pickProduct(product),
    event: 'pickProduct',
    fields: { prodCode: 'prodCode', prodName: 'prodName' },
  },
}

/** The pickers by name, for the record; their answers go into it until the calling screen is gone. */
export function recordPickers(record: ConfRecord): Record<string, (...given: Id[]) => void> {
  for (const { event, fields } of Object.values(PICKERS)) {
    on(event, (row: object | null) => {
      // Without a row the user wants none.
      const chosen = (row ?? {}) as Record<string, unknown>
      for (const [field, from] of Object.entries(fields)) record[field] = chosen[from] ?? ''
    })
  }
  return Object.fromEntries(Object.entries(PICKERS).map(([name, { open }]) => [name, (...given) => open(record, ...given)]))
}
