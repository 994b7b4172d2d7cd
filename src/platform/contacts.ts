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
    pickContact(): Promise<ChosenContact | undefined>
  }
}

/** What a new contact takes over from the phone's address book. */
interface ChosenContact {
  name: string
  phones: string[]
}

export const saveContact = async (contact: PhoneContact): Promise<void> => ability('saveContact')(contact)

/** Lets the user choose an entry of the phone's address book; nothing when he doesn't. */
export const pickContact = async (): Promise<ChosenContact | undefined> => ability('pickContact')()
