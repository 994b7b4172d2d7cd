import { ability } from './phone'

interface Entry {
  type: string
  value: string
}

/** An entry of the phone's own address book. */
export interface PhoneContact {
  name: string
  organization: { name: string; title: string }
  phones: Entry[]
  emails: Entry[]
  addresses: Entry[]
  urls: Entry[]
}

declare module './phone' {
  interface Phone {
    saveContact(contact: PhoneContact): Promise<void>
  }
}

export const saveContact = async (contact: PhoneContact): Promise<void> => ability('saveContact')(contact)
